namespace RibbonRoom;

/// <summary>Turns the cycle of seasons into the seasons that matter now.</summary>
public static class SeasonCalendar
{
    /// <summary>Where the calendar had no turn, earlier versions began a season that was to end in the year 2100.</summary>
    private const long EndlessEnd = 4102444800000;

    /// <summary>
    /// The season that the player is in, or that still owes her anything, and the next: she may have been away for months. Where the calendar
    /// has no cycle, the configured seasons follow in their own days.
    /// </summary>
    public static List<SeasonPassConfigItem> Resolve(
        SeasonPassConfig config,
        SeasonalCycleConfig? cycle,
        SeasonPassEntity? record,
        long nowMs
    )
    {
        if (config.SeasonPasses.Count == 0)
            return [];
        var known = record?.Seasons ?? [];
        // It pays what it owes, and makes room.
        if (FeatureCalendarResolver.ResolveSeasonalCycle(cycle, nowMs) is { } present)
            known.FindAll(season => season.EndUnix == EndlessEnd).ForEach(season => season.EndUnix = present.StartTime - 1);
        var seasons = FeatureCalendarResolver.ResolveSeasons(cycle, known, nowMs).ConvertAll(turn => Make(config, turn, nowMs));
        if (cycle == null)
            seasons.AddRange(
                config.SeasonPasses.FindAll(own => own.EndTime > nowMs && !seasons.Exists(hers => hers.ID == own.ID)).Select(Copy)
            );
        return seasons;
    }

    private static SeasonPassConfigItem Make(SeasonPassConfig config, ResolvedMonthlyFeature turn, long nowMs)
    {
        // A season without rules of its own is played by the latest.
        var season = Copy(config.SeasonPasses.Find(season => season.ID == turn.ContentID) ?? config.GetLatestSeason()!);
        (season.ID, season.StartTime) = (turn.ContentID, turn.StartTime);
        // For who is in it a switch is an end like any other.
        season.EndTime = season.Enabled ? turn.EndTime : Math.Min(turn.EndTime, nowMs);
        if (turn.ContentLabel != "")
            season.ContentLabel = turn.ContentLabel;
        return season;
    }

    /// <summary>The steps that a player has begun take their place in the season, and are none of the next player's.</summary>
    private static SeasonPassConfigItem Copy(SeasonPassConfigItem season) =>
        JsonConvert.DeserializeObject<SeasonPassConfigItem>(JsonConvert.SerializeObject(season))!;
}
