/*
 * Moves designed tasks from the config through PendingIntroBatches into ActiveTasks.
 * QueueIntroTaskBatch stores a batch for a level, and AddNextIntroTasks opens the first queued
 * task of a batch that has none open. When a batch has neither queued nor open tasks,
 * TryEndIntroTaskBatch adds its item sets to UnlockedItemSetIds and drops the batch. Tasks that
 * need archived items are skipped or removed along the way, so that they can't hold a batch open.
 */
namespace RibbonRoom;

// Introduces new item sets with batches of designed tasks, which open one at a time. Until the last task of a batch is completed, no other
// task requires items of the new set.
public partial class GeneratedTaskHandler
{
    public List<int> GetItemSetIdsBeingIntroduced(SavedTasksEntity entity) =>
        [.. entity.PendingIntroBatches.SelectMany(batch => batch.UnlockedItemSets ?? [])];

    private static bool RequiresArchivedItems(CustomerTask task) =>
        task.GetSavedGoals().Exists(goal => ItemChainManager.IsItemSetArchived(goal.ItemSet));

    /// <summary>
    /// True if the task is no longer in the config, for example because no spawner gives its items any more. The next reset removes it.
    /// </summary>
    private bool IsIntroTaskRemovedFromConfig(CustomerTask introTask)
    {
        var configuredTasks = (_config!.StaticLevelConfigs ?? []).SelectMany(level => level.StaticTasks ?? []);
        // Compares set and level of the goals in order, so the same goals in a different order
        // don't match. Other properties, such as the task number, play no part.
        return !configuredTasks.Any(task => GetGoalSetIdsAndLevels(task).SequenceEqual(GetGoalSetIdsAndLevels(introTask)));
    }

    private static IEnumerable<(int, int)> GetGoalSetIdsAndLevels(CustomerTask task) =>
        task.GetSavedGoals().Select(goal => (goal.ItemSet, goal.ItemLevel));

    /// <summary>
    /// Tasks of the default type that aren't marked as static hold back the opening of further
    /// intro tasks.
    /// </summary>
    private static bool HasUncompletedDesignedTasks(SavedTasksEntity entity) =>
        entity.ActiveTasks.Exists(task => task is { IsStaticTask: false, BoardTaskType: BoardTaskType.Default });

    private static bool HasActiveIntroTaskOfBatch(SavedTasksEntity entity, int batchLevel)
    {
        foreach (var task in entity.ActiveTasks)
        {
            if (task.IsStaticTask && task.IntroBatchLevel == batchLevel)
                return true;
        }
        return false;
    }

    private void QueueIntroTaskBatch(SavedTasksEntity entity, TaskConfigLevel level)
    {
        var levelData = _config!.StaticLevelConfigs?.Find(entry => entry.Level == level);
        var setIds = levelData?.UnlockedItemSets;
        if (levelData == null || setIds == null)
            return;
        // Makes repeated calls harmless. If a level unlocks sets 7 and 8, and 7 is already
        // unlocked while 8 is in a queued batch, nothing is new and no second batch is added.
        bool hasNewSets = setIds.Except(entity.UnlockedItemSetIds).Except(GetItemSetIdsBeingIntroduced(entity)).Any();
        if (!hasNewSets)
            return;
        var tasks = levelData.StaticTasks ?? [];
        // Also true for an empty list, so a level without designed tasks unlocks its sets at once.
        // If only some tasks need archived items, the whole list is queued, and those tasks are
        // dropped later.
        if (tasks.TrueForAll(RequiresArchivedItems))
            SkipIntroTasksAndUnlockItemSets(entity, level, tasks, setIds);
        else
            AddIntroTaskBatch(entity, level, tasks, setIds);
        EventRaiser.RequestPlayerDataSave();
    }

    private static void SkipIntroTasksAndUnlockItemSets(
        SavedTasksEntity entity,
        TaskConfigLevel level,
        List<CustomerTask> skippedTasks,
        List<int> setIds
    )
    {
        entity.UnlockedItemSetIds.AddRange(setIds);
        if (skippedTasks.Count > 0)
            LogManager.Log(
                $"[IntroTask] Skipped batch for Level {level} — all tasks reference archived items. "
                    + $"Unlocked: {string.Join(",", setIds)}"
            );
    }

    private static void AddIntroTaskBatch(SavedTasksEntity entity, TaskConfigLevel level, List<CustomerTask> tasks, List<int> setIds)
    {
        // The tasks are copied because AddIntroTask changes them when they open, and the list is
        // shortened as it is worked through. Neither may alter the config, which is still used for
        // comparisons.
        entity.PendingIntroBatches.Add(
            new()
            {
                Level = level.Number,
                Tasks = tasks.ConvertAll(InMemorySaveCopier.CreateCopy),
                UnlockedItemSets = [.. setIds],
            }
        );
        LogManager.Log($"Queued Intro Task Batch for Level {level}. Items: {string.Join(",", setIds)}");
    }

