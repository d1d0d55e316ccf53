using System.Security.Cryptography;
using Newtonsoft.Json;

namespace Engine;

/// <summary>
/// Downloads packs with content that is published after the release. A host lists the files of each pack under a name, the label. Once all
/// files of a pack are downloaded, they replace the installed ones.
/// </summary>
public static partial class ContentPacks
{
    public const string ContentFolderPrefix = "content/",
        ArtFolderPrefix = "art/";

    private const string DownloadedPacksFolder = "packs";

    private static readonly Dictionary<string, string> EmptyDiskPaths = [];

    private static string _downloadHostUrl = "";
    private static IReadOnlyDictionary<string, Action<string, string>> _fileValidatorsByFolder =
        new Dictionary<string, Action<string, string>>();
    private static PackIndex _packIndex = new();

    /// <summary>The files that are in use, by the label of their pack. Downloading an update does not change this list.</summary>
    private static Dictionary<string, List<ContentPackFile>> _activeFilesByPackLabel = [];

    // Other threads read this dictionary, so it is never changed, only replaced.
    private static volatile Dictionary<string, string> _diskPathsByContentPath = EmptyDiskPaths;

    public static bool HasDownloadHost => _downloadHostUrl != "";

    /// <summary>All labels that the host offers or that have been downloaded.</summary>
    public static IEnumerable<string> PackLabels => _packIndex.Offered.Keys.Union(_packIndex.Served.Keys);

    /// <summary>Increases whenever packs add or remove files, so that callers know when to look again for a missing file.</summary>
    public static int ActiveFilesRevision { get; private set; }

    /// <summary>True if files that are in use must not be replaced by newer ones. Newer files are then used after the next start.</summary>
    public static bool AreActiveFilesFrozen { get; set; }

    private static string IndexFileName => $"{DownloadedPacksFolder}/{App.Version}.json";

    /// <summary>Activates the packs that were downloaded in earlier runs.</summary>
    /// <param name="hostUrl">The URL of a folder on any web server, or an empty text for no host.</param>
    /// <param name="fileValidatorsByFolder">
    /// The folders of <c>content/</c> that packs may contain, each with a method that gets the path below <c>content/</c> and the text of a
    /// file, and throws if the game cannot use the file.
    /// </param>
    public static void Initialize(string hostUrl, IReadOnlyDictionary<string, Action<string, string>> fileValidatorsByFolder)
    {
        Reset();
        _fileValidatorsByFolder = fileValidatorsByFolder;
        if (hostUrl == "")
            return;
        if (!IsSecureHost(hostUrl))
        {
            Log.Warning($"Packs can only be downloaded by HTTPS, not from '{hostUrl}'");
            return;
        }
        _downloadHostUrl = $"{hostUrl.TrimEnd('/')}/{App.Version}";
        _packIndex = ReadIndex(IndexFileName) ?? ReadIndexOfPreviousGameVersion();
        RemoveUnusablePacksFromIndex();
        _activeFilesByPackLabel = new(_packIndex.Served);
        UpdateDiskPaths();
        DeleteUnusedFiles();
    }

    private static void RemoveUnusablePacksFromIndex()
    {
        foreach (var (label, files) in _packIndex.Served.ToList())
        {
            var isUsable = files.TrueForAll(IsDownloadedOrBuiltIn) && ValidateFiles(label, files);
            if (!isUsable)
                _packIndex.Served.Remove(label);
        }
    }

    /// <summary>
    /// True if packs may contain the file. Configs, texts and pictures are allowed, but no files that contain names of classes or set
    /// prices.
    /// </summary>
    public static bool CanPackContainFile(string path)
    {
        if (path.Contains(".."))
            return false;
        if (path.StartsWith(ArtFolderPrefix, StringComparison.Ordinal))
            return path.EndsWith(".svg", StringComparison.Ordinal);
        if (!path.EndsWith(".json", StringComparison.Ordinal))
            return false;
        return _fileValidatorsByFolder.Keys.Any(folder => path.StartsWith($"{ContentFolderPrefix}{folder}/", StringComparison.Ordinal));
    }

