using static RibbonRoom.TutorialStepId;

namespace RibbonRoom;

// Draws items above the dark background of tutorials.
public partial class ItemController
{
    /// <summary>The tutorial steps that choose which items are shown above the dark background.</summary>
    private static ReadOnlySpan<TutorialStepId> TutorialStepsThatHighlightSomeItems =>
        [
            Avatar,
            TwoGoals,
            TakeFirstBox,
            BathroomBox,
            SecondSpawner,
            GoalChain,
            GardenBox,
            CoffeeBox,
            SewingBox,
            SnackBox,
            SewingThread,
            AskSewingMachineAgain,
            AskSewingMachineLast,
            UseSewingMachine,
            SewingMachineStartsOver,
            GetToken,
            UseVendingMachine,
            OpenBagForArchive,
            LaterBox,
        ];

    public SortingLayerAndOrder GetSortingAboveTutorialOverlay() =>
        new(SortingLayer.Default, SortingLayerManager.TutorialBoardItemSortingOrder);

    public void MoveAboveTutorialOverlay() => SetSorting(GetSortingAboveTutorialOverlay());

    public override void SetPlacedInCell(bool isPlaced)
    {
        ItemRuntimeData.SpawnLock = !isPlaced;
        SetPointerEnabled(isPlaced);
        if (IsShownAboveTutorialOverlay())
        {
            MoveAboveTutorialOverlay();
            return;
        }
        if (IsBoxTutorialActive())
            PointerInput.SetInteractionStatus(ItemPointerInput.InteractionStatus.TUTORIAL_NONCLICKABLE);
        if (Entity.IsBubbled && Board.Tutorial.IsBubbleTutorialDue)
            MoveAboveTutorialOverlay();
        else
            SetSortingOnBoard(ItemRuntimeData.DragLock);
    }

    private bool IsBoxTutorialActive() =>
        IsBoardSceneInTutorial()
        && Board.Tutorial.IsStepActive(TakeFirstBox, BathroomBox, GardenBox, CoffeeBox, SewingBox, SnackBox, LaterBox);

    public override void UpdateSorting(bool moveToFront)
    {
        if (TutorialController.Instance.IsItemAboveDimBackground(this))
            SetSorting(new SortingLayerAndOrder(SortingLayer.Default, moveToFront ? 23 : 20));
        else
            SetSortingOnBoard(moveToFront);
    }

    public override void UpdateCellFrameSorting()
    {
        if (!Board.Tutorial.IsBetweenFirstTwoTutorialSteps)
            base.UpdateCellFrameSorting();
    }

    /// <summary>Returns true if the active tutorial step shows every new item above the dark background.</summary>
    private bool IsShownAboveTutorialOverlay()
    {
        if (!IsBoardSceneInTutorial() || ActiveTutorialStepConfig == null)
            return false;
        if (Board.Tutorial.IsStepActive(TopUpVendingMachine))
            return Entity is { SetID: ItemSetIDs.VendingMachine, Level: 1 or 2 };
        if (Board.IsEventBoard)
            return false;
        return !Board.Tutorial.IsStepActive(TutorialStepsThatHighlightSomeItems);
    }
}
