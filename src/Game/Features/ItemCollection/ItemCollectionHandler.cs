using State = RibbonRoom.ItemCollectionElement.Type;

namespace RibbonRoom;

/// <summary>Knows which items the player has had or only seen, and pays a gem for each find.</summary>
public sealed partial class ItemCollectionHandler : FeatureHandlerBase
{
    private const int RewardOnCollect = 1;

    private readonly ItemCollectionConfig _remote;
    private readonly BoardEntity _player;
    private readonly Dictionary<ItemInfo, ItemCollectionElement> _elements = [];

    public ItemCollectionHandler(ItemCollectionConfig remote, BoardData boardData, BoardEntity player, ItemCollectionData data)
    {
        (_remote, BoardData, _player, Data) = (remote, boardData, player, data);
        (ID, IsInitialized) = (FeatureIDs.MainItemCollection, true);
    }

    /// <summary>What the player has seen; none before the record is loaded.</summary>
    public static ItemCollectionHandler? Current => CurrentGame.Features?.GetHandler<ItemCollectionHandler>();

    public BoardData BoardData { get; }

    public ItemCollectionData Data { get; }

    public override bool IsActive => true;

    public bool IsUnlocked { get; private set; }

    /// <summary>Whether a find waits in the album for its gem; if not, it is discovered at once and pays nothing.</summary>
    public bool GemActive => _remote.GemActive;

    public int UnlockedLevel => _remote.UnlockedLevel;

    public override void Initialize()
    {
        RolloutCheckForGem();
        CreateItemCollectionElements();
        TryUnlock();
    }

    public override void ProcessLevelUp() => TryUnlock();

    /// <summary>Of the main board, and of the events and features that have brought their own.</summary>
    internal IEnumerable<ItemCollectionElement> Elements => _elements.Values;

    /// <summary>An item of a retired chain is still the same item.</summary>
    public ItemCollectionElement? GetItemCollectionElement(ItemInfo item) =>
        _elements.GetValueOrDefault(new(ItemChainManager.GetSetIDFromArchivedID(item.SetID), item.Level));

    public bool IsInCollection(ItemInfo item) => GetItemCollectionElement(item) is { IsVisibleInCollection: true };

    public bool IsNewItem(ItemInfo item) => GetItemCollectionElement(item) is { DiscoverType: State.SeenElseWhere or State.Unknown };

    public State GetDiscoverType(ItemInfo item) => GetItemCollectionElement(item)?.DiscoverType ?? State.Unknown;

    public bool TryAddToDiscoveredListCheckGemActive(ItemInfo item) =>
        GemActive ? TryAddToRewardClaimableItemList(item) : TryAddToDiscoveredItemList(item);

    public bool TryAddToRewardClaimableItemList(ItemInfo item) => TryAdvance(item, State.RewardCollectable);

    public bool TryAddToDiscoveredItemList(ItemInfo item) => TryAdvance(item, State.Discovered);

    public bool TryAddToSeenElseWhereItemList(ItemInfo item) => TryAdvance(item, State.SeenElseWhere);

    /// <summary>The states are numbered from the best known to the least, and play only ever moves towards the former.</summary>
    private bool TryAdvance(ItemInfo item, State state)
    {
        if (GetItemCollectionElement(item) is not { } element || element.DiscoverType <= state)
            return false;
        SetState(element, state);
        return true;
    }

    private List<ItemInfo>? ListOf(State state) =>
        state switch
        {
            State.Discovered => _player.SeenItemList,
            State.RewardCollectable => _player.RewardClaimableItemList,
            State.SeenElseWhere => _player.SeenElseWhereItemList,
            _ => null,
        };

    public void SetState(ItemCollectionElement element, State state)
    {
        var former = element.DiscoverType;
        if (state == former)
            return;
        element.DiscoverType = state;
        ListOf(former)?.Remove(element.ItemInfo);
        ListOf(state)?.Add(element.ItemInfo);
        if (state == (GemActive ? State.RewardCollectable : State.Discovered))
            EventBus<ReportEvent.ItemCollectionItemUnlocked>.Raise(new(element));
        else if (state == State.Discovered)
            CollectReward(element);
        EventBus<ItemCollectionEvents.ModifyListsOnChangeType>.Raise(new());
        SaveBoard();
    }

    /// <summary>The counter on screen moves only when the album's flying gem arrives.</summary>
    private static void CollectReward(ItemCollectionElement element) =>
        Wallet.Gain(CollectableType.Gem, RewardOnCollect, $"item_collection_{element.ItemInfo}");

    private void TryUnlock()
    {
        if (_remote.LockedActive && (IsUnlocked || _player.User.Level < UnlockedLevel))
            return;
        IsUnlocked = true;
        EventBus<ItemCollectionEvents.Unlocked>.Raise(new());
    }
}
