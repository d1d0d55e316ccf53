namespace Engine;

/// <summary>A smooth way through its knots. Places on it are shares of its length, so that whatever follows it keeps its speed.</summary>
public sealed class Spline
{
    private const int StepsPerKnot = 24;

    private readonly Vector2[] _points;

    /// <summary>The way to each point from the start.</summary>
    private readonly float[] _distances;

    public Spline(IReadOnlyList<Vector2> knots)
    {
        if (knots.Count < 2)
            throw new ArgumentException("A path needs at least two points", nameof(knots));
        _points =
        [
            .. Enumerable.Range(0, (knots.Count - 1) * StepsPerKnot + 1).Select(i => GetPointBetweenKnots(knots, (float)i / StepsPerKnot)),
        ];
        _distances = new float[_points.Length];
        for (var i = 1; i < _points.Length; i++)
            _distances[i] = _distances[i - 1] + Vector2.Distance(_points[i - 1], _points[i]);
    }

    public float Length => _distances[^1];

    public Vector2 GetPosition(float share)
    {
        var (from, part) = FindSegment(share);
        return Vector2.Lerp(_points[from], _points[from + 1], part);
    }

    /// <summary>Where the way leads at that place, with the length 1.</summary>
    public Vector2 GetDirection(float share)
    {
        var (from, part) = FindSegment(share);
        return Vector2.Normalize(Vector2.Lerp(GetTangent(from), GetTangent(from + 1), part));
    }

    private Vector2 GetTangent(int point) => _points[Math.Min(point + 1, _points.Length - 1)] - _points[Math.Max(point - 1, 0)];

    private (int From, float Part) FindSegment(float share)
    {
        var way = Math.Clamp(share, 0, 1) * Length;
        var found = Array.BinarySearch(_distances, way);
        var from = Math.Clamp(found >= 0 ? found : ~found - 1, 0, _points.Length - 2);
        var step = _distances[from + 1] - _distances[from];
        return (from, step > 0 ? (way - _distances[from]) / step : 0);
    }

    /// <summary>At each knot the way runs parallel to the line between its neighbours.</summary>
    private static Vector2 GetPointBetweenKnots(IReadOnlyList<Vector2> knots, float position)
    {
        var i = Math.Min((int)position, knots.Count - 2);
        var t = position - i;
        var (square, cube) = (t * t, t * t * t);
        return (2 * cube - 3 * square + 1) * knots[i]
            + (cube - 2 * square + t) * GetSlope(knots, i)
            + (3 * square - 2 * cube) * knots[i + 1]
            + (cube - square) * GetSlope(knots, i + 1);
    }

    private static Vector2 GetSlope(IReadOnlyList<Vector2> knots, int i)
    {
        var (before, after) = (Math.Max(i - 1, 0), Math.Min(i + 1, knots.Count - 1));
        return (knots[after] - knots[before]) / (after - before);
    }
}
