using System.Globalization;
using Prefix = Tavrel.FirebaseEvent.TriggerPrefix;

namespace VevazAzovaz.Shop;

// From the tap on a price to the result popup.
public sealed partial class IAPController : IEventReceiver<PurchaseEvent.PurchasePackageClick>, IEventReceiver<PurchaseEvent.SetTrigger>
{
    private const float BuyPurchaseDelayTime = 1,
        OnPurchaseCallbackDelayTime = 0.5f,
        ConfirmRetrySeconds = 5;

    private readonly List<string> _underWay = [];
    private PurchaseEvent.PurchasePackageClick? _click;
    private string _purchaseTrigger = "";

    public void OnEvent(PurchaseEvent.SetTrigger e) => _purchaseTrigger = e.Trigger;

    public void OnEvent(PurchaseEvent.PurchasePackageClick e)
    {
        if (Live.Player is null)
            return;
        _click = e;
        if (_purchaseTrigger == "")
            _purchaseTrigger = (
                e.IsInsideShopPopup ? Prefix.Shop
                : e.IsMeta ? Prefix.Meta
                : Prefix.Board
            ).Value;
        SDKController.Instance?.AppsflyerController.RememberPurchase("", e.RequestedPackageID, _purchaseTrigger);
        BuyProductID(e.RequestedPackageID).Forget();
    }

    /// <summary>From the tap on its price until it is granted or refused, also for an order from before the start.</summary>
    public bool IsPurchaseUnderWay(string productId) => _underWay.Contains(productId);

    private static bool IsReadyToGrant() =>
        MasterController.Instance is { IsMainSceneStarted: true, BoardEntity.IsInitialized: true } && PopupManager.Service.HasPopupScreen;

    private async Task BuyProductID(string productId)
    {
        if (string.IsNullOrWhiteSpace(productId))
        {
            LogManager.Log("IAPController BuyProductID FAIL. Product ID empty.");
            return;
        }

        // Nobody is kept waiting for an answer that is known beforehand.
        if (!_isConnected || !_store.TakesPayments)
        {
            PurchaseFailed(productId, _store.TakesPayments ? PurchaseFailureReason.Unknown : PurchaseFailureReason.PurchasingUnavailable);
            return;
        }

        LogManager.Log($"IAPController Purchasing product asynchronous: '{productId}'");
        _underWay.Add(productId);
        PopupManager.ShowShopLoadingPopup();
        if (IsPackageInitialized(productId))
            await Async.Delay(BuyPurchaseDelayTime, Life);
        else if (!await FetchProducts([Define(productId, FindPackage(productId))]))
        {
            PurchaseFailed(productId, PurchaseFailureReason.ProductUnavailable);
            return;
        }

        _store.Purchase(productId);
    }

    /// <summary>Each reported order waits for a board by itself, so none is lost to the next.</summary>
    private async Task ProcessValidPurchase(StoreOrder order)
    {
        LogManager.Log($"IAPController IAPPurchase product ID: {order.ProductID}");
        if (!IsPurchaseUnderWay(order.ProductID))
            _underWay.Add(order.ProductID);
        await Async.Until(IsReadyToGrant, Life);
        await Async.Delay(OnPurchaseCallbackDelayTime, Life);
        PopupManager.DismissShopLoadingPopup();
        await Async.Until(() => IsReadyToGrant() && FindPackage(order.ProductID)?.IsGrantable != false, Life);

        if (FindPackage(order.ProductID) is not { } package)
        {
            // Left unconfirmed: a later version may know it.
            LogManager.LogWarningAll(
                $"IAPController IAPPurchase cannot be granted, package unknown: {order.ProductID} tx={order.TransactionID}"
            );
        }
        else if (Ledger.IsTransactionGranted(order.TransactionID))
        {
            LogManager.LogWarningAll($"IAPController IAPPurchase already granted, skipping: {order.ProductID} tx={order.TransactionID}");
            await ConfirmOnceSaved(order);
        }
        else
            PurchaseSuccess(order, package, Live.Player!);
        _underWay.Remove(order.ProductID);
    }

