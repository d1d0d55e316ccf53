using SkiaSharp;

namespace Engine;

/// <summary>
/// The tiles of a picture that must be drawn again, called its damage. Each tile is drawn separately, because a larger clip could slightly
/// change the pixels of smooth edges.
/// </summary>
/// <param name="outerDamage">
/// The damage of the whole picture, if this picture is only the background of it. Damage of the background is also added to the whole
/// picture.
/// </param>
internal sealed class DamagedScreenTiles(DamagedScreenTiles? outerDamage = null)
{
    private const int TileRowCount = 16,
        MaxDamagedAreas = 6;

    private readonly List<SKRectI> _tiles = [];
    private bool[] _areTilesDamaged = [];
    private int[] _coveringVisualIndexesByTile = [];
    private int _columnCount;

    public int TileSize { get; private set; } = 1;

    /// <summary>The size of the whole picture. A new size damages everything.</summary>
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
            _areTilesDamaged = new bool[_columnCount * ((value.Height + TileSize - 1) / TileSize)];
            _coveringVisualIndexesByTile = new int[_areTilesDamaged.Length];
            MarkAllDamaged();
        }
    }

    public bool HasDamagedTiles { get; private set; }

    public float DamagedTileFraction => (float)_areTilesDamaged.AsSpan().Count(true) / _areTilesDamaged.Length;

    public void Clear()
    {
        Array.Clear(_areTilesDamaged);
        HasDamagedTiles = false;
    }

    public void MarkAllDamaged()
    {
        outerDamage?.MarkAllDamaged();
        Array.Fill(_areTilesDamaged, true);
        HasDamagedTiles = true;
    }

    public void MarkAreaDamaged(SKRectI area)
    {
        outerDamage?.MarkAreaDamaged(area);
        // If the picture has become smaller, the area where a visual was drawn before may lie outside it.
        area = ClipToPicture(area);
        if (area.Width <= 0 || area.Height <= 0)
            return;
        HasDamagedTiles = true;
        var firstColumn = area.Left / TileSize;
        var columnCount = (area.Right - 1) / TileSize - firstColumn + 1;
        var lastRow = (area.Bottom - 1) / TileSize;
        for (var row = area.Top / TileSize; row <= lastRow; row++)
            Array.Fill(_areTilesDamaged, true, row * _columnCount + firstColumn, columnCount);
    }

    public void RemoveAllOpaqueAreas() => Array.Clear(_coveringVisualIndexesByTile);

    /// <summary>Marks the tiles inside the area as covered: visuals with a lower index in the draw order are hidden there.</summary>
    public void AddOpaqueArea(SKRectI area, int drawOrderIndex)
    {
        // The last row and column of tiles may reach beyond the picture. They count as covered if their part inside the picture is covered.
        var bottom = area.Bottom >= PictureSize.Height ? int.MaxValue : area.Bottom;
        var right = area.Right >= PictureSize.Width ? int.MaxValue : area.Right;
        var rowCount = _areTilesDamaged.Length / _columnCount;
        var firstRow = (area.Top + TileSize - 1) / TileSize;
        var firstColumn = (area.Left + TileSize - 1) / TileSize;
        for (var row = firstRow; row < rowCount && (row + 1) * TileSize <= bottom; row++)
        for (var column = firstColumn; column < _columnCount && (column + 1) * TileSize <= right; column++)
            _coveringVisualIndexesByTile[row * _columnCount + column] = drawOrderIndex;
    }

    /// <summary>Returns the bounds of the damaged tiles in which a visual with this area and index in the draw order is visible.</summary>
    public SKRectI GetVisibleDamageBounds(SKRectI area, int drawOrderIndex)
    {
        var (leftColumn, topRow, rightColumn, bottomRow) = (int.MaxValue, int.MaxValue, -1, -1);
        var lastRow = (area.Bottom - 1) / TileSize;
        var lastColumn = (area.Right - 1) / TileSize;
        for (var row = area.Top / TileSize; row <= lastRow; row++)
        for (var column = area.Left / TileSize; column <= lastColumn; column++)
        {
            var tile = row * _columnCount + column;
            var isHidden = _coveringVisualIndexesByTile[tile] > drawOrderIndex;
            if (!_areTilesDamaged[tile] || isHidden)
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

    /// <summary>Returns the damaged tiles. The next call reuses the list.</summary>
    public List<SKRectI> GetDamagedTiles()
    {
        _tiles.Clear();
        for (var i = 0; i < _areTilesDamaged.Length; i++)
            if (_areTilesDamaged[i])
                _tiles.Add(ClipToPicture(SKRectI.Create(i % _columnCount * TileSize, i / _columnCount * TileSize, TileSize, TileSize)));
        return _tiles;
    }

    /// <summary>Returns the damaged tiles joined into a few areas, which may include some undamaged pixels.</summary>
    public List<SKRectI> GetDamagedAreas()
    {
        var areas = JoinNeighborTilesInRows(GetDamagedTiles());
        JoinStackedAreas(areas);
        if (areas.Count <= MaxDamagedAreas)
            return areas;
        // An area is cleared before it is drawn, so the undamaged tiles in it must be drawn again as well.
        var all = areas.Aggregate(SKRectI.Union);
        MarkAreaDamaged(all);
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
