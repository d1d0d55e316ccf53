namespace RibbonRoom;

// Creates the cells and items of a room, from the save or from the initial layout of a new room.
public sealed partial class MiniBoardProgressionController
{
    /// <summary>Shows the room that is in the save.</summary>
    public void ShowSavedRoom()
    {
        DestroyItemsAndCells();
        Handler.PrepareRoom();
        var savedPositions = Handler.SavedProgress.MiniBoardAreaEntity.Positions;
        // A room that the player has begun keeps its size, even if the configuration has changed.
        var bottomRightCorner = savedPositions[^1].Index;
        Grid = new(columnCount: bottomRightCorner.x + 1, rowCount: bottomRightCorner.y + 1);
        ResizeBoardArea();
        foreach (var savedPosition in savedPositions)
            Grid.AddPosition(new(savedPosition, CreateCell(savedPosition)));
        AreItemMovesBlocked = false;
        foreach (var position in Grid.Positions.Where(position => position.SavedPosition.HasItem()))
        {
            var item = CreateItemView(position);
            item.SetScale(1);
            FinishItemPlacement(item);
        }
        HintManager.Initialize(this);
        WallPicture.Sprite = Handler.Content.GetRoomTheme(Handler.RoomIndex).Wall ?? WallPicture.Sprite;
    }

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
}
