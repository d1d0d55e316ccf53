namespace VevazAzovaz.Shop;

/// <summary>Holds the board's bubbles for as long as the popup beside it lives, however that popup goes.</summary>
public sealed class BubblePause : Component
{
    private long _stoppedTime;

    protected override void OnCreate()
    {
        _stoppedTime = DateUtils.CurrentMillisecond();
        EventBus<CanvasEvent.StopBubbleTick>.Raise(new(_stoppedTime));
    }

    protected override void OnDestroy() =>
        EventBus<CanvasEvent.ContinueBubbleTick>.Raise(new(DateUtils.CurrentMillisecond() - _stoppedTime));
}
