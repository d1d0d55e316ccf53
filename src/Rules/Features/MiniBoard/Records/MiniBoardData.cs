namespace RibbonRoom;

/// <summary>The items that can be on a mini board: the event's own sets, and the currencies of the main board.</summary>
public class MiniBoardData
{
    public MiniBoardData(InsertionOrderDictionary<int, BoardItemSetData> ownSets)
    {
        EventItemSetsById = ownSets;
        foreach (var set in ownSets.Values)
            AllItemSetsById[set.SetID] = set;
        foreach (var currency in (CollectableType[])[CollectableType.Energy, CollectableType.Gem, CollectableType.Coin])
            if (CurrentGame.MainBoardData.GetItemSet((int)currency) is { } set)
                AllItemSetsById[set.SetID] = set;
    }

    public Dictionary<int, BoardItemSetData> AllItemSetsById { get; } = [];

    public InsertionOrderDictionary<int, BoardItemSetData> EventItemSetsById { get; }

    public static bool IsCurrencyItemSet(int itemSetId) =>
        itemSetId is (int)CollectableType.Energy or (int)CollectableType.Gem or (int)CollectableType.Coin;

    public BoardItemData? GetItemData(int itemSetId, int level, bool skipWarning = false)
    {
        if (AllItemSetsById.GetValueOrDefault(itemSetId) is { } set && level >= 1 && level <= set.Items.Count)
            return set.Items[level - 1];
        if (!skipWarning)
            LogManager.LogWarning($"SetID {itemSetId} or LevelID {level} is invalid!");
        return null;
    }

    public BoardItemData? GetItemData(ItemInfo itemInfo) => GetItemData(itemInfo.SetID, itemInfo.Level);

    public BoardItemData? GetItemData<T>() => AllItemSetsById.Values.SelectMany(set => set.Items).FirstOrDefault(item => item is T);

    /// <summary>Returns the result of merging two items of this kind.</summary>
    public BoardItemData? GetMergedItemData(ItemInfo itemInfo)
    {
        var set = AllItemSetsById.GetValueOrDefault(itemInfo.SetID);
        if (set == null)
            return null;
        return itemInfo.Level < set.Items.Count ? GetItemData(itemInfo.SetID, itemInfo.Level + 1) : set.ItemSpawnedByLastLevel;
    }

    public bool IsItemAtMaxLevel(ItemInfo itemInfo) => AllItemSetsById.GetValueOrDefault(itemInfo.SetID)?.Items.Count == itemInfo.Level;

    /// <summary>Returns the item itself if it exists, or else the highest level of its set, or else a gem.</summary>
    public ItemInfo GetItemOrReplacementIfMissing(ItemInfo itemInfo)
    {
        if (GetItemData(itemInfo.SetID, itemInfo.Level, skipWarning: true) != null)
            return itemInfo;
        var set = AllItemSetsById.GetValueOrDefault(itemInfo.SetID);
        return set is { Items.Count: > 0 } ? new(itemInfo.SetID, set.Items.Count) : new((int)CollectableType.Gem, 1);
    }
}