    private void AddNextIntroTasks(SavedTasksEntity entity)
    {
        if (HasUncompletedDesignedTasks(entity))
            return;
        foreach (var batch in entity.PendingIntroBatches)
        {
            // A batch has at most one open task, but several batches can each open one in the same
            // call.
            if (batch.Tasks is not [var task, ..] || HasActiveIntroTaskOfBatch(entity, batch.Level))
                continue;
            // The task must leave the queue before the check for the end of the batch, which would
            // otherwise still count it.
            batch.Tasks.RemoveAt(0);
            if (RequiresArchivedItems(task))
            {
                EndIntroTaskBatchIfSkippedTaskWasLast(entity, batch);
                EventRaiser.RequestPlayerDataSave();
                // The loop can't continue after a batch was removed from its list. The next update handles the other batches.
                return;
            }
            AddIntroTask(entity, task, batch.Level);
            EventRaiser.RequestPlayerDataSave();
        }
    }

    private void EndIntroTaskBatchIfSkippedTaskWasLast(SavedTasksEntity entity, IntroTaskBatch batch)
    {
        LogManager.Log($"[IntroTask Safety] Skipped archived intro task at spawn (Batch Level {batch.Level})");
        bool isEnded = TryEndIntroTaskBatch(entity, batch);
        if (isEnded)
            LogManager.Log($"[IntroTask Safety] Batch level {batch.Level} completed — unlocked items");
    }

    private void AddIntroTask(SavedTasksEntity entity, CustomerTask task, int batchLevel)
    {
        task.KeepOldItem = true;
        // This flag and the batch level are how HasActiveIntroTaskOfBatch recognises the task.
        // Without them the batch would open its next task, or end, too early.
        task.IsStaticTask = true;
        task.IntroBatchLevel = batchLevel;
        AddActiveTask(entity, task);
        LogManager.Log($"Spawned Intro Task: {task.TaskNo} (Batch Level {batchLevel})");
    }

    /// <summary>
    /// The completed task must already be gone from ActiveTasks, or it would still count as open
    /// and the batch would not end.
    /// </summary>
    private void EndIntroTaskBatchIfCompletedTaskWasLast(SavedTasksEntity entity, CustomerTask completedTask)
    {
        var batch = entity.PendingIntroBatches.Find(batch => batch.Level == completedTask.IntroBatchLevel);
        if (batch == null)
            return;
        bool isEnded = TryEndIntroTaskBatch(entity, batch);
        if (isEnded)
            LogManager.Log($"Spawner Unlocked! Items added to pool. (Batch Level {batch.Level})");
    }

    /// <summary>Ends a batch if all its tasks are completed.</summary>
    private bool TryEndIntroTaskBatch(SavedTasksEntity entity, IntroTaskBatch batch)
    {
        // An empty queue isn't enough, because the last task has left it as soon as it opens. A
        // missing task list counts as empty.
        if (batch.Tasks is { Count: > 0 } || HasActiveIntroTaskOfBatch(entity, batch.Level))
            return false;
        entity.UnlockedItemSetIds.AddRange(batch.UnlockedItemSets ?? []);
        entity.PendingIntroBatches.Remove(batch);
        // Runs after both lists have changed, so that it works with the new state.
        UpdateItemSetsToCheckForSurplusItems();
        return true;
    }

    private void RemoveIntroTasksWithArchivedItems(SavedTasksEntity entity)
    {
        // Active tasks go first, because an open task keeps its batch from ending in the second
        // step. Both results are stored before they are combined, since || would skip the second
        // call if the first returned true.
        bool areActiveTasksRemoved = RemoveActiveTasksWithArchivedItems(entity);
        bool areBatchesChanged = RemoveQueuedTasksWithArchivedItems(entity);
        if (areActiveTasksRemoved || areBatchesChanged)
            EventRaiser.RequestPlayerDataSave();
    }

    private bool RemoveActiveTasksWithArchivedItems(SavedTasksEntity entity)
    {
        // Collected in a separate list, so that removing tasks doesn't disturb the loop.
        var archivedTasks = entity.ActiveTasks.FindAll(task =>
            task is { IsStaticTask: true, IntroBatchLevel: > 0 } && RequiresArchivedItems(task)
        );
        foreach (var task in archivedTasks)
        {
            LogManager.Log($"[IntroTask Cleanup] Removing stuck active intro task {task.TaskNo} (batch level {task.IntroBatchLevel})");
            entity.ActiveTasks.Remove(task);
        }
        return archivedTasks.Count > 0;
    }

    private bool RemoveQueuedTasksWithArchivedItems(SavedTasksEntity entity)
    {
        bool changed = false;
        // ToList makes a copy, which is needed because TryEndIntroTaskBatch removes batches from
        // the saved list during the loop.
        foreach (var batch in Enumerable.Reverse(entity.PendingIntroBatches).ToList())
        {
            int removedCount = batch.Tasks?.RemoveAll(RequiresArchivedItems) ?? 0;
            if (removedCount > 0)
            {
                LogManager.Log($"[IntroTask Cleanup] Removed archived pending task from batch level {batch.Level}");
                changed = true;
            }
            // Checked even if no queued task was removed, because the batch may have lost its last
            // open task in the step before.
            bool isEnded = TryEndIntroTaskBatch(entity, batch);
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
