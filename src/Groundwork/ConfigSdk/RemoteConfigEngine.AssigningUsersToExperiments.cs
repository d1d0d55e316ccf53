/*
 * Chooses the variation of an experiment for the current user and remembers the outcome by
 * experiment key. AssignUserToVariationAndNotify gets a result from AssignUserToVariation,
 * compares it with the remembered one, and stores and announces it only if it differs. The choice
 * is a chain of checks: an override wins first, then the user must be eligible and covered, and
 * the hash decides last. SetExperimentOptions swaps the options and empties both the assignments
 * and the subscriptions.
 */
namespace ConfigSdk;

// Assigns the user to the variations of experiments.
public sealed partial class RemoteConfigEngine
{
    /// <summary>
    /// Also holds results in which the user is not in the experiment, so that repeating such an
    /// evaluation does not notify again.
    /// </summary>
    private readonly Dictionary<string, ExperimentAssignment> _assignmentsByExperiment = [];
    private readonly List<Action<Experiment, ExperimentVariationResult>> _experimentAssignmentCallbacks = [];

    /// <summary>Calls the callback for every new or changed assignment. The returned action ends the subscription.</summary>
    public Action SubscribeToExperimentAssignments(Action<Experiment, ExperimentVariationResult> callback)
    {
        _experimentAssignmentCallbacks.Add(callback);
        return () => _experimentAssignmentCallbacks.Remove(callback);
    }

    /// <summary>
    /// This is a live view, not a copy: later assignments appear in it, and adding one while a
    /// caller enumerates it makes the enumeration throw.
    /// </summary>
    public IReadOnlyDictionary<string, ExperimentAssignment> GetExperimentAssignments() => _assignmentsByExperiment;

    public ExperimentVariationResult AssignUserToVariationAndNotify(Experiment experiment)
    {
        var result = AssignUserToVariation(experiment);
        var previous = _assignmentsByExperiment.GetValueOrDefault(experiment.Key)?.VariationResult;
        // Without a previous result, the left side compares null with a bool and is false. The
        // first result therefore counts as changed, even if the user is not in the experiment.
        var isUnchanged = previous?.IsInExperiment == result.IsInExperiment && previous.VariationId == result.VariationId;
        if (isUnchanged)
            return result;

        // Stored before the callbacks run, so that a callback that reads the assignments already
        // finds the new one.
        _assignmentsByExperiment[experiment.Key] = new(experiment, result);
        NotifyExperimentAssignmentCallbacks(experiment, result);
        return result;
    }

    private void NotifyExperimentAssignmentCallbacks(Experiment experiment, ExperimentVariationResult result)
    {
        // Loops over a copy because a callback may add or end a subscription, which would
        // otherwise break the loop. A failing callback does not stop the others.
        foreach (var subscriber in _experimentAssignmentCallbacks.ToArray())
        {
            try
            {
                subscriber(experiment, result);
            }
            catch (Exception failure)
            {
                ConfigLogger.LogAndReportError(ConfigError.ProcessExperiment, "ProcessExperiment exception ", failure);
            }
        }
    }

    /// <summary>
    /// Leaves the remembered assignments alone, but the last step can save and report an
    /// enrollment, so a call is not free of side effects.
    /// </summary>
    public ExperimentVariationResult AssignUserToVariation(Experiment experiment)
    {
        var notInExperiment = CreateExperimentResult(experiment, variationId: -1, wasAssignedByHash: false);
        var count = experiment.Variations.Count;
        if (count < 2 || !SdkOptions.AreExperimentsEnabled)
            return notInExperiment;
        // The URL takes precedence over the options. Both skip the checks of activity, condition
        // and coverage below.
        var overrideVariation = ConfigRuleEvaluator.FindVariationIdInUrl(experiment.Key, ConfigDefinitionsUrl, count)
            ?? (int?)SdkOptions.ForcedVariationsByExperiment[experiment.Key];
        if (overrideVariation is not null)
            return CreateExperimentResult(experiment, overrideVariation.Value, wasAssignedByHash: false);

        var userId = GetUserAttributeText(GetNameOfHashedAttribute(experiment));
        if (!CanUserEnterExperiment(experiment, userId))
            return notInExperiment;
        var variationIdByHash = FindVariationIdByHash(experiment, userId);
        var isUserOutsideCoverage = variationIdByHash < 0;
        if (isUserOutsideCoverage)
            return notInExperiment;
        // A fixed variation replaces the choice by hash, but only for users who passed the
        // coverage check above.
        if (experiment.ForcedVariationIndex is { } fixedVariation)
            return CreateExperimentResult(experiment, fixedVariation, wasAssignedByHash: false);
        if (SdkOptions.IsQaMode)
            return notInExperiment;

        var result = CreateExperimentResult(experiment, variationIdByHash, wasAssignedByHash: true);
        return result with { Enrollment = ReportExperimentEnrollment(experiment, result) };
    }

