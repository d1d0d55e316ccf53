namespace RibbonRoom;

public static partial class ReportEvents
{
    public record struct DailyChallengeTaskShown(DailyChallengeGoal Goal) : IEvent;

    /// <param name="Goal">What has come nearer.</param>
    /// <param name="Progress">The per cent that it has just passed.</param>
    public record struct DailyChallengeTaskProgress(DailyChallengeGoal Goal, int Progress) : IEvent;

    public record struct DailyChallengeTaskReady(DailyChallengeGoal Goal) : IEvent;

    /// <param name="Goal">What was claimed.</param>
    /// <param name="WeekPoints">The week's points before this brought any; left out where it brings none.</param>
    public record struct DailyChallengeTaskDone(DailyChallengeGoal Goal, int? WeekPoints = null) : IEvent;

    /// <summary>A task, a day's big reward or a prize of the week, as reports name it.</summary>
    /// <param name="Day">The party that it belongs to: after midnight that may be yesterday's.</param>
    public readonly record struct DailyChallengeGoal(
        DailyChallengeDayHandler? Day,
        int NeededPoint,
        int TaskID = 0,
        int WeekStepID = 0,
        DailyChallengeTaskType DailyTaskType = DailyChallengeTaskType.None,
        string WeeklyTaskType = "",
        bool IsDaily = true,
        bool IsDailyBigReward = false
    )
    {
        private static readonly int[] ReportedPercentages = [20, 40, 60, 80];

        /// <summary>Reports each share once.</summary>
        public void ReportProgress(int progress, List<int> sent)
        {
            foreach (int percentage in ReportedPercentages)
            {
                if (progress * 100f / NeededPoint < percentage || sent.Contains(percentage))
                    continue;
                sent.Add(percentage);
                EventBus<DailyChallengeTaskProgress>.Raise(new(this, percentage));
            }
        }
    }
}
