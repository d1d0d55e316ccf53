using State = RibbonRoom.ItemCollectionElement.Type;

namespace RibbonRoom;

/// <summary>Manages which items the player has discovered or only seen, and grants a gem for each discovery.</summary>
public sealed partial class ItemCollectionHandler : FeatureHandlerBase
{
    private const int GemsPerItem = 1;

    private readonly ItemCollectionConfig _config;
    private readonly BoardEntity _player;
    private readonly Dictionary<ItemInfo, ItemCollectionElement> _elements = [];

    public ItemCollectionHandler(ItemCollectionConfig remote, BoardData boardData, BoardEntity player, ItemCollectionData data)
    {
        ID = FeatureIDs.MainItemCollection;
        IsInitialized = true;
        _config = remote;
        _player = player;
        BoardData = boardData;
        Data = data;
    }

    /// <summary>Null before the save is loaded.</summary>
    public static ItemCollectionHandler? Current => CurrentGame.Features?.GetHandler<ItemCollectionHandler>();

    public BoardData BoardData { get; }

    public ItemCollectionData Data { get; }

    public override bool IsActive => true;

    public bool IsUnlocked { get; private set; }

    /// <summary>
    /// True if the player can claim a gem for each new item. If false, new items count as discovered at once, without a gem.
    /// </summary>
    public bool AreGemsEnabled => _config.GemActive;

    public int UnlockLevel => _config.UnlockedLevel;

    public override void Initialize()
    {
        DiscoverClaimableItemsIfGemsDisabled();
        CreateElements();
        UnlockIfLevelReached();
    }

    public override void OnLevelUp() => UnlockIfLevelReached();

    /// <summary>The items of the main board, and those that events and features have added.</summary>
    internal IEnumerable<ItemCollectionElement> Elements => _elements.Values;

    /// <summary>Items of archived chains are found under their original set id.</summary>
    public ItemCollectionElement? FindElement(ItemInfo item) =>
        _elements.GetValueOrDefault(new(ItemChainManager.GetSetIDFromArchivedID(item.SetID), item.Level));

    public bool IsInCollection(ItemInfo item) => FindElement(item) is { IsVisibleInCollection: true };

    public bool IsUndiscovered(ItemInfo item) => FindElement(item) is { DiscoveryState: State.SeenElseWhere or State.Unknown };

    public State GetDiscoveryState(ItemInfo item) => FindElement(item)?.DiscoveryState ?? State.Unknown;

    public bool TryMarkFound(ItemInfo item) => AreGemsEnabled ? TryMarkGemClaimable(item) : TryMarkDiscovered(item);

    public bool TryMarkGemClaimable(ItemInfo item) => TryAdvanceDiscoveryState(item, State.RewardCollectable);

    public bool TryMarkDiscovered(ItemInfo item) => TryAdvanceDiscoveryState(item, State.Discovered);

    public bool TryMarkSeenElsewhere(ItemInfo item) => TryAdvanceDiscoveryState(item, State.SeenElseWhere);

    /// <summary>
    /// Changes the state only if the player knows the item better than before. The enum is sorted from the best known state to the least
    /// known.
    /// </summary>
    private bool TryAdvanceDiscoveryState(ItemInfo item, State state)
    {
        var element = FindElement(item);
        if (element == null || element.DiscoveryState <= state)
            return false;
        SetDiscoveryState(element, state);
        return true;
    }

    private List<ItemInfo>? GetSavedItemsInState(State state) =>
        state switch
        {
            State.Discovered => _player.SeenItemList,
            State.RewardCollectable => _player.RewardClaimableItemList,
            State.SeenElseWhere => _player.SeenElseWhereItemList,
            _ => null,
        };

    public void SetDiscoveryState(ItemCollectionElement element, State state)
    {
        var previousState = element.DiscoveryState;
        if (state == previousState)
            return;
        element.DiscoveryState = state;
        GetSavedItemsInState(previousState)?.Remove(element.ItemInfo);
        GetSavedItemsInState(state)?.Add(element.ItemInfo);
        var isNewlyFound = state == (AreGemsEnabled ? State.RewardCollectable : State.Discovered);
        var isGemClaimed = AreGemsEnabled && state == State.Discovered;
        if (isNewlyFound)
            EventBus<ReportEvents.ItemCollectionItemUnlocked>.Raise(new(element));
        else if (isGemClaimed)
            GrantGem(element);
        EventBus<ItemCollectionEvents.DiscoveryStatesChanged>.Raise(new());
        SaveBoard();
    }

    /// <summary>The counter on the screen is updated later, when the flying gem arrives.</summary>
    private static void GrantGem(ItemCollectionElement element) =>
        Wallet.Add(CollectableType.Gem, GemsPerItem, $"item_collection_{element.ItemInfo}");

    private void UnlockIfLevelReached()
    {
        var isLevelTooLow = _player.User.Level < UnlockLevel;
        if (_config.LockedActive && (IsUnlocked || isLevelTooLow))
            return;
        IsUnlocked = true;
        EventBus<ItemCollectionEvents.ItemCollectionUnlocked>.Raise(new());
    }
}
