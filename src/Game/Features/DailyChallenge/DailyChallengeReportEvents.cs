namespace RibbonRoom;

public static partial class AnalyticsEvents
{
    public record struct DailyChallengeTaskShown(ReportedDailyChallengeGoal Goal) : IEvent;

    /// <param name="Goal">The goal that made progress.</param>
    /// <param name="Progress">The percentage that was just reached.</param>
    public record struct DailyChallengeTaskProgress(ReportedDailyChallengeGoal Goal, int Progress) : IEvent;

    public record struct DailyChallengeTaskCompleted(ReportedDailyChallengeGoal Goal) : IEvent;

    /// <param name="Goal">The goal whose reward was claimed.</param>
    /// <param name="WeekPoints">The points of the week before the claim. Null if the claim adds no points.</param>
    public record struct DailyChallengeRewardClaimed(ReportedDailyChallengeGoal Goal, int? WeekPoints = null) : IEvent;

    /// <summary>A task or reward, as reports describe it.</summary>
    /// <param name="Day">The challenge of the goal, which may be yesterday's after midnight.</param>
    public readonly record struct ReportedDailyChallengeGoal(
        DailyChallengeDayHandler? Day,
        int RequiredPoints,
        int TaskID = 0,
        int WeekStepID = 0,
        DailyChallengeTaskType DailyTaskType = DailyChallengeTaskType.None,
        string WeeklyTaskType = "",
        bool IsDailyGoal = true,
        bool IsDailyBigReward = false
    )
    {
        private static readonly int[] ReportedPercentages = [20, 40, 60, 80];

        /// <summary>Reports each percentage of the goal that the progress has reached, but only once.</summary>
        public void ReportReachedPercentages(int progress, List<int> sent)
        {
            foreach (int percentage in ReportedPercentages)
            {
                if (progress * 100f / RequiredPoints < percentage || sent.Contains(percentage))
                    continue;
                sent.Add(percentage);
                EventBus<DailyChallengeTaskProgress>.Raise(new(this, percentage));
            }
        }
    }
}
