namespace RibbonRoom;

/// <summary>Calculates a running mean and standard deviation with Welford's method, without storing the samples.</summary>
public sealed class StandardDeviationTracker
{
    private double _squaredDeviations;

    public int Count { get; private set; }
    public double Mean { get; private set; }
    public double Variance => Count < 2 ? 0 : _squaredDeviations / Count;
    public double StandardDeviation => Math.Sqrt(Variance);

    public void AddSample(double value)
    {
        Count++;
        var delta = value - Mean;
        Mean += delta / Count;
        _squaredDeviations += delta * (value - Mean);
    }

    public void Reset() => (Count, Mean, _squaredDeviations) = (0, 0, 0);
}
