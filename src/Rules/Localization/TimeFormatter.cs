namespace RibbonRoom;

/// <summary>The short texts on timers, with the abbreviated units of the player's language.</summary>
public static class TimeFormatter
{
    private static string DayUnit => GetUnitText("key_days_d");
    private static string HourUnit => GetUnitText("key_hours_h");
    private static string MinuteUnit => GetUnitText("key_minutes_m");
    private static string SecondUnit => GetUnitText("key_seconds_s");

    /// <summary>Returns the two largest units, such as "2d 5h" or "4m 3s", or only "3s" below one minute.</summary>
    public static string GetCountdownText(long remainingMs)
    {
        var span = TimeSpan.FromMilliseconds(Math.Max(0, remainingMs));
        if (span.Days > 0)
            return $"{span.Days}{DayUnit} {span.Hours}{HourUnit}";
        if (span.Hours > 0)
            return $"{span.Hours}{HourUnit} {span.Minutes}{MinuteUnit}";
        return span.Minutes > 0 ? $"{span.Minutes}{MinuteUnit} {span.Seconds}{SecondUnit}" : $"{span.Seconds}{SecondUnit}";
    }

    /// <summary>Returns a text such as "2d 5h", "08h 24m" or "00m 45s".</summary>
    public static string GetZeroPaddedCountdownText(long remainingMs)
    {
        var span = TimeSpan.FromMilliseconds(Math.Max(0, remainingMs));
        return span.Days > 0 ? GetCountdownText(remainingMs)
            : span.Hours > 0 ? $"{span.Hours:00}{HourUnit} {span.Minutes:00}{MinuteUnit}"
            : $"{span.Minutes:00}{MinuteUnit} {span.Seconds:00}{SecondUnit}";
    }

    /// <summary>Returns a text such as "01:01:01", "01:01" or "59".</summary>
    public static string GetColonSeparatedTimeText(double seconds)
    {
        var whole = (long)Math.Max(0, seconds);
        if (whole >= 3600)
            return $"{whole / 3600:00}:{whole / 60 % 60:00}:{whole % 60:00}";
        return whole >= 60 ? $"{whole / 60:00}:{whole % 60:00}" : $"{whole:00}";
    }

    public static long[] GetHoursMinutesSeconds(long seconds) => [seconds / 3600, seconds / 60 % 60, seconds % 60];

    /// <summary>
    /// Returns hours, minutes and seconds with their units. Parts that are zero are empty, but a duration of zero gives "0s".
    /// </summary>
    public static string[] GetDurationPartTexts(long seconds) =>
        seconds == 0 ? ["", "", "0" + SecondUnit] : GetNonzeroDurationPartTexts(seconds);

    /// <summary>Returns hours, minutes and seconds without the parts that are zero.</summary>
    public static string GetDurationText(long seconds) => string.Concat(GetDurationPartTexts(seconds));

    public static string GetDurationTextWithSpaces(long seconds) => string.Join(' ', GetDurationPartTexts(seconds)) + ' ';

    /// <summary>Returns the two largest units, such as "1d 1h". Without days, the same duration is "25h 1m".</summary>
    public static string GetTwoUnitDurationText(double seconds, bool showsDays)
    {
        long wholeSeconds = (long)seconds;
        long days = showsDays ? wholeSeconds / DateUtils.SecondsPerDay : 0;
        string[] parts =
            days > 0
                ? [days + DayUnit, .. GetDurationPartTexts(wholeSeconds % DateUtils.SecondsPerDay)]
                : GetDurationPartTexts(wholeSeconds);
        var twoLargestParts = parts.SkipWhile(part => part == "").Take(2);
        return string.Join(' ', twoLargestParts.Where(part => part != ""));
    }

    public static string GetDateText(long unixMs) => NumberAndDateFormatter.FormatDate(DateUtils.FromUnixMilliseconds(unixMs));

    private static string[] GetNonzeroDurationPartTexts(long seconds) =>
        [.. GetHoursMinutesSeconds(seconds).Zip([HourUnit, MinuteUnit, SecondUnit], (count, unit) => count >= 1 ? count + unit : "")];

    private static string GetUnitText(string key) => Localizer.Instance.GetLocalizedString(key);
}
