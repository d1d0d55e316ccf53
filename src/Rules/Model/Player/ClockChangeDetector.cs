using System.Globalization;

namespace RibbonRoom;

/// <summary>
/// Compares the system clock with the system uptime to detect when the clock was set back, and when it was corrected again. If the clock is
/// set ahead, this counts as passed time.
/// </summary>
internal sealed class ClockChangeDetector
{
    // Smaller changes are ignored while the game runs, because time synchronization constantly makes small corrections.
    private const double MinDetectedChangeSeconds = 5;

    // The limit for changes between two runs of the program. It is higher, because the small corrections add up.
    private const double MaxDriftSeconds = 60;

    private DateTime _clockAtLastCheck = Device.UtcNow;
    private double _uptimeAtLastCheck = Device.SystemUptimeSeconds;
    private long _testerClockOffsetSeconds = DateUtils.TesterClockOffsetSeconds;
    private double _secondsSetBack;

    // The sum of all steps by which the clock was set ahead. If the clock is set back, this value stays the same and _secondsSetBack
    // increases instead.
    private double _secondsSetAhead;

    // The seconds since the last run of the program according to the system clock, and how many of them the system uptime does not confirm.
    private double _secondsSinceLastSessionByClock;
    private double _absenceSecondsMeasuredBySystemClock;

    public bool IsClockSetBack => _secondsSetBack >= MinDetectedChangeSeconds;

    /// <summary>
    /// How many seconds the clock is ahead of the real time, assuming that it was right at first. Negative if it is behind.
    /// </summary>
    public double ClockAheadSeconds => _secondsSetAhead - _secondsSetBack;

    /// <summary>The next run of the program uses this text to detect whether the clock was changed in between.</summary>
    public string ClockStateToSave =>
        string.Create(
            CultureInfo.InvariantCulture,
            $"{ClockAheadSeconds:0} {_clockAtLastCheck.Ticks / TimeSpan.TicksPerSecond} {_uptimeAtLastCheck:0} {Device.ComputerNameHash}"
        );

    /// <summary>How many seconds the clock was set ahead, as found by the last check.</summary>
    public double SecondsSetAheadAtLastCheck { get; private set; }

    /// <summary>
    /// Returns by how many seconds the clock was changed since the last check. The value is negative if the clock was set back.
    /// </summary>
    public double MeasureClockChangeSinceLastCheck()
    {
        var clockSetBySeconds = MeasureClockDriftSecondsSinceLastCheck();
        UpdateSecondsSetAhead(clockSetBySeconds);
        return UpdateSecondsSetBack(clockSetBySeconds) + UpdateTesterClockAndGetSecondsTurnedBack();
    }

    private double MeasureClockDriftSecondsSinceLastCheck()
    {
        var uptimeSeconds = Device.SystemUptimeSeconds;
        var clockTime = Device.UtcNow;
        var uptimePassed = uptimeSeconds - _uptimeAtLastCheck;
        var clockPassed = (clockTime - _clockAtLastCheck).TotalSeconds;
        _clockAtLastCheck = clockTime;
        _uptimeAtLastCheck = uptimeSeconds;
        return clockPassed - uptimePassed;
    }

    private void UpdateSecondsSetAhead(double clockChangeSeconds)
    {
        var secondsBeyondUndoneSetBack = clockChangeSeconds - _secondsSetBack;
        var isSetAhead = secondsBeyondUndoneSetBack > MinDetectedChangeSeconds;
        SecondsSetAheadAtLastCheck = isSetAhead ? secondsBeyondUndoneSetBack : 0;
        _secondsSetAhead += SecondsSetAheadAtLastCheck;
    }

    /// <summary>Like <see cref="MeasureClockChangeSinceLastCheck"/>, but compares the clock with the saved state of the last run.</summary>
    public double MeasureClockChangeSinceLastSession(string savedState)
    {
        ResetMeasuredChanges();
        // Ignores the saved state of another computer, because the uptimes of two computers can't be compared.
        if (
            savedState.Split(' ') is not [var savedAheadBy, var savedClock, var savedUptime, var computer]
            || computer != Device.ComputerNameHash
        )
            return 0;

        var aheadBySeconds = ParseSeconds(savedAheadBy);
        _secondsSetBack = Math.Max(0, -aheadBySeconds);
        _secondsSetAhead = Math.Max(0, aheadBySeconds);

        var clockPassed = _clockAtLastCheck.Ticks / TimeSpan.TicksPerSecond - ParseSeconds(savedClock);
        var uptimePassed = Math.Max(0, _uptimeAtLastCheck - ParseSeconds(savedUptime));
        var absenceOrClockChangeSeconds = clockPassed - uptimePassed;
        _secondsSinceLastSessionByClock = clockPassed;
        _absenceSecondsMeasuredBySystemClock = absenceOrClockChangeSeconds;
        return ExtractClockChangeSeconds(absenceOrClockChangeSeconds);

        static double ParseSeconds(string text) => double.TryParse(text, CultureInfo.InvariantCulture, out var seconds) ? seconds : 0;
    }