    private void PurchaseSuccess(StoreOrder order, ShopBasePackage package, BoardEntity player)
    {
        // A purchase that the store brings up by itself has no click of its own.
        var click =
            _click is { } last && last.RequestedPackageID == order.ProductID ? last : new(order.ProductID, IsMeta: Live.IsHomeShown);
        var paid = PurchaseGrant.UpdateEntitiesAfterPurchaseSuccess(package, player, click.IsInsideShopPopup);

        Ledger.MarkTransactionGranted(order.TransactionID);
        ConfirmOnceSaved(order).Forget();
        EventBusRaiser.SaveDataToCloud(player);

        string trigger = DeterminePurchaseTrigger(package, click);
        if (_purchaseTrigger != "")
            SDKController.Instance?.AppsflyerController.RememberPurchase(
                order.TransactionID,
                order.ProductID,
                trigger,
                package.ReportedOffer
            );
        PopupManager.DisablePopupsPrePurchasePopup();
        if (package is ShopSeasonPassPackage pass)
            pass.ShowSuccess();
        else if (_click != null || package is not ShopNoAdsPackage)
            PopupManager.ShowPurchaseSuccess(package, paid, click);

        var result = Describe(order.ProductID, click) with
        {
            TransactionID = order.TransactionID,
            IsSuccess = true,
            IsNoAds = package.EndsAds,
            PackageGemAmount = paid.Gems,
        };
        try
        {
            EventBus<PurchaseEvent.PurchaseResult>.Raise(result);
        }
        catch (Exception failure)
        {
            // What has been paid and granted is still to be reported.
            LogManager.LogWarningAll($"PurchaseResult handler exception: {failure.Message} {failure.StackTrace}");
        }
        EventBus<FirebaseEvent.PurchaseFinish>.Raise(
            new(player, order.ProductID, paid.Gems, trigger, true, order.TransactionID, result.LocalPrice, result.GlobalPrice)
        );
        _purchaseTrigger = "";
    }

    /// <summary>
    /// The goods and the ledger's line reach the disk as one, and only then may the store forget the order: neither a crash
    /// nor a full disk loses the purchase or pays it twice.
    /// </summary>
    private async Task ConfirmOnceSaved(StoreOrder order)
    {
        while (!Save())
            await Async.RealDelay(ConfirmRetrySeconds, Life);
        _store.Confirm(order);

        bool Save()
        {
            JsonUtils.SaveObjectMap(new() { [MasterController.KeyDefaultBoardLabel] = Live.Player!, [IAPPACKAGE_LABEL] = Ledger });
            return MasterController.Instance.FinishSaving();
        }
    }

    private async Task OnPurchaseFailed(string productId, PurchaseFailureReason reason)
    {
        LogManager.LogAll($"IAPController OnPurchaseFailed: FAIL. Product: '{productId}', PurchaseFailureReason: {reason}");
        await Async.Delay(OnPurchaseCallbackDelayTime, Life);
        PurchaseFailed(productId, reason);
        if (reason != PurchaseFailureReason.DuplicateTransaction)
            return;
        await RestoreOwnedNoAdsIfApplicable(productId, "duplicate transaction");
        await RefetchOwnedPurchases("duplicate transaction");
    }

    private void PurchaseFailed(string productId, PurchaseFailureReason reason)
    {
        _underWay.Remove(productId);
        PopupManager.ShowPurchaseFail(reason, productId);
        EventBus<PurchaseEvent.PurchaseResult>.Raise(Describe(productId, _click ?? default));
    }

    /// <summary>Where the player was when she bought, as reports name it.</summary>
    private string DeterminePurchaseTrigger(ShopBasePackage package, PurchaseEvent.PurchasePackageClick click)
    {
        string? eventTag = Live.ShownBoard is { IsEventBoard: true } board ? board.BoardData.EventData?.EventTag : null;
        if (eventTag != null && !click.IsInsideShopPopup)
            return PopupManager.GetActivePopup<BoardEventOfferPopup>()?.PurchaseTrigger is { Length: > 0 } trigger
                ? trigger
                : $"{eventTag}_offer";
        string prefix = eventTag == null ? "" : $"{eventTag}_";
        return package switch
        {
            ShopEndlessPackage => Prefix.Meta.Value,
            OrlansSafeGemOffer => prefix + (click.IsMeta ? Prefix.Meta : Prefix.Board).Value,
            ShopDailyjackpotPackage => Prefix.DailyJackpot.Value,
            _ => prefix + (_purchaseTrigger == "" ? Prefix.Shop.Value : _purchaseTrigger),
        };
    }

    private PurchaseEvent.PurchaseResult Describe(string productId, PurchaseEvent.PurchasePackageClick click)
    {
        var package = FindPackage(productId);
        return new(
            productId,
            "",
            GetRealPackage(productId),
            click.IsInsideShopPopup,
            IsEndless: click.IsEndless,
            IsSpecificOffer: package is ShopBaseSpecialOffer and not OrlansSafeGemOffer
                && (package is not ShopGemPackage || package.EndsAds),
            IsPopupOffer: package is ShopTieredOfferPackage,
            IsDailyJackpot: IsDailyJackpotPackage(productId),
            IsSeasonPass: package is ShopSeasonPassPackage,
            LocalPrice: package?.GetPurchasePrice() ?? "",
            GlobalPrice: (package?.GetPriceCent() ?? 0).ToString(CultureInfo.InvariantCulture)
        );
    }
}
