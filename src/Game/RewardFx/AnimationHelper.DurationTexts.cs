/*
 * Turns seconds into a localized text of at most two units: FormatDuration picks the largest unit
 * that is not zero and adds the next smaller one unless that is zero.
 */
namespace RibbonRoom;

public static partial class AnimationHelper
{
    public static string FormatDuration(double seconds, bool showDays)
    {
        long whole = (long)Math.Floor(seconds);
        // Without showDays, hours keep counting past 23: 90000 seconds give 25 hours, not 1 day
        // and 1 hour.
        long days = whole / 86400,
            h = showDays ? whole / 3600 % 24 : whole / 3600,
            m = whole / 60 % 60,
            s = whole % 60;
        if (showDays && days > 0)
            return $"{FormatDays(days)} {(h >= 1 ? FormatHours(h) : "")}";
        if (h >= 1)
            return $"{FormatHours(h)} {(m >= 1 ? FormatMinutes(m) : "")}";
        // A duration of 0 also ends here and still gets a seconds text.
        return m < 1 ? FormatSeconds(s) : $"{FormatMinutes(m)} {(s >= 1 ? FormatSeconds(s) : "")}";
    }

    private static string FormatDays(long count) => count + Localizer.GetText("key_days_d");

    private static string FormatHours(long count) => count + Localizer.GetText("key_hours_h");

    private static string FormatMinutes(long count) => count + Localizer.GetText("key_minutes_m");

    private static string FormatSeconds(long count) => count + Localizer.GetText("key_seconds_s");
}
