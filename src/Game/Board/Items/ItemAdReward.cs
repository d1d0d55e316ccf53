/*
 * Applies the effect of a watched ad according to the item's current state. The cases are tried in
 * order and at most one applies, so a bubbled spawner without capacity only loses its bubble. An
 * item that fits no case gets nothing.
 */
namespace RibbonRoom;

/// <summary>The reward of an ad for an item: its bubble pops, it is refilled, or it opens.</summary>
public sealed class ItemAdReward(ItemController item)
{
    private WatchedAdCountsEntity AdCounts => item.Board.PlayerSave.User.RewardedAdEntity;

    public void Grant()
    {
        if (item.Entity.IsBubbled)
        {
            RechargeAdLimits.DelayNextAd(item.Entity);
            AdCounts.CountBubblePopAd();
            // RemoveFromSave only returns null for an item without a bubble, which the condition
            // above rules out. The returned action is called at once to show the change.
            item.Bubble.RemoveFromSave("reward")!();
        }
        else if (item.Data is RechargingSpawnerBoardItem spawner && item.Entity.SpawnerState == SpawnerState.NO_CAPACITY)
        {
            EventBus<AnalyticsEvents.SpawnerRecharged>.Raise(new(spawner, "rewarded"));
            AdCounts.CountSpawnerRechargeAd();
            RechargeAdLimits.DelayNextAd(item.Entity);
            item.Charging.ChangeSpawnerCapacity(spawner.Config.RewardedCapacity, "reward earned", isAdReward: true);
        }
        else if (item.Data is ChestBoardItem && item.Entity.ChestState == ChestState.CHARGING)
        {
            item.Charging.SkipCharging(isChargingSkipPaid: true);
        }
    }
}
