namespace RibbonRoom.AnalyticsEvents;

public record struct DailyChallengeTaskShown(ReportedDailyChallengeGoal Goal) : IBusEvent;

/// <param name="Goal">The goal that made progress.</param>
/// <param name="ReachedPercentage">The percentage that was just reached.</param>
public record struct DailyChallengeTaskProgressed(ReportedDailyChallengeGoal Goal, int ReachedPercentage) : IBusEvent;

public record struct DailyChallengeTaskCompleted(ReportedDailyChallengeGoal Goal) : IBusEvent;

/// <param name="Goal">The goal whose reward was claimed.</param>
/// <param name="WeekPointsBeforeClaim">The points of the week before the claim. Null if the claim adds no points.</param>
public record struct DailyChallengeRewardClaimed(ReportedDailyChallengeGoal Goal, int? WeekPointsBeforeClaim = null) : IBusEvent;

/// <summary>A task or reward, as reports describe it.</summary>
/// <param name="Day">The day's challenge to which the goal belongs. After midnight, it may be yesterday's challenge.</param>
public readonly record struct ReportedDailyChallengeGoal(
    DailyChallengeDayHandler? Day,
    int RequiredPoints,
    int TaskID = 0,
    int WeekRewardId = 0,
    DailyChallengeTaskType DailyTaskType = DailyChallengeTaskType.None,
    string WeeklyTaskType = "",
    bool IsGoalOfDay = true,
    bool IsForBigRewardOfDay = false
)
{
    private static readonly int[] PercentagesToReport = [20, 40, 60, 80];

    /// <summary>Reports the percentages of the goal that the progress has reached since the last report.</summary>
    public void ReportReachedPercentages(int progress, List<int> reportedPercentages)
    {
        foreach (int percentage in PercentagesToReport)
        {
            if (progress * 100f / RequiredPoints < percentage || reportedPercentages.Contains(percentage))
                continue;
            reportedPercentages.Add(percentage);
            EventBus<DailyChallengeTaskProgressed>.Raise(new(this, percentage));
        }
    }
}
