namespace RibbonRoom;

/// <summary>An item of the collection, and how well the player knows it.</summary>
public sealed class DiscoverableItem(DiscoverableItem.Type discoverType, BoardItemData boardItemData)
{
    public enum Type
    {
        Discovered,
        RewardCollectable,
        SeenElseWhere,
        Unknown,
    }

    public BoardItemData BoardItemData { get; } = boardItemData;

    public ItemInfo ItemInfo { get; } = boardItemData.ToItemInfo();

    /// <summary>True if the item is on one of the collection's tabs.</summary>
    public bool IsVisibleInCollection { get; set; }

    /// <summary>
    /// Set only by <see cref="ItemCollectionHandler.SetDiscoveryStateAndGrantGemIfDue"/>, which also updates the saved lists and reports
    /// the change.
    /// </summary>
    public Type DiscoveryState { get; set; } = discoverType;
}
