using System.Security.Cryptography;
using Newtonsoft.Json;

namespace Engine;

/// <summary>
/// Content that comes after the release. A host offers it under labels; once all files of a label are here, they go before what ships.
/// Without a host this does nothing at all.
/// </summary>
public static partial class Packs
{
    public const string ContentPrefix = "content/",
        ArtPrefix = "art/";

    private const string Folder = "packs";

    private static readonly Dictionary<string, string> NoFiles = [];

    private static string _host = "";
    private static IReadOnlyDictionary<string, Action<string, string>> _readersByFolder = new Dictionary<string, Action<string, string>>();
    private static PackIndex _index = new();

    /// <summary>The labels in play, which an update on the shelf does not touch.</summary>
    private static Dictionary<string, List<PackFile>> _activeFilesByLabel = [];

    // Other threads read pictures, so it is only ever replaced whole.
    private static volatile Dictionary<string, string> _activePaths = NoFiles;

    public static bool HasHost => _host != "";

    /// <summary>All labels that the host offers or that are here.</summary>
    public static IEnumerable<string> Labels => _index.Offered.Keys.Union(_index.Served.Keys);

    /// <summary>Grows whenever packs bring or take files. Whoever remembers that there is no file looks again then.</summary>
    public static int Revision { get; private set; }

    /// <summary>From now on files in play are no longer replaced by newer ones; those wait for the next start.</summary>
    public static bool AreActiveFilesFrozen { get; set; }

    private static string IndexFile => $"{Folder}/{App.Version}.json";

    /// <summary>Brings back what was fetched in earlier runs: until a new version has heard from the host, what the last one had.</summary>
    /// <param name="host">A folder on any web server; empty for none.</param>
    /// <param name="readers">
    /// The folders of <c>content/</c> that packs may fill, each with how its records are read: given a path below <c>content/</c> and the
    /// text, it throws where the game could not use it.
    /// </param>
    public static void Open(string host, IReadOnlyDictionary<string, Action<string, string>> readers)
    {
        Close();
        _readersByFolder = readers;
        if (host == "")
            return;
        if (
            !Uri.TryCreate(host, UriKind.Absolute, out var address)
            || !(address.Scheme == Uri.UriSchemeHttps || (address.Scheme == Uri.UriSchemeHttp && address.IsLoopback))
        )
        {
            Log.Warning($"Packs can only be downloaded by HTTPS, not from '{host}'");
            return;
        }
        _host = $"{host.TrimEnd('/')}/{App.Version}";
        _index = ReadIndex(IndexFile) ?? ReadPreviousVersionIndex();
        foreach (var (label, files) in _index.Served.ToList())
            if (!files.TrueForAll(IsPresent) || !IsReadable(label, files))
                _index.Served.Remove(label);
        _activeFilesByLabel = new(_index.Served);
        UpdateActivePaths();
        DeleteUnusedFiles();
    }

    /// <summary>Whether packs may bring this file: records, texts and pictures, but nothing that names classes or sets prices.</summary>
    public static bool CanContain(string path) =>
        !path.Contains("..")
        && (
            path.StartsWith(ArtPrefix, StringComparison.Ordinal)
                ? path.EndsWith(".svg", StringComparison.Ordinal)
                : path.EndsWith(".json", StringComparison.Ordinal)
                    && _readersByFolder.Keys.Any(folder => path.StartsWith($"{ContentPrefix}{folder}/", StringComparison.Ordinal))
        );

    /// <summary>Lets a maker's folders, which hold <c>content/</c> and <c>art/</c>, go before what ships.</summary>
    public static void ActivateFolders(params IEnumerable<string> folders) =>
        ReplaceActivePaths(
            folders
                .SelectMany(folder => Directory.EnumerateFiles(folder, "*", SearchOption.AllDirectories), (folder, file) => (folder, file))
                .ToDictionary(found => Path.GetRelativePath(found.folder, found.file).Replace('\\', '/'), found => found.file)
        );

    /// <summary>Forgets a label and deletes its files, except those that others use.</summary>
    public static void RemoveLabel(string label)
    {
        if (!_index.Served.Remove(label, out var files) && !_index.Offered.TryGetValue(label, out files))
            return;
        _activeFilesByLabel.Remove(label);
        SaveIndex();
        UpdateActivePaths();
        var used = _index
            .Served.Values.Concat(_activeFilesByLabel.Values)
            .SelectMany(others => others)
            .Select(file => file.Hash)
            .ToHashSet();
        foreach (var file in files.Where(file => !used.Contains(file.Hash)))
            DeleteFile(GetStoredName(file));
    }

    public static string GetHash(byte[] bytes) => Convert.ToHexStringLower(SHA256.HashData(bytes));

    internal static string? FindPath(string path) => _activePaths.GetValueOrDefault(path);

    internal static IEnumerable<string> ListFiles(string folder) =>
        _activePaths.Count == 0 ? [] : _activePaths.Keys.Where(path => path.StartsWith(folder, StringComparison.Ordinal));

