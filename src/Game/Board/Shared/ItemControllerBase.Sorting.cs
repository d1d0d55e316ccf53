/*
 * Decides how far in front an item is drawn and keeps its cell's selection frame in step.
 * SetSorting stores the value before applying it, because the merge hint methods build the next
 * value from the stored layer and order. SetBoardSorting ignores the stored value and asks the
 * board again, so it also discards a hint's offset.
 */
namespace RibbonRoom;

// Sets the layer and order of the item with all its parts.
public abstract partial class ItemControllerBase
{
    private const int LiftedSortingOrderOffset = 20;

    public LayerAndOrder Sorting { get; private set; } = new(SortingLayerManager.BoardItem, 1);

    public void SetSorting(LayerAndOrder sorting)
    {
        Sorting = sorting;
        SortingLayerManager.SetLayerAndOrder(Node, sorting);
        if (HasSavedItem)
            ItemParticleController.OnItemSortingUpdated(sorting);
    }

    /// <summary>Locks an item that is still flying to its cell, or unlocks a landed item.</summary>
    public virtual void SetLanded(bool hasLanded)
    {
        ItemRuntimeData.SpawnLock = !hasLanded;
        SetPointerEnabled(hasLanded);
        SetBoardSorting(ItemRuntimeData.DragLock);
    }

    public virtual void UpdateSorting(bool moveToFront) => SetBoardSorting(moveToFront);

    public void SetMergeHintSorting(int offset)
    {
        SetSorting(new LayerAndOrder(Sorting.LayerName, Sorting.SortingOrder + offset));
        GetCell().SetMergeHintFrameSorting(offset);
    }

    /// <summary>
    /// Expects the absolute order from before the hint, not an offset: after a shift from 1 by 5,
    /// pass 1. The frame is set again from the jelly state.
    /// </summary>
    public void ResetMergeHintSorting(int order)
    {
        SetSorting(new LayerAndOrder(Sorting.LayerName, order));
        UpdateCellFrameSorting();
    }

    public virtual void UpdateCellFrameSorting()
    {
        if (Entity.IsJelly)
            GetCell().SetFrameSortingAboveJelly();
        else
            GetCell().ResetFrameSorting();
    }

    protected void SetBoardSorting(bool isLifted) =>
        SetSorting(Board.GetItemSorting(SortingLayerManager.DefaultBoardItemSortingOrder + (isLifted ? LiftedSortingOrderOffset : 0)));
}
