using Newtonsoft.Json.Linq;

namespace ConfigSdk;

// Evaluates all configs once after a fetch. The values stay the same until the game is closed.
public sealed partial class RemoteConfigEngine
{
    private static readonly string[] UserAttributeNamesToLog =
    [
        UserAttributes.ENTERED_EXPERIMENT_NAMES,
        UserAttributes.ENTERED_EXPERIMENT_VARIATIONS,
        UserAttributes.INSTALL_VERSION,
        UserAttributes.APP_VERSION,
        UserAttributes.USER_ID,
        UserAttributes.INSTALL_DATE,
        UserAttributes.COUNTRY,
        UserAttributes.CONFIG_VALUE_SOURCES,
    ];

    /// <summary>The values of the activated configs, by the keys of the configs.</summary>
    public Dictionary<string, ActivatedConfigValue> ActivatedValues { get; } = [];

    public void ActivateConfigDefinitions(bool logsConfigValues) => ActivateConfigDefinitionsExcept([], logsConfigValues);

    /// <summary>Activates all configs. The excluded ones keep their default values.</summary>
    public void ActivateConfigDefinitions(List<string>? keysToKeepAtDefault) =>
        ActivateConfigDefinitionsExcept(keysToKeepAtDefault ?? [], logsConfigValues: true);

    /// <summary>
    /// Returns the keys of the configs in the order of their activation. A config whose rule depends on the experiment of another config
    /// can specify that it is activated later.
    /// </summary>
    public List<string> GetConfigKeysInActivationOrder() =>
        [.. ConfigDefinitionsByKey.OrderBy(entry => GetActivationOrderNumber(entry.Value)).Select(entry => entry.Key)];

    private static int GetActivationOrderNumber(RemoteConfigDefinition definition)
    {
        const string OperatorThatHoldsOrderNumber = "$ne";
        var order = 0;
        foreach (var rule in definition.Rules)
        {
            if (rule.Condition?[UserAttributes.FEATURE_ACTIVATION_ORDER] is not { } operand)
                continue;
            // The service stores the order number in a condition that is always true: an attribute that is 0 must not equal ("$ne") the
            // number.
            var orderText = (operand as JObject)?[OperatorThatHoldsOrderNumber]?.ToString() ?? "0";
            if (int.TryParse(orderText, out var number))
                order = number;
            else
                ConfigLogger.LogAndReportError(ConfigError.ProcessFeatureConditions, $"'{orderText}' is not an order number");
        }
        return order;
    }

    private void ActivateConfigDefinitionsExcept(List<string> keysToKeepAtDefault, bool logsConfigValues)
    {
        ActivatedValues.Clear();
        UpdateListOfUnfetchedConfigKeys();
        ConfigLogger.LogAlways("ActivateFeatures called. Fetched features " + LastFetchReason);
        foreach (var key in GetConfigKeysInActivationOrder())
            ActivateConfigDefinition(key, keepsDefaultValue: keysToKeepAtDefault.Contains(key));
        UserAttributes.SaveAttributes();
        if (logsConfigValues)
            LogConfigValuesAndUserAttributes().FireAndForget();
    }

    private void ActivateConfigDefinition(string key, bool keepsDefaultValue)
    {
        if (keepsDefaultValue)
            ConfigLogger.Log("Remote value skipped for feature: " + key);
        var activated = new ActivatedConfigValue { IsServerValueUnavailable = IsConfigDefinitionNotFetchedYet(key) };
        // The entry must exist before the config is evaluated, because the evaluation sets IsServerValueUnavailable in it if the rules are
        // malformed.
        ActivatedValues[key] = activated;
        activated.Value = keepsDefaultValue
            ? SdkOptions.DefaultConfigDefinitions[key].DefaultValue
            : GetEvaluatedOrDefaultValue(key, saveToDisk: false);
    }

    private async Task LogConfigValuesAndUserAttributes()
    {
        if (!ConfigLogger.IsLoggingEnabled)
            return;
        foreach (var (key, activated) in ActivatedValues.ToArray())
        {
            ConfigLogger.Log($"feature: {key} value: {activated.Value?.ToString(Formatting.None)}");
            await Async.WaitForNextFrame();
        }
        foreach (var name in UserAttributeNamesToLog)
            ConfigLogger.Log($"Predefined Attribute {name} {UserAttributes.GetAttribute(name)?.ToString(Formatting.None)}");
    }
}
