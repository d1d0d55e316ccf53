using static RibbonRoom.PurchaseResult;

namespace RibbonRoom;

// Buying a slot or a refresh. A refused request changes nothing.
public sealed partial class HotSalesHandler
{
    public const string ShopTrigger = "hotsales_shop",
        ItemTreeTrigger = "hotsales_itemTree";
    private const string RefreshTrigger = "hotsales_refresh";

    public enum RefreshRewardedResult
    {
        SuccessAfterRewarded,
        SuccessBeforeRewarded,
        Fail,
        FailCapOverflow,
        FailLevelOverflow,
        FailRewardedNotReady,
    }

    public enum RefreshGemResult
    {
        Success,
        Fail,
        FailCapOverflow,
        FailNotEnoughGem,
    }

    public enum PurchaseLocation
    {
        Shop,
        ItemTree,
    }

    public enum ReportLocation
    {
        Shop,
        ItemTree,
        TaskArea,
    }

    public static string SpendTrigger(PurchaseLocation location) =>
        location == PurchaseLocation.ItemTree ? "hotsales_item_itemtree" : "hotsales_item_shop";

    public int GetRefreshGemCost() => _config.RefreshGemPrice;

    public bool IsRewardedRefreshOptionAvailable() =>
        AdController.HasRewardedAds && _player.User.Level < _config.RewardedUpperLevelBoundary;

    public bool IsRewardedRefreshCountExceed() => _entity.RewardedRefreshCount >= _config.RewardedRefreshCap;

    public bool IsGemRefreshCountExceed() => _entity.GemRefreshCount >= _config.GemRefreshCap;

    public RefreshGemResult TryRefreshWithGem()
    {
        if (IsGemRefreshCountExceed())
            return RefreshGemResult.FailCapOverflow;
        if (!Purse.Spend(CollectableType.Gem, GetRefreshGemCost(), RefreshTrigger))
            return RefreshGemResult.FailNotEnoughGem;
        _entity.GemRefreshCount++;
        RefreshForAPrice();
        return RefreshGemResult.Success;
    }

    public RefreshRewardedResult TryRefreshWithRewarded()
    {
        if (IsRewardedRefreshCountExceed())
            return RefreshRewardedResult.FailCapOverflow;
        if (!IsRewardedRefreshOptionAvailable())
            return RefreshRewardedResult.FailLevelOverflow;
        return RewardedHandler.TryShowAd(RefreshTrigger) switch
        {
            RewardedResult.SuccessBeforeRewarded => RefreshRewardedResult.SuccessBeforeRewarded,
            RewardedResult.FailRewardedNotReady => RefreshRewardedResult.FailRewardedNotReady,
            _ => RefreshRewardedResult.Fail,
        };
    }

    public void RefreshWithRewarded()
    {
        _entity.RewardedRefreshCount++;
        RefreshForAPrice();
    }

    /// <summary>The items are sold in two places, which reports tell apart.</summary>
    public IShelfHandler<HotSalesSlot> At(PurchaseLocation location) => new Counter(this, location);

    public void ReportShown() => Slots.ForEach(slot => EventBus<ReportEvent.HotSalesShow>.Raise(new(slot, ReportLocation.Shop)));

    private void RefreshForAPrice()
    {
        Restock();
        ReportShown();
        EventBus<HotSalesEvents.Refresh>.Raise(new());
    }

    private void HandOver(HotSalesSlot slot, PurchaseLocation location)
    {
        slot.SlotEntity.RemainingCount--;
        _player.User.Win(slot.ItemInfo.SetID, slot.ItemInfo.Level, slot.IsRewarded() ? "hotsales_rv" : "hotsales_gemspend");
        var place = location == PurchaseLocation.ItemTree ? ReportLocation.ItemTree : ReportLocation.Shop;
        EventBus<ReportEvent.HotSalesGet>.Raise(new(slot, place));
        EventBus<ReportEvent.HotSalesShow>.Raise(new(slot, place));
        EventBus<HotSalesEvents.SlotPurchased>.Raise(new(slot));
        SaveBoard();
    }

    private sealed record Counter(HotSalesHandler Sales, PurchaseLocation Location) : IShelfHandler<HotSalesSlot>
    {
        public string Trigger => SpendTrigger(Location);

        public void GainReward(HotSalesSlot slot) => Sales.HandOver(slot, Location);
    }
}
