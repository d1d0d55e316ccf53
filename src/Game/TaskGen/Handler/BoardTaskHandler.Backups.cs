namespace RibbonRoom;

// Backups grow back only for a player who has run into a cooldown, has sat it out, and has claimed nothing since.
public partial class BoardTaskHandler
{
    private bool HasRefillDurations => _tierConfig?.BackupTaskCooldownSeconds is { Count: > 0 };

    private long BackupStepMs(BoardTaskEntity entity) => _tierConfig!.GetBackupSeconds(entity.BackupRefillDurationIndex) * 1000L;

    private void InitializeBackups(BoardTaskEntity entity, string tag)
    {
        (entity.BackupTaskCount, entity.BackupsInitialized) = (BackupMaximum, true);
        LogManager.Log($"{tag} Backups initialized to {entity.BackupTaskCount}");
    }

    private void StartBackupCountdown(BoardTaskEntity entity, long from) => entity.BackupRefillEndTime = from + BackupStepMs(entity);

    private void UpdateBackupCountdown(BoardTaskEntity entity)
    {
        bool isFull = entity.BackupTaskCount >= BackupMaximum;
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
        }
        else if (entity.BackupRefillEndTime > 0)
        {
            ProcessBackupRefills(entity);
        }
        else if (HasRefillDurations)
        {
            StartBackupCountdown(entity, Now);
            LogManager.Log(
                $"[Backup] Prerequisites met! Starting countdown. Index={entity.BackupRefillDurationIndex}, "
                    + $"Count={entity.BackupTaskCount}/{BackupMaximum}"
            );
        }
    }

    private void ProcessBackupRefills(BoardTaskEntity entity)
    {
        if (!HasRefillDurations || entity.BackupRefillEndTime <= 0)
            return;
        long now = Now;
        if (entity.BackupRefillEndTime - now > BackupStepMs(entity))
        {
            LogManager.LogWarning(
                $"[BackupRefill] Time manipulation detected! Remaining {entity.BackupRefillEndTime - now}ms "
                    + $"exceeds max {BackupStepMs(entity)}ms. Resetting."
            );
            StartBackupCountdown(entity, now);
        }

        int before = entity.BackupTaskCount;
        while (entity.BackupTaskCount < BackupMaximum && now >= entity.BackupRefillEndTime)
        {
            entity.BackupTaskCount++;
            if (entity.BackupRefillDurationIndex < _tierConfig!.BackupTaskCooldownSeconds!.Count - 1)
                entity.BackupRefillDurationIndex++;
            LogManager.Log($"[BackupRefill] Backup refilled! Count: {entity.BackupTaskCount}/{BackupMaximum}");
            bool isFull = entity.BackupTaskCount >= BackupMaximum;
            entity.BackupRefillEndTime = isFull ? 0 : entity.BackupRefillEndTime + BackupStepMs(entity);
            LogManager.Log(
                isFull
                    ? "[BackupRefill] Backups full. Countdown stopped."
                    : $"[BackupRefill] Next backup EndTime={entity.BackupRefillEndTime}"
            );
        }
        if (entity.BackupTaskCount > before)
            EventBusRaiser.SaveBoard();
    }

    /// <summary>After time away, the countdown counts from the moment the last cooldown ran out.</summary>
    private void CatchUpBackups(BoardTaskEntity entity, long? latestExpiry, string tag)
    {
        bool belowMax = entity.BackupTaskCount < BackupMaximum,
            noCooldowns = entity.SlotCooldowns.Count == 0;
        LogManager.Log(
            $"{tag} Backup check: BelowMax={belowMax} ({entity.BackupTaskCount}<{BackupMaximum}), NoCooldowns={noCooldowns}, "
                + $"HasHadCooldown={entity.HasHadCooldownSinceLastReset}"
        );
        if (!belowMax || !noCooldowns || !entity.HasHadCooldownSinceLastReset)
        {
            LogManager.Log($"{tag} Backup prerequisites NOT met. Skipping backup processing.");
        }
        else if (entity.BackupRefillEndTime > 0)
        {
            LogManager.Log($"{tag} Backup countdown active. Processing refills.");
            ProcessBackupRefills(entity);
        }
        else if (latestExpiry is not > 0)
        {
            LogManager.LogWarning($"{tag} Prerequisites met but latestSlotExpiry=0. Cannot start backup countdown.");
        }
        else
        {
            StartBackupCountdown(entity, latestExpiry.Value);
            LogManager.Log(
                $"{tag} Starting backup countdown from slot expiry time. ExpiryTime={latestExpiry}, "
                    + $"EndTime={entity.BackupRefillEndTime}"
            );
            ProcessBackupRefills(entity);
            EventBusRaiser.SaveBoard();
        }
    }
}
