using Newtonsoft.Json;

namespace Engine;

/// <summary>
/// The texts of the current language from all files in <c>content/texts/{language}</c>. A text that is missing there is taken from English.
/// </summary>
public static class LocalizedTexts
{
    public const string EnglishCode = "en";

    private static readonly Dictionary<(string Folder, string Language), Dictionary<string, string>> TextsByLanguage = [];

    /// <summary>The current language. Labels that show a key update automatically when it changes.</summary>
    public static string Language { get; set; } = EnglishCode;

    public static string? Find(string key) => GetTexts(Language).GetValueOrDefault(key) ?? GetTexts(EnglishCode).GetValueOrDefault(key);

    /// <summary>Returns the text of a key, or the key itself if the text is missing.</summary>
    public static string Get(string key) => Find(key) ?? key;

    public static IReadOnlyDictionary<string, string> GetTexts(string language)
    {
        lock (TextsByLanguage)
        {
            var key = (Assets.ContentFolder, language);
            if (TextsByLanguage.TryGetValue(key, out var cachedTexts))
                return cachedTexts;
            var texts = new Dictionary<string, string>();
            foreach (var file in Assets.ListFiles($"texts/{language}", "*.json"))
            foreach (var (textKey, text) in ParseFile(Assets.ReadText(file)))
                texts[textKey] = text;
            TextsByLanguage[key] = texts;
            return texts;
        }
    }

    /// <summary>Parses a text file of a language.</summary>
    /// <exception cref="JsonException">The text is not a JSON object of texts.</exception>
    public static Dictionary<string, string> ParseFile(string text) =>
        JsonConvert.DeserializeObject<Dictionary<string, string>>(text) ?? throw new JsonException("The file is empty");

    /// <summary>Makes the next request for a text read the files again.</summary>
    internal static void ClearCache()
    {
        lock (TextsByLanguage)
            TextsByLanguage.Clear();
    }
}
