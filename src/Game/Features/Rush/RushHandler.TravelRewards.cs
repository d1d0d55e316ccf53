namespace RibbonRoom;

// Only the opening map moves the van, and pays what it passes.
public partial class RushHandler : ITravelHandler
{
    /// <summary>What the miles that nobody has driven yet will pay.</summary>
    private (TravelPosition From, TravelPosition To, int Prizes) _claimableRewardCountCache;

    /// <summary>The steps change with the turn.</summary>
    public RushRoad Road => new(Rewards, Content);

    private RushExtraEntity RushSave => boardEntity.FeatureEntity!.RushExtraEntity ??= new();

    public int LastSeenProgress
    {
        get => RushSave.LastSeenProgress;
        set => RushSave.LastSeenProgress = value;
    }

    /// <summary>Drives on, and pays the prizes by the road.</summary>
    public Journey TravelAndGrantRewards() =>
        this.TravelToCurrentProgress(
            (from, to) => Road.GetRewardsBetween(from, to).Select(prize => prize.Reward.GrantReward(GetRewardReason(prize)))
        );

    public override bool CanClaimFromHomeIcon => CanClaimAllRemainingSteps();

    protected override bool WillNextClaimEndEvent => CanClaimAllRemainingSteps();

    /// <summary>The opening popup pays.</summary>
    public override void ClaimCurrentStep() => OpenPopup(isAutomatic: true);

    /// <summary>Small prizes by the road count, too. It is asked in every frame, and the road takes its time to build.</summary>
    public override int GetClaimableStepCount()
    {
        if (!this.HasUnseenProgress())
            return 0;
        var (from, to) = (new TravelPosition(Step, LastSeenProgress), new TravelPosition(Step, Progress));
        if (_claimableRewardCountCache.From != from || _claimableRewardCountCache.To != to)
        {
            var (step, miles) = GetProgressAfterClaimingAll();
            _claimableRewardCountCache = (from, to, Road.GetRewardsBetween(from, new(step, miles)).Count());
        }
        return _claimableRewardCountCache.Prizes;
    }

    /// <summary>How many small prizes of the step are passed, the miles since the last, and those that the next one still lacks.</summary>
    public override (int, int, int) GetSmallRewardProgress()
    {
        var small = CurrentRewardData?.SupRewards ?? [];
        var (passed, miles) = (0, Progress);
        while (passed < small.Count && small[passed].NeededPoint < miles)
            miles -= small[passed++].NeededPoint;
        return small.Count == 0 ? default
            : passed == small.Count ? (passed, small[^1].NeededPoint, 0)
            : (passed, miles, small[passed].NeededPoint - miles);
    }

    protected override bool HasFinalResultToShow => this.HasUnseenProgress();

    private string GetRewardReason(RoadReward reward) =>
        reward.SmallReward == null
            ? $"{Content.CodeName}_{reward.Step.Id}"
            : $"{Content.CodeName}_{reward.Step.Id}_{reward.SmallRewardNumber}";
}
