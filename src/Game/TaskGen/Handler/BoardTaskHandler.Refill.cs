/*
 * Fills free slots asynchronously, one round at a time under _isGeneratingTasks. StartRefill
 * launches RefillTaskSlotsAsync without waiting for it; FillFreeSlots settles the terms of the
 * round in a Refill record, FillSlotsOf gives each open slot a task or a cooldown, and FillSlot
 * makes a single task and pays for it. The board can be replaced during an await, so the code
 * compares Entity with the entity it started with before it goes on. A round that raised the
 * number of occupied slots checks for free ones and may start another.
 */
namespace RibbonRoom;

public partial class BoardTaskHandler
{
    /// <summary>
    /// The trigger is more than a label: FillFreeSlots compares it to decide whether backups are
    /// spent. LevelUpReassign is not among those that are free.
    /// </summary>
    private const string InitialFill = "initial_fill";
    private const string CountdownComplete = "countdown_complete";
    private const string ResetExistingTasks = "reset_existing_tasks";
    private const string LevelUpReassign = "level_up_reassign";

    /// <summary>
    /// Set before the first await and cleared in a finally block, so a failed generation does not
    /// block later rounds. MayPick reads it as well.
    /// </summary>
    private bool _isGeneratingTasks;

    private static void LogRefill(string message) => LogManager.Log("[RefillTaskSlots] " + message);

    private void StartRefill(string trigger) => RefillTaskSlotsAsync(trigger).Forget();

    private async Task RefillTaskSlotsAsync(string trigger)
    {
        if (_tierConfig?.TaskTypes is not { } models || Entity is not { } entity)
        {
            LogManager.LogWarning("[RefillTaskSlots] _tierConfig or TaskTypes is null, cannot refill");
            return;
        }
        if (_isGeneratingTasks)
        {
            LogManager.LogWarning($"[RefillTaskSlots] Skipping - task generation already in progress (trigger={trigger})");
            return;
        }
        // Tasks and cooldowns both count as progress. If one cooldown is removed and one task
        // takes its place, the sum is unchanged and no further round follows.
        int occupied = entity.ActiveTasks.Count + entity.SlotCooldowns.Count;
        _isGeneratingTasks = true;
        try
        {
            await FillFreeSlots(entity, models, trigger);
        }
        finally
        {
            // Has to be cleared before the recovery below, whose own refill would otherwise be
            // turned away by the guard above.
            _isGeneratingTasks = false;
            // A refill that achieved nothing would call itself without end; the next tick tries again.
            if (entity.ActiveTasks.Count + entity.SlotCooldowns.Count > occupied)
                CheckAndRecoverLostSlots();
        }
    }

    private async Task FillFreeSlots(BoardTaskEntity entity, List<BoardTaskDifficultyTypeModel> models, string trigger)
    {
        int initial = CountSlotHolders(entity.ActiveTasks);
        if (initial >= TotalSlots)
        {
            LogRefill($"SAFETY CAP: Already at max ({initial}/{TotalSlots}). Skipping generation. Trigger={trigger}");
            return;
        }
        // Decided once for the round. The very first batch is free whatever its trigger.
        bool bypass =
            !entity.BackupsInitialized || trigger is InitialFill or CountdownComplete or "session_start_recovery" or ResetExistingTasks;
        LogRefill(
            $"Starting refill. Trigger={trigger}, ActiveTasks={entity.ActiveTasks.Count}, GemIndexTasks={initial}, "
                + $"SlotCooldowns={entity.SlotCooldowns.Count}, BackupCount={entity.BackupTaskCount}, "
                + $"BackupsInitialized={entity.BackupsInitialized}, IsFirstBatch={!entity.BackupsInitialized}, BypassBackup={bypass}"
        );
        // Must happen before the loop, since FillSlotsOf subtracts cooldowns when it counts the
        // open slots.
        if (initial == 0)
            WakeOneSlotIfAllRest(entity, models);

        var refill = new Refill(entity, trigger, bypass, initial == 0, GetPendingIntroTaskSetIds(entity));
        foreach (var model in models)
            await FillSlotsOf(model, refill);
        // If the board has changed meanwhile, neither the season flag nor the save belongs to this
        // round.
        if (Entity == entity)
            FinishRefill(refill.Generated);
    }

