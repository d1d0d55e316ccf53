namespace RibbonRoom;

/// <summary>Finds the events, seasons and offers that the calendar schedules. All times are UTC milliseconds.</summary>
public static partial class FeatureCalendar
{
    /// <summary>Monday 13 January 2025. All weeks are counted from this date.</summary>
    public const long StartOfWeekZeroMs = 1736726400000;
    public const long MsPerWeek = 7 * DateUtils.MsPerDay;

    /// <summary>Limits the search, because the downloaded calendar could contain a very long cycle.</summary>
    private const int MaxCalendarWeeksToSearch = 520;

    /// <summary>
    /// Returns true if an event run is active for this player. The start and end come from the player's save, because changes of the
    /// calendar do not affect a run that the player has joined.
    /// </summary>
    /// <param name="isEndPopupPending">True if the player has joined the run and its end popup was not shown yet.</param>
    public static bool IsEventRunActiveForPlayer(long startMs, long endMs, bool isEndPopupPending, long nowMs) =>
        startMs <= nowMs && (nowMs < endMs || isEndPopupPending);

    public static int GetWeekIndexInCycle(long nowMs, int cycleWeeks) => GetCyclicIndex(GetConsecutiveWeekNumber(nowMs), cycleWeeks);

    public static long GetWeekStartMs(long nowMs) => StartOfWeekZeroMs + GetConsecutiveWeekNumber(nowMs) * MsPerWeek;

    /// <summary>
    /// Returns true if the date is in the period, including its first and last day. A period can extend over the new year.
    /// </summary>
    public static bool IsInYearlyDateRange(long timeMs, int startMonth, int startDay, int endMonth, int endDay)
    {
        var date = DateTime.UnixEpoch.AddMilliseconds(timeMs);
        var day = date.Month * 100 + date.Day;
        var firstDay = startMonth * 100 + startDay;
        var lastDay = endMonth * 100 + endDay;
        var crossesNewYear = lastDay < firstDay;
        return crossesNewYear ? day >= firstDay || day <= lastDay : day >= firstDay && day <= lastDay;
    }

    public static CalendarWeekPart? FindCurrentPartOfWeek(FeatureCalendarConfig? calendar, long nowMs)
    {
        foreach (var (week, weekStart) in GetPreviousCurrentAndNextWeeks(calendar, nowMs, lastWeekOffset: 1))
        foreach (var (index, part) in (week.Parts ?? []).Index())
        {
            var (start, end) = GetEventStartAndEnd(weekStart, part.StartDay, part.DurationDays);
            var isInGapBeforePart = nowMs < start;
            if (isInGapBeforePart)
                return new(week.WeekIndex, PartIndexInWeek: -1, PartStartMs: nowMs, PartEndMs: start);
            if (nowMs < end)
                return new(week.WeekIndex, index, start, end);
        }
        return null;
    }

    private static long GetConsecutiveWeekNumber(long timeMs) => (long)Math.Floor((timeMs - StartOfWeekZeroMs) / (double)MsPerWeek);

    private static int GetCyclicIndex(long value, int count) => (int)((value % count + count) % count);

    private static bool ContainsDate(YearlyPeriod period, long timeMs) =>
        IsInYearlyDateRange(timeMs, period.StartMonth, period.StartDay, period.EndMonth, period.EndDay);

    private static (long Start, long End) GetEventStartAndEnd(long weekStartMs, int startDay, int durationDays) =>
        (weekStartMs + startDay * DateUtils.MsPerDay, weekStartMs + (startDay + durationDays) * DateUtils.MsPerDay);

    /// <summary>Returns the start of a week and its index in the cycle. The offset is the number of weeks from the current week.</summary>
    private static (int Index, long Start) GetCycleIndexAndStartOfWeek(WeeklyRotationConfig rotation, long nowMs, int weekOffset)
    {
        var index = GetCyclicIndex(GetConsecutiveWeekNumber(nowMs) + weekOffset, rotation.CycleWeeks);
        var monday = GetWeekStartMs(nowMs) + weekOffset * MsPerWeek;
        return (index, monday + rotation.StartHourUTC * DateUtils.MsPerHour + rotation.StartMinuteUTC * DateUtils.MsPerMinute);
    }

    // Returns the previous, the current and the following weeks. The previous week may still be running, because weeks start some hours
    // after Monday begins.
    private static IEnumerable<(EventWeekConfig Week, long Start)> GetPreviousCurrentAndNextWeeks(
        FeatureCalendarConfig? calendar,
        long nowMs,
        int? lastWeekOffset = null
    )
    {
        if (calendar?.WeeklyRotation is not { CycleWeeks: > 0, Weeks: { } weeks } rotation)
            yield break;
        lastWeekOffset ??= Math.Min(rotation.CycleWeeks, MaxCalendarWeeksToSearch) - 1;
        for (var weekOffset = -1; weekOffset <= lastWeekOffset; weekOffset++)
        {
            var (index, start) = GetCycleIndexAndStartOfWeek(rotation, nowMs, weekOffset);
            var week = weeks.Find(candidate => candidate.WeekIndex == index);
            if (week != null)
                yield return (week, start);
        }
    }

    private static IEnumerable<(ScheduledEventConfig Slot, long Start, long End)> GetScheduledEvents(EventWeekConfig week, long weekStartMs)
    {
        foreach (var part in week.Parts ?? [])
        {
            var (start, end) = GetEventStartAndEnd(weekStartMs, part.StartDay, part.DurationDays);
            foreach (var slot in part.Events ?? [])
                yield return (slot, start, end);
        }
        foreach (var slot in week.FullWeekEvents ?? [])
            yield return (slot, weekStartMs, weekStartMs + MsPerWeek);
    }

    /// <summary>
    /// Counts how often an event was scheduled, from week 0 up to and including the week of the given time.
    /// </summary>
    private static int CountEventRunsUntil(WeeklyRotationConfig rotation, long timeMs, Func<EventWeekConfig, int> countRunsInWeek)
    {
        if (rotation is not { CycleWeeks: > 0, Weeks: { } weeks })
            return 0;
        var (completeCycles, weekInCycle) = Math.DivRem(GetConsecutiveWeekNumber(timeMs), rotation.CycleWeeks);
        var countInCompleteCycles = weeks.Sum(countRunsInWeek) * (int)completeCycles;
        var countInCurrentCycle = weeks.Where(week => week.WeekIndex <= weekInCycle).Sum(countRunsInWeek);
        return countInCompleteCycles + countInCurrentCycle;
    }
}
