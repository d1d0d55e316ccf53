/*
 * Converts the points into short straight lines and stores the running length at each line end.
 * Positions are looked up by distance, so equal steps in progress cover equal lengths however far
 * apart the given points are. At least one point is required.
 */
namespace Engine;

/// <summary>A path through points. A position on it is given as a fraction of its length.</summary>
public sealed class MotionPath
{
    private const int LineSegmentsPerCurve = 16;

    private readonly List<Vector2> _points = [];
    private readonly List<float> _distancesFromStart = [];

    public MotionPath(IReadOnlyList<Vector2> points, bool smooth)
    {
        var stepCount = smooth ? LineSegmentsPerCurve : 1;
        for (var i = 0; i < points.Count - 1; i++)
        {
            // The end points stand in for their missing neighbours.
            var previous = points[Math.Max(i - 1, 0)];
            var afterNext = points[Math.Min(i + 2, points.Count - 1)];
            for (var step = 0; step < stepCount; step++)
                AddPoint(InterpolateCurve(previous, points[i], points[i + 1], afterNext, step / (float)stepCount));
        }
        // Each curve leaves out its own end, which the next one adds as its start, so the last
        // point is still missing here.
        AddPoint(points[^1]);
    }

    public Vector2 GetPositionAtProgress(float progress)
    {
        if (progress >= 1 || _points.Count == 1)
            return _points[^1];
        var distance = progress * _distancesFromStart[^1];
        var i = 1;
        while (i < _points.Count - 1 && _distancesFromStart[i] < distance)
            i++;
        return Vector2.Lerp(_points[i - 1], _points[i], Maths.InverseLerp(_distancesFromStart[i - 1], _distancesFromStart[i], distance));
    }

    private void AddPoint(Vector2 point)
    {
        // This must run before the point is added, while the last entry is still the previous
        // point.
        _distancesFromStart.Add(_points.Count == 0 ? 0 : _distancesFromStart[^1] + Vector2.Distance(_points[^1], point));
        _points.Add(point);
    }

    /// <summary>
    /// Catmull-Rom curve from b at t = 0 to c at t = 1, where a and d only shape the bend.
    /// </summary>
    private static Vector2 InterpolateCurve(Vector2 a, Vector2 b, Vector2 c, Vector2 d, float t) =>
        b + 0.5f * t * (c - a + t * (2 * a - 5 * b + 4 * c - d + t * (3 * (b - c) + d - a)));
}
