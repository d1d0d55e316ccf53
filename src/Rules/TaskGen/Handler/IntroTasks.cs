/*
 * Moves each batch through the save: QueueBatch stores copies of a level's tasks, AddNextTasks
 * turns the first queued one into an open task, and TryEndBatch unlocks the item sets once no task
 * of the batch is queued or active. A batch can end after a completed task, a skipped task or a
 * cleanup. Active tasks are tied to their batch only by the level number. A completed task must
 * already be gone from ActiveTasks when EndBatchIfCompletedTaskWasLast is called, or its batch
 * still counts as running.
 */
namespace RibbonRoom;

/// <summary>
/// Introduces new item sets with batches of designed tasks, which open one at a time. Until the last task of a batch is completed, no other
/// task requires items of the new set.
/// </summary>
internal sealed class IntroTasks(SavedTasksEntity savedTasks, List<IntroTaskLevelData> configs, OpenTaskList openTasks)
{
    /// <summary>
    /// True if the task is no longer in the config, for example because no spawner gives its items any more. The next reset removes it.
    /// </summary>
    public bool IsRemovedFromConfig(CustomerTask introTask)
    {
        var configuredTasks = configs.SelectMany(level => level.StaticTasks ?? []);
        // Compares sets and levels in order, but not quantities: a task whose amount alone was
        // changed still counts as configured, while one with reordered goals does not.
        return !configuredTasks.Any(task => GetGoalSetIdsAndLevels(task).SequenceEqual(GetGoalSetIdsAndLevels(introTask)));
    }

    public void QueueBatch(TaskConfigLevel level)
    {
        var levelData = configs.Find(entry => entry.Level == level);
        var setIds = levelData?.UnlockedItemSets;
        if (levelData == null || setIds == null)
            return;
        // Keeps a batch from being queued again when the same level is selected repeatedly. With
        // sets 5 and 7, where 5 is unlocked and 7 belongs to a pending batch, nothing is new. One
        // new set is enough to queue the whole batch.
        bool hasNewSets = setIds.Except(savedTasks.UnlockedItemSetIds).Except(savedTasks.GetItemSetIdsBeingIntroduced()).Any();
        if (!hasNewSets)
            return;
        var tasks = levelData.StaticTasks ?? [];
        // TrueForAll is also true for an empty list, so a level that has item sets but no tasks
        // unlocks them at once.
        if (tasks.TrueForAll(RequiresArchivedItems))
            SkipTasksAndUnlockItemSets(level, tasks, setIds);
        else
            AddBatch(level, tasks, setIds);
        EventRaiser.RequestPlayerDataSave();
    }

    public void AddNextTasks()
    {
        // Intro tasks wait until the active tasks of the default type that are not intro tasks are
        // completed.
        if (HasUncompletedDesignedTasks())
            return;
        foreach (var batch in savedTasks.PendingIntroBatches)
        {
            // Allows one open task per batch, though several batches can each open one in the same
            // pass. A null or empty queue fails the pattern.
            if (batch.Tasks is not [var task, ..] || HasActiveTaskOfBatch(batch.Level))
                continue;
            // The task leaves the queue before the archive check, so that TryEndBatch finds the
            // queue empty if this was the last one.
            batch.Tasks.RemoveAt(0);
            if (RequiresArchivedItems(task))
            {
                EndBatchIfSkippedTaskWasLast(batch);
                EventRaiser.RequestPlayerDataSave();
                // The loop can't continue after a batch was removed from its list. The next update handles the other batches.
                return;
            }
            AddTask(task, batch.Level);
            EventRaiser.RequestPlayerDataSave();
        }
    }

    public void EndBatchIfCompletedTaskWasLast(CustomerTask completedTask)
    {
        var batch = savedTasks.PendingIntroBatches.Find(batch => batch.Level == completedTask.IntroBatchLevel);
        if (batch == null)
            return;
        bool isEnded = TryEndBatch(batch);
        if (isEnded)
            LogManager.Log($"Spawner Unlocked! Items added to pool. (Batch Level {batch.Level})");
    }

    public void RemoveTasksWithArchivedItems()
    {
        // Active tasks go first, because a batch can't end while one of them remains. Both results
        // are stored before the || so that the second cleanup runs even if the first changed
        // something.
        bool areActiveTasksRemoved = RemoveActiveTasksWithArchivedItems();
        bool areBatchesChanged = RemoveQueuedTasksWithArchivedItems();
        if (areActiveTasksRemoved || areBatchesChanged)
            EventRaiser.RequestPlayerDataSave();
    }

    /// <summary>
    /// One archived goal is enough, since the task could not be completed without it.
    /// </summary>
    private static bool RequiresArchivedItems(CustomerTask task) =>
        task.GetSavedGoals().Exists(goal => CurrentGame.ItemChains.IsItemSetArchived(goal.ItemSet));

