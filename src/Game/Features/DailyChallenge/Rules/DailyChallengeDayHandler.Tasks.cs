using static RibbonRoom.ReportEvent;

namespace RibbonRoom;

// Ordinary play on the main board fills the tasks. The progress is written with the next save.
public sealed partial class DailyChallengeDayHandler : ITaskProgressHandler
{
    public int CompletedTaskCount => Config.TaskConfigList.Count(IsClaimed);

    public bool IsExtraTasksOpened => Config.TaskConfigList.TrueForAll(IsClaimed);

    public bool IsAllTasksCompleted => Config.GetAllTasks().All(IsClaimed);

    public bool IsBigRewardClaimable => _hasBigReward && !Entity.IsBigRewardClaimed && IsExtraTasksOpened;

    /// <summary>All ordinary tasks are claimed, and the big reward with them, if there is one.</summary>
    public bool IsDayWon => Entity.IsBigRewardClaimed || (IsExtraTasksOpened && !_hasBigReward);

    public bool IsAllRewardsClaimed => IsAllTasksCompleted && !IsBigRewardClaimable;

    /// <summary>The record may still hold tasks that the configuration has dropped, and that no popup offers.</summary>
    public int ClaimableCount
    {
        get
        {
            var count = IsBigRewardClaimable ? 1 : 0;
            foreach (var task in Entity.TaskEntityList)
                if (
                    task.TaskState == DailyChallengeTaskState.ReadyToClaim
                    && Config.GetAllTasks().Any(known => known.TaskID == task.TaskID)
                )
                    count++;
            return count;
        }
    }

    public void MergeItem() => AddTaskPoint(FeatureTaskType.DezovItem, 1);

    public void CompleteTask(CompletedTaskData taskProgressData) => AddTaskPoint(FeatureTaskType.CompleteTask, taskProgressData.AddedPoint);

    public void SpendEnergy(int addedPoint) => AddTaskPoint(FeatureTaskType.SpendEnergy, addedPoint);

    public void SpendGem(int addedPoint) => AddTaskPoint(FeatureTaskType.SpendGem, addedPoint);

    public void CollectCoin(int addedPoint) => AddTaskPoint(FeatureTaskType.CollectCoin, addedPoint);

    public void UseBooster(int addedPoint) => AddTaskPoint(FeatureTaskType.UseBooster, addedPoint);

    public void SpinJackpot() => AddTaskPoint(FeatureTaskType.SpinJackpot, 1);

    public void BuyBubble() => AddTaskPoint(FeatureTaskType.BuyBubble, 1);

    private DailyChallengeGoal GoalOf(DailyChallengeTaskConfig task) =>
        new(this, task.RewardData.NeededPoint, task.TaskID, DailyTaskType: task.DailyChallengeTaskType);

    private bool IsClaimed(DailyChallengeTaskConfig task) =>
        Entity.GetTaskByID(task.TaskID) is { TaskState: DailyChallengeTaskState.Claimed };

    /// <summary>Closed golden tasks gather points as well, but are not ready before they open.</summary>
    internal void Advance(DailyChallengeTaskConfig config, int points)
    {
        if (Entity.GetTaskByID(config.TaskID) is not { TaskState: DailyChallengeTaskState.Default or DailyChallengeTaskState.Locked } task)
            return;
        task.Progress += points;
        GoalOf(config).ReportProgress(task.Progress, task.SendPercentages);
        if (task.TaskState == DailyChallengeTaskState.Default && task.Progress >= config.RewardData.NeededPoint)
        {
            task.TaskState = DailyChallengeTaskState.ReadyToClaim;
            EventBus<DailyChallengeTaskReady>.Raise(new(GoalOf(config)));
        }
    }

    /// <param name="addedPoint">What is spent arrives negative.</param>
    private void AddTaskPoint(FeatureTaskType type, int addedPoint)
    {
        if (!IsActive)
            return;
        foreach (var config in Config.GetAllTasks().Where(task => task.DailyChallengeTaskType == type))
            Advance(config, Math.Abs(addedPoint));
    }
}
