namespace RibbonRoom;

// Copies the next run of each event from the calendar to the event's config, at startup and whenever a part of the week ends.
public partial class FeatureManager
{
    private FeatureCalendarConfig? _featureCalendar;
    private long _nextEventScheduleUpdateMs;

    /// <summary>
    /// Sends the next run of each event to the remote config service as user attributes, so that its rules can depend on them.
    /// </summary>
    public static void SetUserAttributesFromEventSchedule(FeatureCalendarConfig? calendar, long nowMs)
    {
        var slots = (calendar?.WeeklyRotation?.Weeks ?? []).SelectMany(week =>
            week.Parts.SelectMany(part => part.Events).Concat(week.FullWeekEvents.Where(slot => !slot.IsBoardEvent))
        );
        var keysWithValue = new HashSet<string>();
        foreach (var slot in slots)
        {
            if (string.IsNullOrEmpty(slot.AttributeKey) || keysWithValue.Contains(slot.AttributeKey))
                continue;
            // The same event can have several slots with different attribute keys, and its next run may be in another slot than this one.
            var nextRunInAnySlot = FeatureCalendar.FindScheduledRecurringEvent(calendar, slot.EventID, nowMs);
            if (nextRunInAnySlot is not { PlayerAttributeKeyToSet.Length: > 0 } nextRun)
                continue;
            UserAttributes.SetAttribute(nextRun.PlayerAttributeKeyToSet, nextRun.PlayerAttributeValueToSet);
            keysWithValue.Add(nextRun.PlayerAttributeKeyToSet);
        }
    }

    private void ReadFeatureCalendar()
    {
        _featureCalendar = RemoteFeatures.FeatureCalendar.Value;
        ScheduleRecurringEventsAndNextUpdate(DateUtils.GetCurrentUnixMilliseconds());
    }

    /// <summary>
    /// Makes the manager read the schedule again, because an event run has ended and the next one can start in the same week.
    /// </summary>
    public void RequestEventScheduleUpdate() => _nextEventScheduleUpdateMs = 1;

    private void UpdateEventScheduleIfDue()
    {
        if (_nextEventScheduleUpdateMs <= 0)
            return;
        var now = DateUtils.GetCurrentUnixMilliseconds();
        if (now < _nextEventScheduleUpdateMs || PopupManager.IsAnyPopupActive())
            return;
        LogManager.LogAlways($"{LOG_PREFIX}Calendar part boundary crossed at {now}");
        LogRecurringEventStates();
        ScheduleRecurringEventsAndNextUpdate(now);
        ForEachHandlerNewestFirst(nameof(IRecurringEventHandler.OnCalendarWeekPartEnded), handler =>
            (handler as IRecurringEventHandler)?.OnCalendarWeekPartEnded()
        );
        GameRoot.Instance?.SpecialOfferSchedule.ScheduleNextOffer();
    }

    private void LogRecurringEventStates()
    {
        foreach (var handler in _activeHandlers.Values.OfType<RecurringEventHandlerBase>())
            LogManager.LogAlways(
                $"{LOG_PREFIX}  PRE-RESOLVE handler {handler.ID}: State={handler.EventState}, "
                    + $"RemainingToEnd={handler.MsUntilEnd}, EndTime={handler.Config.EndTime}, IsProcessing={handler.IsCheckingEventTimes}"
            );
    }

    private void ScheduleRecurringEventsAndNextUpdate(long nowMs)
    {
        foreach (var config in GetRecurringEventConfigs())
        {
            var isInProgress = GetHandlerEvenIfUninitialized<IRecurringEventHandler>(config.ID)?.IsInProgress == true;
            if (isInProgress || FindSavedOrNextEventRun(config, nowMs) is not { } nextEvent)
                continue;
            FeatureCalendar.CopyEventScheduleToConfig(config, nextEvent);
            FindFeatureOfConfig(config)?.OnNextEventRunScheduled(nextEvent.StoryChapterNumber);
        }
        _nextEventScheduleUpdateMs = FeatureCalendar.FindCurrentPartOfWeek(_featureCalendar, nowMs)?.PartEndMs ?? 0;
    }

    private static RecurringEventFeature? FindFeatureOfConfig(RecurringEventMainConfig config) =>
        FeatureList.EnabledFeatures.OfType<RecurringEventFeature>().FirstOrDefault(feature => feature.MainConfig == config);

    /// <summary>
    /// Returns the player's saved run if it must be kept, or else the next run in the calendar. A run that the player has already finished
    /// is not repeated.
    /// </summary>
    private ScheduledRecurringEvent? FindSavedOrNextEventRun(RecurringEventMainConfig item, long nowMs)
    {
        var nextRun = FeatureCalendar.FindScheduledRecurringEvent(_featureCalendar, item.ID, nowMs);
        var features = CurrentGame.Player?.FeatureEntity;
        if (features == null || !features.TryFindRecurringEventEntity(item.ID, out var savedRun))
            return nextRun;

        // The save contains only the dates and the content of a run. The other values come from the calendar.
        var calendarRun = FeatureCalendar.FindScheduledRecurringEvent(_featureCalendar, item.ID, savedRun.StartUnix) ?? nextRun ?? default;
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

    private static IEnumerable<RecurringEventMainConfig> GetRecurringEventConfigs() =>
        FeatureList
            .EnabledFeatures.OfType<RecurringEventFeature>()
            .Select(feature => feature.MainConfig)
            .OfType<RecurringEventMainConfig>()
            .Union(RemoteFeatures.RecurringEvents.Value.RecurringEvents);
}
