namespace RibbonRoom;

// Replaces the items on sale if the player pays for it, with gems or by watching an ad. If the payment fails, nothing changes.
public sealed partial class HotSalesHandler
{
    public const string ShopGemPurchaseReasonForAnalytics = "hotsales_shop",
        ItemTreeGemPurchaseReasonForAnalytics = "hotsales_itemTree",
        StockRefreshReasonForAnalytics = "hotsales_refresh";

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
    public bool CanRefreshStockByWatchingAd =>
        AdController.SupportsRewardedAds
        && _player.User.Level < _config.RewardedUpperLevelBoundary
        && _savedHotSales.RewardedRefreshCount < _config.RewardedRefreshCap;

    public int GetStockRefreshGemCost() => _config.RefreshGemPrice;

    public bool IsLimitOfGemPaidRefreshesReached() => _savedHotSales.GemRefreshCount >= _config.GemRefreshCap;

    public StockRefreshResult TryRefreshStockWithGems()
    {
        if (IsLimitOfGemPaidRefreshesReached())
            return StockRefreshResult.FailCapOverflow;
        return CurrentGame.ChangeSaveOrRestore(() =>
        {
            if (!_player.Wallet.TrySpend(CollectableType.Gem, GetStockRefreshGemCost(), StockRefreshReasonForAnalytics))
                return StockRefreshResult.FailNotEnoughGem;
            _savedHotSales.GemRefreshCount++;
            SaveChanges.RunIfUndone(RestoreOrPickSlotItems);
            RestockAfterPayment();
            return StockRefreshResult.Success;
        });
    }

    /// <summary>Called after the player has watched the ad.</summary>
    public void RefreshStockAfterAd()
    {
        _savedHotSales.RewardedRefreshCount++;
        RestockAfterPayment();
    }

    private void RestockAfterPayment()
    {
        RestockSlots();
        Log.RunAndLogErrors(() => Slots.ForEach(slot => slot.ReportRewardShown()));
        EventBus<ShopShelfEvents.ShelfRestocked>.Raise(new(this));
    }

    /// <summary>Resets how often the player has paid to replace the items on sale.</summary>
    public void ResetPaidStockRefreshCounts()
    {
        _savedHotSales.GemRefreshCount = 0;
        _savedHotSales.RewardedRefreshCount = 0;
        SavePlayerData();
    }
}
