using System.Collections.Concurrent;
using System.IO.Enumeration;
using Newtonsoft.Json;
using Newtonsoft.Json.Linq;

namespace Engine;

/// <summary>The files that come with the game: <c>content/</c> and <c>art/</c>, beside the program, in a folder above it, or where a macOS app keeps them.</summary>
public static class Assets
{
    private static readonly ConcurrentDictionary<string, (string Path, DateTime Written, JToken Tree)> Trees = [];

    private static HashSet<string>? _released;

    static Assets() => ContentFolder = Path.Combine(Root, "content");

    public static string Root { get; } = FindRoot();

    /// <summary>Can be pointed at a copy.</summary>
    public static string ContentFolder
    {
        get;
        set
        {
            field = value;
            _released = Path.Combine(value, "files.txt") is var list && File.Exists(list) ? [.. File.ReadLines(list)] : null;
        }
    }

    public static string ArtFolder { get; } = Path.Combine(Root, "art");

    public static bool Exists(string name) =>
        Packs.Find(Packs.ContentPrefix + name) is not null || (Ships(Packs.ContentPrefix + name) && File.Exists(PathOf(name)));

    /// <param name="name">A path below <c>content/</c>, with its ending.</param>
    public static string Text(string name) => File.ReadAllText(PathOf(name));

    public static string? TextOrNull(string name) => Exists(name) ? Text(name) : null;

    public static T Json<T>(string name, JsonSerializerSettings? settings = null) =>
        JsonConvert.DeserializeObject<T>(Text(name), settings) ?? throw new InvalidDataException($"{name} is empty");

    /// <summary>For whoever starts many games in one process, such as tests. A player starts one, and need not carry them all along.</summary>
    public static bool KeepsTrees { get; set; }

    /// <summary>What a JSON file holds, for all who only read it: never change it. Texts that look like dates stay texts.</summary>
    public static JToken Tree(string name)
    {
        var (path, written) = (PathOf(name), File.GetLastWriteTimeUtc(PathOf(name)));
        if (Trees.TryGetValue(name, out var known) && (known.Path, known.Written) == (path, written))
            return known.Tree;
        using var reader = new JsonTextReader(new StringReader(Text(name))) { DateParseHandling = DateParseHandling.None };
        // As a part of something it is copied into whatever it is added to, and not moved there.
        var tree = new JProperty(name, JToken.Load(reader)).Value;
        if (KeepsTrees)
            Trees[name] = (path, written, tree);
        return tree;
    }

    /// <summary>The files in and below a folder of <c>content/</c>, in order, named as <see cref="Text"/> takes them.</summary>
    public static string[] List(string folder, string pattern = "*") =>
        [.. Shipped(folder, pattern).Union(Packed(folder, pattern)).Order(StringComparer.Ordinal)];

    /// <summary>What a pack brings goes before what ships.</summary>
    public static string PathOf(string name) => Packs.Find(Packs.ContentPrefix + name) ?? Path.Combine(ContentFolder, name);

    /// <summary>
    /// An archive lists its files, for it may have been unpacked over an older one, whose files still lie there. The project has no list.
    /// </summary>
    internal static bool Ships(string path) => _released?.Contains(path) != false;

    private static IEnumerable<string> Shipped(string folder, string pattern) =>
        Path.Combine(ContentFolder, folder) is var path && Directory.Exists(path)
            ? Directory
                .EnumerateFiles(path, pattern, SearchOption.AllDirectories)
                .Select(file => Path.GetRelativePath(ContentFolder, file).Replace('\\', '/'))
                .Where(file => Ships(Packs.ContentPrefix + file))
            : [];

    private static IEnumerable<string> Packed(string folder, string pattern) =>
        Packs
            .FilesBelow($"{Packs.ContentPrefix}{folder}".TrimEnd('/') + "/")
            .Where(path => FileSystemName.MatchesSimpleExpression(pattern, Path.GetFileName(path)))
            .Select(path => path[Packs.ContentPrefix.Length..]);

    private static string FindRoot()
    {
        for (var folder = new DirectoryInfo(AppContext.BaseDirectory); folder is not null; folder = folder.Parent)
            foreach (var root in new[] { folder.FullName, Path.Combine(folder.FullName, "Resources") })
                if (File.Exists(Path.Combine(root, "content", "settings.json")))
                    return root;
        throw new DirectoryNotFoundException("The folders 'content' and 'art' must lie beside the program.");
    }
}
