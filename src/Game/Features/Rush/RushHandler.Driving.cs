namespace RibbonRoom;

// Only the opening map moves the van, and pays what it passes.
public partial class RushHandler : ITravelHandler
{
    /// <summary>What the miles that nobody has driven yet will pay.</summary>
    private (TravelPlace From, TravelPlace To, int Prizes) _ahead;

    /// <summary>The steps change with the turn.</summary>
    public RushRoad Road => new(Rewards, Content);

    private RushExtraEntity Seen => boardEntity.FeatureEntity!.RushExtraEntity ??= new();

    public int LastSeenProgress
    {
        get => Seen.LastSeenProgress;
        set => Seen.LastSeenProgress = value;
    }

    /// <summary>Drives on, and pays the prizes by the road.</summary>
    public Travel Drive() =>
        this.MoveOn((from, to) => Road.GetClaimedRewards(from, to).Select(prize => prize.Reward.Pay(TriggerOf(prize))));

    public override bool IsClaimedFromHomeIcon => IsGoingToMaxOut();

    protected override bool IsLastClaim => IsGoingToMaxOut();

    /// <summary>The opening popup pays.</summary>
    public override void ClaimCurrentStep() => ShowGenericPopup(byItself: true);

    /// <summary>Small prizes by the road count, too. It is asked in every frame, and the road takes its time to build.</summary>
    public override int CalculateClaimableStepCount()
    {
        if (!this.HasUnseenProgress())
            return 0;
        var (from, to) = (new TravelPlace(Step, LastSeenProgress), new TravelPlace(Step, Progress));
        if (_ahead.From != from || _ahead.To != to)
        {
            var (step, miles) = CalculateClaimableStepProgress();
            _ahead = (from, to, Road.GetClaimedRewards(from, new(step, miles)).Count());
        }
        return _ahead.Prizes;
    }

    /// <summary>How many small prizes of the step are passed, the miles since the last, and those that the next one still lacks.</summary>
    public override (int, int, int) GetSupStepInfo()
    {
        var small = CurrentRewardData?.SupRewards ?? [];
        var (passed, miles) = (0, Progress);
        while (passed < small.Count && small[passed].NeededPoint < miles)
            miles -= small[passed++].NeededPoint;
        return small.Count == 0 ? default
            : passed == small.Count ? (passed, small[^1].NeededPoint, 0)
            : (passed, miles, small[passed].NeededPoint - miles);
    }

    protected override bool HasLastShow => this.HasUnseenProgress();

    private string TriggerOf(RushPrize prize) =>
        prize.Small == null ? $"{Content.CodeName}_{prize.Step.Id}" : $"{Content.CodeName}_{prize.Step.Id}_{prize.Number}";
}
