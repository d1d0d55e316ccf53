/*
 * Turns game events into reactions of the merge hint controller. A merge goes to OnMerged, while
 * clicks, sales and similar single actions interrupt the current hint. Drags and camera moves come
 * in phases: their first events stop hints, and the closing event also restarts the delay. A few
 * handlers look at the event first, so that only a relevant item, placement or state has an
 * effect.
 */
namespace RibbonRoom;

// Ends merge hints when the player does something.
public partial class MergeHintController
    : IEventReceiver<BoardEvents.ItemsAboutToMerge>,
        IEventReceiver<BoardEvents.CheckMarkAdded>,
        IEventReceiver<BoardEvents.RemoveItemFromRewardsArea>,
        IEventReceiver<ItemClicked>,
        IEventReceiver<LockedItemClicked>,
        IEventReceiver<BoardEvents.CloudClicked>,
        IEventReceiver<TaskEvents.BoardTaskCompleted>,
        IEventReceiver<BoardEvents.ItemDragStarted>,
        IEventReceiver<BoardEvents.ItemDragged>,
        IEventReceiver<BoardEvents.ItemDragStopped>,
        IEventReceiver<BoardEvents.ItemPlacementStarted>,
        IEventReceiver<BoardEvents.SellItem>,
        IEventReceiver<ScreenEvents.ClickedOutsideUndoButton>,
        IEventReceiver<ScreenEvents.UndoClicked>,
        IEventReceiver<BoardEvents.BoosterTargetingChanged>,
        IEventReceiver<CameraEvents.CameraChangedRequest>,
        IEventReceiver<CameraEvents.CameraChangeCompleted>
{
    public void OnEvent(BoardEvents.ItemsAboutToMerge e) => OnMerged();

    public void OnEvent(BoardEvents.RemoveItemFromRewardsArea e) => InterruptHint();

    public void OnEvent(ItemClicked e) => InterruptHint();

    public void OnEvent(LockedItemClicked e) => InterruptHint();

    public void OnEvent(BoardEvents.CloudClicked e) => InterruptHint();

    public void OnEvent(TaskEvents.BoardTaskCompleted e) => InterruptHint();

    public void OnEvent(BoardEvents.SellItem e) => InterruptHint();

    /// <summary>
    /// A drag stops hints at its start and again on every move. The delay is restarted only by
    /// ItemDragStopped.
    /// </summary>
    public void OnEvent(BoardEvents.ItemDragStarted e) => StopHints();

    public void OnEvent(BoardEvents.ItemDragged e) => StopHints();

    public void OnEvent(CameraEvents.CameraChangedRequest e) => StopHints();

    public void OnEvent(BoardEvents.ItemDragStopped e) => StopHintsAndRestartDelay();

    public void OnEvent(ScreenEvents.ClickedOutsideUndoButton e) => StopHintsAndRestartDelay();

    public void OnEvent(ScreenEvents.UndoClicked e) => StopHintsAndRestartDelay();

    public void OnEvent(CameraEvents.CameraChangeCompleted e) => StopHintsAndRestartDelay();

    /// <summary>
    /// The argument is negated: it is false while the player is choosing a target and true once
    /// that has ended.
    /// </summary>
    public void OnEvent(BoardEvents.BoosterTargetingChanged e) => StopHintsAndRestartDelay(!e.IsChoosingTarget);

    public override void OnEvent(ScreenEvents.BoardInteractivityChanged e) => StopHintsAndRestartDelay(e.IsInteractive);

    public override void OnEvent(ScreenEvents.TutorialStepToggled e)
    {
        // Runs when a step begins as well as when it ends, so no hint continues across the change.
        StopHints();

        // The tutorial has ended, but the scene may still be in its tutorial state, in which normally no hint starts. The scene leaves it
        // before the delay is over.
        if (!e.IsTutorialActive && CurrentGame.IsBoardShown)
            RestartHintDelayDuringTutorial();
    }

    public void OnEvent(BoardEvents.CheckMarkAdded e)
    {
        // Items moving back after a hint still count, because they stay in the list until
        // EndLeaning. With no hint, the list is empty and nothing happens.
        if (IsInCurrentHint(e.Item))
            InterruptHint();
    }

    public void OnEvent(BoardEvents.ItemPlacementStarted e)
    {
        // Other placement types leave a running hint alone.
        if (e.PlacementType is ItemController.PlacementType.SPAWN or ItemController.PlacementType.PANEL_ANIMATION)
            InterruptHint();
    }
}