    private static IEnumerable<(int, int)> GetGoalSetIdsAndLevels(CustomerTask task) =>
        task.GetSavedGoals().Select(goal => (goal.ItemSet, goal.ItemLevel));

    private bool HasUncompletedDesignedTasks() =>
        savedTasks.ActiveTasks.Exists(task => task is { IsStaticTask: false, BoardTaskType: BoardTaskType.Default });

    private bool HasActiveTaskOfBatch(int batchLevel)
    {
        foreach (var task in savedTasks.ActiveTasks)
        {
            if (task.IsStaticTask && task.IntroBatchLevel == batchLevel)
                return true;
        }
        return false;
    }

    private void SkipTasksAndUnlockItemSets(TaskConfigLevel level, List<CustomerTask> skippedTasks, List<int> setIds)
    {
        savedTasks.UnlockedItemSetIds.AddRange(setIds);
        if (skippedTasks.Count > 0)
            LogManager.Log(
                $"[IntroTask] Skipped batch for Level {level} — all tasks reference archived items. "
                    + $"Unlocked: {string.Join(",", setIds)}"
            );
    }

    private void AddBatch(TaskConfigLevel level, List<CustomerTask> tasks, List<int> setIds)
    {
        // The batch gets its own lists and task copies, because tasks are later taken from the
        // queue and given flags, which must not alter the config.
        savedTasks.PendingIntroBatches.Add(
            new()
            {
                Level = level.Number,
                Tasks = tasks.ConvertAll(InMemorySaveCopier.CreateCopy),
                UnlockedItemSets = [.. setIds],
            }
        );
        LogManager.Log($"Queued Intro Task Batch for Level {level}. Items: {string.Join(",", setIds)}");
    }

    private void EndBatchIfSkippedTaskWasLast(IntroTaskBatch batch)
    {
        LogManager.Log($"[IntroTask Safety] Skipped archived intro task at spawn (Batch Level {batch.Level})");
        bool isEnded = TryEndBatch(batch);
        if (isEnded)
            LogManager.Log($"[IntroTask Safety] Batch level {batch.Level} completed — unlocked items");
    }

    private void AddTask(CustomerTask task, int batchLevel)
    {
        task.KeepOldItem = true;
        // HasActiveTaskOfBatch recognizes the task by this flag and the batch level. Without them,
        // the batch would end while its last task is still open.
        task.IsStaticTask = true;
        task.IntroBatchLevel = batchLevel;
        openTasks.Add(task);
        LogManager.Log($"Spawned Intro Task: {task.TaskNo} (Batch Level {batchLevel})");
    }

    /// <summary>Ends a batch if all its tasks are completed.</summary>
    private bool TryEndBatch(IntroTaskBatch batch)
    {
        // A null queue counts as empty. In a batch of three tasks, the queue is empty once the
        // third is opened, but the batch goes on until that task is no longer active.
        if (batch.Tasks is { Count: > 0 } || HasActiveTaskOfBatch(batch.Level))
            return false;
        savedTasks.UnlockedItemSetIds.AddRange(batch.UnlockedItemSets ?? []);
        savedTasks.PendingIntroBatches.Remove(batch);
        return true;
    }

    private bool RemoveActiveTasksWithArchivedItems()
    {
        // FindAll returns a separate list, so the loop can remove tasks from ActiveTasks.
        var archivedTasks = savedTasks.ActiveTasks.FindAll(task =>
            task is { IsStaticTask: true, IntroBatchLevel: > 0 } && RequiresArchivedItems(task)
        );
        foreach (var task in archivedTasks)
        {
            LogManager.Log($"[IntroTask Cleanup] Removing stuck active intro task {task.TaskNo} (batch level {task.IntroBatchLevel})");
            savedTasks.ActiveTasks.Remove(task);
        }
        return archivedTasks.Count > 0;
    }

    private bool RemoveQueuedTasksWithArchivedItems()
    {
        bool changed = false;
        // ToList makes a copy, because TryEndBatch removes ended batches from the saved list
        // during the loop.
        foreach (var batch in Enumerable.Reverse(savedTasks.PendingIntroBatches).ToList())
        {
            int removedCount = batch.Tasks?.RemoveAll(RequiresArchivedItems) ?? 0;
            if (removedCount > 0)
            {
                LogManager.Log($"[IntroTask Cleanup] Removed archived pending task from batch level {batch.Level}");
                changed = true;
            }
            // Checked even if nothing was removed from the queue: the batch may have just lost its
            // last active task.
            bool isEnded = TryEndBatch(batch);
            if (isEnded)
            {
                LogManager.Log(
                    $"[IntroTask Cleanup] Batch level {batch.Level} empty — unlocked: " + string.Join(",", batch.UnlockedItemSets ?? [])
                );
                changed = true;
            }
        }
        return changed;
    }
}
