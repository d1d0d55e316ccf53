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

    /// <summary>Told the former state after every write, also one that changed nothing.</summary>
    public event Action<Type, ItemCollectionElement>? OnTypeChanged;

    public BoardItemData BoardItemData { get; } = boardItemData;

    public ItemInfo ItemInfo { get; } = boardItemData.ToItemInfo();

    /// <summary>Whether a tab of the album shows it.</summary>
    public bool IsVisibleInCollection { get; set; }

    public Type DiscoverType
    {
        get;
        set
        {
            (var former, field) = (field, value);
            OnTypeChanged?.Invoke(former, this);
        }
    } = discoverType;

    public void Claim() => DiscoverType = Type.Discovered;
}
