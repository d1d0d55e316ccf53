namespace RibbonRoom;

/// <summary>The cells of the shown room and the items on them. The positions are stored column by column; y increases downwards.</summary>
public sealed class MiniBoardGrid(int columnCount, int rowCount)
{
    private readonly List<MiniBoardPosition> _positions = [];

    public IReadOnlyList<MiniBoardPosition> Positions => _positions;

    public Vector2 Size { get; } = new(columnCount, rowCount);

    public IEnumerable<MiniBoardItemController> Items => _positions.Select(position => position.Item).OfType<MiniBoardItemController>();

    public float DiagonalLength => Vector2.Distance(_positions[0].Cell.Node.WorldPosition, _positions[^1].Cell.Node.WorldPosition);

    public bool IsFull => !GetFreePositions().Any();

    public void AddPosition(MiniBoardPosition position) => _positions.Add(position);

    public MiniBoardPosition? GetPosition(Coordinate coordinate)
    {
        var isOnBoard = coordinate.x >= 0 && coordinate.y >= 0 && coordinate.x < columnCount && coordinate.y < rowCount;
        return isOnBoard ? _positions.ElementAtOrDefault(coordinate.y + rowCount * coordinate.x) : null;
    }

    public IEnumerable<MiniBoardPosition> GetFreePositions() => _positions.Where(position => position.SavedPosition.IsFree());

    /// <summary>Returns the position of a cell's center, relative to the center of the board.</summary>
    public Vector2 GetLocalPosition(Coordinate coordinate) =>
        new((1 - columnCount) / 2f + coordinate.x, (rowCount - 1) / 2f - coordinate.y);
}
