using State = RibbonRoom.ItemCollectionElement.Type;

namespace RibbonRoom;

/// <summary>Knows which items the player has had or only seen, and pays a gem for each find.</summary>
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

    /// <summary>What the player has seen; none before the record is loaded.</summary>
    public static ItemCollectionHandler? Current => CurrentGame.Features?.GetHandler<ItemCollectionHandler>();

    public BoardData BoardData { get; }

    public ItemCollectionData Data { get; }

    public override bool IsActive => true;

    public bool IsUnlocked { get; private set; }

    /// <summary>Whether a find waits in the album for its gem; if not, it is discovered at once and pays nothing.</summary>
    public bool AreGemsEnabled => _config.GemActive;

    public int UnlockLevel => _config.UnlockedLevel;

    public override void Initialize()
    {
        DiscoverClaimableItemsIfGemsDisabled();
        CreateElements();
        UnlockIfLevelReached();
    }

    public override void OnLevelUp() => UnlockIfLevelReached();

    /// <summary>Of the main board, and of the events and features that have brought their own.</summary>
    internal IEnumerable<ItemCollectionElement> Elements => _elements.Values;

    /// <summary>An item of a retired chain is still the same item.</summary>
    public ItemCollectionElement? FindElement(ItemInfo item) =>
        _elements.GetValueOrDefault(new(ItemChainManager.GetSetIDFromArchivedID(item.SetID), item.Level));

    public bool IsInCollection(ItemInfo item) => FindElement(item) is { IsVisibleInCollection: true };

    public bool IsUndiscovered(ItemInfo item) => FindElement(item) is { DiscoveryState: State.SeenElseWhere or State.Unknown };

    public State GetDiscoveryState(ItemInfo item) => FindElement(item)?.DiscoveryState ?? State.Unknown;

    public bool TryMarkFound(ItemInfo item) => AreGemsEnabled ? TryMarkGemClaimable(item) : TryMarkDiscovered(item);

    public bool TryMarkGemClaimable(ItemInfo item) => TryAdvanceState(item, State.RewardCollectable);

    public bool TryMarkDiscovered(ItemInfo item) => TryAdvanceState(item, State.Discovered);

    public bool TryMarkSeenElsewhere(ItemInfo item) => TryAdvanceState(item, State.SeenElseWhere);

    /// <summary>The states are numbered from the best known to the least, and play only ever moves towards the former.</summary>
    private bool TryAdvanceState(ItemInfo item, State state)
    {
        var element = FindElement(item);
        if (element == null || element.DiscoveryState <= state)
            return false;
        SetState(element, state);
        return true;
    }

    private List<ItemInfo>? GetSavedList(State state) =>
        state switch
        {
            State.Discovered => _player.SeenItemList,
            State.RewardCollectable => _player.RewardClaimableItemList,
            State.SeenElseWhere => _player.SeenElseWhereItemList,
            _ => null,
        };

    public void SetState(ItemCollectionElement element, State state)
    {
        var previousState = element.DiscoveryState;
        if (state == previousState)
            return;
        element.DiscoveryState = state;
        GetSavedList(previousState)?.Remove(element.ItemInfo);
        GetSavedList(state)?.Add(element.ItemInfo);
        var stateOfNewFinds = AreGemsEnabled ? State.RewardCollectable : State.Discovered;
        if (state == stateOfNewFinds)
            EventBus<ReportEvents.ItemCollectionItemUnlocked>.Raise(new(element));
        else if (state == State.Discovered)
            GrantGem(element);
        EventBus<ItemCollectionEvents.DiscoveryStatesChanged>.Raise(new());
        SaveBoard();
    }

    /// <summary>The counter on screen moves only when the album's flying gem arrives.</summary>
    private static void GrantGem(ItemCollectionElement element) =>
        Wallet.Add(CollectableType.Gem, GemsPerItem, $"item_collection_{element.ItemInfo}");

    private void UnlockIfLevelReached()
    {
        if (_config.LockedActive && (IsUnlocked || _player.User.Level < UnlockLevel))
            return;
        IsUnlocked = true;
        EventBus<ItemCollectionEvents.ItemCollectionUnlocked>.Raise(new());
    }
}
