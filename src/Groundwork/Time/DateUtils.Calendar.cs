using System.Globalization;

namespace Groundwork;

// Days and weeks. Weeks begin on Monday.
public static partial class DateUtils
{
    /// <summary>Today's UTC weekday: Monday 0 to Sunday 6.</summary>
    public static int GetCurrentDayIndex() => GetCurrentDayIndex(ReturnCurrentDate());

    public static int GetCurrentDayIndex(DateTime time) => ((int)time.DayOfWeek + 6) % 7;

    public static int GetWeekOfYear(DateTime time) =>
        CultureInfo.InvariantCulture.Calendar.GetWeekOfYear(time, CalendarWeekRule.FirstDay, DayOfWeek.Monday);

    public static DateTime GetDayStartTime(bool useUTC) => Now(useUTC).Date;

    /// <summary>Today at 23:59:59.</summary>
    public static DateTime GetMidnight(bool useUTC) =>
        DateTime.SpecifyKind(GetDayStartTime(useUTC).AddSeconds(OneDayInSeconds - 1), DateTimeKind.Unspecified);

    /// <summary>A local day may be an hour shorter or longer than others.</summary>
    public static long GetRemainingTimeToMidnight(bool useUTC)
    {
        var (now, end) = (Now(useUTC), EndOfDay(Now(useUTC)));
        var clocksMove = useUTC ? TimeSpan.Zero : Device.TimeZone.GetUtcOffset(end) - Device.TimeZone.GetUtcOffset(ReturnCurrentDate());
        return (long)(end - now - clocksMove).TotalMilliseconds;
    }

    public static int ReturnDaysSince(long timeStampMs) => ReturnDaysSince(ToLocal(UnixTimeStampMsToDateTime(timeStampMs)));

    public static int ReturnDaysSince(long timeStampMs1, long timeStampMs2) => (int)((timeStampMs2 - timeStampMs1) / OneDayInMilliSeconds);

    /// <summary>Whole days from a local date-time to the end of today.</summary>
    public static int ReturnDaysSince(DateTime lastDate) => (EndOfDay(GetDateTimeNow()) - lastDate).Days;

    /// <summary>The number of local calendar days between an instant and today.</summary>
    public static int ReturnDaysSinceTimeParallel(long timeStampMs) =>
        (GetDateTimeNow().Date - ToLocal(UnixTimeStampMsToDateTime(timeStampMs)).Date).Days;

    /// <summary>The key under which saved records file the UTC day of an instant.</summary>
    public static string GetDateToken(long currentTimeMillisecond) => GetDateToken(UnixTimeStampMsToDateTime(currentTimeMillisecond));

    public static string GetDateToken(DateTime dateTime) => dateTime.ToString("dd-MM-yyyy", CultureInfo.InvariantCulture);

    /// <summary>The date of a token; the minimum date when it cannot be read.</summary>
    public static DateTime ToDateTimeDD_MM_YYYY(string? dateString) => TryReadToken(dateString, out var date) ? date : DateTime.MinValue;

    private static bool TryReadToken(string? token, out DateTime date) =>
        DateTime.TryParseExact(token, "d-M-yyyy", CultureInfo.InvariantCulture, DateTimeStyles.None, out date);

    private static DateTime Now(bool useUTC) => useUTC ? ReturnCurrentDate() : GetDateTimeNow();

    private static DateTime EndOfDay(DateTime time) => time.Date.AddDays(1).AddMilliseconds(-1);
}
