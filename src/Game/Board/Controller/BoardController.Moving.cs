namespace RibbonRoom;

using UpdateType = ItemController.PositionUpdateType;

public partial class BoardController
{
    public override void Move(ItemControllerBase item, CellControllerBase cell)
    {
        var (moved, from, to) = ((ItemController)item, item.Entity.BoardIndex, cell.CellEntity.BoardIndex);
        if (ItemOn(cell) != null)
        {
            Revert(item);
            return;
        }
        moved.ItemRuntimeData.ClickDownLock = true;
        moved.GetPosition().Clear();
        Lay(moved, GetPosition(to)!, ItemOrigin.Moved);
        Save();
        AnnounceStart(moved, UpdateType.MOVE);
        ReportAction(DraggableItem.BoardActionType.Drag, from, to, moved.Data);
    }

    /// <summary>Neighbours change places; from further away the displaced item steps aside to the nearest free cell.</summary>
    public override void Swap(ItemControllerBase item, ItemControllerBase other)
    {
        var (source, target) = ((ItemController)item, (ItemController)other);
        target.Settle();
        var (from, to) = (source.Entity.BoardIndex, target.Entity.BoardIndex);
        source.GetPosition().Clear();
        var aside = Coordinate.Distance(from, to) <= 1 ? from : GetAvailableCellCoordinates(to)[0];
        target.GetPosition().Clear();
        ReportAction(DraggableItem.BoardActionType.Swap, from, to, source.Data);
        ReportAction(DraggableItem.BoardActionType.AutoSwap, to, aside, target.Data);
        Lay(target, GetPosition(aside)!, ItemOrigin.SteppedAside);
        Lay(source, GetPosition(to)!, ItemOrigin.Swapped);
        Save();
        AnnounceStart(source, UpdateType.SWAP);
    }

    public override void Revert(ItemControllerBase reverted)
    {
        EventBus<BoardEvent.RevertMove>.Raise(new());
        var item = (ItemController)reverted;
        if (!item.IsOnBoard || item.ItemRuntimeData.IsFlyingToTask)
            return;
        item.EndArrival();
        item.ItemRuntimeData.SpawnLock = true;
        item.ArrangeSorting(moveToFront: true);
        item.ScaleDownWithAnimation();
        AnnounceStart(item, UpdateType.REVERT_MOVE);
        Glide(item, MiscRevertPlacementAnim, () =>
        {
            item.ItemRuntimeData.SpawnLock = false;
            item.ArrangeSorting(moveToFront: false);
            SelectAfterLanding(item.GetPosition());
            AnnounceEnd(item, UpdateType.REVERT_MOVE);
        });
    }
}
