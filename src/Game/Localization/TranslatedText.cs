namespace RibbonRoom;

/// <summary>A configured text in each of the game's languages.</summary>
public sealed class TranslatedText
{
    public string? en,
        ja,
        fr,
        es,
        de,
        ko,
        it,
        pt;

    /// <summary>English where the player's language was left out or left empty, and without that whatever there is.</summary>
    public string GetLocalizedString()
    {
        var own = Localizer.Instance.GetCurrentLanguage() switch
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
