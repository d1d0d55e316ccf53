/*
 * Keeps the slots for generated tasks occupied, each with a task or a cooldown. FillTaskSlots goes
 * through the slot configs of the selected tier and calls AddTaskOrStartCooldown for each free
 * slot, which either adds a task from GenerateTaskForSlot or lets the slot rest. Tasks, cooldowns
 * and the number of backup tasks are kept in SavedTasksEntity, so they are shared with the code
 * that selects configs and ends cooldowns. A tier config must have been selected before, or
 * nothing is filled.
 */
namespace RibbonRoom;

// A slot contains a task, has a cooldown, or is free. Code that frees a slot calls FillTaskSlots with a reason. The reason determines
// whether the new task uses up a backup task.
public partial class GeneratedTaskHandler
{
    /// <summary>
    /// These texts are more than log output: FillTaskSlots compares them to decide about backup
    /// tasks, and each generated task keeps its reason in TaskTrigger.
    /// </summary>
    private const string ReasonToFillTaskSlotsAfterCompletion = "task_complete";
    private const string ReasonToFillTaskSlotsAfterCooldown = "countdown_complete";
    private const string ReasonToFillTaskSlotsAfterReset = "reset_existing_tasks";
    private const string ReasonToFillTaskSlotsAfterLevelUp = "level_up_reassign";
    private const string ReasonToFillTaskSlotsAfterFailure = "deferred_recovery";
    private const float DefaultPriceRangeWideningPerStep = 0.1f;

    /// <summary>
    /// Uses the tier's value only if it is above zero. A missing, zero or negative value gives 0.1.
    /// </summary>
    private float PriceRangeWideningPerStep =>
        _taskConfigOfSkillRatingTier?.TaskContentControlValue is > 0 and var value ? value : DefaultPriceRangeWideningPerStep;

    /// <summary>
    /// Generates the next tasks after a task was completed. The completed task is already removed from the save, but its items are still on
    /// the board.
    /// </summary>
    public void OnTaskCompleted(CustomerTask task)
    {
        if (SavedTasks is not { DynamicTaskEnabled: true } entity)
            return;
        LogManager.Log(
            $"[OnTaskClaimed] Task {task.TaskNo} ({task.Difficulty}, {task.TaskTypeNameForAnalytics}). Active={entity.ActiveTasks.Count}, "
                + $"Cooldowns={entity.SlotCooldowns.Count}, Backups={entity.BackupTaskCount}"
        );
        TaskGenerationRecorder.RemoveRecordOfTask(task.TaskNo);
        // Static and sweeper tasks are left out, so they do not affect the player's rating
        // statistics.
        if (!task.IsStaticTask && !task.IsSweeperTask)
            _skillRatingHandler?.AddCompletedTaskToStatistics(task.GemValue);

        // Must run before the slots are filled. StartSlotCooldown may set
        // HasHadCooldownSinceLastReset during the filling, and clearing the flag afterwards would
        // lose that.
        StopBackupTaskRefill(entity);
        // Does not fill the slots after a level-up, because the tasks for the new level are generated later.
        if (!entity.PendingLevelUpTaskGeneration)
            FillTaskSlots(ReasonToFillTaskSlotsAfterCompletion, task);
        if (task.IsStaticTask)
            EndIntroTaskBatchIfCompletedTaskWasLast(entity, task);
        EventRaiser.RequestPlayerDataSave();
    }

    /// <summary>
    /// Cancels the refill countdown and returns to the first duration, but leaves the number of
    /// backup tasks as it is.
    /// </summary>
    private static void StopBackupTaskRefill(SavedTasksEntity entity)
    {
        entity.BackupRefillDurationIndex = 0;
        entity.BackupRefillEndTime = 0;
        entity.HasHadCooldownSinceLastReset = false;
    }

    private static void LogTaskSlotChange(string message) => LogManager.Log("[FillSlots] " + message);

