/*
 * Runs the countdown that gives the player backup tasks. GrowBackups checks the conditions, stops
 * or starts the countdown, and then lets ProcessBackupRefills hand out what is due. The state
 * lives in the saved entity: an end time in milliseconds, where 0 means that nothing is running,
 * and an index that picks the length of the next wait. OnTaskClaimed sets both back to 0, so waits
 * get their first length again after a claim.
 */
namespace RibbonRoom;

// Backups grow back only for a player who has run into a cooldown, has sat it out, and has claimed nothing since.
public partial class BoardTaskHandler
{
    /// <summary>
    /// Has to hold before BackupStepMs is called, which reads _tierConfig without a null check.
    /// </summary>
    private bool HasRefillDurations => _tierConfig?.BackupTaskCooldownSeconds is { Count: > 0 };

    /// <summary>
    /// The long factor makes the multiplication run in 64 bits: 3600 seconds become 3600000 ms.
    /// </summary>
    private long BackupStepMs(BoardTaskEntity entity) => _tierConfig!.GetBackupSeconds(entity.BackupRefillDurationIndex) * 1000L;

    private void StartBackupCountdown(BoardTaskEntity entity, long from) => entity.BackupRefillEndTime = from + BackupStepMs(entity);

    /// <param name="entity">The saved state.</param>
    /// <param name="lastWoken">When the last slot had rested enough, if one has just woken: the wait for a backup begins there.</param>
    private void GrowBackups(BoardTaskEntity entity, long? lastWoken)
    {
        bool isFull = entity.BackupTaskCount >= BackupMaximum;
        // Any one of these stops the countdown. The time waited so far is dropped, but the
        // duration index stays, so a later countdown continues with the same length.
        if (isFull || entity.SlotCooldowns.Count > 0 || !entity.HasHadCooldownSinceLastReset)
        {
            if (entity.BackupRefillEndTime <= 0)
                return;
            entity.BackupRefillEndTime = 0;
            LogManager.Log(
                isFull
                    ? $"[Backup] Full ({entity.BackupTaskCount}/{BackupMaximum}). Countdown stopped."
                    : $"[Backup] Prerequisites not met. Countdown paused. SlotCooldowns={entity.SlotCooldowns.Count}, "
                        + $"HasHadCooldown={entity.HasHadCooldownSinceLastReset}"
            );
            return;
        }
        if (!HasRefillDurations)
            return;
        if (entity.BackupRefillEndTime <= 0)
        {
            // Starting from the moment the slot woke lets time away from the game count. If it
            // woke at 1000000 ms, the wait is 600 s and it is now 1700000 ms, the countdown ended
            // at 1600000 and the call below adds a backup at once.
            StartBackupCountdown(entity, lastWoken ?? Now);
            LogManager.Log(
                $"[Backup] Prerequisites met! Starting countdown. Index={entity.BackupRefillDurationIndex}, "
                    + $"Count={entity.BackupTaskCount}/{BackupMaximum}"
            );
        }
        ProcessBackupRefills(entity);
    }

    private void ProcessBackupRefills(BoardTaskEntity entity)
    {
        long now = Now;
        // The time left can never exceed one full wait while the clock runs forward and the
        // durations stay the same, so a larger value restarts the wait from now.
        if (entity.BackupRefillEndTime - now > BackupStepMs(entity))
        {
            LogManager.LogWarning(
                $"[BackupRefill] Time manipulation detected! Remaining {entity.BackupRefillEndTime - now}ms "
                    + $"exceeds max {BackupStepMs(entity)}ms. Resetting."
            );
            StartBackupCountdown(entity, now);
        }

        int before = entity.BackupTaskCount;
        // Catches up on several waits in one call. With waits of 600 s and 1200 s, a start at 0
        // and now at 2000000 ms, backups fall due at 600000 and 1800000, and the next end is
        // 3000000.
        while (entity.BackupTaskCount < BackupMaximum && now >= entity.BackupRefillEndTime)
        {
            entity.BackupTaskCount++;
            // Raised before the next end time is calculated, so that wait already has the new
            // length. The last duration repeats once it is reached.
            if (entity.BackupRefillDurationIndex < _tierConfig!.BackupTaskCooldownSeconds!.Count - 1)
                entity.BackupRefillDurationIndex++;
            LogManager.Log($"[BackupRefill] Backup refilled! Count: {entity.BackupTaskCount}/{BackupMaximum}");
            bool isFull = entity.BackupTaskCount >= BackupMaximum;
            // The next wait is added to the previous end, not to the current time, so the time
            // between the two is not lost.
            entity.BackupRefillEndTime = isFull ? 0 : entity.BackupRefillEndTime + BackupStepMs(entity);
            LogManager.Log(
                isFull
                    ? "[BackupRefill] Backups full. Countdown stopped."
                    : $"[BackupRefill] Next backup EndTime={entity.BackupRefillEndTime}"
            );
        }
        // Only an added backup triggers the save here; starting or stopping the countdown does
        // not.
        if (entity.BackupTaskCount > before)
            EventBusRaiser.SaveBoard();
    }
}
