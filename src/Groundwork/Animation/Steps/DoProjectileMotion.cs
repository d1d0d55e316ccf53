/*
 * Samples a parabola into points that the node then follows; both ends come from the step itself,
 * so the target passed to the animation has no influence.
 */
namespace Groundwork;

/// <summary>
/// Moves along a parabola between two points in the world. A positive direction bends the curve to the left of the movement.
/// </summary>
public sealed record DoProjectileMotion : AnimationStep
{
    public Vector2 StartPosition { get; init; }
    public Vector2 EndPosition { get; init; }
    public float ArcHeight { get; init; } = 2;
    public float ArcDirection { get; init; }
    public int PathResolution { get; init; } = 12;

    protected override bool DurationDependsOnDistance => false;

    protected override bool SupportsAnimationCurve => true;

    public Vector2[] GetPathPoints()
    {
        var displacement = EndPosition - StartPosition;
        var sideways = ArcDirection * new Vector2(-displacement.Y, displacement.X);
        // Only the sign of ArcDirection matters, as the length is normalized away. Direction 0 or
        // equal end points give no bend, and the check avoids dividing by zero.
        var sidewaysDirection = sideways.Length() > 1e-5f ? Vector2.Normalize(sideways) : Vector2.Zero;
        // At least two points keep the divisor below from becoming zero.
        var points = new Vector2[Math.Max(2, PathResolution)];
        for (int i = 0; i < points.Length; i++)
        {
            float progress = i / (points.Length - 1f);
            // Zero at both ends and ArcHeight in the middle: with height 2, progress 0.5 gives 4 *
            // 2 * 0.5 * 0.5 = 2.
            float heightAboveLine = 4 * ArcHeight * progress * (1 - progress);
            points[i] = StartPosition + displacement * progress + sidewaysDirection * heightAboveLine;
        }
        return points;
    }

    protected override Tween CreateTween(AnimationStepContext context, float seconds) => context.Node.FollowPath(GetPathPoints(), seconds);
}
