namespace RibbonRoom;

// Backs up offers, tasks and rewards that expire, and restores them if they expired only because the clock was wrong. The game may notice
// this error only when the clock is corrected.
public partial class PlayerSave
{
    private const long BackupTimeBeforeExpiryMs = 2000;
    public ExpiredEntitiesBackup? RunOut;

    private IEnumerable<IExpiring> ActiveExpiringEntities =>
        new IExpiring?[]
        {
            User.UnlimitedEnergyEntity,
            GetShopEntity()?.StarterPackEntity,
            User.PiggyBankEntity,
            BoardTask?.TimeLimitedTaskEntity,
        }
            .Concat(Inventory?.ArchiveTaskItems ?? [])
            .OfType<IExpiring>()
            .Where(entity => entity.EndsAtMs > 0);

    private IEnumerable<IExpiring> ActiveAndExpiredEntities => ActiveExpiringEntities.Concat(RunOut?.ExpiredEntities ?? []);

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
        var backups = RunOut ?? new();
        if (User.UnlimitedEnergyEntity is { Active: true } energy && NeedsBackup(energy))
            backups.UnlimitedEnergy = InMemorySaveCopier.CreateCopy(energy);
        foreach (var archiveTask in Inventory?.ArchiveTaskItems ?? [])
            if (archiveTask.IsActive() && NeedsBackup(archiveTask))
                BackUpArchiveTask(backups, archiveTask, now);
        if (BoardTask?.TimeLimitedTaskEntity is { } timeLimit && NeedsBackup(timeLimit))
            BackUpTimeLimitedTask(backups, timeLimit);
        if (User.PiggyBankEntity is { FullPiggyBankPopupEndTime: > 0 } safe && NeedsBackup(safe))
            backups.Safe = InMemorySaveCopier.CreateCopy(safe);
        if (GetShopEntity()?.StarterPackEntity is { StarterPackDisabled: false } pack && NeedsBackup(pack))
            backups.StarterPack = InMemorySaveCopier.CreateCopy(pack);
        RunOut = backups.IsEmpty ? null : backups;
    }

    private static void BackUpArchiveTask(ExpiredEntitiesBackup backups, InventoryEntity.ArchiveTaskEntity archiveTask, long now)
    {
        backups.Trades.RemoveAll(other => other.LinkId == archiveTask.LinkId || IsTooOldToRestore(other));
        backups.Trades.Add(InMemorySaveCopier.CreateCopy(archiveTask));

        bool IsTooOldToRestore(IExpiring entity) => entity.EndsAtMs + (entity.DoubtfulTime?.Milliseconds ?? 0) <= now;
    }

    private void BackUpTimeLimitedTask(ExpiredEntitiesBackup backups, TimeLimitedTaskEntity timeLimit)
    {
        var task = BoardTask.ActiveTasks.Find(task => task.BoardTaskType == BoardTaskType.TimeLimited);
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
        if (RunOut is not { } backups)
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
            && GetShopEntity()?.StarterPackEntity is { } expiredStarterPack
        )
        {
            backups.StarterPack = null;
            RestoreStarterPack(expiredStarterPack, starterPack);
        }
        if (backups.IsEmpty)
            RunOut = null;
    }

    private void RestoreArchiveTasks(ExpiredEntitiesBackup backups, long now)
    {
        foreach (var archiveTask in backups.Trades.FindAll(archiveTask => archiveTask.EndTimeSeconds * 1000 > now))
        {
            backups.Trades.Remove(archiveTask);
            Inventory.ArchiveTaskItems.RemoveAll(other => other.LinkId == archiveTask.LinkId);
            Inventory.ArchiveTaskItems.Add(archiveTask);
        }
    }

    private void RestoreUnlimitedEnergy(UnlimitedEnergyEntity backup, long now)
    {
        // The remaining time is added to unlimited energy that the player has got in the meantime.
        var current = User.UnlimitedEnergyEntity;
        if (current is not { Active: true })
            User.UnlimitedEnergyEntity = backup;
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
        if (BoardTask.HasActiveTaskOfType(BoardTaskType.TimeLimited))
            return;
        timeLimit.TaskStartTime = BoardTask.TimeLimitedTaskEntity?.TaskStartTime ?? timeLimit.TaskStartTime;
        BoardTask.TimeLimitedTaskEntity = timeLimit;
        BoardTask.ActiveTasks.Add(task);
    }

    private void RestoreGemSafe(PiggyBankEntity gemSafe)
    {
        if (IsUnchangedSinceBackup(User.PiggyBankEntity, gemSafe))
            return;
        // The restored safe is full. Gems saved since it expired are kept for the next safe.
        gemSafe.NextLevelPiggyBankGems = Math.Max(gemSafe.NextLevelPiggyBankGems, User.PiggyBankEntity.PiggyBankTotalGemCount);
        User.PiggyBankEntity = gemSafe;
    }
}

/// <summary>Backups of what expired while the clock may have been ahead.</summary>
public class ExpiredEntitiesBackup
{
    public UnlimitedEnergyEntity? UnlimitedEnergy;
    public List<InventoryEntity.ArchiveTaskEntity> Trades = [];
    public CustomerTask? Customer;
    public TimeLimitedTaskEntity? Hurry;
    public PiggyBankEntity? Safe;
    public StarterPackEntity? StarterPack;

    internal IEnumerable<IExpiring> ExpiredEntities =>
        new IExpiring?[] { UnlimitedEnergy, Hurry, Safe, StarterPack }
            .Concat(Trades)
            .OfType<IExpiring>();

    internal bool IsEmpty => !ExpiredEntities.Any();
}

/// <summary>Something that belongs to the player for a limited time, such as an offer or unlimited energy.</summary>
public interface IExpiring
{
    /// <summary>The end time in Unix milliseconds, or 0 while the period is not running.</summary>
    long EndsAtMs { get; set; }

    AbsenceMeasuredBySystemClock? DoubtfulTime { get; set; }
}

/// <summary>
/// The part of a period that passed while the game was closed and the computer was off. Only the system clock shows how long this was. If
/// the clock is later set back, it was probably ahead, so the player gets this time back.
/// </summary>
public class AbsenceMeasuredBySystemClock
{
    /// <summary>The start of the time that only the system clock has measured, according to a correct clock.</summary>
    public long Since;
    public long Milliseconds;

    /// <summary>
    /// The milliseconds by which the clock is ahead, calculated from all detected changes. A negative value means that the clock is behind
    /// or was corrected.
    /// </summary>
    public long ClockAheadBy;
    public long EndMovedBy;

    /// <summary>Returns by how much the end time must be moved after the clock was changed.</summary>
    public long ApplyClockChangeAndGetExpiryShiftMs(long clockChangeMs)
    {
        ClockAheadBy += clockChangeMs;
        // If the clock shows a time before Since, it is certainly behind. Then no time is given back.
        var givenBack = DateUtils.GetCurrentUnixMilliseconds() >= Since ? Math.Clamp(-ClockAheadBy, 0, Milliseconds) : 0;
        var before = EndMovedBy;
        EndMovedBy = ClockAheadBy + givenBack;
        return EndMovedBy - before;
    }

    /// <summary>
    /// Adds time that only the system clock has measured. Returns by how much the end time must be moved, because some of this time may be
    /// given back at once.
    /// </summary>
    public long AddAbsenceAndGetExpiryShiftMs(long milliseconds)
    {
        Milliseconds += milliseconds;
        return ApplyClockChangeAndGetExpiryShiftMs(0);
    }
}
