using GrantedPurchase = (RibbonRoom.ShopPackage Package, RibbonRoom.PendingPurchase PendingPurchase, RibbonRoom.PackageContents Contents);
using Prefix = RibbonRoom.AnalyticsEvents.AnalyticsReasonPrefix;

namespace RibbonRoom;

/// <summary>
/// Takes purchases from the tap on a price to the confirmed order. <see cref="StartPurchase"/> saves what was offered and sends the purchase
/// to the store. As soon as the order is paid, <see cref="GrantAndConfirmPaidOrder"/> grants it.
/// </summary>
public sealed class PurchaseProcess(IAPController store, PurchaseLedgerEntity ledger)
{
    private const float PurchaseRequestDelaySeconds = 1,
        GrantDelaySeconds = 0.5f,
        ConfirmRetryDelaySeconds = 5;
    private const int MaxGrantAttempts = 3;

    private readonly List<string> _productIdsBeingPurchased = [];

    public void StartPurchase(PurchaseClick click)
    {
        if (CurrentGame.Player is not { } player)
            return;
        var package = store.IAPPackagesConfig.FindPackageByFullPriceOrDiscountedProductId(click.ProductId);
        var pendingPurchase = package is null ? null : PendingPurchase.CreatePendingPurchase(package, click);
        if (pendingPurchase != null)
            player.GetPopupOffersEntity().AddPendingPurchase(pendingPurchase);
        if (click.SpecialOfferPackage != null)
            player.GetPopupOffersEntity().LastClickedOfferPackage = click.SpecialOfferPackage;
        Log.RunAndLogErrors(EventRaiser.RequestPlayerDataSave);
        Log.RunAndLogErrors(() =>
            AdsAndAnalyticsController.Instance?.AttributionController.SavePurchaseReason(
                "",
                click.ProductId,
                PendingPurchase.GetPurchaseReasonForAnalytics(click)
            )
        );
        RequestPurchaseFromStore(click.ProductId, pendingPurchase?.Number).FireAndForget();
    }

    /// <summary>
    /// True from the click on the price until the purchase is granted, refused or canceled. Also true while an order from an earlier
    /// session is being granted.
    /// </summary>
    public bool IsPurchaseInProgress(string productId) => _productIdsBeingPurchased.Contains(productId);

    /// <summary>
    /// False if the game has not finished loading, or if another save is about to replace the current one, because the purchases would then
    /// be lost.
    /// </summary>
    internal static bool CanGrantPurchases() =>
        QueuedSaveWriter.Instance is { IsSavingDisabled: false }
        && GameRoot.Instance is { Progress.IsMainSceneStarted: true, PlayerSave.IsInitialized: true }
        && PopupManager.PopupStack.HasPopupContainers;

    /// <summary>Sends the purchase to the store and shows a popup until the store responds.</summary>
    private async Task RequestPurchaseFromStore(string productId, string? pendingPurchaseNumber)
    {
        if (string.IsNullOrWhiteSpace(productId))
        {
            LogManager.Log("IAPController BuyProductID FAIL. Product ID empty.");
            return;
        }
        // Fails immediately if the store is closed or not connected.
        bool isStoreClosed = IAPController.PaymentStore.CallPluginAndLogErrors(service => !service.CanTakePayments);
        if (!store.IsConnectedToStore() || isStoreClosed)
        {
            LogManager.Log("IAPController BuyProductID FAIL. Not initialized.");
            ShowPurchaseFailure(productId, isStoreClosed ? PurchaseFailureReason.PurchasingUnavailable : PurchaseFailureReason.Unknown);
            return;
        }
        LogManager.Log($"IAPController Purchasing product asynchronous: '{productId}'");
        _productIdsBeingPurchased.Add(productId);
        await PurchaseWhenProductIsFetched(productId, pendingPurchaseNumber);
    }

