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
        if (_weekPartEndMs <= 0)
            return;
        var now = DateUtils.GetCurrentMilliseconds();
        if (now < _weekPartEndMs || PopupManager.IsAnyPopupActive())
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
        foreach (var config in GetRecurringEventConfigs())
        {
            var isInProgress = GetHandlerEvenIfUninitialized<IRecurringEventHandler>(config.ID)?.IsInProgress == true;
            if (isInProgress || FindNextEvent(config, nowMs) is not { } nextEvent)
                continue;
            FeatureCalendarResolver.CopyScheduleToConfig(config, nextEvent);
            var feature = FeatureList
                .EnabledFeatures.OfType<RecurringEventFeature>()
                .FirstOrDefault(candidate => candidate.MainConfig == config);
            feature?.OnChapterPlanned(nextEvent.Chapter);
        }
        _weekPartEndMs = FeatureCalendarResolver.GetCurrentPartInfo(_calendarConfig, nowMs)?.PartEndMs ?? 0;
    }

    /// <summary>Her own turn, once she has heard of it. What she has had is not given to her again.</summary>
    private ScheduledRecurringEvent? FindNextEvent(RecurringEventConfigItem item, long nowMs)
    {
        var next = FeatureCalendarResolver.ResolveRecurringEvent(_calendarConfig, item.ID, nowMs);
        var features = CurrentGame.Player?.FeatureEntity;
        if (features == null || !features.TryFindRecurringEventEntity(item.ID, out var savedRun))
            return next;

        var scheduledRun = FeatureCalendarResolver.ResolveRecurringEvent(_calendarConfig, item.ID, savedRun.StartUnix) ?? next ?? default;
        var savedEnd = savedRun.EndUnix;
        if (savedEnd <= 0)
        {
            // Older saves do not contain the end.
            var scheduledMs = scheduledRun.EndTime - scheduledRun.StartTime;
            savedEnd = savedRun.StartUnix + (scheduledMs > 0 ? scheduledMs : FeatureCalendarResolver.MsPerWeek);
        }
        if (!ShouldKeepSavedRun(savedRun, savedEnd, next, nowMs))
            return next;
        return scheduledRun with
        {
            TeaserStartTime = savedRun.StartUnix,
            StartTime = savedRun.StartUnix,

            // An event that was disabled in the configuration ends now.
            EndTime = item.Disable ? Math.Min(savedEnd, nowMs - 1) : savedEnd,
            ContentLabel = string.IsNullOrEmpty(savedRun.ContentLabel) ? scheduledRun.ContentLabel ?? "" : savedRun.ContentLabel,
        };
    }

    private static bool ShouldKeepSavedRun(RecurringEventEntity savedRun, long savedEnd, ScheduledRecurringEvent? next, long nowMs)
    {
        // A saved run that has not started yet is kept only if the player doesn't know of it and the calendar's run has started.
        if (savedRun.StartUnix > nowMs)
            return savedRun.IsUnannounced && next?.StartTime <= nowMs;
        if (!savedRun.IsKnownToPlayer && !savedRun.IsFinishedCompletely)
            return false;
        var isActive = FeatureCalendarResolver.IsActiveForPlayer(savedRun.StartUnix, savedEnd, !savedRun.IsFinishedCompletely, nowMs);
        var wouldNextOverlap = next?.StartTime < savedEnd;
        return isActive || wouldNextOverlap;
    }

    private static IEnumerable<RecurringEventConfigItem> GetRecurringEventConfigs() =>
        FeatureList
            .EnabledFeatures.OfType<RecurringEventFeature>()
            .Select(feature => feature.MainConfig)
            .OfType<RecurringEventConfigItem>()
            .Union(RemoteFeatures.RecurringEvents.Value.RecurringEvents);
}
