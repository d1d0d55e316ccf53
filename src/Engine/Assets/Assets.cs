using Newtonsoft.Json;

namespace Engine;

/// <summary>The files that come with the game: <c>content/</c> and <c>art/</c>, beside the program or in a folder above it.</summary>
public static class Assets
{
    public static string Root { get; } = FindRoot();

    /// <summary>Can be pointed at a copy.</summary>
    public static string ContentFolder { get; set; } = Path.Combine(Root, "content");

    public static string ArtFolder { get; } = Path.Combine(Root, "art");

    public static bool Exists(string name) => File.Exists(PathOf(name));

    /// <param name="name">A path below <c>content/</c>, with its ending.</param>
    public static string Text(string name) => File.ReadAllText(PathOf(name));

    public static string? TextOrNull(string name) => Exists(name) ? Text(name) : null;

    public static T Json<T>(string name, JsonSerializerSettings? settings = null) =>
        JsonConvert.DeserializeObject<T>(Text(name), settings) ?? throw new InvalidDataException($"{name} is empty");

    /// <summary>The files in and below a folder of <c>content/</c>, in order, named as <see cref="Text"/> takes them.</summary>
    public static string[] List(string folder, string pattern = "*") =>
        !Directory.Exists(PathOf(folder))
            ? []
            :
            [
                .. Directory
                    .EnumerateFiles(PathOf(folder), pattern, SearchOption.AllDirectories)
                    .Select(path => Path.GetRelativePath(ContentFolder, path).Replace('\\', '/'))
                    .Order(StringComparer.Ordinal),
            ];

    public static string PathOf(string name) => Path.Combine(ContentFolder, name);

    private static string FindRoot()
    {
        for (var folder = new DirectoryInfo(AppContext.BaseDirectory); folder is not null; folder = folder.Parent)
            if (File.Exists(Path.Combine(folder.FullName, "content", "settings.json")))
                return folder.FullName;
        throw new DirectoryNotFoundException("The folders 'content' and 'art' must lie beside the program.");
    }
}
