/*
 * Measures the phases of fetching the remote configuration and wraps startup steps in start and
 * finish reports. OnFetchPhaseChanged pairs the start and finish of a phase through two
 * dictionaries, and OnFetchedConfigDefinitionsApplied sends the collected durations as a single
 * event. RunAndReportStep does not touch these dictionaries; it goes through SetStepState, which
 * reports right away.
 */
namespace RibbonRoom;

// Measures how long each step of loading the remote configuration takes.
public sealed partial class StartupStepReporter : IConfigFetchPhaseListener
{
    private readonly Dictionary<ConfigFetchPhase, long> _configFetchPhaseStartTimes = [];
    private readonly Dictionary<ConfigFetchPhase, long> _configFetchPhaseDurations = [];

    public void OnFetchPhaseChanged(ConfigFetchPhase phase, ConfigFetchPhaseState state)
    {
        if (state == ConfigFetchPhaseState.Start)
        {
            _configFetchPhaseStartTimes[phase] = NowMs;
            LogManager.Log($"VeskSessionStartFunnel Status Start LOG_{(int)phase}_{phase} current ms: {NowMs}");
            return;
        }
        if (state != ConfigFetchPhaseState.Finish)
            return;

        // Removing the start time lets each start count for one finish.
        var hasStarted = _configFetchPhaseStartTimes.Remove(phase, out var startedAt);
        if (!hasStarted)
            return;
        // A phase that runs again overwrites its earlier duration: 400 ms and then 250 ms leaves
        // 250.
        _configFetchPhaseDurations[phase] = NowMs - startedAt;
        LogManager.Log(
            $"VeskSessionStartFunnel Status Finish LOG_{(int)phase}_{phase} durationMs: {NowMs - startedAt} current ms: {NowMs}"
        );
    }

    public void OnFetchedConfigDefinitionsApplied()
    {
        if (_configFetchPhaseDurations.Count == 0)
            return;
        var lines = _configFetchPhaseDurations.Select(step => $"LOG_{(int)step.Key}_{step.Key} DurationMs: {step.Value}\n");
        LogManager.Log($"VeskSessionStartFunnel Final Info: {string.Concat(lines)} current ms: {NowMs}");
        EventBus<AnalyticsEvents.ConfigLoadingStepsFinished>.Raise(
            new(_configFetchPhaseDurations.ToDictionary(step => $"LOG_{(int)step.Key}", step => step.Value))
        );
    }

    /// <summary>Runs a step, and reports its start and its finish.</summary>
    public async Task<T> RunAndReportStep<T>(StartupStep startupStep, Func<Task<T>> step)
    {
        SetStepState(startupStep, StartupStepState.Start);
        var result = await step();
        // An exception from the step skips this line and goes on to the caller, so no finish is
        // reported.
        SetStepState(startupStep, StartupStepState.Finish);
        return result;
    }
}
