namespace RibbonRoom;

// A turn that has ended says farewell at home, whichever event follows.
public sealed partial class BoardWeekHandler : IEventRunHandler
{
    /// <summary>The first turn that has ended without a farewell. Its words may still come, but not once another event has followed.</summary>
    public EventEntity? Over
    {
        get
        {
            foreach (var record in CurrentGame.Player?.BoardEventEntities ?? [])
            {
                if (CanEnd(record?.EarlierTurn))
                    return record!.EarlierTurn;
                if (CanEnd(record))
                    return record;
            }
            return null;
        }
    }

    public EventRun Turn => new(0, IsJoined: Over != null, IsClosed: false);

    public bool CanSayGoodbye => CurrentGame.IsHomeChosen && !CurrentGame.IsBoardShown;

    private static IEnumerable<EventEntity> Turns =>
        (CurrentGame.Player?.BoardEventEntities ?? []).SelectMany(record => new[] { record?.EarlierTurn, record }).OfType<EventEntity>();

    public GrantedRewards Settle() => Over?.Settle() ?? new([]);

    /// <summary>Words and pictures of the event have gone with its pack. What is hers comes all the same.</summary>
    public void SayGoodbye(GrantedRewards paid)
    {
        if (Over is not { } turn)
            return;
        if (GetEventData(turn.Index) is { } look)
            PopupManager.Open<BoardWeekPopup>(popup => popup.SayFarewell(turn, look, paid), byItself: true);
        else
        {
            turn.SetFinishPopupShown();
            if (paid.Prizes.Count > 0)
                paid.Show(new() { Title = "key_offer_gifts_arrive" });
        }
    }

    /// <summary>Once another event has followed, only who has played hears of it.</summary>
    private bool CanEnd(EventEntity? turn) =>
        turn?.IsOver() == true && (Find(turn.Index) == null ? turn.IsInitialized : GetEventData(turn.Index) != null);
}
