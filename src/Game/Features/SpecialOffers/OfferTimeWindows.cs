using System.Globalization;

namespace RibbonRoom;

/// <summary>The start and end that were planned for an offer, in Unix milliseconds.</summary>
public readonly record struct PlannedOfferTimes(long StartMs, long EndMs);

/// <summary>A time window of an offer. If times were planned for the offer, they replace those of the config.</summary>
public sealed record OfferTimeWindow(OfferTimeWindowConfig Config, PlannedOfferTimes? PlannedTimes)
{
    public bool IsWeekly => PlannedTimes == null && Config.UseWeeklySchedule;

    /// <summary>The start and end as they are saved.</summary>
    public (string? Start, string? End) SavedTimes =>
        PlannedTimes is var (start, end)
            ? (start.ToString(CultureInfo.InvariantCulture), end.ToString(CultureInfo.InvariantCulture))
            : (Config.TimeStart, Config.TimeEnd);

    public bool IncludesTime(long timeMs) =>
        PlannedTimes is var (start, end) ? start <= timeMs && timeMs < end : Config.IncludesTime(timeMs);

    public long GetEndTimeMs() => PlannedTimes?.EndMs ?? Config.GetEndTimeMs(useServerTime: true);
}

/// <summary>The time windows in which an offer is available, unless the feature calendar plans it.</summary>
public sealed class OfferSchedule
{
    public List<OfferTimeWindowConfig> ActiveDates = [];
}

/// <summary>
/// A time window between two Unix times, or every week between two times in the form "H:M:S", with hours counted from Monday 00:00.
/// </summary>
public sealed class OfferTimeWindowConfig
{
    public int Cap;

    [RequiredContent("the offer ends as soon as it starts")]
    public int Duration;
    public string? TimeStart;
    public string? TimeEnd;
    public bool UseWeeklySchedule;

    public long GetEndTimeMs(bool useServerTime) =>
        ParseStartOrEndTime(TimeEnd, GetCurrentLocalOrServerTimeMs(useServerTime), DateUtils.GetCurrentUnixMilliseconds());

    internal bool IncludesTime(long timeMs) =>
        ParseStartOrEndTime(TimeStart, timeMs, timeMs) <= timeMs && timeMs < ParseStartOrEndTime(TimeEnd, timeMs, timeMs);

    internal static long GetCurrentLocalOrServerTimeMs(bool useServerTime) =>
        useServerTime && AdsAndAnalyticsController.Instance is not null
            ? Installation.LastKnownServerTimeMs
            : DateUtils.GetCurrentUnixMilliseconds();

    private long ParseStartOrEndTime(string? text, long timeWithinWeekMs, long nowMs)
    {
        if (UseWeeklySchedule)
            return nowMs + GetMsUntilTimeOfWeek(text, DateUtils.FromUnixMilliseconds(timeWithinWeekMs));
        return long.TryParse(text, out var instant) ? instant : 0;
    }

    private static long GetMsUntilTimeOfWeek(string? weekTime, DateTime now) =>
        (ParseSecondsSinceMonday(weekTime) - GetSecondsSinceMonday(now)) * 1000L;

    /// <summary>Returns the seconds since Monday 00:00, or -1 if the text is invalid.</summary>
    private static int ParseSecondsSinceMonday(string? time) =>
        time?.Split(':') is [var h, var m, var s, ..]
        && int.TryParse(h, out var hours)
        && int.TryParse(m, out var minutes)
        && int.TryParse(s, out var seconds)
            ? hours * 3600 + minutes * 60 + seconds
            : -1;

    private static int GetSecondsSinceMonday(DateTime time) =>
        DateUtils.GetWeekdayIndexFromMonday(time) * DateUtils.SecondsPerDay + (int)time.TimeOfDay.TotalSeconds;
}
