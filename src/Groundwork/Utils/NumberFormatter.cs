using System.Globalization;

namespace Groundwork;

/// <summary>
/// Formats numbers with the separators of the current language, such as "1,234.5" or "1.234,5". The separators are in the game's texts,
/// because not every operating system knows all languages.
/// </summary>
public static class NumberFormatter
{
    /// <param name="number">If it is null, the text is empty.</param>
    /// <param name="format">A .NET format, such as "0.#". A comma in it separates the thousands.</param>
    public static string Format(decimal? number, string format = "#,0.##")
    {
        if (number is not { } value)
            return "";
        var parts = value.ToString(format, CultureInfo.InvariantCulture).Split('.');
        parts[0] = parts[0].Replace(",", LocalizedTexts.Get("key_form_group"));
        return string.Join(LocalizedTexts.Get("key_form_point"), parts);
    }
}
