namespace RibbonRoom;

/// <summary>The layer and the order in which an item is drawn.</summary>
public class ItemSorting(ItemControllerBase item)
{
    private const int LiftedSortingOrderOffset = 20;

    public SortingLayerAndOrder Current { get; private set; } = new(SortingLayer.BoardItem, 1);

    public void Set(SortingLayerAndOrder sorting)
    {
        Current = sorting;
        SortingLayerManager.SetLayerAndOrder(item.Node, sorting);
        if (item.IsOnBoard)
            item.ItemEffectsController.OnItemSortingUpdated(sorting);
    }

    /// <summary>Returns the item to its normal layer when it starts to fly to its cell, and when it lands.</summary>
    public virtual void ResetForPlacement() => SetOnBoard(isLifted: item.Locks.IsDragged);

    public virtual void Update(bool moveToFront) => SetOnBoard(isLifted: moveToFront);

    public void MoveAboveTutorialOverlay() =>
        Set(new SortingLayerAndOrder(SortingLayer.Default, SortingLayerManager.TutorialBoardItemSortingOrder));

    public void ShiftForMergeHint(int offset)
    {
        Set(new SortingLayerAndOrder(Current.Layer, Current.SortingOrder + offset));
        item.GetCell().ShiftSelectionFrameSortingForMergeHint(offset);
    }

    public void RestoreAfterMergeHint(int order)
    {
        Set(new SortingLayerAndOrder(Current.Layer, order));
        UpdateCellFrame();
    }

    /// <summary>Draws the selection frame of the cell above the jelly of the item.</summary>
    public virtual void UpdateCellFrame()
    {
        if (item.Entity.IsJelly)
            item.GetCell().SetSelectionFrameSortingAboveJelly();
        else
            item.GetCell().ResetSelectionFrameSorting();
    }

    private void SetOnBoard(bool isLifted) =>
        Set(item.Board.GetItemSorting(SortingLayerManager.DefaultBoardItemSortingOrder + (isLifted ? LiftedSortingOrderOffset : 0)));
}
