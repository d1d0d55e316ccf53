namespace VevazAzovaz.TimedFeatures;

/// <summary>The album of the items that the player has seen. It is never unlocked, and so knows and records nothing.</summary>
public partial class ItemCollectionHandler
{
    public bool IsUnlocked => false;
    public bool GemActive => false;

    public bool IsNewItem(ItemInfo itemInfo) => false;
    public bool IsInCollection(ItemInfo itemInfo) => false;
    public bool TryAddToDiscoveredListCheckGemActive(ItemInfo itemInfo) => false;
    public bool TryAddToSeenElseWhereItemList(ItemInfo itemInfo) => false;
}
