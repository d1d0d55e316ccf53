using static RibbonRoom.TutorialStepId;

namespace RibbonRoom;

// What the board tells the tutorial.
public partial class BoardController
{
    private bool _areCellsGapless;

    /// <summary>Between the first two steps the tutorial keeps cells and items raised itself.</summary>
    public bool IsBetweenFirstTwoTutorialSteps => IsTutorialStepDone(FirstMerge) && !IsTutorialStepDone(SecondMerge);

    /// <summary>A step that is not scripted holds nothing back, so it counts as done.</summary>
    public bool IsTutorialStepDone(TutorialStepId step) => !TutorialController.HasStep(step) || BoardEntity.IsTutorialStepCompleted(step);

    /// <summary>Whether the open step is one of these.</summary>
    public bool IsTutorialStepActive(params ReadOnlySpan<TutorialStepId> steps) => steps.Contains(ActiveTutorialStepId);

    public void MarkTutorialStepCompleted(TutorialStepId step) => BoardEntity.CompleteTutorialStep(step);

    /// <summary>The player has done what the step is about. The tutorial knows only the main board.</summary>
    public void FinishTutorialStep(TutorialStepId step)
    {
        if (!IsEventBoard)
            TutorialController.OnStepActionDone(step);
    }

    /// <summary>Who has used her sports bag need not be told to tap it.</summary>
    private void SkipSportsBagTutorial(ItemEntity spawner)
    {
        if (spawner.SetID == ItemSetIDs.SportsBag && !IsTutorialStepActive(SecondSpawner) && !IsTutorialStepDone(SecondSpawner))
            MarkTutorialStepCompleted(SecondSpawner);
    }

    private void UpdateCellGaps()
    {
        var isGapless =
            IsTutorialStepActive(FirstMerge, SecondMerge, FirstCustomer, FirstSpawner, MergeLipstick, SpawnHairThings, MergeComb)
            || IsBetweenFirstTwoTutorialSteps;
        if (isGapless == _areCellsGapless)
            return;
        _areCellsGapless = isGapless;
        foreach (var position in _positions)
            position.Cell.SetGapless(isGapless);
    }

    /// <summary>A new bubble is shown off, which nobody should see before its lesson may open.</summary>
    public bool IsBubbleTutorialDue => !IsEventBoard && !IsTutorialStepDone(Bubble) && !TutorialController.MustStepWait(Bubble);

    /// <summary>The open lesson may have waited for this.</summary>
    private void FinishTutorialStepForItem(ItemController item, ItemOrigin origin)
    {
        var isMerged = origin == ItemOrigin.Merged;
        if (isMerged && item.Data is { SetID: ItemSetIDs.SportsBag, Level: 4 })
            FinishTutorialStep(MergeTotes);
        if (item.Entity.IsBubbled)
            RaiseBubblePlacementEvents(item);
        else if (isMerged)
            FinishTutorialStep(FirstJelly);
        else if (IsTutorialWaitingForNewItem())
            FinishTutorialStep(ActiveTutorialStepId);
    }

    private bool IsTutorialWaitingForNewItem()
    {
        if (IsTutorialStepActive(SecondSpawner, UseSewingMachine))
            return true;

        // Each of these steps ends with the item that the next step uses.
        var isStepBeforeItsUse = IsTutorialStepActive(SewingThread, SewingBead, SewingLastPiece, GetToken, UseVendingMachine);
        return isStepBeforeItsUse && !IsTutorialStepDone(ActiveTutorialStepId + 1);
    }

    private void RaiseBubblePlacementEvents(ItemController item)
    {
        if (!IsBubbleTutorialDue)
        {
            RaisePlacementStarted(item, ItemController.PositionUpdateType.BUBBLE);
            RaisePlacementFinished(item, ItemController.PositionUpdateType.BUBBLE);
        }
        if (!IsEventBoard && !IsTutorialStepDone(Bubble) && IsTutorialStepDone(PopBubble))
            MarkTutorialStepCompleted(Bubble);
    }
}
