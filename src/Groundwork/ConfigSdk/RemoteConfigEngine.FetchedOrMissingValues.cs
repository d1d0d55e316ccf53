using Newtonsoft.Json.Linq;

namespace ConfigSdk;

// Tracks which configs have been fetched. If a config is missing or cannot be read, that doesn't mean that it is disabled.
public sealed partial class RemoteConfigEngine
{
    /// <summary>The service's configs with the update time of the fetched version, or 0 if a config is not fetched yet.</summary>
    private readonly Dictionary<string, long> _updateTimesByConfigKey = [];

    /// <summary>True if the config has been fetched in this or an earlier session.</summary>
    private bool HasFetchedConfigDefinition(string key) => _updateTimesByConfigKey.GetValueOrDefault(key) > 0;

    /// <summary>True if the default value is only used because the service's value is missing or cannot be read.</summary>
    public bool IsServerValueUnavailable(string key) => ActivatedValues.GetValueOrDefault(key) is { IsServerValueUnavailable: true };

    /// <summary>True if the config's rules can be evaluated and all their values are valid.</summary>
    internal bool AreConfigRulesAndValuesValid(string key, RemoteConfigDefinition definition)
    {
        try
        {
            foreach (var rule in definition.Rules)
            {
                if (rule.Condition is not null)
                    ThrowIfConditionIsMalformed(rule.Condition);
                foreach (var value in (rule.Variations ?? []).Append(rule.Force))
                    SdkOptions.ThrowIfValueIsInvalid?.Invoke(key, value);
            }
            return true;
        }
        catch (Exception failure)
        {
            ConfigLogger.LogAndReportError(ConfigError.GetFeatureValueInternal, $"The feature {key} is malformed: ", failure);
            return false;
        }
    }

    private void ThrowIfConditionIsMalformed(JObject condition) => ConfigRuleEvaluator.MeetsCondition(_userAttributeValues, condition);

    private JToken? MarkServerValueUnavailableAndGetDefault(string key)
    {
        if (ActivatedValues.TryGetValue(key, out var activated))
            activated.IsServerValueUnavailable = true;
        return SdkOptions.DefaultConfigDefinitions[key].DefaultValue;
    }

    private bool IsConfigDefinitionNotFetchedYet(string key)
    {
        if (!_hasFetchedOrCachedConfigDefinitions)
            return true;
        return _updateTimesByConfigKey.TryGetValue(key, out var updateTime) && updateTime == 0;
    }

    private void LoadSavedConfigUpdateTimes()
    {
        foreach (var feature in GetSavedConfigUpdateTimes()?.featureList ?? [])
            _updateTimesByConfigKey[feature.name] = feature.GetLastUpdateTimeMs();
    }

    private void UpdateListOfUnfetchedConfigKeys()
    {
        if (_fetchedConfigUpdateTimes?.featureList is not { } listed)
            return;
        foreach (var feature in listed)
            _updateTimesByConfigKey.TryAdd(feature.name, 0);
        // If the service removes a config before it was fetched, there is no need to wait for it.
        foreach (var (name, updateTime) in _updateTimesByConfigKey)
            if (updateTime == 0 && !listed.Exists(feature => feature.name == name))
                _updateTimesByConfigKey.Remove(name);
    }

    /// <summary>
    /// Saves the update times of the configs in a response. Configs that are missing or outdated in the response are fetched again next
    /// time.
    /// </summary>
    private void SetConfigUpdateTimesFromResponse(JObject features)
    {
        UpdateListOfUnfetchedConfigKeys();
        long? answeredAt = long.TryParse(_serverTimestamp?.ToString(), out var timestamp) ? timestamp : null;
        foreach (var (name, _) in features)
        {
            var changedAt = _fetchedConfigUpdateTimes?.featureList?.Find(feature => feature.name == name)?.GetLastUpdateTimeMs();
            // Uses the time of the config's last change or the time of the response, whichever is earlier (Min ignores null). The result
            // must not be 0, which stands for a config that is not fetched yet.
            var updateTime = new[] { changedAt, answeredAt }.Min() ?? 1;
            _updateTimesByConfigKey[name] = Math.Max(1, updateTime);
        }
    }
}
