/*
 * Turns player actions into task progress and derives from the saved states what can be claimed.
 * Each action handler calls AddProgressToTasksOfType, which picks the matching tasks and passes
 * them to AddTaskProgress. That method moves an open task to ReadyToClaim; claiming and unlocking
 * happen in the claim methods of this class. The properties are computed from DayConfig and
 * SavedDay on each read, so they follow a claim immediately.
 */
using RibbonRoom.AnalyticsEvents;

namespace RibbonRoom;

// The player's actions on the main board count for the tasks.
public sealed partial class DailyChallengeDayHandler : IPlayerActionHandler
{
    public int ClaimedOrdinaryTaskRewardCount => DayConfig.TaskConfigList.Count(IsTaskRewardClaimed);

    /// <summary>
    /// Derived from claims, not from the Locked state. It is also true if there are no ordinary
    /// tasks.
    /// </summary>
    public bool AreExtraTasksUnlocked => DayConfig.TaskConfigList.TrueForAll(IsTaskRewardClaimed);

    public bool AreAllTaskRewardsClaimed => DayConfig.GetAllTasks().All(IsTaskRewardClaimed);

    public bool IsBigRewardClaimable => _hasBigReward && !SavedDay.IsBigRewardClaimed && AreExtraTasksUnlocked;

    /// <summary>True if all ordinary tasks and the big reward, if there is one, are claimed.</summary>
    public bool IsDayCompleted => SavedDay.IsBigRewardClaimed || (AreExtraTasksUnlocked && !_hasBigReward);

    public bool AreAllRewardsClaimed => AreAllTaskRewardsClaimed && !IsBigRewardClaimable;

    /// <summary>The number of rewards that the player can claim now. Tasks that the config no longer contains are left out.</summary>
    public int ClaimableRewardCount
    {
        get
        {
            var count = IsBigRewardClaimable ? 1 : 0;
            foreach (var task in SavedDay.TaskEntityList)
            {
                if (task.TaskState != DailyChallengeTaskState.ReadyToClaim)
                    continue;
                // The loop runs over saved tasks, which can outlast their config. ClaimTaskReward
                // refuses those, so counting them would promise a reward that can't be claimed.
                var isInConfig = DayConfig.GetAllTasks().Any(known => known.TaskID == task.TaskID);
                if (isInConfig)
                    count++;
            }
            return count;
        }
    }

    public void OnItemMerged() => AddProgressToTasksOfType(DailyChallengeTaskType.DezovItem, 1);

    public TaskCountingOrder TaskCountingOrder => TaskCountingOrder.DailyChallenge;

    /// <summary>Counts the customers of the main board, including those with special tasks.</summary>
    public void OnTaskCompleted(CompletedTask completed)
    {
        if (!completed.IsOnEventBoard)
            AddProgressToTasksOfType(DailyChallengeTaskType.CompleteTask, 1);
    }

    public void OnEnergySpent(int amount) => AddProgressToTasksOfType(DailyChallengeTaskType.SpendEnergy, amount);

    public void OnGemsSpent(int amount) => AddProgressToTasksOfType(DailyChallengeTaskType.SpendGem, amount);

    public void OnCoinsCollected(int amount, string reason) => AddProgressToTasksOfType(DailyChallengeTaskType.CollectCoin, amount);

    public void OnBoosterUsed(int useCount) => AddProgressToTasksOfType(DailyChallengeTaskType.UseBooster, useCount);

    public void OnJackpotSpun() => AddProgressToTasksOfType(DailyChallengeTaskType.SpinJackpot, 1);

    public void OnBubbleBought() => AddProgressToTasksOfType(DailyChallengeTaskType.BuyBubble, 1);

    private ReportedDailyChallengeGoal CreateGoalForAnalytics(DailyChallengeTaskConfig task) =>
        new(this, task.RewardData.NeededPoint, task.TaskID, DailyTaskType: task.DailyChallengeTaskType);

    /// <summary>
    /// A task without a saved entry counts as not claimed.
    /// </summary>
    private bool IsTaskRewardClaimed(DailyChallengeTaskConfig task) =>
        SavedDay.FindTask(task.TaskID) is { TaskState: DailyChallengeTaskState.Claimed };

    /// <summary>Adds points to a task. Locked extra tasks also make progress.</summary>
    internal void AddTaskProgress(DailyChallengeTaskConfig config, int addedPoints)
    {
        var task = SavedDay.FindTask(config.TaskID);
        // Tasks that are ready or claimed no longer change, so their progress stays at the value
        // that finished them. That may exceed the goal: 45 of 50 plus 10 stays at 55.
        if (task is not { TaskState: DailyChallengeTaskState.Default or DailyChallengeTaskState.Locked })
            return;
        task.Progress += addedPoints;
        // One large step can report several percentages. Going from 10 to 45 of 50 passes 40, 60
        // and 80, each reported once.
        CreateGoalForAnalytics(config).ReportReachedPercentages(task.Progress, task.SendPercentages);
        var isFinished = task.Progress >= config.RewardData.NeededPoint;
        // A finished task that is locked keeps its state and raises no completion event.
        // UnlockTasks compares its progress again and makes it claimable then.
        if (!isFinished || task.TaskState == DailyChallengeTaskState.Locked)
            return;
        task.TaskState = DailyChallengeTaskState.ReadyToClaim;
        EventBus<DailyChallengeTaskCompleted>.Raise(new(CreateGoalForAnalytics(config)));
    }

    private void AddProgressToTasksOfType(DailyChallengeTaskType type, int addedPoints)
    {
        if (!IsActive)
            return;
        // Each task of the type gets the full amount; it isn't shared out between them.
        foreach (var config in DayConfig.GetAllTasks().Where(task => task.DailyChallengeTaskType == type))
            AddTaskProgress(config, addedPoints);
    }
}
