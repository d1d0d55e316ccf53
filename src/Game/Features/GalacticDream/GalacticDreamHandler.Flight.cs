namespace RibbonRoom;

// Only her opening popup moves the heroine, and pays what she passes.
public sealed partial class GalacticDreamHandler : ITravelHandler
{
    public int LastSeenProgress
    {
        get => ExtraEntity.LastSeenProgress;
        set => ExtraEntity.LastSeenProgress = value;
    }

    /// <summary>Flies on, and pays the stations on the way.</summary>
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

    /// <summary>The turn is over: stars that still lie around carry her on, too.</summary>
    public Journey CollectRemainingStarsAndFly()
    {
        ExchangeRemainingItemsForPoints();
        return FlyAndGrantRewards();
    }

    public override bool CanClaimFromHomeIcon => CanClaimAllRemainingSteps();

    protected override bool WillNextClaimEndEvent => CanClaimAllRemainingSteps();

    /// <summary>The opening popup pays.</summary>
    public override void ClaimCurrentStep() => OpenPopup(isAutomatic: true);

    protected override bool HasFinalResultToShow => this.HasUnseenProgress();

    private GrantedRewards GrantStationReward(int number) => Rewards[number - 1].GrantReward($"{Content.CodeName}_{number}");
}
