namespace RibbonRoom;

/// <summary>How flying currency finds its counter and tells it of the hit.</summary>
public static partial class CollectibleEvent
{
    public record struct AnimateGoal(bool Meta, CounterKind Type) : IEvent;

    public record struct GetCollectibleImages(CounterKind Type, Action<Node?> CollectableTarget) : IEvent;
}
