namespace RibbonRoom;

// A clip that was watched for this item pops its bubble, refills it or opens it.
public partial class ItemController
{
    /// <summary>How often the item must run dry before another ad is offered for it.</summary>
    private const int EmptiesBetweenAds = 3;

    public int GetRewardedCapacity() => (Data as BoardItemSpawnerData)?.Config.RewardedCapacity ?? 0;

    public void TakeClipReward()
    {
        if (Entity.IsBubbled)
        {
            Entity.NoCapacityCounter = EmptiesBetweenAds;
            User.RewardedAdEntity.BubblePopRewardEarned();
            RemoveBubble("reward");
            Board.Save();
        }
        else if (Data is BoardItemSpawnerData spawner && Entity.SpawnerState == SpawnerState.NO_CAPACITY)
        {
            EventBus<ReportEvent.SpawnerRecharge>.Raise(new(spawner, "rewarded"));
            User.RewardedAdEntity.SpawnerRechargeRewardEarned();
            Entity.NoCapacityCounter = EmptiesBetweenAds;
            ChangeCurrentCapacity(GetRewardedCapacity(), "reward earned", isRewarded: true);
        }
        else if (Data is BoardItemChestSpawner && Entity.ChestState == ChestState.CHARGING)
        {
            SkipChargingState(isBought: true);
            Board.Save();
        }
    }
}
