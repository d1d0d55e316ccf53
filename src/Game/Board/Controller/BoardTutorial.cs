using static RibbonRoom.TutorialStepId;

namespace RibbonRoom;

/// <summary>What the parts of a board may ask the tutorial, and how they report what the player has done.</summary>
public sealed class BoardTutorial(BoardSession session, BoardGrid grid)
{
    private bool _areCellsShownWithoutGaps;

    /// <summary>True between the first two tutorial steps, when the tutorial decides in which order cells and items are drawn.</summary>
    public bool IsBetweenFirstTwoTutorialSteps => IsStepDone(FirstMerge) && !IsStepDone(SecondMerge);

    /// <summary>
    /// True if bubbles don't disappear, because the player does not know them yet or learns to pop them. After the player has closed this
    /// tutorial, bubbles only stay while one of its steps is open.
    /// </summary>
    public bool KeepsBubbles => (!IsStepDone(Bubble) && !HasPlayerClosedBubbleTutorial) || ActiveStep is { KeepsBubbles: true };

    public bool HasPlayerClosedBubbleTutorial => session.PlayerSave.HasClosedTutorialTopic(Bubble);

    /// <summary>True until the player has popped the first bubble on the main board. Events have no free bubbles.</summary>
    public bool IsNextBubbleFree => !session.IsEventBoard && !IsStepDone(PopBubble);

    private bool IsBubbleTutorialDue => !session.IsEventBoard && !IsStepDone(Bubble) && !IsStepPostponed(Bubble);

    public TutorialStepBase? ActiveStep => Tutorials.ActiveStep;

    /// <inheritdoc cref="Tutorials.IsGamePaused"/>
    public bool IsGamePaused => Tutorials.IsGamePaused;

    /// <summary>True if a step of the board is about to open. Also completes steps whose actions the player has already done.</summary>
    public bool IsNextStepDue() => Tutorials.IsBoardStepDue();

    /// <summary>Returns true if the step exists but cannot open yet.</summary>
    public bool IsStepPostponed(TutorialStepId step) => Tutorials.IsStepPostponed(step);

    /// <summary>Returns true if the active step shows the item above its dark background.</summary>
    public bool IsHighlighted(ItemController item) => Tutorials.IsItemHighlighted(item);

    /// <summary>Opens the step as soon as the screen is ready.</summary>
    /// <param name="exampleItem">The item that the step is about, if the step cannot find it itself.</param>
    public void RequestStep(TutorialStepId step, ItemController? exampleItem = null) => Tutorials.RequestStep(step, exampleItem);

    /// <summary>Returns true if the step is completed or not part of the tutorial.</summary>
    public bool IsStepDone(TutorialStepId step) => !Tutorials.DoesStepExist(step) || session.PlayerSave.IsTutorialStepCompleted(step);

    private bool IsStepActive(params ReadOnlySpan<TutorialStepId> steps) => steps.Contains(Tutorials.ActiveStepId);

    public void MarkStepCompleted(TutorialStepId step) => session.PlayerSave.CompleteTutorialStep(step);

    /// <summary>Reports that the player has done what this tutorial step asks for. Ignored on event boards.</summary>
    public void NotifyThatStepIsDone(TutorialStepId step)
    {
        if (!session.IsEventBoard)
            Tutorials.NotifyOfStepActionDone(step);
    }

    /// <summary>Completes the step for tapping the sports bag if the player has already tapped it.</summary>
    public void SkipSportsBagTutorialIfTapped(ItemEntity spawner)
    {
        if (spawner.SetID == ItemSetIDs.SportsBag && !IsStepActive(SecondSpawner) && !IsStepDone(SecondSpawner))
            MarkStepCompleted(SecondSpawner);
    }

    /// <summary>True until the tutorial about empty spawners is completed. Until then, the player can skip the charging time for free.</summary>
    public bool IsRechargeFree(ItemEntity spawner) =>
        !IsStepDone(EmptySpawner) && !session.IsEventBoard && !spawner.IsSpecialTaskItem(session.BoardData);

    public void NotifyOfStoredItem() => NotifyThatStepIsDone(StoreItem);

    /// <summary>Completes the steps about the inventory if the player stores an item without them.</summary>
    public void SkipInventoryTutorialUnlessActive()
    {
        if (IsStepActive(StoreItem))
            return;
        MarkStepCompleted(StoreItem);
        MarkStepCompleted(OpenBag);
    }

    public bool IsSellingStepActive => IsStepActive(RemoveItem);

    /// <summary>True if the active step is about selling, and selling an item completes it.</summary>
    public bool WillSaleCompleteStep => IsSellingStepActive && CanCompleteSellingStep;

    private static bool CanCompleteSellingStep => !Tutorials.IsStepPending(StoreItem) && !Tutorials.IsStepPending(OpenBag);

    /// <summary>Completes the steps about selling if the player sells an item without them.</summary>
    public void SkipSellingTutorialUnlessActive()
    {
        if (IsSellingStepActive)
            return;
        MarkStepCompleted(RemoveItem);
        MarkStepCompleted(UndoRemoval);
    }

