/*
 * Chooses the board week to show and the id of its content. FindScheduledBoardWeek takes the first
 * week in the rotation that has a board slot and has not ended, counts the board weeks up to it,
 * and turns that count into an id from the yearly theme, the default list or the slot. The id
 * follows from the calendar and the time alone, so no state is saved.
 */
namespace RibbonRoom;

// Finds the next board week and its theme.
public static partial class FeatureCalendar
{
    /// <summary>Returns the first board week that has not ended.</summary>
    public static ScheduledBoardWeek? FindScheduledBoardWeek(FeatureCalendarConfig? calendar, long nowMs)
    {
        foreach (var (week, start) in GetPreviousCurrentAndNextWeeks(calendar, nowMs))
        {
            var slot = week.FullWeekEvents?.Find(candidate => candidate.IsBoardEvent);
            if (slot == null || start + MsPerWeek <= nowMs)
                continue;
            var runIndex = CountBoardWeekRunsUntil(start, calendar!.WeeklyRotation!);
            var boardEventIndex = GetScheduledBoardWeekId(calendar, start, runIndex, slot.BoardEventIndex);
            return new(TeaserStartMs: start, EventStartMs: start, EventDurationMs: MsPerWeek, boardEventIndex);
        }
        return null;
    }

    public static int CountBoardWeekRunsUntil(long startTimeMs, WeeklyRotationConfig rotation) =>
        CountEventRunsUntil(rotation, startTimeMs, week => week.FullWeekEvents?.Count(slot => slot.IsBoardEvent) ?? 0);

    public static int GetScheduledBoardWeekId(FeatureCalendarConfig calendar, long atTimeMs, int boardWeekRunCount, int defaultBoardWeekId)
    {
        var theme = calendar.BoardEventYearlyThemes?.Find(period => ContainsDate(period, atTimeMs));
        // The count includes the board week itself, so run 1 uses the defaults and run 2 the
        // theme.
        var isDefaultsTurn = theme is { AlternateWithDefaults: true } && int.IsOddInteger(boardWeekRunCount);
        if (theme != null && !isDefaultsTurn)
            return theme.BoardEventIndex;
        var defaultIndexes = calendar.DefaultBoardEventIndexes;
        // With three defaults, run 4 takes index 1 (4 % 3).
        return defaultIndexes is { Count: > 0 }
            ? defaultIndexes[GetCyclicIndex(boardWeekRunCount, defaultIndexes.Count)]
            : defaultBoardWeekId;
    }
}
