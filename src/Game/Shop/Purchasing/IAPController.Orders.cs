using Prefix = RibbonRoom.ReportEvents.ReasonPrefix;

namespace RibbonRoom;

// The way of an order. Buy notes what stands beside the price and asks the store; Deliver goes on as soon as that is paid.
public sealed partial class IAPController
{
    private const float SecondsBeforePurchaseRequest = 1,
        SecondsBeforeGrant = 0.5f,
        ConfirmRetrySeconds = 5;

    private readonly List<string> _productIdsInProgress = [];

    public void StartPurchase(PurchaseClick click)
    {
        if (CurrentGame.Player is not { } player)
            return;
        if (click.SpecialOfferPackage != null)
            player.GetOffers().LastClickedOfferPackage = click.SpecialOfferPackage;
        PendingPurchase? pendingPurchase = null;
        var package = FindPackage(click.ProductId);
        if (package != null)
        {
            pendingPurchase = PendingPurchase.CreatePendingPurchase(package, click);
            player.GetOffers().AddPendingPurchase(pendingPurchase);
        }
        EventBusRaiser.SaveBoard();
        SDKController.Instance?.AttributionController.SavePurchaseReason("", click.ProductId, PendingPurchase.GetPurchaseLocation(click));
        RequestPurchaseFromStore(click.ProductId, pendingPurchase?.Number).FireAndForget();
    }

    /// <summary>From the tap on its price until it is granted, refused or no longer waited for; also for an order from before the start.</summary>
    public bool IsPurchaseInProgress(string productId) => _productIdsInProgress.Contains(productId);

    /// <summary>A record that is about to be replaced is no longer saved: what it got would be lost.</summary>
    internal static bool CanGrantPurchases() =>
        SaveWorker.Instance is { IsLocked: false }
        && MasterController.Instance is { IsMainSceneStarted: true, BoardEntity.IsInitialized: true }
        && PopupManager.PopupService.HasPopupScreens;

    /// <summary>She waits for an order or a refusal. If she leaves, what is paid later comes all the same.</summary>
    private async Task RequestPurchaseFromStore(string productId, string? pendingPurchaseNumber)
    {
        if (string.IsNullOrWhiteSpace(productId))
        {
            LogManager.Log("IAPController BuyProductID FAIL. Product ID empty.");
            return;
        }
        // Nobody is kept waiting for an answer that is known beforehand.
        bool isClosed = PaymentStore.CallAndLogErrors(store => !store.CanTakePayments);
        if (!_isConnected || isClosed)
        {
            LogManager.Log("IAPController BuyProductID FAIL. Not initialized.");
            ShowPurchaseFailure(productId, isClosed ? PurchaseFailureReason.PurchasingUnavailable : PurchaseFailureReason.Unknown);
            return;
        }
        LogManager.Log($"IAPController Purchasing product asynchronous: '{productId}'");
        _productIdsInProgress.Add(productId);
        bool isPurchaseRequested = false;
        bool hasPlayerLeft = false;
        ShopLoadingPopup.Open(onCancelled: () =>
        {
            hasPlayerLeft = true;
            ShowPurchaseFailure(productId, isPurchaseRequested ? PurchaseFailureReason.NotPaidYet : PurchaseFailureReason.UserCancelled);
        });
        bool isProductAvailable = await WaitUntilProductFetched(productId);
        if (hasPlayerLeft)
            return;
        if (!isProductAvailable)
        {
            ShowPurchaseFailure(productId, PurchaseFailureReason.ProductUnavailable);
            return;
        }
        // Whatever happens over the store's sheet, what it was opened for is on the disk.
        MasterController.Instance.SaveToDiskNow();
        isPurchaseRequested = true;
        bool isRequestAccepted = PaymentStore.TryCall(store => store.Purchase(productId, pendingPurchaseNumber));
        if (!isRequestAccepted)
            ShowPurchaseFailure(productId, PurchaseFailureReason.Unknown);
    }

    private async Task<bool> WaitUntilProductFetched(string productId)
    {
        if (!IsProductFetched(productId))
            return await FetchProducts([CreateProductDefinition(productId, FindPackage(productId))]);
        await Async.Delay(SecondsBeforePurchaseRequest, DestroyToken);
        return true;
    }

