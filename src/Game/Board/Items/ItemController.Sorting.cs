/*
 * Sets the drawing order of an item, which depends on whether the tutorial raises it. SetLanded
 * updates the locks of an item that lands or leaves its place and then picks tutorial or board
 * sorting, with IsShownByTutorial deciding for the active step. ArrangeSorting asks
 * TutorialController instead whether this very item is raised.
 */
using static RibbonRoom.TutorialIndex;

namespace RibbonRoom;

// Lessons raise items above their dim.
public partial class ItemController
{
    public SortingData GetTutorialSortingData() => new(SortingLayerManager.Default, SortingLayerManager.TutorialBoardItemSortingOrder);

    public void SetTutorialSortingForward() => SetSortingData(GetTutorialSortingData());

    public override void SetLanded(bool landed)
    {
        // Lock and collider are set before the early return below, so they also apply to items the
        // tutorial raises.
        ItemRuntimeData.SpawnLock = !landed;
        SetColliderState(landed);
        if (IsShownByTutorial())
        {
            SetTutorialSortingForward();
            return;
        }
        // The box steps do not raise arriving items, so those come this far and are made
        // unclickable.
        if (IsTutorialState() && Board.IsStepActive(TakeFirstBox, BathroomBox, GardenBox, CoffeeBox, SewingBox, SnackBox, LaterBox))
            Movable.SetInteractionStatus(DraggableItem.InteractionStatus.TUTORIAL_NONCLICKABLE);
        // DragLock is passed on as the wish to be in front, so an item that is being dragged stays
        // there.
        if (Entity.IsBubbled && Board.IsBubbleLessonDue)
            SetTutorialSortingForward();
        else
            SetBoardSorting(ItemRuntimeData.DragLock);
    }

    public override void ArrangeSorting(bool moveToFront)
    {
        // Among raised items, the one moved to the front gets 23 and the others 20, so it is drawn
        // over them.
        if (TutorialController.Instance.IsRaised(this))
            SetSortingData(new SortingData(SortingLayerManager.Default, moveToFront ? 23 : 20));
        else
            SetBoardSorting(moveToFront);
    }

    public override void SetCellSortingData()
    {
        if (!Board.IsStepOneTransition)
            base.SetCellSortingData();
    }

    /// <summary>Most steps show every item that arrives above their dim; the listed ones choose for themselves.</summary>
    private bool IsShownByTutorial()
    {
        if (!IsTutorialState() || ActiveTutorialStepConfig == null)
            return false;
        // Has to come before the list below, which also names TopUpVendingMachine: that step
        // raises a vending machine of level 1 or 2, but no other arriving item.
        if (Board.IsStepActive(TopUpVendingMachine) && Entity is { SetID: ItemSetIDs.VendingMachine, Level: 1 or 2 })
            return true;
        return !Board.IsEventBoard
            && !Board.IsStepActive(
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
                TopUpVendingMachine,
                OpenBagForArchive,
                LaterBox
            );
    }
}
