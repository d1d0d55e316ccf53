namespace RibbonRoom;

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
                GatherLeftovers();
        }
        return this.MoveOn((from, to) => Enumerable.Range(from.Step, to.Step - from.Step).Select(PayStation));
    }

    /// <summary>The turn is over: stars that still lie around carry her on, too.</summary>
    public Travel FlyLeftovers()
    {
        GatherLeftovers();
        return Fly();
    }

    public override bool IsClaimedFromHomeIcon => IsGoingToMaxOut();

    protected override bool IsLastClaim => IsGoingToMaxOut();

    /// <summary>The opening popup pays.</summary>
    public override void ClaimCurrentStep() => ShowGenericPopup(byItself: true);

    protected override bool HasLastShow => this.HasUnseenProgress();

    private GrantedRewards PayStation(int number) => Rewards[number - 1].Pay($"{Content.CodeName}_{number}");
}
