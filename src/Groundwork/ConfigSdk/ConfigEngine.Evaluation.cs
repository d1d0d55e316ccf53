using Newtonsoft.Json.Linq;

namespace ConfigSdk;

// Walking a feature's rules against the user's attributes.
public sealed partial class ConfigEngine
{
    /// <summary>The feature's value for this user, and the text under which that value is tracked.</summary>
    public (FeatureResult Result, string Tracker) EvaluateFeature(string key, bool saveToDisk = true)
    {
        if (!Features.TryGetValue(key, out var feature))
            return (new(Value: null, ConfigUtils.FeatureSourceUnknown), "");
        foreach (var rule in feature.Rules)
        {
            if (rule.Condition is not null && !TargetingUtilities.EvaluateCondition(Attributes, rule.Condition))
                continue;
            if (rule.Force is { Type: not JTokenType.Null })
            {
                if (!IsUserCovered(rule, key))
                    continue;
                return Tracked(new(rule.Force, ConfigUtils.FeatureSourceForce) { Description = rule.Description }, rule.Description);
            }
            if (rule.Variations is null)
                continue;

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
            var outcome = RunExperimentAndNotify(experiment, detail => testName = detail.TestName);
            if (!outcome.IsInExperiment)
                continue;
            var result = new FeatureResult(outcome.Value, ConfigUtils.FeatureSourceExperiment);
            return Tracked(result with { Experiment = experiment, ExperimentResult = outcome }, testName);
        }
        return Tracked(new(Options.DefaultFeatures.GetValueOrDefault(key)?.DefaultValue, ConfigUtils.FeatureSourceDefaultValue), "local");

        (FeatureResult, string) Tracked(FeatureResult result, string? tracker) =>
            (result, ReportValueSourceChange(result, key, tracker, saveToDisk));
    }

    public string GetHashAttributeValue(string attr) => Attributes[attr]?.ToString() ?? "";

    private bool IsUserCovered(FeatureRule rule, string key) =>
        rule.Coverage >= 1
        || (
            GetHashAttributeValue(rule.HashAttribute) is not "" and var user
            && TargetingUtilities.GetHashPosition(user + key) <= rule.Coverage
        );

    /// <summary>Tells the host once, across runs, when a feature's value begins to come from somewhere else.</summary>
    private string ReportValueSourceChange(FeatureResult result, string key, string? tracker, bool saveToDisk)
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
