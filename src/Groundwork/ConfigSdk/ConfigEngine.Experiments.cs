namespace ConfigSdk;

// Assigning the user to the variations of experiments.
public sealed partial class ConfigEngine
{
    private readonly Dictionary<string, ExperimentAssignment> _assigned = [];
    private readonly List<Action<Experiment, ExperimentResult>> _subscriptions = [];

    /// <summary>Tells of every new or changed assignment; the answer ends the subscription.</summary>
    public Action Subscribe(Action<Experiment, ExperimentResult> callback)
    {
        _subscriptions.Add(callback);
        return () => _subscriptions.Remove(callback);
    }

    public IReadOnlyDictionary<string, ExperimentAssignment> GetAllResults() => _assigned;

    public ExperimentResult ProcessExperiment(Experiment experiment, Action<ConfigUtils.TestDetail>? detailAction = null)
    {
        var result = RunExperiment(experiment, detailAction);
        var before = _assigned.GetValueOrDefault(experiment.Key)?.Result;
        if (before?.InExperiment == result.InExperiment && before.VariationId == result.VariationId)
            return result;

        _assigned[experiment.Key] = new(experiment, result);
        foreach (var subscriber in _subscriptions.ToArray())
        {
            try
            {
                subscriber(experiment, result);
            }
            catch (Exception failure)
            {
                ConfigLogger.Report(ConfigError.ProcessExperiment, "ProcessExperiment exception ", failure);
            }
        }
        return result;
    }

    public ExperimentResult RunExperiment(Experiment experiment, Action<ConfigUtils.TestDetail>? detailAction = null)
    {
        var outside = GetExperimentResult(experiment, -1, hashUsed: false);
        var count = experiment.Variations.Count;
        if (count < 2 || !Context.Enabled)
            return outside;
        var forced = Utilities.GetQueryStringOverride(experiment.Key, UrlGetFeatures, count)
            ?? (int?)Context.ForcedVariations[experiment.Key];
        if (forced is not null)
            return GetExperimentResult(experiment, forced.Value, hashUsed: false);

        var user = outside.HashValue;
        if (!experiment.Active || user == "")
            return outside;
        if (experiment.Namespace is { } slice && !Utilities.InNamespace(user, slice))
            return outside;
        if (experiment.Condition is { } condition && !Utilities.EvalCondition(Attributes, condition))
            return outside;
        var ranges = Utilities.GetBucketRanges(count, experiment.Coverage, experiment.Weights);
        var index = Utilities.ChooseVariation(Utilities.Hash(user + experiment.Key), ranges);
        if (index < 0)
            return outside;
        if (experiment.Force is { } winner)
            return GetExperimentResult(experiment, winner, hashUsed: false);
        if (Context.QaMode)
            return outside;

        var result = GetExperimentResult(experiment, index, hashUsed: true);
        if (TrackExperiment(experiment, result) is { } detail)
            detailAction?.Invoke(detail);
        return result;
    }

    private ExperimentResult GetExperimentResult(Experiment experiment, int variationId, bool hashUsed)
    {
        var inside = variationId >= 0 && variationId < experiment.Variations.Count;
        var index = inside ? variationId : 0;
        var attribute = experiment.HashAttribute ?? Experiment.DefaultHashAttribute;
        return new(inside, index, experiment.Variations.ElementAtOrDefault(index), hashUsed, attribute, GetHashValue(attribute));
    }

    private ConfigUtils.TestDetail? TrackExperiment(Experiment experiment, ExperimentResult result)
    {
        if (Context.ExperimentTrackingCallback is not { } report)
            return null;
        var detail = UserAttributes.SetAbTest(experiment.Key, result.VariationId, result.Value);
        if (detail.TestEnterStatus is ConfigUtils.TestEnterStatus.NEW_ENTER or ConfigUtils.TestEnterStatus.UPDATE)
        {
            ConfigLogger.LogToAll(
                $"ABTest enter in SDK Name: {experiment.Key} Variation: {result.VariationId} testStatus: {detail.TestEnterStatus}"
            );
            report(detail);
        }
        return detail;
    }
}
