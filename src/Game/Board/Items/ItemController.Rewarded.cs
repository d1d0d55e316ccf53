namespace VevazAzovaz.Board;

// An ad watched for this item pops its bubble, refills it or opens it.
public partial class ItemController
    : IEventReceiver<SDKEvents.RewardedAdEarned>,
        IEventReceiver<SDKEvents.RewardedAdDismissed>,
        IEventReceiver<SDKEvents.RewardedAdFailedToShown>
{
    /// <summary>How often the item must run dry before another ad is offered for it.</summary>
    private const int EmptiesBetweenAds = 3;

    public void SetRewardWaiting() => ItemRuntimeData.RewardWaiting = true;

    public int GetRewardedCapacity() => (Data as BoardItemSpawnerData)?.GetConfigAdaptor()?.GetRewardedCapacity() ?? 0;

    public void OnEvent(SDKEvents.RewardedAdEarned e) => ItemRuntimeData.RewardEarned = ItemRuntimeData.RewardWaiting;

    public void OnEvent(SDKEvents.RewardedAdFailedToShown e) => ItemRuntimeData.RewardWaiting = ItemRuntimeData.RewardEarned = false;

    public void OnEvent(SDKEvents.RewardedAdDismissed e)
    {
        var data = ItemRuntimeData;
        if (!data.RewardWaiting)
            return;
        var earned = data.RewardEarned;
        data.RewardWaiting = data.RewardEarned = false;
        LogManager.Log("ItemController RewardedAdDismissed: isRewardEarned: " + earned);
        if (earned)
            RewardEarned();
        EventBus<FirebaseEvent.RewardedDismiss>.Raise(
            new(
                BoardEntity: Board.BoardEntity,
                Trigger: e.Trigger,
                AdNetwork: e.AdNetwork,
                Revenue: e.Revenue,
                AdId: e.AdId,
                IsRewardGained: earned
            )
        );
    }

    private void RewardEarned()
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
            EventBus<FirebaseEvent.SpawnerRecharge>.Raise(new(spawner, "rewarded"));
            User.RewardedAdEntity.SpawnerRechargeRewardEarned();
            Entity.NoCapacityCounter = EmptiesBetweenAds;
            ChangeCurrentCapacity(spawner, GetRewardedCapacity(), true, true, "reward earned", true);
        }
        else if (Data is BoardItemChestSpawner && Entity.ChestState == ChestState.CHARGING)
            SkipChargingState(true, true, false);
    }
}
