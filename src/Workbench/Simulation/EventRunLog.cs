using System.Text;

namespace Workbench;

/// <summary>What became of each turn of an event: when the player could join it, heard of it, saw its icon, and was paid all that she had reached.</summary>
public sealed class EventRunLog
{
    private const int DaysToTell = 2;

    private readonly List<Turn> _turns = [];
    private int _day;

    /// <summary>Turns of which the player heard too late, had no icon at once, or waited longer than a day for a prize.</summary>
    public bool AreAllInTime => _turns.TrueForAll(turn => turn.Complaint == "");

    public void BeginDay(int day) => _day = day;

    /// <summary>Every frame: the event whose popup is open was told of.</summary>
    public void Watch()
    {
        if (PopupManager.GetLastActivePopup<BasePopup>() is not RecurringEventPopupBase { Handler: not null } popup)
            return;
        if (Find(popup.Handler) is not { } turn)
            return;
        turn.Told ??= _day;
        if (popup.State == EventState.Finished)
            (turn.Over, turn.Paid, turn.Farewell) = (turn.Over ?? _day, turn.Paid ?? _day, turn.Farewell ?? _day);
    }

    /// <summary>The player is at home and has answered all that opened by itself.</summary>
    public void LookAtHome()
    {
        var icons = Node.Root.GetAllInChildren<RecurringEventHomeIcon>(activeOnly: true);
        foreach (var handler in Handlers().Where(handler => handler.EventState is EventState.StartTime or EventState.Active))
            Find(handler)!.LacksIcon |= !icons.Exists(icon => icon.Handler == handler);
    }

    public void EndSitting()
    {
        // One that she never heard of is gone without a word.
        foreach (var turn in _turns.Where(turn => turn.End <= DateUtils.CurrentMillisecond()))
            turn.Over ??= _day;
        foreach (var handler in Handlers())
        {
            if (Find(handler) is not { } turn)
                continue;
            turn.IsJoined |= handler.IsStarted;
            if (handler.EventState != EventState.Finished)
                continue;
            turn.Over ??= _day;
            var isOwed = handler.CanCurrentRewardClaimable() || handler is IEventCurrencyHandler currency && currency.HaveEventCurrency();
            if (handler.RecurringEventEntity.IsFinishedCompletely || !isOwed)
                turn.Paid ??= _day;
        }
    }

    public string Report()
    {
        var text = new StringBuilder($"{"event", -26}{"open", 6}{"told", 6}{"joined", 8}{"over", 6}{"paid", 6}{"farewell", 10}\n");
        foreach (var turn in _turns)
            text.Append(
                    $"{turn.Name, -26}{turn.Open, 6}{turn.Told, 6}{(turn.IsJoined ? "yes" : "no"), 8}{turn.Over, 6}{turn.Paid, 6}{turn.Farewell, 10}"
                )
                .Append($"  {turn.Complaint}\n");
        return text.ToString();
    }

    private static IEnumerable<RecurringEventHandlerBase> Handlers() =>
        CurrentGame.Player!.FeatureEntity!.RecurringEventEntities.Select(record =>
                CurrentGame.Features!.GetHandlerWithoutCheck<RecurringEventHandlerBase>(record.ID)
            )
            .OfType<RecurringEventHandlerBase>()
            .Where(handler => handler.RecurringEventEntity != null!);

    /// <summary>None for one that the player cannot join yet.</summary>
    private Turn? Find(RecurringEventHandlerBase handler)
    {
        var record = handler.RecurringEventEntity;
        var known = _turns.Find(turn => turn.ID == handler.ID && record.IsOfTurn(turn.Start));
        if (known == null && record is { StartUnix: > 0, IsFinishedCompletely: false } && handler.EventState >= EventState.StartTime)
            _turns.Add(known = new(handler.ID, record.StartUnix, record.EndUnix, handler.GetReportName(), _day));
        return known;
    }

    private sealed record Turn(int ID, long Start, long End, string Name, int Open)
    {
        public int? Told { get; set; }
        public int? Over { get; set; }
        public int? Paid { get; set; }
        public int? Farewell { get; set; }
        public bool LacksIcon { get; set; }
        public bool IsJoined { get; set; }

        public string Complaint =>
            Told - Open > DaysToTell || (Told == null && Over - Open > DaysToTell) ? "told too late"
            : Paid - Over > 1 ? "paid too late"
            : LacksIcon ? "no icon"
            : "";
    }
}
