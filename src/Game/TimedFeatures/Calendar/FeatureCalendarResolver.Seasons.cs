namespace RibbonRoom;

public static partial class FeatureCalendarResolver
{
    /// <summary>The season of a time; the gap after a season still belongs to it. A short list of seasons repeats its last label.</summary>
    public static ScheduledSeason? ResolveSeason(SeasonalCycleConfig? config, long nowMs)
    {
        if (config is not { Seasons.Count: > 0, SeasonDurationDays: > 0, SeasonsPerCycle: > 0 })
            return null;
        var anchor = DateUtils.ToUnixMilliseconds(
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
            GetSeasonContentLabel(config, config.StartingID + season)
        );
    }

    /// <summary>The player's own turns, and what the calendar has after them, if anything, up to the first that is yet to begin.</summary>
    public static List<ScheduledSeason> ResolveSeasons<T>(SeasonalCycleConfig? cycle, List<T> knownSeasons, long nowMs)
        where T : SeasonTurnEntity
    {
        FillMissingSeasonData(cycle, knownSeasons, nowMs);
        List<ScheduledSeason> turns =
        [
            .. knownSeasons
                .Where(own => own.EndUnix > 0 && IsActiveForPlayer(own.StartUnix, own.EndUnix, own.IsEndPopupPending(), nowMs))
                .OrderBy(own => own.StartUnix)
                .Select(own => new ScheduledSeason(own.StartUnix, own.EndUnix, own.ID, own.ContentLabel ?? "")),
        ];
        var end = turns.Select(turn => turn.EndTime).Append(nowMs).Max();
        var next = ResolveSeason(cycle, end);
        while (next is { } turn && !turns.Exists(listed => listed.StartTime > nowMs))
        {
            if (turn.EndTime > end && !turns.Exists(listed => listed.SeasonId == turn.SeasonId))
                turns.Add(turn);
            next = ResolveSeason(cycle, turn.EndTime + cycle!.EndGapSeconds * 1000L);
        }
        // With other lengths a number may come again.
        knownSeasons.RemoveAll(old => turns.Exists(turn => turn.SeasonId == old.ID && old.EndUnix < turn.StartTime));
        return turns;
    }

    public static string GetSeasonContentLabel(SeasonalCycleConfig? config, int contentID) =>
        config is { Seasons.Count: > 0, SeasonsPerCycle: > 0 }
            ? config
                .Seasons[Math.Min(WrapIndex(contentID - config.StartingID, config.SeasonsPerCycle), config.Seasons.Count - 1)]
                .ContentLabel
            : "";

    /// <summary>Older records know their turns by the number alone, or don't name the content.</summary>
    private static void FillMissingSeasonData(SeasonalCycleConfig? cycle, IEnumerable<SeasonTurnEntity> knownSeasons, long nowMs)
    {
        if (ResolveSeason(cycle, nowMs) is not { } current)
            return;
        foreach (var old in knownSeasons.Where(old => old.ContentLabel == null))
        {
            var away = (old.ID - current.SeasonId) * cycle!.SeasonDurationDays * MsPerDay;
            if (old.EndUnix == 0 && ResolveSeason(cycle, nowMs + away) is { } turn)
                (old.StartUnix, old.EndUnix) = (turn.StartTime, turn.EndTime);
            old.ContentLabel = GetSeasonContentLabel(cycle, old.ID);
        }
    }
}
