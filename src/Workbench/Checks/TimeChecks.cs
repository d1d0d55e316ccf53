using Newtonsoft.Json.Linq;

namespace Workbench;

/// <summary>Some members hold milliseconds. With a day's seconds there, the free gems come every minute and a half.</summary>
internal static class TimeChecks
{
    private const long Hour = 3_600_000,
        Month = 31 * 24 * Hour;

    private static readonly HashSet<string> Milliseconds = new(StringComparer.OrdinalIgnoreCase)
    {
        nameof(DailySuppliesConfig.DurationMs), // Also those of the trail and the card sales.
        nameof(HotSalesConfig.RefreshDurationMs),
        nameof(HotSalesConfig.InitialStartTimeMs),
        nameof(BalanceEndlessConfigModel.StartTimeMs),
        nameof(TimeLimitedTaskConfig.TaskDuration),
        nameof(RaceBotConfig.UpdateIntervalMs),
        nameof(CardPackConfig.SlotResetEndTime),
        nameof(CardAlbumConfig.JokerUseTime),
        nameof(CardAlbumConfig.AlmostEndTime),
        nameof(RecurringEventConfigItem.TeaserStartTime),
        nameof(RecurringEventConfigItem.StartTime), // Also those of seasons and albums.
        nameof(RecurringEventConfigItem.EndTime),
        nameof(EventBoardConfigItem.TeaserStartUnix),
        nameof(EventBoardConfigItem.EventStartUnix),
        nameof(EventBoardConfigItem.EventDurationUnix),
    };

    [ContentCheck]
    private static IEnumerable<string> Faults() =>
        from record in BalanceChecks.Records
        from member in (record.Json as JObject)?.Descendants().OfType<JProperty>() ?? []
        where Milliseconds.Contains(member.Name)
        let value = member.Value.Type == JTokenType.Integer ? (long)member.Value : 0
        let meaning = MeaningOf(value)
        where meaning != null
        select $"content/{record.Place}.json: {member.Path[record.Json.Path.Length..].TrimStart('.')}: "
            + $"{value} ms are {meaning}; {value} s would be {value}000";

    /// <summary>A short time that is meant is a round one, and a number of seconds never is: a day's would be 86.4 of them.</summary>
    private static string? MeaningOf(long value) =>
        value < 1 || value % 5000 == 0 ? null
        : value < 60_000 ? $"{value / 1000m:0.###} s"
        : value < Hour ? $"{value / 60_000} min {value / 1000 % 60} s"
        // As a date.
        : value is > 1_000_000_000 and < Month ? "a day of January 1970"
        : null;
}
