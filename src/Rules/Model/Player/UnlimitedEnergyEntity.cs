namespace RibbonRoom;

/// <summary>A period in which taps cost no energy.</summary>
public class UnlimitedEnergyEntity : IExpiring
{
    public bool Active;

    /// <summary>
    /// The start time in Unix milliseconds. While the countdown is paused, it is 0 or negative, and its absolute value is the time before
    /// the pause.
    /// </summary>
    [SavedTime(SavedTimeKind.CorrectedByOwner)]
    public long StartedTimeStampMs;

    /// <summary>The total length of the period in milliseconds.</summary>
    public long Duration;

    public AbsenceMeasuredBySystemClock? DoubtfulTime { get; set; }

    internal long EndsAtMs => StartedTimeStampMs + Duration;

    long IExpiring.EndsAtMs
    {
        get => Active && !IsPaused() ? EndsAtMs : 0;
        set => StartedTimeStampMs = value - Duration;
    }

    public bool IsPaused() => StartedTimeStampMs <= 0;

    /// <summary>True if the whole period has been used, also if the countdown is paused now.</summary>
    internal bool IsUsedUp(long nowMs) => Active && EndsAtMs <= (IsPaused() ? 0 : nowMs);

    /// <summary>Pauses or resumes the countdown. Returns true if anything has changed.</summary>
    public bool TrySetPaused(bool isPaused)
    {
        if (!Active || isPaused == IsPaused())
            return false;
        var now = DateUtils.GetCurrentUnixMilliseconds();
        StartedTimeStampMs = isPaused ? Math.Min(0, StartedTimeStampMs - now) : StartedTimeStampMs + now;
        return true;
    }
}
