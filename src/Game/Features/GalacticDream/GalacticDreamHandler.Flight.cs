namespace RibbonRoom;

// The rewards of stations are not granted when the player reaches the points for them. They are granted when the main popup opens and the
// heroine flies past the stations.
public sealed partial class GalacticDreamHandler : ITravelHandler
{
    public int LastSeenProgress
    {
        get => ExtraEntity.LastSeenProgress;
        set => ExtraEntity.LastSeenProgress = value;
    }

    /// <summary>Moves the heroine to the current progress, and grants the rewards of the stations that she passes.</summary>
    public Journey FlyAndGrantRewards()
    {
        if (this.HasUnseenProgress())
        {
            ExtraEntity.FirstSessionCycle = false;
            if (CanClaimAllRemainingSteps())
                ExchangeRemainingItemsForPoints();
        }
        return this.TravelToCurrentProgress((from, to) => Enumerable.Range(from.Step, to.Step - from.Step).Select(GrantStationReward));
    }

    /// <summary>Also counts the stars that the player has not used before the end of the event.</summary>
    public Journey CollectRemainingStarsAndFly()
    {
        ExchangeRemainingItemsForPoints();
        return FlyAndGrantRewards();
    }

    public override bool CanClaimFromHomeIcon => CanClaimAllRemainingSteps();

    protected override bool WillNextClaimEndEvent => CanClaimAllRemainingSteps();

    /// <summary>Opens the popup, which grants the rewards.</summary>
    public override void ClaimCurrentRewardImmediately() => OpenPopup(isAutomatic: true);

    protected override bool HasFinalResultToShow => this.HasUnseenProgress();

    private GrantedRewards GrantStationReward(int number) => Rewards[number - 1].GrantReward($"{Content.CodeName}_{number}");
}
