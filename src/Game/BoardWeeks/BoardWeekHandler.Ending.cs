namespace RibbonRoom;

// A turn that has ended says farewell at home, whichever event follows.
public sealed partial class BoardWeekHandler : IEventRunHandler
{
    /// <summary>The first turn that has ended without a farewell. Its words may still come, but not once another event has followed.</summary>
    public EventEntity? FinishedEventRun
    {
        get
        {
            foreach (var record in CurrentGame.Player?.BoardEventEntities ?? [])
            {
                if (NeedsEndPopup(record?.EarlierTurn))
                    return record!.EarlierTurn;
                if (NeedsEndPopup(record))
                    return record;
            }
            return null;
        }
    }

    public EventRun EventRun => new(0, IsJoined: FinishedEventRun != null, IsEndPopupShown: false);

    public bool CanShowEndPopup => CurrentGame.IsHomeScreenSelected && !CurrentGame.IsBoardShown;

    private static IEnumerable<EventEntity> AllEventRuns =>
        (CurrentGame.Player?.BoardEventEntities ?? []).SelectMany(record => new[] { record?.EarlierTurn, record }).OfType<EventEntity>();

    public GrantedRewards ClaimRemainingRewards() => FinishedEventRun?.ClaimRemainingRewards() ?? new([]);

    /// <summary>Words and pictures of the event have gone with its pack. What is hers comes all the same.</summary>
    public void ShowEndPopup(GrantedRewards remainingRewards)
    {
        if (FinishedEventRun is not { } turn)
            return;
        if (GetEventData(turn.Index) is { } look)
            PopupManager.Open<BoardWeekPopup>(popup => popup.ShowEventEnd(turn, look, remainingRewards), isAutomatic: true);
        else
        {
            turn.SetFinishPopupShown();
            if (remainingRewards.Rewards.Count > 0)
                remainingRewards.ShowThenFly(new() { TitleKey = "key_offer_gifts_arrive" });
        }
    }

    /// <summary>Once another event has followed, only who has played hears of it.</summary>
    private bool NeedsEndPopup(EventEntity? eventRun) =>
        eventRun?.ShouldShowEndPopup() == true
        && (FindWeek(eventRun.Index) == null ? eventRun.IsInitialized : GetEventData(eventRun.Index) != null);
}
