using Newtonsoft.Json.Linq;

namespace RibbonRoom;

/// <summary>Reads the boards, their item sets and the chains from the content folder.</summary>
public static class BoardDataLoader
{
    public const string BoardFile = "board/main-board.json";
    public const string ChainsFile = "items/chains.json";

    private static BoardData? _mainBoard;

    public static BoardData LoadMainBoard()
    {
        if (_mainBoard != null)
            return _mainBoard;
        var board = ReadBoard(Assets.ReadText);
        board.StoryData = StoryData.Load();
        board.TimeLimitedTaskData = TimeLimitedTaskData.Load();
        board.MetaData = MakeoverContent.Load().CreateMetaData(MetaTaskPlan.Load());
        return _mainBoard = board;
    }

    /// <summary>Other packs may be in play from now on.</summary>
    public static void ClearCache() => _mainBoard = null;

    /// <param name="read">Gives the text of a file of the content folder.</param>
    public static BoardData ReadBoard(Func<string, string> read) => ReadBoard<BoardData>(JObject.Parse(read(BoardFile)), read);

    /// <summary>Reads the item sets that a feature brings, in the format of the board's own.</summary>
    /// <param name="file">Its place in the content folder.</param>
    /// <param name="featureID">The feature whose items they are.</param>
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

    /// <summary>None for an event whose look or board is not here.</summary>
    public static EventData? ReadEventData(int index)
    {
        if (
            Assets.ReadTextOrNull($"events/{index}/event.json") is not { } look
            || Assets.ReadTextOrNull($"events/{index}/board.json") is not { } board
        )
            return null;
        var data = ParseEventData(look);
        data.Index = index;
        data.BoardSkin = JObject
            .Parse(board)[nameof(BoardData.BoardConfigurableUIData)]
            ?.ToObject<BoardConfigurableUIData>(ItemSetReader.Serializer);
        return data;
    }

    public static EventData ParseEventData(string text) => JObject.Parse(text).ToObject<EventData>(ItemSetReader.Serializer)!;

    /// <summary>An event's file names only what differs from the main board.</summary>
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
        board.BoosterItemList =
        [
            .. boosters.Select(booster =>
                (BoosterItemData)booster.ToObject(BoosterItemData.GetDataType((BoosterType)(int)booster["ID"]!), ItemSetReader.Serializer)!
            ),
        ];
        foreach (string? file in files)
            ItemSetReader.AddItemSetsToBoard(read(file!), board);

        BoardItemCollectable Piece(int setID) => (BoardItemCollectable)board.BoardItemDictionary[setID].Items[0];
        (board.CoinCollectable, board.GemCollectable, board.XPCollectable) = (
            Piece(board.CoinSetID),
            Piece(board.GemSetID),
            Piece(board.XPSetID)
        );
        return board;
    }

    /// <summary>All chains with all their links, in the order of their indexes.</summary>
    public static List<ItemChainModel> ReadChains(Func<string, string> read)
    {
        var entries = JArray.Parse(read(ChainsFile)).ToObject<List<ChainEntry>>(ItemSetReader.Serializer)!;
        List<ItemChainModel> chains =
        [
            .. entries.Select(
                (entry, chain) =>
                    new ItemChainModel
                    {
                        ChainIndex = chain,
                        Links =
                        [
                            .. entry.Links.Select(
                                (link, index) =>
                                    new ItemLinkModel
                                    {
                                        ChainIndex = chain,
                                        LinkIndex = index,
                                        ExcludeFromInventory = link.ExcludeFromInventory,
                                        SpawnerArchiveRemovable = link.SpawnerArchiveRemovable,
                                        SpawnerSetId = link.Spawner,
                                        ItemSetIdList = link.Products ?? [],
                                    }
                            ),
                        ],
                    }
            ),
        ];
        foreach (var (chain, entry) in chains.Zip(entries))
            chain.Children = [.. entry.Children?.Select(index => chains[index]) ?? []];
        return chains;
    }

    private sealed record ChainEntry(List<LinkEntry> Links, List<int>? Children);

    private sealed record LinkEntry(int Spawner, List<int>? Products, bool ExcludeFromInventory, bool SpawnerArchiveRemovable);
}
