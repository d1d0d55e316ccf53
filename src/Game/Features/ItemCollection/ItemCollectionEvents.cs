namespace RibbonRoom;

public static partial class ItemCollectionEvents
{
    public record struct DiscoveryStatesChanged : IBusEvent;

    public record struct ItemCollectionUnlocked : IBusEvent;
}
