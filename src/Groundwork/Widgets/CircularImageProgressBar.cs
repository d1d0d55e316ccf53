/*
 * Maps an integer in a range to the fill of a mask, a text and a marker on the mask's rim.
 * SetRange only stores the limits and redraws nothing, so a new range shows up with the next
 * SetValue, which stores the value first because every later step derives from it.
 */
namespace Groundwork;

/// <summary>A circular progress bar that is filled clockwise from the left. A marker moves along with the end of the filled part.</summary>
public sealed class CircularImageProgressBar : Component
{
    public Node HeadNode = null!;
    public Picture FillMask = null!;
    public Label? ProgressText;
    public float StartFillAmount;
    public float EndFillAmount = 1;
    public float HeadOffsetFillAmount;
    public int Max;
    public int Min;

    private int _current;

    private float FillEndShare => StartFillAmount + (EndFillAmount - StartFillAmount) * GetValueShare();

    public void SetRange(int max) => SetRange(0, max);

    public void SetRange(int min, int max) => (Min, Max) = (min, max);

    public void SetValue(int amount)
    {
        _current = amount;
        FillMask.Fill = GetFillAmount();
        ProgressText?.Text = $"{_current}/{Max}";
        HeadNode.SetActive(_current != 0 && _current <= Max);
        // Half the mask's width is the radius. With the default start and end, a quarter of the
        // range gives 180 - 90 = 90 degrees.
        HeadNode.Position = FillMask.Node.Position + Maths.GetDirection(180 - 360 * FillEndShare) * FillMask.Node.Size.X / 2;
        HeadNode.Rotation = -360 * FillEndShare;
    }

    public float GetValueShare() => Max == Min ? 0 : (float)(_current - Min) / (Max - Min);

    public float GetFillAmount() => FillEndShare - HeadOffsetFillAmount;
}
