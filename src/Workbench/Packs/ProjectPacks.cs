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
        var unreadable = FindPackErrors().ToList() is { Count: > 0 } refused ? refused : ContentCheck.FindFileErrors();
        var faults = unreadable.Count > 0 ? unreadable : ContentCheck.FindAllErrors();
        faults.ForEach(Console.Error.WriteLine);
        if (unreadable.Count > 0)
            return 1;
        if (faults.Count > 0 && !arguments.HasOption("--anyway"))
        {
            Console.Error.WriteLine("Nothing is published. If players are to get it as it is, add --anyway.");
            return 1;
        }
        if (faults.Count > 0)
            Console.Error.WriteLine("Players get it with these faults, and with any that only show once these are mended.");
        foreach (var (label, files) in Publish(target))
            Console.WriteLine($"{label}: {files.Count} files, {files.Sum(file => file.Size) / 1024} KB");
        if (arguments.GetText("--port") is not { } port)
            return 0;
        try
        {
            using var server = new PackServer(target, int.Parse(port));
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
        var labels = (packs.Count > 0 ? packs : Folders).ToDictionary(
            pack => Path.GetFileName(pack),
            pack => GetPaths(pack).Select(path => CopyFile(pack, path, folder)).ToList()
        );
        var catalog = labels.Keys.ToDictionary(
            label => label,
            label => GetCompanions(label).SelectMany(companion => labels.GetValueOrDefault(companion) ?? [])
        );
        File.WriteAllText(Path.Combine(folder, "catalog.json.new"), JsonConvert.SerializeObject(catalog, Formatting.Indented));
        File.Move(Path.Combine(folder, "catalog.json.new"), Path.Combine(folder, "catalog.json"), overwrite: true);
        return labels;
    }

    /// <summary>Packs that bring the same files, a line for all that the same ones share: only one of them would be seen.</summary>
    public static IEnumerable<string> FindDuplicateFiles(IEnumerable<string> packs) =>
        from file in packs.SelectMany(GetPaths, (pack, path) => (Pack: "packs/" + Path.GetFileName(pack), Path: path))
        group file.Pack by file.Path into owners
        where owners.Count() > 1
        group owners.Key by string.Join(" and ", owners) into paths
        let more = paths.Count() > 1 ? $" and {paths.Count() - 1} more" : ""
        select $"{paths.Key} have the same files, of which players would see only one: rename {paths.First()}{more} in all but one";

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
        if (!Packs.CanContain(path))
            yield return "a pack may bring only records, texts and pictures";
        else if (File.ReadAllBytes(Path.Combine(pack, path)) is var bytes && bytes.Length == 0)
            yield return "it is empty";
        else if (Packs.FindError(path, bytes) is { } fault)
            yield return fault;
        if (
            ProtectedFolders.Any(folder => path.StartsWith(folder, StringComparison.Ordinal))
            && File.Exists(Path.Combine(Assets.Root, path))
        )
            yield return "it would hide the game's file of that name";
        if (FindRequiredLabel(path) is { } label && label != Path.GetFileName(pack))
            yield return $"the game asks for this in a pack called {label}";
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
