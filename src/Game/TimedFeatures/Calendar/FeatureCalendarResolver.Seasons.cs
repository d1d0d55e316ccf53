namespace RibbonRoom;

public static partial class FeatureCalendarResolver
{
    /// <summary>The season of a time; the gap after a season still belongs to it. A short list of seasons repeats its last label.</summary>
    public static ResolvedMonthlyFeature? ResolveSeasonalCycle(SeasonalCycleConfig? config, long nowMs)
    {
        if (config is not { Seasons.Count: > 0, SeasonDurationDays: > 0, SeasonsPerCycle: > 0 })
            return null;
        var anchor = DateUtils.TotalMilliseconds(
            new DateTime(
                config.AnchorYear,
                config.AnchorMonth,
                config.AnchorDay,
                config.StartHourUTC,
                config.StartMinuteUTC,
                config.StartSecondUTC
            )
        );
        if (nowMs < anchor)
            return null;

        var duration = config.SeasonDurationDays * MsPerDay;
        var season = (int)((nowMs - anchor) / duration);
        var start = anchor + season * duration;
        return new(
            start,
            start + duration - config.EndGapSeconds * 1000L,
            config.StartingID + season,
            GetSeasonLabel(config, config.StartingID + season)
        );
    }

    /// <summary>The player's own turns, and what the calendar has after them, if anything, up to the first that is yet to begin.</summary>
    public static List<ResolvedMonthlyFeature> ResolveSeasons<T>(SeasonalCycleConfig? cycle, List<T> known, long nowMs)
        where T : SeasonTurnEntity
    {
        FindFirstTurns(cycle, known, nowMs);
        List<ResolvedMonthlyFeature> turns =
        [
            .. known
                .Where(own => own.EndUnix > 0 && IsHers(own.StartUnix, own.EndUnix, own.IsOwing(), nowMs))
                .OrderBy(own => own.StartUnix)
                .Select(own => new ResolvedMonthlyFeature(own.StartUnix, own.EndUnix, own.ID, own.ContentLabel ?? "")),
        ];
        var end = turns.Select(turn => turn.EndTime).Append(nowMs).Max();
        var next = ResolveSeasonalCycle(cycle, end);
        while (next is { } turn && !turns.Exists(listed => listed.StartTime > nowMs))
        {
            if (turn.EndTime > end && !turns.Exists(listed => listed.ContentID == turn.ContentID))
                turns.Add(turn);
            next = ResolveSeasonalCycle(cycle, turn.EndTime + cycle!.EndGapSeconds * 1000L);
        }
        // With other lengths a number may come again.
        known.RemoveAll(old => turns.Exists(turn => turn.ContentID == old.ID && old.EndUnix < turn.StartTime));
        return turns;
    }

    public static string GetSeasonLabel(SeasonalCycleConfig? config, int contentID) =>
        config is { Seasons.Count: > 0, SeasonsPerCycle: > 0 }
            ? config.Seasons[Math.Min(Wrap(contentID - config.StartingID, config.SeasonsPerCycle), config.Seasons.Count - 1)].ContentLabel
            : "";

    /// <summary>Older records know their turns by the number alone, or don't name the content.</summary>
    private static void FindFirstTurns(SeasonalCycleConfig? cycle, IEnumerable<SeasonTurnEntity> known, long nowMs)
    {
        if (ResolveSeasonalCycle(cycle, nowMs) is not { } current)
            return;
        foreach (var old in known.Where(old => old.ContentLabel == null))
        {
            var away = (old.ID - current.ContentID) * cycle!.SeasonDurationDays * MsPerDay;
            if (old.EndUnix == 0 && ResolveSeasonalCycle(cycle, nowMs + away) is { } turn)
                (old.StartUnix, old.EndUnix) = (turn.StartTime, turn.EndTime);
            old.ContentLabel = GetSeasonLabel(cycle, old.ID);
        }
    }
}
