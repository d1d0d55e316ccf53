namespace RibbonRoom;

/// <summary>
/// Holds the board's bubbles for as long as the popup beside it lives, however that popup goes. A clip over the shop is a pause within
/// a pause: the bubbles go on when the last one ends.
/// </summary>
public sealed class BubblePause : Component
{
    private static int _pauses;
    private static double _stoppedAt;

    protected override void OnCreate()
    {
        if (_pauses++ > 0)
            return;
        _stoppedAt = Device.SystemUptime;
        EventBus<CanvasEvent.StopBubbleTick>.Raise(new());
    }

    protected override void OnDestroy()
    {
        if (--_pauses == 0)
            EventBus<CanvasEvent.ContinueBubbleTick>.Raise(new((long)((Device.SystemUptime - _stoppedAt) * 1000)));
    }
}
