namespace RibbonRoom;

/// <summary>
/// Pauses the countdowns of the board's bubbles as long as this component exists. If several pauses overlap, the countdowns continue when
/// the last pause ends.
/// </summary>
public sealed class BubbleCountdownPause : Component
{
    private static int _activePauseCount;
    private static double _pausedAtUptime;

    protected override void OnCreate()
    {
        _activePauseCount++;
        if (_activePauseCount > 1)
            return;
        _pausedAtUptime = Device.SystemUptimeSeconds;
        EventBus<ScreenEvents.PauseBubbleCountdowns>.Raise(new());
    }

    protected override void OnDestroy()
    {
        _activePauseCount--;
        if (_activePauseCount != 0)
            return;
        double pausedSeconds = Device.SystemUptimeSeconds - _pausedAtUptime;
        EventBus<ScreenEvents.ResumeBubbleCountdowns>.Raise(new((long)(pausedSeconds * 1000)));
    }
}
