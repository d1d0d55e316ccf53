namespace RibbonRoom;

/// <summary>Reads from the calendar what runs at a time. All times are UTC milliseconds.</summary>
public static partial class FeatureCalendarResolver
{
    /// <summary>Monday 13 January 2025, from which all weeks are counted.</summary>
    public const long WeekAnchorMs = 1736726400000;
    public const long MsPerMinute = 60_000,
        MsPerHour = 60 * MsPerMinute,
        MsPerDay = 24 * MsPerHour,
        MsPerWeek = 7 * MsPerDay;

    /// <summary>A calendar comes from outside, and nothing that lies years ahead matters to the player.</summary>
    private const int WeeksLookedAt = 520;

    /// <summary>
    /// Whoever is in a turn plays it to the end that she was told, whatever the calendar says by then, and hears its goodbye. New times begin with
    /// the next. So start and end stand in her record, and nobody counts them again.
    /// </summary>
    /// <param name="isOwing">She has joined, and its goodbye is still to come.</param>
    public static bool IsHers(long startMs, long endMs, bool isOwing, long nowMs) => startMs <= nowMs && (nowMs < endMs || isOwing);

    public static int GetCurrentCycleWeek(long nowMs, int cycleWeeks) => Wrap(WeeksUntil(nowMs), cycleWeeks);

    public static long GetWeekMondayMs(long nowMs) => WeekAnchorMs + WeeksUntil(nowMs) * MsPerWeek;

    /// <summary>Both ends count, and a period may run over the new year.</summary>
    public static bool IsDateInPeriod(long timeMs, int startMonth, int startDay, int endMonth, int endDay)
    {
        var date = DateTime.UnixEpoch.AddMilliseconds(timeMs);
        var (day, first, last) = (date.Month * 100 + date.Day, startMonth * 100 + startDay, endMonth * 100 + endDay);
        return last < first ? day >= first || day <= last : day >= first && day <= last;
    }

    /// <summary>The first turn of the event that has not ended.</summary>
    public static ResolvedEvent? ResolveRecurringEvent(FeatureCalendarConfig? calendar, int eventID, long nowMs)
    {
        foreach (var (week, weekStart) in WeeksFromTheLast(calendar, nowMs))
        foreach (var (slot, start, end) in TurnsOf(week, weekStart))
        {
            if (slot.EventID != eventID || slot.IsBoardEvent || end <= nowMs)
                continue;
            var label = string.IsNullOrEmpty(slot.ContentLabel)
                ? ResolveThemeLabel(calendar!.YearlyThemeOverrides, eventID, start) ?? ""
                : slot.ContentLabel;
            var chapter = slot.ChapterCount < 1 ? 0 : GetEventOccurrenceIndex(calendar!, eventID, start) % slot.ChapterCount + 1;
            return new(start, start, end, label, slot.AttributeKey, slot.AttributeValue, chapter);
        }
        return null;
    }

    /// <summary>The first week with a board week that has not ended.</summary>
    public static ResolvedBoardEvent? ResolveBoardEvent(FeatureCalendarConfig? calendar, long nowMs)
    {
        foreach (var (week, start) in WeeksFromTheLast(calendar, nowMs))
        {
            if (start + MsPerWeek <= nowMs || week.FullWeekEvents?.Find(slot => slot.IsBoardEvent) is not { } slot)
                continue;
            var occurrence = GetBoardEventOccurrenceIndex(start, calendar!.WeeklyRotation!);
            return new(start, start, MsPerWeek, ResolveBoardEventIndexWithDefaults(calendar, start, occurrence, slot.BoardEventIndex));
        }
        return null;
    }

    public static CalendarPartInfo? GetCurrentPartInfo(FeatureCalendarConfig? calendar, long nowMs)
    {
        foreach (var (week, weekStart) in WeeksFromTheLast(calendar, nowMs, lastOffset: 1))
        foreach (var (index, part) in (week.Parts ?? []).Index())
        {
            var (start, end) = Window(weekStart, part.StartDay, part.DurationDays);
            if (nowMs < start)
                return new(week.WeekIndex, -1, nowMs, start);
            if (nowMs < end)
                return new(week.WeekIndex, index, start, end);
        }
        return null;
    }

    public static void ApplyToRecurringEvent(RecurringEventConfigItem config, ResolvedEvent resolved) =>
        (config.TeaserStartTime, config.StartTime, config.EndTime, config.ContentLabel) = (
            resolved.TeaserStartTime,
            resolved.StartTime,
            resolved.EndTime,
            resolved.ContentLabel
        );

