namespace ConfigSdk;

/// <summary>The times at which the service's features were last changed.</summary>
public class FeatureUpdateTimes
{
    public List<SingleFeatureUpdateTime>? featureList;
    public long lastTimestamp;
    public string? appVersion;
}

public class SingleFeatureUpdateTime
{
    public string name = "";
    public long lastUpdated;
    public long updatedAt;

    public long GetLastUpdateTime() => Math.Max(lastUpdated, updatedAt);
}
