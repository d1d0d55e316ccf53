namespace RibbonRoom;

/// <summary>
/// Fills the slots for generated tasks. A slot contains a task, has a cooldown, or is free. The reason for filling it determines whether
/// the new task uses up a backup task.
/// </summary>
internal sealed class TaskSlots(
    SavedTasksEntity savedTasks,
    TaskTier tier,
    TaskGenerator generator,
    TaskSlotCooldowns cooldowns,
    BackupTasks backupTasks,
    OpenTaskList openTasks
)
{
    /// <summary>The reasons for filling slots. They are saved in the new tasks.</summary>
    public const string AfterCompletion = "task_complete",
        AfterCooldown = "countdown_complete",
        AfterReset = "reset_existing_tasks",
        AfterLevelUp = "level_up_reassign",
        AfterFailure = "deferred_recovery";

    private const float DefaultPriceRangeWideningPerStep = 0.1f;

    private float PriceRangeWideningPerStep =>
        tier.Config.TaskContentControlValue is > 0 and var value ? value : DefaultPriceRangeWideningPerStep;

    /// <summary>Ends cooldowns, adds backup tasks, and fills the slots that are free.</summary>
    public void Update(bool wasPlayerAway)
    {
        long? lastCooldownEndMs = cooldowns.EndExpiredAndGetLatestEndMs(wasPlayerAway);
        backupTasks.Update(lastCooldownEndMs);
        if (!HasFreeSlots())
            return;
        bool mayHaveEndedCooldowns = lastCooldownEndMs != null || wasPlayerAway;
        if (mayHaveEndedCooldowns)
            FillFreeSlots(AfterCooldown);
        else if (!savedTasks.PendingLevelUpTaskGeneration)
            FillFreeSlots(AfterFailure);
    }

    public void ReplaceCompletedTask(CustomerTask task)
    {
        backupTasks.StopRefill();
        // Does not fill the slots after a level-up, because the tasks for the new level are generated later.
        if (!savedTasks.PendingLevelUpTaskGeneration)
            FillFreeSlots(AfterCompletion, task);
    }

    /// <summary>
    /// Fills each free slot with a new task, which uses up one backup task. If no backup task is left, the slot gets a cooldown instead.
    /// The first tasks, and tasks after a cooldown or a reset, use up no backup task.
    /// </summary>
    public void FillFreeSlots(string reason, CustomerTask? completedTask = null)
    {
        var slotConfigs = tier.Config.TaskTypes ?? [];
        bool needsBackupTasks = savedTasks.BackupsInitialized && reason is not (AfterCooldown or AfterReset);
        if (needsBackupTasks && completedTask != null && backupTasks.TryReplaceCompletedTask(completedTask))
            needsBackupTasks = false;
        backupTasks.AddFirstTasks();
        if (CountTasksUsingSlots() == 0)
            EndFirstCooldownIfNoSlotIsFree(slotConfigs);
        LogChange(
            $"Trigger={reason}, Active={CountTasksUsingSlots()}/{tier.Config.TotalSlotCount}, Resting={savedTasks.SlotCooldowns.Count}, "
                + $"Backups={savedTasks.BackupTaskCount}, IsPaid={!needsBackupTasks}"
        );
        foreach (var slotConfig in slotConfigs)
        {
            while (HasFreeSlots() && HasFreeSlotOfDifficulty(slotConfig))
            {
                // The player must always have at least one task, even if no backup task is left.
                bool isOnlyTask = CountTasksUsingSlots() == 0;
                AddTaskOrStartCooldown(slotConfig, reason, completedTask, usesUpBackupTask: needsBackupTasks && !isOnlyTask);
            }
        }
        EventRaiser.RequestPlayerDataSave();
    }

    private bool HasFreeSlots() => CountTasksUsingSlots() + savedTasks.SlotCooldowns.Count < tier.Config.TotalSlotCount;

    private static void LogChange(string message) => LogManager.Log("[FillSlots] " + message);

    private void AddTaskOrStartCooldown(TaskSlotConfig slotConfig, string reason, CustomerTask? completedTask, bool usesUpBackupTask)
    {
        bool isBackupMissing = usesUpBackupTask && savedTasks.BackupTaskCount < 1;
        var task = isBackupMissing ? null : GenerateTask(slotConfig, reason, completedTask);
        if (task == null)
        {
            string reasonWithoutBackup = completedTask != null ? "task_claim" : "level_up_no_backup";
            cooldowns.Start(slotConfig, reportedReason: isBackupMissing ? reasonWithoutBackup : null);
            LogChange(
                $"{(isBackupMissing ? "No backup" : "No task")} for {slotConfig.DifficultyType}, which rests for {slotConfig.CooldownSecond}s"
            );
            return;
        }

        if (usesUpBackupTask)
            savedTasks.BackupTaskCount--;
        openTasks.Add(task);
    }

    private bool HasFreeSlotOfDifficulty(TaskSlotConfig slotConfig) =>
        savedTasks.ActiveTasks.Count(task => task.UsesGeneratedTaskSlot && task.Difficulty == slotConfig.DifficultyType)
            + TaskSlotCooldowns.Count(savedTasks, slotConfig.DifficultyType)
        < slotConfig.SlotCount;

    private void EndFirstCooldownIfNoSlotIsFree(List<TaskSlotConfig> slotConfigs)
    {
        bool hasFreeSlot = slotConfigs.Exists(HasFreeSlotOfDifficulty);
        var firstToEnd = savedTasks.SlotCooldowns.MinBy(cooldown => cooldown.EndTime);
        if (hasFreeSlot || firstToEnd == null)
            return;
        savedTasks.SlotCooldowns.Remove(firstToEnd);
        long msEarly = firstToEnd.EndTime - DateUtils.GetCurrentUnixMilliseconds();
        LogChange($"Nobody is there and all slots rest: {firstToEnd.Difficulty} wakes {msEarly}ms early");
    }

    private CustomerTask? GenerateTask(TaskSlotConfig slotConfig, string reason, CustomerTask? completedTask)
    {
        var (minGems, maxGems, customGemTarget) = PickNextGemPriceRange(slotConfig);
        var task = generator.GenerateTask(
            new(minGems, maxGems, PriceRangeWideningPerStep, reason, savedTasks.ActiveTasks, completedTask)
            {
                ItemSetIdsBeingIntroduced = savedTasks.GetItemSetIdsBeingIntroduced(),
            }
        );
        if (task == null)
            return null;
        task.Difficulty = slotConfig.DifficultyType;
        task.GeneratedConfigKey = tier.Key;
        if (customGemTarget != null)
            TaskDebugRecorder.RecordConfiguredGemPriceOfTask(task.TaskNo, customGemTarget.Value);
        return task;
    }

    private (float Min, float Max, int? Target) PickNextGemPriceRange(TaskSlotConfig slotConfig)
    {
        if (slotConfig.CustomGemPrices is not { } targets)
            return (slotConfig.GemMin, slotConfig.GemMax, null);
        int position = savedTasks.CustomGemListIndices.GetValueOrDefault(slotConfig.DifficultyType);
        savedTasks.CustomGemListIndices[slotConfig.DifficultyType] = position + 1;
        int target = targets[position % targets.Count];
        float min = Math.Max(0, (1 - slotConfig.CustomGemTolerance) * target),
            max = (1 + slotConfig.CustomGemTolerance) * target;
        LogManager.Log(
            $"[BoardTaskHandler] CustomGemList: target={target}, "
                + $"range=[{min:F1}-{max:F1}] (tolerance={slotConfig.CustomGemTolerance}), "
                + $"tcv={PriceRangeWideningPerStep:F2}"
        );
        return (min, max, target);
    }

    private int CountTasksUsingSlots()
    {
        int count = 0;
        foreach (var task in savedTasks.ActiveTasks)
            count += task.UsesGeneratedTaskSlot ? 1 : 0;
        return count;
    }
}
