namespace Workbench;

/// <summary>Checks the IDs of seasons and albums. The ID, not the label, determines in which event run their rewards are used.</summary>
internal static class SeasonChecks
{
    /// <summary>
    /// IDs of seasons further away than this are reported: players can return up to a year after a season's end, and designers write
    /// rewards at most a year ahead.
    /// </summary>
    private const long MsPerYear = 365 * DateUtils.MsPerDay;

    /// <summary>Returns seasons and albums that start more than a year ahead. This is not an error, but the ID may be wrong.</summary>
    public static IEnumerable<string> FindSeasonsStartingInOverAYear(DateTime today) =>
        FindSeasonIdErrorsAndWarnings(today).Where(found => !found.IsFault).Select(found => found.Remark);

    [ContentCheck(RunsForEachConfigProfile = true)]
    private static IEnumerable<string> FindWrongSeasonIds() =>
        FindSeasonIdErrorsAndWarnings(DateTime.UtcNow).Where(found => found.IsFault).Select(found => found.Remark);

    private static IEnumerable<(string Remark, bool IsFault)> FindSeasonIdErrorsAndWarnings(DateTime today)
    {
        var now = DateUtils.ToUnixMilliseconds(today);
        var calendar = RemoteFeatures.FeatureCalendar.Value;
        var seasons = SeasonPassFeature.RemoteConfig.Value.SeasonPasses.Select(own => (own.ID, own.ContentLabel, own.StartTime));
        var albums = CardAlbumFeature.RemoteConfig.Value.Collections.Select(own => (own.ID, own.ContentLabel, own.StartTime));
        return FindSeasonCycleErrorsAndWarnings("season", calendar.SeasonPassCycle, [.. seasons], now)
            .Concat(FindSeasonCycleErrorsAndWarnings("album", calendar.CardCollectionCycle, [.. albums], now));
    }

    private static IEnumerable<(string Remark, bool IsFault)> FindSeasonCycleErrorsAndWarnings(
        string kind,
        SeasonalCycleConfig? cycle,
        List<(int ID, string Label, long Start)> entries,
        long nowMs
    )
    {
        var entryUsedByOldAlbums = entries.Take(1);
        var entryUsedByRunsWithoutRewards = entries.OrderByDescending(entry => entry.Start).Take(1);
        var idsUsedByOtherRuns = entryUsedByOldAlbums.Concat(entryUsedByRunsWithoutRewards).Select(entry => entry.ID).ToList();
        foreach (var labels in entries.GroupBy(entry => entry.ID, entry => entry.Label))
        {
            var id = labels.Key;
            if (labels.Count() > 1)
            {
                yield return ($"{kind} {id} is listed twice, but only the first entry is used", IsFault: true);
                continue;
            }
            if (cycle is not { Seasons.Count: > 0 } || idsUsedByOtherRuns.Contains(id))
                continue;
            var found = FindSeasonErrorOrWarning(kind, cycle, id, labels.First(), nowMs);
            if (found != null)
                yield return ($"{kind} {id} {found.Value.Remark}", found.Value.IsFault);
        }
    }

    private static (string Remark, bool IsFault)? FindSeasonErrorOrWarning(
        string kind,
        SeasonalCycleConfig cycle,
        int id,
        string label,
        long nowMs
    )
    {
        var currentId = FeatureCalendar.FindScheduledSeason(cycle, nowMs)?.SeasonId ?? cycle.StartingID - 1;
        var nextIdWithLabel = Enumerable.Range(currentId + 1, cycle.SeasonsPerCycle).FirstOrDefault(HasLabel);

        var endedOverAYearAgo = id < FeatureCalendar.FindScheduledSeason(cycle, nowMs - MsPerYear)?.SeasonId;
        if (endedOverAYearAgo)
        {
            // The designer may have entered the position of the season's label in the cycle instead of the ID of the event run.
            var isProbablyListPosition = id < cycle.StartingID || id <= cycle.SeasonsPerCycle;
            return ($"ended more than a year ago: {GetHint()}", IsFault: isProbablyListPosition);
        }

        // Past event runs are not checked, because they keep their label even if the calendar changes.
        var isPastRun = id < currentId;
        if (isPastRun)
            return null;
        if (!HasLabel(id))
            return ($"uses {FeatureCalendar.GetSeasonContentLabel(cycle, id)}, not {label}: {GetHint()}", IsFault: true);

        // In a long cycle, the next event run with the right label can be more than a year ahead.
        var isNextRunWithLabel = id == nextIdWithLabel;
        var startsInOverAYear = id > FeatureCalendar.FindScheduledSeason(cycle, nowMs + MsPerYear)?.SeasonId;
        return startsInOverAYear && !isNextRunWithLabel ? ($"starts in more than a year: {GetHint()}", IsFault: false) : null;

        string GetHint()
        {
            var isLabelInCalendar = nextIdWithLabel != 0;
            var nextRunWithLabel = isLabelInCalendar
                ? $"the next {FeatureCalendar.GetSeasonContentLabel(cycle, nextIdWithLabel)} has the ID {nextIdWithLabel}"
                : $"the calendar has no {label}";
            return $"IDs count all {kind}s of the calendar, and {nextRunWithLabel}";
        }

        bool HasLabel(int seasonId) => string.IsNullOrEmpty(label) || FeatureCalendar.GetSeasonContentLabel(cycle, seasonId) == label;
    }
}
