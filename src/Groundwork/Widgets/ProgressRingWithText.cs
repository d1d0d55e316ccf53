/*
 * Shows a value as the fill of a mask, as text and as a marker at the end of the fill. SetRange
 * must come before SetValue, because only SetValue draws. Fill and marker share FillEndFraction,
 * but the mask's fill is shifted by FillMaskOffsetFraction.
 */
namespace Groundwork;

/// <summary>A circular progress bar that is filled clockwise from the left.</summary>
public sealed class ProgressRingWithText : Component
{
    public Node FillEndMarker = null!;
    public Picture FillMask = null!;
    public Label? ProgressText;
    public float StartFillAmount;
    public float EndFillAmount = 1;
    public float FillMaskOffsetFraction;
    public int MaxValue;
    public int MinValue;

    private int _currentValue;

    /// <summary>
    /// Maps the range onto a part of the circle. With start 0.1 and end 0.9, value 5 of 0 to 10
    /// gives 0.1 + 0.8 * 0.5 = 0.5.
    /// </summary>
    private float FillEndFraction => StartFillAmount + (EndFillAmount - StartFillAmount) * GetFractionOfValueRange();

    public void SetRange(int max) => SetRange(0, max);

    public void SetRange(int min, int max) => (MinValue, MaxValue) = (min, max);

    public void SetValue(int value)
    {
        _currentValue = value;
        FillMask.Fill = GetFillMaskFraction();
        ProgressText?.Text = $"{_currentValue}/{MaxValue}";
        FillEndMarker.SetActive(_currentValue != 0 && _currentValue <= MaxValue);
        FillEndMarker.Position = FillMask.Node.Position + Maths.GetUnitVector(180 - 360 * FillEndFraction) * FillMask.Node.Size.X / 2;
        FillEndMarker.Rotation = -360 * FillEndFraction;
    }

    /// <summary>
    /// An empty range counts as 0, which avoids a division by zero.
    /// </summary>
    public float GetFractionOfValueRange() => MaxValue == MinValue ? 0 : (float)(_currentValue - MinValue) / (MaxValue - MinValue);

    public float GetFillMaskFraction() => FillEndFraction - FillMaskOffsetFraction;
}
