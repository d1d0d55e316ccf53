using Prefix = RibbonRoom.ReportEvent.TriggerPrefix;

namespace RibbonRoom;

// The way of an order. Buy notes what stands beside the price and asks the store; Deliver goes on as soon as that is paid.
public sealed partial class IAPController
{
    private const float BuyPurchaseDelayTime = 1,
        OnPurchaseCallbackDelayTime = 0.5f,
        ConfirmRetrySeconds = 5;

    private readonly List<string> _underWay = [];

    public void Buy(PurchaseClick e)
    {
        if (CurrentGame.Player is not { } player)
            return;
        if (e.OfferItemPackage != null)
            player.GetOffers().LastClickedOfferPackage = e.OfferItemPackage;
        var slip = FindPackage(e.RequestedPackageID) is { } package ? PendingPurchase.Write(package, e) : null;
        if (slip != null)
            player.GetOffers().Keep(slip);
        EventBusRaiser.SaveBoard();
        SDKController.Instance?.AttributionController.RememberPurchase("", e.RequestedPackageID, PendingPurchase.EntryPointOf(e));
        AskStore(e.RequestedPackageID, slip?.Number).Forget();
    }

    /// <summary>From the tap on its price until it is granted, refused or no longer waited for; also for an order from before the start.</summary>
    public bool IsPurchaseUnderWay(string productId) => _underWay.Contains(productId);

    /// <summary>A record that is about to be replaced is no longer saved: what it got would be lost.</summary>
    internal static bool IsReadyToGrant() =>
        SaveWorker.Instance is { IsLocked: false }
        && MasterController.Instance is { IsMainSceneStarted: true, BoardEntity.IsInitialized: true }
        && PopupManager.Service.HasPopupScreen;

    /// <summary>She waits for an order or a refusal. If she leaves, what is paid later comes all the same.</summary>
    private async Task AskStore(string productId, string? slip)
    {
        if (string.IsNullOrWhiteSpace(productId))
        {
            LogManager.Log("IAPController BuyProductID FAIL. Product ID empty.");
            return;
        }

        // Nobody is kept waiting for an answer that is known beforehand.
        bool isClosed = Seller.Ask(store => !store.TakesPayments);
        if (!_isConnected || isClosed)
        {
            LogManager.Log("IAPController BuyProductID FAIL. Not initialized.");
            PurchaseFailed(productId, isClosed ? PurchaseFailureReason.PurchasingUnavailable : PurchaseFailureReason.Unknown);
            return;
        }

        LogManager.Log($"IAPController Purchasing product asynchronous: '{productId}'");
        _underWay.Add(productId);
        bool isAsked = false,
            hasLeft = false;
        ShopLoadingPopup.Open(leave: () =>
        {
            hasLeft = true;
            PurchaseFailed(productId, isAsked ? PurchaseFailureReason.NotPaidYet : PurchaseFailureReason.UserCancelled);
        });
        bool isKnown = IsPackageInitialized(productId);
        if (isKnown)
            await Async.Delay(BuyPurchaseDelayTime, Life);
        else
            isKnown = await FetchProducts([Define(productId, FindPackage(productId))]);
        if (hasLeft)
            return;
        if (!isKnown)
        {
            PurchaseFailed(productId, PurchaseFailureReason.ProductUnavailable);
            return;
        }

        // Whatever happens over the store's sheet, what it was opened for is on the disk.
        MasterController.Instance.FinishSaving();
        isAsked = true;
        if (!Seller.Tell(store => store.Purchase(productId, slip)))
            PurchaseFailed(productId, PurchaseFailureReason.Unknown);
    }

