namespace ConfigSdk;

/// <summary>The uptime, the device's time and the calculated time of a session, in seconds.</summary>
public record struct SessionTimesOnAllClocks
{
    public double sessionStartUptime;
    public double uptime;
    public double sessionStartLocalTime;
    public double localTime;
    public double calculatedTime;
    public bool isSessionOnline;
    public string? sessionId;

    /// <summary>The seconds by which the calculated time was corrected when the server's time became known.</summary>
    public double sessionTimeCorrection;

    /// <summary>True if the calculated time is based on the time of a reliable earlier session.</summary>
    public bool trustCalculation;

    public readonly bool IsReliable => IsCalculatedTimePlausible || trustCalculation;

    private readonly bool IsCalculatedTimePlausible => isSessionOnline || calculatedTime >= localTime;

    /// <summary>
    /// Returns the start time of the next session if the server cannot be reached. It is calculated from the end of this session.
    /// </summary>
    public readonly (double Local, double Calculated, bool Trusted, bool Cheat) CalculateStartOfNextSession(
        double startUptime,
        double startDeviceTime,
        int maxDriftSeconds
    )
    {
        var uptimePassed = startUptime - uptime;
        var localPassed = startDeviceTime - localTime;
        var continuedTime = calculatedTime + uptimePassed;

        var wasDeviceCertainlyRestarted = uptimePassed <= 0;
        if (wasDeviceCertainlyRestarted)
            return CalculateSessionStartAfterDeviceRestart(startUptime, startDeviceTime);

        var clocksAgree = Math.Abs(uptimePassed - localPassed) < maxDriftSeconds;
        if (clocksAgree)
            return IsReliable ? ContinueThisSession(isTrusted: true, isCheat: false) : UseDeviceClock(isCheat: false);
        var wasClockSetBack = localPassed < uptimePassed;
        if (wasClockSetBack)
            return IsReliable ? ContinueThisSession(isTrusted: false, isCheat: true) : UseDeviceClock(isCheat: true);

        // Either the device was restarted or the player has changed the clock. After a restart, the uptime cannot be longer than the time
        // that has passed on the clock.
        var wasDevicePossiblyRestarted = startUptime <= localPassed;
        if (wasDevicePossiblyRestarted)
            return UseDeviceClock(isCheat: false);
        if (IsCalculatedTimePlausible)
            return ContinueThisSession(isTrusted: false, isCheat: true);
        var deviceTimeWithoutClockChange = localTime + uptimePassed;
        return (startDeviceTime, deviceTimeWithoutClockChange, Trusted: false, Cheat: true);

        (double Local, double Calculated, bool Trusted, bool Cheat) UseDeviceClock(bool isCheat) =>
            (startDeviceTime, startDeviceTime, Trusted: false, isCheat);

        (double Local, double Calculated, bool Trusted, bool Cheat) ContinueThisSession(bool isTrusted, bool isCheat) =>
            (continuedTime, continuedTime, isTrusted, isCheat);
    }

    private readonly (double Local, double Calculated, bool Trusted, bool Cheat) CalculateSessionStartAfterDeviceRestart(
        double startUptime,
        double startDeviceTime
    )
    {
        var hasDeviceClockAdvanced = startDeviceTime > localTime;
        if (hasDeviceClockAdvanced)
            return (startDeviceTime, startDeviceTime, Trusted: false, Cheat: false);
        // The uptime starts at 0 when the device restarts, so at least the current uptime has passed since this session.
        var earliestTime = calculatedTime + startUptime;
        return IsReliable
            ? (earliestTime, earliestTime, Trusted: false, Cheat: true)
            : (startDeviceTime, localTime + startUptime, Trusted: false, Cheat: true);
    }
}
