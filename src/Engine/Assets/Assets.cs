using System.Collections.Concurrent;
using System.IO.Enumeration;
using Newtonsoft.Json;
using Newtonsoft.Json.Linq;

namespace Engine;

/// <summary>
/// The files that are installed with the game: <c>content/</c> and <c>art/</c>, beside the program, in a folder above it, or in the
/// Resources folder of a macOS app.
/// </summary>
public static class Assets
{
    private static readonly ConcurrentDictionary<string, (string Path, DateTime Written, JToken Tree)> CachedJsonByName = [];

    private static HashSet<string>? _builtInFilePaths;

    static Assets() => ContentFolder = Path.Combine(RootFolder, "content");

    public static string RootFolder { get; } = FindRootFolder();

    /// <summary>The folder <c>content/</c>. Tests replace it with a copy of the folder.</summary>
    public static string ContentFolder
    {
        get;
        set
        {
            field = value;
            var list = Path.Combine(value, "files.txt");
            _builtInFilePaths = File.Exists(list) ? [.. File.ReadLines(list)] : null;
        }
    }

    public static string ArtFolder { get; } = Path.Combine(RootFolder, "art");

    public static bool Exists(string fileName) =>
        ContentPacks.FindDiskPath(ContentPacks.ContentFolderPrefix + fileName) is not null
        || (IsBuiltInFile(ContentPacks.ContentFolderPrefix + fileName) && File.Exists(GetPath(fileName)));

    /// <param name="fileName">A path below <c>content/</c>, with its file extension.</param>
    public static string ReadText(string fileName) => File.ReadAllText(GetPath(fileName));

    public static string? ReadTextOrNull(string fileName) => Exists(fileName) ? ReadText(fileName) : null;

    /// <summary>Reads a file with a function that gets its text.</summary>
    /// <param name="readText">Returns the text of the file instead of <see cref="ReadText"/>.</param>
    /// <exception cref="JsonException">The function failed. The message contains the name of the broken file.</exception>
    public static T Parse<T>(string fileName, Func<string, T> parse, Func<string, string>? readText = null)
    {
        var text = (readText ?? ReadText)(fileName);
        try
        {
            return parse(text);
        }
        catch (Exception failure)
        {
            throw new JsonException($"The content file {fileName} is broken: {failure.Message}", failure);
        }
    }

    /// <summary>Like <see cref="Parse"/>, but returns null if there is no such file.</summary>
    public static T? ParseOrNull<T>(string fileName, Func<string, T> parse)
        where T : class => Exists(fileName) ? Parse(fileName, parse) : null;

    /// <exception cref="JsonException">The file is broken or empty. The message contains its name.</exception>
    public static T ReadJson<T>(string fileName, JsonSerializerSettings? settings = null) =>
        Parse(fileName, text => JsonConvert.DeserializeObject<T>(text, settings) ?? throw new JsonException("it is empty"));

    public static bool CachesParsedJson { get; set; }

    /// <summary>
    /// Returns a JSON tree that callers share and must not change. Strings that look like dates are not converted to dates.
    /// </summary>
    public static JToken ReadJsonTree(string fileName)
    {
        var path = GetPath(fileName);
        var written = File.GetLastWriteTimeUtc(path);
        if (CachedJsonByName.TryGetValue(fileName, out var cached) && cached.Path == path && cached.Written == written)
            return cached.Tree;
        var tree = ReadUncachedJsonTree(fileName);
        if (CachesParsedJson)
            CachedJsonByName[fileName] = (path, written, tree);
        return tree;
    }

    private static JToken ReadUncachedJsonTree(string fileName) => Parse(fileName, text =>
        {
            using var reader = new JsonTextReader(new StringReader(text)) { DateParseHandling = DateParseHandling.None };
            // The tree gets a parent, so that JSON.NET copies it when a caller adds it to another tree. Otherwise, the cached tree itself
            // would be added.
            return new JProperty(fileName, JToken.Load(reader)).Value;
        });

    /// <summary>
    /// Returns the sorted names of all files in a folder of <c>content/</c> and its subfolders. <see cref="ReadText"/> accepts these names.
    /// </summary>
    public static string[] ListFiles(string folder, string pattern = "*") =>
        [.. ListBuiltInFiles(folder, pattern).Union(ListContentPackFiles(folder, pattern)).Order(StringComparer.Ordinal)];

    /// <summary>Returns the path of a file. A file from a downloaded pack replaces the installed one.</summary>
    public static string GetPath(string fileName) =>
        ContentPacks.FindDiskPath(ContentPacks.ContentFolderPrefix + fileName) ?? Path.Combine(ContentFolder, fileName);

    /// <summary>
    /// Returns true if an installed file belongs to this version, and not to an older one in the same folder. Without a list of installed
    /// files, as in development, returns true for every file.
    /// </summary>
    internal static bool IsBuiltInFile(string path) => _builtInFilePaths?.Contains(path) != false;

    private static IEnumerable<string> ListBuiltInFiles(string folder, string pattern)
    {
        var path = Path.Combine(ContentFolder, folder);
        if (!Directory.Exists(path))
            return [];
        return Directory
            .EnumerateFiles(path, pattern, SearchOption.AllDirectories)
            .Select(file => Path.GetRelativePath(ContentFolder, file).Replace('\\', '/'))
            .Where(file => IsBuiltInFile(ContentPacks.ContentFolderPrefix + file));
    }

    private static IEnumerable<string> ListContentPackFiles(string folder, string pattern) =>
        ContentPacks
            .ListActiveFiles($"{ContentPacks.ContentFolderPrefix}{folder}".TrimEnd('/') + "/")
            .Where(path => FileSystemName.MatchesSimpleExpression(pattern, Path.GetFileName(path)))
            .Select(path => path[ContentPacks.ContentFolderPrefix.Length..]);

    private static string FindRootFolder()
    {
        for (var folder = new DirectoryInfo(AppContext.BaseDirectory); folder is not null; folder = folder.Parent)
            foreach (var root in new[] { folder.FullName, Path.Combine(folder.FullName, "Resources") })
                if (File.Exists(Path.Combine(root, "content", "settings.json")))
                    return root;
        throw new DirectoryNotFoundException("The folders 'content' and 'art' must be in the folder of the program.");
    }
}
