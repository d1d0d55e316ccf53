using System.Globalization;

namespace Groundwork;

// Methods for days and weeks. A week starts on Monday.
public static partial class DateUtils
{
    /// <summary>Returns the current day of the week in UTC, from 0 for Monday to 6 for Sunday.</summary>
    public static int GetWeekdayIndex() => GetWeekdayIndex(GetUtcNow());

    public static int GetWeekdayIndex(DateTime time) => ((int)time.DayOfWeek + 6) % 7;

    public static int GetWeekOfYear(DateTime time) =>
        CultureInfo.InvariantCulture.Calendar.GetWeekOfYear(time, CalendarWeekRule.FirstDay, DayOfWeek.Monday);

    public static DateTime GetStartOfToday(bool useUTC) => GetNow(useUTC).Date;

    /// <summary>Returns today's date at 23:59:59.</summary>
    public static DateTime GetEndOfToday(bool useUTC) =>
        DateTime.SpecifyKind(GetStartOfToday(useUTC).AddSeconds(OneDayInSeconds - 1), DateTimeKind.Unspecified);

    /// <summary>Returns the milliseconds until midnight. This includes a change to or from daylight saving time.</summary>
    public static long GetMillisecondsToMidnight(bool useUTC)
    {
        var now = GetNow(useUTC);
        var end = GetEndOfDay(now);
        var offsetChange = useUTC ? TimeSpan.Zero : Device.TimeZone.GetUtcOffset(end) - Device.TimeZone.GetUtcOffset(GetUtcNow());
        return (long)(end - now - offsetChange).TotalMilliseconds;
    }

    public static int GetDaysSince(long timeStampMs) => GetDaysSince(ToLocalTime(FromUnixMilliseconds(timeStampMs)));

    public static int GetDaysSince(long timeStampMs1, long timeStampMs2) => (int)((timeStampMs2 - timeStampMs1) / OneDayInMilliSeconds);

    /// <summary>Returns the number of whole days from a local time to the end of today.</summary>
    public static int GetDaysSince(DateTime lastDate) => (GetEndOfDay(GetLocalNow()) - lastDate).Days;

    /// <summary>Returns the number of calendar days between a time and today, in local time.</summary>
    public static int GetCalendarDaysSince(long timeStampMs) =>
        (GetLocalNow().Date - ToLocalTime(FromUnixMilliseconds(timeStampMs)).Date).Days;

    /// <summary>Returns the text that identifies a UTC day in saves.</summary>
    public static string GetDateToken(long currentTimeMillisecond) => GetDateToken(FromUnixMilliseconds(currentTimeMillisecond));

    public static string GetDateToken(DateTime dateTime) => dateTime.ToString("dd-MM-yyyy", CultureInfo.InvariantCulture);

    /// <summary>Returns the date of a token, or the minimum date if the token cannot be read.</summary>
    public static DateTime ParseDateToken(string? dateString) => TryParseDateToken(dateString, out var date) ? date : DateTime.MinValue;

    private static bool TryParseDateToken(string? token, out DateTime date) =>
        DateTime.TryParseExact(token, "d-M-yyyy", CultureInfo.InvariantCulture, DateTimeStyles.None, out date);

    private static DateTime GetNow(bool useUTC) => useUTC ? GetUtcNow() : GetLocalNow();

    private static DateTime GetEndOfDay(DateTime time) => time.Date.AddDays(1).AddMilliseconds(-1);
}
