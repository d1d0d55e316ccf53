namespace RibbonRoom;

/// <summary>Updates the check marks and the task cards when the items on the board change.</summary>
public sealed class BoardChangeObserver
    : GameComponent,
        IEventReceiver<BoardEvents.ItemSaleStarted>,
        IEventReceiver<BoardEvents.ItemReturnToCellStarted>,
        IEventReceiver<BoardEvents.ItemSold>,
        IEventReceiver<BoardEvents.ItemRemovalFinished>,
        IEventReceiver<BoardEvents.BubbleDestroyed>,
        IEventReceiver<BoardEvents.JellyDestroyed>,
        IEventReceiver<BoardEvents.ItemPlacementStarted>
{
    private static ItemMarks? ItemMarks => CurrentGame.ShownBoard?.ItemMarks;

    public void OnEvent(BoardEvents.ItemSaleStarted e) => ItemMarks?.UpdateTaskProgress();

    public void OnEvent(BoardEvents.ItemReturnToCellStarted e) => ItemMarks?.UpdateTaskProgress();

    public void OnEvent(BoardEvents.ItemSold e) => ItemMarks?.UpdateTaskProgress();

    public void OnEvent(BoardEvents.ItemRemovalFinished e) => ItemMarks?.UpdateTaskProgress();

    public void OnEvent(BoardEvents.BubbleDestroyed e) => ItemMarks?.UpdateTaskProgress();

    public void OnEvent(BoardEvents.JellyDestroyed e) => ItemMarks?.UpdateTaskProgress();

    public void OnEvent(BoardEvents.ItemPlacementStarted e)
    {
        var isItemNewOrBack =
            e.PlacementType
            is ItemPlacementType.SPAWN
                or ItemPlacementType.PANEL_ANIMATION
                or ItemPlacementType.REVERT_MOVE
                or ItemPlacementType.MERGE;
        if (isItemNewOrBack)
            ItemMarks?.UpdateTaskProgress();
    }
}
