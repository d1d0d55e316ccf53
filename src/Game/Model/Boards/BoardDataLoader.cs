using Newtonsoft.Json.Linq;

namespace RibbonRoom;

/// <summary>Reads the boards, their item sets and the item chains from the content folder.</summary>
public static class BoardDataLoader
{
    public const string MainBoardFilePath = "board/main-board.json";
    public const string ItemChainsFilePath = "items/chains.json";

    private static BoardData? _mainBoard;

    public static BoardData LoadMainBoard()
    {
        if (_mainBoard != null)
            return _mainBoard;
        var board = ReadBoard(Assets.ReadText);
        board.StoryData = StoryData.Load();
        board.TimeLimitedTaskData = TimeLimitedTaskData.Load();
        board.MetaData = MakeoverContent.Load().CreateMakeoverData(MetaTaskPlan.Load());
        _mainBoard = board;
        return board;
    }

    /// <summary>Must be called when the active content packs may have changed.</summary>
    public static void ClearCache() => _mainBoard = null;

    /// <param name="read">Returns the text of a file in the content folder.</param>
    public static BoardData ReadBoard(Func<string, string> read) => ReadBoard<BoardData>(JObject.Parse(read(MainBoardFilePath)), read);

    /// <summary>Reads the item sets of a feature. The format is the same as for the board's own sets.</summary>
    /// <param name="file">The path in the content folder.</param>
    /// <param name="featureID">The feature to which the items belong.</param>
    public static InsertionOrderDictionary<int, BoardItemSetData> ReadItemSets(string file, int featureID)
    {
        var sets = new InsertionOrderDictionary<int, BoardItemSetData>();
        foreach (var (set, _) in ItemSetReader.ReadItemSets(Assets.ReadText(file)))
        {
            set.FeatureID = featureID;
            set.Items.ForEach(item => item.FeatureID = featureID);
            sets.Add(set.SetID, set);
        }
        return sets;
    }

    /// <summary>Returns null if the event's theme or board is missing.</summary>
    public static BoardWeekThemeData? ReadBoardWeekThemeData(int index)
    {
        var eventText = Assets.ReadTextOrNull($"events/{index}/event.json");
        if (eventText == null)
            return null;
        var boardText = Assets.ReadTextOrNull($"events/{index}/board.json");
        if (boardText == null)
            return null;
        var data = ParseBoardWeekThemeData(eventText);
        data.Index = index;
        var boardSkin = JObject.Parse(boardText)[nameof(BoardData.BoardConfigurableUIData)];
        data.BoardSkin = boardSkin?.ToObject<BoardConfigurableUIData>(ItemSetReader.Serializer);
        return data;
    }

    public static BoardWeekThemeData ParseBoardWeekThemeData(string text) =>
        JObject.Parse(text).ToObject<BoardWeekThemeData>(ItemSetReader.Serializer)!;

    /// <summary>Reads an event's board. Its file contains only the differences from the main board.</summary>
    public static BoardWeekBoardData ReadBoardWeekBoard(int index) =>
        ReadBoardWeekBoard(Assets.ReadText($"events/{index}/board.json"), Assets.ReadText);

    public static BoardWeekBoardData ReadBoardWeekBoard(string text, Func<string, string> read)
    {
        var json = JObject.Parse(Assets.ReadText(MainBoardFilePath));
        json.Merge(JObject.Parse(text), new() { MergeArrayHandling = MergeArrayHandling.Replace });
        return ReadBoard<BoardWeekBoardData>(json, read);
    }

    private static T ReadBoard<T>(JObject json, Func<string, string> read)
        where T : BoardData
    {
        var files = ItemSetReader.RemoveAndGetProperty(json, "ItemFiles")!.Values<string>();
        var boosters = ItemSetReader.RemoveAndGetProperty(json, nameof(BoardData.BoosterItemList))!;
        var board = json.ToObject<T>(ItemSetReader.Serializer)!;
        board.BoosterItemList = [.. boosters.Select(ReadBooster)];
        foreach (string? file in files)
            ItemSetReader.AddItemSetsToBoard(read(file!), board);

        board.CoinCollectable = GetFirstCollectable(board.CoinSetID);
        board.GemCollectable = GetFirstCollectable(board.GemSetID);
        board.XPCollectable = GetFirstCollectable(board.XPSetID);
        return board;

        CollectableBoardItem GetFirstCollectable(int setID) => (CollectableBoardItem)board.BoardItemDictionary[setID].Items[0];
    }

    private static BoosterData ReadBooster(JToken json)
    {
        var boosterType = (BoosterType)(int)json["ID"]!;
        return (BoosterData)json.ToObject(BoosterData.GetDataTypeOfBooster(boosterType), ItemSetReader.Serializer)!;
    }

    /// <summary>Reads all item chains with all their generations, called links. The chains are sorted by their indexes.</summary>
    public static List<ItemChain> ReadItemChains(Func<string, string> read)
    {
        var entries = JArray.Parse(read(ItemChainsFilePath)).ToObject<List<ChainEntry>>(ItemSetReader.Serializer)!;
        List<ItemChain> chains = [.. entries.Select(CreateItemChain)];
        foreach (var (chain, entry) in chains.Zip(entries))
            chain.ChildChains = [.. entry.Children?.Select(index => chains[index]) ?? []];
        return chains;
    }

    private static ItemChain CreateItemChain(ChainEntry entry, int chainIndex) =>
        new()
        {
            ChainIndex = chainIndex,
            Links = [.. entry.Links.Select((link, linkIndex) => CreateChainLink(link, chainIndex, linkIndex))],
        };

    private static ItemChainLink CreateChainLink(ChainLinkEntry entry, int chainIndex, int linkIndex) =>
        new()
        {
            ChainIndex = chainIndex,
            LinkIndex = linkIndex,
            IsExcludedFromSpawnerShelf = entry.ExcludeFromInventory,
            IsSpawnerRemovedWhenArchived = entry.SpawnerArchiveRemovable,
            SpawnerSetId = entry.Spawner,
            ProductSetIds = entry.Products ?? [],
        };

    private sealed record ChainEntry(List<ChainLinkEntry> Links, List<int>? Children);

    private sealed record ChainLinkEntry(int Spawner, List<int>? Products, bool ExcludeFromInventory, bool SpawnerArchiveRemovable);
}
