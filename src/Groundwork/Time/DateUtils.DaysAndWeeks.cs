using System.Globalization;

namespace Groundwork;

// Methods for days and weeks. A week starts on Monday.
public static partial class DateUtils
{
    /// <summary>Returns the current day of the week in UTC, from 0 for Monday to 6 for Sunday.</summary>
    public static int GetWeekdayIndexFromMonday() => GetWeekdayIndexFromMonday(GetUtcNow());

    public static int GetWeekdayIndexFromMonday(DateTime time) => ((int)time.DayOfWeek + 6) % 7;

    public static int GetWeekOfYear(DateTime time) =>
        CultureInfo.InvariantCulture.Calendar.GetWeekOfYear(time, CalendarWeekRule.FirstDay, DayOfWeek.Monday);

    public static DateTime GetStartOfToday(bool useUTC) => GetUtcOrLocalNow(useUTC).Date;

    /// <summary>Returns today's date at 23:59:59.</summary>
    public static DateTime GetEndOfToday(bool useUTC) =>
        DateTime.SpecifyKind(GetStartOfToday(useUTC).AddSeconds(SecondsPerDay - 1), DateTimeKind.Unspecified);

    /// <summary>Returns the milliseconds until midnight. Considers daylight saving time.</summary>
    public static long GetMillisecondsToMidnight(bool useUTC)
    {
        var now = GetUtcOrLocalNow(useUTC);
        var end = GetEndOfDay(now);
        var offsetChange = useUTC ? TimeSpan.Zero : Device.TimeZone.GetUtcOffset(end) - Device.TimeZone.GetUtcOffset(GetUtcNow());
        return (long)(end - now - offsetChange).TotalMilliseconds;
    }

    public static int GetFullDaysSince(long timeStampMs) => GetFullDaysSince(ToLocalTime(FromUnixMilliseconds(timeStampMs)));

    public static int GetFullDaysSince(long startMs, long endMs) => (int)((endMs - startMs) / MsPerDay);

    /// <summary>Returns the number of whole days from a local time to the end of today.</summary>
    public static int GetFullDaysSince(DateTime localTime) => (GetEndOfDay(GetLocalNow()) - localTime).Days;

    /// <summary>Returns the number of calendar days between a time and today, in local time.</summary>
    public static int GetCalendarDaysSince(long timeStampMs) =>
        (GetLocalNow().Date - ToLocalTime(FromUnixMilliseconds(timeStampMs)).Date).Days;

    /// <summary>Returns the text that identifies a UTC day in saves.</summary>
    public static string GetUtcDateText(long unixMilliseconds) => GetUtcDateText(FromUnixMilliseconds(unixMilliseconds));

    public static string GetUtcDateText(DateTime dateTime) => dateTime.ToString("dd-MM-yyyy", CultureInfo.InvariantCulture);

    /// <summary>Returns the date that the text of a UTC day stands for, or the minimum date if the text cannot be read.</summary>
    public static DateTime ParseUtcDateText(string? dateString) => TryParseUtcDateText(dateString, out var date) ? date : DateTime.MinValue;

    private static bool TryParseUtcDateText(string? dateText, out DateTime date) =>
        DateTime.TryParseExact(dateText, "d-M-yyyy", CultureInfo.InvariantCulture, DateTimeStyles.None, out date);

    private static DateTime GetUtcOrLocalNow(bool useUTC) => useUTC ? GetUtcNow() : GetLocalNow();

    private static DateTime GetEndOfDay(DateTime time) => time.Date.AddDays(1).AddMilliseconds(-1);
}
