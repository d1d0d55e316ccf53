namespace RibbonRoom;

/// <summary>Covers an area of cells with the available sizes of cloud pictures.</summary>
public static class CloudAreaSplitter
{
    private static readonly Coordinate[] CloudSizes =
    [
        new(3, 3),
        new(4, 2),
        new(3, 2),
        new(2, 3),
        new(2, 2),
        new(4, 1),
        new(3, 1),
        new(2, 1),
        new(1, 2),
        new(1, 1),
    ];

    /// <summary>Returns the upper left cell and the size of each cloud. Larger sizes are tried first.</summary>
    public static IEnumerable<(Coordinate Corner, Coordinate Size)> SplitIntoClouds(IEnumerable<Coordinate> region)
    {
        var uncoveredCells = region.OrderBy(cell => cell.y).ThenBy(cell => cell.x).ToList();
        while (uncoveredCells.Count > 0)
        {
            var corner = uncoveredCells[0];
            var size = CloudSizes.First(candidate => GetCellsInRectangle(corner, candidate).All(uncoveredCells.Contains));
            uncoveredCells = [.. uncoveredCells.Except(GetCellsInRectangle(corner, size))];
            yield return (corner, size);
        }
    }

    private static IEnumerable<Coordinate> GetCellsInRectangle(Coordinate corner, Coordinate size) =>
        Enumerable.Range(0, size.x * size.y).Select(i => corner + new Coordinate(i % size.x, i / size.x));
}
