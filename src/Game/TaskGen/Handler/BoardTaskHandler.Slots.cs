/*
 * Fills free slots synchronously and settles what each new task costs. FillSlots decides once
 * whether the round is already paid for, then goes through the tier's difficulties; each free slot
 * gets a task from FindTask or a cooldown from AddCooldown. HasFreeSlots guards the overall limit
 * and HasFreeSlot the one per difficulty. The backup count, the cooldowns and the active tasks all
 * live on the entity, which is saved once at the end.
 */
namespace RibbonRoom;

// A slot holds a customer, rests or is free. Whoever frees one fills the slots and says why: what it costs follows from that.
public partial class BoardTaskHandler
{
    /// <summary>
    /// Triggers are stamped on the tasks and also steer the price: of these, FillSlots treats only
    /// CountdownComplete and ResetExistingTasks as free.
    /// </summary>
    private const string TaskComplete = "task_complete";
    private const string CountdownComplete = "countdown_complete";
    private const string ResetExistingTasks = "reset_existing_tasks";
    private const string LevelUpReassign = "level_up_reassign";
    private const string DeferredRecovery = "deferred_recovery";
    private const float DefaultControlValue = 0.1f;

    private float ControlValue => _tierConfig?.TaskContentControlValue is > 0 and var value ? value : DefaultControlValue;

    private static void LogSlots(string message) => LogManager.Log("[FillSlots] " + message);

    /// <summary>
    /// Every free slot gets a task. That costs a backup, and without one the slot rests. The first tasks are free, and so are those of slots
    /// that have rested or were reset.
    /// </summary>
    private void FillSlots(string trigger, BoardTaskItem? served = null)
    {
        if (_tierConfig?.TaskTypes is not { } models || Entity is not { } entity)
        {
            LogManager.LogWarning("[FillSlots] _tierConfig or TaskTypes is null, cannot fill");
            return;
        }
        // IsSuccessorPaid stands last because it may spend a backup; a round that is free anyway
        // never reaches it. The whole test must come before BackupsInitialized is set below, or
        // the first tasks would cost backups.
        bool isPaid =
            !entity.BackupsInitialized
            || trigger is CountdownComplete or ResetExistingTasks
            || (served != null && IsSuccessorPaid(entity, served));
        if (!entity.BackupsInitialized)
            (entity.BackupTaskCount, entity.BackupsInitialized) = (BackupMaximum, true);
        // The strip never stays without a customer, whatever the backups say.
        bool isEmpty = CountSlotHolders(entity.ActiveTasks) == 0;
        // The loop below only looks at free slots, so a resting one has to be woken first or an
        // empty strip would stay empty.
        if (isEmpty)
            WakeOneSlotIfAllRest(entity, models);
        LogSlots(
            $"Trigger={trigger}, Active={CountSlotHolders(entity.ActiveTasks)}/{TotalSlots}, Resting={entity.SlotCooldowns.Count}, "
                + $"Backups={entity.BackupTaskCount}, IsPaid={isPaid}"
        );
        foreach (var model in models)
        {
            // Each pass must use up a slot, or the loop would not end: a cooldown does so through
            // AddCooldown, and Open has to leave the task among the active slot holders.
            while (HasFreeSlots(entity) && HasFreeSlot(entity, model))
            {
                // With no backups, an empty strip and 3 free slots in an unpaid round, the first
                // task found is free, isEmpty turns false and the other two slots rest.
                bool mayCome = isPaid || isEmpty || entity.BackupTaskCount > 0;
                if (mayCome && FindTask(entity, model, trigger, served) is { } task)
                {
                    // Reached only when a backup was what allowed the task, so the count is at
                    // least 1 here and can't go negative.
                    if (!isPaid && !isEmpty)
                        entity.BackupTaskCount--;
                    isEmpty = false;
                    Open(entity, task);
                    continue;
                }
                var cooldown = AddCooldown(entity, model, Now);
                entity.HasHadCooldownSinceLastReset = true;
                // Only a missing backup is reported as an event; a slot that rests because no task
                // was found is just logged.
                if (!mayCome)
                    ReportCooldown(cooldown, served != null ? "task_claim" : "level_up_no_backup");
                LogSlots($"{(mayCome ? "No task" : "No backup")} for {model.DifficultyType}, which rests for {model.CooldownSecond}s");
            }
        }
        EventBusRaiser.SaveBoard();
    }

