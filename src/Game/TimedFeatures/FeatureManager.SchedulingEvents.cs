namespace RibbonRoom;

// Schedules the next run of each event in the calendar, at startup and whenever a part of the week ends.
public partial class FeatureManager
{
    private FeatureCalendarConfig? _featureCalendar;
    private long _nextEventScheduleUpdateMs;

    public RecurringEventSchedule RecurringEventSchedule { get; } = new();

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
            UserAttributes.Current.SetAttribute(nextRun.PlayerAttributeKeyToSet, nextRun.PlayerAttributeValueToSet);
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
        ForEachHandlerNewestFirst(nameof(FeatureHandlerBase.OnCalendarWeekPartEnded), handler => handler.OnCalendarWeekPartEnded());
    }

    private void LogRecurringEventStates()
    {
        foreach (var handler in _activeHandlers.Values.OfType<RecurringEventHandlerBase>())
            LogManager.LogAlways(
                $"{LOG_PREFIX}  PRE-RESOLVE handler {handler.ID}: State={handler.EventState}, "
                    + $"RemainingToEnd={handler.CurrentRun.Schedule.MsUntilEnd}, EndTime={handler.CurrentRun.Schedule.EndMs}, IsProcessing={handler.IsCheckingEventTimes}"
            );
    }

    private void ScheduleRecurringEventsAndNextUpdate(long nowMs)
    {
        foreach (var config in GetRecurringEventConfigs())
        {
            var isInProgress = FindRecurringEvent<IRecurringEventHandler>(config.ID)?.IsInProgress == true;
            if (
                isInProgress
                || RecurringEventSchedule.FindSavedOrNextEventRun(config, _featureCalendar, CurrentGame.Player?.FeatureEntity, nowMs)
                    is not { } nextEvent
            )
                continue;
            RecurringEventSchedule.SetEventRun(config, nextEvent);
        }
        _nextEventScheduleUpdateMs = FeatureCalendar.FindCurrentPartOfWeek(_featureCalendar, nowMs)?.PartEndMs ?? 0;
    }

    private static IEnumerable<RecurringEventMainConfig> GetRecurringEventConfigs() =>
        FeatureList
            .EnabledFeatures.OfType<RecurringEventFeature>()
            .Select(feature => feature.MainConfig)
            .OfType<RecurringEventMainConfig>()
            .Union(RemoteFeatures.RecurringEvents.Value.RecurringEvents);
}
