using System.Security.Cryptography;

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

    private static readonly PerGame<PackState> GameState = new(static () => new());

    private static IReadOnlyDictionary<string, Action<string, string>> _fileValidatorsByFolder =
        new Dictionary<string, Action<string, string>>();

    // Other threads read this dictionary, so it is never changed, only replaced.
    private static volatile Dictionary<string, string> _diskPathsByContentPath = EmptyDiskPaths;

    public static bool HasDownloadHost => State.DownloadHostUrl != "";

    /// <summary>All labels that the host offers or that have been downloaded.</summary>
    public static IEnumerable<string> PackLabels => State.PackIndex.Offered.Keys.Union(State.PackIndex.Served.Keys);

    /// <summary>Increases whenever packs add or remove files, so that callers know when to look again for a missing file.</summary>
    public static int ActiveFilesRevision { get; private set; }

    /// <summary>True if files that are in use must not be replaced by newer ones. Newer files are then used after the next start.</summary>
    public static bool MustKeepActiveFiles
    {
        get => State.MustKeepActiveFiles;
        set => State.MustKeepActiveFiles = value;
    }

    private static PackState State => GameState.Value;

    private static string IndexFileName => $"{DownloadedPacksFolder}/{App.Version}.json";

    /// <summary>Activates the packs that were downloaded in earlier runs.</summary>
    /// <param name="hostUrl">The URL of a folder on any web server, or an empty text for no host.</param>
    /// <param name="fileValidatorsByFolder">
    /// The folders of <c>content/</c> that packs may contain, each with a method that gets the path below <c>content/</c> and the text of a
    /// file, and throws if the game cannot use the file.
    /// </param>
    public static void Initialize(string hostUrl, IReadOnlyDictionary<string, Action<string, string>> fileValidatorsByFolder)
    {
        GameState.Value = new();
        DeactivateAllFiles();
        _fileValidatorsByFolder = fileValidatorsByFolder;
        if (hostUrl == "")
            return;
        if (!IsSecureHost(hostUrl))
        {
            Log.Warning($"Packs can only be downloaded by HTTPS, not from '{hostUrl}'");
            return;
        }
        State.DownloadHostUrl = $"{hostUrl.TrimEnd('/')}/{App.Version}";
        State.PackIndex = ReadIndex(IndexFileName) ?? ReadIndexOfPreviousGameVersion();
        RemoveUnusablePacksFromIndex();
        State.ActiveFilesByPackLabel = new(State.PackIndex.Served);
        UpdateDiskPaths();
        DeleteUnusedFiles();
    }

    private static void RemoveUnusablePacksFromIndex()
    {
        foreach (var (label, files) in State.PackIndex.Served.ToList())
        {
            var isUsable = files.TrueForAll(IsDownloadedOrBuiltIn) && ValidateFiles(label, files);
            if (!isUsable)
                State.PackIndex.Served.Remove(label);
        }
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

    public static string ComputeHash(byte[] bytes) => Convert.ToHexStringLower(SHA256.HashData(bytes));

    internal static string? FindDiskPath(string contentPath) => _diskPathsByContentPath.GetValueOrDefault(contentPath);

    internal static IEnumerable<string> ListActiveFiles(string folder) =>
        _diskPathsByContentPath.Count == 0
            ? []
            : _diskPathsByContentPath.Keys.Where(path => path.StartsWith(folder, StringComparison.Ordinal));

    /// <summary>Uses the installed files again.</summary>
    internal static void DeactivateAllFiles() => SetDiskPaths(EmptyDiskPaths);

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
        foreach (var (_, label) in State.ActiveFilesByPackLabel.OrderBy(label => label.Key, StringComparer.Ordinal))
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

    private sealed class PackState
    {
        public string DownloadHostUrl = "";
        public PackIndex PackIndex = new();

        /// <summary>The files that are in use, by the label of their pack. Downloading an update does not change this list.</summary>
        public Dictionary<string, List<ContentPackFile>> ActiveFilesByPackLabel = [];

        /// <summary>Undamaged files that the game cannot read, because they were published with mistakes.</summary>
        public readonly HashSet<ContentPackFile> UnreadableFiles = [];
        public bool MustKeepActiveFiles,
            IsDownloading,
            IsDiskFull;
    }
}
