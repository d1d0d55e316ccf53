/*
 * Carries out the end of a drag: the item moves to an empty cell, swaps with another item or
 * glides back. Moves and swaps first change the saved positions in a single SetItems call, then
 * clear the old view references, and then let the placer animate the existing views to their new
 * cells. The views are detached and never destroyed on this path, so the same ItemController
 * continues. A return changes no saved position.
 */
namespace RibbonRoom;

/// <summary>Moves, swaps and returns items that the player has dragged.</summary>
public sealed class ItemMover(
    BoardSession session,
    BoardGrid grid,
    BoardActionReports reports,
    ItemSelection selection,
    ItemPlacer placer,
    BoardControllerBase board
)
{
    public void MoveItem(ItemControllerBase item, CellControllerBase cell)
    {
        var moved = (ItemController)item;
        // Read before the save changes, so that the report gets the cell from which the item came.
        var from = item.Entity.BoardIndex;
        var to = cell.CellEntity.BoardIndex;
        // An occupied cell turns the move into a return, with nothing saved or reported.
        if (grid.FindItemOnCell(cell) != null)
        {
            ReturnItemToCell(item);
            return;
        }
        var (oldPosition, newPosition) = (moved.GetBoardPosition(), grid.GetBoardPosition(to)!);
        BoardPositionEntity.SetItems((oldPosition.SavedPosition, null), (newPosition.SavedPosition, moved.Entity));

        oldPosition.ClearItemView();
        placer.ShowWithoutAnimationIfThisFails(newPosition, () => placer.PlaceItem(moved, newPosition, ItemOrigin.Moved));
        session.SavePlayerData();
        // Only the start is raised here. The animator raises the matching finished event when the
        // glide ends.
        ItemPlacementAnimator.RaiseItemPlacementStarted(moved, ItemPlacementType.MOVE);
        reports.ReportItemAction(ItemPointerInput.BoardActionType.Drag, from, to, moved.Data);
    }

    /// <summary>
    /// Swaps the dragged item with the item on which it was dropped. If their cells are not neighbors, the other item moves to the nearest
    /// free cell instead.
    /// </summary>
    public void SwapItems(ItemControllerBase item, ItemControllerBase other)
    {
        var source = (ItemController)item;
        var target = (ItemController)other;
        target.Animations.FinishAll();
        var sourceCoordinate = source.Entity.BoardIndex;
        var targetCoordinate = target.Entity.BoardIndex;

        var (sourcePosition, targetPosition) = (source.GetBoardPosition(), target.GetBoardPosition());
        // At distance 1 the two items trade cells. At distance 3 the other item goes to the free
        // cell nearest to its own. The source cell also counts as free there, so on a full board
        // the items trade cells after all.
        var areNeighbors = Coordinate.Distance(sourceCoordinate, targetCoordinate) <= 1;
        var destination = areNeighbors
            ? sourcePosition
            : grid.FindFreePositionNearestTo(targetCoordinate, otherFreePosition: sourcePosition)!;
        var targetDestination = destination.Coordinate;
        // For neighbors, the source and the destination are the same position, which is then
        // listed twice. The entry that empties it therefore stands before the one that fills it.
        BoardPositionEntity.SetItems(
            (sourcePosition.SavedPosition, null),
            (targetPosition.SavedPosition, source.Entity),
            (destination.SavedPosition, target.Entity)
        );

        // Both positions are cleared before either item is placed. For neighbors, clearing the
        // source later would wipe out the view just placed there.
        sourcePosition.ClearItemView();
        targetPosition.ClearItemView();
        reports.ReportItemAction(ItemPointerInput.BoardActionType.Swap, sourceCoordinate, targetCoordinate, source.Data);
        reports.ReportItemAction(ItemPointerInput.BoardActionType.AutoSwap, targetCoordinate, targetDestination, target.Data);
        placer.ShowWithoutAnimationIfThisFails(destination, () => placer.PlaceItem(target, destination, ItemOrigin.SteppedAside));
        placer.ShowWithoutAnimationIfThisFails(targetPosition, () => placer.PlaceItem(source, targetPosition, ItemOrigin.Swapped));
        session.SavePlayerData();
        ItemPlacementAnimator.RaiseItemPlacementStarted(source, ItemPlacementType.SWAP);
    }

    public void ReturnItemToCell(ItemControllerBase reverted)
    {
        var item = (ItemController)reverted;
        // An item that has left the board or is flying to a task has no cell to return to, so it
        // is left alone.
        if (!item.IsOnBoard || item.Locks.IsFlyingToTask)
            return;
        item.Animations.FinishPlacement();
        // Paired with ArriveAtCell in the callback below. In between, the item is drawn in front
        // while it glides over other cells.
        item.Locks.LeaveCell();
        item.Sorting.Update(moveToFront: true);
        item.Animations.LowerAfterDrop();
        ItemPlacementAnimator.RaiseItemPlacementStarted(item, ItemPlacementType.REVERT_MOVE);
        BoardControllerBase.GlideItemToCell(item, board.ItemReturnAnimation, () =>
        {
            item.Locks.ArriveAtCell();
            item.Sorting.Update(moveToFront: false);
            selection.SelectPositionUnlessPlayerDragsItem(item.GetBoardPosition());
            ItemPlacementAnimator.RaiseItemPlacementFinished(item, ItemPlacementType.REVERT_MOVE);
        });
    }

    public void OnItemDragStarted(ItemControllerBase item) => EventBus<BoardEvents.ItemDragStarted>.Raise(new());

    public void OnItemDragged(ItemControllerBase item) => EventBus<BoardEvents.ItemDragged>.Raise(new());

    public void OnItemDragStopped(ItemControllerBase item) => EventBus<BoardEvents.ItemDragStopped>.Raise(new());

    public void CancelItemDrags()
    {
        foreach (var item in grid.Items.Where(item => item.PointerInput.CurrentDragStatus == ItemPointerInput.DragStatus.DRAGGING))
            item.Drag.Cancel();
    }
}