    /// <summary>
    /// From the store's word that an order is paid, now or at a later start, to the game's word that she has it. The game may end on any line:
    /// then the store reports the order again, and what is done is not done twice.
    /// </summary>
    private async Task Deliver(StoreOrder order)
    {
        LogManager.Log($"IAPController IAPPurchase product ID: {order.ProductID}");
        // Paid. Each order waits for a board by itself, so none is lost to the next.
        if (!IsPurchaseUnderWay(order.ProductID))
            _underWay.Add(order.ProductID);
        if (!IsReadyToGrant())
            LogManager.Log("IAPController IAPPurchase Has Waiting Purchase");
        await UntilReadyToGrant();
        PopupManager.Close<ShopLoadingPopup>();
        _underWay.Remove(order.ProductID);

        // Granted.
        if (IsGranted(order))
            LogManager.LogWarningToAll($"IAPController IAPPurchase already granted, skipping: {order.ProductID} tx={order.TransactionID}");
        else if (!Grant(order, CurrentGame.Player!.GetOffers().FindSlip(order) ?? Ledger.FindSlip(order)))
            return;

        // Saved, also on the server. That may answer with another device's further game. It begins in this one's place, and hears of the order anew.
        await MasterController.Instance.UpdateUserDataInCloudDelayed(CurrentGame.Player);
        await MasterController.Instance.Takeover;
        while (!IsReadyToGrant() || !MasterController.Instance.FinishSaving())
            await Async.RealDelay(ConfirmRetrySeconds, Life);

        // Confirmed: neither a crash nor a full disk can lose the goods any more.
        if (Ledger.MarkTransactionGranted(order.TransactionID))
        {
            SaveWorker.Instance?.Save(IAPPACKAGE_LABEL, Ledger);
            SaveWorker.Instance?.Finish();
        }
        while (!Seller.Tell(store => store.Confirm(order)))
            await Async.RealDelay(ConfirmRetrySeconds, Life);
    }

    private async Task UntilReadyToGrant()
    {
        await Async.Until(IsReadyToGrant, Life);
        await Async.Delay(OnPurchaseCallbackDelayTime, Life);
        await Async.Until(IsReadyToGrant, Life);
    }

    /// <summary>The player's own history knows it as soon as she has the first of the goods, the ledger once they are on the disk.</summary>
    private bool IsGranted(StoreOrder order) =>
        Ledger.IsTransactionGranted(order.TransactionID)
        || CurrentGame.Player!.Meta.HasOrder(order.TransactionID)
        || CurrentGame.Player!.GetOffers().BroughtAlong.Exists(bought => bought.TransactionID == order.TransactionID);

    /// <summary>Pays the order, and thanks the player.</summary>
    /// <param name="pressed">None for an order from another device, or of a version that took no notes.</param>
    /// <returns>False where nothing tells what it brings. That stays with the store: a later version may know it.</returns>
    private bool Grant(StoreOrder order, PendingPurchase? pressed)
    {
        if (FindPackage(order.ProductID, pressed) is not { } package)
        {
            LogManager.LogWarningToAll(
                $"IAPController IAPPurchase cannot be granted, package unknown: {order.ProductID} tx={order.TransactionID}"
            );
            return false;
        }

        var player = CurrentGame.Player!;
        var slip = pressed ?? PendingPurchase.Write(package, new(order.ProductID, IsMeta: CurrentGame.IsHomeChosen, Trigger: Prefix.Shop.Value));
        var paid = PurchaseGrant.UpdateEntitiesAfterPurchaseSuccess(package, slip, player, order.TransactionID);
        player.GetOffers().Redeem(slip);
        Ledger.Keep(slip, order.TransactionID);
        SaveWorker.Instance?.Save(IAPPACKAGE_LABEL, Ledger);
        // Whatever fails in there, she has the goods.
        Log.Guard(() => Thank(order, package, paid, slip, wasPressed: pressed != null));
        return true;
    }

    private void Thank(StoreOrder order, ShopBasePackage package, PackageContents paid, PendingPurchase slip, bool wasPressed)
    {
        if (wasPressed)
            SDKController.Instance?.AttributionController.RememberPurchase(order.TransactionID, order.ProductID, slip.Trigger, slip.Offer);
        // The bubbles stay held from the shop to the thanks.
        var pause = Node.Add<BubblePause>();
        PopupManager.Service.CloseAll(popup => popup.ShouldDismissPopupWhenPurchaseSuccess());
        if (wasPressed || package is not ShopNoAdsPackage)
            package.ShowThanks(paid, slip);
        pause.Remove();

        var price = $"{package.GetPriceCent()}";
        EventBus<PurchaseEvent.PurchaseResult>.Raise(new(order.ProductID, order.TransactionID, IsSuccess: true, GlobalPrice: price));
        EventBus<ReportEvent.PurchaseFinish>.Raise(
            new(
                CurrentGame.Player!,
                order.ProductID,
                paid.Gems,
                slip.Trigger,
                IsSuccess: true,
                order.TransactionID,
                package.GetPurchasePrice(),
                price,
                slip.Offer
            )
        );
    }

