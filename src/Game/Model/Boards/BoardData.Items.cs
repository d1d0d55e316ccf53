namespace RibbonRoom;

public partial class BoardData
{
    public ItemSetLookup ItemSetLookup => field ??= new(BoardItemDictionary, BoardItemDictionaryVariant);

    public List<BoardItemSetData> GetAllItemSets() => ItemSetLookup.ItemSets;

    /// <summary>Returns the set with exactly this ID, even if its chain has reached a later generation.</summary>
    public BoardItemSetData? GetExactItemSet(int setID)
    {
        ItemSetLookup.TryGetItemSet(ItemChainManager.GetSetIDFromArchivedID(setID), out var set);
        return set;
    }

    /// <summary>Returns the set's counterpart in the current generation of its chain.</summary>
    public BoardItemSetData? GetBoardItemSet(int setID) => FindItemSetOfActiveLink(setID) ?? GetExactItemSet(setID);

    public List<BoardItemData>? FindItems(int setID) => GetExactItemSet(setID)?.Items;

    /// <summary>Returns the item's counterpart in the current generation of its chain.</summary>
    public BoardItemData? GetBoardItemData(int setID, int level, bool skipWarning = false)
    {
        if (FindItemSetOfActiveLink(setID) is { } set)
            foreach (var item in set.Items)
                if (item.Level == level)
                    return item;
        return GetExactItemData(setID, level, skipWarning);
    }

    public BoardItemData? GetBoardItemData(ItemInfo itemInfo, bool skipWarning = false) =>
        GetBoardItemData(itemInfo.SetID, itemInfo.Level, skipWarning);

    /// <summary>Returns the item with exactly this set and level, even if its chain has reached a later generation.</summary>
    public BoardItemData? GetExactItemData(int setID, int level, bool skipWarning = false)
    {
        setID = ItemChainManager.GetSetIDFromArchivedID(setID);
        if (GetExactItemSet(setID) is { } set && level >= 1 && level <= set.Items.Count)
            return set.Items[level - 1];
        if (!skipWarning)
            LogManager.LogWarning($"Warning! SetID {setID} or LevelID {level} is invalid!");
        return null;
    }

    public BoardItemData? GetExactItemData(ItemInfo itemInfo, bool skipWarning = false) =>
        GetExactItemData(itemInfo.SetID, itemInfo.Level, skipWarning);

    /// <summary>Returns the item into which two items of this set and level merge. Archived items still merge with each other.</summary>
    public BoardItemData? GetMergedItemData(int setID, int level)
    {
        if (ItemSetLookup.TryGetItemSet(setID, out var set))
            return level < set.Items.Count ? GetExactItemData(setID, level + 1) : set.ItemSpawnedByLastLevel;
        if (setID < ItemChainManager.ARCHIVED_ID_OFFSET)
            LogManager.LogWarning($"invalid setID '{setID}' or Level '{level}' ");
        return null;
    }

    public bool IsItemMaxLevel(int setID, int level) => GetExactItemSet(setID)?.Items.Count == level;

    public bool IsItemMaxLevel(ItemInfo itemInfo) => IsItemMaxLevel(itemInfo.SetID, itemInfo.Level);

    /// <summary>Returns the price at which the item is sold, or -1 if it has none.</summary>
    public int GetSellPrice(ItemEntity item) => FindPrice(GetExactItemSet(item.SetID)?.PriceGroup?.ItemPriceList, item.Level) ?? -1;

    public int GetJellyGemPrice(ItemEntity item)
    {
        var initialCells = IsEventBoard() ? null : CurrentGame.Balance.BalanceInitialBoardConfig?.InitialPositionData;
        var initialCell = initialCells?.ElementAtOrDefault(GetPositionIndex(item.BoardIndex));
        if (initialCell is { IsItemLocked: true })
            return initialCell.JellyItemGemCount;
        ItemSetLookup.TryGetItemSet(item.SetID, out var set);
        return FindPrice(set?.JellyGroupData?.JellyPriceList, item.Level) ?? 0;
    }

    /// <summary>Returns the player level and task from which a merge into this item may create a bubble, or (-1, -1) for never.</summary>
    public (int MinLevel, int MinTask) GetBubbleConditions(
        ItemInfo itemInfo,
        out BalanceBubbleConfigModel.BalanceBubbleItemModel bubbleData
    )
    {
        var (minLevel, minTask) = BalanceConfig.GetBubbleRequirements(itemInfo.SetID, itemInfo.Level, out bubbleData!);
        const int never = -1;
        if (minLevel == never || minTask == never)
            return (never, never);
        if (GetExactItemSet(itemInfo.SetID) == null || IsItemMaxLevel(itemInfo))
            return (never, never);
        return (minLevel, minTask);
    }

    public (int MinLevel, int MinTask) GetBubbleConditions(
        ItemEntity item,
        out BalanceBubbleConfigModel.BalanceBubbleItemModel bubbleData
    ) => GetBubbleConditions(item.ToItemInfo(), out bubbleData);

    public List<BoardItemData> FindItems(Type[] types) =>
        [.. from set in GetAllItemSets() from item in set.Items from type in types where type.IsInstanceOfType(item) select item];

    public List<BoardItemData> GetAllItems() => [.. GetAllItemSets().SelectMany(set => FindItems(set.SetID) ?? [])];

    private static BoardItemSetData? FindItemSetOfActiveLink(int setID)
    {
        var defaultSetID = ItemChainManager.GetDefaultSetIDFromArchivedID(setID);
        var activeLink = CurrentGame.ItemChains.FindActiveLinkByDefaultSetID(defaultSetID);
        var activeSetID = activeLink?.FindSetIdInThisGeneration(setID);
        return activeSetID == null ? null : CurrentGame.MainBoardData.GetExactItemSet(activeSetID.Value);
    }

    private static int? FindPrice(List<int>? prices, int level) =>
        prices != null && level >= 1 && level <= prices.Count ? prices[level - 1] : null;
}
