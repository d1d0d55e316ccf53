using Newtonsoft.Json.Linq;

namespace ConfigSdk;

// Reads the values of features.
public sealed partial class ConfigEngine
{
    private readonly List<string> _featureValueTrackers = [];

    public static bool HasFeature(string key) => FindDefaultFeature(key) is not null;

    public static Feature? FindDefaultFeature(string key) => _instance?.Options.DefaultFeatures.GetValueOrDefault(key);

    /// <summary>
    /// Returns the activated value. It is converted only once, so all callers share the object. If <paramref name="evaluateAgain"/> is
    /// true, the rules are evaluated again instead.
    /// </summary>
    public static T? GetFeatureValue<T>(string key, bool evaluateAgain, bool saveToDisk)
    {
        if (_instance is null || !HasFeature(key))
            return default;
        if (evaluateAgain || !ActivatedFeatures.TryGetValue(key, out var activated))
            return ConvertValue<T>(key, _instance.GetEvaluatedOrDefaultValue(key, saveToDisk));
        if (activated.ConvertedValue is T converted)
            return converted;

        var value = ConvertValue<T>(key, activated.DefaultValue);
        activated.ConvertedValue ??= value;
        return value;
    }

    // Converts a value. If a delivered value is malformed, only this feature falls back to its default value.
    private static T? ConvertValue<T>(string key, JToken? value)
    {
        try
        {
            var fillMissingValues = _instance?.Options.FillMissingValues;
            if (value != null && fillMissingValues != null)
                value = fillMissingValues(key, value);
            return ConfigJson.Convert<T>(value);
        }
        catch (Exception failure) when (ConfigJson.IsMalformedJsonError(failure))
        {
            var name = typeof(T).IsValueType ? ConfigError.GetFeatureValueInternalStruct : ConfigError.GetFeatureValueInternal;
            ConfigLogger.LogAndReport(name, $"The feature {key} is malformed: ", failure);
            return ConfigJson.Convert<T>(MarkFeatureAndGetFallbackValue(key));
        }
    }

    /// <summary>
    /// Returns the value from the feature's rules. Returns the default value if the rules give no value or cannot be evaluated.
    /// </summary>
    private JToken? GetEvaluatedOrDefaultValue(string key, bool saveToDisk)
    {
        try
        {
            var (result, tracker) = EvaluateFeature(key, saveToDisk);
            if (result.HasValue)
            {
                SaveFeatureValueTracker(tracker, saveToDisk);
                return result.Value;
            }
        }
        catch (Exception failure)
        {
            ConfigLogger.LogAndReport(ConfigError.GetFeatureValueInternal, $"The rules of {key} are malformed: ", failure);
            return MarkFeatureAndGetFallbackValue(key);
        }
        return Options.DefaultFeatures[key].DefaultValue;
    }

    private void SaveFeatureValueTracker(string tracker, bool saveToDisk)
    {
        if (_featureValueTrackers.Contains(tracker))
            return;
        _featureValueTrackers.Add(tracker);
        UserAttributes.SetAttribute(UserAttributes.FEATURE_VALUE_TRACKERS, new JArray(_featureValueTrackers), saveToDisk);
    }
}
