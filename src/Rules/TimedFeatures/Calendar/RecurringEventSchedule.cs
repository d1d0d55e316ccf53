namespace RibbonRoom;

/// <summary>
/// The current or next run of each recurring event. The remote configs don't contain these times, because they are never changed.
/// </summary>
public sealed class RecurringEventSchedule
{
    private readonly Dictionary<RecurringEventMainConfig, ScheduledRecurringEvent> _eventRunsByConfig = [];

    /// <summary>Returns the scheduled run of the event, or else the run in its config, for an event that is not in the calendar.</summary>
    public ScheduledRecurringEvent GetEventRun(RecurringEventMainConfig config) =>
        _eventRunsByConfig.TryGetValue(config, out var eventRun)
            ? eventRun
            : new(
                config.TeaserStartTime,
                config.StartTime,
                config.EndTime,
                config.ContentLabel,
                PlayerAttributeKeyToSet: "",
                PlayerAttributeValueToSet: 0,
                StoryChapterNumber: 0
            );

    public void SetEventRun(RecurringEventMainConfig config, ScheduledRecurringEvent eventRun) => _eventRunsByConfig[config] = eventRun;

    /// <summary>
    /// Returns the player's saved run if it must be kept, or else the next run in the calendar. A run that the player has already finished
    /// is not repeated.
    /// </summary>
    public static ScheduledRecurringEvent? FindSavedOrNextEventRun(
        RecurringEventMainConfig item,
        FeatureCalendarConfig? calendar,
        FeatureEntity? features,
        long nowMs
    )
    {
        var nextRun = FeatureCalendar.FindScheduledRecurringEvent(calendar, item.ID, nowMs);
        if (features == null || !features.TryFindRecurringEventEntity(item.ID, out var savedRun))
            return nextRun;

        // The save contains only the dates and the content of a run. The other values come from the calendar.
        var calendarRun = FeatureCalendar.FindScheduledRecurringEvent(calendar, item.ID, savedRun.StartUnix) ?? nextRun ?? default;
        // Older saves do not contain the end of the event run.
        var savedEnd = savedRun.EndUnix > 0 ? savedRun.EndUnix : savedRun.StartUnix + GetEventDurationOrOneWeekMs(calendarRun);
        if (!ShouldKeepSavedEventRun(savedRun, savedEnd, nextRun, nowMs))
            return nextRun;
        var justBeforeNow = nowMs - 1;
        var endOfDisabledEvent = Math.Min(savedEnd, justBeforeNow);
        return ApplySavedDatesToCalendarRun(savedRun, item.Disable ? endOfDisabledEvent : savedEnd, calendarRun);
    }

    private static ScheduledRecurringEvent ApplySavedDatesToCalendarRun(
        RecurringEventEntity savedRun,
        long endMs,
        ScheduledRecurringEvent calendarRun
    ) =>
        calendarRun with
        {
            TeaserStartMs = savedRun.StartUnix,
            StartMs = savedRun.StartUnix,
            EndMs = endMs,
            ContentLabel = string.IsNullOrEmpty(savedRun.ContentLabel) ? calendarRun.ContentLabel ?? "" : savedRun.ContentLabel,
        };

    private static long GetEventDurationOrOneWeekMs(ScheduledRecurringEvent run)
    {
        var durationMs = run.EndMs - run.StartMs;
        return durationMs > 0 ? durationMs : FeatureCalendar.MsPerWeek;
    }

    private static bool ShouldKeepSavedEventRun(
        RecurringEventEntity savedRun,
        long savedEndMs,
        ScheduledRecurringEvent? nextRun,
        long nowMs
    )
    {
        var isSavedRunInFuture = savedRun.StartUnix > nowMs;
        if (isSavedRunInFuture)
        {
            // Older versions saved the next run as soon as the player had finished the current one. In this case, the current run must not
            // start again.
            var wasSavedAtEndOfCurrentRun = savedRun.IsUnseenAndUnfinished;
            var wouldCurrentRunStartAgain = nextRun?.StartMs <= nowMs;
            return wasSavedAtEndOfCurrentRun && wouldCurrentRunStartAgain;
        }
        if (savedRun.IsUnseenAndUnfinished)
            return false;
        if (!savedRun.IsFinishedCompletely)
            return true;
        var isFinishedEarly = nowMs < savedEndMs;
        var wouldNextRunRepeatFinishedOne = nextRun?.StartMs < savedEndMs;
        return isFinishedEarly || wouldNextRunRepeatFinishedOne;
    }
}
