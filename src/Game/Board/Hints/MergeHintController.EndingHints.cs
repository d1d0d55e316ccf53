/*
 * Sorts game events by how they affect merge hints. Clicks, sales, completed tasks and some
 * placements call InterruptHint. Drags and screen changes call StopHints when they begin and
 * ResetHints when they end, so that no new delay is started in between. ResetHints stops first and
 * then starts the delay only if the board is shown.
 */
namespace RibbonRoom;

// Ends merge hints when the player does something.
public partial class MergeHintController
    : IEventReceiver<BoardEvents.ItemsAboutToMerge>,
        IEventReceiver<BoardEvents.CheckMarkAddedToItem>,
        IEventReceiver<BoardEvents.PutRewardOnBoard>,
        IEventReceiver<ItemClicked>,
        IEventReceiver<LockedItemClicked>,
        IEventReceiver<BoardEvents.CloudClicked>,
        IEventReceiver<CustomerTaskEvents.CustomerTaskCompleted>,
        IEventReceiver<BoardEvents.ItemDragStarted>,
        IEventReceiver<BoardEvents.ItemDragged>,
        IEventReceiver<BoardEvents.ItemDragStopped>,
        IEventReceiver<BoardEvents.ItemPlacementStarted>,
        IEventReceiver<BoardEvents.ItemSold>,
        IEventReceiver<BoardEvents.UndoPeriodEnded>,
        IEventReceiver<BoardEvents.BoosterTargetingChanged>,
        IEventReceiver<ScreenChangeEvents.ScreenChangeStarted>,
        IEventReceiver<ScreenChangeEvents.ScreenChangeCompleted>
{
    public void OnEvent(BoardEvents.ItemsAboutToMerge e) => OnMerged();

    public void OnEvent(BoardEvents.PutRewardOnBoard e) => InterruptHint();

    public void OnEvent(ItemClicked e) => InterruptHint();

    public void OnEvent(LockedItemClicked e) => InterruptHint();

    public void OnEvent(BoardEvents.CloudClicked e) => InterruptHint();

    public void OnEvent(CustomerTaskEvents.CustomerTaskCompleted e) => InterruptHint();

    public void OnEvent(BoardEvents.ItemSold e) => InterruptHint();

    public void OnEvent(BoardEvents.ItemDragStarted e) => StopHints();

    /// <summary>
    /// Repeats the stop while the item moves; the delay is started again by ItemDragStopped.
    /// </summary>
    public void OnEvent(BoardEvents.ItemDragged e) => StopHints();

    public void OnEvent(ScreenChangeEvents.ScreenChangeStarted e) => StopHints();

    public void OnEvent(BoardEvents.ItemDragStopped e) => ResetHints();

    public void OnEvent(BoardEvents.UndoPeriodEnded e) => ResetHints();

    /// <summary>
    /// The change may have led away from the board, in which case ResetHints finds IsBoardShown
    /// false and leaves the hints stopped.
    /// </summary>
    public void OnEvent(ScreenChangeEvents.ScreenChangeCompleted e) => ResetHints();

    /// <summary>
    /// While the player chooses a booster target, the argument is false and hints are only stopped.
    /// The end of the choice starts the delay again.
    /// </summary>
    public void OnEvent(BoardEvents.BoosterTargetingChanged e) => ResetHints(!e.IsChoosingTarget);

    /// <summary>
    /// An override, because the base class already declares the handlers for this event and the
    /// tutorial event.
    /// </summary>
    public override void OnEvent(ScreenEvents.BoardInteractivityChanged e) => ResetHints(e.IsInteractive);

    public override void OnEvent(ScreenEvents.TutorialStepStartedOrEnded e)
    {
        StopHints();

        // The scene may still be in its tutorial state, in which hints normally do not start. It leaves this state before the delay is
        // over.
        if (!e.IsTutorialActive && CurrentGame.IsBoardShown)
            RestartHintDelayDuringTutorial();
    }

    public void OnEvent(BoardEvents.CheckMarkAddedToItem e)
    {
        // A check mark on an item outside the current hint does not disturb that hint.
        if (IsInCurrentHint(e.Item))
            InterruptHint();
    }

    public void OnEvent(BoardEvents.ItemPlacementStarted e)
    {
        // Other placement types, such as those not caused by a spawn or a panel animation, leave a
        // running hint alone.
        if (e.PlacementType is ItemPlacementType.SPAWN or ItemPlacementType.PANEL_ANIMATION)
            InterruptHint();
    }

    /// <summary>
    /// With restartsDelay false this is the same as StopHints, which lets events with an on/off
    /// flag pass it straight through.
    /// </summary>
    private void ResetHints(bool restartsDelay = true)
    {
        StopHints();
        if (restartsDelay && CurrentGame.IsBoardShown)
            StartHintDelay();
    }
}
