namespace RibbonRoom;

// Filling the shelf anew for a price. A refused request changes nothing.
public sealed partial class HotSalesHandler
{
    public const string ShopReason = "hotsales_shop",
        ItemTreeReason = "hotsales_itemTree",
        RefreshReason = "hotsales_refresh";

    public enum RefreshGemResult
    {
        Success,
        Fail,
        FailCapOverflow,
        FailNotEnoughGem,
    }

    /// <summary>A few times in each period, and up to a level.</summary>
    public bool CanRefreshForAd =>
        AdController.HasRewardedAds
        && _player.User.Level < _config.RewardedUpperLevelBoundary
        && _entity.RewardedRefreshCount < _config.RewardedRefreshCap;

    public int GetRefreshGemCost() => _config.RefreshGemPrice;

    public bool IsGemRefreshLimitReached() => _entity.GemRefreshCount >= _config.GemRefreshCap;

    public RefreshGemResult TryRefreshWithGem()
    {
        if (IsGemRefreshLimitReached())
            return RefreshGemResult.FailCapOverflow;
        if (!Wallet.TrySpend(CollectableType.Gem, GetRefreshGemCost(), RefreshReason))
            return RefreshGemResult.FailNotEnoughGem;
        _entity.GemRefreshCount++;
        CompletePaidRefresh();
        return RefreshGemResult.Success;
    }

    /// <summary>She has watched the clip.</summary>
    public void RefreshForWatchedAd()
    {
        _entity.RewardedRefreshCount++;
        CompletePaidRefresh();
    }

    private void CompletePaidRefresh()
    {
        Restock();
        Slots.ForEach(slot => slot.ReportShown());
        EventBus<ShelfEvents.ShelfRestocked>.Raise(new(this));
    }
}
