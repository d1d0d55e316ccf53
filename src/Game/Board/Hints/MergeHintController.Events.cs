namespace RibbonRoom;

// Whatever the player does ends a hint. Items that are needed elsewhere are taken out of it by GiveBack.
public partial class MergeHintController
    : IEventReceiver<BoardEvent.Merge>,
        IEventReceiver<BoardEvent.ItemBecomeTick>,
        IEventReceiver<BoardEvent.RemoveFromRewardUI>,
        IEventReceiver<ItemClick>,
        IEventReceiver<NonMovableItemClick>,
        IEventReceiver<BoardEvent.CloudClicked>,
        IEventReceiver<TaskEvent.TaskServed>,
        IEventReceiver<BoardEvent.ItemDragStarted>,
        IEventReceiver<BoardEvent.ItemDragging>,
        IEventReceiver<BoardEvent.ItemDragStopped>,
        IEventReceiver<BoardEvent.BoardItemPositionUpdateStart>,
        IEventReceiver<BoardEvent.SellItemTrial>,
        IEventReceiver<CanvasEvent.NonUndoClicked>,
        IEventReceiver<CanvasEvent.UndoClicked>,
        IEventReceiver<BoardEvent.BoosterPanelStatusChange>,
        IEventReceiver<CameraEvent.CameraChangedRequest>,
        IEventReceiver<CameraEvent.CameraChangeCompleted>
{
    public void OnEvent(BoardEvent.Merge e) => OnMerged();

    public void OnEvent(BoardEvent.RemoveFromRewardUI e) => Interrupt();

    public void OnEvent(ItemClick e) => Interrupt();

    public void OnEvent(NonMovableItemClick e) => Interrupt();

    public void OnEvent(BoardEvent.CloudClicked e) => Interrupt();

    public void OnEvent(TaskEvent.TaskServed e) => Interrupt();

    public void OnEvent(BoardEvent.SellItemTrial e) => Interrupt();

    public void OnEvent(BoardEvent.ItemDragStarted e) => Stop();

    public void OnEvent(BoardEvent.ItemDragging e) => Stop();

    public void OnEvent(CameraEvent.CameraChangedRequest e) => Stop();

    public void OnEvent(BoardEvent.ItemDragStopped e) => Restart();

    public void OnEvent(CanvasEvent.NonUndoClicked e) => Restart();

    public void OnEvent(CanvasEvent.UndoClicked e) => Restart();

    public void OnEvent(CameraEvent.CameraChangeCompleted e) => Restart();

    public void OnEvent(BoardEvent.BoosterPanelStatusChange e) => Restart(!e.BoosterActive);

    public override void OnEvent(CanvasEvent.GameplayStatusUpdate e) => Restart(e.EnableGameplay);

    public override void OnEvent(CanvasEvent.TutorialScreenStatusChange e)
    {
        Stop();

        // The game may still be in the tutorial's state; by the end of the wait it has left it.
        if (!e.IsTutorialActive && CurrentGame.IsBoardShown)
            WaitForTutorialToEnd();
    }

    public void OnEvent(BoardEvent.ItemBecomeTick e)
    {
        if (IsCurrentMergeHintItem(e.Item))
            Interrupt();
    }

    public void OnEvent(BoardEvent.BoardItemPositionUpdateStart e)
    {
        if (e.Type is ItemController.PositionUpdateType.SPAWN or ItemController.PositionUpdateType.PANEL_ANIMATION)
            Interrupt();
    }
}
