namespace Groundwork;

/// <summary>The game's clock in Unix milliseconds, and calculations with it.</summary>
public static partial class DateUtils
{
    public const int SecondsPerDay = 86_400;
    public const long MsPerMinute = 60_000;
    public const long MsPerHour = 3_600_000;
    public const long MsPerDay = 86_400_000;
    public const long MsPerAverageMonth = 2_629_800_000;

    private static readonly PerGame<ClockState> State = new(static () => new());

    public static long SplashScreenStartTimeMs => State.Value.SplashScreenStartTimeMs;

    /// <summary>The number of seconds by which testers have moved the game's clock forward. Negative values are ignored.</summary>
    public static long TesterClockOffsetSeconds
    {
        get => State.Value.TesterClockOffsetSeconds;
        set => State.Value.TesterClockOffsetSeconds = value;
    }

    /// <summary>The number of seconds by which testers have moved the server's time forward or backward.</summary>
    public static long TesterServerTimeOffsetSeconds
    {
        get => State.Value.TesterServerTimeOffsetSeconds;
        set => State.Value.TesterServerTimeOffsetSeconds = value;
    }

    /// <summary>Returns the game's time in UTC.</summary>
    public static DateTime GetUtcNow() => Device.UtcNow.AddSeconds(Math.Max(0, TesterClockOffsetSeconds));

    /// <summary>Returns the game's time in the device's time zone.</summary>
    public static DateTime GetLocalNow() => ToLocalTime(GetUtcNow());

    public static long GetCurrentUnixMilliseconds() => ToUnixMilliseconds(GetUtcNow());

    public static long GetCurrentUnixSeconds() => GetCurrentUnixMilliseconds() / 1000;

    public static void SetSplashScreenStartTimeToNow() => State.Value.SplashScreenStartTimeMs = GetCurrentUnixMilliseconds();

    public static bool IsWithinLastHours(int hours, long timeMs) => GetCurrentUnixMilliseconds() - timeMs < HoursToMilliseconds(hours);

    /// <summary>
    /// Returns the length in hours of the first time span that is not over yet, or -1. All spans start at <paramref name="startMs"/>.
    /// </summary>
    public static int FindLengthInHoursOfFirstUnfinishedPeriod(IEnumerable<int> periodLengthsInHours, long startMs) =>
        GetCurrentUnixMilliseconds() < startMs ? -1 : periodLengthsInHours.FirstOrDefault(span => IsWithinLastHours(span, startMs), -1);

    public static long HoursToMilliseconds(int hours) => hours * MsPerHour;

    public static DateTime FromUnixSeconds(double unixTimeStampInSecond) => DateTime.UnixEpoch.AddSeconds(unixTimeStampInSecond);

    public static DateTime FromUnixMilliseconds(long unixTimeStampInMs) =>
        DateTime.UnixEpoch.AddTicks(unixTimeStampInMs * TimeSpan.TicksPerMillisecond);

    public static long ToUnixMilliseconds(DateTime dateTime) => (dateTime - DateTime.UnixEpoch).Ticks / TimeSpan.TicksPerMillisecond;

    public static DateTime ToLocalTime(DateTime utc) => TimeZoneInfo.ConvertTimeFromUtc(utc, Device.TimeZone);

    private sealed class ClockState
    {
        public long SplashScreenStartTimeMs,
            TesterClockOffsetSeconds,
            TesterServerTimeOffsetSeconds;
    }
}
