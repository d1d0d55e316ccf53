namespace RibbonRoom;

/// <summary>Determines the player's current and next season from the feature calendar.</summary>
public static class CurrentAndNextSeasonFinder
{
    /// <summary>The end time that earlier versions saved for seasons without an entry in the calendar.</summary>
    private const long SavedEndMsOfEndlessSeasons = 4102444800000;

    /// <summary>
    /// Returns the next season, and all seasons that the player takes part in or can still get rewards from. If the calendar has no cycle
    /// of seasons, the other configured seasons that have not ended are added.
    /// </summary>
    public static List<SeasonConfig> GetCurrentAndNextSeasons(
        SeasonPassConfig config,
        SeasonalCycleConfig? cycle,
        SeasonPassEntity? savedSeasons,
        long nowMs
    )
    {
        if (config.SeasonPasses.Count == 0)
            return [];
        var knownSeasons = savedSeasons?.Seasons ?? [];
        if (cycle != null)
        {
            EndSavedEndlessSeasons(knownSeasons, cycle, nowMs);
            return CreateSeasonsOfPlayerAndCalendar(config, cycle, knownSeasons, nowMs);
        }

        var seasonsOfPlayer = CreateSeasonsOfPlayerAndCalendar(config, cycle: null, knownSeasons, nowMs);
        var otherConfiguredSeasons = config.SeasonPasses.FindAll(configured =>
            configured.EndTime > nowMs && !seasonsOfPlayer.Exists(season => season.ID == configured.ID)
        );
        return [.. seasonsOfPlayer, .. otherConfiguredSeasons.Select(CopySeasonConfig)];
    }

    private static List<SeasonConfig> CreateSeasonsOfPlayerAndCalendar(
        SeasonPassConfig config,
        SeasonalCycleConfig? cycle,
        List<SavedSeasonEntity> savedSeasons,
        long nowMs
    ) =>
        FeatureCalendar
            .UpdateSavedSeasonsAndGetSchedule(cycle, savedSeasons, nowMs)
            .ConvertAll(scheduledSeason => CreateSeasonConfig(config, scheduledSeason, nowMs));

    /// <summary>
    /// Ends seasons whose saved end is in the year 2100, so that their rewards are granted and the current season can start.
    /// </summary>
    private static void EndSavedEndlessSeasons(List<SavedSeasonEntity> savedSeasons, SeasonalCycleConfig cycle, long nowMs)
    {
        if (FeatureCalendar.FindScheduledSeason(cycle, nowMs) is not { } currentSeason)
            return;
        foreach (var endlessSeason in savedSeasons.FindAll(season => season.EndUnix == SavedEndMsOfEndlessSeasons))
            endlessSeason.EndUnix = currentSeason.StartMs - 1;
    }

    private static SeasonConfig CreateSeasonConfig(SeasonPassConfig config, ScheduledSeason scheduledSeason, long nowMs)
    {
        // A season without its own configuration uses that of the season that starts last.
        var seasonConfig = config.SeasonPasses.Find(season => season.ID == scheduledSeason.SeasonId) ?? config.GetSeasonWithLatestStart()!;
        var season = CopySeasonConfig(seasonConfig);
        season.ID = scheduledSeason.SeasonId;
        season.StartTime = scheduledSeason.StartMs;
        // If a season is switched off, it ends now for players who take part in it.
        season.EndTime = season.Enabled ? scheduledSeason.EndMs : Math.Min(scheduledSeason.EndMs, nowMs);
        if (scheduledSeason.ContentLabel != "")
            season.ContentLabel = scheduledSeason.ContentLabel;
        return season;
    }

    /// <summary>Copies the configuration, because the player's saved phases will be written into it.</summary>
    private static SeasonConfig CopySeasonConfig(SeasonConfig season) =>
        JsonConvert.DeserializeObject<SeasonConfig>(JsonConvert.SerializeObject(season))!;
}
