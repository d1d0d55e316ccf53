namespace RibbonRoom;

/// <summary>Limits how often the player can recharge empty spawners by watching ads.</summary>
public sealed class RechargeAdLimits(BoardData board, PlayerSave player)
{
    // ItemEntity.NoCapacityCounter has this value after an ad. It falls by one each time when the spawner becomes empty.
    private const int CounterAfterAd = 3,
        MaxCounterForNextAd = 1;

    private static RewardedAdsConfig Ads => CurrentGame.Balance.RewardedAdsConfig;

    public bool IsAdAllowed(BoardItemData spawner, ItemEntity item, int gemPrice)
    {
        var sets = board.ItemSetsConfig;
        var isTooSoonAfterLastAd = !sets.SpawnersUseBigCapacity && item.NoCapacityCounter > MaxCounterForNextAd;
        if (isTooSoonAfterLastAd || IsTooValuableForAd(gemPrice))
            return false;
        if (Ads.IsLimitReached(player.User.RewardedAdEntity.SpawnerRechargeAdCount, Ads.MaxSpawnerRechargeAdsPerDay))
            return false;
        return spawner is AutoSpawnerBoardItem ? sets.AutoSpawnersUseAltLogic : !item.IsSpecialTaskItem(board);
    }

    public static void DelayNextAd(ItemEntity item) => item.NoCapacityCounter = CounterAfterAd;

    private bool IsTooValuableForAd(int gemPrice)
    {
        var maxPrice = board.GetRewardedAdsConfig().MaxGemPriceReplaceableByAd;
        var hasMaxPrice = maxPrice != 0;
        return Ads.AreRewardedAdsActive && hasMaxPrice && gemPrice > maxPrice;
    }
}
