namespace RibbonRoom;

/// <summary>Something that the player loses when its time is over.</summary>
public interface IExpiring
{
    /// <summary>The end time in Unix milliseconds, or 0 while the period is not running.</summary>
    long EndsAt { get; set; }

    UnverifiedTime? DoubtfulTime { get; set; }
}

/// <summary>
/// The part of a period that passed while the game was closed and the computer off. Only the system clock can tell how long that was. If
/// the clock was ahead and is later set back, the player gets this time back. If the clock is then set ahead again, the time counts as
/// passed again.
/// </summary>
public class UnverifiedTime
{
    /// <summary>The start of the unverified time, according to a correct clock.</summary>
    public long Since;
    public long Milliseconds;

    /// <summary>
    /// How far the clock is ahead, according to all detected changes. A negative value means that the clock is behind, or that an
    /// undetected error of the clock was corrected.
    /// </summary>
    public long ClockAheadBy;
    public long EndMovedBy;

    /// <summary>
    /// Returns by how much the end must move when the clock is set. If the end moves as far as the clock, the remaining time stays the
    /// same.
    /// </summary>
    public long ApplyClockChangeAndGetEndShift(long clockChangeMs)
    {
        ClockAheadBy += clockChangeMs;
        // If the clock shows an earlier time than <c>Since</c>, it is certainly behind, and no time is given back.
        var givenBack = DateUtils.GetCurrentUnixMilliseconds() >= Since ? Math.Clamp(-ClockAheadBy, 0, Milliseconds) : 0;
        var before = EndMovedBy;
        EndMovedBy = ClockAheadBy + givenBack;
        return EndMovedBy - before;
    }

    /// <summary>Returns by how much the end must move, because more time may be given back now.</summary>
    public long AddUnverifiedTimeAndGetEndShift(long milliseconds)
    {
        Milliseconds += milliseconds;
        return ApplyClockChangeAndGetEndShift(0);
    }
}
