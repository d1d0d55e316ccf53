namespace ConfigSdk;

/// <summary>The times at which the service's configs were last changed.</summary>
public class ConfigUpdateTimes
{
    public List<ConfigKeyWithUpdateTime>? featureList;
    public long lastTimestamp;
    public string? appVersion;

    /// <summary>Returns the names of all configs that are new or have changed, or null if there are no update times to compare.</summary>
    public static List<string>? GetChangedConfigKeys(ConfigUpdateTimes? saved, ConfigUpdateTimes? fetched)
    {
        if (saved?.featureList is not { } savedFeatures || fetched?.featureList is not { } fetchedFeatures)
            return null;
        return [.. fetchedFeatures.Where(HasChanged).Select(feature => feature.name)];

        bool HasChanged(ConfigKeyWithUpdateTime feature)
        {
            var savedFeature = savedFeatures.Find(other => other.name == feature.name);
            return savedFeature is null || savedFeature.GetLastUpdateTimeMs() < feature.GetLastUpdateTimeMs();
        }
    }
}

public class ConfigKeyWithUpdateTime
{
    public string name = "";
    public long lastUpdated;
    public long updatedAt;

    public long GetLastUpdateTimeMs() => Math.Max(lastUpdated, updatedAt);
}
