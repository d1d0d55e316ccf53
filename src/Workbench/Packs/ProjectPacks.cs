using System.Net;
using Newtonsoft.Json;

namespace Workbench;

/// <summary>The packs that makers work on: a folder for each label in <c>packs/</c>, with <c>content/</c> and <c>art/</c> as the project has them.</summary>
public static class ProjectPacks
{
    // A new record of an event may take an old one's place. Words, pictures and figures are for more than one of them.
    private static readonly string[] ProtectedFolders = [Packs.ContentPrefix + "texts/", Packs.ContentPrefix + "figures/", "art/"];

    public static string RootFolder { get; } = Path.Combine(Assets.Root, "packs");

    public static string[] Folders =>
        Directory.Exists(RootFolder) ? [.. Directory.GetDirectories(RootFolder).Order(StringComparer.Ordinal)] : [];

    /// <summary>Each pack with those that always come with it.</summary>
    internal static IEnumerable<IEnumerable<string>> GroupByCompanions(IEnumerable<string> packs) =>
        packs.GroupBy(pack => GetCompanions(Path.GetFileName(pack))[0]);

    [Command(
        "pack DIR [--anyway] [--port N]",
        "Writes what a host of packs needs into a folder, with --anyway also where the content has faults; with a port it also serves it on this machine."
    )]
    internal static int Run(CommandArguments arguments)
    {
        var target = arguments.PositionalWords[0];
        // A file that can't be read would only make the other checks stumble, and nobody can mean it.
        var fileErrors = FindPackErrors().ToList();
        if (fileErrors.Count == 0)
            fileErrors = ContentCheck.FindFileErrors();
        var errors = fileErrors.Count > 0 ? fileErrors : ContentCheck.FindAllErrors();
        errors.ForEach(Console.Error.WriteLine);
        if (fileErrors.Count > 0)
            return 1;
        if (errors.Count > 0 && !arguments.HasOption("--anyway"))
        {
            Console.Error.WriteLine("Nothing is published. If players are to get it as it is, add --anyway.");
            return 1;
        }
        if (errors.Count > 0)
            Console.Error.WriteLine("Players get it with these faults, and with any that only show once these are mended.");
        foreach (var (label, files) in Publish(target))
            Console.WriteLine($"{label}: {files.Count} files, {files.Sum(file => file.Size) / 1024} KB");
        var port = arguments.GetText("--port");
        return port == null ? 0 : Serve(target, int.Parse(port));
    }

    private static int Serve(string folder, int port)
    {
        try
        {
            using var server = new PackServer(folder, port);
            Console.WriteLine($"Served until Ctrl+C. A game that takes them: export RIBBONROOM_AddressableCdnHost={server.Url}");
            Thread.Sleep(Timeout.Infinite);
            return 0;
        }
        catch (HttpListenerException failure)
        {
            Console.Error.WriteLine($"The port cannot be opened: {failure.Message}");
            return 1;
        }
    }

    /// <summary>Writes the packs for this version of the game. The catalog comes last, so that it never names what is not there yet.</summary>
    /// <param name="target">The host's folder.</param>
    /// <param name="packs">One folder for each label; those of the project unless others are named.</param>
    public static Dictionary<string, List<PackFile>> Publish(string target, params IReadOnlyCollection<string> packs)
    {
        var folder = Directory.CreateDirectory(Path.Combine(target, App.Version)).FullName;
        var filesByLabel = (packs.Count > 0 ? packs : Folders).ToDictionary(
            pack => Path.GetFileName(pack),
            pack => GetPaths(pack).Select(path => CopyFile(pack, path, folder)).ToList()
        );
        var catalog = filesByLabel.Keys.ToDictionary(
            label => label,
            label => GetCompanions(label).SelectMany(companion => filesByLabel.GetValueOrDefault(companion) ?? [])
        );
        var catalogFile = Path.Combine(folder, "catalog.json");
        File.WriteAllText(catalogFile + ".new", JsonConvert.SerializeObject(catalog, Formatting.Indented));
        File.Move(catalogFile + ".new", catalogFile, overwrite: true);
        return filesByLabel;
    }

