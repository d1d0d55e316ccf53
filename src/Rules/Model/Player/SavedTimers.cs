using System.Reflection;

namespace RibbonRoom;

/// <summary>
/// Keeps the player's timers right when the system clock has changed. <see cref="SavedTimeAttribute"/> marks them in the save. Offers, tasks
/// and rewards that expire are backed up, and restored if they expired only because the clock was wrong. The game may notice this error only
/// when the clock is corrected.
/// </summary>
public sealed class SavedTimers(PlayerSave save)
{
    private const long BackupTimeBeforeExpiryMs = 2000;

    private static readonly SavedObjectFinder TimerFinder = new(type => GetFieldsOfKind(type, SavedTimeKind.Timer).Any());
    private static readonly SavedObjectFinder ExpiryFinder = new(type => GetFieldsOfKind(type, SavedTimeKind.Expiry).Any());
    private static readonly SavedObjectFinder ExpiringEntityFinder = new(type => type.IsAssignableTo(typeof(IExpiring)));

    /// <summary>Shifts all timers by the amount by which the clock was changed.</summary>
    public void ShiftAllTimersByClockChange(long milliseconds)
    {
        ShiftExpiryTimes(milliseconds);
        ShiftMarkedTimes(TimerFinder, SavedTimeKind.Timer, milliseconds);
    }

    /// <summary>Shifts only the end times of things that expire, such as offers.</summary>
    public void ShiftExpiryTimes(long milliseconds)
    {
        foreach (var entity in ActiveAndExpiredEntities)
            entity.EndsAtMs += entity.DoubtfulTime?.ApplyClockChangeAndGetExpiryShiftMs(milliseconds) ?? milliseconds;
        ShiftMarkedTimes(ExpiryFinder, SavedTimeKind.Expiry, milliseconds);
    }

    /// <param name="excludedPart">A part of the save in which nothing is searched.</param>
    internal static IEnumerable<IExpiring> FindExpiringEntities(object save, object? excludedPart = null) =>
        ExpiringEntityFinder.FindAll(save, excludedPart).Cast<IExpiring>();

    private void ShiftMarkedTimes(SavedObjectFinder finder, SavedTimeKind kind, long milliseconds)
    {
        foreach (var entity in finder.FindAll(save))
        foreach (var field in GetFieldsOfKind(entity.GetType(), kind))
        {
            // A time of 0 or below means that the timer is not running.
            if (field.GetValue(entity) is long time and > 0)
                field.SetValue(entity, time + milliseconds);
        }
    }

    private static IEnumerable<FieldInfo> GetFieldsOfKind(Type type, SavedTimeKind kind) =>
        type.GetFields().Where(field => field.GetCustomAttribute<SavedTimeAttribute>()?.Kind == kind);

    private IEnumerable<IExpiring> ActiveExpiringEntities =>
        FindExpiringEntities(save, excludedPart: save.ExpiryBackup).Where(entity => entity.EndsAtMs > 0);

    private IEnumerable<IExpiring> ActiveAndExpiredEntities => ActiveExpiringEntities.Concat(save.ExpiryBackup?.ExpiredEntities ?? []);

    /// <param name="absenceMs">How much of the time since <paramref name="lastPlayedAtMs"/> is known from the clock alone.</param>
    /// <param name="clockAheadByMs">How many milliseconds the clock is ahead, as far as is known.</param>
    public void AddAbsenceMeasuredBySystemClock(long lastPlayedAtMs, long absenceMs, long clockAheadByMs)
    {
        if (absenceMs > 0)
            StartMeasuringAbsenceBySystemClock(lastPlayedAtMs, clockAheadByMs);
        foreach (var entity in ActiveAndExpiredEntities)
        {
            if (entity.DoubtfulTime is { } doubtfulTime)
                entity.EndsAtMs += doubtfulTime.AddAbsenceAndGetExpiryShiftMs(absenceMs);
        }
    }

    private void StartMeasuringAbsenceBySystemClock(long lastPlayedAtMs, long clockAheadByMs)
    {
        foreach (var entity in ActiveExpiringEntities.Where(entity => entity.EndsAtMs > lastPlayedAtMs))
            entity.DoubtfulTime ??= new()
            {
                Since = lastPlayedAtMs - clockAheadByMs,
                ClockAheadBy = clockAheadByMs,
                EndMovedBy = clockAheadByMs,
            };
    }

    /// <summary>Backs up everything that expires within two seconds. Called every second, before expired entities are removed.</summary>
    public void BackUpExpiringEntities()
    {
        var now = DateUtils.GetCurrentUnixMilliseconds();

        bool NeedsBackup(IExpiring entity)
        {
            var mayExpireByWrongClock = entity.DoubtfulTime != null;
            var isNearlyOver = entity.EndsAtMs > 0 && entity.EndsAtMs <= now + BackupTimeBeforeExpiryMs;
            return mayExpireByWrongClock && isNearlyOver;
        }

        if (!ActiveExpiringEntities.Any(NeedsBackup))
            return;
        var backups = save.ExpiryBackup ?? new();
        if (save.User.UnlimitedEnergyEntity is { Active: true } energy && NeedsBackup(energy))
            backups.UnlimitedEnergy = InMemorySaveCopier.CreateCopy(energy);
        foreach (var archiveTask in save.Inventory?.ArchiveTaskItems ?? [])
            if (archiveTask.IsActive() && NeedsBackup(archiveTask))
                BackUpArchiveTask(backups, archiveTask, now);
        if (save.BoardTask?.TimeLimitedTaskEntity is { } timeLimit && NeedsBackup(timeLimit))
            BackUpTimeLimitedTask(backups, timeLimit);
        if (save.User.PiggyBankEntity is { FullPiggyBankPopupEndTime: > 0 } safe && NeedsBackup(safe))
            backups.Safe = InMemorySaveCopier.CreateCopy(safe);
        if (save.GetShopEntity()?.StarterPackEntity is { StarterPackDisabled: false } pack && NeedsBackup(pack))
            backups.StarterPack = InMemorySaveCopier.CreateCopy(pack);
        save.ExpiryBackup = backups.IsEmpty ? null : backups;
    }

