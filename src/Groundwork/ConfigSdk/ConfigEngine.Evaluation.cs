using Newtonsoft.Json.Linq;

namespace ConfigSdk;

// Evaluates the rules of a feature for the current user.
public sealed partial class ConfigEngine
{
    /// <summary>Returns the feature's value for this user, and the text under which the value is tracked.</summary>
    public (FeatureResult Result, string Tracker) EvaluateFeature(string key, bool saveToDisk = true)
    {
        if (!Features.TryGetValue(key, out var feature))
            return (new(Value: null, ConfigUtils.FeatureSourceUnknown), "");
        foreach (var rule in feature.Rules)
        {
            var isMatching = rule.Condition is null || TargetingUtilities.EvaluateCondition(Attributes, rule.Condition);
            if (!isMatching)
                continue;
            var (result, trackerName) = EvaluateRule(rule, key);
            if (result is not null)
                return (result, ReportSourceChangeAndGetTracker(result, key, trackerName, saveToDisk));
        }
        var defaultValue = Options.DefaultFeatures.GetValueOrDefault(key)?.DefaultValue;
        var defaultResult = new FeatureResult(defaultValue, ConfigUtils.FeatureSourceDefaultValue);
        return (defaultResult, ReportSourceChangeAndGetTracker(defaultResult, key, "local", saveToDisk));
    }

    /// <summary>Returns the value that the rule gives to this user, and the name under which it is tracked. The result is null if the rule gives no value.</summary>
    private (FeatureResult? Result, string? TrackerName) EvaluateRule(FeatureRule rule, string key)
    {
        var hasForcedValue = rule.Force is { Type: not JTokenType.Null };
        if (hasForcedValue)
        {
            if (!IsUserCoveredByRule(rule, key))
                return default;
            var forcedResult = new FeatureResult(rule.Force, ConfigUtils.FeatureSourceForce) { Description = rule.Description };
            return (forcedResult, rule.Description);
        }
        if (rule.Variations is null)
            return default;

        var experiment = new Experiment
        {
            Key = rule.Key ?? key,
            Variations = rule.Variations,
            Coverage = rule.Coverage,
            Weights = rule.Weights,
            HashAttribute = rule.HashAttribute,
            Namespace = rule.Namespace,
        };
        string? testName = null;
        var outcome = RunExperimentAndNotify(experiment, detail => testName = detail.ExperimentName);
        if (!outcome.IsInExperiment)
            return default;
        var experimentResult = new FeatureResult(outcome.Value, ConfigUtils.FeatureSourceExperiment)
        {
            Experiment = experiment,
            ExperimentResult = outcome,
        };
        return (experimentResult, testName);
    }

    public string GetHashAttributeValue(string attributeName) => Attributes[attributeName]?.ToString() ?? "";

    private bool IsUserCoveredByRule(FeatureRule rule, string key)
    {
        if (rule.Coverage >= 1)
            return true;
        var user = GetHashAttributeValue(rule.HashAttribute);
        return user != "" && TargetingUtilities.GetHashPosition(user + key) <= rule.Coverage;
    }

    /// <summary>
    /// Reports if a feature's value comes from another source than before. The last source is saved, so each change is only reported once.
    /// </summary>
    private string ReportSourceChangeAndGetTracker(FeatureResult result, string key, string? tracker, bool saveToDisk)
    {
        if (Options.ForcedValueTrackingCallback is not { } report)
            return "";
        var attribute = UserAttributes.FEATURE_VALUE_PREFIX + key;
        if (!string.IsNullOrWhiteSpace(tracker) && Attributes[attribute]?.ToString() != tracker)
        {
            UserAttributes.SetAttribute(attribute, tracker, saveToDisk);
            report(new(key, tracker, result.Source));
        }
        return result.ExperimentResult is { } outcome ? $"{key}_{tracker}_{outcome.VariationId}" : $"{key}_{tracker}";
    }
}
