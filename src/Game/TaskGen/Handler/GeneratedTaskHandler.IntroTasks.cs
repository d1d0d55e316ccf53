/*
 * Leads a batch of introductory tasks from the configuration to the unlocking of its item sets.
 * QueueIntroBatch stores the batch in the entity, AddNextIntroTasks moves its tasks to the board
 * one by one, and TryEndIntroBatch unlocks the sets once no task of the batch is waiting or open.
 * Tasks that ask for archived items cannot be allowed to block this, so they are dropped when
 * queueing, when spawning and in RemoveArchivedIntroTasks. The batch level links an open task to
 * its batch.
 */
namespace RibbonRoom;

// A new item set is introduced by a batch of designed tasks, shown one at a time. Until the last is claimed, no other task asks for it.
public partial class GeneratedTaskHandler
{
    public List<int> GetItemSetIdsBeingIntroduced(BoardTaskEntity entity) =>
        [.. entity.PendingIntroBatches.SelectMany(batch => batch.UnlockedItemSets ?? [])];

    /// <summary>
    /// One archived goal is enough, since the task could not be completed without it. A task with
    /// no goals gives false.
    /// </summary>
    private static bool RequiresArchivedItems(BoardTaskItem task) =>
        task.GetSavedGoals().Exists(goal => ItemChainManager.IsItemArchived(goal.ItemSet));

    /// <summary>The tables no longer have it, maybe because no spawner gives what it asks for. It goes with the next reset.</summary>
    private bool IsRemovedFromConfig(BoardTaskItem intro) =>
        !(_config!.StaticLevelConfigs ?? [])
            .SelectMany(level => level.StaticTasks ?? [])
            .Any(task => GetGoalItems(task).SequenceEqual(GetGoalItems(intro)));

    /// <summary>
    /// Yields set and level of each goal, without the quantity. IsRemovedFromConfig compares these
    /// pairs in order, so a changed quantity leaves a task in place, while swapped goals make it
    /// count as removed.
    /// </summary>
    private static IEnumerable<(int, int)> GetGoalItems(BoardTaskItem task) =>
        task.GetSavedGoals().Select(goal => (goal.ItemSet, goal.ItemLevel));

    /// <summary>
    /// Looks for default tasks that are not introductory ones; generated tasks of other types do
    /// not hold an introduction back.
    /// </summary>
    private static bool HasOpenDesignedTasks(BoardTaskEntity entity) =>
        entity.ActiveTasks.Exists(task => task is { IsStaticTask: false, BoardTaskType: BoardTaskType.Default });

    private static bool HasActiveIntroTaskForBatch(BoardTaskEntity entity, int batchLevel)
    {
        foreach (var task in entity.ActiveTasks)
        {
            if (task.IsStaticTask && task.IntroBatchLevel == batchLevel)
                return true;
        }
        return false;
    }

    private void QueueIntroBatch(BoardTaskEntity entity, int level)
    {
        // Goes on only if at least one set is neither unlocked nor being introduced. Asking again
        // for the same level therefore adds no second batch.
        if (
            _config!.StaticLevelConfigs?.Find(entry => entry.Level == level) is not { UnlockedItemSets: { } sets } intro
            || !sets.Except(entity.UnlockedItemSetIds).Except(GetItemSetIdsBeingIntroduced(entity)).Any()
        )
            return;
        var tasks = intro.StaticTasks ?? [];
        // True for an empty list as well, so a level without tasks unlocks its sets at once. If
        // just some tasks are archived, the whole batch is queued and those are skipped later.
        if (tasks.TrueForAll(RequiresArchivedItems))
        {
            entity.UnlockedItemSetIds.AddRange(sets);
            if (tasks.Count > 0)
                LogManager.Log(
                    $"[IntroTask] Skipped batch for Level {level} — all tasks reference archived items. "
                        + $"Unlocked: {string.Join(",", sets)}"
                );
        }
        else
        {
            entity.PendingIntroBatches.Add(
                new()
                {
                    Level = level,
                    Tasks = tasks.ConvertAll(SaveSnapshot.Create),
                    UnlockedItemSets = [.. sets],
                }
            );
            LogManager.Log($"Queued Intro Task Batch for Level {level}. Items: {string.Join(",", sets)}");
        }
        EventBusRaiser.SaveBoard();
    }

