namespace RibbonRoom;

/// <summary>Writes a wait as hours, minutes and seconds, leaving out what is zero.</summary>
public static class DurationText
{
    public static string Of(long seconds) => string.Concat(TimeTexts.GetHourMinuteSecondsTokenized(seconds));
}