    /// <summary>
    /// From the store's word that an order is paid, now or at a later start, to the game's word that she has it. The game may end on any line:
    /// then the store reports the order again, and what is done is not done twice.
    /// </summary>
    private async Task ProcessPaidOrder(StoreOrder order)
    {
        LogManager.Log($"IAPController IAPPurchase product ID: {order.ProductID}");
        // Paid. Each order waits for a board by itself, so none is lost to the next.
        if (!IsPurchaseInProgress(order.ProductID))
            _productIdsInProgress.Add(order.ProductID);
        if (!CanGrantPurchases())
            LogManager.Log("IAPController IAPPurchase Has Waiting Purchase");
        await WaitUntilPurchasesCanBeGranted();
        PopupManager.Close<ShopLoadingPopup>();
        _productIdsInProgress.Remove(order.ProductID);
        // Granted.
        bool isGranted = IsOrderGranted(order);
        if (isGranted)
            LogManager.LogWarningAlways($"IAPController IAPPurchase already granted, skipping: {order.ProductID} tx={order.TransactionID}");
        else
            isGranted = TryGrantOrder(order);
        if (!isGranted)
            return;
        // Saved, also on the server. That may answer with another device's further game. It begins in this one's place, and hears of the order anew.
        await MasterController.Instance.UploadSave(CurrentGame.Player);
        await MasterController.Instance.SaveReplacement;
        await SaveToDiskWithRetries();
        // Confirmed: neither a crash nor a full disk can lose the goods any more.
        bool isNewInLedger = PurchaseLedger.TryMarkTransactionGranted(order.TransactionID);
        if (isNewInLedger)
        {
            SaveWorker.Instance?.QueueSave(IAPPACKAGE_LABEL, PurchaseLedger);
            SaveWorker.Instance?.SaveAllNow();
        }
        await ConfirmOrderWithRetries(order);
    }

    private async Task SaveToDiskWithRetries()
    {
        while (true)
        {
            bool isSaved = CanGrantPurchases() && MasterController.Instance.SaveToDiskNow();
            if (isSaved)
                return;
            await Async.DelayInRealTime(ConfirmRetrySeconds, DestroyToken);
        }
    }

    private async Task ConfirmOrderWithRetries(StoreOrder order)
    {
        while (true)
        {
            bool isConfirmed = PaymentStore.TryCall(store => store.ConfirmOrder(order));
            if (isConfirmed)
                return;
            await Async.DelayInRealTime(ConfirmRetrySeconds, DestroyToken);
        }
    }

    private async Task WaitUntilPurchasesCanBeGranted()
    {
        await Async.WaitUntil(CanGrantPurchases, DestroyToken);
        await Async.Delay(SecondsBeforeGrant, DestroyToken);
        await Async.WaitUntil(CanGrantPurchases, DestroyToken);
    }

    /// <summary>The player's own history knows it as soon as she has the first of the goods, the ledger once they are on the disk.</summary>
    private bool IsOrderGranted(StoreOrder order) =>
        PurchaseLedger.IsTransactionGranted(order.TransactionID)
        || CurrentGame.Player!.Meta.HasTransaction(order.TransactionID)
        || CurrentGame.Player!.GetOffers().BroughtAlong.Exists(bought => bought.TransactionID == order.TransactionID);

    /// <summary>Pays the order, and thanks the player.</summary>
    /// <param name="pendingPurchase">None for an order from another device, or of a version that took no notes.</param>
    /// <returns>False where nothing tells what it brings. That stays with the store: a later version may know it.</returns>
    private bool TryGrantOrder(StoreOrder order)
    {
        var player = CurrentGame.Player!;
        var savedPurchase = player.GetOffers().FindPendingPurchase(order) ?? PurchaseLedger.FindPendingPurchase(order);
        var package = FindPackage(order.ProductID, savedPurchase);
        if (package is null)
        {
            LogManager.LogWarningAlways(
                $"IAPController IAPPurchase cannot be granted, package unknown: {order.ProductID} tx={order.TransactionID}"
            );
            return false;
        }
        var pendingPurchase = savedPurchase ?? CreatePurchaseForUnknownOrder(package, order);
        var grantedContents = PurchaseGranter.GrantPackage(package, pendingPurchase, player, order.TransactionID);
        player.GetOffers().RemovePaidPurchase(pendingPurchase);
        PurchaseLedger.AddUnconfirmedPurchase(pendingPurchase, order.TransactionID);
        SaveWorker.Instance?.QueueSave(IAPPACKAGE_LABEL, PurchaseLedger);
        // Whatever fails in there, she has the goods.
        Log.RunAndLogErrors(() =>
            ShowAndReportGrantedOrder(order, package, grantedContents, pendingPurchase, wasOrderedHere: savedPurchase != null)
        );
        return true;
    }

    private static PendingPurchase CreatePurchaseForUnknownOrder(ShopBasePackage package, StoreOrder order) =>
        PendingPurchase.CreatePendingPurchase(
            package,
            new(order.ProductID, IsOnHomeScreen: CurrentGame.IsHomeScreenSelected, PurchaseReason: Prefix.Shop.Value)
        );

