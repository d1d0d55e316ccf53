namespace RibbonRoom;

public partial class BoardData
{
    public BoardItemDictionaryHandler BoardItemDictionaryHandler => field ??= new(BoardItemDictionary, BoardItemDictionaryVariant);

    public List<BoardItemSetData> GetAllSets() => BoardItemDictionaryHandler.Values;

    /// <summary>The very set of this id, whatever generation its chain has reached.</summary>
    public BoardItemSetData? GetExactItemSet(int setID)
    {
        BoardItemDictionaryHandler.TryGetValue(ItemChainManager.GetSetIDFromArchivedID(setID), out var set);
        return set;
    }

    /// <summary>The set that stands for this id in the generation its chain has reached.</summary>
    public BoardItemSetData? GetBoardItemSet(int setID) => ActiveLinkSet(setID) ?? GetExactItemSet(setID);

    public List<BoardItemData>? GetBoardItemSetItems(int setID) => GetExactItemSet(setID)?.Items;

    /// <summary>The item that stands for this one in the generation its chain has reached.</summary>
    public BoardItemData? GetBoardItemData(int setID, int level, bool skipWarning = false)
    {
        if (ActiveLinkSet(setID) is { } set)
            foreach (var item in set.Items)
                if (item.Level == level)
                    return item;
        return GetExactItemData(setID, level, skipWarning);
    }

    public BoardItemData? GetBoardItemData(ItemInfo itemInfo, bool skipWarning = false) =>
        GetBoardItemData(itemInfo.SetID, itemInfo.Level, skipWarning);

    /// <summary>The very item of this set and level, whatever generation its chain has reached.</summary>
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

    /// <summary>What two such items merge into, by the set of their definition: retired items still merge with each other.</summary>
    public BoardItemData? GetMergedItemData(int setID, int level)
    {
        if (BoardItemDictionaryHandler.TryGetValue(setID, out var set))
            return level < set.Items.Count ? GetExactItemData(setID, level + 1) : set.ItemSpawnedByLastLevel;
        if (setID < ItemChainManager.ARCHIVED_ID_OFFSET)
            LogManager.LogWarning($"invalid setID '{setID}' or Level '{level}' ");
        return null;
    }

    public bool IsItemMaxLevel(int setID, int level) => GetExactItemSet(setID)?.Items.Count == level;

    public bool IsItemMaxLevel(ItemInfo itemInfo) => IsItemMaxLevel(itemInfo.SetID, itemInfo.Level);

    /// <summary>What selling pays; -1 for an item that has no price.</summary>
    public int GetItemPrice(ItemEntity item) => PriceOf(GetExactItemSet(item.SetID)?.PriceGroup?.ItemPriceList, item.Level) ?? -1;

    public int GetItemJellyPrice(ItemEntity item)
    {
        var cells = IsEvent() ? null : CurrentGame.Balance.BalanceInitialBoardConfig?.InitialPositionData;
        if (cells?.ElementAtOrDefault(GetListPosition(item.BoardIndex)) is { IsItemLocked: true } cell)
            return cell.JellyItemGemCount;
        BoardItemDictionaryHandler.TryGetValue(item.SetID, out var set);
        return PriceOf(set?.JellyGroupData?.JellyPriceList, item.Level) ?? 0;
    }

    /// <summary>From which player level and task a merge into this item may blow a bubble; (-1, -1) for never.</summary>
    public (int MinLevel, int MinTask) GetItemBubbleData(ItemInfo itemInfo, out BalanceBubbleConfigModel.BalanceBubbleItemModel bubbleData)
    {
        var (minLevel, minTask) = BalanceConfig.GetItemBubbleInformation(itemInfo.SetID, itemInfo.Level, out bubbleData!);
        bool never = minLevel == -1 || minTask == -1 || GetExactItemSet(itemInfo.SetID) == null || IsItemMaxLevel(itemInfo);
        return never ? (-1, -1) : (minLevel, minTask);
    }

    public (int MinLevel, int MinTask) GetItemBubbleData(ItemEntity item, out BalanceBubbleConfigModel.BalanceBubbleItemModel bubbleData) =>
        GetItemBubbleData(item.ToItemInfo(), out bubbleData);

    public List<BoardItemData> GetBoardItemSetItems(Type[] types) =>
        [.. from set in GetAllSets() from item in set.Items from type in types where type.IsInstanceOfType(item) select item];

    public List<BoardItemData> GetAllBoardDataItems() => [.. GetAllSets().SelectMany(set => GetBoardItemSetItems(set.SetID) ?? [])];

    private static BoardItemSetData? ActiveLinkSet(int setID) =>
        CurrentGame.Chains.FindActiveLinkByDefaultSetID(ItemChainManager.GetDefaultSetIDFromArchivedID(setID))?.CounterpartOf(setID) is { } active
            ? CurrentGame.MainBoard.GetExactItemSet(active)
            : null;

    private static int? PriceOf(List<int>? prices, int level) =>
        prices != null && level >= 1 && level <= prices.Count ? prices[level - 1] : null;
}
