namespace RibbonRoom;

/// <summary>What happens in the album.</summary>
public static partial class ItemCollectionEvents
{
    public record struct DiscoveryStatesChanged : IEvent;

    public record struct ItemCollectionUnlocked : IEvent;
}
