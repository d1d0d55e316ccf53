namespace VevazAzovaz.TaskGen;

public partial class BoardTaskHandler
{
    private const string InitialFill = "initial_fill";
    private const string CountdownComplete = "countdown_complete";
    private const string ResetExistingTasks = "reset_existing_tasks";
    private const string LevelUpReassign = "level_up_reassign";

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
        int occupied = entity.ActiveTasks.Count + entity.SlotCooldowns.Count;
        _isGeneratingTasks = true;
        try
        {
            await FillFreeSlots(entity, models, trigger);
        }
        finally
        {
            _isGeneratingTasks = false;
            // A refill that achieved nothing would call itself without end; the next tick tries again.
            if (entity.ActiveTasks.Count + entity.SlotCooldowns.Count > occupied)
                CheckAndRecoverLostSlots();
        }
    }

    private async Task FillFreeSlots(BoardTaskEntity entity, List<BoardTaskDifficultyTypeModel> models, string trigger)
    {
        var introSets = GetPendingIntroTaskSetIds(entity);
        bool bypass =
            !entity.BackupsInitialized || trigger is InitialFill or CountdownComplete or "session_start_recovery" or ResetExistingTasks;
        int initial = CountSlotHolders(entity.ActiveTasks),
            generated = 0;
        if (initial >= TotalSlots)
        {
            LogRefill($"SAFETY CAP: Already at max ({initial}/{TotalSlots}). Skipping generation. Trigger={trigger}");
            return;
        }
        LogRefill(
            $"Starting refill. Trigger={trigger}, ActiveTasks={entity.ActiveTasks.Count}, GemIndexTasks={initial}, "
                + $"SlotCooldowns={entity.SlotCooldowns.Count}, BackupCount={entity.BackupTaskCount}, "
                + $"BackupsInitialized={entity.BackupsInitialized}, IsFirstBatch={!entity.BackupsInitialized}, BypassBackup={bypass}"
        );
        if (initial == 0)
            WakeOneSlotIfAllRest(entity, models);

        foreach (var model in models)
        {
            var difficulty = model.DifficultyType;
            int current = CountTasksOfDifficulty(entity.ActiveTasks, difficulty),
                resting = CountCooldowns(entity, difficulty);
            int available = model.SlotCount - resting - current,
                filled = 0;
            LogRefill($"{difficulty}: Target={model.SlotCount}, Active={current}, OnCooldown={resting}, Available={available}");
            for (int slot = 0; slot < available; slot++)
            {
                bool forced = initial == 0 && generated == 0;
                if (!bypass && !forced && entity.BackupTaskCount <= 0)
                {
                    var cooldown = Rest();
                    ReportCooldown(cooldown, "level_up_no_backup");
                    LogRefill(
                        $"No backup available. Added cooldown for {difficulty} slot {cooldown.SlotIndex}, "
                            + $"duration: {model.CooldownSecond}s"
                    );
                    continue;
                }
                if (forced)
                    LogRefill($"SAFETY NET: 0 GemIndex tasks - force generating for {difficulty} without backup");
                var task = await GenerateTaskForDifficultyAsync(model, entity.ActiveTasks, introSets, "gemindex", trigger, null);
                if (Entity != entity)
                    return;
                if (task == null)
                {
                    LogManager.LogWarning(
                        $"[RefillTaskSlots] Failed to generate task for {difficulty}. Added retry cooldown for slot "
                            + $"{Rest().SlotIndex}, duration: {model.CooldownSecond}s"
                    );
                    continue;
                }
                Show(entity, task);
                (generated, filled) = (generated + 1, filled + 1);
                if (!bypass && !forced && entity.BackupTaskCount > 0)
                {
                    entity.BackupTaskCount--;
                    LogRefill($"Used backup for {difficulty}. Remaining: {entity.BackupTaskCount}");
                }
                LogRefill($"Generated task: {task.TaskNo} for {difficulty} (slot {filled}/{available})");
            }

            BoardTaskSlotCooldown Rest()
            {
                entity.HasHadCooldownSinceLastReset = true;
                return AddCooldown(entity, model, current + filled, (model.GemMin, model.GemMax), Now);
            }
        }
        FinishRefill(entity, generated);
    }

    private void FinishRefill(BoardTaskEntity entity, int generated)
    {
        LogRefill($"Finished. Total tasks generated: {generated}");
        if (generated > 0)
        {
            TaskServices.AddFeatureRewards(entity.ActiveTasks);
            if (!HasSeasonData)
            {
                _seasonPointRecalcPending = true;
                LogRefill(
                    $"ActiveSeasonData not yet available — {generated} task(s) generated with fallback season points, "
                        + "will recalculate when ready"
                );
            }
        }
        EventBusRaiser.SaveBoard();
    }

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
}
