using Newtonsoft.Json.Linq;

namespace Workbench;

/// <summary>Some members hold milliseconds. With a day's seconds there, the free gems come every minute and a half.</summary>
internal static class TimeChecks
{
    private const long Hour = 3_600_000,
        Month = 31 * 24 * Hour;

    private static readonly HashSet<string> Dates = new(StringComparer.OrdinalIgnoreCase)
    {
        nameof(HotSalesConfig.InitialStartTimeMs),
        nameof(BalanceEndlessConfigModel.StartTimeMs),
        nameof(RecurringEventConfigItem.TeaserStartTime),
        nameof(RecurringEventConfigItem.StartTime), // Also those of seasons and albums.
        nameof(EventBoardConfigItem.TeaserStartUnix),
        nameof(EventBoardConfigItem.EventStartUnix),
    };

    private static readonly HashSet<string> Durations = new(StringComparer.OrdinalIgnoreCase)
    {
        nameof(DailySuppliesConfig.DurationMs), // Also those of the trail and the card sales.
        nameof(HotSalesConfig.RefreshDurationMs),
        nameof(TimeLimitedTaskConfig.TaskDuration),
        nameof(CardPackConfig.SlotResetEndTime),
        nameof(CardAlbumConfig.JokerUseTime),
        nameof(CardAlbumConfig.AlmostEndTime),
        nameof(EventBoardConfigItem.EventDurationUnix),
    };

    [ContentCheck]
    private static IEnumerable<string> Faults() =>
        from record in BalanceChecks.Records
        from member in (record.Json as JObject)?.Descendants().OfType<JProperty>() ?? []
        where member.Value.Type == JTokenType.Integer
        let value = (long)member.Value
        let meaning = Dates.Contains(member.Name) && value is > 0 and < Month ? "a day of January 1970"
        : Durations.Contains(member.Name) && IsOdd(value) ? $"{value / 60_000} min {value / 1000 % 60} s"
        : null
        where meaning != null
        select $"content/{record.Place}.json: {member.Path[record.Json.Path.Length..].TrimStart('.')}: "
            + $"{value} ms are {meaning}; {value} s would be {value}000";

    /// <summary>A short time that is meant is a round one. A number of seconds hardly ever is: a day's would be 86.4 of them.</summary>
    private static bool IsOdd(long value) => value is > 0 and < Hour && value % 5000 != 0;
}
