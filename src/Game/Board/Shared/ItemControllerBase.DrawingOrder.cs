/*
 * Routes each change through SetSorting, which stores the value, applies it to the node and, once
 * the item is initialized, passes it to the effects. Placement and dragging compute a fresh value
 * from the board's default order, while a merge hint shifts the stored value and restores it
 * afterwards.
 */
namespace RibbonRoom;

// Sets the drawing layer and the drawing order of the item and all its parts.
public abstract partial class ItemControllerBase
{
    private const int LiftedSortingOrderOffset = 20;

    public SortingLayerAndOrder Sorting { get; private set; } = new(SortingLayer.BoardItem, 1);

    public void SetSorting(SortingLayerAndOrder sorting)
    {
        Sorting = sorting;
        SortingLayerManager.SetLayerAndOrder(Node, sorting);
        if (IsInitialized)
            ItemEffectsController.OnItemSortingUpdated(sorting);
    }

    /// <summary>Locks an item that is still flying to its cell, or unlocks a landed item.</summary>
    public virtual void SetPlacedInCell(bool isPlaced)
    {
        ItemRuntimeData.SpawnLock = !isPlaced;
        SetPointerEnabled(isPlaced);
        // An item that is being dragged at this moment keeps its lifted order.
        SetSortingOnBoard(ItemRuntimeData.DragLock);
    }

    public virtual void UpdateSorting(bool moveToFront) => SetSortingOnBoard(moveToFront);

    /// <summary>
    /// Adds to the current order, so repeated shifts add up. RestoreSortingAfterMergeHint takes an
    /// absolute order, so the caller has to remember the one from before the shift.
    /// </summary>
    public void ShiftSortingForMergeHint(int offset)
    {
        SetSorting(new SortingLayerAndOrder(Sorting.Layer, Sorting.SortingOrder + offset));
        GetCell().ShiftSelectionFrameSortingForMergeHint(offset);
    }

    public void RestoreSortingAfterMergeHint(int order)
    {
        SetSorting(new SortingLayerAndOrder(Sorting.Layer, order));
        UpdateCellFrameSorting();
    }

    public virtual void UpdateCellFrameSorting()
    {
        if (Entity.IsJelly)
            GetCell().SetSelectionFrameSortingAboveJelly();
        else
            GetCell().ResetSelectionFrameSorting();
    }

    protected void SetSortingOnBoard(bool isLifted) =>
        SetSorting(Board.GetItemSorting(SortingLayerManager.DefaultBoardItemSortingOrder + (isLifted ? LiftedSortingOrderOffset : 0)));
}
