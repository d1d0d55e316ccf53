namespace RibbonRoom;

// A slot holds a customer, rests or is free. Whoever frees one fills the slots and says why: what it costs follows from that.
public partial class GeneratedTaskHandler
{
    private const string TaskCompleteReason = "task_complete";
    private const string CountdownCompleteReason = "countdown_complete";
    private const string ResetReason = "reset_existing_tasks";
    private const string LevelUpReason = "level_up_reassign";
    private const string RetryReason = "deferred_recovery";
    private const float DefaultRangeWideningShare = 0.1f;

    private float RangeWideningShare => _tierConfig?.TaskContentControlValue is > 0 and var value ? value : DefaultRangeWideningShare;

    private static void LogSlotChange(string message) => LogManager.Log("[FillSlots] " + message);

    /// <summary>
    /// Every free slot gets a task. That costs a backup, and without one the slot rests. The first tasks are free, and so are those of slots
    /// that have rested or were reset.
    /// </summary>
    private void FillSlots(string reason, BoardTaskItem? completedTask = null)
    {
        if (_tierConfig?.TaskTypes is not { } models || TaskState is not { } entity)
        {
            LogManager.LogWarning("[FillSlots] _tierConfig or TaskTypes is null, cannot fill");
            return;
        }
        bool isPaid =
            !entity.BackupsInitialized
            || reason is CountdownCompleteReason or ResetReason
            || (completedTask != null && TrySpendBackupTask(entity, completedTask));
        if (!entity.BackupsInitialized)
            (entity.BackupTaskCount, entity.BackupsInitialized) = (MaxBackupTaskCount, true);
        // The strip never stays without a customer, whatever the backups say.
        bool isEmpty = CountTasksInSlots(entity.ActiveTasks) == 0;
        if (isEmpty)
            EndOneCooldownIfNoSlotIsFree(entity, models);
        LogSlotChange(
            $"Trigger={reason}, Active={CountTasksInSlots(entity.ActiveTasks)}/{TotalSlotCount}, Resting={entity.SlotCooldowns.Count}, "
                + $"Backups={entity.BackupTaskCount}, IsPaid={isPaid}"
        );
        foreach (var model in models)
        {
            while (HasFreeSlots(entity) && HasFreeSlotOfDifficulty(entity, model))
            {
                bool mayCome = isPaid || isEmpty || entity.BackupTaskCount > 0;
                if (mayCome && GenerateTaskForSlot(entity, model, reason, completedTask) is { } task)
                {
                    if (!isPaid && !isEmpty)
                        entity.BackupTaskCount--;
                    isEmpty = false;
                    AddActiveTask(entity, task);
                    continue;
                }
                var cooldown = AddCooldown(entity, model, CurrentTimeMs);
                entity.HasHadCooldownSinceLastReset = true;
                if (!mayCome)
                    ReportCooldown(cooldown, completedTask != null ? "task_claim" : "level_up_no_backup");
                LogSlotChange($"{(mayCome ? "No task" : "No backup")} for {model.DifficultyType}, which rests for {model.CooldownSecond}s");
            }
        }
        EventBusRaiser.SaveBoard();
    }

    // An introduction costs a backup though it held no slot. Whoever else came in passing costs nothing, nor does one whose slot is gone.
    private static bool TrySpendBackupTask(BoardTaskEntity entity, BoardTaskItem completedTask)
    {
        if (completedTask.BoardTaskType != BoardTaskType.GemIndex || completedTask.IsOrphanTask)
            return true;
        if (entity.BackupTaskCount < 1)
            return false;
        entity.BackupTaskCount--;
        return true;
    }

    private bool HasFreeSlots(BoardTaskEntity entity) =>
        CountTasksInSlots(entity.ActiveTasks) + entity.SlotCooldowns.Count < TotalSlotCount;

    private static bool HasFreeSlotOfDifficulty(BoardTaskEntity entity, TaskSlotModel model) =>
        entity.ActiveTasks.Count(task => task.UsesTaskSlot && task.Difficulty == model.DifficultyType)
            + CountCooldowns(entity, model.DifficultyType)
        < model.SlotCount;

    private static void EndOneCooldownIfNoSlotIsFree(BoardTaskEntity entity, List<TaskSlotModel> models)
    {
        if (
            models.Exists(model => HasFreeSlotOfDifficulty(entity, model))
            || entity.SlotCooldowns.MinBy(cooldown => cooldown.EndTime) is not { } shortest
        )
            return;
        entity.SlotCooldowns.Remove(shortest);
        LogSlotChange($"Nobody is there and all slots rest: {shortest.Difficulty} wakes {shortest.EndTime - CurrentTimeMs}ms early");
    }

    private BoardTaskItem? GenerateTaskForSlot(BoardTaskEntity entity, TaskSlotModel model, string reason, BoardTaskItem? completedTask)
    {
        const string Source = "gemindex";
        var (min, max, target) = PickNextGemRange(entity, model);
        var introSets = GetItemSetIdsBeingIntroduced(entity);
        var task = _taskContentGenerator!.GenerateTask(
            min,
            max,
            entity.ActiveTasks,
            introSets,
            Source,
            reason,
            RangeWideningShare,
            completedTask
        );
        if (task == null)
            return null;
        (task.TaskSource, task.TaskTrigger, task.Difficulty, task.GeneratedConfigKey) = (Source, reason, model.DifficultyType, ConfigKey);
        if (target != null)
            TaskDebugDataCollector.RecordCustomGemTarget(task.TaskNo, target.Value);
        _isSeasonPointUpdatePending |= !IsSeasonActive;
        return task;
    }

    private (float Min, float Max, int? Target) PickNextGemRange(BoardTaskEntity entity, TaskSlotModel model)
    {
        if (model.CustomGemTargets is not { } targets)
            return (model.GemMin, model.GemMax, null);
        int position = entity.CustomGemListIndices.GetValueOrDefault(model.DifficultyType);
        entity.CustomGemListIndices[model.DifficultyType] = position + 1;
        int target = targets[position % targets.Count];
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
