using State = RibbonRoom.DiscoverableItem.Type;

namespace RibbonRoom;

/// <summary>Knows which items the player has discovered or only seen, and unlocks the collection.</summary>
public sealed partial class ItemCollectionHandler : FeatureHandlerBase, IItemCollection
{
    private readonly ItemCollectionConfig _config;
    private readonly PlayerSave _player;
    private readonly Dictionary<ItemInfo, DiscoverableItem> _discoverableItemsByItemInfo = [];

    public ItemCollectionHandler(ItemCollectionConfig remote, BoardData boardData, PlayerSave player, ItemCollectionData data)
    {
        ID = FeatureIDs.ItemCollection;
        IsAvailable = true;
        _config = remote;
        _player = player;
        BoardData = boardData;
        CollectionData = data;
    }

    /// <summary>Null before the save is loaded.</summary>
    public static ItemCollectionHandler? Current => CurrentGame.Features?.GetHandler<ItemCollectionHandler>();

    public BoardData BoardData { get; }

    public ItemCollectionData CollectionData { get; }

    public override bool IsActive => true;

    public bool IsUnlocked { get; private set; }

    /// <summary>
    /// True if the player can claim a gem for each new item. If false, new items count as discovered immediately, without a gem.
    /// </summary>
    public bool AreDiscoveryGemsEnabled => _config.GemActive;

    public int UnlockLevel => _config.UnlockedLevel;

    public override void Initialize()
    {
        DiscardUnclaimedGemsIfGemsDisabled();
        CreateDiscoverableItems();
        UnlockIfPlayerLevelReached();
    }

    public override void OnLevelUp() => UnlockIfPlayerLevelReached();

    /// <summary>The items of the main board, and those that events and features have added.</summary>
    internal IEnumerable<DiscoverableItem> DiscoverableItems => _discoverableItemsByItemInfo.Values;

    /// <summary>Finds the item even if its set was archived and therefore has another id now.</summary>
    public DiscoverableItem? FindDiscoverableItem(ItemInfo item) =>
        _discoverableItemsByItemInfo.GetValueOrDefault(new(ItemChainManager.GetSetIdBeforeArchiving(item.SetID), item.Level));

    public bool IsVisibleInCollection(ItemInfo item) => FindDiscoverableItem(item) is { IsVisibleInCollection: true };

    public bool IsUndiscovered(ItemInfo item) => FindDiscoverableItem(item) is { DiscoveryState: State.SeenElseWhere or State.Unknown };

    public State GetDiscoveryState(ItemInfo item) => FindDiscoverableItem(item)?.DiscoveryState ?? State.Unknown;

    private void UnlockIfPlayerLevelReached()
    {
        var isLevelTooLow = _player.User.Level < UnlockLevel;
        if (_config.LockedActive && (IsUnlocked || isLevelTooLow))
            return;
        IsUnlocked = true;
        EventBus<ItemCollectionEvents.ItemCollectionUnlocked>.Raise(new());
    }
}
