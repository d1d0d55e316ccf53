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
        var knownSeasons = savedSeasons?.Seasons ?? [];
        // It pays what it owes, and makes room.
        if (FeatureCalendarResolver.ResolveSeason(cycle, nowMs) is { } currentSeason)
            foreach (var endlessSeason in knownSeasons.FindAll(season => season.EndUnix == LegacyEndlessSeasonEndMs))
                endlessSeason.EndUnix = currentSeason.StartTime - 1;

        var relevantSeasons = FeatureCalendarResolver
            .ResolveSeasons(cycle, knownSeasons, nowMs)
            .ConvertAll(scheduledSeason => CreateSeason(config, scheduledSeason, nowMs));
        if (cycle != null)
            return relevantSeasons;
        var otherConfiguredSeasons = config.SeasonPasses.FindAll(configured =>
            configured.EndTime > nowMs && !relevantSeasons.Exists(season => season.ID == configured.ID)
        );
        relevantSeasons.AddRange(otherConfiguredSeasons.Select(CopySeason));
        return relevantSeasons;
    }

    private static SeasonPassConfigItem CreateSeason(SeasonPassConfig config, ScheduledSeason scheduledSeason, long nowMs)
    {
        // A season without rules of its own is played by the latest.
        var seasonConfig = config.SeasonPasses.Find(season => season.ID == scheduledSeason.SeasonId) ?? config.GetLatestSeason()!;
        var season = CopySeason(seasonConfig);
        season.ID = scheduledSeason.SeasonId;
        season.StartTime = scheduledSeason.StartTime;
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
