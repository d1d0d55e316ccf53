using System.Globalization;

namespace Groundwork;

// Days and weeks. Weeks begin on Monday.
public static partial class DateUtils
{
    /// <summary>Today's UTC weekday: Monday 0 to Sunday 6.</summary>
    public static int GetWeekdayIndex() => GetWeekdayIndex(GetUtcNow());

    public static int GetWeekdayIndex(DateTime time) => ((int)time.DayOfWeek + 6) % 7;

    public static int GetWeekOfYear(DateTime time) =>
        CultureInfo.InvariantCulture.Calendar.GetWeekOfYear(time, CalendarWeekRule.FirstDay, DayOfWeek.Monday);

    public static DateTime GetStartOfToday(bool useUTC) => GetNow(useUTC).Date;

    /// <summary>Today at 23:59:59.</summary>
    public static DateTime GetEndOfToday(bool useUTC) =>
        DateTime.SpecifyKind(GetStartOfToday(useUTC).AddSeconds(OneDayInSeconds - 1), DateTimeKind.Unspecified);

    /// <summary>A local day may be an hour shorter or longer than others.</summary>
    public static long GetMillisecondsToMidnight(bool useUTC)
    {
        var now = GetNow(useUTC);
        var end = GetEndOfDay(now);
        var offsetChange = useUTC ? TimeSpan.Zero : Device.TimeZone.GetUtcOffset(end) - Device.TimeZone.GetUtcOffset(GetUtcNow());
        return (long)(end - now - offsetChange).TotalMilliseconds;
    }

    public static int GetDaysSince(long timeStampMs) => GetDaysSince(ToLocal(FromUnixMilliseconds(timeStampMs)));

    public static int GetDaysSince(long timeStampMs1, long timeStampMs2) => (int)((timeStampMs2 - timeStampMs1) / OneDayInMilliSeconds);

    /// <summary>Whole days from a local date-time to the end of today.</summary>
    public static int GetDaysSince(DateTime lastDate) => (GetEndOfDay(GetLocalNow()) - lastDate).Days;

    /// <summary>The number of local calendar days between an instant and today.</summary>
    public static int GetCalendarDaysSince(long timeStampMs) => (GetLocalNow().Date - ToLocal(FromUnixMilliseconds(timeStampMs)).Date).Days;

    /// <summary>The key under which saved records file the UTC day of an instant.</summary>
    public static string GetDateToken(long currentTimeMillisecond) => GetDateToken(FromUnixMilliseconds(currentTimeMillisecond));

    public static string GetDateToken(DateTime dateTime) => dateTime.ToString("dd-MM-yyyy", CultureInfo.InvariantCulture);

    /// <summary>The date of a token; the minimum date when it cannot be read.</summary>
    public static DateTime ParseDateToken(string? dateString) => TryParseDateToken(dateString, out var date) ? date : DateTime.MinValue;

    private static bool TryParseDateToken(string? token, out DateTime date) =>
        DateTime.TryParseExact(token, "d-M-yyyy", CultureInfo.InvariantCulture, DateTimeStyles.None, out date);

    private static DateTime GetNow(bool useUTC) => useUTC ? GetUtcNow() : GetLocalNow();

    private static DateTime GetEndOfDay(DateTime time) => time.Date.AddDays(1).AddMilliseconds(-1);
}
