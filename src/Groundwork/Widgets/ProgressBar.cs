namespace Groundwork;

/// <summary>A progress bar that changes the width of its fill, so that the fill always has a rounded end.</summary>
public sealed class ProgressBar : ProgressBarBase
{
    private float _filledFraction;

    protected override float FilledFraction
    {
        get => _filledFraction;
        set
        {
            _filledFraction = Maths.Clamp01(value);
            // The fill must be at least as wide as it is high, because both of its ends are round.
            var room = GetFillArea().Size;
            float least = room.X > 0 ? Maths.Clamp01(room.Y / room.X) : 0;
            var fill = FillImage.Node;
            (fill.AnchorMin, fill.AnchorMax) = (Vector2.Zero, new(MathF.Max(least, _filledFraction), 1));
            fill.SetOffsets(Vector2.Zero, Vector2.Zero);
            FillImage.Enabled = _filledFraction > 0;
        }
    }

    public float GetFilledFraction() => FilledFraction;

    protected override void OnStart() => FilledFraction = _filledFraction;
}

/// <summary>A progress bar that reveals a part of its fill.</summary>
public sealed class ClippedProgressBar : ProgressBarBase
{
    protected override float FilledFraction
    {
        get => FillImage.Fill;
        set => FillImage.Fill = Maths.Clamp01(value);
    }

    public float GetFilledFraction() => FilledFraction;
}
