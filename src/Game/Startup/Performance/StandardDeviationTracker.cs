/*
 * Updates count, mean and sum of squares with each sample, from which variance and deviation are
 * derived on reading.
 */
namespace RibbonRoom;

/// <summary>Calculates a running mean and standard deviation with Welford's method, without storing the samples.</summary>
public sealed class StandardDeviationTracker
{
    private double _sumOfSquaredDeviations;

    public int SampleCount { get; private set; }
    public double Mean { get; private set; }
    public double Variance => SampleCount < 2 ? 0 : _sumOfSquaredDeviations / SampleCount;
    public double StandardDeviation => Math.Sqrt(Variance);

    public void AddSample(double value)
    {
        SampleCount++;
        var delta = value - Mean;
        Mean += delta / SampleCount;
        // Needs both the old and the new mean: 40 then 60 adds 20 * (60 - 50) = 200, so the
        // variance is 100.
        _sumOfSquaredDeviations += delta * (value - Mean);
    }

    public void Reset() => (SampleCount, Mean, _sumOfSquaredDeviations) = (0, 0, 0);
}