    /// <summary>
    /// Fills each free slot with a new task, which uses up one backup task. If no backup task is left, the slot gets a cooldown instead.
    /// The first tasks, and tasks after a cooldown or a reset, use up no backup task.
    /// </summary>
    private void FillTaskSlots(string reason, CustomerTask? completedTask = null)
    {
        if (_taskConfigOfSkillRatingTier?.TaskTypes is not { } slotConfigs || SavedTasks is not { } entity)
        {
            LogManager.LogWarning("[FillSlots] _tierConfig or TaskTypes is null, cannot fill");
            return;
        }
        // Must be evaluated before AddFirstBackupTasks sets BackupsInitialized. Otherwise the very
        // first tasks would already use up backup tasks.
        bool needsBackupTasks =
            entity.BackupsInitialized && reason is not (ReasonToFillTaskSlotsAfterCooldown or ReasonToFillTaskSlotsAfterReset);
        // The backup task for a completed task is paid here once, and the whole call then counts
        // as paid. With 2 backup tasks, completing a generated task leaves 1 and the loop below
        // takes no more. With 0, the call stays unpaid and the freed slot gets a cooldown, unless
        // no other task is active.
        if (needsBackupTasks && completedTask != null && TryUseUpBackupTask(entity, completedTask))
            needsBackupTasks = false;
        AddFirstBackupTasks(entity);
        // With no active task and all slots resting, the loop below would find nothing to fill and
        // the player would have no task.
        if (CountTasksUsingSlots(entity.ActiveTasks) == 0)
            EndFirstCooldownIfNoSlotIsFree(entity, slotConfigs);
        LogTaskSlotChange(
            $"Trigger={reason}, Active={CountTasksUsingSlots(entity.ActiveTasks)}/{TotalTaskSlotCount}, Resting={entity.SlotCooldowns.Count}, "
                + $"Backups={entity.BackupTaskCount}, IsPaid={!needsBackupTasks}"
        );
        foreach (var slotConfig in slotConfigs)
        {
            // Each pass adds a task or a cooldown, and both count as occupying a slot, which is
            // what ends the loop. A generated task must therefore count as UsesGeneratedTaskSlot
            // and carry the difficulty of its slot config.
            while (HasFreeTaskSlots(entity) && HasFreeTaskSlotOfDifficulty(entity, slotConfig))
            {
                // The player must always have at least one task, even if no backup task is left.
                bool isOnlyTask = CountTasksUsingSlots(entity.ActiveTasks) == 0;
                // The exemption is checked anew on each pass. With three free slots, no active
                // task and no backup task, the first slot gets a free task, and the other two get
                // cooldowns once that task is active.
                AddTaskOrStartCooldown(entity, slotConfig, reason, completedTask, usesUpBackupTask: needsBackupTasks && !isOnlyTask);
            }
        }
        EventRaiser.RequestPlayerDataSave();
    }

    /// <summary>
    /// Grants the full number once. The saved flag prevents another grant at the next start.
    /// </summary>
    private void AddFirstBackupTasks(SavedTasksEntity entity)
    {
        if (entity.BackupsInitialized)
            return;
        entity.BackupTaskCount = MaxBackupTaskCount;
        entity.BackupsInitialized = true;
    }

    private void AddTaskOrStartCooldown(
        SavedTasksEntity entity,
        TaskSlotConfig slotConfig,
        string reason,
        CustomerTask? completedTask,
        bool usesUpBackupTask
    )
    {
        bool isBackupMissing = usesUpBackupTask && entity.BackupTaskCount < 1;
        // A null task has two causes, no backup task or a generator that found nothing suitable.
        // The slot rests in both cases, so that it is not tried again at once.
        var task = isBackupMissing ? null : GenerateTaskForSlot(entity, slotConfig, reason, completedTask);
        if (task == null)
        {
            StartSlotCooldown(entity, slotConfig, isBackupMissing, completedTask);
            return;
        }

        // Deducted only after a task was generated, so a failed attempt costs nothing.
        if (usesUpBackupTask)
            entity.BackupTaskCount--;
        AddActiveTask(entity, task);
    }

