namespace RibbonRoom;

public partial class PlayerSave
{
    /// <summary>What has expired. <see cref="SavedTimers"/> restores it if it expired only because the clock was wrong.</summary>
    [JsonProperty("RunOut")]
    public ExpiredEntitiesBackup? ExpiryBackup;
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

    internal IEnumerable<IExpiring> ExpiredEntities => SavedTimers.FindExpiringEntities(this);

    internal bool IsEmpty => !ExpiredEntities.Any();

    /// <summary>Removes the backup of a timed task that the player has completed after all.</summary>
    internal void RemoveCompletedTimeLimitedTask(TimeLimitedTaskEntity? completed)
    {
        if (Hurry?.TaskEndTime == completed?.TaskEndTime)
            Customer = null;
    }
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
    [SavedTime(SavedTimeKind.CorrectedByOwner)]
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
