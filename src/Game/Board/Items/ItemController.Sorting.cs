namespace VevazAzovaz.Board;

// Lessons raise items above their dim.
public partial class ItemController
{
    public void SetTutorialSortingData(SortingData sortingData) => SetSortingData(sortingData);

    public SortingData GetTutorialSortingData() => new(SortingLayerManager.Default, SortingLayerManager.TutorialBoardItemSortingOrder);

    public void SetTutorialSortingForward() => SetSortingData(GetTutorialSortingData());

    public override void ArrangeInitializationSortingStatus(bool enableCollisions)
    {
        ItemRuntimeData.SpawnLock = !enableCollisions;
        SetColliderState(enableCollisions);
        if (IsShownByTutorial())
        {
            SetTutorialSortingForward();
            return;
        }
        if (IsTutorialState() && Board.IsStepActive(29, 49, 66, 71, 83, 85, 4000))
            Movable.SetInteractionStatus(Movable.InteractionStatus.TUTORIAL_NONCLICKABLE);
        if (Entity.IsBubbled && Board.IsBubbleLessonDue)
            SetTutorialSortingForward();
        else
            SetBoardSorting(ItemRuntimeData.DragLock);
    }

    public override void ArrangeSorting(bool moveToFront)
    {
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
        if (Board.IsStepActive(104) && Entity is { SetID: ItemSetIDs.VendingMachine, Level: 1 or 2 })
            return true;
        return !Board.IsEventBoard
            && !Board.IsStepActive(21, 27, 29, 34, 49, 62, 63, 66, 71, 83, 85, 87, 90, 93, 96, 97, 98, 101, 104, 144, 4000);
    }
}
