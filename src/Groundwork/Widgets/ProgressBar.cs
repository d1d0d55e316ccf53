namespace Groundwork;

/// <summary>A progress bar that changes the width of its fill, so that the fill always has a rounded end.</summary>
public sealed class ProgressBar : ProgressBarBase
{
    private float _shownShare;

    protected override float ShownShare
    {
        get => _shownShare;
        set
        {
            _shownShare = Maths.Clamp01(value);
            // The fill must be at least as wide as it is high, because both of its ends are round.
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

/// <summary>A progress bar that reveals a part of its fill, whose size doesn't change.</summary>
public sealed class ClippedProgressBar : ProgressBarBase
{
    protected override float ShownShare
    {
        get => FillImage.Fill;
        set => FillImage.Fill = Maths.Clamp01(value);
    }

    public float GetShownShare() => ShownShare;
}