    /// <summary>None if nothing tells what the order brings.</summary>
    private ShopBasePackage? FindPackage(string productId, PendingPurchase? slip)
    {
        var package = FindPackage(productId) ?? IAPPackagesConfig.Packages.Find(package => package.ID == slip?.PackageID);
        if (slip is null)
            return package is { IsKnown: true } ? package : null;
        return package ?? (slip.Whole.IsEmpty ? null : new ShopSoldPackage(slip));
    }

    /// <summary>What was paid in a game that waits here for its own player is not paid again to whoever plays next.</summary>
    public void CountAsConfirmed(BoardEntity game)
    {
        foreach (var id in Ledger.Unconfirmed.Keys.Where(game.Meta.HasOrder).ToList())
            Ledger.MarkTransactionGranted(id);
        SaveWorker.Instance?.Save(IAPPACKAGE_LABEL, Ledger);
    }

    /// <summary>What she has bought in a game that gave way to the one of another device. The store knows it as confirmed.</summary>
    public async Task GrantWhatCameAlong()
    {
        await UntilReadyToGrant();
        var player = CurrentGame.Player!;
        if (player.PopupOffersEntity?.BroughtAlong is not { Count: > 0 } along)
            return;
        PackageContents all = new();
        (ShopBasePackage Package, PendingPurchase Slip)? last = null;
        foreach (var bought in along.ToList())
            Log.Guard(() => Bring(bought.TransactionID ?? "", bought.Slip!));
        // One thank-you for all.
        last?.Package.ShowThanks(all, last.Value.Slip);
        // One that fails before it stands in the history is still owed.
        along.RemoveAll(bought => player.Meta.HasOrder(bought.TransactionID));

        void Bring(string id, PendingPurchase slip)
        {
            if (player.Meta.HasOrder(id) || FindPackage(slip.ProductID, slip) is not { } package)
                return;
            var paid = PurchaseGrant.UpdateEntitiesAfterPurchaseSuccess(package, slip, player, id);
            if (slip.CameAlong)
                return;
            slip.CameAlong = true;
            // Among the rest, an event's energy would look like the player's own.
            if (package is ShopSeasonPassPackage || paid is { Energy: > 0, EnergyBoard: not null })
                package.ShowThanks(paid, slip);
            else
                (all, last) = (all.With(paid), (package, slip));
        }
    }

    private async Task OnPurchaseFailed(string productId, PurchaseFailureReason reason)
    {
        LogManager.LogToAll($"IAPController OnPurchaseFailed: FAIL. Product: '{productId}', PurchaseFailureReason: {reason}");
        // It may come at a start, of a payment that has waited since the last one.
        await Async.Until(IsReadyToGrant, Life);
        await Async.Delay(OnPurchaseCallbackDelayTime, Life);
        PurchaseFailed(productId, reason);
        if (reason != PurchaseFailureReason.DuplicateTransaction)
            return;
        await RestoreOwnedNoAdsIfApplicable(productId, "duplicate transaction");
        await RefetchOwnedPurchases("duplicate transaction");
    }

    private void PurchaseFailed(string productId, PurchaseFailureReason reason)
    {
        // Who has left the wait knows that nothing is paid.
        if (_underWay.Remove(productId) || reason is not (PurchaseFailureReason.NotPaidYet or PurchaseFailureReason.UserCancelled))
        {
            PopupManager.Close<ShopLoadingPopup>();
            PopupManager.Open<PurchaseFailPopup>(popup => popup.Initialize(reason, productId));
        }
        var slip = CurrentGame.Player?.GetOffers().FindSlip(productId);
        // A store that fails may deliver after all.
        if (slip != null && reason is not (PurchaseFailureReason.NotPaidYet or PurchaseFailureReason.Unknown))
        {
            slip.IsRefused = true;
            EventBusRaiser.SaveBoard();
        }

        EventBus<PurchaseEvent.PurchaseResult>.Raise(new(productId));
    }
}