    private void ShowAndReportGrantedOrder(
        StoreOrder order,
        ShopBasePackage package,
        PackageContents grantedContents,
        PendingPurchase pendingPurchase,
        bool wasOrderedHere
    )
    {
        if (wasOrderedHere)
            SDKController.Instance?.AttributionController.SavePurchaseReason(
                order.TransactionID,
                order.ProductID,
                pendingPurchase.Trigger,
                pendingPurchase.Offer
            );
        // The bubbles stay held from the shop to the thanks.
        var pause = Node.AddComponent<BubblePause>();
        PopupManager.PopupService.CloseMatchingPopups(popup => popup.ClosesAfterPurchase());
        if (wasOrderedHere || package is not ShopNoAdsPackage)
            package.ShowPurchaseComplete(grantedContents, pendingPurchase);
        pause.RemoveFromNode();

        var price = $"{package.GetPriceCent()}";
        EventBus<PurchaseEvents.PurchaseFinished>.Raise(new(order.ProductID, order.TransactionID, IsSuccess: true, GlobalPrice: price));
        EventBus<ReportEvents.PurchaseFinished>.Raise(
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

    /// <summary>None if nothing tells what the order brings.</summary>
    private ShopBasePackage? FindPackage(string productId, PendingPurchase? pendingPurchase)
    {
        var package = FindPackage(productId);
        if (pendingPurchase is null)
            return package is { IsKnown: true } ? package : null;
        package ??= IAPPackagesConfig.Packages.Find(candidate => candidate.ID == pendingPurchase.PackageID);
        if (package is null && !pendingPurchase.AllContents.IsEmpty)
            package = new DiscontinuedPackage(pendingPurchase);
        return package;
    }

    /// <summary>What was paid in a game that waits here for its own player is not paid again to whoever plays next.</summary>
    public void MarkSavedPurchasesGranted(BoardEntity save)
    {
        foreach (var id in PurchaseLedger.Unconfirmed.Keys.Where(save.Meta.HasTransaction).ToList())
            PurchaseLedger.TryMarkTransactionGranted(id);
        SaveWorker.Instance?.QueueSave(IAPPACKAGE_LABEL, PurchaseLedger);
    }

    /// <summary>What she has bought in a game that gave way to the one of another device. The store knows it as confirmed.</summary>
    public async Task GrantPurchasesOfReplacedSave()
    {
        await WaitUntilPurchasesCanBeGranted();
        var player = CurrentGame.Player!;
        var purchases = player.PopupOffersEntity?.BroughtAlong;
        if (purchases is not { Count: > 0 })
            return;
        PackageContents combinedContents = new();
        ShopBasePackage? lastPackage = null;
        PendingPurchase? lastPurchase = null;
        foreach (var purchase in purchases.ToList())
            Log.RunAndLogErrors(() => GrantAndCombine(purchase.TransactionID ?? "", purchase.Slip!));
        // One thank-you for all.
        lastPackage?.ShowPurchaseComplete(combinedContents, lastPurchase!);
        // One that fails before it stands in the history is still owed.
        purchases.RemoveAll(purchase => player.Meta.HasTransaction(purchase.TransactionID));

        void GrantAndCombine(string transactionId, PendingPurchase pendingPurchase)
        {
            if (player.Meta.HasTransaction(transactionId))
                return;
            var package = FindPackage(pendingPurchase.ProductID, pendingPurchase);
            if (package is null)
                return;
            var grantedContents = PurchaseGranter.GrantPackage(package, pendingPurchase, player, transactionId);
            if (pendingPurchase.CameAlong)
                return;
            pendingPurchase.CameAlong = true;
            // Among the rest, an event's energy would look like the player's own.
            bool needsOwnPopup = package is ShopSeasonPassPackage || grantedContents is { Energy: > 0, EnergyBoard: not null };
            if (needsOwnPopup)
            {
                package.ShowPurchaseComplete(grantedContents, pendingPurchase);
                return;
            }
            combinedContents = combinedContents.CombineWith(grantedContents);
            lastPackage = package;
            lastPurchase = pendingPurchase;
        }
    }

    private async Task OnPurchaseFailed(string productId, PurchaseFailureReason reason)
    {
        LogManager.LogAlways($"IAPController OnPurchaseFailed: FAIL. Product: '{productId}', PurchaseFailureReason: {reason}");
        // It may come at a start, of a payment that has waited since the last one.
        await Async.WaitUntil(CanGrantPurchases, DestroyToken);
        await Async.Delay(SecondsBeforeGrant, DestroyToken);
        ShowPurchaseFailure(productId, reason);
        if (reason != PurchaseFailureReason.DuplicateTransaction)
            return;
        await RestoreNoAdsPurchase(productId, "duplicate transaction");
        await RefetchOwnedPurchases("duplicate transaction");
    }

    private void ShowPurchaseFailure(string productId, PurchaseFailureReason reason)
    {
        bool wasInProgress = _productIdsInProgress.Remove(productId);
        bool isUnpaid = reason is PurchaseFailureReason.NotPaidYet or PurchaseFailureReason.UserCancelled;
        // Who has left the wait knows that nothing is paid.
        if (wasInProgress || !isUnpaid)
        {
            PopupManager.Close<ShopLoadingPopup>();
            PopupManager.Open<PurchaseFailPopup>(popup => popup.Initialize(reason, productId));
        }
        var pendingPurchase = CurrentGame.Player?.GetOffers().FindPendingPurchase(productId);
        // A store that fails may deliver after all.
        bool canStillBePaid = reason is PurchaseFailureReason.NotPaidYet or PurchaseFailureReason.Unknown;
        if (pendingPurchase != null && !canStillBePaid)
        {
            pendingPurchase.IsRefused = true;
            EventBusRaiser.SaveBoard();
        }
        EventBus<PurchaseEvents.PurchaseFinished>.Raise(new(productId));
    }
}
