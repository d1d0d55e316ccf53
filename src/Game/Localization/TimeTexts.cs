namespace RibbonRoom;

/// <summary>The short texts on timers, with the unit letters of the player's language.</summary>
public static class TimeTexts
{
    private static string Days => Unit("key_days_d");
    private static string Hours => Unit("key_hours_h");
    private static string Minutes => Unit("key_minutes_m");
    private static string Seconds => Unit("key_seconds_s");

    /// <summary>The two largest units: "2d 5h", "5h 4m" or "4m 3s"; then "3s".</summary>
    public static string GetCountdownText(long remainingTime)
    {
        var span = TimeSpan.FromMilliseconds(Math.Max(0, remainingTime));
        if (span.Days > 0)
            return $"{span.Days}{Days} {span.Hours}{Hours}";
        if (span.Hours > 0)
            return $"{span.Hours}{Hours} {span.Minutes}{Minutes}";
        return span.Minutes > 0 ? $"{span.Minutes}{Minutes} {span.Seconds}{Seconds}" : $"{span.Seconds}{Seconds}";
    }

    /// <summary>"2d 5h", "08h 24m" or "00m 45s".</summary>
    public static string GetTwoUnitText(long remainingTime)
    {
        var span = TimeSpan.FromMilliseconds(Math.Max(0, remainingTime));
        return span.Days > 0 ? GetCountdownText(remainingTime)
            : span.Hours > 0 ? $"{span.Hours:00}{Hours} {span.Minutes:00}{Minutes}"
            : $"{span.Minutes:00}{Minutes} {span.Seconds:00}{Seconds}";
    }

    /// <summary>"01:01:01", "01:01" or "59".</summary>
    public static string GetColonTimeText(double seconds)
    {
        var whole = (long)Math.Max(0, seconds);
        if (whole >= 3600)
            return $"{whole / 3600:00}:{whole / 60 % 60:00}:{whole % 60:00}";
        return whole >= 60 ? $"{whole / 60:00}:{whole % 60:00}" : $"{whole:00}";
    }

    public static long[] GetHourMinuteSeconds(long secondsInput) => [secondsInput / 3600, secondsInput / 60 % 60, secondsInput % 60];

    /// <summary>Hours, minutes and seconds with their units; a zero is left empty unless all three are.</summary>
    public static string[] GetHourMinuteSecondsTokenized(long seconds) => seconds == 0 ? ["", "", "0" + Seconds] : Tokenize(seconds);

    public static string GetHourMinuteSecondsTokenizedString(long seconds) =>
        string.Join(' ', GetHourMinuteSecondsTokenized(seconds)) + ' ';

    public static string ConvertMillisecondsToDateString(long milliseconds) =>
        Written.Date(DateUtils.UnixTimeStampMsToDateTime(milliseconds));

    private static string[] Tokenize(long seconds) =>
        [.. GetHourMinuteSeconds(seconds).Zip([Hours, Minutes, Seconds], (count, unit) => count >= 1 ? count + unit : "")];

    private static string Unit(string key) => Localizer.Instance.GetLocalizedString(key);
}
