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

    private static readonly Dictionary<string, string> None = [];

    private static string _host = "";
    private static IReadOnlyDictionary<string, Action<string, string>> _readers = new Dictionary<string, Action<string, string>>();
    private static Shelf _shelf = new();

    /// <summary>The labels in play, which an update on the shelf does not touch.</summary>
    private static Dictionary<string, List<PackFile>> _playing = [];

    // Other threads read pictures, so it is only ever replaced whole.
    private static volatile Dictionary<string, string> _files = None;

    public static bool HasHost => _host != "";

    /// <summary>All labels that the host offers or that are here.</summary>
    public static IEnumerable<string> Labels => _shelf.Offered.Keys.Union(_shelf.Served.Keys);

    /// <summary>Grows whenever packs bring or take files. Whoever remembers that there is no file looks again then.</summary>
    public static int Revision { get; private set; }

    /// <summary>From now on files in play are no longer replaced by newer ones; those wait for the next start.</summary>
    public static bool AreInPlay { get; set; }

    private static string ShelfFile => $"{Folder}/{App.Version}.json";

    /// <summary>Brings back what was fetched in earlier runs: until a new version has heard from the host, what the last one had.</summary>
    /// <param name="host">A folder on any web server; empty for none.</param>
    /// <param name="readers">
    /// The folders of <c>content/</c> that packs may fill, each with how its records are read: given a path below <c>content/</c> and the
    /// text, it throws where the game could not use it.
    /// </param>
    public static void Open(string host, IReadOnlyDictionary<string, Action<string, string>> readers)
    {
        Close();
        _readers = readers;
        if (host == "")
            return;
        if (
            !Uri.TryCreate(host, UriKind.Absolute, out var address)
            || !(address.Scheme == Uri.UriSchemeHttps || (address.Scheme == Uri.UriSchemeHttp && address.IsLoopback))
        )
        {
            Log.Warning($"Packs come by HTTPS only, not from '{host}'");
            return;
        }
        _host = $"{host.TrimEnd('/')}/{App.Version}";
        _shelf = ReadShelf(ShelfFile) ?? InheritShelf();
        foreach (var (label, files) in _shelf.Served.ToList())
            if (!files.TrueForAll(IsHere) || !IsReadable(label, files))
                _shelf.Served.Remove(label);
        _playing = new(_shelf.Served);
        Mount();
        Sweep();
    }

    /// <summary>Whether packs may bring this file: records, texts and pictures, but nothing that names classes or sets prices.</summary>
    public static bool MayBring(string path) =>
        !path.Contains("..")
        && (
            path.StartsWith(ArtPrefix, StringComparison.Ordinal)
                ? path.EndsWith(".svg", StringComparison.Ordinal)
                : path.EndsWith(".json", StringComparison.Ordinal)
                    && _readers.Keys.Any(folder => path.StartsWith($"{ContentPrefix}{folder}/", StringComparison.Ordinal))
        );

    /// <summary>Lets a maker's folders, which hold <c>content/</c> and <c>art/</c>, go before what ships.</summary>
    public static void Try(params IEnumerable<string> folders) =>
        Replace(
            folders
                .SelectMany(folder => Directory.EnumerateFiles(folder, "*", SearchOption.AllDirectories), (folder, file) => (folder, file))
                .ToDictionary(found => Path.GetRelativePath(found.folder, found.file).Replace('\\', '/'), found => found.file)
        );

    /// <summary>Forgets a label and deletes its files, except those that others use.</summary>
    public static void Clear(string label)
    {
        if (!_shelf.Served.Remove(label, out var files) && !_shelf.Offered.TryGetValue(label, out files))
            return;
        _playing.Remove(label);
        SaveShelf();
        Mount();
        var used = _shelf.Served.Values.Concat(_playing.Values).SelectMany(others => others).Select(file => file.Hash).ToHashSet();
        foreach (var file in files.Where(file => !used.Contains(file.Hash)))
            Delete(NameOf(file));
    }

    public static string HashOf(byte[] bytes) => Convert.ToHexStringLower(SHA256.HashData(bytes));

    internal static string? Find(string path) => _files.GetValueOrDefault(path);

    internal static IEnumerable<string> FilesBelow(string folder) =>
        _files.Count == 0 ? [] : _files.Keys.Where(path => path.StartsWith(folder, StringComparison.Ordinal));

    internal static void Close()
    {
        (_host, _shelf, _playing, AreInPlay, _isFetching) = ("", new(), [], false, false);
        Unreadable.Clear();
        Replace(None);
    }

    private static string NameOf(PackFile file) => $"{Folder}/{file.Hash}";

    private static bool IsHere(PackFile file) => IsStored(file) || Ships(file);

    private static bool IsStored(PackFile file) =>
        new FileInfo(DataFiles.PathOf(NameOf(file))) is { Exists: true } stored && stored.Length == file.Size;

    private static bool Ships(PackFile file) =>
        new FileInfo(ShippedPathOf(file.Path)) is { Exists: true } shipped
        && shipped.Length == file.Size
        && HashOf(File.ReadAllBytes(shipped.FullName)) == file.Hash;

    private static string ShippedPathOf(string path) =>
        path.StartsWith(ArtPrefix, StringComparison.Ordinal)
            ? Path.Combine(Assets.ArtFolder, path[ArtPrefix.Length..])
            : Path.Combine(Assets.ContentFolder, path[ContentPrefix.Length..]);

    private static void Mount()
    {
        var files = new Dictionary<string, string>();
        foreach (var (_, label) in _playing.OrderBy(label => label.Key, StringComparer.Ordinal))
        foreach (var file in label.Where(IsStored))
            files[file.Path] = DataFiles.PathOf(NameOf(file));
        Replace(files);
    }

    /// <summary>Whoever remembers a file, or that there is none, looks again.</summary>
    private static void Replace(Dictionary<string, string> files)
    {
        var changed = files.Except(_files).Concat(_files.Except(files)).Select(file => file.Key).ToHashSet();
        _files = files;
        if (changed.Count == 0)
            return;
        Revision++;
        Sprite.Forget(changed);
        FigureData.Forget(changed);
        if (changed.Any(path => path.StartsWith(ContentPrefix + "texts/", StringComparison.Ordinal)))
            LocalizedTexts.Forget();
    }

    /// <summary>What ships by now is left out: an older drawing would go before it.</summary>
    private static Shelf InheritShelf()
    {
        var last = DataFiles
            .NamesIn(Folder)
            .Where(name => name.EndsWith(".json", StringComparison.Ordinal))
            .MaxBy(name => Version.TryParse(Path.GetFileNameWithoutExtension(name), out var version) ? version : new());
        var served = (last == null ? null : ReadShelf($"{Folder}/{last}"))?.Served ?? [];
        return new()
        {
            Served = served
                .Where(label => !label.Value.TrueForAll(file => File.Exists(ShippedPathOf(file.Path))))
                .ToDictionary(label => label.Key, label => label.Value),
        };
    }

    private static Shelf? ReadShelf(string name)
    {
        try
        {
            if (DataFiles.ReadText(name) is not { } text || JsonConvert.DeserializeObject<Shelf>(text) is not { } shelf)
                return null;
            PackFile.Check(shelf.Offered);
            PackFile.Check(shelf.Served);
            return shelf;
        }
        catch (Exception failure) when (failure is JsonException or IOException or UnauthorizedAccessException)
        {
            Log.Warning($"The list of packs cannot be read: {failure.Message}");
            return null;
        }
    }

    private static bool SaveShelf() =>
        DataFiles.Try("The list of packs cannot be written", () => DataFiles.WriteText(ShelfFile, JsonConvert.SerializeObject(_shelf)));

    /// <summary>What an update has replaced goes once the update plays. Before this version knows its catalog, nothing goes.</summary>
    private static void Sweep()
    {
        if (_shelf.Offered.Count == 0)
            return;
        var used = _shelf
            .Offered.Values.Concat(_shelf.Served.Values)
            .SelectMany(files => files)
            .Select(NameOf)
            .Append(ShelfFile)
            .ToHashSet();
        foreach (var path in Directory.EnumerateFiles(DataFiles.PathOf(Folder)))
            if ($"{Folder}/{Path.GetFileName(path)}" is var name && !used.Contains(name))
                Delete(name);
    }

    /// <summary>What can't be deleted only takes room, and the next start tries again.</summary>
    private static void Delete(string name) => DataFiles.Try($"{name} cannot be deleted", () => DataFiles.Delete(name));

    /// <summary>What this version of the game knows of its packs.</summary>
    private sealed class Shelf
    {
        /// <summary>The last good catalog.</summary>
        public Dictionary<string, List<PackFile>> Offered = [];

        /// <summary>The newest version of each label that was ever whole here.</summary>
        public Dictionary<string, List<PackFile>> Served = [];
    }
}
