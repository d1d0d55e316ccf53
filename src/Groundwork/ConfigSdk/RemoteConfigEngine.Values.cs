using Newtonsoft.Json.Linq;

namespace ConfigSdk;

public sealed partial class RemoteConfigEngine
{
    public bool IsKnownConfigKey(string key) => SdkOptions.DefaultConfigDefinitions.ContainsKey(key);

    /// <summary>
    /// Returns the activated value, an object that all callers share. If <paramref name="evaluateAgain"/> is true, the rules are evaluated
    /// again instead.
    /// </summary>
    public T? GetConfigValue<T>(string key, bool evaluateAgain, bool saveToDisk)
    {
        if (!IsKnownConfigKey(key))
            return default;
        if (evaluateAgain || !ActivatedValues.TryGetValue(key, out var activated))
            return ConvertValue<T>(key, GetEvaluatedOrDefaultValue(key, saveToDisk));
        if (activated.ConvertedValue is T converted)
            return converted;

        var value = ConvertValue<T>(key, activated.Value);
        var isCachedAsOtherType = activated.ConvertedValue is not null;
        if (!isCachedAsOtherType)
            activated.ConvertedValue = value;
        return value;
    }

    // Converts a value. If the value from the service is malformed, only this config falls back to its default value.
    private T? ConvertValue<T>(string key, JToken? value)
    {
        try
        {
            if (value != null && SdkOptions.FillMissingValues is { } fillMissingValues)
                value = fillMissingValues(key, value);
            return ConfigJsonConverter.Convert<T>(value);
        }
        catch (Exception failure) when (ConfigJsonConverter.IsMalformedJsonError(failure))
        {
            var name = typeof(T).IsValueType ? ConfigError.GetFeatureValueInternalStruct : ConfigError.GetFeatureValueInternal;
            ConfigLogger.LogAndReportError(name, $"The feature {key} is malformed: ", failure);
            return ConfigJsonConverter.Convert<T>(MarkServerValueUnavailableAndGetDefault(key));
        }
    }

    /// <summary>
    /// Returns the value from the config's rules, or the default value if there is none or the rules are malformed. The user enters the
    /// experiment that determines the value.
    /// </summary>
    private JToken? GetEvaluatedOrDefaultValue(string key, bool saveToDisk)
    {
        try
        {
            var evaluation = EvaluateConfigDefinition(key);
            var valueSource = _outcomeRecorder.RecordAndGetValueSource(key, evaluation, SdkOptions, saveToDisk);
            if (evaluation.Result.HasValue)
            {
                _outcomeRecorder.SaveConfigValueSource(valueSource, saveToDisk);
                return evaluation.Result.Value;
            }
        }
        catch (Exception failure)
        {
            ConfigLogger.LogAndReportError(ConfigError.GetFeatureValueInternal, $"The rules of {key} are malformed: ", failure);
            return MarkServerValueUnavailableAndGetDefault(key);
        }
        return SdkOptions.DefaultConfigDefinitions[key].DefaultValue;
    }
}
