using static RibbonRoom.ReportEvents;

namespace RibbonRoom;

/// <summary>A reward of the week that was reached and granted.</summary>
/// <param name="Step">The position on the track, counted from 1.</param>
/// <param name="GrantedRewards">The granted rewards.</param>
public record DailyChallengeWeekReward(int Step, GrantedRewards GrantedRewards);

/// <summary>
/// Handles the reward track of the week. The points of all claimed tasks add up, and each reward is granted when they reach it.
/// </summary>
public sealed class DailyChallengeWeekHandler : FeatureHandlerBase, ITutorialHandler
{
    private readonly WeekTutorial _tutorial = Assets.ReadJson<WeekTutorial>("challenge/week-lesson.json");
    private bool _isWeekShownReported;

    public DailyChallengeWeekHandler(DailyChallengeWeekConfig config, long startTime)
    {
        ID = config.WeekID;
        Rewards = config.RewardList;
        StartTimeMs = startTime;
    }

    public long StartTimeMs { get; }

    public long RemainingMs => StartTimeMs + FeatureCalendarResolver.MsPerWeek - DateUtils.GetCurrentUnixMilliseconds();

    /// <summary>The rewards as they were when the week started.</summary>
    public List<DailyChallengeRewardData> Rewards { get; private set; }

    /// <summary>The points that the last reward of the week needs.</summary>
    public int PointsForLastReward => Rewards[^1].NeededPoint;

    public bool AreAllRewardsClaimed => Entity.Step > Rewards.Count;

    public DailyChallengeWeekEntity Entity { get; private set; } = null!;

    public override bool IsActive => !AreAllRewardsClaimed;

    public TutorialStepId MainTutorialStep => (TutorialStepId)_tutorial.MainTutorialIndex;

    /// <summary>The tutorial of the week continues that of the day, in the same popup.</summary>
    public TutorialStepId TutorialTopic => DailyChallengeManager.Current?.CurrentDay?.MainTutorialStep ?? TutorialStepId.DailyChallenge;

    public string TutorialTextTable => Localizer.GetDailyChallengeTableName(ID);

    public List<int> GetTutorialStepNumbers() => _tutorial.SequentialTutorialIndexes;

    public override void Initialize()
    {
        LogManager.LogAlways($"Daily Challenge OnReceiveAddressable started {ID}");
        var weeks = DailyChallengeManager.ChallengeEntity.DailyChallengeWeekEntityList;
        var savedWeek = weeks.Find(week =>
            week.WeekID == ID && DailyChallengeEntity.IsSamePeriod(week.StartUnix, StartTimeMs, FeatureCalendarResolver.MsPerWeek)
        );
        Entity = savedWeek ?? new() { WeekID = ID };
        var isSaveOfOlderVersion = weeks.TrueForAll(week => week.Rewards == null);
        if (savedWeek == null)
            LogManager.Log($"Daile Challenge new entity {ID} : remaining time to end: {RemainingMs}");
        else if (isSaveOfOlderVersion)
            Entity.Rewards = FindLegacyRewards();
        DailyChallengeEntity.MoveCurrentPeriodToFront(weeks, Entity);
        Entity.StartUnix = StartTimeMs;
        Entity.IsStarted = true;
        Entity.IsFinishedCompletely = false;
        foreach (var otherWeek in weeks.Where(week => week != Entity))
            otherWeek.Rewards = null;
        var rewardsFromWeekStart = Entity.Rewards ?? Rewards;
        Entity.Rewards = rewardsFromWeekStart;
        Rewards = rewardsFromWeekStart;
        IsInitialized = true;
        LogManager.LogAlways($"Daily Challenge OnReceiveAddressable finished {ID}");
    }

    public void EndWeek()
    {
        Entity.IsFinishedCompletely = true;
        RemoveFeature();
    }

    /// <summary>Adds points, and grants every reward that they reach.</summary>
    public List<DailyChallengeWeekReward> AddPointsAndGrantRewards(int points) =>
        GrantStepRewards(AddPoints(points), DailyChallengeManager.Current?.CurrentDay);

    /// <returns>The steps that were reached. They count as claimed, so <see cref="GrantStepRewards"/> must be called with them.</returns>
    public IEnumerable<int> AddPoints(int points)
    {
        var firstStep = Entity.Step;
        Entity.Progress = Math.Min(PointsForLastReward, Entity.Progress + points);
        Entity.LastSeenProgress = Entity.Progress;
        while (!AreAllRewardsClaimed && Entity.Progress >= Rewards[Entity.Step - 1].NeededPoint)
        {
            LogManager.Log($"IncrementStep called {ID}");
            Entity.Step++;
        }
        return Enumerable.Range(firstStep, Entity.Step - firstStep);
    }

    /// <param name="steps">The result of <see cref="AddPoints"/>.</param>
    /// <param name="day">The challenge in which the points were earned.</param>
    public List<DailyChallengeWeekReward> GrantStepRewards(IEnumerable<int> steps, DailyChallengeDayHandler? day)
    {
        ReportProgressOfAllSteps(day);
        return [.. steps.Select(step => new DailyChallengeWeekReward(step, GrantStepReward(step, day)))];
    }

    private void ReportProgressOfAllSteps(DailyChallengeDayHandler? day)
    {
        foreach (var (index, reward) in Rewards.Index())
        {
            if (!Entity.SendPercentages.ContainsKey(reward.Id))
                Entity.SendPercentages[reward.Id] = [];
            CreateGoal(index, day).ReportProgress(Entity.Progress, Entity.SendPercentages[reward.Id]);
        }
    }

    /// <summary>Reports the rewards of the week once.</summary>
    public void ReportWeekShown(DailyChallengeDayHandler day)
    {
        if (_isWeekShownReported)
            return;
        _isWeekShownReported = true;
        for (int index = 0; index < Rewards.Count; index++)
            EventBus<DailyChallengeTaskShown>.Raise(new(CreateGoal(index, day)));
    }

    private sealed record WeekTutorial(int MainTutorialIndex, List<int> SequentialTutorialIndexes);

    /// <summary>
    /// Returns the rewards of a week that was started in an older version, which did not save them. Returns null if the player's steps do
    /// not match these rewards.
    /// </summary>
    private List<DailyChallengeRewardData>? FindLegacyRewards()
    {
        var legacyRewards = Assets.ReadJson<List<DailyChallengeRewardData>>("challenge/first-week.json");
        var reachedCount = legacyRewards.Count(reward => reward.NeededPoint <= Entity.Progress);
        var hasLegacyStep = Entity.Step == reachedCount + 1;
        return hasLegacyStep ? legacyRewards : null;
    }

    private GrantedRewards GrantStepReward(int step, DailyChallengeDayHandler? day)
    {
        bool isLast = step == Rewards.Count;
        if (isLast)
            EventBus<DailyChallengeTaskDone>.Raise(new(CreateGoal(step - 1, day)));
        return Rewards[step - 1].GrantReward("daily_challenge_week_weekly_" + (isLast ? "bigreward_" : $"substep_{step}"));
    }

    private DailyChallengeGoal CreateGoal(int index, DailyChallengeDayHandler? day) =>
        new(
            day,
            Rewards[index].NeededPoint,
            WeekStepID: Rewards[index].Id,
            WeeklyTaskType: index == Rewards.Count - 1 ? "weekly" : "weekly_subtask",
            IsDaily: false
        );
}
