using static RibbonRoom.ReportEvent;

namespace RibbonRoom;

/// <summary>A prize of the week that was reached and paid.</summary>
/// <param name="Step">Its place on the track, counted from 1.</param>
/// <param name="Payment">What it gave.</param>
public record DailyChallengeWeekClaim(int Step, GrantedRewards Payment);

/// <summary>The week's track: the points of all claimed tasks add up, and each prize is paid as they reach it.</summary>
public sealed class DailyChallengeWeekHandler : FeatureHandlerBase, ITutorialHandler
{
    private readonly WeekLesson _lesson = Assets.Json<WeekLesson>("challenge/week-lesson.json");
    private bool _isWeeklyShownEventSent;

    public DailyChallengeWeekHandler(DailyChallengeWeekConfig config, long startTime) =>
        (Rewards, StartTime, ID) = (config.RewardList, startTime, config.WeekID);

    public long StartTime { get; }

    public long RemainingTimeToEnd => StartTime + FeatureCalendarResolver.MsPerWeek - DateUtils.CurrentMillisecond();

    /// <summary>As they were when the week began.</summary>
    public List<DailyChallengeRewardData> Rewards { get; private set; }

    /// <summary>The points beyond which nothing is left to win.</summary>
    public int Goal => Rewards[^1].NeededPoint;

    public bool IsAllRewardsClaimed => Entity.Step > Rewards.Count;

    public DailyChallengeWeekEntity Entity { get; private set; } = null!;

    public override bool IsActive => !IsAllRewardsClaimed;

    public TutorialIndex TutorialIndex => (TutorialIndex)_lesson.MainTutorialIndex;

    /// <summary>It goes on from the day's, in the same popup.</summary>
    public TutorialIndex Topic => DailyChallengeHandlerManager.Current?.Day?.TutorialIndex ?? TutorialIndex.DailyChallenge;

    public string TutorialTextTable => Localizer.GetDailyChallengeTable(ID);

    public List<int> GetSequentialTutorialIndexes() => _lesson.SequentialTutorialIndexes;

    public override void Initialize()
    {
        LogManager.LogToAll($"Daily Challenge OnReceiveAddressable started {ID}");
        var weeks = DailyChallengeHandlerManager.Record.DailyChallengeWeekEntityList;
        var known = weeks.Find(week =>
            week.WeekID == ID && DailyChallengeEntity.IsSameTurn(week.StartUnix, StartTime, FeatureCalendarResolver.MsPerWeek)
        );
        Entity = known ?? new() { WeekID = ID };
        if (known == null)
            LogManager.Log($"Daile Challenge new entity {ID} : remaining time to end: {RemainingTimeToEnd}");
        else if (weeks.TrueForAll(week => week.Rewards == null))
            Entity.Rewards = FindFirstTrack();
        DailyChallengeEntity.PutFirst(weeks, Entity);
        (Entity.StartUnix, Entity.IsStarted, Entity.IsFinishedCompletely) = (StartTime, true, false);
        weeks.FindAll(week => week != Entity).ForEach(week => week.Rewards = null);
        Rewards = Entity.Rewards ??= Rewards;
        IsInitialized = true;
        LogManager.LogToAll($"Daily Challenge OnReceiveAddressable finished {ID}");
    }

    public void FinishCompletely()
    {
        Entity.IsFinishedCompletely = true;
        RemoveCompletely();
    }

    /// <summary>Pays every prize that the points have reached.</summary>
    public List<DailyChallengeWeekClaim> OnTaskDoneClicked(int points) => Pay(AddPoints(points), DailyChallengeHandlerManager.Current?.Day);

    /// <returns>The prizes that are reached. They count as claimed, and <see cref="Pay"/> must follow.</returns>
    public IEnumerable<int> AddPoints(int points)
    {
        var (record, first) = (Entity, Entity.Step);
        record.LastSeenProgress = record.Progress = Math.Min(Goal, record.Progress + points);
        while (!IsAllRewardsClaimed && record.Progress >= Rewards[record.Step - 1].NeededPoint)
        {
            LogManager.Log($"IncrementStep called {ID}");
            record.Step++;
        }
        return Enumerable.Range(first, record.Step - first);
    }

    /// <param name="steps">What <see cref="AddPoints"/> has answered.</param>
    /// <param name="day">The party at which the points were earned.</param>
    public List<DailyChallengeWeekClaim> Pay(IEnumerable<int> steps, DailyChallengeDayHandler? day)
    {
        foreach (var (index, reward) in Rewards.Index())
            GoalOf(index, day)
                .ReportProgress(
                    Entity.Progress,
                    Entity.SendPercentages.TryGetValue(reward.Id, out var sent) ? sent : Entity.SendPercentages[reward.Id] = []
                );
        return [.. steps.Select(step => new DailyChallengeWeekClaim(step, ReceiveMainReward(step, day)))];
    }

    /// <summary>Tells reports what the week offers, once.</summary>
    public void SendWeeklyShownEvent(DailyChallengeDayHandler day)
    {
        if (_isWeeklyShownEventSent)
            return;
        _isWeeklyShownEventSent = true;
        for (int index = 0; index < Rewards.Count; index++)
            EventBus<DailyChallengeTaskShown>.Raise(new(GoalOf(index, day)));
    }

    private sealed record WeekLesson(int MainTutorialIndex, List<int> SequentialTutorialIndexes);

    /// <summary>What a week gave when records did not keep it yet; nothing where the player's steps were paid by other numbers.</summary>
    private List<DailyChallengeRewardData>? FindFirstTrack()
    {
        var first = Assets.Json<List<DailyChallengeRewardData>>("challenge/first-week.json");
        return Entity.Step == 1 + first.Count(reward => reward.NeededPoint <= Entity.Progress) ? first : null;
    }

    private GrantedRewards ReceiveMainReward(int step, DailyChallengeDayHandler? day)
    {
        bool isLast = step == Rewards.Count;
        if (isLast)
            EventBus<DailyChallengeTaskDone>.Raise(new(GoalOf(step - 1, day)));
        return Rewards[step - 1].Pay("daily_challenge_week_weekly_" + (isLast ? "bigreward_" : $"substep_{step}"));
    }

    private DailyChallengeGoal GoalOf(int index, DailyChallengeDayHandler? day) =>
        new(
            day,
            Rewards[index].NeededPoint,
            WeekStepID: Rewards[index].Id,
            WeeklyTaskType: index == Rewards.Count - 1 ? "weekly" : "weekly_subtask",
            IsDaily: false
        );
}
