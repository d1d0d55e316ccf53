namespace RibbonRoom;

/// <summary>Formats a duration as hours, minutes and seconds, without the parts that are zero.</summary>
public static class DurationFormatter
{
    public static string FormatDuration(long seconds) => string.Concat(TimeTexts.GetDurationPartTexts(seconds));
}
