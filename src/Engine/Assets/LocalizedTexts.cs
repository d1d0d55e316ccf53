using Newtonsoft.Json;

namespace Engine;

/// <summary>The texts of the chosen language: all files of <c>content/texts/{language}</c> as one table, with English behind it.</summary>
public static class LocalizedTexts
{
    public const string English = "en";

    private static readonly Dictionary<(string Folder, string Language), Dictionary<string, string>> TextsByLanguage = [];

    /// <summary>Labels that were given a key follow it by themselves.</summary>
    public static string Language { get; set; } = English;

    public static string? Find(string key) => GetTexts(Language).GetValueOrDefault(key) ?? GetTexts(English).GetValueOrDefault(key);

    /// <summary>A missing text shows its key.</summary>
    public static string Get(string key) => Find(key) ?? key;

    public static IReadOnlyDictionary<string, string> GetTexts(string language)
    {
        lock (TextsByLanguage)
        {
            if (TextsByLanguage.TryGetValue((Assets.ContentFolder, language), out var table))
                return table;
            table = [];
            foreach (var file in Assets.ListFiles($"texts/{language}", "*.json"))
            foreach (var (key, text) in ParseFile(Assets.ReadText(file)))
                table[key] = text;
            return TextsByLanguage[(Assets.ContentFolder, language)] = table;
        }
    }

    /// <summary>One file of a language.</summary>
    /// <exception cref="JsonException">It is none.</exception>
    public static Dictionary<string, string> ParseFile(string text) =>
        JsonConvert.DeserializeObject<Dictionary<string, string>>(text) ?? throw new JsonException("The file is empty");

    /// <summary>Reads the files anew when a text is next asked for.</summary>
    internal static void ClearCache()
    {
        lock (TextsByLanguage)
            TextsByLanguage.Clear();
    }
}
