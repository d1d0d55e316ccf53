/*
 * Builds a localized duration text: GetDisplayStringFromSeconds tests the units from the largest
 * down, and the private methods append each unit's suffix to its number.
 */
namespace RibbonRoom;

public static partial class AnimationHelper
{
    public static string GetDisplayStringFromSeconds(double seconds, bool setDays)
    {
        // Rounds down, so 59.9 still shows 59 seconds.
        long whole = (long)Math.Floor(seconds);
        long days = whole / 86400,
            h = setDays ? whole / 3600 % 24 : whole / 3600,
            m = whole / 60 % 60,
            s = whole % 60;
        if (setDays && days > 0)
            return $"{Days(days)} {(h >= 1 ? Hours(h) : "")}";
        // Leftover seconds are dropped from one hour up: 3725 gives 1 hour and 2 minutes.
        if (h >= 1)
            return $"{Hours(h)} {(m >= 1 ? Minutes(m) : "")}";
        return m < 1 ? Seconds(s) : $"{Minutes(m)} {(s >= 1 ? Seconds(s) : "")}";
    }

    private static string Days(long count) => count + Localizer.Text("key_days_d");

    private static string Hours(long count) => count + Localizer.Text("key_hours_h");

    private static string Minutes(long count) => count + Localizer.Text("key_minutes_m");

    private static string Seconds(long count) => count + Localizer.Text("key_seconds_s");
}
