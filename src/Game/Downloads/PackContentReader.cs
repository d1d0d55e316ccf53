using Newtonsoft.Json.Linq;

namespace RibbonRoom;

/// <summary>
/// How the game reads what packs bring, by the folder of <c>content/</c>. Each file is tried before it plays: one that cannot be read
/// costs its own pack, and never a start.
/// </summary>
internal static class PackContentReader
{
    private const int FirstBoardEvent = 10000;

    public static readonly IReadOnlyDictionary<string, Action<string, string>> Readers = new Dictionary<string, Action<string, string>>
    {
        ["albums"] = (_, text) => CardAlbumContent.Read(text),
        ["challenge"] = ReadChallenge,
        ["events"] = ReadEvent,
        ["figures"] = (_, text) => FigureData.Check(text),
        ["makeover"] = ReadMakeover,
        ["seasons"] = (_, text) => SeasonThemes.ReadText(text),
        ["texts"] = (_, text) => LocalizedTexts.Read(text),
    };

    private static void ReadChallenge(string path, string text)
    {
        if (path.EndsWith("-items.json", StringComparison.Ordinal))
            ReadItems(text);
        else if (path.EndsWith("concepts.json", StringComparison.Ordinal))
            DailyChallengeConcept.Read(text);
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
                SoundBook.Read(text);
                break;
            case [_, _, "board.json"]:
                // Its items may come in another pack.
                BoardDataLoader.ReadEventBoard(text, file => Assets.TextOrNull(file) ?? "[]");
                break;
            case [_, var index, "event.json"] when int.TryParse(index, out var number) && number >= FirstBoardEvent:
                BoardDataLoader.ReadEventLook(text);
                break;
            default:
                JToken.Parse(text);
                break;
        }
    }

    private static void ReadMakeover(string path, string text)
    {
        if (path == "makeover/wardrobe.json")
            Wardrobe.Read(text);
        else
            JToken.Parse(text);
    }

    private static void ReadItems(string text) => _ = ItemSetReader.ReadSets(text).Count();
}
