namespace RibbonRoom.Model;

/// <summary>Something that she loses when its time is over.</summary>
public interface IRunsOut
{
    /// <summary>In milliseconds; 0 while it does not run.</summary>
    long EndsAt { get; set; }

    DoubtfulTime? DoubtfulTime { get; set; }
}

/// <summary>
/// How much of something's time has run only by the clock, while the game was closed and the computer off. If the clock ran ahead, it is set back
/// some day, and that time is there again; if it is then set ahead, the time is over again.
/// </summary>
public class DoubtfulTime
{
    public long Since;
    public long Milliseconds;
    public long ClockSetBy;
    public long EndMovedBy;

    /// <summary>Answers by how much the end moves with a clock that is set. The further it moves, the less is won or lost.</summary>
    public long Follow(long milliseconds)
    {
        ClockSetBy += milliseconds;
        // A clock that is further back than then did not run ahead: all that is left stays as long as it is.
        var won = DateUtils.CurrentMillisecond() >= Since ? Math.Clamp(-ClockSetBy, 0, Milliseconds) : 0;
        var before = EndMovedBy;
        EndMovedBy = ClockSetBy + won;
        return EndMovedBy - before;
    }

    public void Add(long milliseconds)
    {
        // Not while the clock is further back than it ran ahead, but for seconds that get lost.
        if (EndMovedBy > -60_000)
            Milliseconds += milliseconds;
    }
}
