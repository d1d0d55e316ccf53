/*
 * Connects the board to the tutorial controller. Each event is compared with the active step, and
 * a match goes to OnStepActionDone. When a merge completes with no step active, its new item may
 * open the auto spawner popup or mark machine steps as done. The drag flag and remaining block
 * time set here are shared with the per-frame update.
 */
using static RibbonRoom.TutorialStepId;

namespace RibbonRoom;

// Handles board events. They complete the active step, or other steps that the player has done without the tutorial.
public sealed partial class TutorialController
    : IEventReceiver<BoardEvents.ItemDragStarted>,
        IEventReceiver<BoardEvents.ItemDragStopped>,
        IEventReceiver<BoardEvents.ItemsAboutToMerge>,
        IEventReceiver<BoardEvents.MergeCompleted>,
        IEventReceiver<BoardEvents.ItemPlacementStarted>,
        IEventReceiver<BoardEvents.ItemPlacementFinished>,
        IEventReceiver<BoardEvents.PutRewardOnBoard>,
        IEventReceiver<BoardEvents.CurrencyItemCollected>,
        IEventReceiver<BoardEvents.SelectedItemChanged>
{
    private const float MaxInputBlockSecondsDuringMerge = 1;

    /// <summary>
    /// LateUpdate passes this to the presenter each frame, so it must be cleared when the drag
    /// stops.
    /// </summary>
    private bool _isItemDragged;

    public void OnEvent(BoardEvents.ItemDragStarted e)
    {
        _isItemDragged = true;
        Overlay.Hand.Hide();
    }

    public void OnEvent(BoardEvents.ItemDragStopped e) => _isItemDragged = false;

    public void OnEvent(BoardEvents.ItemsAboutToMerge e)
    {
        // The input is blocked until the merge animation has ended, so that the next drag can only start after that.
        if (ActiveStep?.IsCompletedByMerge(e.MergedItemData) == true)
            BlockInput(MaxInputBlockSecondsDuringMerge);
    }

    public void OnEvent(BoardEvents.MergeCompleted e)
    {
        Presenter.RequestUpdate();
        // The remaining time tells the blocks apart: 0.6 seconds left is cleared, but 4 seconds
        // left belongs to a longer block and stays.
        var isBlockedOnlyForMerge = _remainingInputBlockSeconds <= MaxInputBlockSecondsDuringMerge;
        if (isBlockedOnlyForMerge)
            _remainingInputBlockSeconds = 0;
        // An active step takes the merge for itself, even if the merge does not fulfil it, so the
        // popup and the machine steps are then left alone.
        if (ActiveStep != null)
        {
            if (ActiveStep.IsCompletedByMerge(e.NewItem?.Data))
                OnStepActionDone(ActiveStep.Id);
        }
        else if (e.NewItem != null)
        {
            AutoSpawnerStep?.TryOpenPopup(e.NewItem);
            _stepsDoneWithoutTutorial.SkipMachineFeedingSteps(e.NewItem.Data);
        }
    }

    public void OnEvent(BoardEvents.ItemPlacementStarted e)
    {
        // Only spawned items matter to the jelly step and to steps completed by a spawn.
        if (e.PlacementType != ItemPlacementType.SPAWN)
            return;
        (Steps.Find(FirstJelly) as JellyTutorialStep)?.OnItemSpawned(e.Item);
        if (ActiveStep is { } step && step.IsCompletedBySpawn())
            OnStepActionDone(step.Id);
    }

    public void OnEvent(BoardEvents.ItemPlacementFinished e) => Presenter.RequestUpdate();

    public void OnEvent(BoardEvents.PutRewardOnBoard e)
    {
        if (ActiveStep is RewardsAreaTutorialStep step)
            OnStepActionDone(step.Id);
    }

    public void OnEvent(BoardEvents.CurrencyItemCollected e)
    {
        // The item's set decides, not the active step, so the action is reported whichever step is
        // open.
        if (CollectCurrencyItemTutorialStep.IsEnergyGemOrCoin(e.CollectableItem.SetID))
            OnStepActionDone(Collectable);
    }

    public void OnEvent(BoardEvents.SelectedItemChanged e)
    {
        if (ActiveStep is SelectItemTutorialStep step && step.IsItemSelected())
            OnStepActionDone(step.Id);
    }
}