    /// <summary>Packs that bring the same files, a line for all that the same ones share: only one of them would be seen.</summary>
    public static IEnumerable<string> FindDuplicateFiles(IEnumerable<string> packs)
    {
        var files = packs.SelectMany(GetPaths, (pack, path) => (Pack: "packs/" + Path.GetFileName(pack), Path: path));
        var duplicates = files.GroupBy(file => file.Path, file => file.Pack).Where(owners => owners.Count() > 1);
        foreach (var paths in duplicates.GroupBy(owners => string.Join(" and ", owners), owners => owners.Key))
        {
            var more = paths.Count() > 1 ? $" and {paths.Count() - 1} more" : "";
            yield return $"{paths.Key} have the same files, of which players would see only one: rename {paths.First()}{more} in all but one";
        }
    }

    /// <summary>Board and look of an event fit only each other. Each lists the files of both, so neither counts before the other is whole.</summary>
    private static List<string> GetCompanions(string label)
    {
        _ = int.TryParse(label.Split('_')[^1], out var index);
        var labels = EventBoardConfigItem.GetRequiredContentLabels(index);
        return labels.Contains(label) ? labels : [label];
    }

    [ContentCheck]
    private static IEnumerable<string> FindPackErrors()
    {
        Packs.Open("", GameBoot.PackFileReadersByFolder);
        return from pack in Folders
            from path in GetPaths(pack)
            let place = Path.GetRelativePath(Assets.Root, Path.Combine(pack, path))
            from fault in FindFileErrors(pack, path)
            select $"{place}: {fault}";
    }

    internal static IEnumerable<string> FindFileErrors(string pack, string path)
    {
        var formatError = FindFormatError(pack, path);
        if (formatError != null)
            yield return formatError;
        var isInProtectedFolder = ProtectedFolders.Any(folder => path.StartsWith(folder, StringComparison.Ordinal));
        if (isInProtectedFolder && File.Exists(Path.Combine(Assets.Root, path)))
            yield return "it would hide the game's file of that name";
        var requiredLabel = FindRequiredLabel(path);
        if (requiredLabel != null && requiredLabel != Path.GetFileName(pack))
            yield return $"the game asks for this in a pack called {requiredLabel}";
    }

    private static string? FindFormatError(string pack, string path)
    {
        if (!Packs.CanContain(path))
            return "a pack may bring only records, texts and pictures";
        var bytes = File.ReadAllBytes(Path.Combine(pack, path));
        return bytes.Length == 0 ? "it is empty" : Packs.FindError(path, bytes);
    }

    /// <summary>What has a turn in the calendar waits for the pack of its own name.</summary>
    private static string? FindRequiredLabel(string path) =>
        path.Split('/') switch
        {
            [_, "albums" or "seasons", var file] => Path.GetFileNameWithoutExtension(file),
            [_, "events", var index, "event.json"] when int.TryParse(index, out var id) && FeatureIDs.IsBoardWeek(id) =>
                $"board_event_eventdata_{index}",
            [_, "events", var index, "board.json"] => $"board_event_boarddata_{index}",
            _ => null,
        };

    private static IEnumerable<string> GetPaths(string pack) =>
        Directory
            .EnumerateFiles(pack, "*", SearchOption.AllDirectories)
            .Select(file => Path.GetRelativePath(pack, file).Replace('\\', '/'))
            .Order(StringComparer.Ordinal);

    private static PackFile CopyFile(string pack, string path, string folder)
    {
        var bytes = File.ReadAllBytes(Path.Combine(pack, path));
        var hash = Packs.GetHash(bytes);
        File.WriteAllBytes(Path.Combine(folder, hash), bytes);
        return new PackFile(path, bytes.Length, hash);
    }
}
