namespace Workbench;

/// <summary>A season's or an album's own prizes are played by the turn whose number they bear, whatever label stands beside it.</summary>
internal static class SeasonChecks
{
    /// <summary>Who comes back late still plays what has ended.</summary>
    private const long LatestReturn = 365 * FeatureCalendarResolver.MsPerDay;

    [ContentCheck(EachProfile = true)]
    private static IEnumerable<string> Faults()
    {
        var calendar = RemoteFeatures.FeatureCalendar.Value;
        var seasons = SeasonPassFeature.Config.Value.SeasonPasses.Select(own => (own.ID, own.ContentLabel, own.StartTime));
        var albums = CardAlbumFeature.Config.Value.Collections.Select(own => (own.ID, own.ContentLabel, own.StartTime));
        return FaultsOf("season", calendar.SeasonPassCycle, [.. seasons])
            .Concat(FaultsOf("album", calendar.CardCollectionCycle, [.. albums]));
    }

    private static IEnumerable<string> FaultsOf(string kind, SeasonalCycleConfig? cycle, List<(int ID, string Label, long Start)> entries)
    {
        // Turns without prizes of their own are played by the latest, and what is left of old albums by the first.
        var standIns = entries.Take(1).Concat(entries.OrderByDescending(entry => entry.Start).Take(1)).Select(entry => entry.ID);
        foreach (var same in entries.GroupBy(entry => entry.ID, entry => entry.Label))
            if (same.Count() > 1)
                yield return $"{kind} {same.Key} stands there twice, and only the first is played";
            else if (cycle is { Seasons.Count: > 0 } && !standIns.Contains(same.Key) && FaultOf(cycle, same.Key, same.First()) is { } fault)
                yield return $"{kind} {same.Key} {fault}";
    }

    private static string? FaultOf(SeasonalCycleConfig cycle, int id, string label)
    {
        var now = DateTimeOffset.UtcNow.ToUnixTimeMilliseconds();
        var running = FeatureCalendarResolver.ResolveSeasonalCycle(cycle, now)?.ContentID ?? cycle.StartingID - 1;
        var isOver = id < FeatureCalendarResolver.ResolveSeasonalCycle(cycle, now - LatestReturn)?.ContentID;
        // What has ended keeps its label, also when the calendar gets others.
        if (!isOver && (id < running || IsNamed(id)))
            return null;
        var next = Enumerable.Range(running + 1, cycle.SeasonsPerCycle).FirstOrDefault(IsNamed);
        return (isOver ? "has been over for a year" : $"plays {FeatureCalendarResolver.GetSeasonLabel(cycle, id)}, not {label}")
            + ": an ID is the number of a turn, and "
            + (next == 0 ? $"the calendar has no {label}" : $"the next {FeatureCalendarResolver.GetSeasonLabel(cycle, next)} has {next}");

        bool IsNamed(int turn) => string.IsNullOrEmpty(label) || FeatureCalendarResolver.GetSeasonLabel(cycle, turn) == label;
    }
}
