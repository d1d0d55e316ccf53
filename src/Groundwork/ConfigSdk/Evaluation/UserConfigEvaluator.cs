/*
 * Works out which value a config has for one user. Evaluate tries the rules in order and stops at
 * the first that yields a value; EvaluateRule yields either a forced value or the variation chosen
 * by AssignUserToVariation. Both paths rely on ConfigRuleEvaluator for conditions and hashes, so
 * the same attributes, options and definitions lead to the same result. Experiments tried on the
 * way are collected in a list that is returned with the value.
 */
using Newtonsoft.Json.Linq;

namespace ConfigSdk;

/// <summary>The value that a config's rules give to a user, and the result of each experiment that was evaluated for it, in order.</summary>
public sealed record ConfigEvaluation(RemoteConfigValue Result, IReadOnlyList<ExperimentAssignment> ExperimentAssignments);

/// <summary>Evaluates the rules of configs for one user. Changes and reports nothing.</summary>
public sealed class UserConfigEvaluator(JObject userAttributes, ConfigSdkOptions options, string configDefinitionsUrl)
{
    /// <param name="definition">The config, or null if the service and the game do not know it.</param>
    public ConfigEvaluation Evaluate(string key, RemoteConfigDefinition? definition)
    {
        // The separate source name distinguishes an unknown config from a known one whose default
        // is null.
        if (definition is null)
            return new(new(Value: null, ConfigUtils.UnknownValueSourceName), []);
        List<ExperimentAssignment> experimentAssignments = [];
        foreach (var rule in definition.Rules)
        {
            var isMatching = rule.Condition is null || ConfigRuleEvaluator.MeetsCondition(userAttributes, rule.Condition);
            if (isMatching && EvaluateRule(rule, key, experimentAssignments) is { } result)
                return new(result, experimentAssignments);
        }
        // The default comes from the options, not from the definition passed in, and is null if
        // the options have no entry for the key.
        var defaultValue = options.DefaultConfigDefinitions.GetValueOrDefault(key)?.DefaultValue;
        return new(new(defaultValue, ConfigUtils.DefaultValueSourceName), experimentAssignments);
    }

    public ExperimentVariationResult AssignUserToVariation(Experiment experiment)
    {
        // The index -1 is outside the variations, so this result carries the first variation's
        // value with IsInExperiment false.
        var notInExperiment = CreateExperimentResult(experiment, variationId: -1, wasAssignedByHash: false);
        var count = experiment.Variations.Count;
        if (count < 2 || !options.AreExperimentsEnabled)
            return notInExperiment;
        // An index in the URL wins over one in the options. Both skip the checks below for
        // activity, namespace, condition and coverage.
        var overrideVariation = ConfigRuleEvaluator.FindVariationIdInUrl(experiment.Key, configDefinitionsUrl, count)
            ?? (int?)options.ForcedVariationsByExperiment[experiment.Key];
        if (overrideVariation is not null)
            return CreateExperimentResult(experiment, overrideVariation.Value, wasAssignedByHash: false);

        var userId = GetUserAttributeText(GetNameOfHashedAttribute(experiment));
        if (!CanUserEnterExperiment(experiment, userId))
            return notInExperiment;
        var variationIdByHash = FindVariationIdByHash(experiment, userId);
        var isUserOutsideCoverage = variationIdByHash < 0;
        if (isUserOutsideCoverage)
            return notInExperiment;
        // Unlike the overrides above, a fixed variation applies only to users who passed the entry
        // checks and fall within the coverage.
        if (experiment.ForcedVariationIndex is { } fixedVariation)
            return CreateExperimentResult(experiment, fixedVariation, wasAssignedByHash: false);
        // In QA mode the hash assigns nobody, so only overrides and fixed variations can place a
        // user in an experiment.
        return options.IsQaMode ? notInExperiment : CreateExperimentResult(experiment, variationIdByHash, wasAssignedByHash: true);
    }

