using SkiaSharp;

namespace Engine;

/// <summary>
/// Where a picture has to be drawn again, in tiles. Tiles are drawn one by one, because a clip that cuts through a smooth edge
/// can change its pixels by a shade: so they come out the same whichever others are drawn with them.
/// </summary>
internal sealed class Damage
{
    private const int Rows = 16,
        MostAreas = 6;

    private readonly List<SKRectI> _tiles = [];
    private bool[] _hit = [];
    private int _side = 1,
        _columns;

    /// <summary>Of the whole picture. Another size is damage of everything.</summary>
    public SKSizeI Size
    {
        get;
        set
        {
            if (field == value)
                return;
            field = value;
            _side = Math.Max(32, (value.Height + Rows - 1) / Rows);
            _columns = (value.Width + _side - 1) / _side;
            _hit = new bool[_columns * ((value.Height + _side - 1) / _side)];
            AddAll();
        }
    }

    public bool Any { get; private set; }

    public float Share => (float)_hit.AsSpan().Count(true) / _hit.Length;

    public void Clear()
    {
        Array.Clear(_hit);
        Any = false;
    }

    public void AddAll()
    {
        Array.Fill(_hit, true);
        Any = true;
    }

    public void Add(SKRectI area)
    {
        // What left its place may have stood where the picture no longer reaches.
        area = Within(area);
        if (area.Width <= 0 || area.Height <= 0)
            return;
        Any = true;
        for (var y = area.Top / _side; y <= (area.Bottom - 1) / _side; y++)
            Array.Fill(_hit, true, y * _columns + area.Left / _side, (area.Right - 1) / _side - area.Left / _side + 1);
    }

    public bool Touches(SKRectI area)
    {
        for (var y = area.Top / _side; y <= (area.Bottom - 1) / _side; y++)
            if (_hit.AsSpan(y * _columns + area.Left / _side, (area.Right - 1) / _side - area.Left / _side + 1).Contains(true))
                return true;
        return false;
    }

    /// <summary>The list is used again by the next call.</summary>
    public List<SKRectI> Tiles()
    {
        _tiles.Clear();
        for (var i = 0; i < _hit.Length; i++)
            if (_hit[i])
                _tiles.Add(Within(SKRectI.Create(i % _columns * _side, i / _columns * _side, _side, _side)));
        return _tiles;
    }

    /// <summary>The tiles joined into a few areas, at the price of some pixels more.</summary>
    public List<SKRectI> Areas()
    {
        var areas = new List<SKRectI>();
        foreach (var tile in Tiles())
        {
            // The last run of the row grows; one that ends up just as wide as the run above it is joined to that.
            if (areas is [.., var run] && run.Bottom == tile.Bottom && run.Right == tile.Left)
                areas[^1] = SKRectI.Union(run, tile);
            else
                areas.Add(tile);
        }
        for (var i = areas.Count - 1; i > 0; i--)
        {
            var area = areas[i];
            var above = areas.FindIndex(other => other.Bottom == area.Top && other.Left == area.Left && other.Right == area.Right);
            if (above < 0)
                continue;
            areas[above] = SKRectI.Union(areas[above], area);
            areas.RemoveAt(i);
        }
        if (areas.Count <= MostAreas)
            return areas;
        // Whoever draws an area clears it first, so what lies between the tiles has to be drawn again as well.
        var all = areas.Aggregate(SKRectI.Union);
        Add(all);
        return [all];
    }

    private SKRectI Within(SKRectI area) => SKRectI.Intersect(area, SKRectI.Create(Size));
}
