/*
 * Compares each frame rate sample with the one before it and passes the drop to one counter per
 * threshold. A counter keeps the total, the current streak and the longest streak of drops that
 * reached its threshold. Samples must arrive in the order of time, and Reset forgets the last one.
 */
namespace RibbonRoom;

/// <summary>Counts stutters, which are sudden drops of the frame rate.</summary>
public sealed class StutterTracker
{
    private readonly Dictionary<float, StutterCounts> _stutterCountsByThreshold = [];
    private readonly List<float> _thresholdsInDescendingOrder;
    private float? _previousFps;

    public StutterTracker()
        : this([10, 15]) { }

    public StutterTracker(float[]? thresholds)
    {
        if (thresholds is null or [])
            throw new ArgumentException("At least one threshold must be provided", nameof(thresholds));
        foreach (var threshold in thresholds)
        {
            // A threshold of 0 would count a steady frame rate as a stutter, because its drop of 0
            // would reach it.
            if (threshold <= 0)
                throw new ArgumentException($"Threshold must be positive: {threshold}", nameof(thresholds));
            // A repeated threshold overwrites its own entry, so the sorted list built from the
            // keys has no duplicates.
            _stutterCountsByThreshold[threshold] = new StutterCounts(threshold);
        }
        _thresholdsInDescendingOrder = [.. _stutterCountsByThreshold.Keys.OrderDescending()];
    }

    public float MaxFpsDrop { get; private set; }

    /// <summary>If the frame rate has dropped, returns the largest threshold that the drop has reached, otherwise null.</summary>
    public float? AddSampleAndFindReachedThreshold(float currentFps)
    {
        if (currentFps < 0)
            throw new ArgumentException("FPS cannot be negative", nameof(currentFps));
        var previousFps = _previousFps;
        _previousFps = currentFps;
        if (previousFps == null)
            return null;

        var drop = previousFps.Value - currentFps;
        // A rising frame rate gives a negative drop, which leaves the maximum unchanged.
        MaxFpsDrop = Math.Max(MaxFpsDrop, drop);
        float? largestReached = null;
        // Runs through all thresholds even after a hit, since each counter must either count the
        // drop or end its streak. With 10 and 15, a fall from 60 to 48 counts only for 10, and one
        // from 60 to 40 counts for both and returns 15.
        foreach (var threshold in _thresholdsInDescendingOrder)
        {
            var isReached = _stutterCountsByThreshold[threshold].CountStutterIfThresholdReached(drop);
            if (isReached)
                largestReached ??= threshold;
        }
        return largestReached;
    }

    public int GetStutterCount(float threshold) => _stutterCountsByThreshold.GetValueOrDefault(threshold)?.StutterCount ?? 0;

    public IReadOnlyDictionary<float, StutterCounts> GetStutterCountsByThreshold() => _stutterCountsByThreshold;

    public void Reset()
    {
        // The next sample then only sets the starting point and can't count as a drop.
        _previousFps = null;
        MaxFpsDrop = 0;
        foreach (var threshold in _thresholdsInDescendingOrder)
            _stutterCountsByThreshold[threshold] = new StutterCounts(threshold);
    }

    /// <summary>Counts the drops that reached one threshold.</summary>
    public sealed class StutterCounts(float threshold)
    {
        public int StutterCount { get; private set; }
        public int ConsecutiveStutterCount { get; private set; }
        public int MaxConsecutiveStutterCount { get; private set; }

        internal bool CountStutterIfThresholdReached(float fpsDrop)
        {
            if (fpsDrop < threshold)
            {
                ConsecutiveStutterCount = 0;
                return false;
            }
            StutterCount++;
            ConsecutiveStutterCount++;
            MaxConsecutiveStutterCount = Math.Max(MaxConsecutiveStutterCount, ConsecutiveStutterCount);
            return true;
        }
    }
}
