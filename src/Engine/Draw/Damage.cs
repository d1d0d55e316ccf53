using SkiaSharp;

namespace Engine;

/// <summary>
/// Where a picture has to be drawn again, in tiles. Tiles are drawn one by one, because a clip that cuts through a smooth edge
/// can change its pixels by a shade: so they come out the same whichever others are drawn with them.
/// </summary>
/// <param name="whole">Of a picture of the same size in which this one can be seen.</param>
internal sealed class Damage(Damage? whole = null)
{
    private const int Rows = 16,
        MostAreas = 6;

    private readonly List<SKRectI> _tiles = [];
    private bool[] _hit = [];
    private int[] _covers = [];
    private int _columns;

    public int TileSide { get; private set; } = 1;

    /// <summary>Of the whole picture. Another size is damage of everything.</summary>
    public SKSizeI Size
    {
        get;
        set
        {
            if (field == value)
                return;
            field = value;
            TileSide = Math.Max(32, (value.Height + Rows - 1) / Rows);
            _columns = (value.Width + TileSide - 1) / TileSide;
            _hit = new bool[_columns * ((value.Height + TileSide - 1) / TileSide)];
            _covers = new int[_hit.Length];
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
        whole?.AddAll();
        Array.Fill(_hit, true);
        Any = true;
    }

    public void Add(SKRectI area)
    {
        whole?.Add(area);
        // What left its place may have stood where the picture no longer reaches.
        area = Within(area);
        if (area.Width <= 0 || area.Height <= 0)
            return;
        Any = true;
        for (var y = area.Top / TileSide; y <= (area.Bottom - 1) / TileSide; y++)
            Array.Fill(_hit, true, y * _columns + area.Left / TileSide, (area.Right - 1) / TileSide - area.Left / TileSide + 1);
    }

    public void ClearCovers() => Array.Clear(_covers);

    /// <summary>In the tiles that lie within the area, nothing can be seen of what is drawn before this number.</summary>
    public void Cover(SKRectI area, int number)
    {
        var (bottom, right) = (
            area.Bottom >= Size.Height ? int.MaxValue : area.Bottom,
            area.Right >= Size.Width ? int.MaxValue : area.Right
        );
        for (var y = (area.Top + TileSide - 1) / TileSide; y < _hit.Length / _columns && (y + 1) * TileSide <= bottom; y++)
        for (var x = (area.Left + TileSide - 1) / TileSide; x < _columns && (x + 1) * TileSide <= right; x++)
            _covers[y * _columns + x] = number;
    }

    /// <summary>The damaged tiles in which something with this number and area is to be seen, as one rectangle.</summary>
    public SKRectI Sight(SKRectI area, int number)
    {
        var (left, top, right, bottom) = (int.MaxValue, int.MaxValue, -1, -1);
        for (var y = area.Top / TileSide; y <= (area.Bottom - 1) / TileSide; y++)
        for (var x = area.Left / TileSide; x <= (area.Right - 1) / TileSide; x++)
            if (_hit[y * _columns + x] && _covers[y * _columns + x] <= number)
                (left, top, right, bottom) = (Math.Min(left, x), Math.Min(top, y), Math.Max(right, x), Math.Max(bottom, y));
        return right < 0 ? SKRectI.Empty : new SKRectI(left * TileSide, top * TileSide, (right + 1) * TileSide, (bottom + 1) * TileSide);
    }

    /// <summary>The list is used again by the next call.</summary>
    public List<SKRectI> Tiles()
    {
        _tiles.Clear();
        for (var i = 0; i < _hit.Length; i++)
            if (_hit[i])
                _tiles.Add(Within(SKRectI.Create(i % _columns * TileSide, i / _columns * TileSide, TileSide, TileSide)));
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
