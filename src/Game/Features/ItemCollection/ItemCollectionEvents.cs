namespace RibbonRoom;

public static partial class ItemCollectionEvents
{
    public record struct DiscoveryStatesChanged : IEvent;

    public record struct ItemCollectionUnlocked : IEvent;
}
