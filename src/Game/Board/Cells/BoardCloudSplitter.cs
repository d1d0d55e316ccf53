namespace RibbonRoom;

/// <summary>Divides an area of cells into rectangles for which there are cloud pictures.</summary>
public static class BoardCloudSplitter
{
    private static readonly Coordinate[] CloudSizesInCells =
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

    /// <summary>Returns the upper left cell and the size of each cloud picture.</summary>
    public static IEnumerable<(Coordinate Corner, Coordinate Size)> SplitIntoClouds(IEnumerable<Coordinate> cloudedCells)
    {
        var uncoveredCells = cloudedCells.OrderBy(cell => cell.y).ThenBy(cell => cell.x).ToList();
        while (uncoveredCells.Count > 0)
        {
            var corner = uncoveredCells[0];
            var size = CloudSizesInCells.First(candidate => GetCellsInRectangle(corner, candidate).All(uncoveredCells.Contains));
            uncoveredCells = [.. uncoveredCells.Except(GetCellsInRectangle(corner, size))];
            yield return (corner, size);
        }
    }

    private static IEnumerable<Coordinate> GetCellsInRectangle(Coordinate corner, Coordinate sizeInCells) =>
        Enumerable.Range(0, sizeInCells.x * sizeInCells.y).Select(i => corner + new Coordinate(i % sizeInCells.x, i / sizeInCells.x));
}
