using System.Collections.Concurrent;
using System.IO.Enumeration;
using Newtonsoft.Json;
using Newtonsoft.Json.Linq;

namespace Engine;

/// <summary>The files that come with the game: <c>content/</c> and <c>art/</c>, beside the program, in a folder above it, or where a macOS app keeps them.</summary>
public static class Assets
{
    private static readonly ConcurrentDictionary<string, (string Path, DateTime Written, JToken Tree)> CachedJsonByName = [];

    private static HashSet<string>? _builtInFiles;

    static Assets() => ContentFolder = Path.Combine(Root, "content");

    public static string Root { get; } = FindRoot();

    /// <summary>Can be pointed at a copy.</summary>
    public static string ContentFolder
    {
        get;
        set
        {
            field = value;
            _builtInFiles = Path.Combine(value, "files.txt") is var list && File.Exists(list) ? [.. File.ReadLines(list)] : null;
        }
    }

    public static string ArtFolder { get; } = Path.Combine(Root, "art");

    public static bool Exists(string name) =>
        Packs.FindPath(Packs.ContentPrefix + name) is not null || (IsBuiltIn(Packs.ContentPrefix + name) && File.Exists(GetPath(name)));

    /// <param name="name">A path below <c>content/</c>, with its ending.</param>
    public static string ReadText(string name) => File.ReadAllText(GetPath(name));

    public static string? ReadTextOrNull(string name) => Exists(name) ? ReadText(name) : null;

    public static T ReadJson<T>(string name, JsonSerializerSettings? settings = null) =>
        JsonConvert.DeserializeObject<T>(ReadText(name), settings) ?? throw new InvalidDataException($"{name} is empty");

    /// <summary>For whoever starts many games in one process, such as tests. A player starts one, and need not carry them all along.</summary>
    public static bool CachesJson { get; set; }

    /// <summary>What a JSON file holds, for all who only read it: never change it. Texts that look like dates stay texts.</summary>
    public static JToken ReadJsonTree(string name)
    {
        var (path, written) = (GetPath(name), File.GetLastWriteTimeUtc(GetPath(name)));
        if (CachedJsonByName.TryGetValue(name, out var known) && (known.Path, known.Written) == (path, written))
            return known.Tree;
        using var reader = new JsonTextReader(new StringReader(ReadText(name))) { DateParseHandling = DateParseHandling.None };
        // As a part of something it is copied into whatever it is added to, and not moved there.
        var tree = new JProperty(name, JToken.Load(reader)).Value;
        if (CachesJson)
            CachedJsonByName[name] = (path, written, tree);
        return tree;
    }

    /// <summary>The files in and below a folder of <c>content/</c>, in order, named as <see cref="ReadText"/> takes them.</summary>
    public static string[] ListFiles(string folder, string pattern = "*") =>
        [.. ListBuiltInFiles(folder, pattern).Union(ListPackFiles(folder, pattern)).Order(StringComparer.Ordinal)];

    /// <summary>What a pack brings goes before what ships.</summary>
    public static string GetPath(string name) => Packs.FindPath(Packs.ContentPrefix + name) ?? Path.Combine(ContentFolder, name);

    /// <summary>
    /// An archive lists its files, for it may have been unpacked over an older one, whose files still lie there. The project has no list.
    /// </summary>
    internal static bool IsBuiltIn(string path) => _builtInFiles?.Contains(path) != false;

    private static IEnumerable<string> ListBuiltInFiles(string folder, string pattern) =>
        Path.Combine(ContentFolder, folder) is var path && Directory.Exists(path)
            ? Directory
                .EnumerateFiles(path, pattern, SearchOption.AllDirectories)
                .Select(file => Path.GetRelativePath(ContentFolder, file).Replace('\\', '/'))
                .Where(file => IsBuiltIn(Packs.ContentPrefix + file))
            : [];

    private static IEnumerable<string> ListPackFiles(string folder, string pattern) =>
        Packs
            .ListFiles($"{Packs.ContentPrefix}{folder}".TrimEnd('/') + "/")
            .Where(path => FileSystemName.MatchesSimpleExpression(pattern, Path.GetFileName(path)))
            .Select(path => path[Packs.ContentPrefix.Length..]);

    private static string FindRoot()
    {
        for (var folder = new DirectoryInfo(AppContext.BaseDirectory); folder is not null; folder = folder.Parent)
            foreach (var root in new[] { folder.FullName, Path.Combine(folder.FullName, "Resources") })
                if (File.Exists(Path.Combine(root, "content", "settings.json")))
                    return root;
        throw new DirectoryNotFoundException("The folders 'content' and 'art' must be in the folder of the program.");
    }
}
