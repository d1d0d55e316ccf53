namespace RibbonRoom;

// Filling the shelf anew for a price. A refused request changes nothing.
public sealed partial class HotSalesHandler
{
    public const string ShopTrigger = "hotsales_shop",
        ItemTreeTrigger = "hotsales_itemTree",
        RefreshTrigger = "hotsales_refresh";

    public enum RefreshGemResult
    {
        Success,
        Fail,
        FailCapOverflow,
        FailNotEnoughGem,
    }

    /// <summary>A few times in each period, and up to a level.</summary>
    public bool CanRefreshForClip =>
        AdController.HasRewardedAds
        && _player.User.Level < _config.RewardedUpperLevelBoundary
        && _entity.RewardedRefreshCount < _config.RewardedRefreshCap;

    public int GetRefreshGemCost() => _config.RefreshGemPrice;

    public bool IsGemRefreshCountExceed() => _entity.GemRefreshCount >= _config.GemRefreshCap;

    public RefreshGemResult TryRefreshWithGem()
    {
        if (IsGemRefreshCountExceed())
            return RefreshGemResult.FailCapOverflow;
        if (!Wallet.Spend(CollectableType.Gem, GetRefreshGemCost(), RefreshTrigger))
            return RefreshGemResult.FailNotEnoughGem;
        _entity.GemRefreshCount++;
        RefreshForAPrice();
        return RefreshGemResult.Success;
    }

    /// <summary>She has watched the clip.</summary>
    public void RefreshWithRewarded()
    {
        _entity.RewardedRefreshCount++;
        RefreshForAPrice();
    }

    private void RefreshForAPrice()
    {
        Restock();
        Slots.ForEach(slot => slot.ReportShown());
        EventBus<ShelfEvents.Restocked>.Raise(new(this));
    }
}