    public static string? ResolveThemeLabel(List<YearlyThemeOverride>? overrides, int eventID, long atTimeMs) =>
        overrides
            ?.Where(themes => themes.EventID == eventID)
            .SelectMany(themes => themes.Periods ?? [])
            .FirstOrDefault(period => Contains(period, atTimeMs))
            ?.ContentLabel;

    public static int GetEventOccurrenceIndex(FeatureCalendarConfig calendar, int eventID, long startTimeMs) =>
        CountTurns(calendar.WeeklyRotation!, startTimeMs, week =>
            TurnsOf(week, 0).Count(turn => turn.Slot.EventID == eventID && !turn.Slot.IsBoardEvent)
        );

    public static int GetBoardEventOccurrenceIndex(long startTimeMs, WeeklyRotationConfig rotation) =>
        CountTurns(rotation, startTimeMs, week => week.FullWeekEvents?.Count(slot => slot.IsBoardEvent) ?? 0);

    public static int ResolveBoardEventIndexWithDefaults(
        FeatureCalendarConfig calendar,
        long atTimeMs,
        int occurrenceIndex,
        int slotFallback
    )
    {
        var theme = calendar.BoardEventYearlyThemes?.Find(period => Contains(period, atTimeMs));
        if (theme != null && !(theme.AlternateWithDefaults && int.IsOddInteger(occurrenceIndex)))
            return theme.BoardEventIndex;
        return calendar.DefaultBoardEventIndexes is { Count: > 0 } indexes ? indexes[Wrap(occurrenceIndex, indexes.Count)] : slotFallback;
    }

    private static long WeeksUntil(long timeMs) => (long)Math.Floor((timeMs - WeekAnchorMs) / (double)MsPerWeek);

    private static int Wrap(long value, int count) => (int)((value % count + count) % count);

    private static bool Contains(YearlyPeriod period, long timeMs) =>
        IsDateInPeriod(timeMs, period.StartMonth, period.StartDay, period.EndMonth, period.EndDay);

    private static (long Start, long End) Window(long weekStart, int startDay, int durationDays) =>
        (weekStart + startDay * MsPerDay, weekStart + (startDay + durationDays) * MsPerDay);

    /// <summary>The place in the cycle and the start of the week that lies so many weeks from now.</summary>
    private static (int Index, long Start) WeekAt(WeeklyRotationConfig rotation, long nowMs, int offset) =>
        (
            Wrap(WeeksUntil(nowMs) + offset, rotation.CycleWeeks),
            GetWeekMondayMs(nowMs) + offset * MsPerWeek + rotation.StartHourUTC * MsPerHour + rotation.StartMinuteUTC * MsPerMinute
        );

    // A week begins some hours into its Monday, so the last one may still be running.
    private static IEnumerable<(WeekSlot Week, long Start)> WeeksFromTheLast(
        FeatureCalendarConfig? calendar,
        long nowMs,
        int? lastOffset = null
    )
    {
        if (calendar?.WeeklyRotation is not { CycleWeeks: > 0, Weeks: { } weeks } rotation)
            yield break;
        for (var offset = -1; offset <= (lastOffset ?? Math.Min(rotation.CycleWeeks, WeeksLookedAt) - 1); offset++)
        {
            var (index, start) = WeekAt(rotation, nowMs, offset);
            if (weeks.Find(week => week.WeekIndex == index) is { } found)
                yield return (found, start);
        }
    }

    private static IEnumerable<(CalendarEventSlot Slot, long Start, long End)> TurnsOf(WeekSlot week, long weekStart)
    {
        foreach (var part in week.Parts ?? [])
        {
            var (start, end) = Window(weekStart, part.StartDay, part.DurationDays);
            foreach (var slot in part.Events ?? [])
                yield return (slot, start, end);
        }
        foreach (var slot in week.FullWeekEvents ?? [])
            yield return (slot, weekStart, weekStart + MsPerWeek);
    }

    /// <summary>The turns from the anchor up to and including the week of a time.</summary>
    private static int CountTurns(WeeklyRotationConfig rotation, long timeMs, Func<WeekSlot, int> turnsIn)
    {
        if (rotation is not { CycleWeeks: > 0, Weeks: { } weeks })
            return 0;
        var (cycles, weekInCycle) = Math.DivRem(WeeksUntil(timeMs), rotation.CycleWeeks);
        return weeks.Sum(turnsIn) * (int)cycles + weeks.Where(week => week.WeekIndex <= weekInCycle).Sum(turnsIn);
    }
}
