using RibbonRoom.AnalyticsEvents;

namespace RibbonRoom;

/// <summary>The rewards that were granted for a claimed task.</summary>
/// <param name="WeekRewards">The rewards of the week that were reached with the task's points.</param>
public record ClaimedDailyChallengeRewards(GrantedRewards TaskRewards, List<DailyChallengeWeekReward> WeekRewards);

// Grants rewards. Each claim is saved before its first reward is granted, so that the player cannot claim it twice.
public sealed partial class DailyChallengeDayHandler
{
    private bool _hasReportedTasksShown;

    /// <summary>True if the player has claimed rewards on the home screen, and has not opened the board since.</summary>
    public bool HasRewardsNotYetSeenOnBoard { get; private set; }

    private ReportedDailyChallengeGoal GoalForBigRewardOfDay => new(this, DayConfig.TaskConfigList.Count, IsForBigRewardOfDay: true);

    /// <summary>Returns null if the task is not ready to claim.</summary>
    public ClaimedDailyChallengeRewards? ClaimTaskReward(int taskID) =>
        CurrentGame.ChangeSaveOrRestore<ClaimedDailyChallengeRewards?>(() =>
        {
            var config = DayConfig.GetAllTasks().FirstOrDefault(task => task.TaskID == taskID);
            var task = SavedDay.FindTask(taskID);
            if (config == null || task is not { TaskState: DailyChallengeTaskState.ReadyToClaim })
                return null;
            task.TaskState = DailyChallengeTaskState.Claimed;
            task.MarkStateSeen();
            var isLastOrdinaryTask = !config.IsExtraTask && DayConfig.TaskConfigList.TrueForAll(IsTaskRewardClaimed);
            if (isLastOrdinaryTask)
                ReportClaimableBigRewardAndUnlockExtraTasks();

            var rewards = GrantTaskAndWeekRewards(config);
            if (!config.IsExtraTask)
                GoalForBigRewardOfDay.ReportReachedPercentages(ClaimedOrdinaryTaskRewardCount, SavedDay.SendPercentages);
            if (isLastOrdinaryTask)
                ReportGoalCompleted(GoalForBigRewardOfDay);
            return rewards;
        });

    private void ReportClaimableBigRewardAndUnlockExtraTasks()
    {
        // The big reward is reported as shown a second time, because it can be claimed now.
        EventBus<DailyChallengeTaskShown>.Raise(new(GoalForBigRewardOfDay));
        UnlockTasks(DayConfig.ExtraTaskConfigList);
    }

    private ClaimedDailyChallengeRewards GrantTaskAndWeekRewards(DailyChallengeTaskConfig config)
    {
        int weekPointsBefore = WeekHandler?.SavedWeek.Progress ?? 0;
        var reachedWeekSteps = WeekHandler?.AddPointsAndGetReachedRewardNumbers(config.WeeklyPoint) ?? [];
        var taskRewards = GrantReward(config.RewardData, config.IsExtraTask ? "golden" : "default");
        ReportGoalCompleted(CreateGoalForAnalytics(config), weekPointsBefore);
        var weekRewards = WeekHandler?.GrantReachedRewards(reachedWeekSteps, this) ?? [];
        return new(taskRewards, weekRewards);
    }

    private static void ReportGoalCompleted(ReportedDailyChallengeGoal goal, int? weekPoints = null) =>
        EventBus<DailyChallengeRewardClaimed>.Raise(new(goal, weekPoints));

    /// <summary>Returns null if the big reward cannot be claimed yet or was already claimed.</summary>
    public GrantedRewards? ClaimBigReward() =>
        CurrentGame.ChangeSaveOrRestore<GrantedRewards?>(() =>
        {
            if (!IsBigRewardClaimable || DayConfig.BigReward == null)
                return null;
            SavedDay.IsBigRewardClaimed = true;
            return GrantReward(DayConfig.BigReward, "day");
        });

    public GrantedRewards GrantReward(DailyChallengeRewardData reward, string reasonSuffix)
    {
        HasRewardsNotYetSeenOnBoard = !CurrentGame.IsBoardShown;
        return reward.GrantReward($"daily_challenge_{Content.CodeName}__{reasonSuffix}");
    }

    public void ReportTasksShown()
    {
        if (_hasReportedTasksShown)
            return;
        _hasReportedTasksShown = true;
        if (!SavedDay.IsBigRewardClaimed)
            EventBus<DailyChallengeTaskShown>.Raise(new(GoalForBigRewardOfDay));
        foreach (var task in DayConfig.GetAllTasks())
        {
            var isOpen = SavedDay.FindTask(task.TaskID)?.TaskState == DailyChallengeTaskState.Default;
            if (isOpen)
                EventBus<DailyChallengeTaskShown>.Raise(new(CreateGoalForAnalytics(task)));
        }
    }

    /// <summary>Unlocks tasks. Tasks that were completed while they were locked can be claimed immediately.</summary>
    private void UnlockTasks(List<DailyChallengeTaskConfig> configs, bool showsUnlockAnimation = true)
    {
        foreach (var config in configs)
        {
            var task = SavedDay.FindTask(config.TaskID);
            if (task is not { TaskState: DailyChallengeTaskState.Locked })
                continue;
            var isFinished = task.Progress >= config.RewardData.NeededPoint;
            task.TaskState = isFinished ? DailyChallengeTaskState.ReadyToClaim : DailyChallengeTaskState.Default;
            if (!showsUnlockAnimation)
                task.MarkStateSeen();
            EventBus<DailyChallengeTaskShown>.Raise(new(CreateGoalForAnalytics(config)));
        }
    }
}