    internal static void Close()
    {
        (_host, _index, _activeFilesByLabel, AreActiveFilesFrozen, _isDownloading) = ("", new(), [], false, false);
        UnreadableFiles.Clear();
        ReplaceActivePaths(NoFiles);
    }

    private static string GetStoredName(PackFile file) => $"{Folder}/{file.Hash}";

    private static bool IsPresent(PackFile file) => IsDownloaded(file) || IsBuiltIn(file);

    private static bool IsDownloaded(PackFile file) =>
        new FileInfo(DataFiles.GetPath(GetStoredName(file))) is { Exists: true } stored && stored.Length == file.Size;

    private static bool IsBuiltIn(PackFile file) =>
        new FileInfo(GetBuiltInPath(file.Path)) is { Exists: true } shipped
        && shipped.Length == file.Size
        && GetHash(File.ReadAllBytes(shipped.FullName)) == file.Hash;

    private static string GetBuiltInPath(string path) =>
        path.StartsWith(ArtPrefix, StringComparison.Ordinal)
            ? Path.Combine(Assets.ArtFolder, path[ArtPrefix.Length..])
            : Path.Combine(Assets.ContentFolder, path[ContentPrefix.Length..]);

    private static void UpdateActivePaths()
    {
        var files = new Dictionary<string, string>();
        foreach (var (_, label) in _activeFilesByLabel.OrderBy(label => label.Key, StringComparer.Ordinal))
        foreach (var file in label.Where(IsDownloaded))
            files[file.Path] = DataFiles.GetPath(GetStoredName(file));
        ReplaceActivePaths(files);
    }

    /// <summary>Whoever remembers a file, or that there is none, looks again.</summary>
    private static void ReplaceActivePaths(Dictionary<string, string> files)
    {
        var changed = files.Except(_activePaths).Concat(_activePaths.Except(files)).Select(file => file.Key).ToHashSet();
        _activePaths = files;
        if (changed.Count == 0)
            return;
        Revision++;
        Sprite.RemoveFromCache(changed);
        FigureData.RemoveFromCache(changed);
        if (changed.Any(path => path.StartsWith(ContentPrefix + "texts/", StringComparison.Ordinal)))
            LocalizedTexts.ClearCache();
    }

    /// <summary>What ships by now is left out: an older drawing would go before it.</summary>
    private static PackIndex ReadPreviousVersionIndex()
    {
        var last = DataFiles
            .ListFileNames(Folder)
            .Where(name => name.EndsWith(".json", StringComparison.Ordinal))
            .MaxBy(name => Version.TryParse(Path.GetFileNameWithoutExtension(name), out var version) ? version : new());
        var served = (last == null ? null : ReadIndex($"{Folder}/{last}"))?.Served ?? [];
        return new()
        {
            Served = served
                .Where(label => !label.Value.TrueForAll(file => File.Exists(GetBuiltInPath(file.Path))))
                .ToDictionary(label => label.Key, label => label.Value),
        };
    }

    private static PackIndex? ReadIndex(string name)
    {
        try
        {
            if (DataFiles.ReadText(name) is not { } text || JsonConvert.DeserializeObject<PackIndex>(text) is not { } shelf)
                return null;
            PackFile.ThrowIfInvalid(shelf.Offered);
            PackFile.ThrowIfInvalid(shelf.Served);
            return shelf;
        }
        catch (Exception failure) when (failure is JsonException or IOException or UnauthorizedAccessException)
        {
            Log.Warning($"The list of packs cannot be read: {failure.Message}");
            return null;
        }
    }

    private static bool SaveIndex() =>
        DataFiles.TryAndLogError("The list of packs cannot be written", () =>
            DataFiles.WriteText(IndexFile, JsonConvert.SerializeObject(_index))
        );

    /// <summary>What an update has replaced goes once the update plays. Before this version knows its catalog, nothing goes.</summary>
    private static void DeleteUnusedFiles()
    {
        if (_index.Offered.Count == 0)
            return;
        var used = _index
            .Offered.Values.Concat(_index.Served.Values)
            .SelectMany(files => files)
            .Select(GetStoredName)
            .Append(IndexFile)
            .ToHashSet();
        foreach (var path in Directory.EnumerateFiles(DataFiles.GetPath(Folder)))
            if ($"{Folder}/{Path.GetFileName(path)}" is var name && !used.Contains(name))
                DeleteFile(name);
    }

    /// <summary>What can't be deleted only takes room, and the next start tries again.</summary>
    private static void DeleteFile(string name) => DataFiles.TryAndLogError($"{name} cannot be deleted", () => DataFiles.Delete(name));

    /// <summary>What this version of the game knows of its packs.</summary>
    private sealed class PackIndex
    {
        /// <summary>The last good catalog.</summary>
        public Dictionary<string, List<PackFile>> Offered = [];

        /// <summary>The newest version of each label that was ever whole here.</summary>
        public Dictionary<string, List<PackFile>> Served = [];
    }
}
