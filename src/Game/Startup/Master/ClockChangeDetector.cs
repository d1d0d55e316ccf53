using System.Globalization;

namespace RibbonRoom;

/// <summary>
/// Notices when the computer's clock is set back, and when that is undone: the machine's uptime goes on whatever is done to the clock.
/// A clock that is set ahead counts as time that has passed, because from a closed game the two look the same.
/// </summary>
internal sealed class ClockChangeDetector
{
    // The network corrects a clock by small steps all the time.
    private const double ToleranceSeconds = 5;

    // Between two runs they add up.
    private const double MaxDriftSeconds = 60;

    private DateTime _lastClockTime = Device.UtcNow;
    private double _lastUptimeSeconds = Device.SystemUptime;
    private long _testerClockOffsetSeconds = DateUtils.LocalDateOffsetSeconds;
    private double _setBackSeconds;

    // Who takes this back has put the clock right.
    private double _setAheadSeconds;

    // By the clock, and by how much of that it went on while the computer was off or by being set.
    private double _secondsSinceLastRun;
    private double _unverifiedSeconds;

    public bool IsClockSetBack => _setBackSeconds >= ToleranceSeconds;

    /// <summary>By how many seconds the clock is ahead, if it was right at first; below 0 when it is behind.</summary>
    public double ClockAheadSeconds => _setAheadSeconds - _setBackSeconds;

    /// <summary>What the next run has to know to notice that the clock was set in between.</summary>
    public string SavedState =>
        string.Create(
            CultureInfo.InvariantCulture,
            $"{ClockAheadSeconds:0} {_lastClockTime.Ticks / TimeSpan.TicksPerSecond} {_lastUptimeSeconds:0} {Device.ComputerHash}"
        );

    /// <summary>By how many seconds the clock was set ahead at the last look.</summary>
    public double SetAheadSecondsAtLastCheck { get; private set; }

    /// <summary>By how many seconds the clock was set since the last look: below 0 when it was set back, above 0 when that was undone.</summary>
    public double DetectClockChange()
    {
        var uptimeSeconds = Device.SystemUptime;
        var clockTime = Device.UtcNow;
        var uptimePassed = uptimeSeconds - _lastUptimeSeconds;
        var clockSetBySeconds = (clockTime - _lastClockTime).TotalSeconds - uptimePassed;
        _lastClockTime = clockTime;
        _lastUptimeSeconds = uptimeSeconds;

        var setAheadSeconds = clockSetBySeconds - _setBackSeconds;
        SetAheadSecondsAtLastCheck = setAheadSeconds > ToleranceSeconds ? setAheadSeconds : 0;
        _setAheadSeconds += SetAheadSecondsAtLastCheck;
        return UpdateSetBackSeconds(clockSetBySeconds) + UpdateTesterClockOffset();
    }

    /// <summary>As <see cref="DetectClockChange"/>, with what the last run has left.</summary>
    public double DetectChangeSinceLastRun(string savedState)
    {
        SetAheadSecondsAtLastCheck = 0;
        _setBackSeconds = 0;
        _setAheadSeconds = 0;
        _secondsSinceLastRun = 0;
        _unverifiedSeconds = 0;
        // Where the player's files have moved to another computer, its uptime may say anything.
        if (
            savedState.Split(' ') is not [var savedAheadBy, var savedClock, var savedUptime, var computer]
            || computer != Device.ComputerHash
        )
            return 0;

        var aheadBySeconds = ParseSeconds(savedAheadBy);
        _secondsSinceLastRun = _lastClockTime.Ticks / TimeSpan.TicksPerSecond - ParseSeconds(savedClock);
        var uptimePassed = Math.Max(0, _lastUptimeSeconds - ParseSeconds(savedUptime));
        var clockSetBySeconds = _secondsSinceLastRun - uptimePassed;
        _setBackSeconds = Math.Max(0, -aheadBySeconds);
        _setAheadSeconds = Math.Max(0, aheadBySeconds);
        _unverifiedSeconds = clockSetBySeconds;
        if (!IsClockSetBack && clockSetBySeconds > -MaxDriftSeconds)
            return 0;

        // Who puts a clock right sets it by just as much. Less is time in which the computer was off.
        var isPutRight = Math.Abs(clockSetBySeconds - _setBackSeconds) < MaxDriftSeconds;
        if (isPutRight || clockSetBySeconds < MaxDriftSeconds)
        {
            var putRightBySeconds = UpdateSetBackSeconds(clockSetBySeconds);
            _secondsSinceLastRun -= putRightBySeconds;
            _unverifiedSeconds -= putRightBySeconds;
            return putRightBySeconds;
        }
        // More may be both. So it counts as time that has passed, but what that would end goes on.
        if (clockSetBySeconds > _setBackSeconds)
        {
            SetAheadSecondsAtLastCheck = _setBackSeconds;
            _setBackSeconds = 0;
            _unverifiedSeconds -= SetAheadSecondsAtLastCheck;
        }
        return 0;

        static double ParseSeconds(string text) => double.TryParse(text, CultureInfo.InvariantCulture, out var seconds) ? seconds : 0;
    }

    /// <summary>For how many milliseconds since then only the clock speaks: the computer was off, or the clock ran ahead.</summary>
    public long GetUnverifiedMilliseconds(long lastPlayedAt)
    {
        var secondsAway = (DateUtils.GetCurrentMilliseconds() - lastPlayedAt) / 1000.0;
        // The record may come from another device. This one knows nothing of the time before its last run.
        var secondsBeforeLastRun = Math.Max(0, secondsAway - _secondsSinceLastRun);
        var unverifiedSeconds = Math.Min(secondsAway, _unverifiedSeconds + secondsBeforeLastRun);
        return unverifiedSeconds < MaxDriftSeconds ? 0 : (long)(unverifiedSeconds * 1000);
    }

    /// <summary>As <see cref="DetectClockChange"/>, for a record that was last played on another run or device.</summary>
    public double DetectChangeSinceSave(long lastPlayedAt) =>
        UpdateSetBackSeconds(Math.Min(0, (DateUtils.GetCurrentMilliseconds() - lastPlayedAt) / 1000.0));

    /// <summary>A tester who shifts the game's clock wants time to pass, each time anew.</summary>
    private double UpdateTesterClockOffset()
    {
        var previousAheadSeconds = Math.Max(0, _testerClockOffsetSeconds);
        _testerClockOffsetSeconds = DateUtils.LocalDateOffsetSeconds;
        var aheadSeconds = Math.Max(0, _testerClockOffsetSeconds);
        return Math.Min(0, aheadSeconds - previousAheadSeconds);
    }

    private double UpdateSetBackSeconds(double changeSeconds)
    {
        changeSeconds = Math.Min(changeSeconds, _setBackSeconds);
        if (Math.Abs(changeSeconds) < ToleranceSeconds)
            return 0;
        _setBackSeconds -= changeSeconds;
        return changeSeconds;
    }
}
