using Newtonsoft.Json.Linq;

namespace ConfigSdk;

// Walking a feature's rules against the user's attributes.
public sealed partial class ConfigEngine
{
    /// <summary>The feature's value for this user, and the text under which that value is tracked.</summary>
    public (FeatureResult Result, string Tracker) EvalFeature(string key, bool writeDisc = true)
    {
        if (!Features.TryGetValue(key, out var feature))
            return (new(Value: null, ConfigUtils.FeatureSourceUnknown), "");
        foreach (var rule in feature.Rules)
        {
            if (rule.Condition is not null && !Utilities.EvalCondition(Attributes, rule.Condition))
                continue;
            if (rule.Force is { Type: not JTokenType.Null })
            {
                if (!IsCovered(rule, key))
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
            var outcome = ProcessExperiment(experiment, detail => testName = detail.TestName);
            if (!outcome.InExperiment)
                continue;
            var result = new FeatureResult(outcome.Value, ConfigUtils.FeatureSourceExperiment);
            return Tracked(result with { Experiment = experiment, ExperimentResult = outcome }, testName);
        }
        return Tracked(new(Context.StaticFeatures.GetValueOrDefault(key)?.DefaultValue, ConfigUtils.FeatureSourceDefaultValue), "local");

        (FeatureResult, string) Tracked(FeatureResult result, string? tracker) =>
            (result, TrackForcedValueChange(result, key, tracker, writeDisc));
    }

    public string GetHashValue(string attr) => Attributes[attr]?.ToString() ?? "";

    private bool IsCovered(FeatureRule rule, string key) =>
        rule.Coverage >= 1 || (GetHashValue(rule.HashAttribute) is not "" and var user && Utilities.Hash(user + key) <= rule.Coverage);

    /// <summary>Tells the host once, across runs, when a feature's value begins to come from somewhere else.</summary>
    private string TrackForcedValueChange(FeatureResult result, string key, string? tracker, bool writeDisc)
    {
        if (Context.ForcedValueTrackingCallback is not { } report)
            return "";
        var attribute = UserAttributes.FEATURE_VALUE_PREFIX + key;
        if (!string.IsNullOrWhiteSpace(tracker) && Attributes[attribute]?.ToString() != tracker)
        {
            UserAttributes.SetAttribute(attribute, tracker, writeDisc);
            report(new(key, tracker, result.Source));
        }
        return result.ExperimentResult is { } outcome ? $"{key}_{tracker}_{outcome.VariationId}" : $"{key}_{tracker}";
    }
}
