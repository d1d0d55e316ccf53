using static RibbonRoom.ReportEvent;

namespace RibbonRoom;

/// <summary>What a claimed task has brought.</summary>
/// <param name="Payment">Its reward.</param>
/// <param name="WeekSteps">The prizes of the week that its points have reached.</param>
public record DailyChallengeClaim(GrantedRewards Payment, List<DailyChallengeWeekClaim> WeekSteps);

// All is in the record before the first reward is paid, so that no claim can be repeated.
public sealed partial class DailyChallengeDayHandler
{
    private bool _isTaskShownEventSent;

    /// <summary>She has claimed at home what can be used only on the board, and has not been there since.</summary>
    public bool IsAwaitedOnBoard { get; private set; }

    private DailyChallengeGoal BigGoal => new(this, Config.TaskConfigList.Count, IsDailyBigReward: true);

    /// <summary>Nothing for a task that is not ready.</summary>
    public DailyChallengeClaim? TaskClaim(int taskID)
    {
        if (
            Config.GetAllTasks().FirstOrDefault(task => task.TaskID == taskID) is not { } config
            || Entity.GetTaskByID(taskID) is not { TaskState: DailyChallengeTaskState.ReadyToClaim } task
        )
            return null;
        task.TaskState = task.LastTaskState = DailyChallengeTaskState.Claimed;
        if (!config.IsExtraTask && IsExtraTasksOpened)
        {
            // With them the big reward is within reach, which reports hear once more.
            EventBus<DailyChallengeTaskShown>.Raise(new(BigGoal));
            OpenTasks(Config.ExtraTaskConfigList);
        }
        int weekPoints = Week?.Entity.Progress ?? 0;
        var reached = Week?.AddPoints(config.WeeklyPoint) ?? [];
        var payment = ReceiveReward(config.RewardData, config.IsExtraTask ? "golden" : "default");
        EventBus<DailyChallengeTaskDone>.Raise(new(GoalOf(config), weekPoints));
        var weekSteps = Week?.Pay(reached, this) ?? [];
        if (!config.IsExtraTask)
            BigGoal.ReportProgress(CompletedTaskCount, Entity.SendPercentages);
        if (!config.IsExtraTask && IsExtraTasksOpened)
            EventBus<DailyChallengeTaskDone>.Raise(new(BigGoal));
        return new(payment, weekSteps);
    }

    /// <summary>Nothing before all ordinary tasks are claimed, nor a second time.</summary>
    public GrantedRewards? BigRewardClaim()
    {
        if (!IsBigRewardClaimable || Config.BigReward == null)
            return null;
        Entity.IsBigRewardClaimed = true;
        return ReceiveReward(Config.BigReward, "day");
    }

    public GrantedRewards ReceiveReward(DailyChallengeRewardData reward, string kind)
    {
        IsAwaitedOnBoard = !CurrentGame.IsBoardShown;
        return reward.Pay($"daily_challenge_{Concept.CodeName}__{kind}");
    }

    /// <summary>Tells reports once what the day offers, however often its icon is made.</summary>
    public void SendTaskShownEvent()
    {
        if (_isTaskShownEventSent)
            return;
        _isTaskShownEventSent = true;
        if (!Entity.IsBigRewardClaimed)
            EventBus<DailyChallengeTaskShown>.Raise(new(BigGoal));
        foreach (
            var task in Config.GetAllTasks().Where(task => Entity.GetTaskByID(task.TaskID)?.TaskState == DailyChallengeTaskState.Default)
        )
            EventBus<DailyChallengeTaskShown>.Raise(new(GoalOf(task)));
    }

    /// <summary>They may have been finished while they were still locked.</summary>
    /// <param name="showsLock">The popup is still to show how their lock springs open.</param>
    private void OpenTasks(List<DailyChallengeTaskConfig> configs, bool showsLock = true)
    {
        foreach (var config in configs)
        {
            if (Entity.GetTaskByID(config.TaskID) is not { TaskState: DailyChallengeTaskState.Locked } task)
                continue;
            task.TaskState =
                task.Progress >= config.RewardData.NeededPoint ? DailyChallengeTaskState.ReadyToClaim : DailyChallengeTaskState.Default;
            if (!showsLock)
                task.LastTaskState = task.TaskState;
            EventBus<DailyChallengeTaskShown>.Raise(new(GoalOf(config)));
        }
    }
}
