namespace VevazAzovaz.TimedFeatures;

public static partial class FeatureCalendarResolver
{
    /// <summary>The season of a time; the gap after a season still belongs to it. A short list of seasons repeats its last label.</summary>
    public static ResolvedMonthlyFeature? ResolveSeasonalCycle(SeasonalCycleConfig? config, long nowMs)
    {
        if (config is not { Seasons.Count: > 0, SeasonDurationDays: > 0, SeasonsPerCycle: > 0 })
            return null;
        var anchor = DateUtils.TotalMilliseconds(
            new DateTime(
                config.AnchorYear,
                config.AnchorMonth,
                config.AnchorDay,
                config.StartHourUTC,
                config.StartMinuteUTC,
                config.StartSecondUTC
            )
        );
        if (nowMs < anchor)
            return null;

        var duration = config.SeasonDurationDays * MsPerDay;
        var season = (int)((nowMs - anchor) / duration);
        var start = anchor + season * duration;
        return new(start, start + duration - config.EndGapSeconds * 1000L, config.StartingID + season, GetSeasonLabel(config, season));
    }

    /// <param name="season">Counted from the first of all.</param>
    public static string GetSeasonLabel(SeasonalCycleConfig config, int season) =>
        config.Seasons[Math.Min(season % config.SeasonsPerCycle, config.Seasons.Count - 1)].AddressableLabel;
}
