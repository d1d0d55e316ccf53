namespace Engine;

/// <summary>A smooth path through points, called knots. A position on it is given as a fraction of its length.</summary>
public sealed class Spline
{
    private const int LineSegmentsPerKnot = 24;

    private readonly Vector2[] _points;

    /// <summary>The distance along the path from the start to each point.</summary>
    private readonly float[] _distancesFromStart;

    public Spline(IReadOnlyList<Vector2> knots)
    {
        if (knots.Count < 2)
            throw new ArgumentException("A path needs at least two points", nameof(knots));
        _points = new Vector2[(knots.Count - 1) * LineSegmentsPerKnot + 1];
        for (var i = 0; i < _points.Length; i++)
            _points[i] = GetPointBetweenKnots(knots, (float)i / LineSegmentsPerKnot);
        _distancesFromStart = new float[_points.Length];
        for (var i = 1; i < _points.Length; i++)
            _distancesFromStart[i] = _distancesFromStart[i - 1] + Vector2.Distance(_points[i - 1], _points[i]);
    }

    public float Length => _distancesFromStart[^1];

    public Vector2 GetPositionAtProgress(float progress)
    {
        var (from, part) = FindSegmentAtProgress(progress);
        return Vector2.Lerp(_points[from], _points[from + 1], part);
    }

    /// <summary>Returns the direction of the path at a position, as a unit vector.</summary>
    public Vector2 GetDirectionAtProgress(float progress)
    {
        var (from, part) = FindSegmentAtProgress(progress);
        return Vector2.Normalize(Vector2.Lerp(GetTangent(from), GetTangent(from + 1), part));
    }

    private Vector2 GetTangent(int pointIndex) =>
        _points[Math.Min(pointIndex + 1, _points.Length - 1)] - _points[Math.Max(pointIndex - 1, 0)];

    private (int From, float Part) FindSegmentAtProgress(float progress)
    {
        var distance = Math.Clamp(progress, 0, 1) * Length;
        var found = Array.BinarySearch(_distancesFromStart, distance);
        // If the distance lies between two points, the binary search returns the bitwise complement of the later point's index.
        var lastPointBefore = found >= 0 ? found : ~found - 1;
        var from = Math.Clamp(lastPointBefore, 0, _points.Length - 2);
        var segmentLength = _distancesFromStart[from + 1] - _distancesFromStart[from];
        var part = segmentLength > 0 ? (distance - _distancesFromStart[from]) / segmentLength : 0;
        return (from, part);
    }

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

    private static Vector2 GetSlope(IReadOnlyList<Vector2> knots, int knotIndex)
    {
        var (before, after) = (Math.Max(knotIndex - 1, 0), Math.Min(knotIndex + 1, knots.Count - 1));
        return (knots[after] - knots[before]) / (after - before);
    }
}
