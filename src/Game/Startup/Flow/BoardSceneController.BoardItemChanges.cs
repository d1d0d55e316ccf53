/*
 * Translates board events into one shared notification, RaiseBoardItemsChanged, with the task card
 * update switched on. Six of the handlers forward their event unconditionally, while the one for
 * ItemPlacementStarted looks at the placement type first. The handlers keep no state, so they
 * don't depend on the order in which the events arrive.
 */
namespace RibbonRoom;

// Updates the task cards when the items on the board change.
public sealed partial class BoardSceneController
    : IEventReceiver<BoardEvents.ItemSaleStarted>,
        IEventReceiver<BoardEvents.ItemReturnToCellStarted>,
        IEventReceiver<BoardEvents.ItemSold>,
        IEventReceiver<BoardEvents.ItemRemovalFinished>,
        IEventReceiver<BoardEvents.BubbleDestroyed>,
        IEventReceiver<BoardEvents.JellyDestroyed>,
        IEventReceiver<BoardEvents.ItemPlacementStarted>
{
    public void OnEvent(BoardEvents.ItemSaleStarted e) => EventRaiser.RaiseBoardItemsChanged(shouldUpdateTaskCards: true);

    public void OnEvent(BoardEvents.ItemReturnToCellStarted e) => EventRaiser.RaiseBoardItemsChanged(shouldUpdateTaskCards: true);

    public void OnEvent(BoardEvents.ItemSold e) => EventRaiser.RaiseBoardItemsChanged(shouldUpdateTaskCards: true);

    public void OnEvent(BoardEvents.ItemRemovalFinished e) => EventRaiser.RaiseBoardItemsChanged(shouldUpdateTaskCards: true);

    public void OnEvent(BoardEvents.BubbleDestroyed e) => EventRaiser.RaiseBoardItemsChanged(shouldUpdateTaskCards: true);

    public void OnEvent(BoardEvents.JellyDestroyed e) => EventRaiser.RaiseBoardItemsChanged(shouldUpdateTaskCards: true);

    public void OnEvent(BoardEvents.ItemPlacementStarted e)
    {
        // The relational pattern compares the numeric values of the enum, so reordering
        // ItemPlacementType changes which placements pass. SWAP itself raises nothing.
        if (e.PlacementType is ItemPlacementType.SPAWN or > ItemPlacementType.SWAP)
            EventRaiser.RaiseBoardItemsChanged(shouldUpdateTaskCards: true);
    }
}
