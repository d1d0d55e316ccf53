namespace RibbonRoom;

/// <summary>Turns the cycle of seasons into the seasons that matter now.</summary>
public static class SeasonCalendar
{
    /// <summary>Where the calendar had no turn, earlier versions began a season that was to end in the year 2100.</summary>
    private const long LegacyEndlessSeasonEndMs = 4102444800000;

    /// <summary>
    /// The season that the player is in, or that still owes her anything, and the next: she may have been away for months. Where the calendar
    /// has no cycle, the configured seasons follow in their own days.
    /// </summary>
    public static List<SeasonPassConfigItem> GetRelevantSeasons(
        SeasonPassConfig config,
        SeasonalCycleConfig? cycle,
        SeasonPassEntity? savedSeasons,
        long nowMs
    )
    {
        if (config.SeasonPasses.Count == 0)
            return [];
        var known = savedSeasons?.Seasons ?? [];
        // It pays what it owes, and makes room.
        if (FeatureCalendarResolver.ResolveSeason(cycle, nowMs) is { } present)
            known.FindAll(season => season.EndUnix == LegacyEndlessSeasonEndMs).ForEach(season => season.EndUnix = present.StartTime - 1);
        var seasons = FeatureCalendarResolver.ResolveSeasons(cycle, known, nowMs).ConvertAll(turn => CreateSeason(config, turn, nowMs));
        if (cycle == null)
            seasons.AddRange(
                config.SeasonPasses.FindAll(own => own.EndTime > nowMs && !seasons.Exists(hers => hers.ID == own.ID)).Select(CopySeason)
            );
        return seasons;
    }

    private static SeasonPassConfigItem CreateSeason(SeasonPassConfig config, ScheduledSeason scheduledSeason, long nowMs)
    {
        // A season without rules of its own is played by the latest.
        var season = CopySeason(config.SeasonPasses.Find(season => season.ID == scheduledSeason.SeasonId) ?? config.GetLatestSeason()!);
        (season.ID, season.StartTime) = (scheduledSeason.SeasonId, scheduledSeason.StartTime);
        // For who is in it a switch is an end like any other.
        season.EndTime = season.Enabled ? scheduledSeason.EndTime : Math.Min(scheduledSeason.EndTime, nowMs);
        if (scheduledSeason.ContentLabel != "")
            season.ContentLabel = scheduledSeason.ContentLabel;
        return season;
    }

    /// <summary>The steps that a player has begun take their place in the season, and are none of the next player's.</summary>
    private static SeasonPassConfigItem CopySeason(SeasonPassConfigItem season) =>
        JsonConvert.DeserializeObject<SeasonPassConfigItem>(JsonConvert.SerializeObject(season))!;
}
