using System.Net;
using Newtonsoft.Json;

namespace Workbench;

/// <summary>
/// The packs in development: <c>packs/</c> has a folder for each label, with <c>content/</c> and <c>art/</c> like those of the project.
/// </summary>
public static class ContentPackWriter
{
    // Packs can replace the configuration of an event, but not texts, figures and pictures, which several events share.
    private static readonly string[] FoldersThatPacksCannotReplace =
    [
        ContentPacks.ContentFolderPrefix + "texts/",
        ContentPacks.ContentFolderPrefix + "figures/",
        "art/",
    ];

    public static string ParentFolderOfPacks { get; } = Path.Combine(Assets.RootFolder, "packs");

    public static string[] PackFolders =>
        Directory.Exists(ParentFolderOfPacks) ? [.. Directory.GetDirectories(ParentFolderOfPacks).Order(StringComparer.Ordinal)] : [];

    internal static IEnumerable<IEnumerable<string>> GroupPacksDeliveredTogether(IEnumerable<string> packs) =>
        packs.GroupBy(pack => GetLabelsOfPacksDeliveredWith(Path.GetFileName(pack))[0]);

    [Command(
        "pack DIR [--anyway] [--port N]",
        "Writes all packs into a folder, ready for a web server. Checks the content first.",
        "DIR  The folder to write to",
        "--anyway  Also writes packs if the content has errors",
        "--port N  Also serves the folder on this machine, at this port"
    )]
    internal static int Run(CommandArguments arguments)
    {
        var target = arguments.PositionalArguments[0];
        if (!IsContentReadyToPublish(acceptsErrors: arguments.HasOption("--anyway")))
            return 1;
        foreach (var (label, files) in PublishPacks(target))
            Console.WriteLine($"{label}: {files.Count} files, {files.Sum(file => file.Size) / 1024} KB");
        var port = arguments.FindOptionValue("--port");
        return port == null ? 0 : RunPackServer(target, int.Parse(port));
    }

    /// <summary>Prints all errors in the content. Returns false if they prevent the packs from being written.</summary>
    private static bool IsContentReadyToPublish(bool acceptsErrors)
    {
        // Unreadable files would confuse the other checks.
        var unacceptableErrors = FindPackErrors().ToList();
        if (unacceptableErrors.Count == 0)
            unacceptableErrors = ContentCheckRunner.FindFileErrors();
        if (unacceptableErrors.Count > 0)
        {
            unacceptableErrors.ForEach(Console.Error.WriteLine);
            return false;
        }
        var errors = ContentCheckRunner.FindAllErrors();
        errors.ForEach(Console.Error.WriteLine);
        if (errors.Count == 0)
            return true;
        Console.Error.WriteLine(
            acceptsErrors
                ? "The packs are written with these errors. There may be more, which are found only after these are fixed."
                : "Nothing was written, because the content has errors. Add --anyway to write it nevertheless."
        );
        return acceptsErrors;
    }

    private static int RunPackServer(string folder, int port)
    {
        try
        {
            using var server = new ContentPackServer(folder, port);
            Console.WriteLine(
                $"The packs are available until you press Ctrl+C. To use them in a game, set this before you start it: export RIBBONROOM_AddressableCdnHost={server.Url}"
            );
            Thread.Sleep(Timeout.Infinite);
            return 0;
        }
        catch (HttpListenerException failure)
        {
            Console.Error.WriteLine($"Port {port} cannot be opened: {failure.Message}");
            return 1;
        }
    }

    /// <summary>
    /// Writes the packs for this version of the game. The catalog is written last, so that it never names a missing file.
    /// </summary>
    /// <param name="packs">The folders of the packs, named after their labels; all packs of the project if empty.</param>
    public static Dictionary<string, List<ContentPackFile>> PublishPacks(string targetFolder, params IReadOnlyCollection<string> packs)
    {
        var folder = Directory.CreateDirectory(Path.Combine(targetFolder, App.Version)).FullName;
        var filesByLabel = (packs.Count > 0 ? packs : PackFolders).ToDictionary(
            pack => Path.GetFileName(pack),
            pack => GetFilePathsInPack(pack).Select(path => CopyFileUnderItsHash(pack, path, folder)).ToList()
        );
        WriteCatalog(filesByLabel, folder);
        return filesByLabel;
    }

