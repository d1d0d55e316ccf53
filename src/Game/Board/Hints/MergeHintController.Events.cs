namespace RibbonRoom;

// Ends merge hints when the player does something. If another action needs an item of the hint, it calls EndHintForItem.
public partial class MergeHintController
    : IEventReceiver<BoardEvents.ItemsAboutToMerge>,
        IEventReceiver<BoardEvents.CheckMarkAdded>,
        IEventReceiver<BoardEvents.RemoveFromRewardsArea>,
        IEventReceiver<ItemClicked>,
        IEventReceiver<LockedItemClicked>,
        IEventReceiver<BoardEvents.CloudClicked>,
        IEventReceiver<TaskEvents.TaskServed>,
        IEventReceiver<BoardEvents.ItemDragStarted>,
        IEventReceiver<BoardEvents.ItemDragged>,
        IEventReceiver<BoardEvents.ItemDragStopped>,
        IEventReceiver<BoardEvents.ItemPlacementStarted>,
        IEventReceiver<BoardEvents.SellItem>,
        IEventReceiver<CanvasEvents.ClickedOutsideUndo>,
        IEventReceiver<CanvasEvents.UndoClicked>,
        IEventReceiver<BoardEvents.BoosterTargetingChanged>,
        IEventReceiver<CameraEvents.CameraChangedRequest>,
        IEventReceiver<CameraEvents.CameraChangeCompleted>
{
    public void OnEvent(BoardEvents.ItemsAboutToMerge e) => OnMerged();

    public void OnEvent(BoardEvents.RemoveFromRewardsArea e) => InterruptHint();

    public void OnEvent(ItemClicked e) => InterruptHint();

    public void OnEvent(LockedItemClicked e) => InterruptHint();

    public void OnEvent(BoardEvents.CloudClicked e) => InterruptHint();

    public void OnEvent(TaskEvents.TaskServed e) => InterruptHint();

    public void OnEvent(BoardEvents.SellItem e) => InterruptHint();

    public void OnEvent(BoardEvents.ItemDragStarted e) => StopHints();

    public void OnEvent(BoardEvents.ItemDragged e) => StopHints();

    public void OnEvent(CameraEvents.CameraChangedRequest e) => StopHints();

    public void OnEvent(BoardEvents.ItemDragStopped e) => RestartHintDelay();

    public void OnEvent(CanvasEvents.ClickedOutsideUndo e) => RestartHintDelay();

    public void OnEvent(CanvasEvents.UndoClicked e) => RestartHintDelay();

    public void OnEvent(CameraEvents.CameraChangeCompleted e) => RestartHintDelay();

    public void OnEvent(BoardEvents.BoosterTargetingChanged e) => RestartHintDelay(!e.IsChoosingTarget);

    public override void OnEvent(CanvasEvents.GameplayEnabledChanged e) => RestartHintDelay(e.IsEnabled);

    public override void OnEvent(CanvasEvents.TutorialScreenChanged e)
    {
        StopHints();

        // The scene may still be in its tutorial state now, but that state ends before the idle time does.
        if (!e.IsTutorialActive && CurrentGame.IsBoardShown)
            WaitForTutorialToEnd();
    }

    public void OnEvent(BoardEvents.CheckMarkAdded e)
    {
        if (IsInCurrentHint(e.Item))
            InterruptHint();
    }

    public void OnEvent(BoardEvents.ItemPlacementStarted e)
    {
        if (e.Type is ItemController.PositionUpdateType.SPAWN or ItemController.PositionUpdateType.PANEL_ANIMATION)
            InterruptHint();
    }
}
