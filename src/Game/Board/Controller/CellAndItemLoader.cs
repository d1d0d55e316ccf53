/*
 * Walks the board column by column. For each coordinate it gets or creates the saved position,
 * creates the cell's view, registers both in the grid and then shows the saved item if the cell is
 * unlocked. Empty or unknown items are removed or replaced on the way, so loading can also change
 * the save.
 */
namespace RibbonRoom;

/// <summary>Creates the board's cells and items from the save.</summary>
public sealed class CellAndItemLoader(BoardSession session, BoardGrid grid, ItemPlacer placer, BoardController board)
{
    /// <summary>Creates the cells and items of one column in each frame, so that no frame takes too long.</summary>
    public async Task CreateCellsAndItems()
    {
        for (var x = 0; x < session.BoardData.ColumnCount; x++)
        {
            for (var y = 0; y < session.BoardData.RowCount; y++)
                CreateCellAndItem(new Coordinate(x, y));
            await Async.WaitForNextFrame(board.DestroyToken);
        }
    }

    private void CreateCellAndItem(Coordinate coordinate)
    {
        var saved = session.SavedBoardRepair.GetOrCreateSavedPosition(coordinate);
        var cell = CreateCell(saved.Cell, grid.GetLocalPosition(coordinate));
        var position = new BoardPosition(saved, cell);
        // Registered before the item is loaded, so the grid keeps this position even if its item
        // fails.
        grid.Positions.Add(position);

        var entity = saved.Item;
        if (entity == null || saved.Cell.IsLocked)
            return;
        // The coordinate overrides the saved index, because other classes use the index to find
        // the item's position in the grid.
        entity.BoardIndex = coordinate;
        try
        {
            LoadSavedItem(position, entity);
        }
        catch (Exception exception)
        {
            // Loading may already have replaced the item, or removed it, in which case the entity
            // from before is logged.
            var replacementOrOriginalItem = saved.Item ?? entity;
            LogManager.LogFailedAction(
                $"InitializeBoard exception: cell: {coordinate.x}_{coordinate.y} item: {replacementOrOriginalItem} exception",
                exception
            );
        }
    }

    private void LoadSavedItem(BoardPosition position, ItemEntity entity)
    {
        var saved = position.SavedPosition;
        if (entity.RepresentsNoItem())
        {
            saved.RemoveItemAndItemUnderCloud();
            return;
        }
        // An item without data cannot be shown. It is exchanged for a replacement, or the position
        // is emptied if there is none.
        var isKnownItem = session.FindItemData(entity.SetID, entity.Level) != null;
        var loadedEntity = isKnownItem ? entity : session.SavedBoardRepair.ReplaceUnknownItem(saved);
        if (loadedEntity == null)
        {
            saved.RemoveItemAndItemUnderCloud();
            return;
        }
        ItemStartState.Initialize(loadedEntity, session.BoardData, session.DefaultRechargeStartTimeMs);
        placer.ShowSavedItem(position, ItemOrigin.Loaded);
    }

    private CellController CreateCell(BoardCellEntity cellEntity, Vector2 position)
    {
        var cell = ViewFactory.Create<CellController>("BoardCell", board.BoardItemsParent);
        cell.Node.Position = position;
        cell.Initialize(board, cellEntity);
        return cell;
    }
}
