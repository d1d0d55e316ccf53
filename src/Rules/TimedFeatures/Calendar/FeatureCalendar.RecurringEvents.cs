/*
 * Finds the current or next run of a recurring event and fills in its look and story chapter.
 * FindScheduledRecurringEvent walks the weeks and their slots in config order, and
 * CreateScheduledEvent then derives the label and chapter from the start of the run, so they do
 * not change while it lasts.
 */
namespace RibbonRoom;

public static partial class FeatureCalendar
{
    /// <summary>Returns the first run of the event that has not ended.</summary>
    public static ScheduledRecurringEvent? FindScheduledRecurringEvent(FeatureCalendarConfig? calendar, int eventID, long nowMs)
    {
        foreach (var (week, weekStart) in GetPreviousCurrentAndNextWeeks(calendar, nowMs))
        foreach (var (slot, start, end) in GetScheduledEvents(week, weekStart))
        {
            // Board weeks are scheduled in the same slots, so they are left out here and in the
            // run count.
            if (slot.EventID == eventID && !slot.IsBoardEvent && end > nowMs)
                return CreateScheduledEvent(slot, start, end, calendar!);
        }
        return null;
    }

    private static ScheduledRecurringEvent CreateScheduledEvent(
        ScheduledEventConfig slot,
        long startMs,
        long endMs,
        FeatureCalendarConfig calendar
    )
    {
        var contentLabel = slot.ContentLabel;
        // The slot's own label wins over a yearly theme.
        if (string.IsNullOrEmpty(contentLabel))
            contentLabel = FindContentLabelOfYearlyTheme(calendar.YearlyThemeOverrides, slot.EventID, startMs) ?? "";
        // The count includes this run. With three chapters, run 3 gives chapter 1 and run 4 gives
        // chapter 2. Chapter 0 means that the event has no chapters.
        var chapter = slot.ChapterCount < 1 ? 0 : CountRunsOfEventUntil(calendar, slot.EventID, startMs) % slot.ChapterCount + 1;
        return new(
            TeaserStartMs: startMs,
            StartMs: startMs,
            EndMs: endMs,
            contentLabel,
            slot.AttributeKey,
            slot.AttributeValue,
            StoryChapterNumber: chapter
        );
    }

    public static string? FindContentLabelOfYearlyTheme(List<YearlyThemeOverride>? overrides, int eventID, long atTimeMs) =>
        overrides
            ?.Where(themes => themes.EventID == eventID)
            .SelectMany(themes => themes.Periods ?? [])
            .FirstOrDefault(period => ContainsDate(period, atTimeMs))
            ?.ContentLabel;

    public static int CountRunsOfEventUntil(FeatureCalendarConfig calendar, int eventID, long startTimeMs) =>
        CountEventRunsUntil(calendar.WeeklyRotation!, startTimeMs, week =>
            GetScheduledEvents(week, 0).Count(run => run.Slot.EventID == eventID && !run.Slot.IsBoardEvent)
        );
}
