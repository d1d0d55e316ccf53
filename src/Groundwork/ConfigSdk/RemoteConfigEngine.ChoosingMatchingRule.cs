/*
 * Finds the value of a config by going through its rules in order until one gives the user a
 * value. EvaluateRule handles a rule either as a forced value, which depends on coverage, or as an
 * experiment, which it passes on to AssignUserToVariationAndNotify. If no rule gives a value, the
 * default from the options is used. Each result for a known key then goes through
 * ReportAndGetConfigValueSource, which reports a changed source and builds the text for analytics.
 */
using Newtonsoft.Json.Linq;

namespace ConfigSdk;

// Evaluates the rules of a feature for the current user.
public sealed partial class RemoteConfigEngine
{
    /// <summary>Returns the feature's value for this user, and the text that describes the value in analytics.</summary>
    public (RemoteConfigValue Result, string ValueSource) EvaluateConfigDefinition(string key, bool saveToDisk = true)
    {
        // An unknown key gives a null value and an empty source text, and nothing is reported.
        if (!ConfigDefinitionsByKey.TryGetValue(key, out var feature))
            return (new(Value: null, ConfigUtils.UnknownValueSourceName), "");
        foreach (var rule in feature.Rules)
        {
            var isMatching = rule.Condition is null || ConfigRuleEvaluator.MeetsCondition(UserAttributeValues, rule.Condition);
            if (!isMatching)
                continue;
            var (result, ruleOrExperimentName) = EvaluateRule(rule, key);
            // A matching rule can still give no value, for example if the user is outside its
            // coverage. The next rule is then tried.
            if (result is not null)
                return (result, ReportAndGetConfigValueSource(result, key, ruleOrExperimentName, saveToDisk));
        }
        // The default comes from the options, not from the fetched definition.
        var defaultValue = SdkOptions.DefaultConfigDefinitions.GetValueOrDefault(key)?.DefaultValue;
        var defaultResult = new RemoteConfigValue(defaultValue, ConfigUtils.DefaultValueSourceName);
        return (defaultResult, ReportAndGetConfigValueSource(defaultResult, key, "local", saveToDisk));
    }

    /// <summary>
    /// Returns the value that the rule gives to this user, and the name of the rule or experiment in analytics. The value is null if the
    /// rule gives none.
    /// </summary>
    private (RemoteConfigValue? Result, string? TrackerName) EvaluateRule(RemoteConfigRule rule, string key)
    {
        // A JSON null counts as no forced value, so the rule can still be an experiment. Values
        // such as false or 0 are forced values.
        var hasForcedValue = rule.Force is { Type: not JTokenType.Null };
        if (hasForcedValue)
            return IsUserCoveredByRule(rule, key) ? (CreateForcedValue(rule), rule.Description) : default;
        return rule.Variations is null ? default : EvaluateExperiment(rule, rule.Variations, key);
    }

    private static RemoteConfigValue CreateForcedValue(RemoteConfigRule rule) =>
        new(rule.Force, ConfigUtils.ForcedValueSourceName) { RuleDescription = rule.Description };

    private (RemoteConfigValue? Result, string? TrackerName) EvaluateExperiment(RemoteConfigRule rule, JArray variations, string key)
    {
        var experiment = new Experiment
        {
            Key = rule.Key ?? key,
            Variations = variations,
            Coverage = rule.Coverage,
            Weights = rule.Weights,
            NameOfHashedAttribute = rule.HashAttribute,
            Namespace = rule.Namespace,
        };
        // Evaluating a config can therefore notify subscribers and enroll the user in the
        // experiment.
        var outcome = AssignUserToVariationAndNotify(experiment);
        if (!outcome.IsInExperiment)
            return default;
        var experimentResult = new RemoteConfigValue(outcome.Value, ConfigUtils.ExperimentValueSourceName)
        {
            Experiment = experiment,
            VariationResult = outcome,
        };
        // The name is null if there is no enrollment, for example after an override. The change of
        // source is then not reported.
        return (experimentResult, outcome.Enrollment?.ExperimentName);
    }

    public string GetUserAttributeText(string attributeName) => UserAttributeValues[attributeName]?.ToString() ?? "";

    private bool IsUserCoveredByRule(RemoteConfigRule rule, string key)
    {
        // Full coverage also includes users who lack the hashed attribute. With partial coverage
        // they are left out.
        if (rule.Coverage >= 1)
            return true;
        var user = GetUserAttributeText(rule.HashAttribute);
        // With a coverage of 0.25, a hash of 0.2 is covered and 0.3 is not. The config key is part
        // of the hash input, so different configs can cover different users.
        return user != "" && ConfigRuleEvaluator.GetHashAsFraction(user + key) <= rule.Coverage;
    }

    private string ReportAndGetConfigValueSource(RemoteConfigValue result, string key, string? ruleOrExperimentName, bool saveToDisk)
    {
        // Without a callback, the source is neither built nor remembered in the user attributes.
        if (SdkOptions.ConfigValueSourceChangedCallback is not { } report)
            return "";
        ReportConfigValueSourceIfChanged(report, key, ruleOrExperimentName, result.Source, saveToDisk);
        // For key "shop", experiment "price" and variation 1, the text is "shop_price_1". Without
        // an experiment, the variation number is left out.
        return result.VariationResult is { } outcome
            ? $"{key}_{ruleOrExperimentName}_{outcome.VariationId}"
            : $"{key}_{ruleOrExperimentName}";
    }

    /// <summary>Reports the source of a feature's value if another rule or experiment than before determines the value.</summary>
    private void ReportConfigValueSourceIfChanged(
        Action<ConfigUtils.ConfigValueSourceChange> report,
        string key,
        string? ruleOrExperimentName,
        string source,
        bool saveToDisk
    )
    {
        if (string.IsNullOrWhiteSpace(ruleOrExperimentName))
            return;
        var attributeOfLastRuleOrExperiment = UserAttributes.FEATURE_VALUE_PREFIX + key;
        if (UserAttributeValues[attributeOfLastRuleOrExperiment]?.ToString() == ruleOrExperimentName)
            return;
        // The last name is kept as a user attribute, which the comparison above uses to skip
        // repeated reports.
        UserAttributes.SetAttribute(attributeOfLastRuleOrExperiment, ruleOrExperimentName, saveToDisk);
        report(new(key, ruleOrExperimentName, source));
    }
}
