namespace RibbonRoom;

/// <summary>Formats durations with the abbreviated units of the player's language.</summary>
public static class DurationFormatter
{
    /// <summary>Formats a duration as hours, minutes and seconds, without the parts that are zero.</summary>
    public static string FormatDuration(long seconds) => string.Concat(TimeTexts.GetDurationPartTexts(seconds));

    /// <summary>Formats a duration with its two largest units, such as "1d 1h". Without days, the same duration is "25h 1m".</summary>
    public static string FormatDuration(double seconds, bool showsDays)
    {
        long totalSeconds = (long)Math.Floor(seconds);
        long totalHours = totalSeconds / 3600;
        long days = totalSeconds / 86400;
        long hours = showsDays ? totalHours % 24 : totalHours;
        long minutes = totalSeconds / 60 % 60;
        long restSeconds = totalSeconds % 60;
        if (showsDays && days > 0)
            return $"{FormatDays(days)} {(hours >= 1 ? FormatHours(hours) : "")}";
        if (hours >= 1)
            return $"{FormatHours(hours)} {(minutes >= 1 ? FormatMinutes(minutes) : "")}";
        if (minutes >= 1)
            return $"{FormatMinutes(minutes)} {(restSeconds >= 1 ? FormatSeconds(restSeconds) : "")}";
        return FormatSeconds(restSeconds);
    }

    private static string FormatDays(long days) => days + Localizer.GetText("key_days_d");

    private static string FormatHours(long hours) => hours + Localizer.GetText("key_hours_h");

    private static string FormatMinutes(long minutes) => minutes + Localizer.GetText("key_minutes_m");

    private static string FormatSeconds(long seconds) => seconds + Localizer.GetText("key_seconds_s");
}
