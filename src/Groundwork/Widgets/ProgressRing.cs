/*
 * Draws a value as the filled part of a ring and turns a marker to the end of that part. SetValue
 * is the centre: it caps and stores the value, lets CalculateFilledFraction work out the fill, and
 * passes it to ShowFill directly or through a tween. The stored value therefore changes at once,
 * even when the ring is still moving. Both Initialize methods do nothing, and store nothing, if
 * unfilledRing is null.
 */
namespace Groundwork;

/// <summary>A circular progress bar around a feature's icon.</summary>
public sealed class ProgressRing : Component
{
    public int maxValue;
    public int currentValue;

    /// <summary>The part of the circle that always stays empty, in percent.</summary>
    public float alwaysEmptyPercent;

    /// <summary>
    /// The filled part always covers at least this fraction of the circle, and always leaves at least this fraction empty.
    /// </summary>
    public float MinFilledOrEmptyFraction;

    public float animationDuration = 1;
    public Picture circleFillImage = null!;
    public Node? fillEndImage;
    public Node? fillEndPivot;
    public Picture? unfilledRing;
    public Picture? center;
    public List<Picture> ProgressPictures = [];

    public void Initialize(int maxValue, int currentValue, Color progressBackgroundColor, Color centerColor, Color progressColor)
    {
        if (unfilledRing is null)
            return;
        unfilledRing.Color = progressBackgroundColor;
        center?.Color = centerColor;
        SetProgressColor(progressColor);
        SetMaxAndCurrentValue(maxValue, currentValue);
    }

    public void Initialize(int maxValue, int currentValue)
    {
        if (unfilledRing is not null)
            SetMaxAndCurrentValue(maxValue, currentValue);
    }

    public void SetMaxAndCurrentValue(int maxValue, int currentValue)
    {
        this.maxValue = maxValue;
        SetValue(currentValue, animate: false);
    }

    public void SetProgressColor(Color progressColor) => ProgressPictures.ForEach(picture => picture.Color = progressColor);

    public void AnimateToMaxValue() => SetValue(maxValue, animate: true);

    public void SetValue(int newValue, bool animate)
    {
        // Only the upper end is capped, so a negative value is kept.
        currentValue = Math.Min(newValue, maxValue);
        alwaysEmptyPercent = Math.Clamp(alwaysEmptyPercent, 0, Math.Max(0, maxValue));
        float fill = CalculateFilledFraction();
        // Starts from the fill that is visible now, and ShowFill runs for each step so that the
        // marker stays at the end of the fill.
        if (animate)
            Tween.AnimateValue(() => circleFillImage.Fill, ShowFill, fill, animationDuration, Node).SetEase(Ease.Linear);
        else
            ShowFill(fill);
    }

    private float CalculateFilledFraction()
    {
        float progress = maxValue > 0 ? (float)currentValue / maxValue : 0;
        float fill = alwaysEmptyPercent > 0 ? GetFilledFractionLeavingGap(progress) : progress;
        // Squeezes the fill into the range between the minimum and 1 minus the minimum. With 0.1,
        // a fill of 0 becomes 0.1, 0.5 stays 0.5 and 1 becomes 0.9.
        return MinFilledOrEmptyFraction == 0 ? fill : MinFilledOrEmptyFraction + Maths.Clamp01(fill) * (1 - 2 * MinFilledOrEmptyFraction);
    }

    /// <summary>
    /// Splits the gap evenly between start and end. With 20 percent always empty, full progress
    /// gives 80 + 10 = 90 percent and half gives 50. A value below 1 takes off another 4, so 0
    /// gives 6 percent.
    /// </summary>
    private float GetFilledFractionLeavingGap(float progress)
    {
        const float GapPercentWhenEmpty = 4;
        float emptyPercentAtStart = alwaysEmptyPercent / 2;
        float fillPercent = progress * (100 - alwaysEmptyPercent) + emptyPercentAtStart;
        if (currentValue < 1)
            fillPercent -= GapPercentWhenEmpty;
        return fillPercent / 100;
    }

    private void ShowFill(float fill)
    {
        circleFillImage.Fill = fill;
        fillEndPivot?.Rotation = -360 * fill;
        // Turns against the pivot by the same angle, so the two rotations cancel out if the image
        // is a child of the pivot.
        fillEndImage?.Rotation = 360 * fill;
    }
}
