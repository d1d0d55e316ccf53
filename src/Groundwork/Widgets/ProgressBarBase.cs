namespace Groundwork;

/// <summary>A value between 0 and a maximum, shown as a fill that moves under glow and dust.</summary>
public abstract partial class ProgressBarBase : Component
{
    public Picture FillImage = null!;
    public Picture? BarBackgroundImage;
    public Node? FillArea;
    public Label? ProgressTextRatio;

    private int _current;

    public int Max { get; private set; }

    /// <summary>The share of the bar that is drawn full right now.</summary>
    protected abstract float ShownShare { get; set; }

    public void SetSprites(Sprite? background, Sprite? fill)
    {
        BarBackgroundImage?.Sprite = background;
        FillImage.Sprite = fill;
    }

    /// <summary>Shows this at once, also on a bar that is moving.</summary>
    public void Initialize(int max, int current)
    {
        (Max, _current) = (max, current);
        EndAnimation();
        ShownShare = GetFillShare();
    }

    public int GetCurrentValue() => _current;

    public float GetFillShare() => Max > 0 ? (float)_current / Max : 0;

    public float GetClampedFillShare() => MathF.Min(GetFillShare(), 1);

    public Node GetFillArea() => FillArea ?? FillImage.Node.Parent!;

    public void SetText() => SetText(_current, Max);

    public void SetText(int current, int max) => ProgressTextRatio?.Text = $"{current}/{max}";
}
