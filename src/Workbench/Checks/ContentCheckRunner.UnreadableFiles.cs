using Newtonsoft.Json.Linq;

namespace Workbench;

// Finds files that cannot be read. They would make most other checks fail without naming the file.
internal static partial class ContentCheckRunner
{
    public static IEnumerable<string> ItemDefinitionFiles =>
        Assets
            .ListFiles("items", "*.json")
            .Where(file => file != BoardDataLoader.ItemChainsFilePath)
            .Concat(Assets.ListFiles("events", "items.json"))
            .Concat(Assets.ListFiles("challenge", "*-items.json"));

    /// <summary>Returns where a content file is in the project: in <c>content/</c> or in a pack.</summary>
    public static string GetPathInProject(string file)
    {
        var path = ContentPacks.ContentFolderPrefix + file;
        var packedFile = ContentPacks.FindDiskPath(path);
        if (packedFile == null)
            return path;
        var packFolder = packedFile[..^(path.Length + 1)];
        return $"packs/{Path.GetFileName(packFolder)}/{path}";
    }

    public static List<string> FindFileErrors()
    {
        using var game = new HeadlessGame();
        var duplicateFiles = ContentPackWriter.FindFilesInSeveralPacks(ContentPackWriter.PackFolders).ToList();
        if (duplicateFiles.Count > 0)
            return duplicateFiles;
        ContentPacks.ActivateLocalPackFolders(ContentPackWriter.PackFolders);
        // Each check runs only if the checks above it found no errors.
        IEnumerable<string>[] checks =
        [
            // If the system hides extensions, a file that ends with .json.txt looks like a .json file.
            Assets
                .ListFiles("", "*.json.txt")
                .Select(file => $"{GetPathInProject(file)}: its name ends with .txt, so the game does not read it: rename it to .json"),
            FindFileReadErrors(Assets.ListFiles("", "*.json"), ThrowIfInvalidJson),
            FindFileReadErrors(Assets.ListFiles("service", "*.json"), file => LocalConfigProfile.ReadFeatureConfig(file)),
            FindFileReadErrors(ItemDefinitionFiles, file => ItemSetReader.ReadItemSetsAndBoardDictionaryNames(Assets.ReadText(file))),
            FindDuplicateItemSets(),
            FindFileReadErrors(Assets.ListFiles("events", "board.json"), file =>
                BoardDataLoader.ReadBoardOfBoardWeek(Assets.ReadText(file), Assets.ReadText)
            ),
        ];
        foreach (var check in checks)
        {
            var errors = check.ToList();
            if (errors.Count > 0)
                return errors;
        }
        return [];
    }

    /// <summary>Finds JSON objects that have two members with the same name. Only the last one would be read.</summary>
    [ContentCheck]
    private static IEnumerable<string> FindDuplicateJsonMembers() =>
        FindFileReadErrors(Assets.ListFiles("", "*.json"), file =>
            JToken.Parse(Assets.ReadText(file), new() { DuplicatePropertyNameHandling = DuplicatePropertyNameHandling.Error })
        );

    private static IEnumerable<string> FindFileReadErrors(IEnumerable<string> files, Action<string> read) =>
        files.Select(file => FindFileReadError(file, read)).OfType<string>();

    private static string? FindFileReadError(string file, Action<string> read)
    {
        try
        {
            read(file);
            return null;
        }
        catch (Exception failure)
        {
            return $"{GetPathInProject(file)}: {failure.Message}";
        }
    }

    private static void ThrowIfInvalidJson(string file)
    {
        var text = Assets.ReadText(file);
        JToken.Parse(text);
        // The decoder replaces invalid UTF-8 bytes with this character. No text of the game needs it.
        var lostLetter = text.IndexOf('\uFFFD');
        if (lostLetter < 0)
            return;
        var line = text[..lostLetter].Count(letter => letter == '\n') + 1;
        throw new JsonException($"line {line} has an unreadable character: save the file as UTF-8");
    }

    private static IEnumerable<string> FindDuplicateItemSets() =>
        from file in ItemDefinitionFiles
        from entry in ItemSetReader.ReadItemSetsAndBoardDictionaryNames(Assets.ReadText(file))
        from balance in entry.Dictionary is { } only ? [only] : (string[])["Main", "Variant"]
        group GetPathInProject(file) by (entry.Set.SetID, balance) into places
        where places.Count() > 1
        select $"{string.Join(" and ", places.Distinct())}: set {places.Key.SetID} is defined twice";
}
