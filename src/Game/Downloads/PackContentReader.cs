using Newtonsoft.Json.Linq;

namespace RibbonRoom;

/// <summary>
/// How the game reads what packs bring, by the folder of <c>content/</c>. Each file is tried before it plays: one that cannot be read
/// costs its own pack, and never a start.
/// </summary>
internal static class PackContentReader
{
    private const int FirstBoardEventId = 10000;

    public static readonly IReadOnlyDictionary<string, Action<string, string>> ReadersByFolder = new Dictionary<
        string,
        Action<string, string>
    >
    {
        ["albums"] = (_, text) => CardAlbumContent.Parse(text),
        ["challenge"] = ReadChallenge,
        ["events"] = ReadEvent,
        ["figures"] = (_, text) => FigureData.ThrowIfInvalid(text),
        ["makeover"] = ReadMakeover,
        ["seasons"] = (_, text) => SeasonThemes.ParseTheme(text),
        ["texts"] = (_, text) => LocalizedTexts.ParseFile(text),
    };

    private static void ReadChallenge(string path, string text)
    {
        if (path.EndsWith("-items.json", StringComparison.Ordinal))
            ReadItems(text);
        else if (path.EndsWith("concepts.json", StringComparison.Ordinal))
            DailyChallengeConcept.Parse(text);
        else
            JObject.Parse(text);
    }

    private static void ReadEvent(string path, string text)
    {
        switch (path.Split('/'))
        {
            case [_, _, "items.json"]:
                ReadItems(text);
                break;
            case [_, _, "tune.json"]:
                SoundLibrary.ParseRecipe(text);
                break;
            case [_, _, "board.json"]:
                // Its items may come in another pack.
                BoardDataLoader.ReadEventBoard(text, file => Assets.ReadTextOrNull(file) ?? "[]");
                break;
            case [_, var index, "event.json"] when int.TryParse(index, out var number) && number >= FirstBoardEventId:
                BoardDataLoader.ParseEventData(text);
                break;
            default:
                JToken.Parse(text);
                break;
        }
    }

    private static void ReadMakeover(string path, string text)
    {
        if (path == "makeover/wardrobe.json")
            MakeoverContent.Parse(text);
        else
            JToken.Parse(text);
    }

    private static void ReadItems(string text) => _ = ItemSetReader.ReadItemSets(text).Count();
}
