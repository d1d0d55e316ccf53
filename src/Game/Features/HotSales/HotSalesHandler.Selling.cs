namespace RibbonRoom;

// Replaces the items on sale if the player pays for it, with gems or by watching an ad. If the payment fails, nothing changes.
public sealed partial class HotSalesHandler
{
    public const string ShopPurchaseReason = "hotsales_shop",
        ItemTreePurchaseReason = "hotsales_itemTree",
        StockRefreshReason = "hotsales_refresh";

    public enum StockRefreshResult
    {
        Success,
        Fail,
        FailCapOverflow,
        FailNotEnoughGem,
    }

    /// <summary>
    /// True if the player can replace the items on sale by watching an ad. This is possible a few times in each sale period, and only up to
    /// a certain player level.
    /// </summary>
    public bool CanRefreshStockForAd =>
        AdController.SupportsRewardedAds
        && _player.User.Level < _config.RewardedUpperLevelBoundary
        && _savedHotSales.RewardedRefreshCount < _config.RewardedRefreshCap;

    public int GetStockRefreshGemCost() => _config.RefreshGemPrice;

    public bool IsGemRefreshLimitReached() => _savedHotSales.GemRefreshCount >= _config.GemRefreshCap;

    public StockRefreshResult TryRefreshStockWithGems()
    {
        if (IsGemRefreshLimitReached())
            return StockRefreshResult.FailCapOverflow;
        if (!Wallet.TrySpend(CollectableType.Gem, GetStockRefreshGemCost(), StockRefreshReason))
            return StockRefreshResult.FailNotEnoughGem;
        _savedHotSales.GemRefreshCount++;
        RestockAfterPaidRefresh();
        return StockRefreshResult.Success;
    }

    /// <summary>Called after the player has watched the ad.</summary>
    public void RefreshStockAfterAd()
    {
        _savedHotSales.RewardedRefreshCount++;
        RestockAfterPaidRefresh();
    }

    private void RestockAfterPaidRefresh()
    {
        RestockSlots();
        Slots.ForEach(slot => slot.ReportRewardShown());
        EventBus<ShelfEvents.ShelfRestocked>.Raise(new(this));
    }
}