    private async Task PurchaseWhenProductIsFetched(string productId, string? pendingPurchaseNumber)
    {
        bool isPurchaseRequested = false;
        bool isCanceledByPlayer = false;
        try
        {
            ShopLoadingPopup.Open(onCanceled: () =>
            {
                isCanceledByPlayer = true;
                ShowPurchaseFailure(
                    productId,
                    isPurchaseRequested ? PurchaseFailureReason.NotPaidYet : PurchaseFailureReason.UserCancelled
                );
            });
            bool isProductAvailable = await WaitUntilProductIsFetched(productId);
            if (isCanceledByPlayer)
                return;
            if (!isProductAvailable)
            {
                ShowPurchaseFailure(productId, PurchaseFailureReason.ProductUnavailable);
                return;
            }
            // Saves the pending purchase before the store's dialog opens, in case the game ends while the dialog is open.
            GameRoot.Instance.SaveStore.SaveToDiskNow();
            isPurchaseRequested = true;
            bool isRequestAccepted = IAPController.PaymentStore.TryCallPlugin(service =>
                service.Purchase(productId, pendingPurchaseNumber)
            );
            if (!isRequestAccepted)
                ShowPurchaseFailure(productId, PurchaseFailureReason.Unknown);
        }
        catch (Exception failure) when (failure is not OperationCanceledException && !isPurchaseRequested)
        {
            LogManager.LogFailedAction($"IAPController {productId} could not be requested from the store", failure);
            CurrentGame.Player?.GetPopupOffersEntity().PendingPurchases.RemoveAll(purchase => purchase.Number == pendingPurchaseNumber);
            ShowPurchaseFailure(productId, PurchaseFailureReason.Unknown);
        }
    }

    private async Task<bool> WaitUntilProductIsFetched(string productId)
    {
        if (!store.IsProductFetched(productId))
            return await store.FetchProduct(productId);
        await Async.Delay(PurchaseRequestDelaySeconds, store.DestroyToken);
        return true;
    }

    /// <summary>
    /// Grants a paid order, saves the game, and then confirms the order to the store. If the game ends before the confirmation, or if this
    /// fails repeatedly, the store reports the order again at the next start.
    /// </summary>
    internal async Task GrantAndConfirmPaidOrder(StoreOrder order)
    {
        for (int attempt = 1; attempt <= MaxGrantAttempts; attempt++)
        {
            try
            {
                await TryGrantAndConfirmPaidOrder(order);
                return;
            }
            catch (Exception failure) when (failure is not OperationCanceledException)
            {
                LogManager.LogFailedAction($"IAPController {order.ProductID} could not be granted or confirmed", failure);
                await Async.DelayInRealTime(ConfirmRetryDelaySeconds, store.DestroyToken);
            }
        }
        PopupManager.Close<ShopLoadingPopup>();
    }

    private async Task TryGrantAndConfirmPaidOrder(StoreOrder order)
    {
        LogManager.Log($"IAPController IAPPurchase product ID: {order.ProductID}");
        // An order from an earlier session is not marked as in progress yet.
        if (!IsPurchaseInProgress(order.ProductID))
            _productIdsBeingPurchased.Add(order.ProductID);
        if (!CanGrantPurchases())
            LogManager.Log("IAPController IAPPurchase Has Waiting Purchase");
        await WaitUntilPurchasesCanBeGranted();
        Log.RunAndLogErrors(() => PopupManager.Close<ShopLoadingPopup>());
        _productIdsBeingPurchased.Remove(order.ProductID);
        bool isGranted = EnsureOrderGranted(order);
        if (!isGranted)
            return;
        // Confirms the order only after the purchase was saved. Otherwise a crash or a full disk could lose a purchase that the store
        // considers finished.
        await SaveGrantedPurchase();
        SaveTransactionInPurchaseLedger(order.TransactionID);
        await ConfirmOrderWithRetries(order);
    }

    // Saves on the server and on disk. If the server responds with a newer save, the store reports the order again, and it is granted to
    // that save.
    private async Task SaveGrantedPurchase()
    {
        await GameRoot.Instance.CloudSaves.UploadSave(CurrentGame.Player);
        await GameRoot.Instance.CloudSaves.OngoingSaveReplacement;
        await SaveToDiskWithRetries();
    }

