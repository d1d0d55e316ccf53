using System.Globalization;
using System.Text.RegularExpressions;

namespace RibbonRoom;

/// <summary>
/// Numbers as the player's language writes them: "12.5%", "12,5 %". The forms are texts of the game, as not every system knows them.
/// Reports and saved fields have forms of their own.
/// </summary>
public static partial class Written
{
    /// <param name="format">As .NET has it, such as "0.#".</param>
    public static string FormatNumber(decimal number, string format = "0.##") =>
        number.ToString(format, CultureInfo.InvariantCulture).Replace(".", Localizer.GetText("key_form_point"));

    public static string FormatPercent(decimal percent) => Localizer.GetText("key_form_share", FormatNumber(percent, "0.#"));

    public static string FormatPrice(int cents) => Localizer.GetText("key_form_price", FormatNumber(cents / 100m, "0.00"));

    /// <summary>Writes a price as a store writes another: "1 996 Ft", "₩2,786", "4,99 €".</summary>
    /// <param name="example">The other price in the store's words.</param>
    /// <param name="exampleValue">The same as a number, which tells how many of its digits are decimals.</param>
    public static string FormatPriceLikeExample(string example, decimal exampleValue, decimal price) =>
        AmountRegex().Replace(example, amount => FormatAmountLikeExample(amount.Value, exampleValue, price), 1);

    public static string FormatDate(DateTime day) =>
        Localizer.GetText(
            "key_form_date",
            day.Day == 1 ? Localizer.GetText("key_form_first_day") : day.Day,
            Localizer.GetText("key_form_months").Split(' ')[day.Month - 1],
            day.Year
        );

    private static string FormatAmountLikeExample(string exampleAmount, decimal exampleValue, decimal price)
    {
        var separators = exampleAmount.Where(letter => !char.IsDigit(letter)).ToList();
        var digitCount = exampleAmount.Count(char.IsDigit);
        var wholeDigitCount = $"{decimal.Truncate(exampleValue)}".Length;
        var decimals = exampleValue > 0 ? Math.Max(0, digitCount - wholeDigitCount) : 2;
        // If there are decimals, the last separator stands in front of them. All others separate groups of digits.
        var groupSeparatorCount = decimals > 0 ? separators.Count - 1 : separators.Count;
        var format = new NumberFormatInfo
        {
            NumberDecimalSeparator = decimals > 0 && separators.Count > 0 ? $"{separators[^1]}" : ".",
            NumberGroupSeparator = groupSeparatorCount > 0 ? $"{separators[0]}" : "",
        };
        return price.ToString($"N{decimals}", format);
    }

    [GeneratedRegex(@"\d+([.,'’\s]\d+)*")]
    private static partial Regex AmountRegex();
}
