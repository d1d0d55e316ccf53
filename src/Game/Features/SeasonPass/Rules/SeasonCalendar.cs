namespace RibbonRoom.TimedFeatures;

/// <summary>Turns the cycle of seasons into the seasons that matter now.</summary>
public static class SeasonCalendar
{
    /// <summary>
    /// The season that the player is in, or that still owes her anything, and the next: she may have been away for months. Without a cycle the
    /// configured seasons stand as they are.
    /// </summary>
    public static List<SeasonPassConfigItem> Resolve(
        SeasonPassConfig config,
        SeasonalCycleConfig? cycle,
        SeasonPassEntity? record,
        long nowMs
    )
    {
        var turns =
            config.SeasonPasses.Count == 0 || cycle == null
                ? []
                : FeatureCalendarResolver.ResolveSeasons(cycle, record?.Seasons ?? [], nowMs);
        return turns.Count == 0 ? config.SeasonPasses.ConvertAll(Copy) : turns.ConvertAll(turn => Make(config, turn, nowMs));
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
