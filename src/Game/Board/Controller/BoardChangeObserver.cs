/*
 * Turns six kinds of board events into the single BoardItemsChanged event, so that its receivers
 * need not know what caused a change. It keeps no state, and each event that passes raises its own
 * notification.
 */
namespace RibbonRoom;

/// <summary>Reports to the task cards when the items on the board change.</summary>
public sealed class BoardChangeObserver
    : GameComponent,
        IEventReceiver<BoardEvents.ItemReturnToCellStarted>,
        IEventReceiver<BoardEvents.ItemSold>,
        IEventReceiver<BoardEvents.ItemRemovalFinished>,
        IEventReceiver<BoardEvents.BubbleDestroyed>,
        IEventReceiver<BoardEvents.JellyDestroyed>,
        IEventReceiver<BoardEvents.ItemPlacementStarted>
{
    public void OnEvent(BoardEvents.ItemReturnToCellStarted e) => RaiseBoardItemsChanged();

    public void OnEvent(BoardEvents.ItemSold e) => RaiseBoardItemsChanged();

    public void OnEvent(BoardEvents.ItemRemovalFinished e) => RaiseBoardItemsChanged();

    public void OnEvent(BoardEvents.BubbleDestroyed e) => RaiseBoardItemsChanged();

    public void OnEvent(BoardEvents.JellyDestroyed e) => RaiseBoardItemsChanged();

    public void OnEvent(BoardEvents.ItemPlacementStarted e)
    {
        // Other placement types raise nothing here. A merge result passes the check, for example,
        // while a placement of a type outside these four is ignored.
        var isItemNewOrBack =
            e.PlacementType
            is ItemPlacementType.SPAWN
                or ItemPlacementType.PANEL_ANIMATION
                or ItemPlacementType.REVERT_MOVE
                or ItemPlacementType.MERGE;
        if (isItemNewOrBack)
            RaiseBoardItemsChanged();
    }

    /// <summary>
    /// The event carries no details, so receivers have to look up the current items themselves.
    /// </summary>
    private static void RaiseBoardItemsChanged() => EventBus<BoardEvents.BoardItemsChanged>.Raise(new());
}
