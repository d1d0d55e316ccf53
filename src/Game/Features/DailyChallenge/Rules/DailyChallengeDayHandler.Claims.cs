using static RibbonRoom.ReportEvents;

namespace RibbonRoom;

/// <summary>What a claimed task has brought.</summary>
/// <param name="TaskRewards">Its reward.</param>
/// <param name="WeekRewards">The prizes of the week that its points have reached.</param>
public record DailyChallengeTaskRewards(GrantedRewards TaskRewards, List<DailyChallengeWeekReward> WeekRewards);

// All is in the record before the first reward is paid, so that no claim can be repeated.
public sealed partial class DailyChallengeDayHandler
{
    private bool _isTaskShownEventSent;

    /// <summary>She has claimed at home what can be used only on the board, and has not been there since.</summary>
    public bool HasUnusedBoardRewards { get; private set; }

    private DailyChallengeGoal BigRewardGoal => new(this, Config.TaskConfigList.Count, IsDailyBigReward: true);

    /// <summary>Nothing for a task that is not ready.</summary>
    public DailyChallengeTaskRewards? ClaimTask(int taskID)
    {
        var config = Config.GetAllTasks().FirstOrDefault(task => task.TaskID == taskID);
        var task = Entity.FindTask(taskID);
        if (config == null || task is not { TaskState: DailyChallengeTaskState.ReadyToClaim })
            return null;
        task.TaskState = DailyChallengeTaskState.Claimed;
        task.LastTaskState = DailyChallengeTaskState.Claimed;
        var isLastOrdinaryTask = !config.IsExtraTask && AreExtraTasksUnlocked;
        if (isLastOrdinaryTask)
        {
            // With them the big reward is within reach, which reports hear once more.
            EventBus<DailyChallengeTaskShown>.Raise(new(BigRewardGoal));
            UnlockTasks(Config.ExtraTaskConfigList);
        }
        int weekPointsBefore = Week?.Entity.Progress ?? 0;
        var reachedWeekSteps = Week?.AddPoints(config.WeeklyPoint) ?? [];
        var taskRewards = GrantReward(config.RewardData, config.IsExtraTask ? "golden" : "default");
        EventBus<DailyChallengeTaskDone>.Raise(new(CreateGoal(config), weekPointsBefore));
        var weekRewards = Week?.GrantStepRewards(reachedWeekSteps, this) ?? [];
        if (!config.IsExtraTask)
            BigRewardGoal.ReportProgress(CompletedTaskCount, Entity.SendPercentages);
        if (isLastOrdinaryTask)
            EventBus<DailyChallengeTaskDone>.Raise(new(BigRewardGoal));
        return new(taskRewards, weekRewards);
    }

    /// <summary>Nothing before all ordinary tasks are claimed, nor a second time.</summary>
    public GrantedRewards? ClaimBigReward()
    {
        if (!IsBigRewardClaimable || Config.BigReward == null)
            return null;
        Entity.IsBigRewardClaimed = true;
        return GrantReward(Config.BigReward, "day");
    }

    public GrantedRewards GrantReward(DailyChallengeRewardData reward, string kind)
    {
        HasUnusedBoardRewards = !CurrentGame.IsBoardShown;
        return reward.GrantReward($"daily_challenge_{Concept.CodeName}__{kind}");
    }

    /// <summary>Tells reports once what the day offers, however often its icon is made.</summary>
    public void ReportTasksShown()
    {
        if (_isTaskShownEventSent)
            return;
        _isTaskShownEventSent = true;
        if (!Entity.IsBigRewardClaimed)
            EventBus<DailyChallengeTaskShown>.Raise(new(BigRewardGoal));
        foreach (var task in Config.GetAllTasks().Where(task => Entity.FindTask(task.TaskID)?.TaskState == DailyChallengeTaskState.Default))
            EventBus<DailyChallengeTaskShown>.Raise(new(CreateGoal(task)));
    }

    /// <summary>They may have been finished while they were still locked.</summary>
    /// <param name="showsUnlocking">The popup is still to show how their lock springs open.</param>
    private void UnlockTasks(List<DailyChallengeTaskConfig> configs, bool showsUnlocking = true)
    {
        foreach (var config in configs)
        {
            var task = Entity.FindTask(config.TaskID);
            if (task is not { TaskState: DailyChallengeTaskState.Locked })
                continue;
            var isFinished = task.Progress >= config.RewardData.NeededPoint;
            task.TaskState = isFinished ? DailyChallengeTaskState.ReadyToClaim : DailyChallengeTaskState.Default;
            if (!showsUnlocking)
                task.LastTaskState = task.TaskState;
            EventBus<DailyChallengeTaskShown>.Raise(new(CreateGoal(config)));
        }
    }
}