    private void StartSlotCooldown(
        SavedTasksEntity entity,
        TaskSlotConfig slotConfig,
        bool isBackupTaskMissing,
        CustomerTask? completedTask
    )
    {
        var cooldown = AddSlotCooldown(entity, slotConfig, CurrentUnixMs);
        entity.HasHadCooldownSinceLastReset = true;
        // Only a missing backup task is reported. A cooldown caused by a failed generation appears
        // just in the log.
        if (isBackupTaskMissing)
            ReportSlotCooldownStart(cooldown, completedTask != null ? "task_claim" : "level_up_no_backup");
        LogTaskSlotChange(
            $"{(isBackupTaskMissing ? "No backup" : "No task")} for {slotConfig.DifficultyType}, which rests for {slotConfig.CooldownSecond}s"
        );
    }

    // Uses up one backup task to replace a completed generated task. Returns false if none is left. For other tasks, and for tasks whose
    // slot no longer exists, returns true without using up a backup task.
    private static bool TryUseUpBackupTask(SavedTasksEntity entity, CustomerTask completedTask)
    {
        // Returning true here makes FillTaskSlots treat the whole call as paid, so the slots that
        // are free at that moment are filled without using backup tasks.
        if (completedTask.BoardTaskType != BoardTaskType.GemIndex || completedTask.IsOrphanTask)
            return true;
        if (entity.BackupTaskCount < 1)
            return false;
        entity.BackupTaskCount--;
        return true;
    }

    /// <summary>
    /// Cooldowns take up slots just like tasks. With 5 slots, 3 tasks and 1 cooldown, one slot is
    /// free.
    /// </summary>
    private bool HasFreeTaskSlots(SavedTasksEntity entity) =>
        CountTasksUsingSlots(entity.ActiveTasks) + entity.SlotCooldowns.Count < TotalTaskSlotCount;

    /// <summary>
    /// Counts by the difficulty stored in the task. A task whose difficulty the current tier lacks
    /// blocks no slot here, but it still counts towards the total in HasFreeTaskSlots.
    /// </summary>
    private static bool HasFreeTaskSlotOfDifficulty(SavedTasksEntity entity, TaskSlotConfig slotConfig) =>
        entity.ActiveTasks.Count(task => task.UsesGeneratedTaskSlot && task.Difficulty == slotConfig.DifficultyType)
            + CountSlotCooldowns(entity, slotConfig.DifficultyType)
        < slotConfig.SlotCount;

    /// <summary>
    /// Frees the slot that would have been ready first, so the player's wait is cut by the smallest
    /// possible amount. Does nothing if a slot is already free or no cooldown exists.
    /// </summary>
    private static void EndFirstCooldownIfNoSlotIsFree(SavedTasksEntity entity, List<TaskSlotConfig> slotConfigs)
    {
        bool hasFreeSlot = slotConfigs.Exists(slotConfig => HasFreeTaskSlotOfDifficulty(entity, slotConfig));
        var firstToEnd = entity.SlotCooldowns.MinBy(cooldown => cooldown.EndTime);
        if (hasFreeSlot || firstToEnd == null)
            return;
        entity.SlotCooldowns.Remove(firstToEnd);
        LogTaskSlotChange(
            $"Nobody is there and all slots rest: {firstToEnd.Difficulty} wakes {firstToEnd.EndTime - CurrentUnixMs}ms early"
        );
    }

