namespace Groundwork;

/// <summary>The game clock, in Unix milliseconds, and the arithmetic built on it.</summary>
public static partial class DateUtils
{
    public const int OneDayInSeconds = 86_400;
    public const long OneMinuteInMilliSeconds = 60_000;
    public const long OneHourInMilliSeconds = 3_600_000;
    public const long OneDayInMilliSeconds = 86_400_000;
    public const long OneMonthInMilliSeconds = 2_629_800_000;

    /// <summary>The game clock when the first scene started.</summary>
    public static long GameStartMilliseconds { get; private set; }

    /// <summary>A tester's shift of the game clock. It only ever moves the clock forward.</summary>
    public static long LocalDateOffsetSeconds { get; set; }

    /// <summary>A tester's shift of the server time, in either direction.</summary>
    public static long RemoteDateOffsetSeconds { get; set; }

    /// <summary>The game clock as a UTC date-time.</summary>
    public static DateTime GetUtcNow() => Device.UtcNow.AddSeconds(Math.Max(0, LocalDateOffsetSeconds));

    /// <summary>The game clock on the device's local calendar.</summary>
    public static DateTime GetLocalNow() => ToLocal(GetUtcNow());

    public static long GetCurrentMilliseconds() => ToUnixMilliseconds(GetUtcNow());

    public static long GetCurrentLocalMilliseconds() => GetCurrentMilliseconds();

    public static long GetCurrentSeconds() => GetCurrentMilliseconds() / 1000;

    public static void RecordGameStartTime() => GameStartMilliseconds = GetCurrentMilliseconds();

    public static bool IsWithinLastHours(int hours, long time) => GetCurrentMilliseconds() - time < HourToMilliseconds(hours);

    /// <summary>The first of the spans, in hours from <paramref name="time"/>, that now lies in; -1 for none.</summary>
    public static int FindHourSpanSince(IEnumerable<int> hours, long time) =>
        GetCurrentMilliseconds() < time ? -1 : hours.FirstOrDefault(span => IsWithinLastHours(span, time), -1);

    public static long HourToMilliseconds(int hour) => hour * OneHourInMilliSeconds;

    public static DateTime FromUnixSeconds(double unixTimeStampInSecond) => DateTime.UnixEpoch.AddSeconds(unixTimeStampInSecond);

    public static DateTime FromUnixMilliseconds(long unixTimeStampInMs) =>
        DateTime.UnixEpoch.AddTicks(unixTimeStampInMs * TimeSpan.TicksPerMillisecond);

    public static DateTime ConvertMilliSecondsToDateTime(double milliSeconds) => new DateTime(1970, 1, 1).AddMilliseconds(milliSeconds);

    public static long ToUnixMilliseconds(DateTime dateTime) => (dateTime - DateTime.UnixEpoch).Ticks / TimeSpan.TicksPerMillisecond;

    public static DateTime ToLocal(DateTime utc) => TimeZoneInfo.ConvertTimeFromUtc(utc, Device.TimeZone);
}
