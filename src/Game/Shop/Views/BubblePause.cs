namespace RibbonRoom;

/// <summary>
/// Holds the board's bubbles for as long as the popup beside it lives, however that popup goes. A clip over the shop is a pause within
/// a pause: the bubbles go on when the last one ends.
/// </summary>
public sealed class BubblePause : Component
{
    private static int _activePauseCount;
    private static double _pausedAtUptime;

    protected override void OnCreate()
    {
        _activePauseCount++;
        if (_activePauseCount > 1)
            return;
        _pausedAtUptime = Device.SystemUptime;
        EventBus<CanvasEvents.PauseBubbleCountdowns>.Raise(new());
    }

    protected override void OnDestroy()
    {
        _activePauseCount--;
        if (_activePauseCount > 0)
            return;
        double pausedSeconds = Device.SystemUptime - _pausedAtUptime;
        EventBus<CanvasEvents.ResumeBubbleCountdowns>.Raise(new((long)(pausedSeconds * 1000)));
    }
}
