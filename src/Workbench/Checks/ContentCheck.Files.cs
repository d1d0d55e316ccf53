using Newtonsoft.Json.Linq;

namespace Workbench;

// One file that cannot be read would make nearly every check stumble, and none of them would name it.
internal static partial class ContentCheck
{
    public static IEnumerable<string> ItemFiles =>
        Assets
            .List("items", "*.json")
            .Where(file => file != BoardDataLoader.ChainsFile)
            .Concat(Assets.List("events", "items.json"))
            .Concat(Assets.List("challenge", "*-items.json"));

    /// <summary>Where a file of the content lies, for whoever is to open it.</summary>
    public static string PlaceOf(string file)
    {
        var path = Packs.ContentPrefix + file;
        return Packs.Find(path) is { } packed ? $"packs/{Path.GetFileName(packed[..^(path.Length + 1)])}/{path}" : path;
    }

    public static List<string> FileFaults()
    {
        using var bench = new HeadlessEngine();
        if (PackFolder.Doubles(PackFolder.All).ToList() is { Count: > 0 } doubles)
            return doubles;
        Packs.Try(PackFolder.All);
        IEnumerable<string>[] rounds =
        [
            // Where endings are hidden, such a file looks right.
            Assets.List("", "*.json.txt").Select(file => $"{PlaceOf(file)}: its name ends with .txt, so the game does not read it"),
            FaultsIn(Assets.List("", "*.json"), CheckText),
            FaultsIn(Assets.List("service", "*.json"), file => ConfigPack.Read(file)),
            FaultsIn(ItemFiles, file => ItemSetReader.ReadSets(Assets.Text(file)).Count()),
            DoubleSets(),
            FaultsIn(Assets.List("events", "board.json"), file => BoardDataLoader.ReadEventBoard(Assets.Text(file), Assets.Text)),
        ];
        return rounds.Select(round => round.ToList()).FirstOrDefault(faults => faults.Count > 0) ?? [];
    }

    /// <summary>Of two members of one record with the same name, such as two days or texts, only the last would be read.</summary>
    [ContentCheck]
    private static IEnumerable<string> DoubleMembers() =>
        FaultsIn(Assets.List("", "*.json"), file =>
            JToken.Parse(Assets.Text(file), new() { DuplicatePropertyNameHandling = DuplicatePropertyNameHandling.Error })
        );

    private static IEnumerable<string> FaultsIn(IEnumerable<string> files, Action<string> read) =>
        files.Select(file => FaultIn(file, read)).OfType<string>();

    private static string? FaultIn(string file, Action<string> read)
    {
        try
        {
            read(file);
            return null;
        }
        catch (Exception failure)
        {
            return $"{PlaceOf(file)}: {failure.Message}";
        }
    }

    private static void CheckText(string file)
    {
        var text = Assets.Text(file);
        JToken.Parse(text);
        // Bytes that are no UTF-8 read as this letter, which no text needs.
        if (text.IndexOf('\uFFFD') is >= 0 and var lost)
            throw new JsonException($"a letter of line {text[..lost].Count(letter => letter == '\n') + 1} is lost: save the file as UTF-8");
    }

    /// <summary>Only the balance groups may have a set each for the same number.</summary>
    private static IEnumerable<string> DoubleSets() =>
        from file in ItemFiles
        from entry in ItemSetReader.ReadSets(Assets.Text(file))
        from balance in entry.Dictionary is { } only ? [only] : (string[])["Main", "Variant"]
        group PlaceOf(file) by (entry.Set.SetID, balance) into places
        where places.Count() > 1
        select $"{string.Join(" and ", places.Distinct())}: set {places.Key.SetID} stands there twice";
}
