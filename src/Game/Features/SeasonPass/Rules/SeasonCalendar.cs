namespace VevazAzovaz.TimedFeatures;

/// <summary>Turns the cycle of seasons into the seasons that matter now.</summary>
public static class SeasonCalendar
{
    /// <summary>
    /// The season of this moment and the next one, and before them the last that the player opened, for as long as it owes her anything:
    /// she may have been away for months. Without a cycle the configured seasons stand as they are.
    /// </summary>
    public static List<VeskModelSeasonPassItem> Resolve(
        VeskModelSeasonPassConfig config,
        SeasonalCycleConfig? cycle,
        SeasonPassEntity? record,
        long nowMs
    )
    {
        if (config.SeasonPasses.Count == 0 || FeatureCalendarResolver.ResolveSeasonalCycle(cycle, nowMs) is not { } current)
            return config.SeasonPasses.ConvertAll(Copy);

        var turns = new List<ResolvedMonthlyFeature>();
        var owing = record?.Seasons.FindAll(season => season.ID < current.ContentID && !season.Removed && season.IsTouched());
        if (owing?.MaxBy(season => season.ID) is { } last && AtDistance(last.ID - current.ContentID) is { } earlier)
            turns.Add(earlier);
        turns.Add(current);
        if (AtDistance(1) is { } next)
            turns.Add(next);
        return turns.ConvertAll(turn => Make(config, turn, nowMs));

        ResolvedMonthlyFeature? AtDistance(int seasons) =>
            FeatureCalendarResolver.ResolveSeasonalCycle(
                cycle,
                current.StartTime + seasons * cycle!.SeasonDurationDays * DateUtils.OneDayInMilliSeconds
            );
    }

    private static VeskModelSeasonPassItem Make(VeskModelSeasonPassConfig config, ResolvedMonthlyFeature turn, long nowMs)
    {
        // A season without rules of its own is played by the latest.
        var season = Copy(config.SeasonPasses.Find(season => season.ID == turn.ContentID) ?? config.GetLatestSeason()!);
        (season.ID, season.StartTime) = (turn.ContentID, turn.StartTime);
        // For who is in it a switch is an end like any other.
        season.EndTime = season.Enabled ? turn.EndTime : Math.Min(turn.EndTime, nowMs);
        if (turn.AddressableLabel != "")
            season.AddressableLabel = turn.AddressableLabel;
        return season;
    }

    /// <summary>The steps that a player has begun take their place in the season, and are none of the next player's.</summary>
    private static VeskModelSeasonPassItem Copy(VeskModelSeasonPassItem season) =>
        JsonConvert.DeserializeObject<VeskModelSeasonPassItem>(JsonConvert.SerializeObject(season))!;
}
