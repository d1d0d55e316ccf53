namespace ConfigSdk;

/// <summary>When each feature last changed on the service.</summary>
public class FeatureUpdateTimes
{
    public List<FeatureUpdateTimeItem>? featureList;
    public long lastTimestamp;
    public string? appVersion;
}

/// <summary>When one feature last changed.</summary>
public class FeatureUpdateTimeItem
{
    public string name = "";
    public long lastUpdated;
    public long updatedAt;

    public long GetLastUpdateTime() => Math.Max(lastUpdated, updatedAt);
}
