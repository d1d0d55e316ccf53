namespace RibbonRoom;

// Only the opening map moves the van, and pays what it passes.
public partial class RushHandler : ITravelHandler
{
    /// <summary>What the miles that nobody has driven yet will pay.</summary>
    private (TravelPosition From, TravelPosition To, int RewardCount) _claimableRewardCountCache;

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
            (from, to) => Road.GetRewardsBetween(from, to).Select(reward => reward.Reward.GrantReward(GetRewardReason(reward)))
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
        var from = new TravelPosition(Step, LastSeenProgress);
        var to = new TravelPosition(Step, Progress);
        var isCacheValid = _claimableRewardCountCache.From == from && _claimableRewardCountCache.To == to;
        if (!isCacheValid)
        {
            var (stepAfterClaims, milesAfterClaims) = GetProgressAfterClaimingAll();
            var rewardCount = Road.GetRewardsBetween(from, new(stepAfterClaims, milesAfterClaims)).Count();
            _claimableRewardCountCache = (from, to, rewardCount);
        }
        return _claimableRewardCountCache.RewardCount;
    }

    /// <summary>How many small prizes of the step are passed, the miles since the last, and those that the next one still lacks.</summary>
    public override (int, int, int) GetSmallRewardProgress()
    {
        var smallRewards = CurrentRewardData?.SupRewards ?? [];
        if (smallRewards.Count == 0)
            return default;
        var passedCount = 0;
        var milesSinceLast = Progress;
        while (passedCount < smallRewards.Count && smallRewards[passedCount].NeededPoint < milesSinceLast)
        {
            milesSinceLast -= smallRewards[passedCount].NeededPoint;
            passedCount++;
        }
        if (passedCount == smallRewards.Count)
            return (passedCount, smallRewards[^1].NeededPoint, 0);
        return (passedCount, milesSinceLast, smallRewards[passedCount].NeededPoint - milesSinceLast);
    }

    protected override bool HasFinalResultToShow => this.HasUnseenProgress();

    private string GetRewardReason(RoadReward reward) =>
        reward.SmallReward == null
            ? $"{Content.CodeName}_{reward.Step.Id}"
            : $"{Content.CodeName}_{reward.Step.Id}_{reward.SmallRewardNumber}";
}
