using SkiaSharp;

namespace Engine;

/// <summary>
/// The tiles of a picture that must be drawn again. Each tile is drawn separately, because a larger clip could slightly
/// change the pixels of smooth edges.
/// </summary>
/// <param name="tilesOfWholePicture">
/// The tiles of the whole picture, if this picture is only the background of it. What must be redrawn in the background is also marked
/// there.
/// </param>
internal sealed class ScreenTilesToRedraw(ScreenTilesToRedraw? tilesOfWholePicture = null)
{
    private const int TileRowCount = 16,
        MaxAreasToRedraw = 6;

    private readonly List<SKRectI> _tiles = [];
    private bool[] _mustTilesBeRedrawn = [];
    private int[] _topOpaqueVisualIndexesByTile = [];
    private int _columnCount;

    public int TileSize { get; private set; } = 1;

    /// <summary>The size of the whole picture. If it changes, everything must be redrawn.</summary>
    public SKSizeI PictureSize
    {
        get;
        set
        {
            if (field == value)
                return;
            field = value;
            TileSize = Math.Max(32, (value.Height + TileRowCount - 1) / TileRowCount);
            _columnCount = (value.Width + TileSize - 1) / TileSize;
            _mustTilesBeRedrawn = new bool[_columnCount * ((value.Height + TileSize - 1) / TileSize)];
            _topOpaqueVisualIndexesByTile = new int[_mustTilesBeRedrawn.Length];
            MarkAllForRedraw();
        }
    }

    public bool HasTilesToRedraw { get; private set; }

    public float FractionToRedraw => (float)_mustTilesBeRedrawn.AsSpan().Count(true) / _mustTilesBeRedrawn.Length;

    public void Clear()
    {
        Array.Clear(_mustTilesBeRedrawn);
        HasTilesToRedraw = false;
    }

    public void MarkAllForRedraw()
    {
        tilesOfWholePicture?.MarkAllForRedraw();
        Array.Fill(_mustTilesBeRedrawn, true);
        HasTilesToRedraw = true;
    }

    public void MarkAreaForRedraw(SKRectI area)
    {
        tilesOfWholePicture?.MarkAreaForRedraw(area);
        // If the picture has become smaller, the area where a visual was drawn before may lie outside it.
        area = ClipToPicture(area);
        if (area.Width <= 0 || area.Height <= 0)
            return;
        HasTilesToRedraw = true;
        var firstColumn = area.Left / TileSize;
        var columnCount = (area.Right - 1) / TileSize - firstColumn + 1;
        var lastRow = (area.Bottom - 1) / TileSize;
        for (var row = area.Top / TileSize; row <= lastRow; row++)
            Array.Fill(_mustTilesBeRedrawn, true, row * _columnCount + firstColumn, columnCount);
    }

    public void RemoveAllOpaqueAreas() => Array.Clear(_topOpaqueVisualIndexesByTile);

    /// <summary>Marks the tiles inside the area as covered: visuals with a lower index in the draw order are hidden there.</summary>
    public void AddOpaqueArea(SKRectI area, int drawOrderIndex)
    {
        // The last row and column of tiles may reach beyond the picture. They count as covered if their part inside the picture is covered.
        var bottom = area.Bottom >= PictureSize.Height ? int.MaxValue : area.Bottom;
        var right = area.Right >= PictureSize.Width ? int.MaxValue : area.Right;
        var rowCount = _mustTilesBeRedrawn.Length / _columnCount;
        var firstRow = (area.Top + TileSize - 1) / TileSize;
        var firstColumn = (area.Left + TileSize - 1) / TileSize;
        for (var row = firstRow; row < rowCount && (row + 1) * TileSize <= bottom; row++)
        for (var column = firstColumn; column < _columnCount && (column + 1) * TileSize <= right; column++)
            _topOpaqueVisualIndexesByTile[row * _columnCount + column] = drawOrderIndex;
    }

    /// <summary>Returns the bounds of the marked tiles in which a visual with this area and index in the draw order is visible.</summary>
    public SKRectI GetVisibleAreaToRedraw(SKRectI area, int drawOrderIndex)
    {
        var (leftColumn, topRow, rightColumn, bottomRow) = (int.MaxValue, int.MaxValue, -1, -1);
        var lastRow = (area.Bottom - 1) / TileSize;
        var lastColumn = (area.Right - 1) / TileSize;
        for (var row = area.Top / TileSize; row <= lastRow; row++)
        for (var column = area.Left / TileSize; column <= lastColumn; column++)
        {
            var tile = row * _columnCount + column;
            var isHidden = _topOpaqueVisualIndexesByTile[tile] > drawOrderIndex;
            if (!_mustTilesBeRedrawn[tile] || isHidden)
                continue;
            leftColumn = Math.Min(leftColumn, column);
            topRow = Math.Min(topRow, row);
            rightColumn = Math.Max(rightColumn, column);
            bottomRow = Math.Max(bottomRow, row);
        }
        var isNothingVisible = rightColumn < 0;
        if (isNothingVisible)
            return SKRectI.Empty;
        return new SKRectI(leftColumn * TileSize, topRow * TileSize, (rightColumn + 1) * TileSize, (bottomRow + 1) * TileSize);
    }

    /// <summary>Returns the marked tiles. The next call reuses the list.</summary>
    public List<SKRectI> GetTilesToRedraw()
    {
        _tiles.Clear();
        for (var i = 0; i < _mustTilesBeRedrawn.Length; i++)
            if (_mustTilesBeRedrawn[i])
                _tiles.Add(ClipToPicture(SKRectI.Create(i % _columnCount * TileSize, i / _columnCount * TileSize, TileSize, TileSize)));
        return _tiles;
    }

    /// <summary>Returns the marked tiles joined into a few areas, which may include some unchanged pixels.</summary>
    public List<SKRectI> GetAreasToRedraw()
    {
        var areas = JoinNeighborTilesInRows(GetTilesToRedraw());
        JoinStackedAreas(areas);
        if (areas.Count <= MaxAreasToRedraw)
            return areas;
        // An area is cleared before it is drawn, so the unchanged tiles in it must be drawn again as well.
        var all = areas.Aggregate(SKRectI.Union);
        MarkAreaForRedraw(all);
        return [all];
    }

    private static List<SKRectI> JoinNeighborTilesInRows(List<SKRectI> sortedTiles)
    {
        var areas = new List<SKRectI>();
        foreach (var tile in sortedTiles)
        {
            var touchesPreviousArea = areas.Count > 0 && areas[^1].Bottom == tile.Bottom && areas[^1].Right == tile.Left;
            if (touchesPreviousArea)
                areas[^1] = SKRectI.Union(areas[^1], tile);
            else
                areas.Add(tile);
        }
        return areas;
    }

    private static void JoinStackedAreas(List<SKRectI> sortedAreas)
    {
        for (var i = sortedAreas.Count - 1; i > 0; i--)
        {
            var area = sortedAreas[i];
            var above = sortedAreas.FindIndex(other => other.Bottom == area.Top && other.Left == area.Left && other.Right == area.Right);
            if (above < 0)
                continue;
            sortedAreas[above] = SKRectI.Union(sortedAreas[above], area);
            sortedAreas.RemoveAt(i);
        }
    }

    private SKRectI ClipToPicture(SKRectI area) => SKRectI.Intersect(area, SKRectI.Create(PictureSize));
}
