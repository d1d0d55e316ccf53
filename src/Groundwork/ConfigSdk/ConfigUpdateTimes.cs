namespace ConfigSdk;

/// <summary>The times at which the service's features were last changed.</summary>
public class ConfigUpdateTimes
{
    public List<ConfigKeyWithUpdateTime>? featureList;
    public long lastTimestamp;
    public string? appVersion;
}

public class ConfigKeyWithUpdateTime
{
    public string name = "";
    public long lastUpdated;
    public long updatedAt;

    public long GetLastUpdateTimeMs() => Math.Max(lastUpdated, updatedAt);
}
