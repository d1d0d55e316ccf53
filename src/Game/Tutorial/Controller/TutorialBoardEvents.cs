/*
 * Turns board and customer task events into tutorial progress. Most handlers ask whether the
 * active step is fulfilled by the event and, if so, report its id to the runner. A merge that
 * finishes while no step is active goes to the auto spawner popup and to StepsDoneWithoutTutorial
 * instead. A merge is handled in two phases: the input block is extended when a fulfilling merge
 * is about to start, and released once it has completed.
 */
using static RibbonRoom.TutorialStepId;

namespace RibbonRoom;

/// <summary>Handles board events. They complete the active step, or other steps that the player has done without the tutorial.</summary>
public sealed class TutorialBoardEvents(
    TutorialStepCollection steps,
    TutorialStepSelector selector,
    TutorialStepRunner runner,
    TutorialStepPresenter presenter,
    TutorialInputBlock inputBlock,
    TutorialOverlay overlay,
    TutorialHints hints,
    StepsDoneWithoutTutorial stepsDoneWithoutTutorial
)
    : IEventReceiver<BoardEvents.ItemDragStarted>,
        IEventReceiver<BoardEvents.ItemDragStopped>,
        IEventReceiver<BoardEvents.ItemsAboutToMerge>,
        IEventReceiver<BoardEvents.MergeCompleted>,
        IEventReceiver<BoardEvents.ItemPlacementStarted>,
        IEventReceiver<BoardEvents.ItemPlacementFinished>,
        IEventReceiver<BoardEvents.PutRewardOnBoard>,
        IEventReceiver<BoardEvents.CurrencyItemCollected>,
        IEventReceiver<BoardEvents.SelectedItemChanged>,
        IEventReceiver<CustomerTaskEvents.CustomerTaskCompleted>
{
    /// <summary>
    /// The merge value is also the threshold in MergeCompleted, which keeps a longer block, such as
    /// the one after a task delivery, from being cut short by a merge.
    /// </summary>
    private const float MaxInputBlockSecondsDuringMerge = 1,
        MaxInputBlockSecondsAfterTaskDelivery = 6;

    private TutorialStepBase? ActiveStep => presenter.ActiveStep;

    public void OnEvent(BoardEvents.ItemDragStarted e)
    {
        // Stays set until ItemDragStopped arrives, so both events must reach this class.
        selector.IsItemDragged = true;
        overlay.Hand.Hide();
    }

    public void OnEvent(BoardEvents.ItemDragStopped e) => selector.IsItemDragged = false;

    public void OnEvent(BoardEvents.ItemsAboutToMerge e)
    {
        // The input is blocked until the merge animation has ended, so that the next drag can only start after that.
        if (ActiveStep?.IsCompletedByMerge(e.MergedItemData) == true)
            inputBlock.Extend(MaxInputBlockSecondsDuringMerge);
    }

    public void OnEvent(BoardEvents.MergeCompleted e)
    {
        presenter.RequestUpdate();
        inputBlock.EndUnlessLongerThan(MaxInputBlockSecondsDuringMerge);
        if (ActiveStep is { } step)
        {
            // A merge may yield no new item. The step then receives null and decides for itself.
            if (step.IsCompletedByMerge(e.NewItem?.Data))
                runner.OnStepActionDone(step.Id);
        }
        else if (e.NewItem != null)
        {
            (steps.Find(AutoSpawner) as AutoSpawnerTutorialStep)?.TryOpenPopup(e.NewItem);
            // The level after the merge counts: a sewing machine that reaches level 3 completes
            // the six steps for levels 2 and 3.
            stepsDoneWithoutTutorial.SkipMachineFeedingSteps(e.NewItem.Data);
        }
    }

    public void OnEvent(BoardEvents.ItemPlacementStarted e)
    {
        if (e.PlacementType != ItemPlacementType.SPAWN)
            return;
        (steps.Find(FirstJelly) as JellyTutorialStep)?.OnItemSpawned(e.Item);
        // Checked after the jelly step has been told, which hears of each spawn even while another
        // step is active.
        if (ActiveStep is { } step && step.IsCompletedBySpawn())
            runner.OnStepActionDone(step.Id);
    }

    public void OnEvent(BoardEvents.ItemPlacementFinished e) => presenter.RequestUpdate();

    public void OnEvent(BoardEvents.PutRewardOnBoard e)
    {
        if (ActiveStep is RewardsAreaTutorialStep step)
            runner.OnStepActionDone(step.Id);
    }

    public void OnEvent(BoardEvents.CurrencyItemCollected e)
    {
        // Reported without looking at the active step, so collecting counts even when another step
        // or none is open.
        if (CollectCurrencyItemTutorialStep.IsEnergyGemOrCoin(e.CollectableItem.SetID))
            runner.OnStepActionDone(Collectable);
    }

    public void OnEvent(BoardEvents.SelectedItemChanged e)
    {
        if (ActiveStep is SelectItemTutorialStep step && step.IsItemSelected())
            runner.OnStepActionDone(step.Id);
    }

    public void OnEvent(CustomerTaskEvents.CustomerTaskCompleted e)
    {
        // Runs before the check below, so the hint is reset even when no delivery step is active.
        if (CurrentGame.PlayerLevel <= 1)
            hints.DoneButtonHintHandler.ResetHint();
        if (ActiveStep is not TaskDeliveryTutorialStep)
            return;
        runner.CompleteActiveStep();
        inputBlock.Extend(MaxInputBlockSecondsAfterTaskDelivery);
    }
}
