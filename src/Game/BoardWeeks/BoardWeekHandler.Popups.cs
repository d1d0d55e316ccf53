namespace RibbonRoom;

// What the event has to say by itself: its announcement, its start with the lesson, and its farewell.
public partial class BoardWeekHandler : IPopupHandler
{
    /// <summary>Its icon at home, to which a player who has never met an event is led first.</summary>
    internal Node? HomeIcon { get; set; }

    /// <summary>The turn that the event's popup is about: one that has ended says farewell before the next begins.</summary>
    public EventEntity? GetTurnToTellOf(int index) =>
        _boardEntity.GetEventEntity(index) is { EarlierTurn: { IsEventFinished: true } earlier } && earlier.OwesFarewell()
            ? earlier
            : _boardEntity.GetEventEntity(index);

    public PopupRequest? GetPopup()
    {
        if (Live.IsEventScreen || GetCurrentEventData() == null || !IsPopupDue())
            return null;
        if (IsEventPlayable() && Lessons.IsPending(TutorialIndex.BoardEventIcon))
            return HomeIcon.IsAlive()
                ? new(Rank.Lesson, () => Lessons.Start(TutorialIndex.BoardEventIcon, [HomeIcon])) { Lesson = TutorialIndex.BoardEventIcon }
                : null;
        var item = GetCurrentBoardWeekConfigItem()!;
        // The player was there, so the farewell is hers.
        return PopupRequest.For<BoardWeekPopup>(item == _finishWaitingEventBoardConfigItem ? Rank.Hers : Rank.News, popup =>
            popup.Initialize()
        ) with
        {
            Order = 1,
            Key = (item.Index, item.EventStartUnix, IsEventPlayable()),
        };
    }

    /// <summary>Teaser, start and end are each told once, and the lesson until it is learned.</summary>
    private bool IsPopupDue()
    {
        if (GetCurrentBoardWeekConfigItem() is not { } item || GetTurnToTellOf(item.Index) is not { } record)
            return false;
        if (item == _finishWaitingEventBoardConfigItem)
            return record.OwesFarewell();
        return IsEventPlayable() ? !record.HasSeenStart() || Lessons.IsPending(TutorialIndex.BoardEventIcon) : !record.HasSeenTeaser();
    }
}
