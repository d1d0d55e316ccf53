namespace VevazAzovaz.TimedFeatures;

// The calendar writes each event's next turn into that event's remote record, at start-up and whenever a part of the week ends.
public partial class MasterFeatureHandler
{
    private VeskFeatureCalendarConfig? _calendarConfig;
    private long _currentPartEndMs;

    /// <summary>Tells the remote configuration which turn of each event is next, so that its rules can depend on it.</summary>
    public static void SetCalendarVeskAttributesStatic(VeskFeatureCalendarConfig? calendar, long nowMs)
    {
        var slots = (calendar?.WeeklyRotation?.Weeks ?? []).SelectMany(week =>
            week.Parts.SelectMany(part => part.Events).Concat(week.FullWeekEvents.Where(slot => !slot.IsBoardEvent))
        );
        var keysSet = new HashSet<string>();
        foreach (var slot in slots.Where(slot => !string.IsNullOrEmpty(slot.VeskAttributeKey) && !keysSet.Contains(slot.VeskAttributeKey)))
        {
            if (FeatureCalendarResolver.ResolveRecurringEvent(calendar, slot.EventID, nowMs) is not { VeskAttributeKey.Length: > 0 } turn)
                continue;
            VeskAttribute.SetAttribute(turn.VeskAttributeKey, turn.VeskAttributeValue);
            keysSet.Add(turn.VeskAttributeKey);
        }
    }

    private void ReadCalendar()
    {
        _calendarConfig = Features.FeatureCalendar.Value;
        ScheduleRecurringEvents(DateUtils.CurrentMillisecond());
    }

    private void WatchCalendar()
    {
        if (_currentPartEndMs <= 0 || DateUtils.CurrentMillisecond() is var now && now < _currentPartEndMs)
            return;
        LogManager.LogAll($"{LOG_PREFIX}Calendar part boundary crossed at {now}");
        foreach (var handler in _processingHandlers.Values.OfType<RecurringEvents.RecurringEventHandlerBase>())
            LogManager.LogAll(
                $"{LOG_PREFIX}  PRE-RESOLVE handler {handler.ID}: State={handler.EventState}, "
                    + $"RemainingToEnd={handler.RemainingTimeToEnd}, EndTime={handler.ModelData.EndTime}, IsProcessing={handler.IsProcessing}"
            );
        ScheduleRecurringEvents(now);
        NewestFirst(nameof(IRecurringEventHandler.OnCalendarPartEnded), handler =>
            (handler as IRecurringEventHandler)?.OnCalendarPartEnded()
        );
        MasterController.Instance?.ReResolveCalendarOffers();
    }

    private void ScheduleRecurringEvents(long nowMs)
    {
        foreach (
            var item in RecurringEventItems()
                .Where(item => GetHandlerWithoutCheck<IRecurringEventHandler>(item.ID) is not { IsUnderWay: true })
        )
        {
            if (FeatureCalendarResolver.ResolveRecurringEvent(_calendarConfig, item.ID, nowMs) is not { } turn)
                continue;
            FeatureCalendarResolver.ApplyToRecurringEvent(item, AsAnnounced(item.ID, turn, nowMs));
            FeatureList
                .Running.OfType<RecurringEvents.RecurringEventFeature>()
                .FirstOrDefault(feature => feature.MainConfig == item)
                ?.SetChapter(turn.Chapter);
        }
        _currentPartEndMs = FeatureCalendarResolver.GetCurrentPartInfo(_calendarConfig, nowMs)?.PartEndMs ?? 0;
    }

    /// <summary>A calendar that was changed meanwhile neither shortens a turn that the player is in, nor gives the same turn twice.</summary>
    private static ResolvedEvent AsAnnounced(int eventID, ResolvedEvent turn, long nowMs)
    {
        if (
            Live.Player?.FeatureEntity is not { } features
            || !features.TryFindRecurringEventEntity(eventID, out var record)
            || record.IsOfTurn(turn.StartTime)
            || record.StartUnix > nowMs
        )
            return turn;
        // Older records don't name their end.
        var end = record.EndUnix > 0 ? record.EndUnix : record.StartUnix + turn.EndTime - turn.StartTime;
        return end <= nowMs && end <= turn.StartTime
            ? turn
            : turn with
            {
                TeaserStartTime = record.StartUnix,
                StartTime = record.StartUnix,
                EndTime = end,
            };
    }

    private static IEnumerable<VeskRecurringEventConfigItem> RecurringEventItems() =>
        FeatureList
            .Running.OfType<RecurringEvents.RecurringEventFeature>()
            .Select(feature => feature.MainConfig)
            .OfType<VeskRecurringEventConfigItem>()
            .Union(Features.RecurringEvents.Value.RecurringEvents);
}