    private double ExtractClockChangeSeconds(double absenceOrClockChangeSeconds)
    {
        var wasClockNeverSetBack = !IsClockSetBack && absenceOrClockChangeSeconds > -MaxDriftSeconds;
        if (wasClockNeverSetBack)
            return 0;

        // The clock was changed if it was set back further, or if it moved ahead by exactly the time by which it had been set back, which
        // corrects it. Any other step ahead counts as time in which the computer was off.
        var isSetBackFurtherOrUnchanged = absenceOrClockChangeSeconds < MaxDriftSeconds;
        var isSetBackUndone = Math.Abs(absenceOrClockChangeSeconds - _secondsSetBack) < MaxDriftSeconds;
        if (isSetBackFurtherOrUnchanged || isSetBackUndone)
            return SubtractClockChangeFromAbsence(absenceOrClockChangeSeconds);

        var mayAbsenceIncludeCorrection = absenceOrClockChangeSeconds > _secondsSetBack;
        if (mayAbsenceIncludeCorrection)
            TreatCorrectionAsClockSetAhead();
        return 0;
    }

    private double SubtractClockChangeFromAbsence(double clockChangeSeconds)
    {
        var countedChangeSeconds = UpdateSecondsSetBack(clockChangeSeconds);
        _secondsSinceLastSessionByClock -= countedChangeSeconds;
        _absenceSecondsMeasuredBySystemClock -= countedChangeSeconds;
        return countedChangeSeconds;
    }

    // Called if the clock moved ahead by more than it had been set back. The whole step counts as passed time. Part of the step may only
    // correct the clock, so expiry times are extended by this part.
    private void TreatCorrectionAsClockSetAhead()
    {
        SecondsSetAheadAtLastCheck = _secondsSetBack;
        _secondsSetBack = 0;
        _absenceSecondsMeasuredBySystemClock -= SecondsSetAheadAtLastCheck;
    }

    private void ResetMeasuredChanges()
    {
        SecondsSetAheadAtLastCheck = 0;
        _secondsSetBack = 0;
        _secondsSetAhead = 0;
        _secondsSinceLastSessionByClock = 0;
        _absenceSecondsMeasuredBySystemClock = 0;
    }

    /// <summary>
    /// Returns how many milliseconds since <paramref name="lastPlayedAt"/> may not really have passed. The computer may have been off, or
    /// the clock may have been set ahead.
    /// </summary>
    public long GetAbsenceMsMeasuredBySystemClock(long lastPlayedAt)
    {
        var secondsAway = (DateUtils.GetCurrentUnixMilliseconds() - lastPlayedAt) / 1000.0;
        // The time between lastPlayedAt and the last run on this computer can't be verified either.
        var secondsBeforeLastRun = Math.Max(0, secondsAway - _secondsSinceLastSessionByClock);
        var absenceSeconds = Math.Min(secondsAway, _absenceSecondsMeasuredBySystemClock + secondsBeforeLastRun);
        return absenceSeconds < MaxDriftSeconds ? 0 : (long)(absenceSeconds * 1000);
    }

    /// <summary>
    /// Like <see cref="MeasureClockChangeSinceLastCheck"/>, but compares the clock with the time at which the save was last played, in
    /// another run or on another device.
    /// </summary>
    public double MeasureClockChangeSinceSave(long lastPlayedAt) =>
        UpdateSecondsSetBack(Math.Min(0, (DateUtils.GetCurrentUnixMilliseconds() - lastPlayedAt) / 1000.0));

    /// <summary>
    /// Returns by how many seconds a tester has turned the game's clock back after setting it ahead, as a negative number. Returns 0 if the
    /// tester has set it ahead, because this should count as passed time.
    /// </summary>
    private double UpdateTesterClockAndGetSecondsTurnedBack()
    {
        var previousAheadSeconds = Math.Max(0, _testerClockOffsetSeconds);
        _testerClockOffsetSeconds = DateUtils.TesterClockOffsetSeconds;
        var aheadSeconds = Math.Max(0, _testerClockOffsetSeconds);
        return Math.Min(0, aheadSeconds - previousAheadSeconds);
    }

    /// <summary>Returns the change in seconds, or 0 if it was so small that it is ignored.</summary>
    private double UpdateSecondsSetBack(double clockChangeSeconds)
    {
        clockChangeSeconds = Math.Min(clockChangeSeconds, _secondsSetBack);
        if (Math.Abs(clockChangeSeconds) < MinDetectedChangeSeconds)
            return 0;
        _secondsSetBack -= clockChangeSeconds;
        return clockChangeSeconds;
    }
}