    private void SaveTransactionInPurchaseLedger(string transactionId)
    {
        bool isNewInLedger = ledger.TryMarkTransactionAsGranted(transactionId);
        if (!isNewInLedger)
            return;
        QueuedSaveWriter.Instance?.QueueSave(IAPController.PurchaseLedgerSaveKey, ledger);
        QueuedSaveWriter.Instance?.SaveAllNow();
    }

    private async Task SaveToDiskWithRetries()
    {
        while (true)
        {
            bool isSaved = CanGrantPurchases() && GameRoot.Instance.SaveStore.SaveToDiskNow();
            if (isSaved)
                return;
            await Async.DelayInRealTime(ConfirmRetryDelaySeconds, store.DestroyToken);
        }
    }

    private async Task ConfirmOrderWithRetries(StoreOrder order)
    {
        while (true)
        {
            bool isConfirmed = IAPController.PaymentStore.TryCallPlugin(service => service.ConfirmOrder(order));
            if (isConfirmed)
                return;
            await Async.DelayInRealTime(ConfirmRetryDelaySeconds, store.DestroyToken);
        }
    }

    private async Task WaitUntilPurchasesCanBeGranted()
    {
        await Async.WaitUntil(CanGrantPurchases, store.DestroyToken);
        await Async.Delay(GrantDelaySeconds, store.DestroyToken);
        await Async.WaitUntil(CanGrantPurchases, store.DestroyToken);
    }

    /// <summary>True if the order was granted before. Both the save and this device's purchase ledger record this.</summary>
    private bool IsOrderGranted(StoreOrder order) =>
        ledger.IsTransactionGranted(order.TransactionID)
        || CurrentGame.Player!.Meta.HasPurchaseWithTransaction(order.TransactionID)
        || CurrentGame
            .Player!.GetPopupOffersEntity()
            .PurchasesFromReplacedSave.Exists(bought => bought.TransactionID == order.TransactionID);

    /// <summary>Grants the order, unless this was done before.</summary>
    /// <returns>True if the order is granted now, also if it was granted before.</returns>
    private bool EnsureOrderGranted(StoreOrder order)
    {
        if (!IsOrderGranted(order))
            return TryGrantOrder(order);
        LogManager.LogWarningAlways($"IAPController IAPPurchase already granted, skipping: {order.ProductID} tx={order.TransactionID}");
        return true;
    }

    /// <summary>Grants the order's package and shows it to the player.</summary>
    /// <returns>False if the package is unknown. The order then stays unconfirmed, because a later version may know the package.</returns>
    private bool TryGrantOrder(StoreOrder order)
    {
        var player = CurrentGame.Player!;
        var savedPurchase = player.GetPopupOffersEntity().FindPendingPurchase(order) ?? ledger.FindPendingPurchase(order);
        var package = FindPackage(order.ProductID, savedPurchase);
        if (package is null)
        {
            LogManager.LogWarningAlways(
                $"IAPController IAPPurchase cannot be granted, package unknown: {order.ProductID} tx={order.TransactionID}"
            );
            return false;
        }
        var pendingPurchase = savedPurchase ?? CreateMissingPendingPurchase(package, order);
        var grantedContents = PurchaseGranter.GrantPackage(package, pendingPurchase, player, order.TransactionID);
        player.GetPopupOffersEntity().RemoveGrantedPurchase(pendingPurchase);
        ledger.AddUnconfirmedPurchase(pendingPurchase, order.TransactionID);
        QueuedSaveWriter.Instance?.QueueSave(IAPController.PurchaseLedgerSaveKey, ledger);
        // Logs errors instead of throwing, because the purchase has already been granted.
        Log.RunAndLogErrors(() =>
            ShowAndReportGrantedOrder(order, package, grantedContents, pendingPurchase, hadPendingPurchase: savedPurchase != null)
        );
        return true;
    }

