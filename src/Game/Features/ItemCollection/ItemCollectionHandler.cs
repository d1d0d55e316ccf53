using State = RibbonRoom.DiscoverableItem.Type;

namespace RibbonRoom;

/// <summary>Manages which items the player has discovered or only seen, and grants a gem for each discovery.</summary>
public sealed partial class ItemCollectionHandler : FeatureHandlerBase
{
    private const int GemsPerDiscoveredItem = 1;

    private readonly ItemCollectionConfig _config;
    private readonly PlayerSave _player;
    private readonly Dictionary<ItemInfo, DiscoverableItem> _discoverableItemsByItemInfo = [];

    public ItemCollectionHandler(ItemCollectionConfig remote, BoardData boardData, PlayerSave player, ItemCollectionData data)
    {
        ID = FeatureIDs.ItemCollection;
        IsInitialized = true;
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
    /// True if the player can claim a gem for each new item. If false, new items count as discovered at once, without a gem.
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

    /// <summary>Finds the item even if its set was archived and has another id since then.</summary>
    public DiscoverableItem? FindDiscoverableItem(ItemInfo item) =>
        _discoverableItemsByItemInfo.GetValueOrDefault(new(ItemChainManager.GetUnarchivedSetId(item.SetID), item.Level));

    public bool IsVisibleInCollection(ItemInfo item) => FindDiscoverableItem(item) is { IsVisibleInCollection: true };

    public bool IsUndiscovered(ItemInfo item) => FindDiscoverableItem(item) is { DiscoveryState: State.SeenElseWhere or State.Unknown };

    public State GetDiscoveryState(ItemInfo item) => FindDiscoverableItem(item)?.DiscoveryState ?? State.Unknown;

    public bool TryMarkObtained(ItemInfo item) => AreDiscoveryGemsEnabled ? TryMarkGemClaimable(item) : TryMarkDiscovered(item);

    public bool TryMarkGemClaimable(ItemInfo item) => TryAdvanceDiscoveryState(item, State.RewardCollectable);

    public bool TryMarkDiscovered(ItemInfo item) => TryAdvanceDiscoveryState(item, State.Discovered);

    public bool TryMarkSeenButNotObtained(ItemInfo item) => TryAdvanceDiscoveryState(item, State.SeenElseWhere);

    /// <summary>
    /// Changes the state only if the player now knows the item better than before. The enum's values are sorted from "discovered" to the
    /// least known state.
    /// </summary>
    private bool TryAdvanceDiscoveryState(ItemInfo item, State state)
    {
        var element = FindDiscoverableItem(item);
        if (element == null || element.DiscoveryState <= state)
            return false;
        SetDiscoveryStateAndGrantGemIfDue(element, state);
        return true;
    }

    private List<ItemInfo>? GetSavedItemsInDiscoveryState(State state) =>
        state switch
        {
            State.Discovered => _player.SeenItemList,
            State.RewardCollectable => _player.RewardClaimableItemList,
            State.SeenElseWhere => _player.SeenElseWhereItemList,
            _ => null,
        };

    /// <returns>The number of gems that the player gets for the discovery.</returns>
    public int SetDiscoveryStateAndGrantGemIfDue(DiscoverableItem item, State state)
    {
        var previousState = item.DiscoveryState;
        if (state == previousState)
            return 0;
        SaveNewDiscoveryState(item, previousState, state);
        var isNewlyFound = AreDiscoveryGemsEnabled ? state == State.RewardCollectable : state == State.Discovered;
        var isGemClaimed = AreDiscoveryGemsEnabled && state == State.Discovered;
        if (isNewlyFound)
            EventBus<AnalyticsEvents.ItemCollectionItemUnlocked>.Raise(new(item));
        else if (isGemClaimed)
            GrantGemForItem(item);
        EventBus<ItemCollectionEvents.DiscoveryStatesChanged>.Raise(new());
        SavePlayerData();
        return isGemClaimed ? GemsPerDiscoveredItem : 0;
    }

    private void SaveNewDiscoveryState(DiscoverableItem item, State previousState, State state)
    {
        item.DiscoveryState = state;
        GetSavedItemsInDiscoveryState(previousState)?.Remove(item.ItemInfo);
        GetSavedItemsInDiscoveryState(state)?.Add(item.ItemInfo);
    }

    /// <summary>Adds the gem to the save. The counter on the screen is updated later, when the flying gem arrives.</summary>
    private static void GrantGemForItem(DiscoverableItem item) =>
        Wallet.Add(CollectableType.Gem, GemsPerDiscoveredItem, $"item_collection_{item.ItemInfo}");

    private void UnlockIfPlayerLevelReached()
    {
        var isLevelTooLow = _player.User.Level < UnlockLevel;
        if (_config.LockedActive && (IsUnlocked || isLevelTooLow))
            return;
        IsUnlocked = true;
        EventBus<ItemCollectionEvents.ItemCollectionUnlocked>.Raise(new());
    }
}
