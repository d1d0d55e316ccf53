using RibbonRoom.AnalyticsEvents;

namespace RibbonRoom;

/// <summary>A reward of the week that was reached and granted.</summary>
/// <param name="RewardNumber">The position on the track, counted from 1.</param>
public record DailyChallengeWeekReward(int RewardNumber, GrantedRewards GrantedRewards);

/// <summary>Handles the reward track of the week. Each reward is granted when the points of all claimed tasks reach its goal.</summary>
public sealed class DailyChallengeWeekHandler : FeatureHandlerBase, IFeatureWithTutorial
{
    private readonly WeekTutorial _tutorial = Assets.ReadJson<WeekTutorial>("challenge/week-lesson.json");
    private bool _hasReportedWeekRewardsShown;

    public DailyChallengeWeekHandler(DailyChallengeWeekConfig config, long startTime)
    {
        ID = config.WeekID;
        Rewards = config.RewardList;
        StartTimeMs = startTime;
    }

    public long StartTimeMs { get; }

    public long MsUntilEnd => StartTimeMs + FeatureCalendar.MsPerWeek - DateUtils.GetCurrentUnixMilliseconds();

    /// <summary>The rewards as they were when the week started.</summary>
    public List<DailyChallengeRewardData> Rewards { get; private set; }

    public int PointsForFinalReward => Rewards[^1].NeededPoint;

    public bool AreAllRewardsClaimed => SavedWeek.Step > Rewards.Count;

    public DailyChallengeWeekEntity SavedWeek { get; private set; } = null!;

    public override bool IsActive => !AreAllRewardsClaimed;

    public TutorialStepId TutorialId => (TutorialStepId)_tutorial.MainTutorialIndex;

    /// <summary>The tutorial for the day's challenge, which the tutorial for the rewards of the week continues in the same popup.</summary>
    public TutorialStepId MainStepOfTutorialTopic =>
        DailyChallengeManager.Current?.CurrentDayHandler?.TutorialId ?? TutorialStepId.DailyChallenge;

    public string TutorialTextTableName => Localizer.GetDailyChallengeTextTableName(ID);

    public List<int> GetTutorialStepNumbers() => _tutorial.SequentialTutorialIndexes;

    public override void Initialize()
    {
        LogManager.LogAlways($"Daily Challenge OnReceiveAddressable started {ID}");
        var weeks = DailyChallengeManager.SavedChallenges.DailyChallengeWeekEntityList;
        var existingWeek = weeks.Find(week =>
            week.WeekID == ID && DailyChallengeEntity.IsSameDayOrWeek(week.StartUnix, StartTimeMs, FeatureCalendar.MsPerWeek)
        );
        SavedWeek = existingWeek ?? new() { WeekID = ID };
        if (existingWeek == null)
            LogManager.Log($"Daile Challenge new entity {ID} : remaining time to end: {MsUntilEnd}");
        else
            RestoreRewardsMissingInOlderSaves(weeks);
        DailyChallengeEntity.MoveCurrentDayOrWeekToFront(weeks, SavedWeek);
        SavedWeek.StartUnix = StartTimeMs;
        SavedWeek.IsStarted = true;
        SavedWeek.IsFinishedCompletely = false;
        foreach (var otherWeek in weeks.Where(week => week != SavedWeek))
            otherWeek.Rewards = null;
        UseRewardsSavedAtWeekStart();
        IsAvailable = true;
        LogManager.LogAlways($"Daily Challenge OnReceiveAddressable finished {ID}");
    }

    /// <summary>
    /// Restores the rewards of a week that an older version started. Older versions saved no rewards, while newer ones always save those of
    /// the current week.
    /// </summary>
    private void RestoreRewardsMissingInOlderSaves(List<DailyChallengeWeekEntity> weeks)
    {
        var hasSavedRewards = weeks.Exists(week => week.Rewards != null);
        if (!hasSavedRewards)
            SavedWeek.Rewards = FindWeekRewardsOfOlderVersion();
    }

    /// <summary>Uses the saved rewards of a started week, even if the config has changed.</summary>
    private void UseRewardsSavedAtWeekStart()
    {
        var rewardsFromWeekStart = SavedWeek.Rewards ?? Rewards;
        SavedWeek.Rewards = rewardsFromWeekStart;
        Rewards = rewardsFromWeekStart;
    }

