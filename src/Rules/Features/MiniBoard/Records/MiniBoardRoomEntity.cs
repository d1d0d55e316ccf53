namespace RibbonRoom;

/// <summary>The saved state of the current room of a mini-board event.</summary>
public class MiniBoardRoomEntity
{
    /// <summary>The index of the current room.</summary>
    public int BoardIndex;

    /// <summary>The cells, column by column. Empty until the room is built for the first time.</summary>
    public List<MiniBoardPositionEntity> Positions = [];

    /// <summary>
    /// Switches to an empty room. The list of positions is replaced and not cleared, because the old room may still be on the screen.
    /// </summary>
    public void SwitchToRoom(int roomIndex)
    {
        BoardIndex = roomIndex;
        Positions = [];
    }

    /// <summary>Creates the cells and items of a new room.</summary>
    public void CreatePositions(MiniBoardInitialLayout layout)
    {
        for (var x = 0; x < layout.ColumnCount; x++)
        for (var y = 0; y < layout.RowCount; y++)
            Positions.Add(CreatePosition(new(x, y), layout.InitialPositionData.ElementAtOrDefault(y + layout.RowCount * x)));
    }

    public Coordinate GetItemCoordinate(MiniBoardItemEntity item) =>
        Positions.Find(position => position.Item == item)?.Index ?? Coordinate.noPosition;

    private static MiniBoardPositionEntity CreatePosition(Coordinate coordinate, InitialCellData? initialCell)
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
}

/// <summary>One saved cell of a room.</summary>
public class MiniBoardPositionEntity
{
    public Coordinate Index;
    public BoardCellEntity Cell = null!;
    public MiniBoardItemEntity? Item;

    // These values are methods, because properties are saved.
    public bool HasItem() => !Cell.IsLocked && Item?.RepresentsNoItem() == false;

    public bool IsFree() => !Cell.IsLocked && !HasItem();
}
