using State = RibbonRoom.DiscoverableItem.Type;

namespace RibbonRoom;

// Creates the items of the collection from the saved lists at every start, and removes items from these lists.
public sealed partial class ItemCollectionHandler
{
    private static readonly State[] DiscoveryStatesWithSavedItems = [State.Discovered, State.SeenElseWhere, State.RewardCollectable];

    /// <summary>Adds the items of other features. They are not on any tab.</summary>
    public void AddItemsToCollection(IEnumerable<BoardItemSetData> sets) => AddItemsToCollection(sets.SelectMany(set => set.Items));

    public void AddItemsToCollection(IEnumerable<BoardItemData> items)
    {
        foreach (var item in items)
            GetOrCreateDiscoverableItem(item);
    }

    /// <summary>Removes saved items that the game no longer has. Items of board weeks are kept until their event starts again.</summary>
    public void RemoveObsoleteItemsFromSave() =>
        RemoveSavedItems(item =>
            BoardData.GetItemData(item, skipWarning: true) == null
            && !FeatureIDs.IsBoardWeek(ItemChainManager.GetSetIdInFirstChainVersion(item.SetID))
        );

    /// <summary>
    /// Called when the board of an event starts again. Removes the items that exist only on this board from the saved lists, so the player
    /// can discover them again.
    /// </summary>
    public void ResetEventBoardDiscoveries(BoardData eventBoardData) =>
        RemoveSavedItems(item =>
            eventBoardData.GetItemInCurrentChainVersion(item, skipWarning: true) != null
            && BoardData.GetItemInCurrentChainVersion(item, skipWarning: true) == null
        );

    private static void Log(string message) => LogManager.Log("ITEM COLLECTION: " + message);

    private void RemoveSavedItems(Predicate<ItemInfo> shouldRemove)
    {
        foreach (var state in DiscoveryStatesWithSavedItems)
            GetSavedItemsWithDiscoveryState(state)!.RemoveAll(shouldRemove);
        SavePlayerData();
    }

    private void DiscardUnclaimedGemsIfGemsDisabled()
    {
        if (AreDiscoveryGemsEnabled)
            return;
        _player.SeenItemList.AddRange(_player.RewardClaimableItemList);
        _player.RewardClaimableItemList.Clear();
    }

    private void CreateDiscoverableItems()
    {
        _discoverableItemsByItemInfo.Clear();
        AddAlwaysDiscoveredItems();
        AddItemsShownOnTabs();

        AddItemsToCollection(BoardData.GetAllItemSets());
    }

    private void AddAlwaysDiscoveredItems()
    {
        foreach (var itemInfo in CollectionData.AlwaysDiscoveryItems)
        {
            var item = BoardData.GetItemInCurrentChainVersion(itemInfo);
            if (item == null)
                continue;
            if (!_player.SeenItemList.Contains(itemInfo))
                _player.SeenItemList.Add(itemInfo);
            _discoverableItemsByItemInfo[item.ToItemInfo()] = new(State.Discovered, item);
        }
    }

    private void AddItemsShownOnTabs()
    {
        foreach (int setID in CollectionData.ItemCollectionTabList.SelectMany(tab => tab.SerializedItemSetList))
        {
            var set = BoardData.GetItemSet(setID);
            if (set == null)
            {
                Log($"Wrong SetID {setID}");
                continue;
            }
            foreach (var item in set.Items)
                GetOrCreateDiscoverableItem(item).IsVisibleInCollection = true;
        }
    }

    private DiscoverableItem GetOrCreateDiscoverableItem(BoardItemData item)
    {
        var key = item.ToItemInfo();
        if (!_discoverableItemsByItemInfo.TryGetValue(key, out var element))
        {
            element = new(GetSavedDiscoveryState(key), item);
            _discoverableItemsByItemInfo[key] = element;
        }
        return element;
    }

    private State GetSavedDiscoveryState(ItemInfo item)
    {
        var states = Array.FindAll(DiscoveryStatesWithSavedItems, state => GetSavedItemsWithDiscoveryState(state)!.Contains(item));
        if (states.Length == 1)
            return states[0];
        if (states.Length > 1)
            Log($"SHOULD NOT HAPPEN{states.Sum(state => 4 >> Array.IndexOf(DiscoveryStatesWithSavedItems, state))}");
        return State.Unknown;
    }
}
