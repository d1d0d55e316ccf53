namespace RibbonRoom;

// Creates the cells and items of a room, from the save or from the initial layout of a new room.
public sealed partial class MiniBoardProgressionController
{
    /// <summary>Shows the room that is in the save.</summary>
    public void ShowSavedRoom()
    {
        DestroyItemsAndCells();
        var savedRoom = Handler.SavedProgress.MiniBoardAreaEntity;
        var isNewRoom = savedRoom.Positions.Count == 0;
        if (isNewRoom)
            savedRoom.CreatePositions(Handler.InitialLayout);
        // A room that the player has begun keeps its size, even if the configuration has changed.
        var bottomRightCorner = savedRoom.Positions[^1].Index;
        Grid = new(columnCount: bottomRightCorner.x + 1, rowCount: bottomRightCorner.y + 1);
        ResizeBoardArea();
        foreach (var savedPosition in savedRoom.Positions)
            Grid.AddPosition(new(savedPosition, CreateCell(savedPosition)));
        AreItemMovesBlocked = false;
        foreach (var position in Grid.Positions)
            if (position.SavedPosition.Item is { } item)
                ShowSavedItem(position, item);
        HintManager.Initialize(this);
        WallPicture.Sprite = Handler.Content.GetRoomTheme(Handler.RoomIndex).Wall ?? WallPicture.Sprite;
    }

    /// <summary>
    /// Changes the room and the player's save completely or not at all. If the change throws, the room is shown again as it was before.
    /// </summary>
    public void ChangeRoomOrRestore(Action change) =>
        CurrentGame.ChangeSaveOrRestore(() =>
        {
            SaveChanges.RunIfUndone(ShowSavedRoom);
            change();
        });

    private void ResizeBoardArea()
    {
        BoardArea.SizeRelativeToAnchors = Grid.Size + new Vector2(BoardAreaMargin);
        BoardFrame.SizeRelativeToAnchors = Grid.Size * BoardItemsParent.Scale;
    }

    private void DestroyItemsAndCells()
    {
        foreach (var item in Grid.Items.ToList())
            item.DestroyItem();
        foreach (var position in Grid.Positions)
            position.Cell.Node.Destroy();
        Grid = new(columnCount: 0, rowCount: 0);
        SelectedPosition = null;
    }

    private MiniBoardCellController CreateCell(MiniBoardPositionEntity savedPosition)
    {
        var cell = ViewFactory.Create<MiniBoardCellController>("MiniBoardCell", BoardItemsParent);
        cell.Node.Position = Grid.GetLocalPosition(savedPosition.Index);
        cell.Initialize(this, savedPosition.Cell);
        return cell;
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
