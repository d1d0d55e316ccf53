namespace RibbonRoom;

public partial class BoardData
{
    public ItemSetLookup ItemSetLookup => field ??= new(this);

    public List<BoardItemSetData> GetAllItemSets() => ItemSetLookup.ItemSets;

    /// <summary>Returns the set with exactly this ID, even if another set has replaced it.</summary>
    public BoardItemSetData? GetItemSet(int itemSetId)
    {
        ItemSetLookup.TryGetItemSet(ItemChainManager.GetSetIdBeforeArchiving(itemSetId), out var set);
        return set;
    }

    /// <summary>
    /// Returns the set that replaces the given one at the player's current level. Sets that are not part of an item chain are returned
    /// unchanged.
    /// </summary>
    public BoardItemSetData? GetItemSetInCurrentChainVersion(int itemSetId) =>
        FindItemSetInCurrentChainVersion(itemSetId) ?? GetItemSet(itemSetId);

    public List<BoardItemData>? FindItems(int itemSetId) => GetItemSet(itemSetId)?.Items;

    /// <summary>Returns the item that replaces the given one at the player's current level.</summary>
    public BoardItemData? GetItemInCurrentChainVersion(int itemSetId, int level, bool skipWarning = false)
    {
        if (FindItemSetInCurrentChainVersion(itemSetId) is { } set)
            foreach (var item in set.Items)
                if (item.Level == level)
                    return item;
        return GetItemData(itemSetId, level, skipWarning);
    }

    public BoardItemData? GetItemInCurrentChainVersion(ItemInfo itemInfo, bool skipWarning = false) =>
        GetItemInCurrentChainVersion(itemInfo.SetID, itemInfo.Level, skipWarning);

    /// <summary>Returns the item with exactly this set and level, even if another set has replaced its set.</summary>
    public BoardItemData? GetItemData(int itemSetId, int level, bool skipWarning = false)
    {
        itemSetId = ItemChainManager.GetSetIdBeforeArchiving(itemSetId);
        if (GetItemSet(itemSetId) is { } set && level >= 1 && level <= set.Items.Count)
            return set.Items[level - 1];
        if (!skipWarning)
            LogManager.LogWarning($"Warning! SetID {itemSetId} or LevelID {level} is invalid!");
        return null;
    }

    public BoardItemData? GetItemData(ItemInfo itemInfo, bool skipWarning = false) =>
        GetItemData(itemInfo.SetID, itemInfo.Level, skipWarning);

    /// <summary>Returns the item that is created by merging two items of this set and level, even if the set has been replaced.</summary>
    public BoardItemData? GetMergeResult(int itemSetId, int level)
    {
        if (ItemSetLookup.TryGetItemSet(itemSetId, out var set))
            return level < set.Items.Count ? GetItemData(itemSetId, level + 1) : set.ItemSpawnedByLastLevel;
        if (itemSetId < ItemChainManager.ItemSetIdOffsetOfArchivedItems)
            LogManager.LogWarning($"invalid setID '{itemSetId}' or Level '{level}' ");
        return null;
    }

    public bool IsItemAtMaxLevel(int itemSetId, int level) => GetItemSet(itemSetId)?.Items.Count == level;

    public bool IsItemAtMaxLevel(ItemInfo itemInfo) => IsItemAtMaxLevel(itemInfo.SetID, itemInfo.Level);

    /// <summary>Returns the price at which the item is sold, or -1 if it has none.</summary>
    public int GetSellPrice(ItemEntity item) => FindPriceByItemLevel(GetItemSet(item.SetID)?.PriceGroup?.ItemPriceList, item.Level) ?? -1;

    public int GetGemPriceToRemoveJelly(ItemEntity item)
    {
        var initialCells = IsEventBoard() ? null : CurrentGame.Balance.InitialBoardConfig?.InitialPositionData;
        var initialCell = initialCells?.ElementAtOrDefault(GetCellIndex(item.BoardIndex));
        if (initialCell is { IsItemLocked: true })
            return initialCell.JellyItemGemCount;
        ItemSetLookup.TryGetItemSet(item.SetID, out var set);
        return FindPriceByItemLevel(set?.JellyGroupData?.JellyPriceList, item.Level) ?? 0;
    }

    public List<BoardItemData> FindItems(Type[] types) =>
        [.. from set in GetAllItemSets() from item in set.Items from type in types where type.IsInstanceOfType(item) select item];

    public List<BoardItemData> GetAllItems() => [.. GetAllItemSets().SelectMany(set => FindItems(set.SetID) ?? [])];

    private static BoardItemSetData? FindItemSetInCurrentChainVersion(int itemSetId)
    {
        var setIdInFirstVersion = ItemChainManager.GetSetIdInFirstChainVersion(itemSetId);
        var activeVersion = CurrentGame.ItemChains.FindActiveChainVersionBySetIdInFirstVersion(setIdInFirstVersion);
        var activeSetID = activeVersion?.FindReplacementSetId(itemSetId);
        return activeSetID == null ? null : CurrentGame.MainBoardData.GetItemSet(activeSetID.Value);
    }

    private static int? FindPriceByItemLevel(List<int>? prices, int itemLevel) =>
        prices != null && itemLevel >= 1 && itemLevel <= prices.Count ? prices[itemLevel - 1] : null;
}
