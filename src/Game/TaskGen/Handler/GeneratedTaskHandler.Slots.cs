/*
 * Fills free task slots with generated tasks and starts a cooldown where no task can be had.
 * FillSlots first settles whether the new tasks are already paid for, then walks the tier's
 * difficulties and lets AddTaskOrStartCooldown add a task or rest the slot. The state lives in the
 * saved entity: active tasks, slot cooldowns, the backup count and the position in each custom gem
 * list. The task generator must exist before a slot is filled, so Initialize creates it before it
 * looks at the level.
 */
namespace RibbonRoom;

// A slot contains a task, has a cooldown, or is free. The code that frees a slot calls FillSlots with a reason, which decides whether the
// new task uses a backup.
public partial class GeneratedTaskHandler
{
    /// <summary>
    /// Of these reasons, CountdownCompleteReason and ResetReason make the new tasks free of
    /// backups. RetryReason comes from UpdateTick when a slot is free although no cooldown has just
    /// ended, so that fill draws on the backups.
    /// </summary>
    private const string TaskCompleteReason = "task_complete";
    private const string CountdownCompleteReason = "countdown_complete";
    private const string ResetReason = "reset_existing_tasks";
    private const string LevelUpReason = "level_up_reassign";
    private const string RetryReason = "deferred_recovery";
    private const float DefaultRangeWideningShare = 0.1f;

    /// <summary>
    /// A missing tier, or a value of 0 or less, gives the default of 0.1.
    /// </summary>
    private float RangeWideningShare => _tierConfig?.TaskContentControlValue is > 0 and var value ? value : DefaultRangeWideningShare;

    private static void LogSlotChange(string message) => LogManager.Log("[FillSlots] " + message);

    /// <summary>
    /// Adds a task to each free slot. Each new task uses a backup, and a slot without a backup gets a cooldown. No backup is needed for the
    /// first tasks, after a cooldown, or after a reset.
    /// </summary>
    private void FillSlots(string reason, BoardTaskItem? completedTask = null)
    {
        if (_tierConfig?.TaskTypes is not { } models || TaskState is not { } entity)
        {
            LogManager.LogWarning("[FillSlots] _tierConfig or TaskTypes is null, cannot fill");
            return;
        }
        // This reads BackupsInitialized before the flag is set below, so the very first fill is
        // paid for whatever its reason.
        bool areBackupsPaid = !entity.BackupsInitialized || reason is CountdownCompleteReason or ResetReason;
        if (!areBackupsPaid && completedTask != null)
            areBackupsPaid = TrySpendBackupTask(entity, completedTask);
        if (!entity.BackupsInitialized)
        {
            entity.BackupTaskCount = MaxBackupTaskCount;
            entity.BackupsInitialized = true;
        }
        // There is always at least one task, even without a backup.
        bool hasTask = CountTasksInSlots(entity.ActiveTasks) > 0;
        // With no task open, a resting slot may be woken early. The first task added then costs no
        // backup, because hasTask is still false.
        if (!hasTask)
            EndOneCooldownIfNoSlotIsFree(entity, models);
        LogSlotChange(
            $"Trigger={reason}, Active={CountTasksInSlots(entity.ActiveTasks)}/{TotalSlotCount}, Resting={entity.SlotCooldowns.Count}, "
                + $"Backups={entity.BackupTaskCount}, IsPaid={areBackupsPaid}"
        );
        // The order of the models decides who gets scarce backups. With 1 backup, one open task
        // and a free slot in each of two difficulties, an unpaid fill gives the first a task and
        // the second a cooldown.
        foreach (var model in models)
        {
            // The loop relies on each pass taking a slot of this difficulty, either by a task or
            // by a cooldown.
            while (HasFreeSlots(entity) && HasFreeSlotOfDifficulty(entity, model))
            {
                bool costsBackupTask = hasTask && !areBackupsPaid;
                bool isTaskAdded = AddTaskOrStartCooldown(entity, model, reason, completedTask, costsBackupTask);
                if (isTaskAdded)
                    hasTask = true;
            }
        }
        EventBusRaiser.SaveBoard();
    }

    private bool AddTaskOrStartCooldown(
        BoardTaskEntity entity,
        TaskSlotModel model,
        string reason,
        BoardTaskItem? completedTask,
        bool costsBackupTask
    )
    {
        // Without a backup the generator is not asked at all, so the position in the custom gem
        // list stays where it is.
        bool canAddTask = !costsBackupTask || entity.BackupTaskCount > 0;
        var task = canAddTask ? GenerateTaskForSlot(entity, model, reason, completedTask) : null;
        if (task == null)
        {
            StartSlotCooldown(entity, model, hasBackup: canAddTask, completedTask);
            return false;
        }

        // The backup is taken only once a task exists, so a failed generation does not lower the
        // count here.
        if (costsBackupTask)
            entity.BackupTaskCount--;
        AddActiveTask(entity, task);
        return true;
    }

