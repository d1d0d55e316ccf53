namespace RibbonRoom;

// Applies the reward of an ad that was watched for this item: pops its bubble, refills it or opens it.
public partial class ItemController
{
    /// <summary>How often the spawner must become empty before another ad is offered for it.</summary>
    private const int TimesEmptiedBetweenAds = 3;

    public int GetCapacityFromAdClip() => (Data as BoardItemSpawnerData)?.Config.RewardedCapacity ?? 0;

    public void GrantAdClipReward()
    {
        if (Entity.IsBubbled)
        {
            Entity.NoCapacityCounter = TimesEmptiedBetweenAds;
            User.RewardedAdEntity.CountBubblePopAd();
            RemoveBubble("reward");
            Board.Save();
        }
        else if (Data is BoardItemSpawnerData spawner && Entity.SpawnerState == SpawnerState.NO_CAPACITY)
        {
            EventBus<ReportEvents.SpawnerRecharged>.Raise(new(spawner, "rewarded"));
            User.RewardedAdEntity.CountSpawnerRechargeAd();
            Entity.NoCapacityCounter = TimesEmptiedBetweenAds;
            ChangeCurrentCapacity(GetCapacityFromAdClip(), "reward earned", isRewarded: true);
        }
        else if (Data is BoardItemChestSpawner && Entity.ChestState == ChestState.CHARGING)
        {
            SkipCharging(isBought: true);
            Board.Save();
        }
    }
}
