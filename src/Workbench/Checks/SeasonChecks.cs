namespace Workbench;

/// <summary>A season's or an album's own prizes are played by the turn whose number they bear, whatever label stands beside it.</summary>
internal static class SeasonChecks
{
    /// <summary>Who comes back late still plays what has ended, and nobody writes prizes for later than this.</summary>
    private const long MsPerYear = 365 * FeatureCalendarResolver.MsPerDay;

    /// <summary>No fault, as time alone makes it so or mends it. But the number may be that of another turn than was meant.</summary>
    public static IEnumerable<string> FindSeasonsOverAYearAhead(DateTime today) =>
        FindSeasonIdRemarks(today).Where(found => !found.IsFault).Select(found => found.Remark);

    [ContentCheck(RunsForEachProfile = true)]
    private static IEnumerable<string> FindWrongSeasonIds() =>
        FindSeasonIdRemarks(DateTime.UtcNow).Where(found => found.IsFault).Select(found => found.Remark);

    private static IEnumerable<(string Remark, bool IsFault)> FindSeasonIdRemarks(DateTime today)
    {
        var now = DateUtils.ToUnixMilliseconds(today);
        var calendar = RemoteFeatures.FeatureCalendar.Value;
        var seasons = SeasonPassFeature.Config.Value.SeasonPasses.Select(own => (own.ID, own.ContentLabel, own.StartTime));
        var albums = CardAlbumFeature.Config.Value.Collections.Select(own => (own.ID, own.ContentLabel, own.StartTime));
        return FindCycleRemarks("season", calendar.SeasonPassCycle, [.. seasons], now)
            .Concat(FindCycleRemarks("album", calendar.CardCollectionCycle, [.. albums], now));
    }

    private static IEnumerable<(string Remark, bool IsFault)> FindCycleRemarks(
        string kind,
        SeasonalCycleConfig? cycle,
        List<(int ID, string Label, long Start)> entries,
        long now
    )
    {
        // Turns without prizes of their own are played by the latest, and what is left of old albums by the first.
        var firstAndLatest = entries.Take(1).Concat(entries.OrderByDescending(entry => entry.Start).Take(1));
        var reusedIds = firstAndLatest.Select(entry => entry.ID).ToList();
        foreach (var labels in entries.GroupBy(entry => entry.ID, entry => entry.Label))
        {
            var id = labels.Key;
            if (labels.Count() > 1)
            {
                yield return ($"{kind} {id} stands there twice, and only the first is played", IsFault: true);
                continue;
            }
            if (cycle is not { Seasons.Count: > 0 } || reusedIds.Contains(id))
                continue;
            if (FindEventRunRemark(cycle, id, labels.First(), now) is var (remark, isFault))
                yield return ($"{kind} {id} {remark}", isFault);
        }
    }

    private static (string Remark, bool IsFault)? FindEventRunRemark(SeasonalCycleConfig cycle, int id, string label, long now)
    {
        var currentId = FeatureCalendarResolver.ResolveSeason(cycle, now)?.SeasonId ?? cycle.StartingID - 1;
        var isOver = id < FeatureCalendarResolver.ResolveSeason(cycle, now - MsPerYear)?.SeasonId;
        var nextIdWithLabel = Enumerable.Range(currentId + 1, cycle.SeasonsPerCycle).FirstOrDefault(HasLabel);
        // The next one with its label is meant, however far away a long cycle puts it.
        var isOverAYearAhead = id > FeatureCalendarResolver.ResolveSeason(cycle, now + MsPerYear)?.SeasonId;
        var isFarAhead = isOverAYearAhead && id > nextIdWithLabel && HasLabel(id);
        // What has ended keeps its label, also when the calendar gets others.
        var isLabelRight = id < currentId || HasLabel(id);
        if (isLabelRight && !isOver && !isFarAhead)
            return null;
        var problem =
            isOver ? "has been over for a year"
            : isFarAhead ? "is more than a year away"
            : $"plays {FeatureCalendarResolver.GetSeasonContentLabel(cycle, id)}, not {label}";
        var hint =
            nextIdWithLabel == 0
                ? $"the calendar has no {label}"
                : $"the next {FeatureCalendarResolver.GetSeasonContentLabel(cycle, nextIdWithLabel)} has {nextIdWithLabel}";
        // Whoever counts the labels comes to a number for which nobody ever wrote prizes.
        var isMiscounted = id < cycle.StartingID || id <= cycle.SeasonsPerCycle;
        var isFault = !isFarAhead && (!isOver || isMiscounted);
        return ($"{problem}: an ID is the number of a turn, and {hint}", isFault);

        bool HasLabel(int seasonId) =>
            string.IsNullOrEmpty(label) || FeatureCalendarResolver.GetSeasonContentLabel(cycle, seasonId) == label;
    }
}
