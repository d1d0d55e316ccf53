namespace RibbonRoom;

/// <summary>The events of the item collection.</summary>
public static partial class ItemCollectionEvents
{
    public record struct DiscoveryStatesChanged : IEvent;

    public record struct ItemCollectionUnlocked : IEvent;
}
