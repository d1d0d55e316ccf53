using Newtonsoft.Json;

namespace Engine;

/// <summary>
/// The texts of the current language from all files in <c>content/texts/{language}</c>. A text that is missing there is taken from English.
/// </summary>
public static class LocalizedTexts
{
    public const string EnglishLanguageCode = "en";

    private static readonly Dictionary<(string Folder, string Language), Dictionary<string, string>> TextsByContentFolderAndLanguage = [];

    private static readonly PerGame<string> Language = new(static () => EnglishLanguageCode);

    /// <summary>Labels update automatically when the current language changes.</summary>
    public static string CurrentLanguage
    {
        get => Language.Value;
        set => Language.Value = value;
    }

    public static string? Find(string key) =>
        GetAllTexts(CurrentLanguage).GetValueOrDefault(key) ?? GetAllTexts(EnglishLanguageCode).GetValueOrDefault(key);

    /// <summary>Returns the text of a key, or the key itself if the text is missing.</summary>
    public static string Get(string key) => Find(key) ?? key;

    public static IReadOnlyDictionary<string, string> GetAllTexts(string language)
    {
        lock (TextsByContentFolderAndLanguage)
        {
            var key = (Assets.ContentFolder, language);
            if (TextsByContentFolderAndLanguage.TryGetValue(key, out var cachedTexts))
                return cachedTexts;
            var texts = new Dictionary<string, string>();
            foreach (var file in Assets.ListFiles($"texts/{language}", "*.json"))
            foreach (var (textKey, text) in Assets.Parse(file, ParseLanguageFile))
                texts[textKey] = text;
            TextsByContentFolderAndLanguage[key] = texts;
            return texts;
        }
    }

    /// <exception cref="JsonException">The text is not a JSON object of texts.</exception>
    public static Dictionary<string, string> ParseLanguageFile(string fileContent) =>
        JsonConvert.DeserializeObject<Dictionary<string, string>>(fileContent) ?? throw new JsonException("The file is empty");

    internal static void ClearCache()
    {
        lock (TextsByContentFolderAndLanguage)
            TextsByContentFolderAndLanguage.Clear();
    }
}
