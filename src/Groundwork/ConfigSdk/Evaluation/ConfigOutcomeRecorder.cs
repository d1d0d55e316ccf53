using Newtonsoft.Json.Linq;

namespace ConfigSdk;

/// <summary>
/// Records which variations and values the user gets, and reports new and changed ones to the game. The records are user attributes, so the
/// rules of other configs can depend on them.
/// </summary>
internal sealed class ConfigOutcomeRecorder(UserAttributes userAttributes)
{
    private readonly Dictionary<string, ExperimentAssignment> _assignmentsByExperiment = [];
    private readonly List<Action<Experiment, ExperimentVariationResult>> _experimentAssignmentCallbacks = [];
    private readonly List<string> _configValueSources = [];

    public IReadOnlyDictionary<string, ExperimentAssignment> AssignmentsByExperiment => _assignmentsByExperiment;

    /// <summary>Calls the callback for every new or changed assignment. The returned action ends the subscription.</summary>
    public Action SubscribeToExperimentAssignments(Action<Experiment, ExperimentVariationResult> callback)
    {
        _experimentAssignmentCallbacks.Add(callback);
        return () => _experimentAssignmentCallbacks.Remove(callback);
    }

    public void ResetExperimentAssignments()
    {
        _assignmentsByExperiment.Clear();
        _experimentAssignmentCallbacks.Clear();
    }

    /// <summary>
    /// Records an evaluation: the user takes part in its experiments from now on. Returns the text that describes the value in analytics.
    /// </summary>
    public string RecordAndGetValueSource(string key, ConfigEvaluation evaluation, ConfigSdkOptions options, bool saveToDisk)
    {
        ExperimentEnrollment? enrollment = null;
        foreach (var assignment in evaluation.ExperimentAssignments)
            enrollment = RecordExperimentAssignment(assignment, options);
        var ruleOrExperimentName = evaluation.Result.Source switch
        {
            ConfigUtils.ForcedValueSourceName => evaluation.Result.RuleDescription,
            ConfigUtils.ExperimentValueSourceName => enrollment?.ExperimentName,
            _ => "local",
        };
        var isFeatureUnknown = evaluation.Result.Source == ConfigUtils.UnknownValueSourceName;
        if (isFeatureUnknown || options.ConfigValueSourceChangedCallback is not { } report)
            return "";
        ReportConfigValueSourceIfChanged(report, key, ruleOrExperimentName, evaluation.Result.Source, saveToDisk);
        return evaluation.Result.VariationResult is { } outcome
            ? $"{key}_{ruleOrExperimentName}_{outcome.VariationId}"
            : $"{key}_{ruleOrExperimentName}";
    }

    /// <returns>Null if the hash did not enroll the user in this experiment, or if no callback for enrollments is set.</returns>
    public ExperimentEnrollment? RecordExperimentAssignment(ExperimentAssignment assignment, ConfigSdkOptions options)
    {
        var (experiment, result) = assignment;
        var enrollment = result.WasAssignedByHash ? ReportExperimentEnrollment(experiment, result, options) : null;
        var previous = _assignmentsByExperiment.GetValueOrDefault(experiment.Key)?.VariationResult;
        var isUnchanged = previous?.IsInExperiment == result.IsInExperiment && previous.VariationId == result.VariationId;
        if (!isUnchanged)
        {
            _assignmentsByExperiment[experiment.Key] = assignment;
            NotifyExperimentAssignmentCallbacks(experiment, result);
        }
        return enrollment;
    }

    /// <summary>Adds the source of a value that is in use to a user attribute.</summary>
    public void SaveConfigValueSource(string valueSource, bool saveToDisk)
    {
        if (_configValueSources.Contains(valueSource))
            return;
        _configValueSources.Add(valueSource);
        userAttributes.SetAttribute(UserAttributes.CONFIG_VALUE_SOURCES, new JArray(_configValueSources), saveToDisk);
    }

    private ExperimentEnrollment? ReportExperimentEnrollment(
        Experiment experiment,
        ExperimentVariationResult result,
        ConfigSdkOptions options
    )
    {
        if (options.ExperimentEnteredCallback is not { } report)
            return null;
        var detail = userAttributes.SaveExperimentEnrollment(experiment.Key, result.VariationId, result.Value);
        if (detail.Status is ExperimentEnrollmentStatus.NEW_ENTER or ExperimentEnrollmentStatus.UPDATE)
        {
            ConfigLogger.LogAlways(
                $"ABTest enter in SDK Name: {experiment.Key} Variation: {result.VariationId} testStatus: {detail.Status}"
            );
            report(detail);
        }
        return detail;
    }

    private void NotifyExperimentAssignmentCallbacks(Experiment experiment, ExperimentVariationResult result)
    {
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

    /// <summary>Reports the source of a config's value if another rule or experiment than before determines the value.</summary>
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
        if (userAttributes.GetAttribute(attributeOfLastRuleOrExperiment)?.ToString() == ruleOrExperimentName)
            return;
        userAttributes.SetAttribute(attributeOfLastRuleOrExperiment, ruleOrExperimentName, saveToDisk);
        report(new(key, ruleOrExperimentName, source));
    }
}
