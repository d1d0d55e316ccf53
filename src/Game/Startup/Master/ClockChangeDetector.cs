using System.Globalization;

namespace RibbonRoom;

/// <summary>
/// Compares the system clock with the system uptime, to detect when the clock is set back and when this is undone. A clock that is set
/// ahead counts as passed time, because the two look the same to a closed game.
/// </summary>
internal sealed class ClockChangeDetector
{
    // Time synchronization corrects the clock by small steps all the time.
    private const double MinDetectedChangeSeconds = 5;

    // Small corrections add up between two runs of the program.
    private const double MaxDriftSeconds = 60;

    private DateTime _lastClockTime = Device.UtcNow;
    private double _lastUptimeSeconds = Device.SystemUptime;
    private long _testerClockOffsetSeconds = DateUtils.TesterClockOffsetSeconds;
    private double _secondsSetBack;

    // The sum of all steps by which the clock was set ahead. Setting it back only increases _setBackSeconds.
    private double _secondsSetAhead;

    // The seconds since the last run, measured by the system clock. During the unverified seconds, the computer was off or the clock was
    // set.
    private double _secondsSinceLastSession;
    private double _unverifiedAbsenceSeconds;

    public bool IsClockSetBack => _secondsSetBack >= MinDetectedChangeSeconds;

    /// <summary>How many seconds the clock is ahead, assuming that it was right at first; negative if it is behind.</summary>
    public double ClockAheadSeconds => _secondsSetAhead - _secondsSetBack;

    /// <summary>The state from which the next run can detect that the clock was set in between.</summary>
    public string ClockStateToSave =>
        string.Create(
            CultureInfo.InvariantCulture,
            $"{ClockAheadSeconds:0} {_lastClockTime.Ticks / TimeSpan.TicksPerSecond} {_lastUptimeSeconds:0} {Device.ComputerHash}"
        );

    /// <summary>How many seconds the clock was set ahead, as found by the last check.</summary>
    public double SecondsSetAheadAtLastCheck { get; private set; }

    /// <summary>
    /// Returns by how many seconds the clock was set since the last check: negative if it was set back, positive if that was undone.
    /// </summary>
    public double MeasureClockChangeSinceLastCheck()
    {
        var uptimeSeconds = Device.SystemUptime;
        var clockTime = Device.UtcNow;
        var uptimePassed = uptimeSeconds - _lastUptimeSeconds;
        var clockSetBySeconds = (clockTime - _lastClockTime).TotalSeconds - uptimePassed;
        _lastClockTime = clockTime;
        _lastUptimeSeconds = uptimeSeconds;

        var secondsBeyondUndoneSetBack = clockSetBySeconds - _secondsSetBack;
        var isSetAhead = secondsBeyondUndoneSetBack > MinDetectedChangeSeconds;
        SecondsSetAheadAtLastCheck = isSetAhead ? secondsBeyondUndoneSetBack : 0;
        _secondsSetAhead += SecondsSetAheadAtLastCheck;
        return UpdateSecondsSetBack(clockSetBySeconds) + UpdateTesterClockOffset();
    }

    /// <summary>Like <see cref="MeasureClockChangeSinceLastCheck"/>, but compares with the state that the last run saved.</summary>
    public double MeasureClockChangeSinceLastSession(string savedState)
    {
        ResetMeasurements();
        // The uptimes can only be compared on the same computer, and the save files may come from another one.
        if (
            savedState.Split(' ') is not [var savedAheadBy, var savedClock, var savedUptime, var computer]
            || computer != Device.ComputerHash
        )
            return 0;

        var aheadBySeconds = ParseSeconds(savedAheadBy);
        _secondsSinceLastSession = _lastClockTime.Ticks / TimeSpan.TicksPerSecond - ParseSeconds(savedClock);
        var uptimePassed = Math.Max(0, _lastUptimeSeconds - ParseSeconds(savedUptime));
        var clockSetBySeconds = _secondsSinceLastSession - uptimePassed;
        _secondsSetBack = Math.Max(0, -aheadBySeconds);
        _secondsSetAhead = Math.Max(0, aheadBySeconds);
        _unverifiedAbsenceSeconds = clockSetBySeconds;
        return CountClockChangeSinceLastSession(clockSetBySeconds);

        static double ParseSeconds(string text) => double.TryParse(text, CultureInfo.InvariantCulture, out var seconds) ? seconds : 0;
    }

