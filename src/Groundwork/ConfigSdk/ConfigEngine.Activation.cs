using Newtonsoft.Json.Linq;

namespace ConfigSdk;

// Evaluating every feature once after a fetch, so that its value holds for the whole run.
public sealed partial class ConfigEngine
{
    private static readonly string[] PrintedAttributes =
    [
        UserAttributes.TEST_ENTERED_NAMES,
        UserAttributes.TEST_ENTERED_VALUES,
        UserAttributes.INSTALL_VERSION,
        UserAttributes.APP_VERSION,
        UserAttributes.USER_ID,
        UserAttributes.INSTALL_DATE,
        UserAttributes.COUNTRY,
        UserAttributes.FEATURE_VALUE_TRACKERS,
    ];

    /// <summary>The activated value of each key, as its feature's default value.</summary>
    public static Dictionary<string, Feature> FetchedStartupFeatures { get; } = [];

    public void ActivateFeatures(bool printFeatures) => Activate([], printFeatures);

    /// <summary>Activates all features but the named ones, which keep their local defaults.</summary>
    public void ActivateFeatures(List<string>? excludeRemoteValueTestNames) => Activate(excludeRemoteValueTestNames ?? [], print: true);

    /// <summary>A rule's condition may name the tests entered so far, so rules can ask for their feature to come later.</summary>
    public List<string> ReorderFeaturesBasedOnTargetRules() =>
        [.. Features.OrderBy(entry => OrderOf(entry.Value)).Select(entry => entry.Key)];

    private static int OrderOf(Feature feature)
    {
        var order = 0;
        foreach (var rule in feature.Rules)
        {
            if (rule.Condition?[UserAttributes.CUSTOM_ORDER] is not { } operand)
                continue;
            var text = (operand as JObject)?["$ne"]?.ToString() ?? "0";
            if (int.TryParse(text, out var number))
                order = number;
            else
                ConfigLogger.Report(ConfigError.ProcessFeatureConditions, $"'{text}' is no order number");
        }
        return order;
    }

    private void Activate(List<string> excluded, bool print)
    {
        FetchedStartupFeatures.Clear();
        NoteListed();
        ConfigLogger.LogToAll("ActivateFeatures called. Fetched features " + FetchedFeatures);
        foreach (var key in ReorderFeaturesBasedOnTargetRules())
        {
            if (excluded.Contains(key))
                ConfigLogger.Log("Remote value skipped for feature: " + key);
            var activated = FetchedStartupFeatures[key] = new() { IsStandIn = IsMissing(key) };
            activated.DefaultValue = excluded.Contains(key) ? Context.StaticFeatures[key].DefaultValue : Evaluate(key, writeDisc: false);
        }
        UserAttributes.SaveAttributes();
        if (print)
            PrintFeaturesAndAttributes().Forget();
    }

    private async Task PrintFeaturesAndAttributes()
    {
        if (!ConfigLogger.IsLogEnabled)
            return;
        foreach (var (key, feature) in FetchedStartupFeatures.ToArray())
        {
            ConfigLogger.Log($"feature: {key} value: {feature.DefaultValue?.ToString(Formatting.None)}");
            await Async.NextFrame();
        }
        foreach (var name in PrintedAttributes)
            ConfigLogger.Log($"Predefined Attribute {name} {Attributes[name]?.ToString(Formatting.None)}");
    }
}
