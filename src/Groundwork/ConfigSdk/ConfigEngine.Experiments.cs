/*
 * Decides which variation of an experiment the user gets and tells others when that changes.
 * `RunExperiment` goes through its checks in a fixed order, from overrides through the user's
 * eligibility to the hash, and the first one that settles the matter returns.
 * `RunExperimentAndNotify` wraps it, compares the result with the last one in
 * `_assignmentsByExperiment` and calls the subscribers only if it differs. Only variations chosen
 * by the hash are saved and reported through `ReportExperiment`.
 */
namespace ConfigSdk;

// Assigns the user to the variations of experiments.
public sealed partial class ConfigEngine
{
    /// <summary>
    /// Holds the last result of each experiment key, including results that leave the user outside.
    /// </summary>
    private readonly Dictionary<string, ExperimentAssignment> _assignmentsByExperiment = [];
    private readonly List<Action<Experiment, ExperimentResult>> _subscriptions = [];

    /// <summary>Calls the callback for every new or changed assignment. The returned action ends the subscription.</summary>
    public Action SubscribeToAssignments(Action<Experiment, ExperimentResult> callback)
    {
        _subscriptions.Add(callback);
        return () => _subscriptions.Remove(callback);
    }

    public IReadOnlyDictionary<string, ExperimentAssignment> GetAssignments() => _assignmentsByExperiment;

    public ExperimentResult RunExperimentAndNotify(Experiment experiment, Action<ConfigUtils.ExperimentEntry>? onReported = null)
    {
        var result = RunExperiment(experiment, onReported);
        var previous = _assignmentsByExperiment.GetValueOrDefault(experiment.Key)?.Result;
        // Without an earlier result the first comparison is false, so a first run counts as a
        // change. Both values are compared, because a user outside the experiment also has
        // variation 0.
        var isUnchanged = previous?.IsInExperiment == result.IsInExperiment && previous.VariationId == result.VariationId;
        if (isUnchanged)
            return result;

        // Stored before the callbacks run, so a subscriber that runs the same experiment again
        // finds an unchanged result and doesn't cause an endless loop.
        _assignmentsByExperiment[experiment.Key] = new(experiment, result);
        // The copy lets a callback add or end subscriptions, which would otherwise break the
        // enumeration.
        foreach (var subscriber in _subscriptions.ToArray())
        {
            try
            {
                subscriber(experiment, result);
            }
            catch (Exception failure)
            {
                // A subscriber that throws must not keep the others from being called.
                ConfigLogger.LogAndReport(ConfigError.ProcessExperiment, "ProcessExperiment exception ", failure);
            }
        }
        return result;
    }

    public ExperimentResult RunExperiment(Experiment experiment, Action<ConfigUtils.ExperimentEntry>? onReported = null)
    {
        var notInExperiment = CreateExperimentResult(experiment, variationId: -1, hashUsed: false);
        var count = experiment.Variations.Count;
        if (count < 2 || !Options.AreExperimentsEnabled)
            return notInExperiment;
        // The query string wins over the forced variations. Both come before the checks of the
        // user, so they also work for inactive experiments and users without a hash value. A
        // number outside the list leaves the user outside: with three variations, 5 gives
        // variation 0 and `IsInExperiment` false.
        var overrideVariation = TargetingUtilities.GetQueryStringOverride(experiment.Key, FeaturesUrl, count)
            ?? (int?)Options.ForcedVariationsByExperiment[experiment.Key];
        if (overrideVariation is not null)
            return CreateExperimentResult(experiment, overrideVariation.Value, hashUsed: false);

        var userId = notInExperiment.HashValue;
        if (!experiment.Active || userId == "")
            return notInExperiment;
        if (experiment.Namespace is { } sharedRange && !TargetingUtilities.IsInNamespace(userId, sharedRange))
            return notInExperiment;
        if (experiment.Condition is { } condition && !TargetingUtilities.EvaluateCondition(Attributes, condition))
            return notInExperiment;
        var ranges = TargetingUtilities.GetBucketRanges(count, experiment.Coverage, experiment.Weights);
        // Hashing the user together with the experiment key lets the same user fall into different
        // places in different experiments. A negative index means that no range contains the
        // position.
        var index = TargetingUtilities.ChooseVariation(TargetingUtilities.GetHashPosition(userId + experiment.Key), ranges);
        if (index < 0)
            return notInExperiment;
        // Comes after the hash, so a fixed variation only reaches users whom the coverage
        // includes.
        if (experiment.Force is { } fixedVariation)
            return CreateExperimentResult(experiment, fixedVariation, hashUsed: false);
        // In QA mode only overrides and fixed variations put a user into an experiment, and
        // nothing is reported.
        if (Options.IsQaMode)
            return notInExperiment;

        var result = CreateExperimentResult(experiment, index, hashUsed: true);
        var detail = ReportExperiment(experiment, result);
        if (detail is not null)
            onReported?.Invoke(detail);
        return result;
    }

    private ExperimentResult CreateExperimentResult(Experiment experiment, int variationId, bool hashUsed)
    {
        // A number outside the list, such as -1, becomes variation 0, so callers still get the
        // first variation's value. If the list is empty, `ElementAtOrDefault` gives the default
        // instead of throwing.
        var isInExperiment = variationId >= 0 && variationId < experiment.Variations.Count;
        var index = isInExperiment ? variationId : 0;
        var attribute = experiment.HashAttribute ?? Experiment.DefaultHashAttribute;
        return new(
            isInExperiment,
            index,
            experiment.Variations.ElementAtOrDefault(index),
            hashUsed,
            attribute,
            GetHashAttributeValue(attribute)
        );
    }

    private ConfigUtils.ExperimentEntry? ReportExperiment(Experiment experiment, ExperimentResult result)
    {
        // Without a callback the entry isn't saved either, and `onReported` isn't called.
        if (Options.ExperimentTrackingCallback is not { } report)
            return null;
        var detail = UserAttributes.SaveExperimentEntry(experiment.Key, result.VariationId, result.Value);
        // Only a new or changed entry reaches the callback. The detail is returned in any case,
        // because `EvaluateRule` takes the test name from it at each evaluation.
        if (detail.EntryStatus is ConfigUtils.ExperimentEntryStatus.NEW_ENTER or ConfigUtils.ExperimentEntryStatus.UPDATE)
        {
            ConfigLogger.LogAlways(
                $"ABTest enter in SDK Name: {experiment.Key} Variation: {result.VariationId} testStatus: {detail.EntryStatus}"
            );
            report(detail);
        }
        return detail;
    }
}