    /// <summary>
    /// Uses the files of local folders instead of the installed ones. Each folder contains <c>content/</c> and <c>art/</c>.
    /// </summary>
    public static void ActivateLocalPackFolders(params IEnumerable<string> folders)
    {
        var files = new Dictionary<string, string>();
        foreach (var folder in folders)
        foreach (var file in Directory.EnumerateFiles(folder, "*", SearchOption.AllDirectories))
            files.Add(Path.GetRelativePath(folder, file).Replace('\\', '/'), file);
        SetDiskPaths(files);
    }

    /// <summary>Removes a pack and deletes its files, except those that other packs use.</summary>
    public static void RemovePack(string packLabel)
    {
        var isKnown = _packIndex.Served.Remove(packLabel, out var files) || _packIndex.Offered.TryGetValue(packLabel, out files);
        if (!isKnown)
            return;
        _activeFilesByPackLabel.Remove(packLabel);
        SaveIndex();
        UpdateDiskPaths();
        DeleteFilesUnusedByOtherPacks(files!);
    }

    private static void DeleteFilesUnusedByOtherPacks(List<ContentPackFile> files)
    {
        var usedFiles = _packIndex.Served.Values.Concat(_activeFilesByPackLabel.Values).SelectMany(labelFiles => labelFiles);
        var usedHashes = usedFiles.Select(file => file.Hash).ToHashSet();
        foreach (var file in files.Where(file => !usedHashes.Contains(file.Hash)))
            DeleteFile(GetDownloadedFileName(file));
    }

    public static string ComputeHash(byte[] bytes) => Convert.ToHexStringLower(SHA256.HashData(bytes));

    internal static string? FindDiskPath(string contentPath) => _diskPathsByContentPath.GetValueOrDefault(contentPath);

    internal static IEnumerable<string> ListActiveFiles(string folder) =>
        _diskPathsByContentPath.Count == 0
            ? []
            : _diskPathsByContentPath.Keys.Where(path => path.StartsWith(folder, StringComparison.Ordinal));

    internal static void Reset()
    {
        _downloadHostUrl = "";
        _packIndex = new();
        _activeFilesByPackLabel = [];
        AreActiveFilesFrozen = false;
        _isDownloading = false;
        UnreadableFiles.Clear();
        SetDiskPaths(EmptyDiskPaths);
    }

    private static bool IsSecureHost(string host)
    {
        if (!Uri.TryCreate(host, UriKind.Absolute, out var address))
            return false;
        return address.Scheme == Uri.UriSchemeHttps || (address.Scheme == Uri.UriSchemeHttp && address.IsLoopback);
    }

    private static string GetDownloadedFileName(ContentPackFile file) => $"{DownloadedPacksFolder}/{file.Hash}";

    private static bool IsDownloadedOrBuiltIn(ContentPackFile file) => IsDownloaded(file) || IsBuiltIn(file);

    private static bool IsDownloaded(ContentPackFile file)
    {
        var storedFile = new FileInfo(PlayerDataFiles.GetPath(GetDownloadedFileName(file)));
        return storedFile.Exists && storedFile.Length == file.Size;
    }

    private static bool IsBuiltIn(ContentPackFile file)
    {
        var builtInFile = new FileInfo(GetBuiltInPath(file.Path));
        if (!builtInFile.Exists || builtInFile.Length != file.Size)
            return false;
        return ComputeHash(File.ReadAllBytes(builtInFile.FullName)) == file.Hash;
    }

    private static string GetBuiltInPath(string path) =>
        path.StartsWith(ArtFolderPrefix, StringComparison.Ordinal)
            ? Path.Combine(Assets.ArtFolder, path[ArtFolderPrefix.Length..])
            : Path.Combine(Assets.ContentFolder, path[ContentFolderPrefix.Length..]);

    private static void UpdateDiskPaths()
    {
        var files = new Dictionary<string, string>();
        foreach (var (_, label) in _activeFilesByPackLabel.OrderBy(label => label.Key, StringComparer.Ordinal))
        foreach (var file in label.Where(IsDownloaded))
            files[file.Path] = PlayerDataFiles.GetPath(GetDownloadedFileName(file));
        SetDiskPaths(files);
    }

