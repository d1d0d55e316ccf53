namespace RibbonRoom;

using UpdateType = ItemController.PositionUpdateType;

public partial class BoardController
{
    public override void MoveItem(ItemControllerBase item, CellControllerBase cell)
    {
        var (moved, from, to) = ((ItemController)item, item.Entity.BoardIndex, cell.CellEntity.BoardIndex);
        if (FindItemOnCell(cell) != null)
        {
            ReturnItemToCell(item);
            return;
        }
        moved.ItemRuntimeData.ClickDownLock = true;
        moved.GetPosition().Clear();
        PlaceItem(moved, GetPosition(to)!, ItemOrigin.Moved);
        Save();
        RaisePlacementStarted(moved, UpdateType.MOVE);
        ReportAction(DraggableItem.BoardActionType.Drag, from, to, moved.Data);
    }

    /// <summary>Neighbours change places; from further away the displaced item steps aside to the nearest free cell.</summary>
    public override void SwapItems(ItemControllerBase item, ItemControllerBase other)
    {
        var (source, target) = ((ItemController)item, (ItemController)other);
        target.FinishMotions();
        var (from, to) = (source.Entity.BoardIndex, target.Entity.BoardIndex);
        source.GetPosition().Clear();
        var aside = Coordinate.Distance(from, to) <= 1 ? from : GetFreeCoordinatesByDistance(to)[0];
        target.GetPosition().Clear();
        ReportAction(DraggableItem.BoardActionType.Swap, from, to, source.Data);
        ReportAction(DraggableItem.BoardActionType.AutoSwap, to, aside, target.Data);
        PlaceItem(target, GetPosition(aside)!, ItemOrigin.SteppedAside);
        PlaceItem(source, GetPosition(to)!, ItemOrigin.Swapped);
        Save();
        RaisePlacementStarted(source, UpdateType.SWAP);
    }

    public override void ReturnItemToCell(ItemControllerBase reverted)
    {
        EventBus<BoardEvents.ItemReturnStarted>.Raise(new());
        var item = (ItemController)reverted;
        if (!item.IsOnBoard || item.ItemRuntimeData.IsFlyingToTask)
            return;
        item.FinishPlacementMotion();
        item.ItemRuntimeData.SpawnLock = true;
        item.UpdateSorting(moveToFront: true);
        item.AnimateDropScale();
        RaisePlacementStarted(item, UpdateType.REVERT_MOVE);
        GlideItemToCell(item, ReturnAnimation, () =>
        {
            item.ItemRuntimeData.SpawnLock = false;
            item.UpdateSorting(moveToFront: false);
            SelectAfterLanding(item.GetPosition());
            RaisePlacementFinished(item, UpdateType.REVERT_MOVE);
        });
    }
}
