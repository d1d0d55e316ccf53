namespace RibbonRoom;

// Creates the cells and items of a room, from the save or from the initial layout of a new room.
public partial class BaseMiniBoardController
{
    /// <summary>Shows the room that is in the save.</summary>
    public virtual void ShowSavedRoom()
    {
        DestroyItemsAndCells();
        var layout = MiniBoardHandler.InitialLayout;
        var area = MiniBoardHandler.SavedMiniBoard.MiniBoardAreaEntity;
        var isNewRoom = area.Positions.Count == 0;
        // A room that the player has begun keeps its size, even if the configuration has changed.
        var bottomRightCorner = isNewRoom ? new(layout.ColumnCount - 1, layout.RowCount - 1) : area.Positions[^1].Index;
        RowCount = bottomRightCorner.y + 1;
        ColumnCount = bottomRightCorner.x + 1;
        ResizeBoardArea();
        CreateBoardPositions(area, initialLayout: isNewRoom ? layout : null);
        AreItemMovesBlocked = false;
        foreach (var position in _positions)
            if (position.SavedPosition.Item is { } item)
                ShowSavedItem(position, item);
        HintManager.Initialize(this);
    }

    /// <summary>
    /// Changes the room and the player's save completely or not at all. If the change throws, the room is shown again as it was before.
    /// </summary>
    public void ChangeRoomOrRestore(Action change)
    {
        try
        {
            CurrentGame.ChangeSaveOrRestore(change);
        }
        catch
        {
            Log.RunAndLogErrors(ShowSavedRoom);
            throw;
        }
    }

    private void ResizeBoardArea()
    {
        var size = new Vector2(ColumnCount, RowCount);
        BoardArea.SizeRelativeToAnchors = size + new Vector2(BoardAreaMargin);
        BoardFrame.SizeRelativeToAnchors = size * BoardItemsParent.Scale;
    }

    /// <param name="initialLayout">The layout of a new room, or null if the room is already saved.</param>
    private void CreateBoardPositions(MiniBoardRoomEntity savedRoom, MiniBoardInitialLayout? initialLayout)
    {
        for (var x = 0; x < ColumnCount; x++)
        for (var y = 0; y < RowCount; y++)
        {
            var positionIndex = y + RowCount * x;
            if (initialLayout != null)
                savedRoom.Positions.Add(
                    CreatePositionEntity(new(x, y), initialLayout.InitialPositionData.ElementAtOrDefault(positionIndex))
                );
            _positions.Add(CreatePositionWithCell(savedRoom.Positions[positionIndex]));
        }
    }

    private void DestroyItemsAndCells()
    {
        foreach (var item in Items.ToList())
            item.DestroyItem();
        foreach (var position in _positions)
            position.Cell.Node.Destroy();
        _positions.Clear();
        SelectedPosition = null;
    }

    private static MiniBoardPositionEntity CreatePositionEntity(Coordinate coordinate, InitialCellData? initialCell)
    {
        var saved = new MiniBoardPositionEntity { Index = coordinate, Cell = new(coordinate) };
        if (initialCell == null)
            return saved;
        if (initialCell.IsCellLocked)
            saved.Cell = CreateLockedCell(coordinate, initialCell);
        else if (initialCell.ContainsItem())
            saved.Item = new(new(initialCell.SetID, initialCell.LevelID), coordinate)
            {
                IsJelly = initialCell.IsItemLocked,
                IsBoxed = initialCell.IsItemBoxed,
                UnboxLevel = initialCell.IsItemBoxed ? initialCell.CellUnlockLevel : 0,
            };
        return saved;
    }

    private static BoardCellEntity CreateLockedCell(Coordinate coordinate, InitialCellData initialCell)
    {
        var itemLevel = initialCell.IsItemPresent ? initialCell.LevelID : 0;
        var itemSetID = initialCell.IsItemPresent ? initialCell.SetID : 0;
        return new(initialCell.UnlockLevel, coordinate, itemLevel, itemSetID, initialCell.IsItemLocked, initialCell.IsItemBoxed);
    }

    private MiniBoardPosition CreatePositionWithCell(MiniBoardPositionEntity savedPosition)
    {
        var cell = ViewFactory.Create<MiniBoardCellController>("MiniBoardCell", BoardItemsParent);
        cell.Node.Position = new Vector2((1 - ColumnCount) / 2f + savedPosition.Index.x, (RowCount - 1) / 2f - savedPosition.Index.y);
        cell.Initialize(this, savedPosition.Cell);
        return new(savedPosition, cell);
    }

    /// <summary>Shows an item that was loaded with the save.</summary>
    private void ShowSavedItem(MiniBoardPosition position, MiniBoardItemEntity entity)
    {
        if (position.SavedPosition.Cell.IsLocked || entity.RepresentsNoItem())
            return;
        entity.BoardIndex = position.Coordinate;
        var item = CreateItem(entity);
        position.Item = item;
        item.SetScale(1);
        FinishItemPlacement(item);
    }
}
