using Newtonsoft.Json;

namespace Engine;

/// <summary>The texts of the chosen language: all files of <c>content/texts/{language}</c> as one table, with English behind it.</summary>
public static class LocalizedTexts
{
    public const string English = "en";

    private static readonly Dictionary<(string Folder, string Language), Dictionary<string, string>> Tables = [];

    /// <summary>Labels that were given a key follow it by themselves.</summary>
    public static string Language { get; set; } = English;

    public static string? Find(string key) => Table(Language).GetValueOrDefault(key) ?? Table(English).GetValueOrDefault(key);

    /// <summary>A missing text shows its key.</summary>
    public static string Get(string key) => Find(key) ?? key;

    public static IReadOnlyDictionary<string, string> Table(string language)
    {
        lock (Tables)
        {
            if (Tables.TryGetValue((Assets.ContentFolder, language), out var table))
                return table;
            table = [];
            foreach (var file in Assets.List($"texts/{language}", "*.json"))
            foreach (var (key, text) in Read(Assets.Text(file)))
                table[key] = text;
            return Tables[(Assets.ContentFolder, language)] = table;
        }
    }

    /// <summary>One file of a language.</summary>
    /// <exception cref="JsonException">It is none.</exception>
    public static Dictionary<string, string> Read(string text) =>
        JsonConvert.DeserializeObject<Dictionary<string, string>>(text) ?? throw new JsonException("It is empty");

    /// <summary>Reads the files anew when a text is next asked for.</summary>
    internal static void Forget()
    {
        lock (Tables)
            Tables.Clear();
    }
}
