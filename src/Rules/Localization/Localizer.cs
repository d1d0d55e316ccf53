using System.Collections;
using System.Text.RegularExpressions;

namespace RibbonRoom;

/// <summary>The game's texts in the player's language. A missing text is empty, except for testers, who see its key.</summary>
public sealed partial class Localizer
{
    public const string SelectedLanguageStoreKey = "selected_language";
    public const string TesterLanguageStoreKey = "tavrel_custom_language";
    private const string DefaultTextTableName = "UITexts";

    public static Localizer Instance { get; } = new();

    public static IReadOnlyList<string> LanguageCodes { get; } = ["en", "ja", "fr", "es", "de", "ko", "it", "pt"];

    /// <summary>Selects the language that a tester has set, or else the player's choice, the device's language or English.</summary>
    public void Initialize()
    {
        string[] languagesByPriority =
        [
            KeyValueStore.GetString(TesterLanguageStoreKey),
            KeyValueStore.GetString(SelectedLanguageStoreKey),
            Device.Language,
        ];
        LocalizedTexts.CurrentLanguage = languagesByPriority.FirstOrDefault(LanguageCodes.Contains, LocalizedTexts.EnglishLanguageCode);
        LogManager.LogAlways("Localizer initialized");
    }

    /// <summary>Logs the texts that are missing in the current language but exist in another one.</summary>
    public static void LogMissingTexts()
    {
        var texts = LocalizedTexts.GetAllTexts(LocalizedTexts.CurrentLanguage);
        foreach (var key in LanguageCodes.SelectMany(language => LocalizedTexts.GetAllTexts(language).Keys).Distinct())
            if (string.IsNullOrEmpty(texts.GetValueOrDefault(key)))
                LogMissingText(key);
    }

    /// <summary>Short for <see cref="GetLocalizedString"/>.</summary>
    public static string GetText(string key, object? argument = null) => Instance.GetLocalizedString(key, argument);

    /// <summary>Returns a text with several values, which replace "{0}", "{1}" and so on.</summary>
    public static string GetText(string key, object firstArgument, object secondArgument, params object[] moreArguments) =>
        Instance.GetLocalizedString(key, (object[])[firstArgument, secondArgument, .. moreArguments]);

    /// <summary>Returns a language's name in that language.</summary>
    public static string GetLanguageName(string languageCode) =>
        GetText(
            languageCode switch
            {
                "ja" => "key_japanese",
                "fr" => "key_french",
                "es" => "key_spanish",
                "de" => "key_german",
                "ko" => "key_korean",
                "it" => "key_italian",
                "pt" => "key_portuguese",
                _ => "key_english",
            }
        );

    public string GetCurrentLanguageCode() => LocalizedTexts.CurrentLanguage;

    /// <summary>Saves the player's choice of language, which takes effect at the next start. Unknown codes are ignored.</summary>
    public void SelectLanguage(string languageCode)
    {
        if (!LanguageCodes.Contains(languageCode))
            return;
        LogManager.LogAlways($"current locale: {languageCode} table changed from: {LocalizedTexts.CurrentLanguage}");
        KeyValueStore.Delete(TesterLanguageStoreKey);
        KeyValueStoreWriter.SaveString(SelectedLanguageStoreKey, languageCode);
    }

    /// <param name="argument">
    /// A single value replaces "{0}", the values of a list replace "{0}", "{1}" and so on, and the members of a dictionary or an object
    /// replace "{Name}".
    /// </param>
    public string GetLocalizedString(string key, object? argument = null) =>
        GetLocalizedStringFromTable(DefaultTextTableName, key, argument);

    public string GetLocalizedStringFromTable(string tableName, string key, object? argument = null)
    {
        key = GetKeyOfTextToShow(key);
        if (FindText(tableName, key, argument) is { } text)
            return text;
        LogMissingText(key);
        return GetMissingTextPlaceholder(key);
    }

    /// <summary>Returns a text, or an empty string if it is missing, even for testers.</summary>
    public string GetLocalizedStringOrEmpty(string tableName, string key) => FindText(tableName, key, argument: null) ?? "";

    public string GetLocalizedStringWithoutLogging(string key, object? argument = null) =>
        FindText(DefaultTextTableName, key, argument) ?? GetMissingTextPlaceholder(key);

    public string GetLocalizedStringFromRecurringEventTable(int featureID, string key) =>
        GetLocalizedStringFromTable(GetRecurringEventTextTableName(featureID), key);

    public string GetLocalizedStringFromBoardWeekTable(int featureID, string key) =>
        GetLocalizedStringFromTable(GetBoardWeekTextTableName(featureID), key);

    public string GetLocalizedStringFromDailyChallengeTable(int featureID, string key) =>
        GetLocalizedStringFromTable(GetDailyChallengeTextTableName(featureID), key);

    private static void LogMissingText(string key) =>
        LogManager.Log($"!!!!!!!!!!!!!!!!!!!!!! localization missing key: {key}  !!!!!!!!!!!!!!!!!!!!!!");

    private static string GetMissingTextPlaceholder(string key) => LogManager.IsLoggingEnabled() ? "There is no " + key : "";

    // Finds a text. A feature's own version of the text "key" has the key "Table/key" and is used first.
    private static string? FindText(string tableName, string key, object? argument)
    {
        var text = FindFeatureSpecificText(tableName, key) ?? LocalizedTexts.Find(key);
        if (text == null || argument == null)
            return text;
        return ArgumentPlaceholderRegex()
            .Replace(text, placeholder => FormatArgument(FindArgumentValue(placeholder.Groups[1].Value, argument)) ?? placeholder.Value);
    }

    private static string? FormatArgument(object? value) => value is int number ? NumberFormatter.Format(number) : value?.ToString();

    private static object? FindArgumentValue(string placeholderName, object argument) =>
        argument switch
        {
            IDictionary values => values[placeholderName],
            IList values => int.TryParse(placeholderName, out var index) && index < values.Count ? values[index] : null,
            _ when placeholderName == "0" => argument,
            _ => argument.GetType().GetProperty(placeholderName)?.GetValue(argument)
                ?? argument.GetType().GetField(placeholderName)?.GetValue(argument),
        };

    [GeneratedRegex(@"\{(\w+)\}")]
    private static partial Regex ArgumentPlaceholderRegex();
}
