/*
 * Settles what a claimed task costs the player. OnTaskClaimed updates the rating, resets the
 * backup countdown, lets SettleSlot decide about the slot and saves at the end. SettleSlot goes
 * through its cases in a fixed order, and only a gem index task with no deferred generation, no
 * level-up and no backup left reaches RestSlot, which adds the cooldown.
 * HasHadCooldownSinceLastReset links this to the backups: it is cleared here and set again only by
 * a new cooldown, and GrowBackups does nothing without it.
 */
namespace RibbonRoom;

public partial class BoardTaskHandler
{
    /// <summary>
    /// Pays for a freed slot with a backup or a cooldown. The task has left the strip and its successor is already picked.
    /// </summary>
    public void OnTaskClaimed(BoardTaskItem task)
    {
        if (Entity is not { DynamicTaskEnabled: true } entity)
            return;
        LogClaim(
            $"Task {task.TaskNo} ({task.Difficulty}, {task.BoardTaskType}). Active={entity.ActiveTasks.Count}, "
                + $"Cooldowns={entity.SlotCooldowns.Count}, Backups={entity.BackupTaskCount}"
        );
        TaskDebugDataCollector.RemoveTaskGenerationHistory(task.TaskNo);
        // Static and sweeper tasks stay out of the player's rating.
        if (!task.IsStaticTask && !task.IsSweeperTask)
            _glickoRatingHandler?.RecordTaskCompletion(task.GemValue);

        // Logged before the reset, because the message depends on the end time that the next
        // statement clears.
        LogClaim(entity.BackupRefillEndTime > 0 ? "Backup countdown STOPPED. Index reset." : "Task completed. Index reset.");
        (entity.BackupRefillDurationIndex, entity.BackupRefillEndTime) = (0, 0);
        SettleSlot(entity, task);
        if (task.IsStaticTask)
            CompleteIntroBatch(entity, task);
        // Comes last, so that one save covers the countdown, the slot and the intro batch.
        EventBusRaiser.SaveBoard();
    }

    private static void LogClaim(string message) => LogManager.Log("[OnTaskClaimed] " + message);

    private void SettleSlot(BoardTaskEntity entity, BoardTaskItem task)
    {
        // Tested before the task type, so an orphan task costs neither a backup nor a cooldown
        // whatever its type. The deferred flag is left as it is.
        if (task.IsOrphanTask)
        {
            entity.HasHadCooldownSinceLastReset = false;
            LogClaim("Orphan task - requirement reinstated, skipping backup/cooldown logic");
            return;
        }
        if (task.BoardTaskType != BoardTaskType.GemIndex)
        {
            entity.HasHadCooldownSinceLastReset = _generationWasDeferred = false;
            LogClaim($"Non-GemIndex task ({task.BoardTaskType}) - requirement reinstated, skipping backup/cooldown logic");
            return;
        }
        // The flag is used up by this one claim. HasHadCooldownSinceLastReset is kept here, unlike
        // in the other cases, so a player who has already sat out a cooldown still qualifies for
        // backups.
        if (_generationWasDeferred)
        {
            _generationWasDeferred = false;
            LogClaim(
                "Generation was deferred (async in progress) - skipping backup/cooldown. Recovery will fill slot. "
                    + $"HasHadCooldown preserved={entity.HasHadCooldownSinceLastReset}"
            );
            return;
        }

        // Must precede RestSlot, which sets the flag to true again when it adds a cooldown.
        entity.HasHadCooldownSinceLastReset = false;
        LogClaim("Requirement reinstated (HasHadCooldown=false).");
        // A non-null text means that this claim raises the level. It is checked before the
        // backups, so a level-up never uses one.
        if (DescribeLevelUp(entity, task) is { } sum)
        {
            LogClaim($"Level-up detected ({sum})");
            LogClaim($"Level-up detected - deferring slot to level-up refill. Backups={entity.BackupTaskCount}, slot left empty.");
        }
        else if (entity.BackupTaskCount > 0)
        {
            entity.BackupTaskCount--;
            LogClaim($"Used backup! Remaining backups: {entity.BackupTaskCount}. Task generation handled by FillFromUpcomingTasks.");
        }
        else
        {
            RestSlot(entity, task.Difficulty);
        }
    }

    private void RestSlot(BoardTaskEntity entity, BoardTaskDifficultyType difficulty)
    {
        // Without a model there is no cooldown length, so no cooldown is added, and the flag for
        // backups stays false.
        if (FindModel(difficulty) is not { } model)
        {
            LogManager.LogWarning(
                _tierConfig?.TaskTypes == null
                    ? "[OnTaskClaimed] _tierConfig or TaskTypes is null - skipping cooldown logic"
                    : $"[OnTaskClaimed] No difficultyModel found for {difficulty}!"
            );
            return;
        }
        // The claimed task has already left the list, so a single open gem index task of the same
        // difficulty must be its successor. The slot is filled then, and a cooldown would rest a
        // slot in use. With two or more open tasks this does not apply.
        if (entity.ActiveTasks.FindAll(task => task.BoardTaskType == BoardTaskType.GemIndex) is [var only] && only.Difficulty == difficulty)
        {
            LogClaim($"SAFETY NET: Skipping cooldown for {difficulty} - replacement already spawned");
            return;
        }
        var cooldown = AddCooldown(entity, model, 0, model.GemRange, Now);
        // Set only once a cooldown really exists: GrowBackups waits until all cooldowns are gone
        // and then needs this flag to start counting.
        entity.HasHadCooldownSinceLastReset = true;
        ReportCooldown(cooldown, "task_claim");
        LogClaim(
            $"No backup. Cooldown added for {difficulty} slot {cooldown.SlotIndex}, duration: {model.CooldownSecond}s. "
                + $"EndTime={cooldown.EndTime}"
        );
        LogClaim("HasHadCooldownSinceLastReset = true (backup prerequisite satisfied)");
    }
}