    private static void SetDiskPaths(Dictionary<string, string> diskPathsByContentPath)
    {
        var newFiles = diskPathsByContentPath.Except(_diskPathsByContentPath);
        var replacedFiles = _diskPathsByContentPath.Except(diskPathsByContentPath);
        var changed = newFiles.Concat(replacedFiles).Select(file => file.Key).ToHashSet();
        _diskPathsByContentPath = diskPathsByContentPath;
        if (changed.Count == 0)
            return;
        ActiveFilesRevision++;
        Sprite.RemoveFromCache(changed);
        FigureData.RemoveFromCache(changed);
        if (changed.Any(path => path.StartsWith(ContentFolderPrefix + "texts/", StringComparison.Ordinal)))
            LocalizedTexts.ClearCache();
    }

    /// <summary>
    /// Returns the packs that the previous version of the game has downloaded. Packs whose files are now installed with the game are left
    /// out.
    /// </summary>
    private static PackIndex ReadIndexOfPreviousGameVersion()
    {
        var index = new PackIndex();
        var latestIndexName = FindLatestIndexFileName();
        var previousIndex = latestIndexName is null ? null : ReadIndex($"{DownloadedPacksFolder}/{latestIndexName}");
        if (previousIndex is null)
            return index;
        foreach (var (label, files) in previousIndex.Served)
        {
            var areAllBuiltIn = files.TrueForAll(file => File.Exists(GetBuiltInPath(file.Path)));
            if (!areAllBuiltIn)
                index.Served.Add(label, files);
        }
        return index;
    }

    private static string? FindLatestIndexFileName()
    {
        return PlayerDataFiles
            .ListFileNames(DownloadedPacksFolder)
            .Where(name => name.EndsWith(".json", StringComparison.Ordinal))
            .MaxBy(GetVersion);

        static Version GetVersion(string indexName) =>
            Version.TryParse(Path.GetFileNameWithoutExtension(indexName), out var version) ? version : new();
    }

    private static PackIndex? ReadIndex(string name)
    {
        try
        {
            var text = PlayerDataFiles.ReadText(name);
            var index = text is null ? null : JsonConvert.DeserializeObject<PackIndex>(text);
            if (index is null)
                return null;
            ContentPackFile.ThrowIfInvalid(index.Offered);
            ContentPackFile.ThrowIfInvalid(index.Served);
            return index;
        }
        catch (Exception failure) when (failure is JsonException or IOException or UnauthorizedAccessException)
        {
            Log.Warning($"The list of packs cannot be read: {failure.Message}");
            return null;
        }
    }

    private static bool SaveIndex() =>
        PlayerDataFiles.TryFileActionOrLogError("The list of packs cannot be written", () =>
            PlayerDataFiles.WriteText(IndexFileName, JsonConvert.SerializeObject(_packIndex))
        );

    /// <summary>Deletes downloaded files that no pack uses any more. Nothing is deleted before the first catalog has arrived.</summary>
    private static void DeleteUnusedFiles()
    {
        var hasReceivedCatalog = _packIndex.Offered.Count > 0;
        if (!hasReceivedCatalog)
            return;
        var usedFiles = _packIndex.Offered.Values.Concat(_packIndex.Served.Values).SelectMany(files => files);
        var usedNames = usedFiles.Select(GetDownloadedFileName).Append(IndexFileName).ToHashSet();
        foreach (var path in Directory.EnumerateFiles(PlayerDataFiles.GetPath(DownloadedPacksFolder)))
        {
            var name = $"{DownloadedPacksFolder}/{Path.GetFileName(path)}";
            if (!usedNames.Contains(name))
                DeleteFile(name);
        }
    }

    /// <summary>If deleting fails, the next start tries again.</summary>
    private static void DeleteFile(string name) =>
        PlayerDataFiles.TryFileActionOrLogError($"{name} cannot be deleted", () => PlayerDataFiles.Delete(name));

    /// <summary>The saved list of packs. Each version of the game has its own list.</summary>
    private sealed class PackIndex
    {
        /// <summary>The last valid catalog.</summary>
        public Dictionary<string, List<ContentPackFile>> Offered = [];

        /// <summary>The files of each pack's newest version that was downloaded completely.</summary>
        public Dictionary<string, List<ContentPackFile>> Served = [];
    }
}
