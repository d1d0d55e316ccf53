/*
 * Turns JSON files into boards, item sets and chains. The main board and the boards of events both
 * end in the private generic ReadBoard; an event's JSON is first laid over the main board's. That
 * method takes out the parts that need special handling, deserializes the rest, adds the item sets
 * and finally looks up the currency items, and each step relies on the one before. Only the main
 * board is kept in a field here, together with the story, timed tasks and makeover data that
 * LoadMainBoard attaches to it.
 */
using Newtonsoft.Json.Linq;

namespace RibbonRoom;

/// <summary>Reads the boards, their item sets and the item chains from the content folder.</summary>
public static class BoardDataLoader
{
    public const string MainBoardFilePath = "board/main-board.json";
    public const string ItemChainsFilePath = "items/chains.json";

    private static readonly PerGame<BoardData?> MainBoard = new(static () => null);

    public static BoardData LoadMainBoard()
    {
        if (MainBoard.Value is { } mainBoard)
            return mainBoard;
        var board = ReadBoard(Assets.ReadText);
        board.StoryData = StoryData.Load();
        board.TimeLimitedTaskData = TimeLimitedTaskData.Load();
        board.MakeoverData = MakeoverDataBuilder.Load().CreateMakeoverData(MakeoverTaskPlan.Load());
        // The board is stored only once all its parts are loaded. If an earlier step throws,
        // nothing is kept and the next call starts over.
        MainBoard.Value = board;
        return board;
    }

    /// <param name="readFile">Returns the text of a file in the content folder.</param>
    public static BoardData ReadBoard(Func<string, string> readFile) =>
        ReadBoard<BoardData>(Assets.Parse(MainBoardFilePath, JObject.Parse, readFile), readFile);

    /// <summary>Reads the item sets of a feature, which have the same format as the board's own.</summary>
    /// <param name="filePath">The path in the content folder.</param>
    public static InsertionOrderDictionary<int, BoardItemSetData> ReadItemSets(string filePath, int featureID)
    {
        var sets = new InsertionOrderDictionary<int, BoardItemSetData>();
        foreach (var (set, _) in Assets.Parse(filePath, ItemSetReader.ReadItemSetsAndBoardDictionaryNames))
        {
            // The set and its items each carry their own copy of the ID, so both must be written.
            // BelongsToBoardWeek, for example, reads the set's copy.
            set.FeatureID = featureID;
            set.Items.ForEach(item => item.FeatureID = featureID);
            sets.Add(set.SetID, set);
        }
        return sets;
    }

    /// <summary>Returns null if the event's theme or board is missing.</summary>
    public static BoardWeekThemeData? ReadBoardWeekThemeData(int boardWeekId)
    {
        // Events of other kinds have an event.json, too, but no board.
        var board = Assets.ParseOrNull(GetBoardWeekFilePath(boardWeekId), JObject.Parse);
        if (board == null)
            return null;
        var data = Assets.ParseOrNull($"events/{boardWeekId}/event.json", ParseBoardWeekThemeData);
        if (data == null)
            return null;
        data.BoardWeekId = boardWeekId;
        // The skin is taken from the event's own file, without merging in the main board. An event
        // that defines no skin therefore gets a null BoardTheme.
        var boardSkin = board[nameof(BoardData.BoardConfigurableUIData)];
        data.BoardTheme = boardSkin?.ToObject<BoardConfigurableUIData>(ItemSetReader.Serializer);
        return data;
    }

    public static BoardWeekThemeData ParseBoardWeekThemeData(string jsonText) =>
        JObject.Parse(jsonText).ToObject<BoardWeekThemeData>(ItemSetReader.Serializer)!;

    /// <summary>Reads an event's board. Its file contains only the differences from the main board.</summary>
    public static BoardWeekBoardData ReadBoardOfBoardWeek(int boardWeekId) =>
        Assets.Parse(GetBoardWeekFilePath(boardWeekId), text => ReadBoardOfBoardWeek(text, Assets.ReadText));