    private static void WriteCatalog(Dictionary<string, List<ContentPackFile>> filesByPackLabel, string folder)
    {
        var catalog = filesByPackLabel.Keys.ToDictionary(
            label => label,
            label => GetLabelsOfPacksDeliveredWith(label).SelectMany(companion => filesByPackLabel.GetValueOrDefault(companion) ?? [])
        );
        var catalogFile = Path.Combine(folder, "catalog.json");
        File.WriteAllText(catalogFile + ".new", JsonConvert.SerializeObject(catalog, Formatting.Indented));
        File.Move(catalogFile + ".new", catalogFile, overwrite: true);
    }

    /// <summary>Finds files that several packs contain, because the game would use only one of them.</summary>
    public static IEnumerable<string> FindFilesInSeveralPacks(IEnumerable<string> packs)
    {
        var files = packs.SelectMany(GetFilePathsInPack, (pack, path) => (Pack: "packs/" + Path.GetFileName(pack), Path: path));
        var duplicates = files.GroupBy(file => file.Path, file => file.Pack).Where(owners => owners.Count() > 1);
        foreach (var paths in duplicates.GroupBy(owners => string.Join(" and ", owners), owners => owners.Key))
        {
            var more = paths.Count() > 1 ? $" and {paths.Count() - 1} more" : "";
            yield return $"{paths.Key} contain the same files, but the game can use only one of them: rename {paths.First()}{more}";
        }
    }

    /// <summary>
    /// Returns the labels of this pack and of the packs that are delivered with it. For example, the board and the theme of a board week
    /// need each other.
    /// </summary>
    private static List<string> GetLabelsOfPacksDeliveredWith(string packLabel)
    {
        _ = int.TryParse(packLabel.Split('_')[^1], out var index);
        var labels = BoardWeekConfig.GetRequiredContentPackLabels(index);
        return labels.Contains(packLabel) ? labels : [packLabel];
    }

    [ContentCheck]
    private static IEnumerable<string> FindPackErrors()
    {
        ContentPacks.Initialize("", GameBoot.ContentPackFileReadersByFolder);
        return from pack in PackFolders
            from path in GetFilePathsInPack(pack)
            let place = Path.GetRelativePath(Assets.RootFolder, Path.Combine(pack, path))
            from fault in FindErrorsInPackFile(pack, path)
            select $"{place}: {fault}";
    }

    internal static IEnumerable<string> FindErrorsInPackFile(string pack, string path)
    {
        var formatError = FindFormatError(pack, path);
        if (formatError != null)
            yield return formatError;
        var isInProtectedFolder = FoldersThatPacksCannotReplace.Any(folder => path.StartsWith(folder, StringComparison.Ordinal));
        if (isInProtectedFolder && File.Exists(Path.Combine(Assets.RootFolder, path)))
            yield return "the game already has a file with this name, which the pack would hide: rename it";
        var requiredLabel = FindRequiredPackLabelOfFile(path);
        if (requiredLabel != null && requiredLabel != Path.GetFileName(pack))
            yield return $"the game looks for this file in a pack with another name. Rename the pack to {requiredLabel}";
    }

    private static string? FindFormatError(string pack, string path)
    {
        if (!ContentPacks.CanPackContainFile(path))
            return "a pack may contain only config files, texts and pictures";
        var bytes = File.ReadAllBytes(Path.Combine(pack, path));
        return bytes.Length == 0 ? "the file is empty" : ContentPacks.FindReadError(path, bytes);
    }

    /// <summary>
    /// Returns the label of the only pack that may contain this file, because the calendar loads the file with that pack. Returns null if
    /// any pack may contain it.
    /// </summary>
    private static string? FindRequiredPackLabelOfFile(string path) =>
        path.Split('/') switch
        {
            [_, "albums" or "seasons", var file] => Path.GetFileNameWithoutExtension(file),
            [_, "events", var index, "event.json"] when int.TryParse(index, out var id) && FeatureIDs.IsBoardWeek(id) =>
                $"board_event_eventdata_{index}",
            [_, "events", var index, "board.json"] => $"board_event_boarddata_{index}",
            _ => null,
        };

    private static IEnumerable<string> GetFilePathsInPack(string pack) =>
        Directory
            .EnumerateFiles(pack, "*", SearchOption.AllDirectories)
            .Select(file => Path.GetRelativePath(pack, file).Replace('\\', '/'))
            .Order(StringComparer.Ordinal);

    private static ContentPackFile CopyFileUnderItsHash(string pack, string path, string folder)
    {
        var bytes = File.ReadAllBytes(Path.Combine(pack, path));
        var hash = ContentPacks.ComputeHash(bytes);
        File.WriteAllBytes(Path.Combine(folder, hash), bytes);
        return new ContentPackFile(path, bytes.Length, hash);
    }
}
