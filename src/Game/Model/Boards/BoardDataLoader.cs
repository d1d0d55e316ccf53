using Newtonsoft.Json.Linq;

namespace RibbonRoom;

/// <summary>Reads the boards, their item sets and the chains from the content folder.</summary>
public static class BoardDataLoader
{
    public const string BoardFile = "board/main-board.json";
    public const string ItemChainsFile = "items/chains.json";

    private static BoardData? _mainBoard;

    public static BoardData LoadMainBoard()
    {
        if (_mainBoard != null)
            return _mainBoard;
        var board = ReadBoard(Assets.ReadText);
        board.StoryData = StoryData.Load();
        board.TimeLimitedTaskData = TimeLimitedTaskData.Load();
        board.MetaData = MakeoverContent.Load().CreateMetaData(MetaTaskPlan.Load());
        _mainBoard = board;
        return board;
    }

    /// <summary>Must be called when the active content packs may have changed.</summary>
    public static void ClearCache() => _mainBoard = null;

    /// <param name="read">Returns the text of a file in the content folder.</param>
    public static BoardData ReadBoard(Func<string, string> read) => ReadBoard<BoardData>(JObject.Parse(read(BoardFile)), read);

    /// <summary>Reads the item sets of a feature. The format is the same as for the board's own sets.</summary>
    /// <param name="file">The path in the content folder.</param>
    /// <param name="featureID">The feature to which the items belong.</param>
    public static SerializableDictionary<int, BoardItemSetData> ReadItemSets(string file, int featureID)
    {
        var sets = new SerializableDictionary<int, BoardItemSetData>();
        foreach (var (set, _) in ItemSetReader.ReadItemSets(Assets.ReadText(file)))
        {
            set.FeatureID = featureID;
            set.Items.ForEach(item => item.FeatureID = featureID);
            sets.Add(set.SetID, set);
        }
        return sets;
    }

    /// <summary>Returns null if the event's theme or board is missing.</summary>
    public static EventData? ReadEventData(int index)
    {
        var eventText = Assets.ReadTextOrNull($"events/{index}/event.json");
        if (eventText == null)
            return null;
        var boardText = Assets.ReadTextOrNull($"events/{index}/board.json");
        if (boardText == null)
            return null;
        var data = ParseEventData(eventText);
        data.Index = index;
        var boardSkin = JObject.Parse(boardText)[nameof(BoardData.BoardConfigurableUIData)];
        data.BoardSkin = boardSkin?.ToObject<BoardConfigurableUIData>(ItemSetReader.Serializer);
        return data;
    }

    public static EventData ParseEventData(string text) => JObject.Parse(text).ToObject<EventData>(ItemSetReader.Serializer)!;

    /// <summary>Reads an event's board. Its file contains only the differences from the main board.</summary>
    public static BoardWeekBoardData ReadEventBoard(int index) =>
        ReadEventBoard(Assets.ReadText($"events/{index}/board.json"), Assets.ReadText);

    public static BoardWeekBoardData ReadEventBoard(string text, Func<string, string> read)
    {
        var json = JObject.Parse(Assets.ReadText(BoardFile));
        json.Merge(JObject.Parse(text), new() { MergeArrayHandling = MergeArrayHandling.Replace });
        return ReadBoard<BoardWeekBoardData>(json, read);
    }

    private static T ReadBoard<T>(JObject json, Func<string, string> read)
        where T : BoardData
    {
        var files = ItemSetReader.RemoveProperty(json, "ItemFiles")!.Values<string>();
        var boosters = ItemSetReader.RemoveProperty(json, nameof(BoardData.BoosterItemList))!;
        var board = json.ToObject<T>(ItemSetReader.Serializer)!;
        board.BoosterItemList = [.. boosters.Select(ReadBooster)];
        foreach (string? file in files)
            ItemSetReader.AddItemSetsToBoard(read(file!), board);

        board.CoinCollectable = GetFirstCollectable(board.CoinSetID);
        board.GemCollectable = GetFirstCollectable(board.GemSetID);
        board.XPCollectable = GetFirstCollectable(board.XPSetID);
        return board;

        BoardItemCollectable GetFirstCollectable(int setID) => (BoardItemCollectable)board.BoardItemDictionary[setID].Items[0];
    }

    private static BoosterItemData ReadBooster(JToken json)
    {
        var boosterType = (BoosterType)(int)json["ID"]!;
        return (BoosterItemData)json.ToObject(BoosterItemData.GetDataType(boosterType), ItemSetReader.Serializer)!;
    }

    /// <summary>Reads all chains with all their links, in the order of their indexes.</summary>
    public static List<ItemChainModel> ReadItemChains(Func<string, string> read)
    {
        var entries = JArray.Parse(read(ItemChainsFile)).ToObject<List<ChainEntry>>(ItemSetReader.Serializer)!;
        List<ItemChainModel> chains = [.. entries.Select(CreateItemChain)];
        foreach (var (chain, entry) in chains.Zip(entries))
            chain.Children = [.. entry.Children?.Select(index => chains[index]) ?? []];
        return chains;
    }

    private static ItemChainModel CreateItemChain(ChainEntry entry, int chainIndex) =>
        new()
        {
            ChainIndex = chainIndex,
            Links = [.. entry.Links.Select((link, linkIndex) => CreateItemLink(link, chainIndex, linkIndex))],
        };

    private static ItemLinkModel CreateItemLink(LinkEntry entry, int chainIndex, int linkIndex) =>
        new()
        {
            ChainIndex = chainIndex,
            LinkIndex = linkIndex,
            ExcludeFromInventory = entry.ExcludeFromInventory,
            SpawnerArchiveRemovable = entry.SpawnerArchiveRemovable,
            SpawnerSetId = entry.Spawner,
            ItemSetIdList = entry.Products ?? [],
        };

    private sealed record ChainEntry(List<LinkEntry> Links, List<int>? Children);

    private sealed record LinkEntry(int Spawner, List<int>? Products, bool ExcludeFromInventory, bool SpawnerArchiveRemovable);
}
