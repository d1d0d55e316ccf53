namespace RibbonRoom;

/// <summary>The cells of a board and the items on them. The positions are stored column by column; y increases downwards.</summary>
public sealed class BoardGrid(BoardSession session, Node itemsParent)
{
    public float BoardDiagonalLength =>
        Vector2.Distance(GetTopLeftBoardPosition().Cell.Node.WorldPosition, GetBottomRightBoardPosition().Cell.Node.WorldPosition);

    public List<BoardPosition> Positions { get; } = [];

    /// <summary>All items on the board, in the order of their positions.</summary>
    public IEnumerable<ItemController> Items => Positions.Select(position => position.Item).OfType<ItemController>();

    /// <summary>
    /// Picks a cell for an item that comes from outside the board. Whoever moves the item saves it there in the same step in which it leaves
    /// its old place. Returns null if the board is full.
    /// </summary>
    /// <param name="preferredCell">The cell to use if it is free.</param>
    public BoardPositionEntity? PickFreePosition(Coordinate? preferredCell = null)
    {
        var freePositions = GetFreePositions().ToList();
        if (freePositions.Count == 0)
            return null;
        var preferredPosition = preferredCell is { } cell ? freePositions.Find(position => position.Coordinate == cell) : null;
        return (preferredPosition ?? Rng.PickElement(freePositions)).SavedPosition;
    }

    public int GetPositionIndex(Coordinate coordinate) => session.BoardData.GetCellIndex(coordinate);

    public int GetPositionIndex(ItemController item) => GetPositionIndex(item.Entity.BoardIndex);

    public BoardPosition GetBoardPosition(int index) => Positions[index];

    private BoardPosition GetTopLeftBoardPosition() => Positions[0];

    private BoardPosition GetBottomRightBoardPosition() => Positions[^1];

    public Vector2 GetWorldPosition(Coordinate coordinate) => itemsParent.LocalToWorld(GetLocalPosition(coordinate));

    public BoardPosition? GetBoardPosition(Coordinate index)
    {
        var listIndex = GetPositionIndex(index);
        if (listIndex >= 0 && listIndex < Positions.Count)
            return Positions[listIndex];
        LogManager.LogWarning($"GetPosition index: {listIndex},error: outside the board");
        return null;
    }

    public List<BoardCellEntity> GetFreeCells() => [.. GetFreePositions().Select(position => position.Cell.CellEntity)];

    public bool IsFull() => !Positions.Exists(position => position.IsFree);

    public List<BoardPosition> GetFreePositionsNearestFirst(Coordinate origin) =>
        [.. GetFreePositions().OrderBy(position => (position.Coordinate - origin).GetSquaredMagnitude())];

    /// <param name="otherFreePosition">A position whose item is about to leave it.</param>
    public BoardPosition? FindFreePositionNearestTo(Coordinate coordinate, BoardPosition otherFreePosition) =>
        Positions
            .Where(position => position.IsFree || position == otherFreePosition)
            .MinBy(position => (position.Coordinate - coordinate).GetSquaredMagnitude());

    /// <summary>Returns the free cells among the eight neighbors.</summary>
    public List<Coordinate> GetFreeNeighborCoordinatesDiagonalsLast(Coordinate coordinate)
    {
        // This loop avoids LINQ to save time, because it runs in every tick for a blocked auto spawner.
        var free = new List<Coordinate>();
        foreach (var position in Positions)
        {
            if (!position.IsFree || !AreNeighborCells(position.Coordinate, coordinate))
                continue;
            var isDiagonal = position.Coordinate.x != coordinate.x && position.Coordinate.y != coordinate.y;
            if (isDiagonal)
                free.Add(position.Coordinate);
            else
                free.Insert(0, position.Coordinate);
        }
        return free;
    }

    private List<CellController> GetFreeCellsNearestFirst(Node sourceNode) =>
        [
            .. GetFreePositions()
                .Select(position => position.Cell)
                .OrderBy(cell => Vector2.Distance(cell.Node.WorldPosition, sourceNode.WorldPosition)),
        ];

    public bool IsAnyItemMoving() =>
        Positions.Exists(static position => position.Item?.Locks is { IsFlyingToCell: true } or { IsFlyingToTask: true });

    private static bool AreNeighborCells(Coordinate a, Coordinate b) => (a - b).GetSquaredMagnitude() is 1 or 2;

    public IEnumerable<BoardPosition> GetFreePositions() => Positions.Where(position => position.IsFree);

    public Vector2 GetLocalPosition(Coordinate coordinate) =>
        session.BoardData.GetFirstCellLocalPosition() + new Vector2(coordinate.x, -coordinate.y);

    public ItemControllerBase? FindItemOnCell(CellControllerBase cell) => GetBoardPosition(cell.CellEntity.BoardIndex)?.Item;

    public CellControllerBase? FindNearestFreeCell(Node from) => GetFreeCellsNearestFirst(from).FirstOrDefault();
}