    public void EndWeek()
    {
        SavedWeek.IsFinishedCompletely = true;
        RemoveFeatureHandler();
    }

    /// <summary>Adds points, and grants every reward that they reach.</summary>
    public List<DailyChallengeWeekReward> AddPointsAndGrantRewards(int points) =>
        GrantReachedRewards(AddPointsAndGetReachedRewardNumbers(points), DailyChallengeManager.Current?.CurrentDayHandler);

    /// <returns>
    /// The steps that were reached. They count as claimed, so <see cref="GrantReachedRewards"/> must be called with them.
    /// </returns>
    public IEnumerable<int> AddPointsAndGetReachedRewardNumbers(int points)
    {
        var firstStep = SavedWeek.Step;
        SavedWeek.Progress = Math.Min(PointsForFinalReward, SavedWeek.Progress + points);
        SavedWeek.LastSeenProgress = SavedWeek.Progress;
        while (SavedWeek.Step <= Rewards.Count && SavedWeek.Progress >= Rewards[SavedWeek.Step - 1].NeededPoint)
        {
            LogManager.Log($"IncrementStep called {ID}");
            SavedWeek.Step++;
        }
        return Enumerable.Range(firstStep, SavedWeek.Step - firstStep);
    }

    /// <param name="rewardNumbers">The result of <see cref="AddPointsAndGetReachedRewardNumbers"/>.</param>
    /// <param name="day">The challenge in which the points were earned.</param>
    public List<DailyChallengeWeekReward> GrantReachedRewards(IEnumerable<int> rewardNumbers, DailyChallengeDayHandler? day)
    {
        ReportProgressTowardsAllRewards(day);
        return [.. rewardNumbers.Select(step => new DailyChallengeWeekReward(step, GrantReachedReward(step, day)))];
    }

    private void ReportProgressTowardsAllRewards(DailyChallengeDayHandler? day)
    {
        foreach (var (index, reward) in Rewards.Index())
        {
            if (!SavedWeek.SendPercentages.ContainsKey(reward.Id))
                SavedWeek.SendPercentages[reward.Id] = [];
            CreateGoalForAnalytics(index, day).ReportReachedPercentages(SavedWeek.Progress, SavedWeek.SendPercentages[reward.Id]);
        }
    }

    public void ReportWeekRewardsShown(DailyChallengeDayHandler day)
    {
        if (_hasReportedWeekRewardsShown)
            return;
        _hasReportedWeekRewardsShown = true;
        for (int index = 0; index < Rewards.Count; index++)
            EventBus<DailyChallengeTaskShown>.Raise(new(CreateGoalForAnalytics(index, day)));
    }

    private sealed record WeekTutorial(int MainTutorialIndex, List<int> SequentialTutorialIndexes);

    /// <summary>
    /// Returns the rewards of a week that an older version started without saving them, or null if the player's points and step do not fit
    /// these rewards.
    /// </summary>
    private List<DailyChallengeRewardData>? FindWeekRewardsOfOlderVersion()
    {
        var legacyRewards = Assets.ReadJson<List<DailyChallengeRewardData>>("challenge/first-week.json");
        var reachedCount = legacyRewards.Count(reward => reward.NeededPoint <= SavedWeek.Progress);
        var hasLegacyStep = SavedWeek.Step == reachedCount + 1;
        return hasLegacyStep ? legacyRewards : null;
    }

    private GrantedRewards GrantReachedReward(int rewardNumber, DailyChallengeDayHandler? day)
    {
        bool isLast = rewardNumber == Rewards.Count;
        if (isLast)
            EventBus<DailyChallengeRewardClaimed>.Raise(new(CreateGoalForAnalytics(rewardNumber - 1, day)));
        return Rewards[rewardNumber - 1].GrantReward("daily_challenge_week_weekly_" + (isLast ? "bigreward_" : $"substep_{rewardNumber}"));
    }

    private ReportedDailyChallengeGoal CreateGoalForAnalytics(int rewardIndex, DailyChallengeDayHandler? day) =>
        new(
            day,
            Rewards[rewardIndex].NeededPoint,
            WeekRewardId: Rewards[rewardIndex].Id,
            WeeklyTaskType: rewardIndex == Rewards.Count - 1 ? "weekly" : "weekly_subtask",
            IsGoalOfDay: false
        );
}
