using Newtonsoft.Json.Linq;

namespace RibbonRoom;

/// <summary>
/// Checks the files of a downloaded pack by reading them as the game will. The folder in <c>content/</c> decides how a file is read. If a
/// file cannot be read, its pack is rejected, so it cannot prevent the game from starting.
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
        ["texts"] = (_, text) => LocalizedTexts.ParseTextFile(text),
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
                // The board's items may be part of another pack, so they may be missing here.
                BoardDataLoader.ReadBoardWeekBoard(text, file => Assets.ReadTextOrNull(file) ?? "[]");
                break;
            case [_, var index, "event.json"] when int.TryParse(index, out var number) && number >= FirstBoardEventId:
                BoardDataLoader.ParseBoardWeekThemeData(text);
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
