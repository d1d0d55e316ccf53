using SkiaSharp;

namespace Engine;

/// <summary>A component that draws.</summary>
public abstract class Visual : Component
{
    private const double IdleSecondsBeforeAnimationsSkipFrames = 10,
        AnimationFramesPerSecondWhileIdle = 10;

    public Color Color { get; set; } = Color.White;

    public float Alpha
    {
        get => Color.A;
        set => Color = Color.WithAlpha(value);
    }

    /// <summary>True if a dark rectangle covers the window in front of this visual, for example because a popup is open.</summary>
    internal bool IsBehindScreenOverlay { get; set; }

    /// <summary>The area in which the visual may draw, in the node's space.</summary>
    internal virtual Rect Bounds => Node.Rect.Expand(0.5f * MathF.Max(Node.Size.X, Node.Size.Y));

    public Tween Fade(float to, float seconds) => Tween.AnimateValue(() => Alpha, alpha => Alpha = alpha, to, seconds, Node, this);

    /// <summary>Adds the current appearance to a fingerprint. A window compares fingerprints in each frame to detect changes.</summary>
    internal virtual void AddPartsToFingerprint(in DrawState state, VisualFingerprint fingerprint) =>
        fingerprint.AddAlwaysRedrawnPart(Bounds.ToCanvasRect());

    /// <summary>Returns jobs that prepare the pixels for drawing. Jobs for different sprites may run at the same time.</summary>
    internal virtual IEnumerable<(Sprite Sprite, Action Make)> GetRasterJobs(DrawState state) => [];

    /// <summary>
    /// Draws on a canvas whose origin is the node's pivot, with y pointing down as in the art. <see cref="NodeAreaOnCanvas"/> is the node's
    /// rectangle on this canvas.
    /// </summary>
    internal abstract void Draw(SKCanvas canvas, in DrawState state);

    /// <summary>True if a looping animation may skip this frame, because the player has been idle for a while.</summary>
    private protected static bool CanSkipAnimationFrame(double loopStartTime)
    {
        var idleStartTime = Math.Max(loopStartTime, Pointer.LastInputTime);
        if (Time.RealSeconds <= idleStartTime + IdleSecondsBeforeAnimationsSkipFrames)
            return false;
        var step = Math.Floor(Time.RealSeconds * AnimationFramesPerSecondWhileIdle);
        var previousStep = Math.Floor((Time.RealSeconds - Time.RealDeltaSeconds) * AnimationFramesPerSecondWhileIdle);
        return step == previousStep;
    }

    private protected SKRect NodeAreaOnCanvas => Node.Rect.ToCanvasRect();
}

/// <summary>The values that a visual needs for drawing and that depend on the ancestors of its node.</summary>
/// <param name="GroupAlpha">The combined opacity of all <see cref="Group"/> components that affect the visual.</param>
internal readonly record struct DrawState(float GroupAlpha, float PixelsPerNodeUnit, float PixelsPerScreenUnit);

internal static class SkiaConversions
{
    public static SKRect ToCanvasRect(this Rect rect) => new(rect.Min.X, -rect.Max.Y, rect.Max.X, -rect.Min.Y);

    public static SKMatrix ToSkia(this in Matrix3x2 m) => new(m.M11, m.M21, m.M31, m.M12, m.M22, m.M32, 0, 0, 1);

    /// <summary>Returns all pixels that a rectangle touches, including those of its smooth edges.</summary>
    public static SKRectI RoundOutwards(this SKRect rect) => SKRectI.Inflate(SKRectI.Ceiling(rect, outwards: true), 1, 1);

    /// <summary>Returns all pixels that a rectangle fills. A pixel counts as filled if its middle lies inside.</summary>
    public static SKRectI RoundInwards(this SKRect rect) => SKRectI.Floor(SKRect.Inflate(rect, 0.2f, 0.2f), inwards: true);

    /// <summary>Returns the largest rectangle with the given proportions that fits into the middle of this one.</summary>
    public static SKRect FitRectWithAspectRatio(this SKRect area, float width, float height)
    {
        var half = MathF.Min(area.Width / width, area.Height / height) / 2;
        return new SKRect(area.MidX - width * half, area.MidY - height * half, area.MidX + width * half, area.MidY + height * half);
    }
}
