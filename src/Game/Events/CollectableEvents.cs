namespace RibbonRoom;

/// <summary>How flying currency finds its counter and tells it of the hit.</summary>
public static partial class CollectableEvents
{
    public record struct AnimateCounterHit(bool IsAtHome, CounterKind Type) : IEvent;

    public record struct FindCounterIcon(CounterKind Type, Action<Node?> ReceiveIcon) : IEvent;
}
