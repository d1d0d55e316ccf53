using State = RibbonRoom.DiscoverableItem.Type;

namespace RibbonRoom;

// Saves what the player discovers, and grants a gem for each discovery.
public sealed partial class ItemCollectionHandler
{
    private const int GemsPerDiscoveredItem = 1;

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

    private List<ItemInfo>? GetSavedItemsWithDiscoveryState(State state) =>
        state switch
        {
            State.Discovered => _player.SeenItemList,
            State.RewardCollectable => _player.RewardClaimableItemList,
            State.SeenElseWhere => _player.SeenElseWhereItemList,
            _ => null,
        };

    /// <returns>The number of gems that the player gets for the discovery.</returns>
    public int SetDiscoveryStateAndGrantGemIfDue(DiscoverableItem item, State state) =>
        CurrentGame.ChangeSaveOrRestore(() =>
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
        });

    private void SaveNewDiscoveryState(DiscoverableItem item, State previousState, State state)
    {
        item.DiscoveryState = state;
        SaveChanges.RunIfUndone(() => item.DiscoveryState = previousState);
        GetSavedItemsWithDiscoveryState(previousState)?.Remove(item.ItemInfo);
        GetSavedItemsWithDiscoveryState(state)?.Add(item.ItemInfo);
    }

    /// <summary>Adds the gem to the save. The counter on the screen is updated later, when the flying gem arrives.</summary>
    private void GrantGemForItem(DiscoverableItem item) =>
        _player.Wallet.Add(CollectableType.Gem, GemsPerDiscoveredItem, $"item_collection_{item.ItemInfo}");
}
