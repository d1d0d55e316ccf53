using static RibbonRoom.ReportEvents;

namespace RibbonRoom;

// The player's actions on the main board count for the tasks. Their progress is written with the next save of the game.
public sealed partial class DailyChallengeDayHandler : IPlayerActionHandler
{
    public int CompletedTaskCount => Config.TaskConfigList.Count(IsTaskClaimed);

    public bool AreExtraTasksUnlocked => Config.TaskConfigList.TrueForAll(IsTaskClaimed);

    public bool AreAllTasksCompleted => Config.GetAllTasks().All(IsTaskClaimed);

    public bool IsBigRewardClaimable => _hasBigReward && !Entity.IsBigRewardClaimed && AreExtraTasksUnlocked;

    /// <summary>True if all ordinary tasks are claimed, and the big reward as well, if there is one.</summary>
    public bool IsDayCompleted => Entity.IsBigRewardClaimed || (AreExtraTasksUnlocked && !_hasBigReward);

    public bool AreAllRewardsClaimed => AreAllTasksCompleted && !IsBigRewardClaimable;

    /// <summary>Leaves out saved tasks that the config no longer contains, because the popup does not show them.</summary>
    public int ClaimableRewardCount
    {
        get
        {
            var count = IsBigRewardClaimable ? 1 : 0;
            foreach (var task in Entity.TaskEntityList)
            {
                if (task.TaskState != DailyChallengeTaskState.ReadyToClaim)
                    continue;
                var isInConfig = Config.GetAllTasks().Any(known => known.TaskID == task.TaskID);
                if (isInConfig)
                    count++;
            }
            return count;
        }
    }

    public void OnItemMerged() => AddPointsToTasks(DailyChallengeTaskType.DezovItem, 1);

    public void OnTaskCompleted(CompletedTaskData taskProgressData) =>
        AddPointsToTasks(DailyChallengeTaskType.CompleteTask, taskProgressData.AddedPoints);

    public void OnEnergySpent(int amountChange) => AddPointsToTasks(DailyChallengeTaskType.SpendEnergy, amountChange);

    public void OnGemsSpent(int amountChange) => AddPointsToTasks(DailyChallengeTaskType.SpendGem, amountChange);

    public void OnCoinsCollected(int amountChange) => AddPointsToTasks(DailyChallengeTaskType.CollectCoin, amountChange);

    public void OnBoosterUsed(int useCount) => AddPointsToTasks(DailyChallengeTaskType.UseBooster, useCount);

    public void OnJackpotSpun() => AddPointsToTasks(DailyChallengeTaskType.SpinJackpot, 1);

    public void OnBubbleBought() => AddPointsToTasks(DailyChallengeTaskType.BuyBubble, 1);

    private DailyChallengeGoal CreateGoal(DailyChallengeTaskConfig task) =>
        new(this, task.RewardData.NeededPoint, task.TaskID, DailyTaskType: task.DailyChallengeTaskType);

    private bool IsTaskClaimed(DailyChallengeTaskConfig task) =>
        Entity.FindTask(task.TaskID) is { TaskState: DailyChallengeTaskState.Claimed };

    /// <summary>Locked extra tasks count points as well, but are not ready to claim before they are unlocked.</summary>
    internal void AddTaskProgress(DailyChallengeTaskConfig config, int points)
    {
        var task = Entity.FindTask(config.TaskID);
        if (task is not { TaskState: DailyChallengeTaskState.Default or DailyChallengeTaskState.Locked })
            return;
        task.Progress += points;
        CreateGoal(config).ReportProgress(task.Progress, task.SendPercentages);
        var isFinished = task.Progress >= config.RewardData.NeededPoint;
        if (!isFinished || task.TaskState == DailyChallengeTaskState.Locked)
            return;
        task.TaskState = DailyChallengeTaskState.ReadyToClaim;
        EventBus<DailyChallengeTaskReady>.Raise(new(CreateGoal(config)));
    }

    /// <param name="addedPoint">Negative for amounts that the player has spent.</param>
    private void AddPointsToTasks(DailyChallengeTaskType type, int addedPoint)
    {
        if (!IsActive)
            return;
        foreach (var config in Config.GetAllTasks().Where(task => task.DailyChallengeTaskType == type))
            AddTaskProgress(config, Math.Abs(addedPoint));
    }
}
