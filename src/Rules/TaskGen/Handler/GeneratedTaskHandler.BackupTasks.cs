/*
 * Refills a saved stock of backup tasks as time passes and keeps its state in SavedTasksEntity.
 * UpdateBackupTasksAndCountdown is the way in: it stops the countdown while refilling is blocked,
 * starts it when none is running, and then adds what is due. A BackupRefillEndTime of 0 means that
 * no countdown runs. BackupRefillDurationIndex selects the length of the current wait, and the
 * limits come from the config of the skill rating tier.
 */
namespace RibbonRoom;

// Adds backup tasks over time. While the player has backup tasks, a completed task is replaced at once, without a cooldown. Backup tasks
// are only added while no slot has a cooldown, and only if a cooldown has ended since the player last completed a task.
public partial class GeneratedTaskHandler
{
    /// <summary>
    /// Applies while there is no tier config. In that state AreBackupTasksRefilledOverTime is
    /// false, so the count is limited but no countdown starts.
    /// </summary>
    private const int DefaultMaxBackupTaskCount = 10;

    private bool AreBackupTasksRefilledOverTime => _taskConfigOfSkillRatingTier?.BackupTaskCooldownSeconds is { Count: > 0 };

    /// <summary>
    /// Needs a tier config. UpdateBackupTasksAndCountdown ensures this by checking
    /// AreBackupTasksRefilledOverTime before it starts a countdown or adds tasks.
    /// </summary>
    private long GetBackupTaskCooldownMs(SavedTasksEntity entity) =>
        _taskConfigOfSkillRatingTier!.GetBackupTaskCooldownSeconds(entity.BackupRefillDurationIndex) * 1000L;

    private void StartBackupTaskCountdown(SavedTasksEntity entity, long startMs) =>
        entity.BackupRefillEndTime = startMs + GetBackupTaskCooldownMs(entity);

    /// <param name="entity">The saved state of the tasks.</param>
    /// <param name="lastCooldownEndMs">
    /// The end of the last cooldown if one has just ended. The countdown for the next backup task starts at this time.
    /// </param>
    private void UpdateBackupTasksAndCountdown(SavedTasksEntity entity, long? lastCooldownEndMs)
    {
        bool isFull = entity.BackupTaskCount >= MaxBackupTaskCount;
        if (isFull || entity.SlotCooldowns.Count > 0 || !entity.HasHadCooldownSinceLastReset)
        {
            StopBackupTaskCountdown(entity, isFull);
            return;
        }
        if (!AreBackupTasksRefilledOverTime)
            return;
        if (entity.BackupRefillEndTime <= 0)
        {
            // Starting at the end of the last cooldown instead of now lets the time since then
            // count, for example while the player was away.
            StartBackupTaskCountdown(entity, lastCooldownEndMs ?? CurrentUnixMs);
            LogManager.Log(
                $"[Backup] Prerequisites met! Starting countdown. Index={entity.BackupRefillDurationIndex}, "
                    + $"Count={entity.BackupTaskCount}/{MaxBackupTaskCount}"
            );
        }
        AddDueBackupTasks(entity);
    }

    private void StopBackupTaskCountdown(SavedTasksEntity entity, bool hasMaxBackupTasks)
    {
        if (entity.BackupRefillEndTime <= 0)
            return;
        entity.BackupRefillEndTime = 0;
        LogManager.Log(
            hasMaxBackupTasks
                ? $"[Backup] Full ({entity.BackupTaskCount}/{MaxBackupTaskCount}). Countdown stopped."
                : $"[Backup] Prerequisites not met. Countdown paused. SlotCooldowns={entity.SlotCooldowns.Count}, "
                    + $"HasHadCooldown={entity.HasHadCooldownSinceLastReset}"
        );
    }

    private void AddDueBackupTasks(SavedTasksEntity entity)
    {
        long now = CurrentUnixMs;
        // Must run before the loop, which relies on a plausible end time.
        RestartBackupTaskCountdownIfTooLong(entity, now);
        int oldBackupTaskCount = entity.BackupTaskCount;
        // One call can add several tasks. If indexes 0 and 1 give waits of 60 s and 120 s and the
        // countdown started 200 s ago, tasks are added for 60 s and 180 s, and the next end is at
        // 300 s.
        while (entity.BackupTaskCount < MaxBackupTaskCount && now >= entity.BackupRefillEndTime)
            AddBackupTaskAndContinueCountdown(entity);
        if (entity.BackupTaskCount > oldBackupTaskCount)
            EventRaiser.RequestPlayerDataSave();
    }

    private void RestartBackupTaskCountdownIfTooLong(SavedTasksEntity entity, long now)
    {
        if (entity.BackupRefillEndTime - now <= GetBackupTaskCooldownMs(entity))
            return;
        LogManager.LogWarning(
            $"[BackupRefill] Time manipulation detected! Remaining {entity.BackupRefillEndTime - now}ms "
                + $"exceeds max {GetBackupTaskCooldownMs(entity)}ms. Resetting."
        );
        StartBackupTaskCountdown(entity, now);
    }

    private void AddBackupTaskAndContinueCountdown(SavedTasksEntity entity)
    {
        entity.BackupTaskCount++;
        // The index stops at the last entry, so the last wait repeats until the index is reset.
        if (entity.BackupRefillDurationIndex < _taskConfigOfSkillRatingTier!.BackupTaskCooldownSeconds!.Count - 1)
            entity.BackupRefillDurationIndex++;
        LogManager.Log($"[BackupRefill] Backup refilled! Count: {entity.BackupTaskCount}/{MaxBackupTaskCount}");
        bool isFull = entity.BackupTaskCount >= MaxBackupTaskCount;
        // Continues from the previous end and not from now, so time left over counts towards the
        // next task. The index was raised above, so this already uses the next wait.
        entity.BackupRefillEndTime = isFull ? 0 : entity.BackupRefillEndTime + GetBackupTaskCooldownMs(entity);
        LogManager.Log(
            isFull ? "[BackupRefill] Backups full. Countdown stopped." : $"[BackupRefill] Next backup EndTime={entity.BackupRefillEndTime}"
        );
    }

    private int MaxBackupTaskCount => _taskConfigOfSkillRatingTier?.BackupTaskCount ?? DefaultMaxBackupTaskCount;
}
