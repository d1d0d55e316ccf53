namespace RibbonRoom;

/// <summary>How well the player knows one kind of item.</summary>
public sealed class ItemCollectionElement(ItemCollectionElement.Type discoverType, BoardItemData boardItemData)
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

    /// <summary>Whether a tab of the album shows it.</summary>
    public bool IsVisibleInCollection { get; set; }

    /// <summary>Only <see cref="ItemCollectionHandler.SetState"/> changes it: lists, reports and gems follow.</summary>
    public Type DiscoveryState { get; set; } = discoverType;
}
