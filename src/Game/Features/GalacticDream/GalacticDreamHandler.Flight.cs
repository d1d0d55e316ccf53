namespace VevazAzovaz.RecurringEvents;

// Only her opening popup moves the heroine, and pays what she passes.
public sealed partial class GalacticDreamHandler : ITravelHandler
{
    public int LastSeenProgress
    {
        get => Extra.LastSeenProgress;
        set => Extra.LastSeenProgress = value;
    }

    /// <summary>Flies on, and pays the stations on the way.</summary>
    public Travel Fly()
    {
        if (this.HasUnseenProgress())
        {
            Extra.FirstSessionCycle = false;
            if (IsGoingToMaxOut())
                ConvertLeftovers();
        }
        return this.MoveOn((from, to) => Enumerable.Range(from.Step, to.Step - from.Step).Select(PayStation));
    }

    /// <summary>The turn is over: stars that still lie around carry her on, too.</summary>
    public Travel FlyLeftovers()
    {
        ConvertLeftovers();
        return Fly();
    }

    public override void OnTimeoutFinish()
    {
        // Stars that still lie around belong to her last flight.
        ConvertLeftovers();
        base.OnTimeoutFinish();
    }

    protected override bool HasLastShow => this.HasUnseenProgress();

    protected override void CalculateClaimableRewardsOnFinish() => TellLater(FlyLeftovers().Prizes);

    private Payment PayStation(int number) =>
        RewardDataConverter.Convert(Rewards[number - 1].GetSortedMainRewardListWithoutSupReward()).Pay($"{Content.CodeName}_{number}");
}
