using SkiaSharp;

namespace Engine;

/// <summary>A component that draws.</summary>
public abstract class Visual : Component
{
    private const double IdleSecondsBeforeSlowLoops = 10,
        SlowLoopStepsPerSecond = 10;

    public Color Color { get; set; } = Color.White;

    public float Alpha
    {
        get => Color.A;
        set => Color = Color.WithAlpha(value);
    }

    /// <summary>Behind something dark that fills the window, as the screen is behind a popup.</summary>
    internal bool IsBehindVeil { get; set; }

    /// <summary>All it may touch, in the node's space; what is out of view is not drawn.</summary>
    internal virtual Rect Bounds => Node.Rect.Expand(0.5f * MathF.Max(Node.Size.X, Node.Size.Y));

    public Tween Fade(float to, float seconds) => Tween.AnimateValue(() => Alpha, alpha => Alpha = alpha, to, seconds, Node, this);

    /// <summary>Called in each frame of a window, before drawing.</summary>
    internal virtual void AddPartsToLook(in DrawState state, Look look) => look.AddAlwaysRedrawnPart(Bounds.ToCanvas());

    /// <summary>Steps that make what drawing will need. Those for different sprites may run at the same time.</summary>
    internal virtual IEnumerable<(Sprite Sprite, Action Make)> GetPixelJobs(DrawState state) => [];

    /// <summary>The canvas stands on the node's pivot with y pointing down, as art is drawn; <see cref="CanvasArea"/> is the node there.</summary>
    internal abstract void Draw(SKCanvas canvas, in DrawState state);

    /// <summary>What somebody who touches nothing has long seen repeat itself need not move in this frame. All such things move in the same ones.</summary>
    private protected static bool CanSkipLoopFrame(double loopStartTime)
    {
        var idleStartTime = Math.Max(loopStartTime, Pointer.LastInputTime);
        if (Time.RealSeconds <= idleStartTime + IdleSecondsBeforeSlowLoops)
            return false;
        var step = Math.Floor(Time.RealSeconds * SlowLoopStepsPerSecond);
        var previousStep = Math.Floor((Time.RealSeconds - Time.RealDeltaSeconds) * SlowLoopStepsPerSecond);
        return step == previousStep;
    }

    private protected SKRect CanvasArea => Node.Rect.ToCanvas();
}

/// <summary>What a visual needs to know of those above it.</summary>
/// <param name="GroupAlpha">Of the groups above.</param>
/// <param name="PixelsPerUnit">Of the node's own space.</param>
/// <param name="PixelsPerScreenUnit">Of the whole picture.</param>
internal readonly record struct DrawState(float GroupAlpha, float PixelsPerUnit, float PixelsPerScreenUnit);

internal static class SkiaConversions
{
    public static SKRect ToCanvas(this Rect rect) => new(rect.Min.X, -rect.Max.Y, rect.Max.X, -rect.Min.Y);

    public static SKMatrix ToSkia(this in Matrix3x2 m) => new(m.M11, m.M21, m.M31, m.M12, m.M22, m.M32, 0, 0, 1);

    /// <summary>Every pixel that a rectangle touches, with those that smooth edges run into.</summary>
    public static SKRectI RoundOutwards(this SKRect rect) => SKRectI.Inflate(SKRectI.Ceiling(rect, outwards: true), 1, 1);

    /// <summary>Every pixel that a rectangle fills; one is filled when its middle lies within.</summary>
    public static SKRectI RoundInwards(this SKRect rect) => SKRectI.Floor(SKRect.Inflate(rect, 0.2f, 0.2f), inwards: true);

    /// <summary>The largest rectangle of the given shape in the middle of this one.</summary>
    public static SKRect FitShapeInside(this SKRect area, float width, float height)
    {
        var half = MathF.Min(area.Width / width, area.Height / height) / 2;
        return new SKRect(area.MidX - width * half, area.MidY - height * half, area.MidX + width * half, area.MidY + height * half);
    }
}