    private void AddNextIntroTasks(BoardTaskEntity entity)
    {
        // Waits until the open designed tasks are done, so that an introduction does not appear
        // beside them.
        if (HasOpenDesignedTasks(entity))
            return;
        foreach (var batch in entity.PendingIntroBatches)
        {
            // Each batch shows one task at a time, but two batches can each have one open, because
            // the loop goes on after a spawn.
            if (batch.Tasks is not [var task, ..] || HasActiveIntroTaskForBatch(entity, batch.Level))
                continue;
            batch.Tasks.RemoveAt(0);
            if (RequiresArchivedItems(task))
            {
                LogManager.Log($"[IntroTask Safety] Skipped archived intro task at spawn (Batch Level {batch.Level})");
                if (TryEndIntroBatch(entity, batch))
                    LogManager.Log($"[IntroTask Safety] Batch level {batch.Level} completed — unlocked items");
                EventBusRaiser.SaveBoard();
                // Must leave the loop here: TryEndIntroBatch may have removed the batch from the
                // list being enumerated, and the next step would throw. The following task gets
                // its turn on the next call.
                return;
            }
            (task.KeepOldItem, task.IsStaticTask, task.IntroBatchLevel) = (true, true, batch.Level);
            // The batch level has to be set by now, because HasActiveIntroTaskForBatch finds the
            // task by it. Otherwise the batch would seem to have no open task.
            AddActiveTask(entity, task);
            LogManager.Log($"Spawned Intro Task: {task.TaskNo} (Batch Level {batch.Level})");
            EventBusRaiser.SaveBoard();
        }
    }

    /// <summary>
    /// The completed task must already be gone from ActiveTasks. While it is still there, its batch
    /// counts as having an open task and does not end.
    /// </summary>
    private void EndIntroBatchOfTask(BoardTaskEntity entity, BoardTaskItem completedTask)
    {
        if (
            entity.PendingIntroBatches.Find(batch => batch.Level == completedTask.IntroBatchLevel) is { } batch
            && TryEndIntroBatch(entity, batch)
        )
            LogManager.Log($"Spawner Unlocked! Items added to pool. (Batch Level {batch.Level})");
    }

    /// <summary>Ends a batch that has no task left, waiting or open.</summary>
    private bool TryEndIntroBatch(BoardTaskEntity entity, IntroTaskBatch batch)
    {
        if (batch.Tasks is { Count: > 0 } || HasActiveIntroTaskForBatch(entity, batch.Level))
            return false;
        // The sets are unlocked before the batch disappears and the available sets are rebuilt, so
        // the rebuild sees the final state. Callers must not be enumerating PendingIntroBatches.
        entity.UnlockedItemSetIds.AddRange(batch.UnlockedItemSets ?? []);
        entity.PendingIntroBatches.Remove(batch);
        UpdateAvailableItemSets();
        return true;
    }

    private void RemoveArchivedIntroTasks(BoardTaskEntity entity)
    {
        bool changed = false;
        // FindAll returns a new list, which allows removal from ActiveTasks in the loop. This
        // comes before the batches are checked, since an open archived task would keep its batch
        // from ending.
        foreach (
            var task in entity.ActiveTasks.FindAll(task =>
                task is { IsStaticTask: true, IntroBatchLevel: > 0 } && RequiresArchivedItems(task)
            )
        )
        {
            LogManager.Log($"[IntroTask Cleanup] Removing stuck active intro task {task.TaskNo} (batch level {task.IntroBatchLevel})");
            changed |= entity.ActiveTasks.Remove(task);
        }
        // Works on a copy because TryEndIntroBatch removes from the original list. Batches that
        // were already empty are ended here too.
        foreach (var batch in Enumerable.Reverse(entity.PendingIntroBatches).ToList())
        {
            if (batch.Tasks?.RemoveAll(RequiresArchivedItems) > 0)
            {
                LogManager.Log($"[IntroTask Cleanup] Removed archived pending task from batch level {batch.Level}");
                changed = true;
            }
            if (TryEndIntroBatch(entity, batch))
            {
                LogManager.Log(
                    $"[IntroTask Cleanup] Batch level {batch.Level} empty — unlocked: " + string.Join(",", batch.UnlockedItemSets ?? [])
                );
                changed = true;
            }
        }
        if (changed)
            EventBusRaiser.SaveBoard();
    }
}
