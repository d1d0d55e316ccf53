namespace Tavrel;

/// <summary>How flying currency finds its counter and tells it of the hit.</summary>
public static partial class CollectibleEvent
{
    public record struct AnimateGoal(bool Meta, BoardItemCollectable.CollectableType Type) : IEvent;

    public record struct GetCollectibleImages(BoardItemCollectable.CollectableType Type, Action<Node?> CollectableTarget) : IEvent;
}
