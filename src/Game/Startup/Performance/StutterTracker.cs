namespace RibbonRoom;

/// <summary>Counts sudden drops of the frame rate, for each of several sizes of drop.</summary>
public sealed class StutterTracker
{
    private readonly Dictionary<float, StutterThresholdData> _thresholdData = [];
    private readonly List<float> _sortedThresholds;
    private float? _previousFps;

    public StutterTracker()
        : this([10, 15]) { }

    public StutterTracker(float[]? thresholds)
    {
        if (thresholds is null or [])
            throw new ArgumentException("At least one threshold must be provided", nameof(thresholds));
        foreach (var threshold in thresholds)
        {
            if (threshold <= 0)
                throw new ArgumentException($"Threshold must be positive: {threshold}", nameof(thresholds));
            _thresholdData[threshold] = new StutterThresholdData(threshold);
        }
        _sortedThresholds = [.. _thresholdData.Keys.OrderDescending()];
    }

    public float MaxFpsDrop { get; private set; }

    /// <summary>Returns the largest threshold that the drop from the previous sample reached, if any.</summary>
    public float? AddSample(float currentFps)
    {
        if (currentFps < 0)
            throw new ArgumentException("FPS cannot be negative", nameof(currentFps));
        var change = _previousFps - currentFps;
        _previousFps = currentFps;
        if (change is not { } drop)
            return null;

        MaxFpsDrop = Math.Max(MaxFpsDrop, drop);
        float? largest = null;
        foreach (var threshold in _sortedThresholds)
            if (_thresholdData[threshold].Record(drop))
                largest ??= threshold;
        return largest;
    }

    public int GetStutterCount(float threshold) => _thresholdData.GetValueOrDefault(threshold)?.Count ?? 0;

    public IReadOnlyDictionary<float, StutterThresholdData> GetStutterThresholdData() => _thresholdData;

    public void Reset()
    {
        (_previousFps, MaxFpsDrop) = (null, 0);
        foreach (var threshold in _sortedThresholds)
            _thresholdData[threshold] = new StutterThresholdData(threshold);
    }

    /// <summary>The drops that reached one threshold.</summary>
    public sealed class StutterThresholdData(float threshold)
    {
        public int Count { get; private set; }
        public int CurrentConsecutive { get; private set; }
        public int MaxConsecutive { get; private set; }

        internal bool Record(float drop)
        {
            if (drop < threshold)
            {
                CurrentConsecutive = 0;
                return false;
            }
            Count++;
            MaxConsecutive = Math.Max(MaxConsecutive, ++CurrentConsecutive);
            return true;
        }
    }
}
