/*
 * Collects how long each remote configuration step takes, and lets callers time a step of the cold
 * start around an awaited function. SetListenerStatus stores a start time, then turns it into a
 * duration at the finish. AllStatusFinalized raises one event with the durations collected so far,
 * so finishes that come later are missing from it.
 */
namespace RibbonRoom;

// The remote configuration's own steps are collected, and reported together when it has finished.
public sealed partial class SessionStartFunnelController : IConfigStatusListener
{
    private readonly Dictionary<ConfigStatus, long> _configStatusStartTimes = [];
    private readonly Dictionary<ConfigStatus, long> _configStatusDurations = [];

    public void SetListenerStatus(ConfigStatus status, StatusState state)
    {
        if (state == StatusState.Start)
        {
            _configStatusStartTimes[status] = Now;
            LogManager.Log($"VeskSessionStartFunnel Status Start LOG_{(int)status}_{status} current ms: {Now}");
        }
        else if (state == StatusState.Finish && _configStatusStartTimes.Remove(status, out var start))
        {
            // The condition above has removed the start time, so a second finish without a new
            // start is ignored.
            _configStatusDurations[status] = Now - start;
            LogManager.Log($"VeskSessionStartFunnel Status Finish LOG_{(int)status}_{status} durationMs: {Now - start} current ms: {Now}");
        }
    }

    public void AllStatusFinalized()
    {
        if (_configStatusDurations.Count == 0)
            return;
        var lines = _configStatusDurations.Select(step => $"LOG_{(int)step.Key}_{step.Key} DurationMs: {step.Value}\n");
        LogManager.Log($"VeskSessionStartFunnel Final Info: {string.Concat(lines)} current ms: {Now}");
        EventBus<ReportEvent.ConfigStartFunnel>.Raise(
            new(_configStatusDurations.ToDictionary(step => $"LOG_{(int)step.Key}", step => step.Value))
        );
    }

    /// <summary>Runs a step between its start and its finish.</summary>
    public async Task<T> Measure<T>(GameSessionStatus status, Func<Task<T>> step)
    {
        SetGameStatus(status, GameStatusState.Start);
        var result = await step();
        // Not reached if the step throws, so a failed step shows a start without a finish.
        SetGameStatus(status, GameStatusState.Finish);
        return result;
    }
}
