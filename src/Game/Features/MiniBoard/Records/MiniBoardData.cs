namespace RibbonRoom;

/// <summary>The items that can be on a mini board: the event's own sets, and the currencies of the main board.</summary>
public class MiniBoardData
{
    public MiniBoardData(SerializableDictionary<int, BoardItemSetData> ownSets)
    {
        OwnItemSets = ownSets;
        foreach (var set in ownSets.Values)
            ItemSetsById[set.SetID] = set;
        foreach (var currency in (CollectableType[])[CollectableType.Energy, CollectableType.Gem, CollectableType.Coin])
            if (CurrentGame.MainBoardData.GetExactItemSet((int)currency) is { } set)
                ItemSetsById[set.SetID] = set;
    }

    public Dictionary<int, BoardItemSetData> ItemSetsById { get; } = [];

    public SerializableDictionary<int, BoardItemSetData> OwnItemSets { get; }

    public static bool IsCurrencyItemSet(int setID) =>
        setID is (int)CollectableType.Energy or (int)CollectableType.Gem or (int)CollectableType.Coin;

    public BoardItemData? GetExactItemData(int setID, int level, bool skipWarning = false)
    {
        if (ItemSetsById.GetValueOrDefault(setID) is { } set && level >= 1 && level <= set.Items.Count)
            return set.Items[level - 1];
        if (!skipWarning)
            LogManager.LogWarning($"SetID {setID} or LevelID {level} is invalid!");
        return null;
    }

    public BoardItemData? GetBoardItemData(ItemInfo kind) => GetExactItemData(kind.SetID, kind.Level);

    public BoardItemData? GetBoardItemData<T>() => ItemSetsById.Values.SelectMany(set => set.Items).FirstOrDefault(item => item is T);

    /// <summary>Returns the result of merging two items of this kind.</summary>
    public BoardItemData? GetMergedItemData(ItemInfo kind)
    {
        var set = ItemSetsById.GetValueOrDefault(kind.SetID);
        if (set == null)
            return null;
        return kind.Level < set.Items.Count ? GetExactItemData(kind.SetID, kind.Level + 1) : set.ItemSpawnedByLastLevel;
    }

    public bool IsItemMaxLevel(ItemInfo kind) => ItemSetsById.GetValueOrDefault(kind.SetID)?.Items.Count == kind.Level;

    /// <summary>Returns the item itself if it exists, or else the highest level of its set, or else a gem.</summary>
    public ItemInfo GetItemOrReplacement(ItemInfo kind)
    {
        if (GetExactItemData(kind.SetID, kind.Level, skipWarning: true) != null)
            return kind;
        var set = ItemSetsById.GetValueOrDefault(kind.SetID);
        return set is { Items.Count: > 0 } ? new(kind.SetID, set.Items.Count) : new((int)CollectableType.Gem, 1);
    }
}
