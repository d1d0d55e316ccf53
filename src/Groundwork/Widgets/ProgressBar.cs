namespace Groundwork;

/// <summary>A bar whose fill grows in width, so that its rounded end travels with it.</summary>
public sealed class ProgressBar : ProgressBarBase
{
    private float _shown;

    protected override float Shown
    {
        get => _shown;
        set
        {
            _shown = Maths.Clamp01(value);
            // Never narrower than high: the fill's two round ends need that much.
            var room = GetFillArea().Size;
            float least = room.X > 0 ? Maths.Clamp01(room.Y / room.X) : 0;
            var fill = FillImage.Node;
            (fill.AnchorMin, fill.AnchorMax) = (Vector2.Zero, new(MathF.Max(least, _shown), 1));
            fill.SetOffsets(Vector2.Zero, Vector2.Zero);
            FillImage.Enabled = _shown > 0;
        }
    }

    public float GetSliderValue() => Shown;

    protected override void OnStart() => Shown = _shown;
}

/// <summary>A bar whose fill keeps its size and is uncovered.</summary>
public sealed class ProgressBarFill : ProgressBarBase
{
    protected override float Shown
    {
        get => FillImage.Fill;
        set => FillImage.Fill = Maths.Clamp01(value);
    }

    public float GetFillValue() => Shown;
}