    private void StartSlotCooldown(BoardTaskEntity entity, TaskSlotModel model, bool hasBackup, BoardTaskItem? completedTask)
    {
        var cooldown = AddSlotCooldown(entity, model, CurrentTimeMs);
        // PauseBackupTaskRefillUntilNextCooldown clears this flag when a task is completed, and
        // the next cooldown sets it again.
        entity.HasHadCooldownSinceLastReset = true;
        // Only a lack of backups is reported. If the generator returned no task, the slot rests in
        // the same way but without a report.
        if (!hasBackup)
            ReportSlotCooldownStart(cooldown, completedTask != null ? "task_claim" : "level_up_no_backup");
        LogSlotChange($"{(hasBackup ? "No task" : "No backup")} for {model.DifficultyType}, which rests for {model.CooldownSecond}s");
    }

    // Uses a backup for the completed task. Returns false if there is none. Introduction tasks also use one, although they had no slot.
    // Other tasks without a slot use none, and neither does a task whose slot no longer exists.
    private static bool TrySpendBackupTask(BoardTaskEntity entity, BoardTaskItem completedTask)
    {
        // The result covers the whole fill: true means that no slot filled by this call costs a
        // further backup.
        if (completedTask.BoardTaskType != BoardTaskType.GemIndex || completedTask.IsOrphanTask)
            return true;
        if (entity.BackupTaskCount < 1)
            return false;
        entity.BackupTaskCount--;
        return true;
    }

    /// <summary>
    /// This limits all difficulties together, while HasFreeSlotOfDifficulty limits a single one.
    /// FillSlots needs both to hold.
    /// </summary>
    private bool HasFreeSlots(BoardTaskEntity entity) =>
        CountTasksInSlots(entity.ActiveTasks) + entity.SlotCooldowns.Count < TotalSlotCount;

    /// <summary>
    /// Tasks and cooldowns share the SlotCount of their difficulty: with 3 slots, 2 tasks and 1
    /// cooldown leave none free.
    /// </summary>
    private static bool HasFreeSlotOfDifficulty(BoardTaskEntity entity, TaskSlotModel model) =>
        entity.ActiveTasks.Count(task => task.UsesTaskSlot && task.Difficulty == model.DifficultyType)
            + CountSlotCooldowns(entity, model.DifficultyType)
        < model.SlotCount;

    private static void EndOneCooldownIfNoSlotIsFree(BoardTaskEntity entity, List<TaskSlotModel> models)
    {
        bool hasFreeSlot = models.Exists(model => HasFreeSlotOfDifficulty(entity, model));
        // MinBy gives null for an empty list, so without a running cooldown nothing is ended.
        var firstToEnd = entity.SlotCooldowns.MinBy(cooldown => cooldown.EndTime);
        if (hasFreeSlot || firstToEnd == null)
            return;
        entity.SlotCooldowns.Remove(firstToEnd);
        LogSlotChange($"Nobody is there and all slots rest: {firstToEnd.Difficulty} wakes {firstToEnd.EndTime - CurrentTimeMs}ms early");
    }

    private BoardTaskItem? GenerateTaskForSlot(BoardTaskEntity entity, TaskSlotModel model, string reason, BoardTaskItem? completedTask)
    {
        const string Source = "gemindex";
        // This moves the custom gem list on even if no task comes of it, so the next attempt aims
        // at the next target.
        var (minGems, maxGems, customGemTarget) = PickNextGemRange(entity, model);
        var task = _taskContentGenerator!.GenerateTask(
            minGems,
            maxGems,
            entity.ActiveTasks,
            GetItemSetIdsBeingIntroduced(entity),
            Source,
            reason,
            RangeWideningShare,
            completedTask
        );
        if (task == null)
            return null;
        task.TaskSource = Source;
        task.TaskTrigger = reason;
        task.Difficulty = model.DifficultyType;
        task.GeneratedConfigKey = ConfigKey;
        if (customGemTarget != null)
            TaskDebugDataCollector.RecordCustomGemTarget(task.TaskNo, customGemTarget.Value);
        // Asks UpdateTick to calculate the season points again once a season is active.
        if (!IsSeasonActive)
            _isSeasonPointUpdatePending = true;
        return task;
    }

    private (float Min, float Max, int? Target) PickNextGemRange(BoardTaskEntity entity, TaskSlotModel model)
    {
        if (model.CustomGemTargets is not { } targets)
            return (model.GemMin, model.GemMax, null);
        int position = entity.CustomGemListIndices.GetValueOrDefault(model.DifficultyType);
        entity.CustomGemListIndices[model.DifficultyType] = position + 1;
        // With 3 targets, the positions 0, 1, 2 and 3 pick the entries 0, 1, 2 and 0. The saved
        // position itself keeps growing.
        int target = targets[position % targets.Count];
        // A target of 50 with a tolerance of 0.2 gives the range 40 to 60. A tolerance above 1
        // would make the minimum negative, so it stops at 0.
        float min = Math.Max(0, (1 - model.CustomGemTolerance) * target),
            max = (1 + model.CustomGemTolerance) * target;
        LogManager.Log(
            $"[BoardTaskHandler] CustomGemList: target={target}, "
                + $"range=[{min:F1}-{max:F1}] (tolerance={model.CustomGemTolerance}), "
                + $"tcv={RangeWideningShare:F2}"
        );
        return (min, max, target);
    }
}
