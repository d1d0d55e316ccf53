namespace RibbonRoom;

// The van moves only when the map opens, and its rewards are granted then.
public partial class RushHandler : IEventWithTravelingFigure
{
    /// <summary>Caches the number of rewards between the van's last shown position and its current one.</summary>
    private (TravelingFigurePosition LastSeen, TravelingFigurePosition Current, int RewardCount) _claimableRewardCountCache;

    /// <summary>Created on each access, because the steps change with the event run.</summary>
    public RushRoad Road => new(Progress.Steps, Content);

    private RushExtraEntity SavedRush => playerSave.FeatureEntity!.RushExtraEntity ??= new();

    public int LastSeenPoints
    {
        get => SavedRush.LastSeenProgress;
        set => SavedRush.LastSeenProgress = value;
    }

    /// <summary>Moves the van and grants the rewards that it passes.</summary>
    public TravelingFigureJourney DriveVanAndGrantRewards() =>
        this.CreateJourneyAndGrantRewards(
            (from, to) => Road.GetRewardsBetween(from, to).Select(reward => reward.Reward.GrantReward(GetRewardReasonForAnalytics(reward)))
        );

    public override bool CanClaimFromHomeIcon => Progress.AreAllRemainingStepsClaimable;

    public override void ClaimRewards() => this.OpenPopupOrFinishEvent();

    /// <summary>
    /// Returns the number of rewards on the van's way. It is cached, because it is needed in every frame and creating the road is slow.
    /// </summary>
    public override int GetCountOnHomeIcon()
    {
        if (!this.HasUnseenProgress())
            return 0;
        var lastSeenPosition = new TravelingFigurePosition(Progress.CurrentStepNumber, LastSeenPoints);
        var currentPosition = new TravelingFigurePosition(Progress.CurrentStepNumber, Progress.PointsInCurrentStep);
        var isCacheValid = _claimableRewardCountCache.LastSeen == lastSeenPosition && _claimableRewardCountCache.Current == currentPosition;
        if (!isCacheValid)
            _claimableRewardCountCache = (lastSeenPosition, currentPosition, CountRewardsAfterPosition(lastSeenPosition));
        return _claimableRewardCountCache.RewardCount;
    }

    private int CountRewardsAfterPosition(TravelingFigurePosition lastSeenPosition)
    {
        var (stepAfterClaims, milesAfterClaims) = Progress.GetProgressAfterClaims();
        return Road.GetRewardsBetween(lastSeenPosition, new(stepAfterClaims, milesAfterClaims)).Count();
    }

    public override string GetProgressForAnalytics(int gainedPoints) =>
        EventProgressReport.DescribeProgress(
            Content.CodeName,
            gainedPoints,
            Progress,
            Progress.GetProgressAfterClaims(),
            GetSmallRewardProgressForAnalytics()
        );

    /// <summary>
    /// Returns the number of small rewards passed in this step, the points since the last passed reward, and the points missing to the
    /// next reward. A reward that the van has just reached is not passed yet.
    /// </summary>
    private (int RewardNumber, int PointsIntoReward, int MissingPoints) GetSmallRewardProgressForAnalytics()
    {
        var smallRewards = Progress.CurrentStep?.SupRewards ?? [];
        if (smallRewards.Count == 0)
            return default;
        var passedCount = 0;
        var pointsSinceLastReward = Progress.PointsInCurrentStep;
        foreach (var reward in smallRewards)
        {
            var hasDrivenPastReward = pointsSinceLastReward > reward.NeededPoint;
            if (!hasDrivenPastReward)
                return (passedCount, pointsSinceLastReward, MissingPoints: reward.NeededPoint - pointsSinceLastReward);
            pointsSinceLastReward -= reward.NeededPoint;
            passedCount++;
        }
        return (passedCount, smallRewards[^1].NeededPoint, MissingPoints: 0);
    }

    protected override bool HasResultToShowBeforeEndPopup => this.HasUnseenProgress();

    private string GetRewardReasonForAnalytics(RushRoadReward reward) =>
        reward.SmallReward == null
            ? $"{Content.CodeName}_{reward.StepData.Id}"
            : $"{Content.CodeName}_{reward.StepData.Id}_{reward.SmallRewardNumberInStep}";
}
