/*
 * Holds the value and maximum of a bar and turns them into a fraction, while a subclass decides
 * through FilledFraction how that fraction is drawn. Initialize sets both numbers and draws them.
 * The text is separate and changes only when UpdateProgressText is called.
 */
namespace Groundwork;

/// <summary>A progress bar from 0 to a maximum value.</summary>
public abstract partial class ProgressBarBase : Component
{
    public Picture FillImage = null!;
    public Picture? BarBackgroundImage;
    public Node? FillArea;
    public Label? ProgressText;

    private int _currentValue;

    public int MaxValue { get; private set; }

    protected abstract float FilledFraction { get; set; }

    public void SetSprites(Sprite? background, Sprite? fill)
    {
        BarBackgroundImage?.Sprite = background;
        FillImage.Sprite = fill;
    }

    /// <summary>Shows a value immediately and stops a running animation.</summary>
    public void Initialize(int max, int current)
    {
        (MaxValue, _currentValue) = (max, current);
        // A tween that kept running would overwrite the fraction set next.
        EndAnimation();
        FilledFraction = GetFractionOfMaxValue();
    }

    public int GetCurrentValue() => _currentValue;

    /// <summary>
    /// A maximum of 0 or less gives 0 instead of a division by zero. The result can exceed 1, as 15
    /// of 10 gives 1.5.
    /// </summary>
    public float GetFractionOfMaxValue() => MaxValue > 0 ? (float)_currentValue / MaxValue : 0;

    public float GetClampedFractionOfMaxValue() => MathF.Min(GetFractionOfMaxValue(), 1);

    public Node GetFillArea() => FillArea ?? FillImage.Node.Parent!;

    public void UpdateProgressText() => UpdateProgressText(_currentValue, MaxValue);

    public void UpdateProgressText(int current, int max) =>
        ProgressText?.Text = $"{NumberFormatter.Format(current)}/{NumberFormatter.Format(max)}";
}
