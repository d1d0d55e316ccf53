namespace Groundwork;

/// <summary>A bar whose fill grows in width, so that its rounded end travels with it.</summary>
public sealed class ProgressBar : ProgressBarBase
{
    private float _shownShare;

    protected override float ShownShare
    {
        get => _shownShare;
        set
        {
            _shownShare = Maths.Clamp01(value);
            // Never narrower than high: the fill's two round ends need that much.
            var room = GetFillArea().Size;
            float least = room.X > 0 ? Maths.Clamp01(room.Y / room.X) : 0;
            var fill = FillImage.Node;
            (fill.AnchorMin, fill.AnchorMax) = (Vector2.Zero, new(MathF.Max(least, _shownShare), 1));
            fill.SetOffsets(Vector2.Zero, Vector2.Zero);
            FillImage.Enabled = _shownShare > 0;
        }
    }

    public float GetShownShare() => ShownShare;

    protected override void OnStart() => ShownShare = _shownShare;
}

/// <summary>A bar whose fill keeps its size and is uncovered.</summary>
public sealed class ClippedProgressBar : ProgressBarBase
{
    protected override float ShownShare
    {
        get => FillImage.Fill;
        set => FillImage.Fill = Maths.Clamp01(value);
    }

    public float GetShownShare() => ShownShare;
}
