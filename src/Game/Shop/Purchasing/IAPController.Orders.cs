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
        var slip = FindPackage(click.ProductId) is { } package ? PendingPurchase.CreatePendingPurchase(package, click) : null;
        if (slip != null)
            player.GetOffers().AddPendingPurchase(slip);
        EventBusRaiser.SaveBoard();
        SDKController.Instance?.AttributionController.SavePurchaseReason("", click.ProductId, PendingPurchase.GetPurchaseLocation(click));
        RequestPurchaseFromStore(click.ProductId, slip?.Number).FireAndForget();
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
        bool isAsked = false,
            hasLeft = false;
        ShopLoadingPopup.Open(onCancelled: () =>
        {
            hasLeft = true;
            ShowPurchaseFailure(productId, isAsked ? PurchaseFailureReason.NotPaidYet : PurchaseFailureReason.UserCancelled);
        });
        bool isKnown = IsProductFetched(productId);
        if (isKnown)
            await Async.Delay(SecondsBeforePurchaseRequest, DestroyToken);
        else
            isKnown = await FetchProducts([CreateProductDefinition(productId, FindPackage(productId))]);
        if (hasLeft)
            return;
        if (!isKnown)
        {
            ShowPurchaseFailure(productId, PurchaseFailureReason.ProductUnavailable);
            return;
        }

        // Whatever happens over the store's sheet, what it was opened for is on the disk.
        MasterController.Instance.SaveToDiskNow();
        isAsked = true;
        if (!PaymentStore.TryCall(store => store.Purchase(productId, pendingPurchaseNumber)))
            ShowPurchaseFailure(productId, PurchaseFailureReason.Unknown);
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
        if (IsOrderGranted(order))
            LogManager.LogWarningAlways($"IAPController IAPPurchase already granted, skipping: {order.ProductID} tx={order.TransactionID}");
        else if (
            !TryGrantOrder(order, CurrentGame.Player!.GetOffers().FindPendingPurchase(order) ?? PurchaseLedger.FindPendingPurchase(order))
        )
            return;

        // Saved, also on the server. That may answer with another device's further game. It begins in this one's place, and hears of the order anew.
        await MasterController.Instance.UploadSave(CurrentGame.Player);
        await MasterController.Instance.SaveReplacement;
        while (!CanGrantPurchases() || !MasterController.Instance.SaveToDiskNow())
            await Async.DelayInRealTime(ConfirmRetrySeconds, DestroyToken);

        // Confirmed: neither a crash nor a full disk can lose the goods any more.
        if (PurchaseLedger.TryMarkTransactionGranted(order.TransactionID))
        {
            SaveWorker.Instance?.QueueSave(IAPPACKAGE_LABEL, PurchaseLedger);
            SaveWorker.Instance?.SaveAllNow();
        }
        while (!PaymentStore.TryCall(store => store.ConfirmOrder(order)))
            await Async.DelayInRealTime(ConfirmRetrySeconds, DestroyToken);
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
    private bool TryGrantOrder(StoreOrder order, PendingPurchase? pendingPurchase)
    {
        if (FindPackage(order.ProductID, pendingPurchase) is not { } package)
        {
            LogManager.LogWarningAlways(
                $"IAPController IAPPurchase cannot be granted, package unknown: {order.ProductID} tx={order.TransactionID}"
            );
            return false;
        }

        var player = CurrentGame.Player!;
        var slip = pendingPurchase
            ?? PendingPurchase.CreatePendingPurchase(
                package,
                new(order.ProductID, IsOnHomeScreen: CurrentGame.IsHomeScreenSelected, PurchaseReason: Prefix.Shop.Value)
            );
        var paid = PurchaseGranter.GrantPackage(package, slip, player, order.TransactionID);
        player.GetOffers().RemovePaidPurchase(slip);
        PurchaseLedger.AddUnconfirmedPurchase(slip, order.TransactionID);
        SaveWorker.Instance?.QueueSave(IAPPACKAGE_LABEL, PurchaseLedger);
        // Whatever fails in there, she has the goods.
        Log.RunAndLogErrors(() => ShowAndReportGrantedOrder(order, package, paid, slip, wasOrderedHere: pendingPurchase != null));
        return true;
    }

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
        var package = FindPackage(productId) ?? IAPPackagesConfig.Packages.Find(package => package.ID == pendingPurchase?.PackageID);
        if (pendingPurchase is null)
            return package is { IsKnown: true } ? package : null;
        return package ?? (pendingPurchase.AllContents.IsEmpty ? null : new DiscontinuedPackage(pendingPurchase));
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
        if (player.PopupOffersEntity?.BroughtAlong is not { Count: > 0 } along)
            return;
        PackageContents all = new();
        (ShopBasePackage Package, PendingPurchase Slip)? last = null;
        foreach (var bought in along.ToList())
            Log.RunAndLogErrors(() => Bring(bought.TransactionID ?? "", bought.Slip!));
        // One thank-you for all.
        last?.Package.ShowPurchaseComplete(all, last.Value.Slip);
        // One that fails before it stands in the history is still owed.
        along.RemoveAll(bought => player.Meta.HasTransaction(bought.TransactionID));

        void Bring(string id, PendingPurchase slip)
        {
            if (player.Meta.HasTransaction(id) || FindPackage(slip.ProductID, slip) is not { } package)
                return;
            var paid = PurchaseGranter.GrantPackage(package, slip, player, id);
            if (slip.CameAlong)
                return;
            slip.CameAlong = true;
            // Among the rest, an event's energy would look like the player's own.
            if (package is ShopSeasonPassPackage || paid is { Energy: > 0, EnergyBoard: not null })
                package.ShowPurchaseComplete(paid, slip);
            else
                (all, last) = (all.CombineWith(paid), (package, slip));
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
        // Who has left the wait knows that nothing is paid.
        if (
            _productIdsInProgress.Remove(productId)
            || reason is not (PurchaseFailureReason.NotPaidYet or PurchaseFailureReason.UserCancelled)
        )
        {
            PopupManager.Close<ShopLoadingPopup>();
            PopupManager.Open<PurchaseFailPopup>(popup => popup.Initialize(reason, productId));
        }
        var slip = CurrentGame.Player?.GetOffers().FindPendingPurchase(productId);
        // A store that fails may deliver after all.
        if (slip != null && reason is not (PurchaseFailureReason.NotPaidYet or PurchaseFailureReason.Unknown))
        {
            slip.IsRefused = true;
            EventBusRaiser.SaveBoard();
        }

        EventBus<PurchaseEvents.PurchaseFinished>.Raise(new(productId));
    }
}