    private CustomerTask? GenerateTaskForSlot(
        SavedTasksEntity entity,
        TaskSlotConfig slotConfig,
        string reason,
        CustomerTask? completedTask
    )
    {
        const string Source = "gemindex";
        var (minGems, maxGems, customGemTarget) = PickNextGemPriceRange(entity, slotConfig);
        var task = _taskGenerator!.GenerateTask(
            minGems,
            maxGems,
            entity.ActiveTasks,
            GetItemSetIdsBeingIntroduced(entity),
            Source,
            reason,
            PriceRangeWideningPerStep,
            completedTask
        );
        // The caller starts a cooldown for null. If the slot uses custom prices, the position in
        // the price list has already advanced, so the next attempt tries the following price.
        if (task == null)
            return null;
        task.TaskSource = Source;
        task.TaskTrigger = reason;
        task.Difficulty = slotConfig.DifficultyType;
        task.GeneratedConfigKey = TaskConfigKey;
        if (customGemTarget != null)
            TaskGenerationRecorder.RecordConfiguredGemPriceOfTask(task.TaskNo, customGemTarget.Value);
        // Without a season, the task may need its season points later. The flag makes UpdateTasks
        // recalculate them as soon as a season is active.
        if (!IsSeasonActive)
            _isSeasonPointUpdatePending = true;
        return task;
    }

    /// <summary>
    /// Uses the fixed range of the slot config, or walks through its custom prices in turn, with
    /// one saved position per difficulty. With prices 50, 80 and 120, a tolerance of 0.2 and
    /// position 4, the index is 4 % 3 = 1, so the target is 80 and the range 64 to 96.
    /// </summary>
    private (float Min, float Max, int? Target) PickNextGemPriceRange(SavedTasksEntity entity, TaskSlotConfig slotConfig)
    {
        if (slotConfig.CustomGemPrices is not { } targets)
            return (slotConfig.GemMin, slotConfig.GemMax, null);
        int position = entity.CustomGemListIndices.GetValueOrDefault(slotConfig.DifficultyType);
        entity.CustomGemListIndices[slotConfig.DifficultyType] = position + 1;
        int target = targets[position % targets.Count];
        // A tolerance above 1 would make the lower bound negative, so it is limited to 0.
        float min = Math.Max(0, (1 - slotConfig.CustomGemTolerance) * target),
            max = (1 + slotConfig.CustomGemTolerance) * target;
        LogManager.Log(
            $"[BoardTaskHandler] CustomGemList: target={target}, "
                + $"range=[{min:F1}-{max:F1}] (tolerance={slotConfig.CustomGemTolerance}), "
                + $"tcv={PriceRangeWideningPerStep:F2}"
        );
        return (min, max, target);
    }

    /// <summary>
    /// Adds up the slots of all difficulties, so 2, 2 and 1 give 5. Without a tier config the total
    /// is 0, and HasFreeTaskSlots then reports no free slot.
    /// </summary>
    public int TotalTaskSlotCount
    {
        get
        {
            var slotConfigs = _taskConfigOfSkillRatingTier?.TaskTypes;
            if (slotConfigs == null)
                return 0;
            int total = 0;
            foreach (var slotConfig in slotConfigs)
                total += slotConfig.SlotCount;
            return total;
        }
    }

    /// <summary>
    /// Returns the first slot config with this difficulty, or null if the selected tier has none.
    /// </summary>
    public TaskSlotConfig? FindTaskSlotOfDifficulty(TaskDifficulty difficulty)
    {
        var slotConfigs = _taskConfigOfSkillRatingTier?.TaskTypes;
        if (slotConfigs == null)
            return null;
        foreach (var slotConfig in slotConfigs)
        {
            if (slotConfig.DifficultyType == difficulty)
                return slotConfig;
        }
        return null;
    }

    private static int CountTasksUsingSlots(List<CustomerTask> tasks)
    {
        int count = 0;
        foreach (var task in tasks)
            count += task.UsesGeneratedTaskSlot ? 1 : 0;
        return count;
    }

    private static int CountSlotCooldowns(SavedTasksEntity entity, TaskDifficulty difficulty) =>
        entity.SlotCooldowns.Count(cooldown => cooldown.Difficulty == difficulty);
}
