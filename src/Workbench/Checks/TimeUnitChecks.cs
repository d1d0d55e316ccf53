using Newtonsoft.Json.Linq;

namespace Workbench;

/// <summary>Finds durations in the wrong unit. Some members are in milliseconds and others in seconds.</summary>
internal static class TimeUnitChecks
{
    private const long MsPerMonth = 31 * DateUtils.MsPerDay,
        SecondsPerWeek = 7 * 24 * 3600;

    private static readonly HashSet<string> DateMemberNames = new(StringComparer.OrdinalIgnoreCase)
    {
        nameof(HotSalesConfig.InitialStartTimeMs),
        nameof(EndlessTreasureConfig.StartTimeMs),
        nameof(RecurringEventMainConfig.TeaserStartTime),
        nameof(RecurringEventMainConfig.StartTime), // Also used by seasons and albums.
        nameof(BoardWeekConfig.TeaserStartUnix),
        nameof(BoardWeekConfig.EventStartUnix),
        nameof(ShopPackage.OfferStart),
    };

    private static readonly HashSet<string> DurationMemberNames = new(StringComparer.OrdinalIgnoreCase)
    {
        nameof(DailySuppliesConfig.DurationMs), // Also used by the treasure trail and the card sales.
        nameof(HotSalesConfig.RefreshDurationMs),
        nameof(TimeLimitedTaskConfig.TaskDuration),
        nameof(CardPackConfig.SlotResetEndTime),
        nameof(CardAlbumConfig.JokerUseTime),
        nameof(CardAlbumConfig.AlmostEndTime),
        nameof(BoardWeekConfig.EventDurationUnix),
        nameof(ShopPackage.OfferDuration),
        nameof(ShopPackage.OfferInterval),
    };

    /// <summary>Members whose values are in seconds, although their names do not say so.</summary>
    private static readonly HashSet<string> SecondsMemberNames = new(StringComparer.OrdinalIgnoreCase)
    {
        nameof(SpawnerConfig.ChargeTime), // Also used by chests.
        nameof(InterstitialDayRangeConfig.Values), // The pauses between ads.
        nameof(WaterfallConfig.AdReloadTimeout),
    };

    /// <summary>All configurations, and two content files with durations.</summary>
    private static IEnumerable<(string File, JToken Json)> ConfigFiles =>
        BalanceChecks
            .AllConfigs.Select(record => ($"{record.Place}.json", record.Json))
            .Concat(
                ((string[])[BoardDataLoader.MainBoardFilePath, ShopCatalogueReader.FileName]).Select(file =>
                    (file, JToken.Parse(Assets.ReadText(file)))
                )
            );

    [ContentCheck]
    private static IEnumerable<string> FindTimeUnitErrors() =>
        from record in ConfigFiles
        from value in (record.Json as JObject)?.Descendants().OfType<JValue>() ?? []
        where value.Type == JTokenType.Integer
        let slip = FindTimeUnitError(value.Ancestors().OfType<JProperty>().First().Name, (long)value)
        where slip != null
        select $"content/{record.File}: {value.Path[record.Json.Path.Length..].TrimStart('.')}: {slip}";

    private static string? FindTimeUnitError(string member, long value)
    {
        if (DateMemberNames.Contains(member) && value is > 0 and < MsPerMonth)
            return $"{value} ms is a date in January 1970. If you meant seconds, write {value}000";
        if (DurationMemberNames.Contains(member) && IsUnlikelyMilliseconds(value))
            return $"{value} ms is only {value / 60_000} min {value / 1000 % 60} s. If you meant seconds, write {value}000";
        var isTooLong = IsTotalEnergyFillTime(member) && value > SecondsPerWeek;
        if (isTooLong || (IsMeasuredInSeconds(member) && IsUnlikelySeconds(value)))
            return $"{value} s is {value / 3600} h {value / 60 % 60} min. If you meant milliseconds, write {value / 1000}";
        return null;
    }

    private static bool IsMeasuredInSeconds(string memberName) =>
        SecondsMemberNames.Contains(memberName)
        || memberName.EndsWith("Second", StringComparison.OrdinalIgnoreCase)
        || memberName.EndsWith("Seconds", StringComparison.OrdinalIgnoreCase);

    /// <summary>This time is a multiple of the time for one energy point, so a round number is no sign of a wrong unit.</summary>
    private static bool IsTotalEnergyFillTime(string member) =>
        member.Equals(nameof(BoardData.TotalEnergyFillTime), StringComparison.OrdinalIgnoreCase);

    /// <summary>
    /// True if a value in milliseconds was probably meant in seconds. Short times in milliseconds are usually multiples of 5 seconds.
    /// </summary>
    private static bool IsUnlikelyMilliseconds(long value) => value is > 0 and < DateUtils.MsPerHour && value % 5000 != 0;

    /// <summary>
    /// True if a value in seconds was probably meant in milliseconds. Long times in seconds are usually whole hours or days, and rarely
    /// multiples of 5000.
    /// </summary>
    private static bool IsUnlikelySeconds(long value) => value >= 30_000 && value % 5000 == 0;
}