    private double CountClockChangeSinceLastSession(double clockSetBySeconds)
    {
        var isClockRight = !IsClockSetBack && clockSetBySeconds > -MaxDriftSeconds;
        if (isClockRight)
            return 0;

        // If the clock moved ahead by as much as it had been set back, the change was undone. A smaller step ahead is time in which the
        // computer was off.
        var isSetBackUndone = Math.Abs(clockSetBySeconds - _secondsSetBack) < MaxDriftSeconds;
        var isStepForward = clockSetBySeconds >= MaxDriftSeconds;
        if (isSetBackUndone || !isStepForward)
        {
            var countedChangeSeconds = UpdateSecondsSetBack(clockSetBySeconds);
            _secondsSinceLastSession -= countedChangeSeconds;
            _unverifiedAbsenceSeconds -= countedChangeSeconds;
            return countedChangeSeconds;
        }
        // A larger step may contain both the undone change and time in which the computer was off. All of it counts as passed time, but
        // nothing expires because of the part that may be the undone change.
        var mayIncludeUndoneSetBack = clockSetBySeconds > _secondsSetBack;
        if (mayIncludeUndoneSetBack)
        {
            SecondsSetAheadAtLastCheck = _secondsSetBack;
            _secondsSetBack = 0;
            _unverifiedAbsenceSeconds -= SecondsSetAheadAtLastCheck;
        }
        return 0;
    }

    private void ResetMeasurements()
    {
        SecondsSetAheadAtLastCheck = 0;
        _secondsSetBack = 0;
        _secondsSetAhead = 0;
        _secondsSinceLastSession = 0;
        _unverifiedAbsenceSeconds = 0;
    }

    /// <summary>
    /// Returns how many milliseconds since <paramref name="lastPlayedAt"/> are known from the clock alone, because the computer was off or
    /// the clock ran ahead.
    /// </summary>
    public long GetUnverifiedAbsenceMs(long lastPlayedAt)
    {
        var secondsAway = (DateUtils.GetCurrentUnixMilliseconds() - lastPlayedAt) / 1000.0;
        // The save may come from another device. This computer can't verify any time before its own last run.
        var secondsBeforeLastRun = Math.Max(0, secondsAway - _secondsSinceLastSession);
        var unverifiedSeconds = Math.Min(secondsAway, _unverifiedAbsenceSeconds + secondsBeforeLastRun);
        return unverifiedSeconds < MaxDriftSeconds ? 0 : (long)(unverifiedSeconds * 1000);
    }

    /// <summary>Like <see cref="MeasureClockChangeSinceLastCheck"/>, for a save that was last played in another run or on another device.</summary>
    public double MeasureClockChangeSinceSave(long lastPlayedAt) =>
        UpdateSecondsSetBack(Math.Min(0, (DateUtils.GetCurrentUnixMilliseconds() - lastPlayedAt) / 1000.0));

    /// <summary>
    /// Returns a negative number when a tester takes back a shift of the game's clock. Returns 0 when a tester shifts the clock ahead,
    /// because testers want each such shift to count as passed time.
    /// </summary>
    private double UpdateTesterClockOffset()
    {
        var previousAheadSeconds = Math.Max(0, _testerClockOffsetSeconds);
        _testerClockOffsetSeconds = DateUtils.TesterClockOffsetSeconds;
        var aheadSeconds = Math.Max(0, _testerClockOffsetSeconds);
        return Math.Min(0, aheadSeconds - previousAheadSeconds);
    }

    /// <summary>Updates how far the clock is set back. Returns the part of the change that counts, or 0 for a small correction.</summary>
    private double UpdateSecondsSetBack(double changeSeconds)
    {
        changeSeconds = Math.Min(changeSeconds, _secondsSetBack);
        if (Math.Abs(changeSeconds) < MinDetectedChangeSeconds)
            return 0;
        _secondsSetBack -= changeSeconds;
        return changeSeconds;
    }
}
