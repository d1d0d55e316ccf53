namespace Engine;

/// <summary>A smooth way through its knots. Places on it are shares of its length, so that whatever follows it keeps its speed.</summary>
public sealed class Spline
{
    private const int StepsPerKnot = 24;

    private readonly Vector2[] _points;

    /// <summary>The way to each point from the start.</summary>
    private readonly float[] _ways;

    public Spline(IReadOnlyList<Vector2> knots)
    {
        if (knots.Count < 2)
            throw new ArgumentException("A way needs a start and an end", nameof(knots));
        _points = [.. Enumerable.Range(0, (knots.Count - 1) * StepsPerKnot + 1).Select(i => Smooth(knots, (float)i / StepsPerKnot))];
        _ways = new float[_points.Length];
        for (var i = 1; i < _points.Length; i++)
            _ways[i] = _ways[i - 1] + Vector2.Distance(_points[i - 1], _points[i]);
    }

    public float Length => _ways[^1];

    public Vector2 Position(float share)
    {
        var (from, part) = Find(share);
        return Vector2.Lerp(_points[from], _points[from + 1], part);
    }

    /// <summary>Where the way leads at that place, with the length 1.</summary>
    public Vector2 Direction(float share)
    {
        var (from, part) = Find(share);
        return Vector2.Normalize(Vector2.Lerp(Tangent(from), Tangent(from + 1), part));
    }

    private Vector2 Tangent(int point) => _points[Math.Min(point + 1, _points.Length - 1)] - _points[Math.Max(point - 1, 0)];

    private (int From, float Part) Find(float share)
    {
        var way = Math.Clamp(share, 0, 1) * Length;
        var found = Array.BinarySearch(_ways, way);
        var from = Math.Clamp(found >= 0 ? found : ~found - 1, 0, _points.Length - 2);
        var step = _ways[from + 1] - _ways[from];
        return (from, step > 0 ? (way - _ways[from]) / step : 0);
    }

    /// <summary>At each knot the way runs parallel to the line between its neighbours.</summary>
    private static Vector2 Smooth(IReadOnlyList<Vector2> knots, float place)
    {
        var i = Math.Min((int)place, knots.Count - 2);
        var t = place - i;
        var (square, cube) = (t * t, t * t * t);
        return (2 * cube - 3 * square + 1) * knots[i]
            + (cube - 2 * square + t) * Slope(knots, i)
            + (3 * square - 2 * cube) * knots[i + 1]
            + (cube - square) * Slope(knots, i + 1);
    }

    private static Vector2 Slope(IReadOnlyList<Vector2> knots, int i)
    {
        var (before, after) = (Math.Max(i - 1, 0), Math.Min(i + 1, knots.Count - 1));
        return (knots[after] - knots[before]) / (after - before);
    }
}
