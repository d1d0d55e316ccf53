using Newtonsoft.Json.Linq;

namespace ConfigSdk;

// Typed reads.
public sealed partial class ConfigEngine
{
    private readonly List<string> _featureValueTrackers = [];

    public static bool HasFeature(string key) => GetDefaultFeatureValue(key) is not null;

    public static Feature? GetDefaultFeatureValue(string key) => _instance?.Context.StaticFeatures.GetValueOrDefault(key);

    /// <summary>The activated value, converted once and then shared by all readers; or, when asked for, a fresh evaluation.</summary>
    public static T? GetFeatureValueInternal<T>(string key, bool calculateFeatureValues, bool writeDisc)
    {
        if (_instance is null || !HasFeature(key))
            return default;
        if (calculateFeatureValues || !FetchedStartupFeatures.TryGetValue(key, out var activated))
            return ConvertValue<T>(key, _instance.Evaluate(key, writeDisc));
        if (activated.CacheValue is T converted)
            return converted;

        var value = ConvertValue<T>(key, activated.DefaultValue);
        activated.CacheValue ??= value;
        return value;
    }

    // What the service sends is outside input: one malformed feature falls back to its default and leaves the others alone.
    private static T? ConvertValue<T>(string key, JToken? value)
    {
        try
        {
            return ConfigJson.Convert<T>(value != null && _instance?.Context.Completion is { } complete ? complete(key, value) : value);
        }
        catch (Exception failure) when (ConfigJson.IsMalformed(failure))
        {
            var name = typeof(T).IsValueType ? ConfigError.GetFeatureValueInternalStruct : ConfigError.GetFeatureValueInternal;
            ConfigLogger.Report(name, $"The feature {key} is malformed: ", failure);
            return ConfigJson.Convert<T>(StandIn(key));
        }
    }

    /// <summary>The value that the rules give, or the local default when that is off or the rules cannot be evaluated.</summary>
    private JToken? Evaluate(string key, bool writeDisc)
    {
        try
        {
            var (result, tracker) = EvalFeature(key, writeDisc);
            if (result.On)
            {
                RememberTracker(tracker, writeDisc);
                return result.Value;
            }
        }
        catch (Exception failure)
        {
            ConfigLogger.Report(ConfigError.GetFeatureValueInternal, $"The rules of {key} are malformed: ", failure);
            return StandIn(key);
        }
        return Context.StaticFeatures[key].DefaultValue;
    }

    private void RememberTracker(string tracker, bool writeDisc)
    {
        if (_featureValueTrackers.Contains(tracker))
            return;
        _featureValueTrackers.Add(tracker);
        UserAttributes.SetAttribute(UserAttributes.FEATURE_VALUE_TRACKERS, new JArray(_featureValueTrackers), writeDisc);
    }
}