    // An introduction costs a backup though it held no slot. Whoever else came in passing costs nothing, nor does one whose slot is gone.
    private static bool IsSuccessorPaid(BoardTaskEntity entity, BoardTaskItem served)
    {
        if (served.BoardTaskType != BoardTaskType.GemIndex || served.IsOrphanTask)
            return true;
        // False does not rule out a successor: FillSlots still makes one when the strip is empty.
        if (entity.BackupTaskCount < 1)
            return false;
        // The backup is taken here, before a task is found, and FillSlots then takes no more for
        // this round. Calling this twice for one served task would charge twice.
        entity.BackupTaskCount--;
        return true;
    }

    /// <summary>
    /// Includes tasks and cooldowns of difficulties that the current tier does not list, which the
    /// check per difficulty can't see.
    /// </summary>
    private bool HasFreeSlots(BoardTaskEntity entity) => CountSlotHolders(entity.ActiveTasks) + entity.SlotCooldowns.Count < TotalSlots;

    /// <summary>
    /// Tasks that hold no slot are left out, so they never keep a difficulty from being filled.
    /// </summary>
    private static bool HasFreeSlot(BoardTaskEntity entity, BoardTaskDifficultyTypeModel model) =>
        entity.ActiveTasks.Count(task => task.HoldsSlot && task.Difficulty == model.DifficultyType)
            + CountCooldowns(entity, model.DifficultyType)
        < model.SlotCount;

    /// <summary>
    /// Of cooldowns with 5 and 9 seconds left, the one with 5 goes. Nothing happens if a difficulty
    /// still has a free slot or no cooldown exists.
    /// </summary>
    private static void WakeOneSlotIfAllRest(BoardTaskEntity entity, List<BoardTaskDifficultyTypeModel> models)
    {
        if (
            models.Exists(model => HasFreeSlot(entity, model))
            || entity.SlotCooldowns.MinBy(cooldown => cooldown.EndTime) is not { } shortest
        )
            return;
        entity.SlotCooldowns.Remove(shortest);
        LogSlots($"Nobody is there and all slots rest: {shortest.Difficulty} wakes {shortest.EndTime - Now}ms early");
    }

    /// <summary>
    /// Null tells FillSlots to let the slot rest. The task returned is stamped but not yet among
    /// the active ones; opening it is left to the caller.
    /// </summary>
    private BoardTaskItem? FindTask(BoardTaskEntity entity, BoardTaskDifficultyTypeModel model, string trigger, BoardTaskItem? served)
    {
        const string Source = "gemindex";
        var (min, max, target) = TakeNextRange(entity, model);
        var introSets = GetPendingIntroTaskSetIds(entity);
        var task = _taskContentGenerator!.GenerateTask(min, max, entity.ActiveTasks, introSets, Source, trigger, ControlValue, served);
        if (task == null)
            return null;
        (task.TaskSource, task.TaskTrigger, task.Difficulty, task.GeneratedConfigKey) = (Source, trigger, model.DifficultyType, ConfigKey);
        if (target != null)
            TaskDebugDataCollector.RecordCustomTarget(task.TaskNo, target.Value);
        // The |= keeps a recalculation that is already pending, even if season data has arrived
        // since.
        _seasonPointRecalcPending |= !HasSeasonData;
        return task;
    }

    /// <summary>
    /// A target of 20 with a tolerance of 0.1 gives a range of 18 to 22.
    /// </summary>
    private (float Min, float Max, int? Target) TakeNextRange(BoardTaskEntity entity, BoardTaskDifficultyTypeModel model)
    {
        if (model.CustomTargets is not { } targets)
            return (model.GemMin, model.GemMax, null);
        int position = entity.CustomGemListIndices.GetValueOrDefault(model.DifficultyType);
        // Moves on even if no task is found afterwards, so the next attempt tries another target
        // instead of repeating this one. ChangeConfig clears the positions on a new level.
        entity.CustomGemListIndices[model.DifficultyType] = position + 1;
        int target = targets[position % targets.Count];
        float min = Math.Max(0, (1 - model.CustomGemTolerance) * target),
            max = (1 + model.CustomGemTolerance) * target;
        LogManager.Log(
            $"[BoardTaskHandler] CustomGemList: target={target}, "
                + $"range=[{min:F1}-{max:F1}] (tolerance={model.CustomGemTolerance}), "
                + $"tcv={ControlValue:F2}"
        );
        return (min, max, target);
    }
}
