namespace RibbonRoom;

// Applies the reward of an ad that was watched for this item: pops its bubble, refills it or opens it.
public partial class ItemController
{
    /// <summary>How often the spawner must become empty before another ad is offered for it.</summary>
    private const int EmptyCountBetweenAds = 3;

    public int GetAdClipRewardCapacity() => (Data as BoardItemSpawnerData)?.Config.RewardedCapacity ?? 0;

    public void ApplyAdClipReward()
    {
        if (Entity.IsBubbled)
        {
            Entity.NoCapacityCounter = EmptyCountBetweenAds;
            User.RewardedAdEntity.CountBubblePopAd();
            RemoveBubble("reward");
            Board.Save();
        }
        else if (Data is BoardItemSpawnerData spawner && Entity.SpawnerState == SpawnerState.NO_CAPACITY)
        {
            EventBus<ReportEvents.SpawnerRecharged>.Raise(new(spawner, "rewarded"));
            User.RewardedAdEntity.CountSpawnerRechargeAd();
            Entity.NoCapacityCounter = EmptyCountBetweenAds;
            ChangeCurrentCapacity(GetAdClipRewardCapacity(), "reward earned", isRewarded: true);
        }
        else if (Data is BoardItemChestSpawner && Entity.ChestState == ChestState.CHARGING)
        {
            SkipCharging(isBought: true);
            Board.Save();
        }
    }
}
