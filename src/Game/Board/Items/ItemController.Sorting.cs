namespace VevazAzovaz.Board;

// The modules are drawn inside the item's group, so they follow it wherever it is sorted.
public partial class ItemController
{
    private const int LiftedOrderOffset = 20;

    public SortingData SortingData { get; private set; } = new(SortingLayerManager.BoardItem, 1);

    public void SetSortingData(SortingData sortingData)
    {
        SortingData = sortingData;
        SortingLayerManager.SetObjectSortingData(Node, sortingData);
        if (_initialized)
            ItemParticleController.OnItemSortingUpdated(sortingData);
    }

    public void SetTutorialSortingData(SortingData sortingData) => SetSortingData(sortingData);

    public SortingData GetTutorialSortingData() => new(SortingLayerManager.Default, SortingLayerManager.TutorialBoardItemSortingOrder);

    public void SetTutorialSortingForward() => SetSortingData(GetTutorialSortingData());

    /// <summary>Locks an item that is still arriving, or frees one that has landed.</summary>
    public void ArrangeInitializationSortingStatus(bool enableCollisions)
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
        if (Entity.IsBubbled && !Board.IsEventBoard && !Board.IsStepDone(45))
            SetTutorialSortingForward();
        else
            SetBoardSorting(ItemRuntimeData.DragLock);
    }

    public void ArrangeSorting(bool moveToFront)
    {
        if (TutorialController.Instance.IsRaised(this))
            SetSortingData(new SortingData(SortingLayerManager.Default, moveToFront ? 23 : 20));
        else
            SetBoardSorting(moveToFront);
    }

    public void StartDezovHintSorting(int offset)
    {
        SetSortingData(new SortingData(SortingData.Layer, SortingData.Order + offset));
        GetCell().StartDezovHintSorting(offset);
    }

    public void RestoreDezovHintSorting(int order)
    {
        SetSortingData(new SortingData(SortingData.Layer, order));
        SetCellSortingData();
    }

    public void SetCellSortingData()
    {
        if (Board.IsStepOneTransition)
            return;
        if (Entity.IsJelly)
            GetCell().ArrangeSortingJelly();
        else
            GetCell().RestoreSorting();
    }

    private void SetBoardSorting(bool lifted) =>
        SetSortingData(
            new SortingData(
                SortingLayerManager.BoardItem,
                SortingLayerManager.DefaultBoardItemSortingOrder + (lifted ? LiftedOrderOffset : 0)
            )
        );

    /// <summary>Most steps show every item that arrives above their dim; the listed ones choose for themselves.</summary>
    private bool IsShownByTutorial()
    {
        if (!IsTutorialState() || ActiveTutorialStepConfig == null)
            return false;
        if (Board.IsStepActive(104) && Entity is { SetID: VendingMachineSet, Level: 1 or 2 })
            return true;
        return !Board.IsEventBoard
            && !Board.IsStepActive(21, 27, 29, 34, 49, 62, 63, 66, 71, 83, 85, 87, 90, 93, 96, 97, 98, 101, 104, 144, 4000);
    }
}
