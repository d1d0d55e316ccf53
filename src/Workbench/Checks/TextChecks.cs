using System.Globalization;
using System.Text;
using System.Text.RegularExpressions;

namespace Workbench;

/// <summary>Compares all translations with the English texts, and the English texts with the code and the fonts.</summary>
internal static partial class TextChecks
{
    private static IEnumerable<string> TranslatedLanguages =>
        Assets.ListFiles("texts", "*.json").Select(file => file.Split('/')[1]).Distinct();

    [ContentCheck]
    private static IEnumerable<string> FindTranslationErrors()
    {
        var english = LocalizedTexts.GetAllTexts(LocalizedTexts.EnglishLanguageCode);
        foreach (var language in TranslatedLanguages.Where(language => language != LocalizedTexts.EnglishLanguageCode))
        {
            var table = LocalizedTexts.GetAllTexts(language);
            foreach (var key in table.Keys.Except(english.Keys))
                yield return $"content/texts/{language}: {key} has no English text";
            foreach (var (key, original) in english)
            {
                if (string.IsNullOrEmpty(table.GetValueOrDefault(key)))
                    yield return $"content/texts/{language}: {key} is not translated";
                else if (GetPlaceholdersAndTagsAsText(table[key]) != GetPlaceholdersAndTagsAsText(original))
                    yield return $"content/texts/{language}: {key} must have the same placeholders and tags as the English text: '{GetPlaceholdersAndTagsAsText(original)}', not '{GetPlaceholdersAndTagsAsText(table[key])}'";
            }
        }
    }

    // Finds text keys that several files of a language contain. Only the last file's text is used.
    [ContentCheck]
    private static IEnumerable<string> FindDuplicateTextKeys() =>
        from language in TranslatedLanguages
        from file in Assets.ListFiles($"texts/{language}", "*.json")
        from key in Assets.ReadJson<Dictionary<string, string>>(file).Keys
        group file by (language, key) into files
        where files.Count() > 1
        select $"{files.Key.key} is defined twice: in {string.Join(" and ", files)}";

    [ContentCheck]
    private static IEnumerable<string> FindTextsWithMissingGlyphs() =>
        from language in TranslatedLanguages
        from entry in LocalizedTexts.GetAllTexts(language)
        from letter in FindMissingGlyphs(entry.Value)
        select $"content/texts/{language}: {entry.Key} needs '{letter}' (U+{letter.Value:X4}), which the game's fonts do not have";

    /// <summary>Returns the visible characters that the game's fonts lack.</summary>
    public static IEnumerable<Rune> FindMissingGlyphs(string text) =>
        text.EnumerateRunes().Where(letter => IsVisible(letter) && !Label.CanGameFontsShowLetter(letter.Value));

    // The marks that allow or forbid a line break are invisible.
    private static bool IsVisible(Rune letter) => !Rune.IsWhiteSpace(letter) && Rune.GetUnicodeCategory(letter) != UnicodeCategory.Format;

    [ContentCheck]
    private static IEnumerable<string> FindUnknownTextKeysInCode()
    {
        // Some keys are in the table of a feature, as "Table/key", so only the last part is compared.
        var keys = LocalizedTexts.GetAllTexts(LocalizedTexts.EnglishLanguageCode).Keys.Select(key => key.Split('/')[^1]).ToHashSet();
        return from file in Directory.EnumerateFiles(Path.Combine(Assets.RootFolder, "src"), "*.cs", SearchOption.AllDirectories)
            from literal in TextKeyRegex().Matches(File.ReadAllText(file))
            let key = literal.Groups["key"].Value
            where !keys.Contains(key) && !IsTextKeyPrefix(literal)
            select $"{Path.GetRelativePath(Assets.RootFolder, file)}: {key} has no English text";
    }

    /// <summary>True if the code adds a number or a name to this key.</summary>
    private static bool IsTextKeyPrefix(Match literal) =>
        literal.Groups["key"].Value is [.., '_'] or "key_itemsetid" || literal.Groups["plus"].Success;

    private static string GetPlaceholdersAndTagsAsText(string text) =>
        string.Concat(PlaceholderOrTagRegex().Matches(text).Select(mark => mark.Value).Order(StringComparer.Ordinal));

    [GeneratedRegex(@"\{\w+\}|\[\d\]|<[^<>]+>")]
    private static partial Regex PlaceholderOrTagRegex();

    [GeneratedRegex(@"""(?<key>key_\w+)""(?<plus> \+)?")]
    private static partial Regex TextKeyRegex();
}
