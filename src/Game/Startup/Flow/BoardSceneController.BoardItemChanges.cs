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
    public void OnEvent(BoardEvents.ItemSaleStarted e) => EventBusRaiser.RaiseBoardItemsChanged(shouldUpdateTaskCards: true);

    public void OnEvent(BoardEvents.ItemReturnToCellStarted e) => EventBusRaiser.RaiseBoardItemsChanged(shouldUpdateTaskCards: true);

    public void OnEvent(BoardEvents.ItemSold e) => EventBusRaiser.RaiseBoardItemsChanged(shouldUpdateTaskCards: true);

    public void OnEvent(BoardEvents.ItemRemovalFinished e) => EventBusRaiser.RaiseBoardItemsChanged(shouldUpdateTaskCards: true);

    public void OnEvent(BoardEvents.BubbleDestroyed e) => EventBusRaiser.RaiseBoardItemsChanged(shouldUpdateTaskCards: true);

    public void OnEvent(BoardEvents.JellyDestroyed e) => EventBusRaiser.RaiseBoardItemsChanged(shouldUpdateTaskCards: true);

    public void OnEvent(BoardEvents.ItemPlacementStarted e)
    {
        if (e.PlacementType is ItemController.PlacementType.SPAWN or > ItemController.PlacementType.SWAP)
            EventBusRaiser.RaiseBoardItemsChanged(shouldUpdateTaskCards: true);
    }
}
