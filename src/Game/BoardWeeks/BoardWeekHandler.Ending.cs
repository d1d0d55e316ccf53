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
        var finishedRun = FinishedEventRun;
        if (finishedRun == null)
            return;
        var eventData = GetEventData(finishedRun.Index);
        if (eventData != null)
        {
            PopupManager.Open<BoardWeekPopup>(popup => popup.ShowEventEnd(finishedRun, eventData, remainingRewards), isAutomatic: true);
            return;
        }
        finishedRun.SetFinishPopupShown();
        if (remainingRewards.Rewards.Count > 0)
            remainingRewards.ShowThenFly(new() { TitleKey = "key_offer_gifts_arrive" });
    }

    /// <summary>Once another event has followed, only who has played hears of it.</summary>
    private bool NeedsEndPopup(EventEntity? eventRun)
    {
        if (eventRun?.ShouldShowEndPopup() != true)
            return false;
        var isWeekKnown = FindWeek(eventRun.Index) != null;
        return isWeekKnown ? GetEventData(eventRun.Index) != null : eventRun.IsInitialized;
    }
}