    public void NotifyOfSoldItem()
    {
        if (CanCompleteSellingStep)
            NotifyThatStepIsDone(RemoveItem);
    }

    public void ExplainUndoingIfUnknown()
    {
        if (!session.IsEventBoard && !IsStepDone(UndoRemoval))
            RequestStep(UndoRemoval);
    }

    /// <summary>Completes the tutorial about bubbles, unless the player has closed it. The next bubble then stays free.</summary>
    public void NotifyOfExpiredBubble()
    {
        if (IsStepActive(PopBubble) || !HasPlayerClosedBubbleTutorial)
            NotifyThatStepIsDone(PopBubble);
    }

    public void UpdateGapsBetweenCells()
    {
        var isGapless = ActiveStep is { HidesGapsBetweenCells: true } || IsBetweenFirstTwoTutorialSteps;
        if (isGapless == _areCellsShownWithoutGaps)
            return;
        _areCellsShownWithoutGaps = isGapless;
        foreach (var position in grid.Positions)
            position.Cell.SetGapsToNeighborsHidden(isGapless);
    }

    /// <summary>Completes the active tutorial step if it was waiting for this item.</summary>
    public void NotifyOfPlacedItem(ItemController item, ItemOrigin origin)
    {
        var isMerged = origin == ItemOrigin.Merged;
        if (isMerged && item.Data is { SetID: ItemSetIDs.SportsBag, Level: 4 })
            NotifyThatStepIsDone(MergeTotes);
        if (item.Entity.IsBubbled)
            NotifyOfPlacedBubble(item);
        else if (isMerged)
            NotifyThatStepIsDone(FirstJelly);
        else if (ActiveStep is { } step && step.IsCompletedByNewItem())
            NotifyThatStepIsDone(step.Id);
    }

    private void NotifyOfPlacedBubble(ItemController item)
    {
        if (!IsBubbleTutorialDue)
        {
            ItemPlacementAnimator.RaiseItemPlacementStarted(item, ItemPlacementType.BUBBLE);
            ItemPlacementAnimator.RaiseItemPlacementFinished(item, ItemPlacementType.BUBBLE);
        }
        if (!session.IsEventBoard && !IsStepDone(Bubble) && IsStepDone(PopBubble))
            MarkStepCompleted(Bubble);
    }

    public void FinishSpawnerTutorial(BoardItemData spawner)
    {
        if (spawner is TapSpawnerBoardItem && IsStepActive(SecondSpawner))
            NotifyThatStepIsDone(SecondSpawner);
    }

    /// <summary>Ends the charger's tutorial if no spawner is empty any more.</summary>
    public void FinishChargerTutorialIfNoSpawnerIsEmpty(ItemController changedSpawner)
    {
        if (IsStepActive(UseCharger))
        {
            if (!IsAnySpawnerOnBoardEmpty())
                NotifyThatStepIsDone(UseCharger);
        }
        else if (IsStepActive(Charger))
        {
            // A new spawner gets its capacity before it is placed on the board, so it is checked separately.
            var isNewSpawnerEmpty = !grid.Items.Contains(changedSpawner) && changedSpawner.SpawnerReadiness == SpawnerReadiness.Empty;
            if (!isNewSpawnerEmpty && !IsAnySpawnerOnBoardEmpty())
                SkipChargerBoosterTutorial();
        }
    }

    private bool IsAnySpawnerOnBoardEmpty() => grid.Items.Any(item => item.SpawnerReadiness == SpawnerReadiness.Empty);

    private void SkipChargerBoosterTutorial()
    {
        // Without this, the next tutorial step would ask the player to use the charger, although no spawner is empty.
        MarkStepCompleted(UseCharger);
        NotifyThatStepIsDone(Charger);
    }

    /// <summary>
    /// Returns true if the tutorial still needs this item on the board. The item is then not stored, and no warning appears.
    /// </summary>
    public bool IsItemNeededOnBoard(ItemEntity item)
    {
        if (session.IsEventBoard || item.Level != 1)
            return false;
        return item.SetID switch
        {
            ItemSetIDs.BigEnergyBox => !IsStepDone(EnergyBoxHint),
            ItemSetIDs.SewingMachine => Tutorials.IsStepPending(SewingMachineStartsOver),
            ItemSetIDs.VendingMachine => IsVendingMachineNeededByTutorial(),
            _ => false,
        };
    }

    // The tutorial needs the machine until the step VendingMachineBar is completed or the player has closed the topic twice, except between
    // VendingMachineCharge and TopUpVendingMachine, when the player may have to wait for a token.
    private static bool IsVendingMachineNeededByTutorial()
    {
        if (Tutorials.IsStepPending(VendingMachineCharge))
            return true;
        var isWaitingForToken = Tutorials.IsStepPending(TopUpVendingMachine);
        return !isWaitingForToken && Tutorials.IsStepPending(VendingMachineBar);
    }
}
