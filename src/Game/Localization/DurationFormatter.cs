namespace RibbonRoom;

/// <summary>Writes a wait as hours, minutes and seconds, leaving out what is zero.</summary>
public static class DurationFormatter
{
    public static string Format(long seconds) => string.Concat(TimeTexts.GetHourMinuteSecondTexts(seconds));
}
