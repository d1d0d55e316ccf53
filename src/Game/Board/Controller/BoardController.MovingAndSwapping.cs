/*
 * Applies the outcome of a drag: an item moves to a free cell, swaps with another item or glides
 * back. MoveItem and SwapItems first write the new layout to the saved positions in one SetItems
 * call, then clear the old views, place the items, save and raise the placement event.
 * ReturnItemToCell leaves the saved positions as they are and only animates. The drag methods pass
 * the stages of a drag on as events.
 */
namespace RibbonRoom;

using UpdateType = ItemController.PlacementType;

public partial class BoardController
{
    public override void MoveItem(ItemControllerBase item, CellControllerBase cell)
    {
        var moved = (ItemController)item;
        // Read before the move, so that the report at the end can name the cell the item came
        // from.
        var from = item.Entity.BoardIndex;
        var to = cell.CellEntity.BoardIndex;
        // A taken cell ends the move before the save or any view is touched.
        if (FindItemOnCell(cell) != null)
        {
            ReturnItemToCell(item);
            return;
        }
        var (oldPosition, newPosition) = (moved.GetBoardPosition(), GetBoardPosition(to)!);
        // One call carries both changes. Split in two, the item would be saved in both cells or in
        // neither between the calls.
        BoardPositionEntity.SetItems((oldPosition.SavedPosition, null), (newPosition.SavedPosition, moved.Entity));

        moved.ItemRuntimeData.ClickDownLock = true;
        oldPosition.ClearItemView();
        ShowWithoutAnimationIfThisFails(newPosition, () => PlaceItem(moved, newPosition, ItemOrigin.Moved));
        SavePlayerData();
        RaiseItemPlacementStarted(moved, UpdateType.MOVE);
        ReportItemAction(ItemPointerInput.BoardActionType.Drag, from, to, moved.Data);
    }

    /// <summary>
    /// Swaps the dragged item with the item on which it was dropped. If their cells are not neighbors, the other item moves to the nearest
    /// free cell instead.
    /// </summary>
    public override void SwapItems(ItemControllerBase item, ItemControllerBase other)
    {
        var source = (ItemController)item;
        var target = (ItemController)other;
        target.FinishItemAnimations();
        var sourceCoordinate = source.Entity.BoardIndex;
        var targetCoordinate = target.Entity.BoardIndex;

        var (sourcePosition, targetPosition) = (source.GetBoardPosition(), target.GetBoardPosition());
        var areNeighbors = Coordinate.Distance(sourceCoordinate, targetCoordinate) <= 1;
        // The dragged item's cell is offered as free although the item is still saved there,
        // because it is about to leave. On a full board it is the only candidate, so even distant
        // items then trade cells.
        var destination = areNeighbors ? sourcePosition : FindFreePositionNearestTo(targetCoordinate, otherFreePosition: sourcePosition)!;
        var targetDestination = destination.Coordinate;
        // When the items trade cells, destination is sourcePosition, and the list names it twice:
        // first with null, then with the target's entity. The null entry has to stay ahead, since
        // the later entry is the wanted result.
        BoardPositionEntity.SetItems(
            (sourcePosition.SavedPosition, null),
            (targetPosition.SavedPosition, source.Entity),
            (destination.SavedPosition, target.Entity)
        );

        // Both positions let go of their views before either item is placed, as each may receive
        // the other's item.
        sourcePosition.ClearItemView();
        targetPosition.ClearItemView();
        ReportItemAction(ItemPointerInput.BoardActionType.Swap, sourceCoordinate, targetCoordinate, source.Data);
        // The item that gives way is reported separately, with the cell where it ends up, which
        // need not be the dragged item's old cell.
        ReportItemAction(ItemPointerInput.BoardActionType.AutoSwap, targetCoordinate, targetDestination, target.Data);
        ShowWithoutAnimationIfThisFails(destination, () => PlaceItem(target, destination, ItemOrigin.SteppedAside));
        ShowWithoutAnimationIfThisFails(targetPosition, () => PlaceItem(source, targetPosition, ItemOrigin.Swapped));
        SavePlayerData();
        RaiseItemPlacementStarted(source, UpdateType.SWAP);
    }

    public override void ReturnItemToCell(ItemControllerBase reverted)
    {
        // Raised before the check below, so listeners hear of a return even when the item is off
        // the board or flying to a task and does not glide.
        EventBus<BoardEvents.ItemReturnToCellStarted>.Raise(new());
        var item = (ItemController)reverted;
        if (!item.IsOnBoard || item.ItemRuntimeData.IsFlyingToTask)
            return;
        item.FinishPlacementAnimation();
        SetReturningToCell(item, isReturning: true);
        item.AnimateScaleAfterDrop();
        RaiseItemPlacementStarted(item, UpdateType.REVERT_MOVE);
        GlideItemToCell(item, ItemReturnAnimation, () =>
        {
            // Undoes the lock and the front sorting set before the glide. Until this callback
            // runs, the item stays locked.
            SetReturningToCell(item, isReturning: false);
            SelectPositionUnlessPlayerDragsItem(item.GetBoardPosition());
            RaiseItemPlacementFinished(item, UpdateType.REVERT_MOVE);
        });
    }

    /// <summary>Sets whether an item is returning to its cell. Meanwhile, it is locked and drawn in front.</summary>
    private static void SetReturningToCell(ItemController item, bool isReturning)
    {
        item.ItemRuntimeData.SpawnLock = isReturning;
        item.UpdateSorting(moveToFront: isReturning);
    }

    public override void OnItemDragStarted(ItemControllerBase item) => EventBus<BoardEvents.ItemDragStarted>.Raise(new());

    public override void OnItemDragged(ItemControllerBase item) => EventBus<BoardEvents.ItemDragged>.Raise(new());

    public override void OnItemDragStopped(ItemControllerBase item)
    {
        EventBus<BoardEvents.InventoryHighlightChanged>.Raise(new(IsHighlighted: false));
        EventBus<BoardEvents.ItemDragStopped>.Raise(new());
    }

    public void CancelItemDrags()
    {
        // The filter is evaluated as the loop advances, so an item is cancelled only if it is
        // still being dragged when its turn comes.
        foreach (var item in Items.Where(item => item.PointerInput.CurrentDragStatus == ItemPointerInput.DragStatus.DRAGGING))
            item.CancelDrag();
    }
}
