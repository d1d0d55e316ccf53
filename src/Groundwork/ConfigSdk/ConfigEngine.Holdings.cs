using Newtonsoft.Json.Linq;

namespace ConfigSdk;

// Which of the service's records are here. One that has not come, or cannot be read, does not say that its feature is off.
public sealed partial class ConfigEngine
{
    /// <summary>The service's records by name: as of when we hold each, or 0 if it has yet to come.</summary>
    private readonly Dictionary<string, long> _heldAsOf = [];

    /// <summary>Whether the service has the feature, as far as its answers in this run and before have told.</summary>
    public static bool IsDelivered(string key) => _instance?._heldAsOf.GetValueOrDefault(key) > 0;

    /// <summary>Whether the built-in value is in force only because the service's is missing or cannot be read. It holds for the whole run.</summary>
    public static bool IsStandIn(string key) => FetchedStartupFeatures.GetValueOrDefault(key) is { IsStandIn: true };

    /// <summary>Whether the feature can be evaluated, and every value that it may give is of its kind.</summary>
    internal bool IsReadable(string key, Feature feature)
    {
        try
        {
            foreach (var rule in feature.Rules)
            {
                if (rule.Condition is not null)
                    Utilities.EvalCondition(Attributes, rule.Condition);
                foreach (var value in (rule.Variations ?? []).Append(rule.Force))
                    Context.Read?.Invoke(key, value);
            }
            return true;
        }
        catch (Exception failure)
        {
            ConfigLogger.Report(ConfigError.GetFeatureValueInternal, $"The feature {key} is malformed: ", failure);
            return false;
        }
    }

    private static JToken? StandIn(string key)
    {
        if (FetchedStartupFeatures.TryGetValue(key, out var activated))
            activated.IsStandIn = true;
        return GetDefaultFeatureValue(key)?.DefaultValue;
    }

    private bool IsMissing(string key) => !_holdsFetchedFeatures || (_heldAsOf.TryGetValue(key, out var asOf) && asOf == 0);

    private void NoteCached()
    {
        foreach (var feature in GetSavedFeatureUpdateTime()?.featureList ?? [])
            _heldAsOf[feature.name] = feature.GetLastUpdateTime();
    }

    private void NoteListed()
    {
        if (_fetchedFeatureUpdateTime?.featureList is not { } listed)
            return;
        foreach (var feature in listed)
            _heldAsOf.TryAdd(feature.name, 0);
        // What is withdrawn before it has come never will.
        foreach (var (name, asOf) in _heldAsOf)
            if (asOf == 0 && !listed.Exists(feature => feature.name == name))
                _heldAsOf.Remove(name);
    }

    /// <summary>An answer may lack some of what was asked for, and on its way it may have grown old. That is then asked for again.</summary>
    private void NoteAnswer(JObject features)
    {
        NoteListed();
        long? answeredAt = long.TryParse(_lastUpdatedJ?.ToString(), out var stamp) ? stamp : null;
        foreach (var (name, _) in features)
        {
            var changedAt = _fetchedFeatureUpdateTime?.featureList?.Find(feature => feature.name == name)?.GetLastUpdateTime();
            _heldAsOf[name] = Math.Max(1, new[] { changedAt, answeredAt }.Min() ?? 1);
        }
    }
}