    /// <summary>
    /// Creates a pending purchase for an order that has none, because it was started on another device or in an old version.
    /// </summary>
    private static PendingPurchase CreateMissingPendingPurchase(ShopPackage package, StoreOrder order) =>
        PendingPurchase.CreatePendingPurchase(
            package,
            new(order.ProductID, IsOnHomeScreen: CurrentGame.IsHomeScreenSelected, PurchaseReasonForAnalytics: Prefix.Shop.Text)
        );

    private void ShowAndReportGrantedOrder(
        StoreOrder order,
        ShopPackage package,
        PackageContents grantedContents,
        PendingPurchase pendingPurchase,
        bool hadPendingPurchase
    )
    {
        if (hadPendingPurchase)
            AdsAndAnalyticsController.Instance?.AttributionController.SavePurchaseReason(
                order.TransactionID,
                order.ProductID,
                pendingPurchase.Trigger,
                pendingPurchase.Offer
            );
        // Keeps the countdowns of the board's bubbles paused after the shop has closed, until the next popup opens.
        var pauseBetweenPopups = store.Node.AddComponent<BubbleCountdownPause>();
        PopupManager.PopupStack.CloseMatchingPopups(popup => popup.ClosesAfterPurchase());
        bool isRestoredNoAds = package is ShopNoAdsPackage && !hadPendingPurchase;
        if (!isRestoredNoAds)
            package.ShowPurchase(grantedContents, pendingPurchase);
        pauseBetweenPopups.RemoveFromNode();
        ReportGrantedOrder(order, package, grantedContents, pendingPurchase);
    }

    private static void ReportGrantedOrder(
        StoreOrder order,
        ShopPackage package,
        PackageContents grantedContents,
        PendingPurchase pendingPurchase
    )
    {
        var price = $"{package.GetPriceInCents()}";
        EventBus<PurchaseEvents.PurchaseFinished>.Raise(new(order.ProductID, order.TransactionID, IsSuccess: true, PriceInCents: price));
        EventBus<AnalyticsEvents.PurchaseFinished>.Raise(
            new(
                CurrentGame.Player!,
                order.ProductID,
                grantedContents.Gems,
                pendingPurchase.Trigger,
                IsSuccess: true,
                order.TransactionID,
                package.GetPriceText(),
                price,
                pendingPurchase.Offer
            )
        );
    }

    /// <summary>Returns the package of an order, or null if its contents are unknown.</summary>
    private ShopPackage? FindPackage(string productId, PendingPurchase? pendingPurchase)
    {
        var package = store.IAPPackagesConfig.FindPackageByFullPriceOrDiscountedProductId(productId);
        if (pendingPurchase is null)
            return package is { IsKnown: true } ? package : null;
        package ??= store.IAPPackagesConfig.Packages.Find(candidate => candidate.ID == pendingPurchase.PackageID);
        if (package is null && !pendingPurchase.ContentsAndFreeGifts.IsEmpty)
            package = new DiscontinuedPackage(pendingPurchase);
        return package;
    }

    /// <summary>
    /// Marks the purchases in this save that the store has not confirmed yet as granted in this device's purchase ledger. Otherwise they
    /// would be granted again if another player's save is used on this device.
    /// </summary>
    public void MarkUnconfirmedPurchasesAsGranted(PlayerSave save)
    {
        foreach (var id in ledger.Unconfirmed.Keys.Where(save.Meta.HasPurchaseWithTransaction).ToList())
            ledger.TryMarkTransactionAsGranted(id);
        QueuedSaveWriter.Instance?.QueueSave(IAPController.PurchaseLedgerSaveKey, ledger);
    }

