namespace RibbonRoom;

// The modules are drawn inside the item's group, so they follow it wherever it is sorted.
public abstract partial class ItemControllerBase
{
    private const int LiftedOrderOffset = 20;

    public SortingData SortingData { get; private set; } = new(SortingLayerManager.BoardItem, 1);

    public void SetSortingData(SortingData sortingData)
    {
        SortingData = sortingData;
        SortingLayerManager.SetObjectSortingData(Node, sortingData);
        if (IsBound)
            ItemParticleController.OnItemSortingUpdated(sortingData);
    }

    /// <summary>Locks an item that is still arriving, or frees one that has landed.</summary>
    public virtual void SetLanded(bool landed)
    {
        ItemRuntimeData.SpawnLock = !landed;
        SetColliderState(landed);
        SetBoardSorting(ItemRuntimeData.DragLock);
    }

    public virtual void ArrangeSorting(bool moveToFront) => SetBoardSorting(moveToFront);

    public void StartMergeHintSorting(int offset)
    {
        SetSortingData(new SortingData(SortingData.Layer, SortingData.Order + offset));
        GetCell().StartMergeHintSorting(offset);
    }

    public void RestoreMergeHintSorting(int order)
    {
        SetSortingData(new SortingData(SortingData.Layer, order));
        SetCellSortingData();
    }

    public virtual void SetCellSortingData()
    {
        if (Entity.IsJelly)
            GetCell().ArrangeSortingJelly();
        else
            GetCell().RestoreSorting();
    }

    protected void SetBoardSorting(bool lifted) =>
        SetSortingData(Board.ItemSorting(SortingLayerManager.DefaultBoardItemSortingOrder + (lifted ? LiftedOrderOffset : 0)));
}
