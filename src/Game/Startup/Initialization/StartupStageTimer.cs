/*
 * Measures each stage from the previous LogStageDuration call, or from construction for the first,
 * so call it right when a stage ends.
 */
namespace RibbonRoom;

/// <summary>Logs the duration of consecutive stages.</summary>
internal sealed class StartupStageTimer(string prefix)
{
    private long _stageStartedAtMs = DateUtils.GetCurrentUnixMilliseconds();

    public void LogStageDuration(string stage, string unit = "")
    {
        var now = DateUtils.GetCurrentUnixMilliseconds();
        LogManager.LogAlways($"{prefix} {stage} {now - _stageStartedAtMs}{unit}");
        _stageStartedAtMs = now;
    }
}
