namespace RibbonRoom;

/// <summary>Something that she loses when its time is over.</summary>
public interface IExpiring
{
    /// <summary>In milliseconds; 0 while it does not run.</summary>
    long EndsAt { get; set; }

    UnverifiedTime? DoubtfulTime { get; set; }
}

/// <summary>
/// How much of something's time has run only by the clock, while the game was closed and the computer off. If the clock ran ahead, it is set back
/// some day, and that time is there again; if it is then set ahead, the time is over again.
/// </summary>
public class UnverifiedTime
{
    /// <summary>When the doubt began, by a clock that is right.</summary>
    public long Since;
    public long Milliseconds;

    /// <summary>By all that was seen of it. Below 0 it is behind, or it ran ahead unseen and is right again.</summary>
    public long ClockAheadBy;
    public long EndMovedBy;

    /// <summary>Answers by how much the end moves with a clock that is set. Where it moves as far, what is left stays as long as it is.</summary>
    public long ApplyClockChange(long milliseconds)
    {
        ClockAheadBy += milliseconds;
        // A clock that is further back than then is behind for certain.
        var givenBack = DateUtils.GetCurrentMilliseconds() >= Since ? Math.Clamp(-ClockAheadBy, 0, Milliseconds) : 0;
        var before = EndMovedBy;
        EndMovedBy = ClockAheadBy + givenBack;
        return EndMovedBy - before;
    }

    /// <summary>Answers by how much the end moves: more may be given back now.</summary>
    public long AddUnverifiedMilliseconds(long milliseconds)
    {
        Milliseconds += milliseconds;
        return ApplyClockChange(0);
    }
}
