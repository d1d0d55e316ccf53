using System.Text;

namespace Workbench;

/// <summary>What became of each turn of an event: when the player could join it, heard of it, saw its icon, and was paid all that she had reached.</summary>
public sealed class EventRunLog
{
    private const int MaxDaysUntilAnnounced = 2;

    private readonly List<LoggedEventRun> _eventRuns = [];
    private int _currentDay;

    /// <summary>Turns of which the player heard too late, had no icon at once, or waited longer than a day for a prize.</summary>
    public bool WereAllOnTime => _eventRuns.TrueForAll(turn => turn.Problem == "");

    public void StartDay(int day) => _currentDay = day;

    /// <summary>Every frame: the event whose popup is open was told of.</summary>
    public void OnFrame()
    {
        if (PopupManager.FindTopLayerPopup<BasePopup>() is not RecurringEventPopupBase { Handler: not null } popup)
            return;
        if (FindOrAddRun(popup.Handler) is not { } turn)
            return;
        turn.AnnouncedDay ??= _currentDay;
        if (popup.State == EventState.Finished)
            (turn.EndedDay, turn.RewardedDay, turn.EndPopupDay) = (
                turn.EndedDay ?? _currentDay,
                turn.RewardedDay ?? _currentDay,
                turn.EndPopupDay ?? _currentDay
            );
    }

    /// <summary>The player is at home and has answered all that opened by itself.</summary>
    public void CheckHomeIcons()
    {
        var icons = Node.Root.GetComponentsInChildren<RecurringEventHomeIcon>(activeOnly: true);
        foreach (var handler in GetEventHandlers().Where(handler => handler.EventState is EventState.StartTime or EventState.Active))
            FindOrAddRun(handler)!.LacksHomeIcon |= !icons.Exists(icon => icon.Handler == handler);
    }

    public void EndPlaySession()
    {
        // One that she never heard of is gone without a word.
        foreach (var turn in _eventRuns.Where(turn => turn.End <= DateUtils.GetCurrentMilliseconds()))
            turn.EndedDay ??= _currentDay;
        foreach (var handler in GetEventHandlers())
        {
            if (FindOrAddRun(handler) is not { } turn)
                continue;
            turn.WasJoined |= handler.IsStarted;
            if (handler.EventState != EventState.Finished)
                continue;
            turn.EndedDay ??= _currentDay;
            var isOwed = handler.IsCurrentRewardClaimable() || handler is IEventCurrencyHandler currency && currency.HasEventCurrency();
            if (handler.RecurringEventEntity.IsFinishedCompletely || !isOwed)
                turn.RewardedDay ??= _currentDay;
        }
    }

    public string CreateReport()
    {
        var text = new StringBuilder($"{"event", -26}{"open", 6}{"told", 6}{"joined", 8}{"over", 6}{"paid", 6}{"farewell", 10}\n");
        foreach (var turn in _eventRuns)
            text.Append(
                    $"{turn.Name, -26}{turn.OpenedDay, 6}{turn.AnnouncedDay, 6}{(turn.WasJoined ? "yes" : "no"), 8}{turn.EndedDay, 6}{turn.RewardedDay, 6}{turn.EndPopupDay, 10}"
                )
                .Append($"  {turn.Problem}\n");
        return text.ToString();
    }

    private static IEnumerable<RecurringEventHandlerBase> GetEventHandlers() =>
        CurrentGame
            .Player!.FeatureEntity!.RecurringEventEntities.Select(record =>
                CurrentGame.Features!.GetHandlerEvenIfUninitialized<RecurringEventHandlerBase>(record.ID)
            )
            .OfType<RecurringEventHandlerBase>()
            .Where(handler => handler.RecurringEventEntity != null!);

    /// <summary>None for one that the player cannot join yet.</summary>
    private LoggedEventRun? FindOrAddRun(RecurringEventHandlerBase handler)
    {
        var record = handler.RecurringEventEntity;
        var known = _eventRuns.Find(turn => turn.ID == handler.ID && record.IsOfEventRun(turn.Start));
        if (known == null && record is { StartUnix: > 0, IsFinishedCompletely: false } && handler.EventState >= EventState.StartTime)
            _eventRuns.Add(known = new(handler.ID, record.StartUnix, record.EndUnix, handler.GetReportName(), _currentDay));
        return known;
    }

    private sealed record LoggedEventRun(int ID, long Start, long End, string Name, int OpenedDay)
    {
        public int? AnnouncedDay { get; set; }
        public int? EndedDay { get; set; }
        public int? RewardedDay { get; set; }
        public int? EndPopupDay { get; set; }
        public bool LacksHomeIcon { get; set; }
        public bool WasJoined { get; set; }

        public string Problem =>
            AnnouncedDay - OpenedDay > MaxDaysUntilAnnounced || (AnnouncedDay == null && EndedDay - OpenedDay > MaxDaysUntilAnnounced)
                ? "told too late"
            : RewardedDay - EndedDay > 1 ? "paid too late"
            : LacksHomeIcon ? "no icon"
            : "";
    }
}
