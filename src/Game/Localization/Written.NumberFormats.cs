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
        AmountRegex()
            .Replace(
                example,
                amount =>
                {
                    var (signs, digits) = (amount.Value.Where(sign => !char.IsDigit(sign)).ToList(), amount.Value.Count(char.IsDigit));
                    int decimals = exampleValue > 0 ? Math.Max(0, digits - $"{decimal.Truncate(exampleValue)}".Length) : 2;
                    var format = new NumberFormatInfo
                    {
                        NumberDecimalSeparator = decimals > 0 && signs.Count > 0 ? $"{signs[^1]}" : ".",
                        NumberGroupSeparator = signs.Count > (decimals > 0 ? 1 : 0) ? $"{signs[0]}" : "",
                    };
                    return price.ToString($"N{decimals}", format);
                },
                1
            );

    public static string FormatDate(DateTime day) =>
        Localizer.GetText(
            "key_form_date",
            day.Day == 1 ? Localizer.GetText("key_form_first_day") : day.Day,
            Localizer.GetText("key_form_months").Split(' ')[day.Month - 1],
            day.Year
        );

    [GeneratedRegex(@"\d+([.,'’\s]\d+)*")]
    private static partial Regex AmountRegex();
}
