/*
 * Grants what a watched ad earns on this item. The branches are tested in order, so a bubbled
 * spawner that is also empty loses its bubble and gets no capacity. An item that fits no branch is
 * left unchanged.
 */
namespace RibbonRoom;

// Applies the reward of an ad for this item: pops its bubble, refills it or opens it.
public partial class ItemController
{
    /// <summary>
    /// SetSpawnerState takes one off this count when a spawner runs empty, and stops at 0.
    /// </summary>
    private const int TimesSpawnerIsEmptiedBetweenAdOffers = 3;

    public int GetCapacityGrantedByAd() => (Data as RechargingSpawnerBoardItem)?.Config.RewardedCapacity ?? 0;

    public void GrantAdReward()
    {
        if (Entity.IsBubbled)
        {
            DelayRechargeAdForThisItem();
            User.RewardedAdEntity.CountBubblePopAd();
            // The null-forgiving call relies on the IsBubbled check above.
            Bubble.RemoveFromSave("reward")!();
        }
        else if (Data is RechargingSpawnerBoardItem spawner && Entity.SpawnerState == SpawnerState.NO_CAPACITY)
        {
            EventBus<AnalyticsEvents.SpawnerRecharged>.Raise(new(spawner, "rewarded"));
            User.RewardedAdEntity.CountSpawnerRechargeAd();
            DelayRechargeAdForThisItem();
            Charging.ChangeSpawnerCapacity(GetCapacityGrantedByAd(), "reward earned", isAdReward: true);
        }
        else if (Data is ChestBoardItem && Entity.ChestState == ChestState.CHARGING)
        {
            Charging.SkipCharging(isChargingSkipPaid: true);
        }
    }

    private void DelayRechargeAdForThisItem() => Entity.NoCapacityCounter = TimesSpawnerIsEmptiedBetweenAdOffers;
}
