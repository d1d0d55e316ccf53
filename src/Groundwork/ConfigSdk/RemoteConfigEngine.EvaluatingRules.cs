namespace ConfigSdk;

// Evaluates configs for the current user, and records the variations that the user gets.
public sealed partial class RemoteConfigEngine
{
    private readonly ConfigOutcomeRecorder _outcomeRecorder;

    private UserConfigEvaluator Evaluator => new(_userAttributeValues, SdkOptions, ConfigDefinitionsUrl);

    /// <summary>
    /// Evaluates the rules of a config for this user. Nothing is recorded, so the user does not enter an experiment. The user only enters
    /// it when the value is activated, or read with <see cref="GetConfigValue"/> before or in place of the activated value.
    /// </summary>
    public ConfigEvaluation EvaluateConfigDefinition(string key) => Evaluator.Evaluate(key, ConfigDefinitionsByKey.GetValueOrDefault(key));

    /// <summary>Calls the callback for every new or changed assignment. The returned action ends the subscription.</summary>
    public Action SubscribeToExperimentAssignments(Action<Experiment, ExperimentVariationResult> callback) =>
        _outcomeRecorder.SubscribeToExperimentAssignments(callback);

    public IReadOnlyDictionary<string, ExperimentAssignment> GetExperimentAssignments() => _outcomeRecorder.AssignmentsByExperiment;

    public ExperimentVariationResult AssignUserToVariationAndNotify(Experiment experiment)
    {
        var result = Evaluator.AssignUserToVariation(experiment);
        _outcomeRecorder.RecordExperimentAssignment(new(experiment, result), SdkOptions);
        return result;
    }

    /// <summary>Changes the settings for experiments and resets all assignments. The configs are kept.</summary>
    public void SetExperimentOptions(ConfigSdkOptions options)
    {
        if (CurrentInstance.Value is null)
            return;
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
        _outcomeRecorder.ResetExperimentAssignments();
    }
}