    private static string GetNameOfHashedAttribute(Experiment experiment) =>
        experiment.NameOfHashedAttribute ?? Experiment.DefaultNameOfHashedAttribute;

    /// <summary>
    /// The hash input is the user's text followed by the experiment key, such as "42shop" for user
    /// "42" and key "shop". The same user thus gets the same variation again until the key,
    /// coverage, weights or number of variations change.
    /// </summary>
    private static int FindVariationIdByHash(Experiment experiment, string userId)
    {
        var ranges = ConfigRuleEvaluator.GetVariationHashRanges(experiment.Variations.Count, experiment.Coverage, experiment.Weights);
        return ConfigRuleEvaluator.FindVariationId(ConfigRuleEvaluator.GetHashAsFraction(userId + experiment.Key), ranges);
    }

    private bool CanUserEnterExperiment(Experiment experiment, string userId)
    {
        if (!experiment.Active || userId == "")
            return false;
        if (experiment.Namespace is { } sharedRange && !ConfigRuleEvaluator.IsUserInNamespace(userId, sharedRange))
            return false;
        return experiment.Condition is not { } condition || ConfigRuleEvaluator.MeetsCondition(UserAttributeValues, condition);
    }

    /// <summary>
    /// With two variations, the ids 0 and 1 are valid. An id of -1 or 2 gives IsInExperiment false,
    /// but index 0 and the first variation's value, so callers must check IsInExperiment before
    /// they use the value.
    /// </summary>
    private ExperimentVariationResult CreateExperimentResult(Experiment experiment, int variationId, bool wasAssignedByHash)
    {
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

    private ExperimentEnrollment? ReportExperimentEnrollment(Experiment experiment, ExperimentVariationResult result)
    {
        if (SdkOptions.ExperimentEnteredCallback is not { } report)
            return null;
        // The enrollment is saved first, because the returned status decides whether the callback
        // is called.
        var detail = UserAttributes.SaveExperimentEnrollment(experiment.Key, result.VariationId, result.Value);
        if (detail.Status is ExperimentEnrollmentStatus.NEW_ENTER or ExperimentEnrollmentStatus.UPDATE)
        {
            ConfigLogger.LogAlways(
                $"ABTest enter in SDK Name: {experiment.Key} Variation: {result.VariationId} testStatus: {detail.Status}"
            );
            report(detail);
        }
        return detail;
    }

    /// <summary>Changes the settings for experiments and resets all assignments. The features are kept.</summary>
    public void SetExperimentOptions(ConfigSdkOptions options)
    {
        if (CurrentInstance.Value is null)
            return;
        // Options that are not listed here go back to their defaults, so a new option must be
        // added to this list.
        SdkOptions = new()
        {
            AreExperimentsEnabled = options.AreExperimentsEnabled,
            ForcedVariationsByExperiment = options.ForcedVariationsByExperiment,
            IsQaMode = options.IsQaMode,
            ExperimentEnteredCallback = options.ExperimentEnteredCallback,
            ConfigValueSourceChangedCallback = options.ConfigValueSourceChangedCallback,
            FillMissingValues = SdkOptions.FillMissingValues,
            ThrowIfValueIsInvalid = SdkOptions.ThrowIfValueIsInvalid,
            DefaultConfigDefinitions = SdkOptions.DefaultConfigDefinitions,
        };
        _assignmentsByExperiment.Clear();
        // Subscribers must subscribe again after this call.
        _experimentAssignmentCallbacks.Clear();
    }
}
