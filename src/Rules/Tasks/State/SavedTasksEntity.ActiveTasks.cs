namespace RibbonRoom;

// Finds, adds and removes open tasks.
public partial class SavedTasksEntity
{
    public List<CustomerTask> GetTasksCountedTowardsLimit() => ActiveTasks.FindAll(task => task.CountsTowardsTaskLimit);

    /// <summary>Returns the item sets that only intro tasks can require until the last task of their batch is completed.</summary>
    public List<int> GetItemSetIdsBeingIntroduced() => [.. PendingIntroBatches.SelectMany(batch => batch.UnlockedItemSets ?? [])];

    /// <summary>True if tasks of all types grant the XP that the config of generated tasks defines.</summary>
    public bool UsesXpRewardSettings() => DynamicTaskEnabled || LevelStartConfigEnabled;

    public List<int> GetCompletableTaskNumbers(PlayerSave playerSave) =>
        [.. ActiveTasks.Where(task => task.CanBeCompleted(playerSave)).Select(task => task.TaskNo)];

    public bool HasActiveTaskOfType(BoardTaskType type) => ActiveTasks.Exists(task => task.BoardTaskType == type);

    /// <summary>Opens a timed task, whose time starts now.</summary>
    internal void StartTimeLimitedTask(CustomerTask task, TimeLimitedTaskData data)
    {
        ActiveTasks.Add(task);
        long start = DateUtils.GetCurrentUnixMilliseconds();
        TimeLimitedTaskEntity ??= new();
        TimeLimitedTaskEntity.SetTimesAndWhetherPickedRandomly(start, start + data.TaskDurationMs, data.PicksTasksRandomly);
        FeaturesUsedByTasks.MarkRequiredItemsAsSeen(task);
        EventRaiser.RequestPlayerDataSave();
    }

    public void RemoveTask(int taskNo) => RemoveTasks(task => task.TaskNo == taskNo && task.BoardTaskType != BoardTaskType.Special);

    public void RemoveTask(BoardTaskType boardTaskType) => RemoveTasks(task => task.BoardTaskType == boardTaskType);

    public void RemoveTask(CustomerTask task)
    {
        ActiveTasks.Remove(task);
        EventRaiser.RequestPlayerDataSave();
    }

    private void RemoveTasks(Predicate<CustomerTask> match)
    {
        ActiveTasks.RemoveAll(match);
        LeftoverActiveTasks.RemoveAll(match);
        LeftoverDoubleTasks.RemoveAll(match);
    }

    internal List<CustomerTask> GetActiveTasksExcept(CustomerTask? completedTask) =>
        ActiveTasks.FindAll(task => completedTask == null || !task.IsSameTaskAs(completedTask));
}
