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
        if (_activePauseCount++ > 0)
            return;
        _pausedAtUptime = Device.SystemUptime;
        EventBus<CanvasEvents.PauseBubbleCountdowns>.Raise(new());
    }

    protected override void OnDestroy()
    {
        if (--_activePauseCount == 0)
            EventBus<CanvasEvents.ResumeBubbleCountdowns>.Raise(new((long)((Device.SystemUptime - _pausedAtUptime) * 1000)));
    }
}
