namespace ConfigSdk;

/// <summary>The three clocks of one play session, in seconds.</summary>
public record struct SessionTimeData
{
    public double sessionStartUptime;
    public double uptime;
    public double sessionStartLocalTime;
    public double localTime;
    public double calculatedTime;
    public bool isSessionOnline;
    public string? sessionId;

    /// <summary>The jump made when the server's time replaced the calculated one.</summary>
    public double sessionTimeCorrection;

    /// <summary>The calculated time was carried on from a reliable earlier session.</summary>
    public bool trustCalculation;

    public readonly bool IsReliable => HasPlausibleTime || trustCalculation;

    private readonly bool HasPlausibleTime => isSessionOnline || calculatedTime >= localTime;

    /// <summary>The time at the start of an offline session, judged against the end of the last one.</summary>
    public readonly (double Local, double Calculated, bool Trusted, bool Cheat) CalculateNextStartTime(
        double startUptime,
        double startLocal,
        int maxDrift
    )
    {
        var (uptimePassed, localPassed) = (startUptime - uptime, startLocal - localTime);
        var (sound, reliable) = (HasPlausibleTime, IsReliable);
        var carried = calculatedTime + uptimePassed;

        // The device was restarted, so at least its present uptime has passed.
        if (uptimePassed <= 0)
        {
            if (localPassed > 0)
                return (startLocal, startLocal, false, false);
            return reliable
                ? (startUptime + calculatedTime, startUptime + calculatedTime, false, true)
                : (startLocal, startUptime + localTime, false, true);
        }
        if (Math.Abs(uptimePassed - localPassed) < maxDrift)
            return reliable ? (carried, carried, true, false) : (startLocal, startLocal, false, false);
        if (localPassed < uptimePassed)
            return reliable ? (carried, carried, false, true) : (startLocal, startLocal, false, true);
        // The clock ran ahead of the uptime: honest only if a restart fits into the gap.
        if (startUptime <= localPassed)
            return (startLocal, startLocal, false, false);
        return sound ? (carried, carried, false, true) : (startLocal, localTime + uptimePassed, false, true);
    }
}
