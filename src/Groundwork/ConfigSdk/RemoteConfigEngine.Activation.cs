using Newtonsoft.Json.Linq;

namespace ConfigSdk;

// Evaluates all features once after a fetch. The values stay the same until the game is closed.
public sealed partial class RemoteConfigEngine
{
    private static readonly string[] AttributeNamesToLog =
    [
        UserAttributes.ENTERED_EXPERIMENT_NAMES,
        UserAttributes.ENTERED_EXPERIMENT_VARIATIONS,
        UserAttributes.INSTALL_VERSION,
        UserAttributes.APP_VERSION,
        UserAttributes.USER_ID,
        UserAttributes.INSTALL_DATE,
        UserAttributes.COUNTRY,
        UserAttributes.FEATURE_VALUE_TRACKERS,
    ];

    /// <summary>The activated features. Each contains its activated value as the default value.</summary>
    public static Dictionary<string, RemoteConfigDefinition> ActivatedFeatures { get; } = [];

    public void ActivateFeatures(bool logFeatures) => ActivateFeaturesExcept([], logFeatures);

    /// <summary>Activates all features. The excluded ones keep their default values.</summary>
    public void ActivateFeatures(List<string>? excludedKeys) => ActivateFeaturesExcept(excludedKeys ?? [], logFeatures: true);

    /// <summary>
    /// Returns the keys of the features in the order of their activation. A feature whose rule depends on the experiment of another feature
    /// can specify that it is activated later.
    /// </summary>
    public List<string> GetKeysInActivationOrder() =>
        [.. FeaturesByKey.OrderBy(entry => GetActivationPriority(entry.Value)).Select(entry => entry.Key)];

    private static int GetActivationPriority(RemoteConfigDefinition feature)
    {
        var order = 0;
        foreach (var rule in feature.Rules)
        {
            if (rule.Condition?[UserAttributes.FEATURE_ACTIVATION_ORDER] is not { } operand)
                continue;
            // The service stores the order number in a condition that is always true: an attribute that is 0 must not equal ("$ne") the
            // number.
            var orderText = (operand as JObject)?["$ne"]?.ToString() ?? "0";
            if (int.TryParse(orderText, out var number))
                order = number;
            else
                ConfigLogger.LogAndReportError(ConfigError.ProcessFeatureConditions, $"'{orderText}' is not an order number");
        }
        return order;
    }

    private void ActivateFeaturesExcept(List<string> excludedKeys, bool logFeatures)
    {
        ActivatedFeatures.Clear();
        UpdateListOfUnfetchedFeatures();
        ConfigLogger.LogAlways("ActivateFeatures called. Fetched features " + LastFetchReason);
        foreach (var key in GetKeysInActivationOrder())
            ActivateFeature(key, isExcluded: excludedKeys.Contains(key));
        UserAttributes.SaveAttributes();
        if (logFeatures)
            LogFeaturesAndAttributes().FireAndForget();
    }

    private void ActivateFeature(string key, bool isExcluded)
    {
        if (isExcluded)
            ConfigLogger.Log("Remote value skipped for feature: " + key);
        var activated = new RemoteConfigDefinition { IsDefaultUsedAsFallback = IsFeatureNotFetchedYet(key) };
        // The entry must exist before the feature is evaluated, because the evaluation marks it as a fallback if the rules are
        // malformed.
        ActivatedFeatures[key] = activated;
        activated.DefaultValue = isExcluded
            ? SdkOptions.DefaultFeatures[key].DefaultValue
            : GetEvaluatedOrDefaultValue(key, saveToDisk: false);
    }

    private async Task LogFeaturesAndAttributes()
    {
        if (!ConfigLogger.IsLoggingEnabled)
            return;
        foreach (var (key, feature) in ActivatedFeatures.ToArray())
        {
            ConfigLogger.Log($"feature: {key} value: {feature.DefaultValue?.ToString(Formatting.None)}");
            await Async.WaitForNextFrame();
        }
        foreach (var name in AttributeNamesToLog)
            ConfigLogger.Log($"Predefined Attribute {name} {UserAttributeValues[name]?.ToString(Formatting.None)}");
    }
}
