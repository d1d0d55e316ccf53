namespace Groundwork;

/// <summary>
/// Moves along a parabola between two points in the world. A positive direction bends the curve to the left of the movement.
/// </summary>
public sealed class DoProjectileMotion : AnimationStep
{
    public Vector2 startPosition;
    public Vector2 endPosition;
    public float ArcHeight = 2;
    public float ArcDirection;
    public int PathResolution = 12;

    protected override bool DurationDependsOnDistance => false;

    protected override bool SupportsAnimationCurve => true;

    public Vector2[] GetPathPoints()
    {
        var displacement = endPosition - startPosition;
        var sideways = ArcDirection * new Vector2(-displacement.Y, displacement.X);
        var sidewaysDirection = sideways.Length() > 1e-5f ? Vector2.Normalize(sideways) : Vector2.Zero;
        var points = new Vector2[Math.Max(2, PathResolution)];
        for (int i = 0; i < points.Length; i++)
        {
            float progress = i / (points.Length - 1f);
            float heightAboveLine = 4 * ArcHeight * progress * (1 - progress);
            points[i] = startPosition + displacement * progress + sidewaysDirection * heightAboveLine;
        }
        return points;
    }

    protected override Tween CreateTween(AnimationStepContext context, float seconds) => context.Node.FollowPath(GetPathPoints(), seconds);
}
