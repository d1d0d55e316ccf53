namespace RibbonRoom;

// The calendar writes each event's next turn into that event's remote record, at start-up and whenever a part of the week ends.
public partial class MasterFeatureHandler
{
    private FeatureCalendarConfig? _calendarConfig;
    private long _weekPartEndMs;

    /// <summary>Tells the remote configuration which turn of each event is next, so that its rules can depend on it.</summary>
    public static void SetCalendarAttributes(FeatureCalendarConfig? calendar, long nowMs)
    {
        var slots = (calendar?.WeeklyRotation?.Weeks ?? []).SelectMany(week =>
            week.Parts.SelectMany(part => part.Events).Concat(week.FullWeekEvents.Where(slot => !slot.IsBoardEvent))
        );
        var keysSet = new HashSet<string>();
        foreach (var slot in slots.Where(slot => !string.IsNullOrEmpty(slot.AttributeKey) && !keysSet.Contains(slot.AttributeKey)))
        {
            if (FeatureCalendarResolver.ResolveRecurringEvent(calendar, slot.EventID, nowMs) is not { AttributeKey.Length: > 0 } turn)
                continue;
            UserAttributes.SetAttribute(turn.AttributeKey, turn.AttributeValue);
            keysSet.Add(turn.AttributeKey);
        }
    }

    private void ReadCalendar()
    {
        _calendarConfig = RemoteFeatures.FeatureCalendar.Value;
        ScheduleRecurringEvents(DateUtils.GetCurrentMilliseconds());
    }

    /// <summary>A turn was closed, and the next one may begin in the same week.</summary>
    public void RequestCalendarUpdate() => _weekPartEndMs = 1;

    /// <summary>Nothing changes under an open popup.</summary>
    private void UpdateCalendarIfDue()
    {
        if (_weekPartEndMs <= 0 || DateUtils.GetCurrentMilliseconds() is var now && now < _weekPartEndMs || PopupManager.IsAnyPopupActive())
            return;
        LogManager.LogAlways($"{LOG_PREFIX}Calendar part boundary crossed at {now}");
        foreach (var handler in _activeHandlers.Values.OfType<RecurringEventHandlerBase>())
            LogManager.LogAlways(
                $"{LOG_PREFIX}  PRE-RESOLVE handler {handler.ID}: State={handler.EventState}, "
                    + $"RemainingToEnd={handler.MsUntilEnd}, EndTime={handler.Config.EndTime}, IsProcessing={handler.IsMonitoringEventRun}"
            );
        ScheduleRecurringEvents(now);
        ForEachHandlerNewestFirst(nameof(IRecurringEventHandler.OnCalendarPartEnded), handler =>
            (handler as IRecurringEventHandler)?.OnCalendarPartEnded()
        );
        MasterController.Instance?.RescheduleCalendarOffer();
    }

    private void ScheduleRecurringEvents(long nowMs)
    {
        foreach (
            var item in GetRecurringEventConfigs()
                .Where(item => GetHandlerEvenIfUninitialized<IRecurringEventHandler>(item.ID) is not { IsInProgress: true })
        )
        {
            if (FindNextEvent(item, nowMs) is not { } turn)
                continue;
            FeatureCalendarResolver.CopyScheduleToConfig(item, turn);
            FeatureList
                .EnabledFeatures.OfType<RecurringEventFeature>()
                .FirstOrDefault(feature => feature.MainConfig == item)
                ?.OnChapterPlanned(turn.Chapter);
        }
        _weekPartEndMs = FeatureCalendarResolver.GetCurrentPartInfo(_calendarConfig, nowMs)?.PartEndMs ?? 0;
    }

    /// <summary>Her own turn, once she has heard of it. What she has had is not given to her again.</summary>
    private ScheduledRecurringEvent? FindNextEvent(RecurringEventConfigItem item, long nowMs)
    {
        var next = FeatureCalendarResolver.ResolveRecurringEvent(_calendarConfig, item.ID, nowMs);
        if (CurrentGame.Player?.FeatureEntity is not { } features || !features.TryFindRecurringEventEntity(item.ID, out var record))
            return next;
        var own = FeatureCalendarResolver.ResolveRecurringEvent(_calendarConfig, item.ID, record.StartUnix) ?? next ?? default;
        var end =
            record.EndUnix > 0
                ? record.EndUnix
                // Older records don't name their end.
                : record.StartUnix + (own.EndTime > own.StartTime ? own.EndTime - own.StartTime : FeatureCalendarResolver.MsPerWeek);
        return IsKept()
            ? own with
            {
                TeaserStartTime = record.StartUnix,
                StartTime = record.StartUnix,
                // A switch is an end like any other.
                EndTime = item.Disable ? Math.Min(end, nowMs - 1) : end,
                ContentLabel = record.ContentLabel is { Length: > 0 } label ? label : own.ContentLabel ?? "",
            }
            : next;

        bool IsKept()
        {
            // Hers is still to come, and the calendar's has begun.
            if (record.StartUnix > nowMs)
                return record.IsUnannounced && next?.StartTime <= nowMs;
            if (!record.IsKnownToPlayer && !record.IsFinishedCompletely)
                return false;
            // It runs, or the next one would begin within it.
            return FeatureCalendarResolver.IsActiveForPlayer(record.StartUnix, end, !record.IsFinishedCompletely, nowMs)
                || next?.StartTime < end;
        }
    }

    private static IEnumerable<RecurringEventConfigItem> GetRecurringEventConfigs() =>
        FeatureList
            .EnabledFeatures.OfType<RecurringEventFeature>()
            .Select(feature => feature.MainConfig)
            .OfType<RecurringEventConfigItem>()
            .Union(RemoteFeatures.RecurringEvents.Value.RecurringEvents);
}
