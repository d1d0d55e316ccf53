namespace RibbonRoom;

/// <summary>A text from a config in all languages of the game.</summary>
public sealed class ConfigTextInAllLanguages
{
    public string? en,
        ja,
        fr,
        es,
        de,
        ko,
        it,
        pt;

    /// <summary>Returns the text in the player's language, or else the English text, or else the first text that exists.</summary>
    public string GetTextInCurrentLanguage()
    {
        var own = Localizer.Instance.GetCurrentLanguageCode() switch
        {
            "ja" => ja,
            "fr" => fr,
            "es" => es,
            "de" => de,
            "ko" => ko,
            "it" => it,
            "pt" => pt,
            _ => null,
        };
        return Array.Find([own, en, ja, fr, es, de, ko, it, pt], text => !string.IsNullOrWhiteSpace(text)) ?? "";
    }
}
