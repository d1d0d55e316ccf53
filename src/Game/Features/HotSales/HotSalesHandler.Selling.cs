namespace RibbonRoom;

// The player can pay for new items on sale. If the payment fails, nothing changes.
public sealed partial class HotSalesHandler
{
    public const string ShopReason = "hotsales_shop",
        ItemTreeReason = "hotsales_itemTree",
        RefreshReason = "hotsales_refresh";

    public enum GemRefreshResult
    {
        Success,
        Fail,
        FailCapOverflow,
        FailNotEnoughGem,
    }

    /// <summary>True if the player can get new items for an ad: a few times in each period, and up to a player level.</summary>
    public bool CanRefreshForAd =>
        AdController.HasRewardedAds
        && _player.User.Level < _config.RewardedUpperLevelBoundary
        && _entity.RewardedRefreshCount < _config.RewardedRefreshCap;

    public int GetRefreshGemCost() => _config.RefreshGemPrice;

    public bool IsGemRefreshLimitReached() => _entity.GemRefreshCount >= _config.GemRefreshCap;

    public GemRefreshResult TryRefreshWithGems()
    {
        if (IsGemRefreshLimitReached())
            return GemRefreshResult.FailCapOverflow;
        if (!Wallet.TrySpend(CollectableType.Gem, GetRefreshGemCost(), RefreshReason))
            return GemRefreshResult.FailNotEnoughGem;
        _entity.GemRefreshCount++;
        CompletePaidRefresh();
        return GemRefreshResult.Success;
    }

    /// <summary>Called after the player has watched the ad.</summary>
    public void RefreshForWatchedAd()
    {
        _entity.RewardedRefreshCount++;
        CompletePaidRefresh();
    }

    private void CompletePaidRefresh()
    {
        Restock();
        Slots.ForEach(slot => slot.ReportRewardShown());
        EventBus<ShelfEvents.ShelfRestocked>.Raise(new(this));
    }
}