    public static BoardWeekBoardData ReadBoardOfBoardWeek(string jsonText, Func<string, string> readFile)
    {
        var json = Assets.Parse(MainBoardFilePath, JObject.Parse);
        // Objects are merged member by member, but an array in the event's file replaces the main
        // board's whole array. With [a, b] in the main board and [c] in the event, the result is
        // [c], where the default handling would give [a, b, c]. A null in the event's file is
        // ignored, so it cannot clear a value of the main board.
        json.Merge(JObject.Parse(jsonText), new() { MergeArrayHandling = MergeArrayHandling.Replace });
        return ReadBoard<BoardWeekBoardData>(json, readFile);
    }

    private static string GetBoardWeekFilePath(int boardWeekId) => $"events/{boardWeekId}/board.json";

    private static T ReadBoard<T>(JObject json, Func<string, string> readFile)
        where T : BoardData
    {
        // Both properties leave the JSON before it is deserialized: ItemFiles lists paths that are
        // read below, and each booster needs a class that depends on its ID.
        var files = ItemSetReader.RemoveAndGetProperty(json, "ItemFiles")!.Values<string>();
        var boosters = ItemSetReader.RemoveAndGetProperty(json, nameof(BoardData.BoosterItemList))!;
        var board = json.ToObject<T>(ItemSetReader.Serializer)!;
        board.BoosterItemList = [.. boosters.Select(ReadBooster)];
        foreach (string? file in files)
            ItemSetReader.AddItemSetsToBoard(Assets.Parse(file!, ItemSetReader.ReadItemSetsAndBoardDictionaryNames, readFile), board);

        // This must follow the loop above, which fills the board's item sets. The first item of
        // each currency set has to be a CollectableBoardItem, or the cast throws.
        board.CoinCollectable = GetFirstCollectable(board.CoinSetID);
        board.GemCollectable = GetFirstCollectable(board.GemSetID);
        board.XPCollectable = GetFirstCollectable(board.XPSetID);
        return board;

        CollectableBoardItem GetFirstCollectable(int setID) => (CollectableBoardItem)board.BoardItemDictionary[setID].Items[0];
    }

    private static BoosterData ReadBooster(JToken json)
    {
        // The ID is read ahead of the rest because it selects the class into which the whole
        // object is then deserialized.
        var boosterType = (BoosterType)(int)json["ID"]!;
        return (BoosterData)json.ToObject(BoosterData.GetBoosterDataClass(boosterType), ItemSetReader.Serializer)!;
    }

    /// <summary>Reads all item chains with all their versions, sorted by index.</summary>
    public static List<ItemChain> ReadItemChains(Func<string, string> readFile)
    {
        var entries = Assets.Parse(
            ItemChainsFilePath,
            text => JArray.Parse(text).ToObject<List<ItemChainFileEntry>>(ItemSetReader.Serializer)!,
            readFile
        );
        List<ItemChain> chains = [.. entries.Select(CreateItemChain)];
        // Children are given as positions in the file and may point to later entries, so the links
        // are set only when all chains exist. An entry with Children [2] gets chains[2]; one
        // without Children gets an empty list, and a position outside the list throws.
        foreach (var (chain, entry) in chains.Zip(entries))
            chain.ChildChains = [.. entry.Children?.Select(index => chains[index]) ?? []];
        return chains;
    }

    /// <summary>
    /// The chain and version indexes are positions in the file, so inserting or reordering entries
    /// changes them, and Children must be adapted to match.
    /// </summary>
    private static ItemChain CreateItemChain(ItemChainFileEntry entry, int chainIndex) =>
        new()
        {
            ChainIndex = chainIndex,
            Versions = [.. entry.Links.Select((version, versionIndex) => CreateChainVersion(version, chainIndex, versionIndex))],
        };

    private static ItemChainVersion CreateChainVersion(ItemChainVersionFileEntry entry, int chainIndex, int versionIndex) =>
        new()
        {
            ChainIndex = chainIndex,
            VersionIndex = versionIndex,
            IsExcludedFromSpawnerShelf = entry.ExcludeFromInventory,
            IsSpawnerRemovedWhenArchived = entry.SpawnerArchiveRemovable,
            SpawnerSetId = entry.Spawner,
            SpawnedItemSetIds = entry.Products ?? [],
        };

    private sealed record ItemChainFileEntry(List<ItemChainVersionFileEntry> Links, List<int>? Children);

    private sealed record ItemChainVersionFileEntry(
        int Spawner,
        List<int>? Products,
        bool ExcludeFromInventory,
        bool SpawnerArchiveRemovable
    );
}