    /// <summary>
    /// Grants the purchases of the previous save to the save that has replaced it. The store does not report these purchases again, because
    /// they are already confirmed.
    /// </summary>
    public async Task GrantPurchasesOfPreviousSave()
    {
        await WaitUntilPurchasesCanBeGranted();
        var player = CurrentGame.Player!;
        var purchases = player.PopupOffersEntity?.PurchasesFromReplacedSave;
        if (purchases is not { Count: > 0 })
            return;
        List<GrantedPurchase> purchasesForSharedPopup = [];
        foreach (var purchase in purchases.ToList())
        {
            Log.RunAndLogErrors(() =>
            {
                if (GrantPurchaseOnce(purchase.TransactionID ?? "", purchase.PurchaseDetails!, player) is not { } granted)
                    return;
                if (granted.PendingPurchase.WasGrantedAgain)
                    return;
                granted.PendingPurchase.WasGrantedAgain = true;
                if (NeedsOwnPopup(granted))
                    granted.Package.ShowPurchase(granted.Contents, granted.PendingPurchase);
                else
                    purchasesForSharedPopup.Add(granted);
            });
        }
        OpenOnePopupForAllPurchases(purchasesForSharedPopup);
        // Removes the purchases that have now been granted, which are those in the purchase history. Purchases that could not be granted
        // stay in the list and are tried again later.
        purchases.RemoveAll(purchase => player.Meta.HasPurchaseWithTransaction(purchase.TransactionID));
    }

    /// <returns>Null if the purchase was granted before or its package is unknown.</returns>
    private GrantedPurchase? GrantPurchaseOnce(string transactionId, PendingPurchase pendingPurchase, PlayerSave player)
    {
        if (player.Meta.HasPurchaseWithTransaction(transactionId))
            return null;
        var package = FindPackage(pendingPurchase.ProductID, pendingPurchase);
        if (package is null)
            return null;
        return (package, pendingPurchase, PurchaseGranter.GrantPackage(package, pendingPurchase, player, transactionId));
    }

    // Energy for an event is shown in a popup of its own, because among other rewards it would look like the player's normal energy.
    private static bool NeedsOwnPopup(GrantedPurchase granted) =>
        granted.Package.HasOwnPurchasePopup || granted.Contents is { Energy: > 0, EventBoardReceivingEnergy: not null };

    private static void OpenOnePopupForAllPurchases(List<GrantedPurchase> purchases)
    {
        if (purchases.Count == 0)
            return;
        var allContents = purchases.Aggregate(new PackageContents(), (all, purchase) => all.CombineWith(purchase.Contents));
        var last = purchases[^1];
        last.Package.ShowPurchase(allContents, last.PendingPurchase);
    }

    internal async Task OnPurchaseFailed(string productId, PurchaseFailureReason reason)
    {
        LogManager.LogAlways($"IAPController OnPurchaseFailed: FAIL. Product: '{productId}', PurchaseFailureReason: {reason}");
        // Waits until popups can open. The store may report a failed payment from the previous session right after the start, before the
        // game has loaded.
        await Async.WaitUntil(CanGrantPurchases, store.DestroyToken);
        await Async.Delay(GrantDelaySeconds, store.DestroyToken);
        ShowPurchaseFailure(productId, reason);
        if (reason != PurchaseFailureReason.DuplicateTransaction)
            return;
        await store.RestoreNoAdsPurchase(productId, "duplicate transaction");
        await store.FetchAndRestorePurchases("duplicate transaction");
    }

    private void ShowPurchaseFailure(string productId, PurchaseFailureReason reason)
    {
        bool isPlayerWaiting = _productIdsBeingPurchased.Remove(productId);
        bool isError = reason is not (PurchaseFailureReason.NotPaidYet or PurchaseFailureReason.UserCancelled);
        if (isPlayerWaiting || isError)
        {
            PopupManager.Close<ShopLoadingPopup>();
            PopupManager.Open<PurchaseFailPopup>(popup => popup.Initialize(reason, productId));
        }
        bool canStillBePaid = reason is PurchaseFailureReason.NotPaidYet or PurchaseFailureReason.Unknown;
        if (!canStillBePaid)
            MarkPendingPurchaseAsRefused(productId);
        EventBus<PurchaseEvents.PurchaseFinished>.Raise(new(productId));
    }

    private static void MarkPendingPurchaseAsRefused(string productId)
    {
        if (CurrentGame.Player?.GetPopupOffersEntity().FindPendingPurchase(productId) is not { } pendingPurchase)
            return;
        pendingPurchase.IsRefused = true;
        EventRaiser.RequestPlayerDataSave();
    }
}
