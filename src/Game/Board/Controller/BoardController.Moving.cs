namespace RibbonRoom.Board;

using UpdateType = ItemController.PositionUpdateType;

public partial class BoardController : IEventReceiver<BoardEvent.RevertMove>
{
    public override void Move(ItemControllerBase item, CellControllerBase cell)
    {
        var position = GetPosition(cell.CellEntity.BoardIndex)!;
        if (position.Item != null)
            Revert(item);
        else
            MoveItemOnBoard((ItemController)item, position);
    }

    public override void Swap(ItemControllerBase item, ItemControllerBase other) =>
        SwapItemsOnBoard((ItemController)item, (ItemController)other, ((ItemController)other).GetPosition());

    public void OnEvent(BoardEvent.RevertMove e)
    {
        var item = e.Item;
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

    public void MoveItemOnBoard(ItemController item, BoardPosition boardPosition)
    {
        var from = item.Entity.BoardIndex;
        item.ItemRuntimeData.ClickDownLock = true;
        item.Entity.BoardIndex = boardPosition.Index;
        ClearCell(from, saveBoard: false);
        SetItemOnBoard(boardPosition.Index, item, saveBoard: true, move: true, selectedBoardPosition: boardPosition);
        AnnounceStart(item, UpdateType.MOVE);
        SendBoardActionAnalyticEvent(
            Movable.BoardActionType.Drag,
            from.ToString(),
            boardPosition.Index.ToString(),
            item.Data,
            spawnerData: null
        );
    }

    /// <summary>Neighbours change places; from further away the displaced item steps aside to the nearest free cell.</summary>
    public void SwapItemsOnBoard(ItemController source, ItemController target, BoardPosition selectedBoardPosition)
    {
        target.Settle();
        var (from, to) = (source.Entity.BoardIndex, target.Entity.BoardIndex);
        ClearCell(from, saveBoard: false);
        var aside = Coordinate.Distance(from, to) <= 1 ? from : GetAvailableCellCoordinates(to)[0];
        ClearCell(to, saveBoard: false);
        (source.Entity.BoardIndex, target.Entity.BoardIndex) = (to, aside);
        SendBoardActionAnalyticEvent(Movable.BoardActionType.Swap, from.ToString(), to.ToString(), source.Data, spawnerData: null);
        SendBoardActionAnalyticEvent(Movable.BoardActionType.AutoSwap, to.ToString(), aside.ToString(), target.Data, spawnerData: null);
        SetItemOnBoard(aside, target, swapAnimated: true);
        SetItemOnBoard(to, source, saveBoard: true, swapAnimated: true, selectedBoardPosition: selectedBoardPosition);
        AnnounceStart(source, UpdateType.SWAP);
    }

    public void ClearCell(Coordinate boardIndex, bool saveBoard)
    {
        GetPosition(boardIndex)?.SetItemToNull();
        DestroyItemEntity(boardIndex);
        if (saveBoard)
            Save();
    }
}
