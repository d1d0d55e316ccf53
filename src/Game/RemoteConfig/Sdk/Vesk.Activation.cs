using Newtonsoft.Json.Linq;

namespace VeskSDK;

// Evaluating every feature once after a fetch, so that its value holds for the whole run.
public sealed partial class Vesk
{
    private static readonly string[] PrintedAttributes =
    [
        VeskAttribute.TEST_ENTERED_NAMES,
        VeskAttribute.TEST_ENTERED_VALUES,
        VeskAttribute.INSTALL_VERSION,
        VeskAttribute.APP_VERSION,
        VeskAttribute.USER_ID,
        VeskAttribute.INSTALL_DATE,
        VeskAttribute.COUNTRY,
        VeskAttribute.FEATURE_VALUE_TRACKERS,
    ];

    /// <summary>The activated value of each key, as its feature's default value.</summary>
    public static Dictionary<string, Feature> FetchedStartupFeatures { get; } = [];

    public void ActivateFeatures(bool printFeatures) => Activate([], printFeatures);

    /// <summary>Activates all features but the named ones, which keep their local defaults.</summary>
    public void ActivateFeatures(List<string>? excludeRemoteValueTestNames) => Activate(excludeRemoteValueTestNames ?? [], true);

    /// <summary>A rule's condition may name the tests entered so far, so rules can ask for their feature to come later.</summary>
    public List<string> ReorderFeaturesBasedOnTargetRules() =>
        [.. Features.OrderBy(entry => OrderOf(entry.Value)).Select(entry => entry.Key)];

    private static int OrderOf(Feature feature)
    {
        var order = 0;
        foreach (var rule in feature.Rules)
        {
            if (rule.Condition?[VeskAttribute.CUSTOM_ORDER] is not { } operand)
                continue;
            var text = (operand as JObject)?["$ne"]?.ToString() ?? "0";
            if (int.TryParse(text, out var number))
                order = number;
            else
                VeskLogger.Report(VeskSDKErrorName.ProcessFeatureConditions, $"'{text}' is no order number");
        }
        return order;
    }

    private void Activate(List<string> excluded, bool print)
    {
        FetchedStartupFeatures.Clear();
        VeskLogger.LogAll("ActivateFeatures called. Fetched features " + FetchedFeatures);
        foreach (var key in ReorderFeaturesBasedOnTargetRules())
        {
            if (excluded.Contains(key))
                VeskLogger.Log("Remote value skipped for feature: " + key);
            var value = excluded.Contains(key) ? Context.StaticFeatures[key].DefaultValue : Evaluate(key, writeDisc: false);
            FetchedStartupFeatures[key] = new() { DefaultValue = value };
        }
        VeskAttribute.SaveAttributes();
        if (print)
            PrintFeaturesAndAttributes().Forget();
    }

    private async Task PrintFeaturesAndAttributes()
    {
        if (!VeskLogger.IsLogEnabled)
            return;
        foreach (var (key, feature) in FetchedStartupFeatures.ToArray())
        {
            VeskLogger.Log($"feature: {key} value: {feature.DefaultValue?.ToString(Formatting.None)}");
            await Async.NextFrame();
        }
        foreach (var name in PrintedAttributes)
            VeskLogger.Log($"Predefined Attribute {name} {Attributes[name]?.ToString(Formatting.None)}");
    }
}
