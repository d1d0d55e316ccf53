/*
 * Moves, swaps and returns items by clearing board positions, placing the items again through
 * PlaceItem and then saving. A position is cleared before another item is placed on it. A move to
 * a taken cell turns into a return, which changes no position and only glides the item back.
 */
namespace RibbonRoom;

using UpdateType = ItemController.PositionUpdateType;

public partial class BoardController
{
    public override void MoveItem(ItemControllerBase item, CellControllerBase cell)
    {
        var moved = (ItemController)item;
        var from = item.Entity.BoardIndex;
        var to = cell.CellEntity.BoardIndex;
        // Checked before anything changes, so a refused move is neither saved nor reported as a
        // drag.
        if (FindItemOnCell(cell) != null)
        {
            ReturnItemToCell(item);
            return;
        }
        moved.ItemRuntimeData.ClickDownLock = true;
        moved.GetBoardPosition().Clear();
        PlaceItem(moved, GetPosition(to)!, ItemOrigin.Moved);
        Save();
        RaisePlacementStarted(moved, UpdateType.MOVE);
        ReportAction(DraggableItem.BoardActionType.Drag, from, to, moved.Data);
    }

    /// <summary>Swaps two neighboring items. If they are further apart, the second item moves to the nearest free cell instead.</summary>
    public override void SwapItems(ItemControllerBase item, ItemControllerBase other)
    {
        var source = (ItemController)item;
        var target = (ItemController)other;
        target.FinishMotions();
        var from = source.Entity.BoardIndex;
        var to = target.Entity.BoardIndex;

        // The old position of the dragged item is cleared first, so that its cell counts as free.
        source.GetBoardPosition().Clear();
        var areNeighbors = Coordinate.Distance(from, to) <= 1;
        // The cell that the dragged item has just left is among the free ones, so the list has a
        // first entry even on a full board.
        var targetDestination = areNeighbors ? from : GetFreeCoordinatesByDistance(to)[0];
        // Cleared only after the destination is chosen; otherwise the target's own cell would
        // count as free and be the nearest.
        target.GetBoardPosition().Clear();
        ReportAction(DraggableItem.BoardActionType.Swap, from, to, source.Data);
        ReportAction(DraggableItem.BoardActionType.AutoSwap, to, targetDestination, target.Data);
        PlaceItem(target, GetPosition(targetDestination)!, ItemOrigin.SteppedAside);
        PlaceItem(source, GetPosition(to)!, ItemOrigin.Swapped);
        Save();
        RaisePlacementStarted(source, UpdateType.SWAP);
    }

    public override void ReturnItemToCell(ItemControllerBase reverted)
    {
        EventBus<BoardEvents.ItemReturnStarted>.Raise(new());
        var item = (ItemController)reverted;
        // The event above is raised even if the item then stays where it is.
        if (!item.IsOnBoard || item.ItemRuntimeData.IsFlyingToTask)
            return;
        item.FinishPlacementMotion();
        // Held for the whole glide and released only in its callback, together with the sorting.
        item.ItemRuntimeData.SpawnLock = true;
        item.UpdateSorting(moveToFront: true);
        item.AnimateDropScale();
        RaisePlacementStarted(item, UpdateType.REVERT_MOVE);
        GlideItemToCell(item, ItemReturnAnimation, () =>
        {
            item.ItemRuntimeData.SpawnLock = false;
            item.UpdateSorting(moveToFront: false);
            SelectLandedItem(item.GetBoardPosition());
            RaisePlacementFinished(item, UpdateType.REVERT_MOVE);
        });
    }
}