    private async Task FillSlotsOf(BoardTaskDifficultyTypeModel model, Refill refill)
    {
        var (entity, difficulty) = (refill.Entity, model.DifficultyType);
        // Taken once, because each pass settles one slot. With 3 slots, 1 resting and 1 active,
        // the loop makes one pass.
        int current = CountTasksOfDifficulty(entity.ActiveTasks, difficulty),
            resting = CountCooldowns(entity, difficulty);
        int available = model.SlotCount - resting - current,
            filled = 0;
        LogRefill($"{difficulty}: Target={model.SlotCount}, Active={current}, OnCooldown={resting}, Available={available}");
        for (int slot = 0; slot < available && Entity == entity; slot++)
        {
            // MustGenerate is read anew on each pass. On an empty strip with no backups and 3 open
            // slots, the first successful task is free and the slots after it rest.
            if (!refill.BypassesBackups && !refill.MustGenerate && entity.BackupTaskCount <= 0)
            {
                var cooldown = Rest();
                ReportCooldown(cooldown, "level_up_no_backup");
                LogRefill(
                    $"No backup available. Added cooldown for {difficulty} slot {cooldown.SlotIndex}, duration: {model.CooldownSecond}s"
                );
            }
            else if (await FillSlot(model, refill) is { } task)
            {
                // The increment inside the message is the real counter, which Rest reads later;
                // removing the log line would change the value it passes on.
                LogRefill($"Generated task: {task.TaskNo} for {difficulty} (slot {++filled}/{available})");
            }
            else if (Entity == entity)
            {
                // The slot rests after a failure so that generation is tried again when the
                // cooldown ends, not at once. This cooldown is logged but not reported as an
                // event.
                LogManager.LogWarning(
                    $"[RefillTaskSlots] Failed to generate task for {difficulty}. Added retry cooldown for slot "
                        + $"{Rest().SlotIndex}, duration: {model.CooldownSecond}s"
                );
            }
        }

        BoardTaskSlotCooldown Rest()
        {
            entity.HasHadCooldownSinceLastReset = true;
            return AddCooldown(entity, model, current + filled, (model.GemMin, model.GemMax), Now);
        }
    }

    /// <summary>Null when no task could be made, or when the board went away meanwhile.</summary>
    private async Task<BoardTaskItem?> FillSlot(BoardTaskDifficultyTypeModel model, Refill refill)
    {
        // The forced state is captured before Generated rises, because MustGenerate turns false
        // then and the free task would be charged.
        var (entity, difficulty, forced) = (refill.Entity, model.DifficultyType, refill.MustGenerate);
        if (forced)
            LogRefill($"SAFETY NET: 0 GemIndex tasks - force generating for {difficulty} without backup");
        const string Source = "gemindex";
        var (min, max, target) = TakeNextRange(model);
        var made = await _taskContentGenerator!.GenerateTaskAsync(
            min,
            max,
            entity.ActiveTasks,
            refill.IntroSets,
            Source,
            refill.Trigger,
            ControlValue,
            completedTask: null
        );
        // If the board was replaced during the await, the finished task is dropped and no backup
        // is spent.
        if (Stamp(made, model, target, Source, refill.Trigger) is not { } task || Entity != entity)
            return null;
        Show(entity, task);
        refill.Generated++;
        // The count is checked again after the await, which keeps it from falling below zero.
        if (!refill.BypassesBackups && !forced && entity.BackupTaskCount > 0)
        {
            entity.BackupTaskCount--;
            LogRefill($"Used backup for {difficulty}. Remaining: {entity.BackupTaskCount}");
        }
        return task;
    }

    private void FinishRefill(int generated)
    {
        LogRefill($"Finished. Total tasks generated: {generated}");
        // UpdateTick recalculates the points once season data is there.
        if (generated > 0 && !HasSeasonData)
        {
            _seasonPointRecalcPending = true;
            LogRefill(
                $"ActiveSeasonData not yet available — {generated} task(s) generated with fallback season points, "
                    + "will recalculate when ready"
            );
        }
        EventBusRaiser.SaveBoard();
    }

    /// <summary>
    /// Looks at cooldowns only, so it is meant for a strip without slot holders, as the caller
    /// ensures. With no cooldowns MinBy gives null and nothing is removed.
    /// </summary>
    private static void WakeOneSlotIfAllRest(BoardTaskEntity entity, List<BoardTaskDifficultyTypeModel> models)
    {
        if (
            models.Exists(model => model.SlotCount > CountCooldowns(entity, model.DifficultyType))
            || entity.SlotCooldowns.MinBy(cooldown => cooldown.EndTime) is not { } shortest
        )
            return;
        entity.SlotCooldowns.Remove(shortest);
        LogRefill(
            $"SAFETY NET: 0 GemIndex tasks and no available slots. Removed shortest cooldown ({shortest.Difficulty}, "
                + $"remaining={shortest.EndTime - Now}ms) to make room for task generation."
        );
    }

    /// <summary>
    /// Rounds can follow one another through this method; the chain ends when no slot is free or a
    /// round adds nothing.
    /// </summary>
    private void CheckAndRecoverLostSlots()
    {
        if (Entity is not { } entity || !HasFreeSlots(entity))
            return;
        LogManager.Log(
            $"[Recovery] Lost slots detected. Active={CountSlotHolders(entity.ActiveTasks)}, "
                + $"OnCooldown={entity.SlotCooldowns.Count}, Total={TotalSlots}. Triggering deferred recovery."
        );
        StartRefill("deferred_recovery");
    }

    /// <summary>One round over the free slots.</summary>
    private sealed record Refill(BoardTaskEntity Entity, string Trigger, bool BypassesBackups, bool FoundNoTask, List<int> IntroSets)
    {
        /// <summary>
        /// Counts across all difficulties, so only the first success of the whole round can be
        /// forced.
        /// </summary>
        public int Generated { get; set; }

        /// <summary>The strip never stays without a task, whatever the backups say.</summary>
        public bool MustGenerate => FoundNoTask && Generated == 0;
    }
}
