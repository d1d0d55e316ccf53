namespace RibbonRoom;

public static partial class FeatureCalendar
{
    /// <summary>
    /// Returns the season at the given time. The gap after a season counts as part of the season. If the config lists fewer seasons than a
    /// cycle has, the remaining ones use the content label of the last one.
    /// </summary>
    public static ScheduledSeason? FindScheduledSeason(SeasonalCycleConfig? config, long nowMs)
    {
        if (config is not { Seasons.Count: > 0, SeasonDurationDays: > 0, SeasonsPerCycle: > 0 })
            return null;
        var anchorDate = new DateTime(
            config.AnchorYear,
            config.AnchorMonth,
            config.AnchorDay,
            config.StartHourUTC,
            config.StartMinuteUTC,
            config.StartSecondUTC
        );
        var anchorMs = DateUtils.ToUnixMilliseconds(anchorDate);
        if (nowMs < anchorMs)
            return null;

        var durationMs = config.SeasonDurationDays * DateUtils.MsPerDay;
        var seasonIndex = (int)((nowMs - anchorMs) / durationMs);
        var seasonId = config.StartingID + seasonIndex;
        var start = anchorMs + seasonIndex * durationMs;
        var end = start + durationMs - config.EndGapSeconds * 1000L;
        return new(start, end, seasonId, GetSeasonContentLabel(config, seasonId));
    }

    /// <summary>
    /// Returns the player's active seasons and the calendar's seasons after them, up to the first one that has not started. Completes the
    /// saved seasons and removes outdated ones.
    /// </summary>
    public static List<ScheduledSeason> UpdateSavedSeasonsAndGetSchedule<T>(SeasonalCycleConfig? cycle, List<T> savedSeasons, long nowMs)
        where T : SeasonRunEntity
    {
        AddMissingSeasonDatesAndContentLabels(cycle, savedSeasons, nowMs);
        var activeSeasons = savedSeasons
            .Where(own => own.EndUnix > 0 && IsEventRunActiveForPlayer(own.StartUnix, own.EndUnix, own.IsEndPopupPending(), nowMs))
            .OrderBy(own => own.StartUnix);
        List<ScheduledSeason> seasons =
        [
            .. activeSeasons.Select(own => new ScheduledSeason(own.StartUnix, own.EndUnix, own.ID, own.ContentLabel ?? "")),
        ];
        AddUpcomingSeasons(seasons, cycle, nowMs);

        savedSeasons.RemoveAll(IsIdReusedByLaterSeason);
        return seasons;

        // A later season can have the same id if the season length in the calendar has changed.
        bool IsIdReusedByLaterSeason(T old) => seasons.Exists(season => season.SeasonId == old.ID && season.StartMs > old.EndUnix);
    }

    private static void AddUpcomingSeasons(List<ScheduledSeason> seasons, SeasonalCycleConfig? cycle, long nowMs)
    {
        var endOfActiveSeasons = seasons.Select(season => season.EndMs).Append(nowMs).Max();
        var searchTime = endOfActiveSeasons;
        while (!HasFutureSeason() && FindScheduledSeason(cycle, searchTime) is { } season)
        {
            // In the gap after a season, the calendar still returns that season.
            var hasOnlyGapLeft = season.EndMs <= endOfActiveSeasons;
            var isAlreadyListed = seasons.Exists(listed => listed.SeasonId == season.SeasonId);
            if (!hasOnlyGapLeft && !isAlreadyListed)
                seasons.Add(season);
            var startOfFollowingSeason = season.EndMs + cycle!.EndGapSeconds * 1000L;
            searchTime = startOfFollowingSeason;
        }

        bool HasFutureSeason() => seasons.Exists(season => season.StartMs > nowMs);
    }

    public static string GetSeasonContentLabel(SeasonalCycleConfig? config, int seasonId)
    {
        if (config is not { Seasons.Count: > 0, SeasonsPerCycle: > 0 })
            return "";
        var indexInCycle = GetCyclicIndex(seasonId - config.StartingID, config.SeasonsPerCycle);
        return config.Seasons[Math.Min(indexInCycle, config.Seasons.Count - 1)].ContentLabel;
    }

    /// <summary>Adds the dates and the content label to seasons from older saves, which may only contain the id.</summary>
    private static void AddMissingSeasonDatesAndContentLabels(
        SeasonalCycleConfig? cycle,
        IEnumerable<SeasonRunEntity> savedSeasons,
        long nowMs
    )
    {
        if (FindScheduledSeason(cycle, nowMs) is not { } current)
            return;
        foreach (var season in savedSeasons.Where(season => season.ContentLabel == null))
        {
            if (season.EndUnix == 0)
            {
                var seasonsFromNow = season.ID - current.SeasonId;
                SetSeasonDatesFromCalendar(season, cycle!, nowMs + seasonsFromNow * cycle!.SeasonDurationDays * DateUtils.MsPerDay);
            }
            season.ContentLabel = GetSeasonContentLabel(cycle, season.ID);
        }
    }

    private static void SetSeasonDatesFromCalendar(SeasonRunEntity season, SeasonalCycleConfig cycle, long timeInSeasonMs)
    {
        var scheduled = FindScheduledSeason(cycle, timeInSeasonMs);
        season.StartUnix = scheduled?.StartMs ?? season.StartUnix;
        season.EndUnix = scheduled?.EndMs ?? season.EndUnix;
    }
}
