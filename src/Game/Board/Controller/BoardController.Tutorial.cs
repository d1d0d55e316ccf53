using static RibbonRoom.TutorialStepId;

namespace RibbonRoom;

// Informs the tutorial about actions on the board.
public partial class BoardController
{
    private bool _areCellsShownWithoutGaps;

    /// <summary>True between the first two tutorial steps, when the tutorial decides in which order cells and items are drawn.</summary>
    public bool IsBetweenFirstTwoTutorialSteps => IsTutorialStepDone(FirstMerge) && !IsTutorialStepDone(SecondMerge);

    /// <summary>Returns true if the step is completed or not part of the tutorial.</summary>
    public bool IsTutorialStepDone(TutorialStepId step) =>
        !TutorialController.DoesStepExist(step) || PlayerSave.IsTutorialStepCompleted(step);

    public bool IsTutorialStepActive(params ReadOnlySpan<TutorialStepId> steps) => steps.Contains(ActiveTutorialStepId);

    public void MarkTutorialStepCompleted(TutorialStepId step) => PlayerSave.CompleteTutorialStep(step);

    /// <summary>Reports that the player has done what this tutorial step asks for. Ignored on event boards.</summary>
    public void NotifyTutorialThatStepIsDone(TutorialStepId step)
    {
        if (!IsEventBoard)
            TutorialController.OnStepActionDone(step);
    }

    /// <summary>Completes the step for tapping the sports bag if the player has already tapped it.</summary>
    private void SkipSportsBagTutorialIfTapped(ItemEntity spawner)
    {
        if (spawner.SetID == ItemSetIDs.SportsBag && !IsTutorialStepActive(SecondSpawner) && !IsTutorialStepDone(SecondSpawner))
            MarkTutorialStepCompleted(SecondSpawner);
    }

    private void UpdateGapsBetweenCells()
    {
        var isGapless =
            IsTutorialStepActive(FirstMerge, SecondMerge, FirstCustomer, FirstSpawner, MergeLipstick, SpawnHairThings, MergeComb)
            || IsBetweenFirstTwoTutorialSteps;
        if (isGapless == _areCellsShownWithoutGaps)
            return;
        _areCellsShownWithoutGaps = isGapless;
        foreach (var position in _positions)
            position.Cell.SetGapsToNeighborsHidden(isGapless);
    }

    public bool IsBubbleTutorialDue => !IsEventBoard && !IsTutorialStepDone(Bubble) && !TutorialController.IsStepPostponed(Bubble);

    /// <summary>Completes the active tutorial step if it was waiting for this item.</summary>
    private void NotifyTutorialOfPlacedItem(ItemController item, ItemOrigin origin)
    {
        var isMerged = origin == ItemOrigin.Merged;
        if (isMerged && item.Data is { SetID: ItemSetIDs.SportsBag, Level: 4 })
            NotifyTutorialThatStepIsDone(MergeTotes);
        if (item.Entity.IsBubbled)
            NotifyOfPlacedBubble(item);
        else if (isMerged)
            NotifyTutorialThatStepIsDone(FirstJelly);
        else if (IsTutorialWaitingForNewItem())
            NotifyTutorialThatStepIsDone(ActiveTutorialStepId);
    }

    private bool IsTutorialWaitingForNewItem()
    {
        if (IsTutorialStepActive(SecondSpawner, UseSewingMachine))
            return true;

        // Each of these steps ends when the player has the item that the next step uses.
        var isStepBeforeItsUse = IsTutorialStepActive(SewingThread, SewingBead, SewingLastPiece, GetToken, UseVendingMachine);
        return isStepBeforeItsUse && !IsTutorialStepDone(ActiveTutorialStepId + 1);
    }

    private void NotifyOfPlacedBubble(ItemController item)
    {
        if (!IsBubbleTutorialDue)
        {
            RaiseItemPlacementStarted(item, ItemController.PlacementType.BUBBLE);
            RaiseItemPlacementFinished(item, ItemController.PlacementType.BUBBLE);
        }
        if (!IsEventBoard && !IsTutorialStepDone(Bubble) && IsTutorialStepDone(PopBubble))
            MarkTutorialStepCompleted(Bubble);
    }
}
