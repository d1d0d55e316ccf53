namespace RibbonRoom;

public partial class BoardData
{
    public ItemSetLookup ItemSetLookup => field ??= new(BoardItemDictionary, BoardItemDictionaryVariant);

    public List<BoardItemSetData> GetAllItemSets() => ItemSetLookup.ItemSets;

    /// <summary>Returns the set with exactly this ID, even if a newer generation has replaced it in its item chain.</summary>
    public BoardItemSetData? GetItemSetWithoutReplacement(int setID)
    {
        ItemSetLookup.TryGetItemSet(ItemChainManager.GetUnarchivedSetId(setID), out var set);
        return set;
    }

    /// <summary>
    /// Returns the set that replaces the given one in the current generation of its item chain. Sets that belong to no chain are returned
    /// unchanged.
    /// </summary>
    public BoardItemSetData? GetItemSetInCurrentGeneration(int setID) =>
        FindItemSetInCurrentGeneration(setID) ?? GetItemSetWithoutReplacement(setID);

    public List<BoardItemData>? FindItems(int setID) => GetItemSetWithoutReplacement(setID)?.Items;

    /// <summary>Returns the item that replaces the given one in the current generation of its item chain.</summary>
    public BoardItemData? GetItemInCurrentGeneration(int setID, int level, bool skipWarning = false)
    {
        if (FindItemSetInCurrentGeneration(setID) is { } set)
            foreach (var item in set.Items)
                if (item.Level == level)
                    return item;
        return GetItemDataWithoutReplacement(setID, level, skipWarning);
    }

    public BoardItemData? GetItemInCurrentGeneration(ItemInfo itemInfo, bool skipWarning = false) =>
        GetItemInCurrentGeneration(itemInfo.SetID, itemInfo.Level, skipWarning);

    /// <summary>Returns the item with exactly this set and level, even if a newer generation has replaced it in its item chain.</summary>
    public BoardItemData? GetItemDataWithoutReplacement(int setID, int level, bool skipWarning = false)
    {
        setID = ItemChainManager.GetUnarchivedSetId(setID);
        if (GetItemSetWithoutReplacement(setID) is { } set && level >= 1 && level <= set.Items.Count)
            return set.Items[level - 1];
        if (!skipWarning)
            LogManager.LogWarning($"Warning! SetID {setID} or LevelID {level} is invalid!");
        return null;
    }

    public BoardItemData? GetItemDataWithoutReplacement(ItemInfo itemInfo, bool skipWarning = false) =>
        GetItemDataWithoutReplacement(itemInfo.SetID, itemInfo.Level, skipWarning);

    /// <summary>
    /// Returns the item that is created by merging two items of this set and level. Items of archived generations can still be merged with
    /// each other.
    /// </summary>
    public BoardItemData? GetMergeResult(int setID, int level)
    {
        if (ItemSetLookup.TryGetItemSet(setID, out var set))
            return level < set.Items.Count ? GetItemDataWithoutReplacement(setID, level + 1) : set.ItemSpawnedByLastLevel;
        if (setID < ItemChainManager.ArchivedSetIdOffset)
            LogManager.LogWarning($"invalid setID '{setID}' or Level '{level}' ");
        return null;
    }

    public bool IsItemAtMaxLevel(int setID, int level) => GetItemSetWithoutReplacement(setID)?.Items.Count == level;

    public bool IsItemAtMaxLevel(ItemInfo itemInfo) => IsItemAtMaxLevel(itemInfo.SetID, itemInfo.Level);

    /// <summary>Returns the price at which the item is sold, or -1 if it has none.</summary>
    public int GetSellPrice(ItemEntity item) =>
        FindPriceOfItemLevel(GetItemSetWithoutReplacement(item.SetID)?.PriceGroup?.ItemPriceList, item.Level) ?? -1;

    public int GetJellyGemPrice(ItemEntity item)
    {
        var initialCells = IsEventBoard() ? null : CurrentGame.Balance.InitialBoardConfig?.InitialPositionData;
        var initialCell = initialCells?.ElementAtOrDefault(GetCellIndex(item.BoardIndex));
        if (initialCell is { IsItemLocked: true })
            return initialCell.JellyItemGemCount;
        ItemSetLookup.TryGetItemSet(item.SetID, out var set);
        return FindPriceOfItemLevel(set?.JellyGroupData?.JellyPriceList, item.Level) ?? 0;
    }

    /// <summary>
    /// Returns the player level and the number of the task from which a merge can create this item in a bubble. Returns (-1, -1) if it
    /// never does.
    /// </summary>
    public (int MinLevel, int MinTask) GetBubbleLevelAndTaskRequirements(ItemInfo itemInfo, out BubblesConfig.BubbleItemConfig bubbleData)
    {
        var (minLevel, minTask) = BalanceConfig.GetBubbleLevelAndTaskRequirements(itemInfo.SetID, itemInfo.Level, out bubbleData!);
        const int never = -1;
        if (minLevel == never || minTask == never)
            return (never, never);
        if (GetItemSetWithoutReplacement(itemInfo.SetID) == null || IsItemAtMaxLevel(itemInfo))
            return (never, never);
        return (minLevel, minTask);
    }

    public (int MinLevel, int MinTask) GetBubbleLevelAndTaskRequirements(ItemEntity item, out BubblesConfig.BubbleItemConfig bubbleData) =>
        GetBubbleLevelAndTaskRequirements(item.ToItemInfo(), out bubbleData);

    public List<BoardItemData> FindItems(Type[] types) =>
        [.. from set in GetAllItemSets() from item in set.Items from type in types where type.IsInstanceOfType(item) select item];

    public List<BoardItemData> GetAllItems() => [.. GetAllItemSets().SelectMany(set => FindItems(set.SetID) ?? [])];

    private static BoardItemSetData? FindItemSetInCurrentGeneration(int setID)
    {
        var defaultSetID = ItemChainManager.GetFirstGenerationSetId(setID);
        var activeLink = CurrentGame.ItemChains.FindActiveLinkByFirstGenerationSetId(defaultSetID);
        var activeSetID = activeLink?.FindCounterpartSetId(setID);
        return activeSetID == null ? null : CurrentGame.MainBoardData.GetItemSetWithoutReplacement(activeSetID.Value);
    }

    private static int? FindPriceOfItemLevel(List<int>? prices, int level) =>
        prices != null && level >= 1 && level <= prices.Count ? prices[level - 1] : null;
}
