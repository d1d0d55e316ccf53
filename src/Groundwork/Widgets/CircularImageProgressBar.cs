namespace Groundwork;

/// <summary>A ring that fills from its left over the top, with a head riding on its end.</summary>
public sealed class CircularImageProgressBar : Component
{
    public Node HeadInner = null!;
    public Picture FillMask = null!;
    public Label? ProgressTextRatio;
    public float StartFillAmount;
    public float EndFillAmount = 1;
    public float HeadOffsetFillAmount;
    public int Max;
    public int Min;

    private int _current;

    private float Turns => StartFillAmount + (EndFillAmount - StartFillAmount) * GetCurrentRatio();

    public void SetMinMax(int max) => SetMinMax(0, max);

    public void SetMinMax(int min, int max) => (Min, Max) = (min, max);

    public void SetFillAmount(int amount)
    {
        _current = amount;
        FillMask.Fill = GetFillAmount();
        ProgressTextRatio?.Text = $"{_current}/{Max}";
        HeadInner.SetActive(_current != 0 && _current <= Max);
        HeadInner.Position = FillMask.Node.Position + Maths.Direction(180 - 360 * Turns) * FillMask.Node.Size.X / 2;
        HeadInner.Rotation = -360 * Turns;
    }

    public float GetCurrentRatio() => Max == Min ? 0 : (float)(_current - Min) / (Max - Min);

    public float GetFillAmount() => Turns - HeadOffsetFillAmount;
}
