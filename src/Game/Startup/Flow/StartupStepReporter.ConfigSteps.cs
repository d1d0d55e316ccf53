namespace RibbonRoom;

// Measures how long each step of loading the remote configuration takes.
public sealed partial class StartupStepReporter : IFetchPhaseListener
{
    private readonly Dictionary<FetchPhase, long> _fetchPhaseStartTimes = [];
    private readonly Dictionary<FetchPhase, long> _fetchPhaseDurations = [];

    public void OnFetchPhaseChanged(FetchPhase phase, FetchPhaseState state)
    {
        if (state == FetchPhaseState.Start)
        {
            _fetchPhaseStartTimes[phase] = NowMs;
            LogManager.Log($"VeskSessionStartFunnel Status Start LOG_{(int)phase}_{phase} current ms: {NowMs}");
            return;
        }
        if (state != FetchPhaseState.Finish)
            return;

        var hasStarted = _fetchPhaseStartTimes.Remove(phase, out var startedAt);
        if (!hasStarted)
            return;
        _fetchPhaseDurations[phase] = NowMs - startedAt;
        LogManager.Log(
            $"VeskSessionStartFunnel Status Finish LOG_{(int)phase}_{phase} durationMs: {NowMs - startedAt} current ms: {NowMs}"
        );
    }

    public void OnFetchedFeaturesApplied()
    {
        if (_fetchPhaseDurations.Count == 0)
            return;
        var lines = _fetchPhaseDurations.Select(step => $"LOG_{(int)step.Key}_{step.Key} DurationMs: {step.Value}\n");
        LogManager.Log($"VeskSessionStartFunnel Final Info: {string.Concat(lines)} current ms: {NowMs}");
        EventBus<AnalyticsEvents.ConfigLoadingStepsFinished>.Raise(
            new(_fetchPhaseDurations.ToDictionary(step => $"LOG_{(int)step.Key}", step => step.Value))
        );
    }

    /// <summary>Runs a step, and reports its start and its finish.</summary>
    public async Task<T> RunAndReportStep<T>(StartupStep startupStep, Func<Task<T>> step)
    {
        SetStepState(startupStep, StartupStepState.Start);
        var result = await step();
        SetStepState(startupStep, StartupStepState.Finish);
        return result;
    }
}
