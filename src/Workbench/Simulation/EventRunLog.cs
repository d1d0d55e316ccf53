using System.Text;

namespace Workbench;

/// <summary>
/// Records for each event run when the player could join it, saw its popup and its icon, and received all earned rewards.
/// </summary>
public sealed class EventRunLog
{
    private const int MaxDaysFromJoinableToFirstPopup = 2;

    private readonly List<LoggedEventRun> _eventRuns = [];
    private int _currentDay;

    /// <summary>False if an event run was announced too late, lacked its icon, or granted a reward more than a day late.</summary>
    public bool HasNoProblems => _eventRuns.TrueForAll(eventRun => eventRun.Problem == "");

    public void SetCurrentDay(int day) => _currentDay = day;

    /// <summary>Called in every frame. An event run counts as announced as soon as its popup has opened.</summary>
    public void OnFrame()
    {
        if (PopupManager.FindPopupInTopLayer<BasePopup>() is not RecurringEventPopupBase { Handler: not null } popup)
            return;
        var eventRun = FindOrAddLogEntryOfCurrentRun(popup.Handler);
        if (eventRun == null)
            return;
        eventRun.FirstPopupDay ??= _currentDay;
        if (popup.ShownEventState != RecurringEventState.Finished)
            return;
        eventRun.EndDay ??= _currentDay;
        eventRun.AllRewardsReceivedDay ??= _currentDay;
        eventRun.EndPopupDay ??= _currentDay;
    }

    /// <summary>Checks whether each running event has its icon. Call this on the home screen without open popups.</summary>
    public void LogMissingHomeIcons()
    {
        var icons = Node.Root.GetComponentsInChildren<RecurringEventHomeIcon>(activeOnly: true);
        var joinableEvents = GetEventHandlers()
            .Where(handler => handler.EventState is RecurringEventState.StartTime or RecurringEventState.Active);
        foreach (var handler in joinableEvents)
        {
            var eventRun = FindOrAddLogEntryOfCurrentRun(handler)!;
            if (!icons.Exists(icon => icon.Handler == handler))
                eventRun.LacksHomeIcon = true;
        }
    }

    public void OnPlaySessionEnded()
    {
        // A run that was never announced has no end popup, so its configured end counts.
        foreach (var eventRun in _eventRuns.Where(eventRun => eventRun.EndMs <= DateUtils.GetCurrentUnixMilliseconds()))
            eventRun.EndDay ??= _currentDay;
        foreach (var handler in GetEventHandlers())
        {
            var eventRun = FindOrAddLogEntryOfCurrentRun(handler);
            if (eventRun == null)
                continue;
            if (handler.CurrentRun.HasPlayerStarted)
                eventRun.WasJoined = true;
            if (handler.EventState != RecurringEventState.Finished)
                continue;
            eventRun.EndDay ??= _currentDay;
            var areAllRewardsReceived = handler.CurrentRun.SavedEvent.IsFinishedCompletely || !CanPlayerStillGetReward(handler);
            if (areAllRewardsReceived)
                eventRun.AllRewardsReceivedDay ??= _currentDay;
        }
    }

    private static bool CanPlayerStillGetReward(RecurringEventHandlerBase handler)
    {
        var hasUnspentCurrency = handler is IEventWithOwnCurrency currencyHandler && currencyHandler.DoesPlayerHaveEventCurrency();
        return handler.Progress.IsCurrentStepClaimable || hasUnspentCurrency;
    }

    public string CreateReport()
    {
        var text = new StringBuilder($"{"event", -26}{"open", 6}{"told", 6}{"joined", 8}{"over", 6}{"paid", 6}{"farewell", 10}\n");
        foreach (var eventRun in _eventRuns)
            text.Append(
                    $"{eventRun.Name, -26}{eventRun.JoinableFromDay, 6}{eventRun.FirstPopupDay, 6}{(eventRun.WasJoined ? "yes" : "no"), 8}"
                )
                .Append($"{eventRun.EndDay, 6}{eventRun.AllRewardsReceivedDay, 6}{eventRun.EndPopupDay, 10}  {eventRun.Problem}\n");
        return text.ToString();
    }

    private static IEnumerable<RecurringEventHandlerBase> GetEventHandlers()
    {
        var eventEntities = CurrentGame.Player!.FeatureEntity!.RecurringEventEntities;
        return eventEntities
            .Select(entity => CurrentGame.Features!.FindRecurringEvent<RecurringEventHandlerBase>(entity.ID))
            .OfType<RecurringEventHandlerBase>()
            .Where(handler => handler.CurrentRun.IsSaved);
    }

    /// <summary>Returns the log entry of the event's current run, or null if the player cannot join the event yet.</summary>
    private LoggedEventRun? FindOrAddLogEntryOfCurrentRun(RecurringEventHandlerBase handler)
    {
        var entity = handler.CurrentRun.SavedEvent;
        var eventRun = _eventRuns.Find(eventRun => eventRun.ID == handler.ID && entity.BelongsToEventRun(eventRun.StartMs));
        if (eventRun != null)
            return eventRun;
        var hasBecomeJoinable =
            entity is { StartUnix: > 0, IsFinishedCompletely: false }
            && handler.EventState is RecurringEventState.StartTime or RecurringEventState.Active or RecurringEventState.Finished;
        if (!hasBecomeJoinable)
            return null;
        eventRun = new(handler.ID, entity.StartUnix, entity.EndUnix, handler.GetFeatureNameForAnalytics(), _currentDay);
        _eventRuns.Add(eventRun);
        return eventRun;
    }

    private sealed record LoggedEventRun(int ID, long StartMs, long EndMs, string Name, int JoinableFromDay)
    {
        public int? FirstPopupDay { get; set; }
        public int? EndDay { get; set; }
        public int? AllRewardsReceivedDay { get; set; }
        public int? EndPopupDay { get; set; }
        public bool LacksHomeIcon { get; set; }
        public bool WasJoined { get; set; }

        public string Problem
        {
            get
            {
                if ((FirstPopupDay ?? EndDay) - JoinableFromDay > MaxDaysFromJoinableToFirstPopup)
                    return "told too late";
                if (AllRewardsReceivedDay - EndDay > 1)
                    return "paid too late";
                return LacksHomeIcon ? "no icon" : "";
            }
        }
    }
}