    private static void BackUpArchiveTask(ExpiredEntitiesBackup backups, InventoryEntity.ArchiveTaskEntity archiveTask, long now)
    {
        backups.Trades.RemoveAll(other => other.LinkId == archiveTask.LinkId || IsTooOldToRestore(other));
        backups.Trades.Add(InMemorySaveCopier.CreateCopy(archiveTask));

        bool IsTooOldToRestore(IExpiring entity) => entity.EndsAtMs + (entity.DoubtfulTime?.Milliseconds ?? 0) <= now;
    }

    private void BackUpTimeLimitedTask(ExpiredEntitiesBackup backups, TimeLimitedTaskEntity timeLimit)
    {
        var task = save.BoardTask.ActiveTasks.Find(task => task.BoardTaskType == BoardTaskType.TimeLimited);
        if (task == null)
            return;
        backups.Customer = InMemorySaveCopier.CreateCopy(task);
        backups.Hurry = InMemorySaveCopier.CreateCopy(timeLimit);
    }

    /// <summary>
    /// Restores everything that has not expired according to the corrected clock. The rest stays backed up, because a clock may be
    /// corrected in several steps.
    /// </summary>
    public void RestoreExpiredEntities()
    {
        if (save.ExpiryBackup is not { } backups)
            return;
        var now = DateUtils.GetCurrentUnixMilliseconds();
        if (backups.UnlimitedEnergy is { } energy && energy.EndsAtMs > now)
        {
            backups.UnlimitedEnergy = null;
            RestoreUnlimitedEnergy(energy, now);
        }
        RestoreArchiveTasks(backups, now);
        if (backups is { Customer: { } task, Hurry: { } timeLimit } && timeLimit.TaskEndTime > now)
        {
            backups.Customer = null;
            backups.Hurry = null;
            RestoreTimeLimitedTask(task, timeLimit);
        }
        if (backups.Safe is { } safe && safe.FullPiggyBankPopupEndTime > now)
        {
            backups.Safe = null;
            RestoreGemSafe(safe);
        }
        if (
            backups.StarterPack is { } starterPack
            && starterPack.StarterPackFinishTime > now
            && save.GetShopEntity()?.StarterPackEntity is { } expiredStarterPack
        )
        {
            backups.StarterPack = null;
            RestoreStarterPack(expiredStarterPack, starterPack);
        }
        if (backups.IsEmpty)
            save.ExpiryBackup = null;
    }

    private void RestoreArchiveTasks(ExpiredEntitiesBackup backups, long now)
    {
        foreach (var archiveTask in backups.Trades.FindAll(archiveTask => archiveTask.EndTimeSeconds * 1000 > now))
        {
            backups.Trades.Remove(archiveTask);
            save.Inventory.ArchiveTaskItems.RemoveAll(other => other.LinkId == archiveTask.LinkId);
            save.Inventory.ArchiveTaskItems.Add(archiveTask);
        }
    }

    private void RestoreUnlimitedEnergy(UnlimitedEnergyEntity backup, long now)
    {
        // The remaining time is added to unlimited energy that the player has got in the meantime.
        var current = save.User.UnlimitedEnergyEntity;
        if (current is not { Active: true })
            save.User.UnlimitedEnergyEntity = backup;
        else if (!IsUnchangedSinceBackup(current, backup))
            current.Duration += backup.EndsAtMs - now;
    }

    private static void RestoreStarterPack(StarterPackEntity starterPack, StarterPackEntity backup)
    {
        starterPack.StarterPackDisabled = false;
        starterPack.StarterPackFinishTime = backup.StarterPackFinishTime;
        starterPack.DoubtfulTime = backup.DoubtfulTime;
    }

    /// <summary>True if the entity is still the one that was backed up.</summary>
    private static bool IsUnchangedSinceBackup(IExpiring entity, IExpiring backup) =>
        entity.DoubtfulTime?.Since == backup.DoubtfulTime?.Since;

    /// <summary>Restores a task with a time limit, unless the player has a newer one. Only one such task can exist.</summary>
    private void RestoreTimeLimitedTask(CustomerTask task, TimeLimitedTaskEntity timeLimit)
    {
        if (save.BoardTask.HasActiveTaskOfType(BoardTaskType.TimeLimited))
            return;
        timeLimit.TaskStartTime = save.BoardTask.TimeLimitedTaskEntity?.TaskStartTime ?? timeLimit.TaskStartTime;
        save.BoardTask.TimeLimitedTaskEntity = timeLimit;
        save.BoardTask.ActiveTasks.Add(task);
    }

    private void RestoreGemSafe(PiggyBankEntity gemSafe)
    {
        if (IsUnchangedSinceBackup(save.User.PiggyBankEntity, gemSafe))
            return;
        // The restored safe is full. Gems saved since it expired are kept for the next safe.
        gemSafe.NextLevelPiggyBankGems = Math.Max(gemSafe.NextLevelPiggyBankGems, save.User.PiggyBankEntity.PiggyBankTotalGemCount);
        save.User.PiggyBankEntity = gemSafe;
    }
}
