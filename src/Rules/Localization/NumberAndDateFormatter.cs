using System.Globalization;
using System.Text.RegularExpressions;

namespace RibbonRoom;

/// <summary>
/// Formats percentages, prices and dates for the player's language, such as "12.5%" or "12,5 %". The formats are part of the game's texts,
/// because not every operating system knows all languages.
/// </summary>
public static partial class NumberAndDateFormatter
{
    public static string FormatPercent(decimal percent) => Localizer.GetText("key_form_share", NumberFormatter.Format(percent, "#,0.#"));

    public static string FormatPrice(int cents) => Localizer.GetText("key_form_price", NumberFormatter.Format(cents / 100m, "#,0.00"));

    /// <summary>Formats a price like an example from the payment store, such as "1 996 Ft", "₩2,786" or "4,99 €".</summary>
    /// <param name="examplePrice">Another price, as the payment store formats it.</param>
    /// <param name="exampleValue">
    /// The amount that the example text shows. It is needed to find out how many of the text's digits are decimals.
    /// </param>
    public static string FormatPriceLikeExample(string examplePrice, decimal exampleValue, decimal price) =>
        AmountRegex().Replace(examplePrice, amount => FormatAmountLikeExample(amount.Value, exampleValue, price), 1);

    public static string FormatDate(DateTime date) =>
        Localizer.GetText(
            "key_form_date",
            date.Day == 1 ? Localizer.GetText("key_form_first_day") : date.Day,
            Localizer.GetText("key_form_months").Split(' ')[date.Month - 1],
            $"{date.Year}"
        );

    private static string FormatAmountLikeExample(string exampleAmount, decimal exampleValue, decimal price)
    {
        var separators = exampleAmount.Where(character => !char.IsDigit(character)).ToList();
        var digitCount = exampleAmount.Count(char.IsDigit);
        var wholeDigitCount = $"{decimal.Truncate(exampleValue)}".Length;
        var isExampleValueKnown = exampleValue > 0;
        var decimals = isExampleValueKnown ? Math.Max(0, digitCount - wholeDigitCount) : 2;
        var hasDecimalSeparator = decimals > 0 && separators.Count > 0;
        var groupSeparatorCount = hasDecimalSeparator ? separators.Count - 1 : separators.Count;
        var format = new NumberFormatInfo
        {
            // If there are decimals, the last separator stands in front of them.
            NumberDecimalSeparator = hasDecimalSeparator ? $"{separators[^1]}" : ".",
            NumberGroupSeparator = groupSeparatorCount > 0 ? $"{separators[0]}" : "",
        };
        return price.ToString($"N{decimals}", format);
    }

    [GeneratedRegex(@"\d+([.,'’\s]\d+)*")]
    private static partial Regex AmountRegex();
}