    /// <summary>Returns the value that the rule gives to this user, or null if it gives none.</summary>
    private RemoteConfigValue? EvaluateRule(RemoteConfigRule rule, string key, List<ExperimentAssignment> experimentAssignments)
    {
        // A JSON null doesn't count as a forced value, so such a rule can still run an experiment.
        // A real forced value rules out the experiment, even for users outside the coverage.
        var hasForcedValue = rule.Force is { Type: not JTokenType.Null };
        if (hasForcedValue)
            return IsUserCoveredByRule(rule, key) ? CreateForcedValue(rule) : null;
        if (rule.Variations is null)
            return null;
        var experiment = CreateExperiment(rule, rule.Variations, key);
        var outcome = AssignUserToVariation(experiment);
        // The outcome is recorded before the check below, so that experiments the user didn't
        // enter are listed as well.
        experimentAssignments.Add(new(experiment, outcome));
        if (!outcome.IsInExperiment)
            return null;
        return new(outcome.Value, ConfigUtils.ExperimentValueSourceName) { Experiment = experiment, VariationResult = outcome };
    }

    private static RemoteConfigValue CreateForcedValue(RemoteConfigRule rule) =>
        new(rule.Force, ConfigUtils.ForcedValueSourceName) { RuleDescription = rule.Description };

    /// <summary>
    /// The condition isn't copied because Evaluate has already checked it. Without a key of its
    /// own, the experiment is hashed under the config's key.
    /// </summary>
    private static Experiment CreateExperiment(RemoteConfigRule rule, JArray variations, string key) =>
        new()
        {
            Key = rule.Key ?? key,
            Variations = variations,
            Coverage = rule.Coverage,
            Weights = rule.Weights,
            NameOfHashedAttribute = rule.HashAttribute,
            Namespace = rule.Namespace,
        };

    private bool IsUserCoveredByRule(RemoteConfigRule rule, string key)
    {
        // Full coverage includes users without the hashed attribute; partial coverage leaves them
        // out, as there is nothing to hash.
        if (rule.Coverage >= 1)
            return true;
        var user = GetUserAttributeText(rule.HashAttribute);
        return user != "" && ConfigRuleEvaluator.GetHashAsFraction(user + key) <= rule.Coverage;
    }

    private static string GetNameOfHashedAttribute(Experiment experiment) =>
        experiment.NameOfHashedAttribute ?? Experiment.DefaultNameOfHashedAttribute;

    private static int FindVariationIdByHash(Experiment experiment, string userId)
    {
        // Example: two equal variations at coverage 0.5 get the ranges 0 to 0.25 and 0.5 to 0.75,
        // so a hash of 0.3 lies in neither and gives -1.
        var ranges = ConfigRuleEvaluator.GetVariationHashRanges(experiment.Variations.Count, experiment.Coverage, experiment.Weights);
        return ConfigRuleEvaluator.FindVariationId(ConfigRuleEvaluator.GetHashAsFraction(userId + experiment.Key), ranges);
    }

    private bool CanUserEnterExperiment(Experiment experiment, string userId)
    {
        if (!experiment.Active || userId == "")
            return false;
        if (experiment.Namespace is { } sharedRange && !ConfigRuleEvaluator.IsUserInNamespace(userId, sharedRange))
            return false;
        return experiment.Condition is not { } condition || ConfigRuleEvaluator.MeetsCondition(userAttributes, condition);
    }

    private ExperimentVariationResult CreateExperimentResult(Experiment experiment, int variationId, bool wasAssignedByHash)
    {
        // A forced index beyond the last variation ends up here as "not in the experiment" instead
        // of failing.
        var isInExperiment = variationId >= 0 && variationId < experiment.Variations.Count;
        var index = isInExperiment ? variationId : 0;
        var attribute = GetNameOfHashedAttribute(experiment);
        return new(
            isInExperiment,
            index,
            experiment.Variations.ElementAtOrDefault(index),
            wasAssignedByHash,
            attribute,
            GetUserAttributeText(attribute)
        );
    }

    /// <summary>
    /// The name is read as one top-level member, without the dotted paths that conditions allow.
    /// Missing and null attributes both give empty text.
    /// </summary>
    private string GetUserAttributeText(string attributeName) => userAttributes[attributeName]?.ToString() ?? "";
}
