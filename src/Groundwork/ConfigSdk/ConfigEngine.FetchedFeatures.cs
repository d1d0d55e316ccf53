using Newtonsoft.Json.Linq;

namespace ConfigSdk;

// Which of the service's records are here. One that has not come, or cannot be read, does not say that its feature is off.
public sealed partial class ConfigEngine
{
    /// <summary>The service's records by name: as of when we hold each, or 0 if it has yet to come.</summary>
    private readonly Dictionary<string, long> _updateTimesByFeature = [];

    /// <summary>Whether the service has the feature, as far as its answers in this run and before have told.</summary>
    public static bool HasFetchedFeature(string key) => _instance?._updateTimesByFeature.GetValueOrDefault(key) > 0;

    /// <summary>Whether the built-in value is in force only because the service's is missing or cannot be read. It holds for the whole run.</summary>
    public static bool IsFallback(string key) => ActivatedFeatures.GetValueOrDefault(key) is { IsFallback: true };

    /// <summary>Whether the feature can be evaluated, and every value that it may give is of its kind.</summary>
    internal bool CanReadFeature(string key, Feature feature)
    {
        try
        {
            foreach (var rule in feature.Rules)
            {
                if (rule.Condition is not null)
                    TargetingUtilities.EvaluateCondition(Attributes, rule.Condition);
                foreach (var value in (rule.Variations ?? []).Append(rule.Force))
                    Options.ValidateValue?.Invoke(key, value);
            }
            return true;
        }
        catch (Exception failure)
        {
            ConfigLogger.LogAndReport(ConfigError.GetFeatureValueInternal, $"The feature {key} is malformed: ", failure);
            return false;
        }
    }

    private static JToken? MarkAndGetFallbackValue(string key)
    {
        if (ActivatedFeatures.TryGetValue(key, out var activated))
            activated.IsFallback = true;
        return FindDefaultFeature(key)?.DefaultValue;
    }

    private bool IsNotFetchedYet(string key)
    {
        if (!_hasFetchedFeatures)
            return true;
        return _updateTimesByFeature.TryGetValue(key, out var updateTime) && updateTime == 0;
    }

    private void LoadSavedUpdateTimes()
    {
        foreach (var feature in GetSavedFeatureUpdateTimes()?.featureList ?? [])
            _updateTimesByFeature[feature.name] = feature.GetLastUpdateTime();
    }

    private void UpdateUnfetchedFeatures()
    {
        if (_fetchedUpdateTimes?.featureList is not { } listed)
            return;
        foreach (var feature in listed)
            _updateTimesByFeature.TryAdd(feature.name, 0);
        // What is withdrawn before it has come never will.
        foreach (var (name, updateTime) in _updateTimesByFeature)
            if (updateTime == 0 && !listed.Exists(feature => feature.name == name))
                _updateTimesByFeature.Remove(name);
    }

    /// <summary>An answer may lack some of what was asked for, and on its way it may have grown old. That is then asked for again.</summary>
    private void SaveUpdateTimesOfResponse(JObject features)
    {
        UpdateUnfetchedFeatures();
        long? answeredAt = long.TryParse(_serverTimestamp?.ToString(), out var timestamp) ? timestamp : null;
        foreach (var (name, _) in features)
        {
            var changedAt = _fetchedUpdateTimes?.featureList?.Find(feature => feature.name == name)?.GetLastUpdateTime();
            // Min ignores null. The time must not be 0, which stands for a feature that is not fetched yet.
            var updateTime = new[] { changedAt, answeredAt }.Min() ?? 1;
            _updateTimesByFeature[name] = Math.Max(1, updateTime);
        }
    }
}
