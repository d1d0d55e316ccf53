using System.Globalization;
using System.Text.RegularExpressions;

namespace RibbonRoom;

/// <summary>
/// Numbers as the player's language writes them: "12.5%", "12,5 %". The forms are texts of the game, as not every system knows them.
/// Reports and saved fields have forms of their own.
/// </summary>
public static partial class Written
{
    /// <param name="form">As .NET has it, such as "0.#".</param>
    public static string Number(decimal number, string form = "0.##") =>
        number.ToString(form, CultureInfo.InvariantCulture).Replace(".", Localizer.Text("key_form_point"));

    public static string Share(decimal percent) => Localizer.Text("key_form_share", Number(percent, "0.#"));

    public static string Price(int cent) => Localizer.Text("key_form_price", Number(cent / 100m, "0.00"));

    /// <summary>Writes a price as a store writes another: "1 996 Ft", "₩2,786", "4,99 €".</summary>
    /// <param name="example">The other price in the store's words.</param>
    /// <param name="worth">The same as a number, which tells how many of its digits are decimals.</param>
    public static string PriceLike(string example, decimal worth, decimal price) =>
        Amount()
            .Replace(
                example,
                amount =>
                {
                    var (signs, digits) = (amount.Value.Where(sign => !char.IsDigit(sign)).ToList(), amount.Value.Count(char.IsDigit));
                    int decimals = worth > 0 ? Math.Max(0, digits - $"{decimal.Truncate(worth)}".Length) : 2;
                    var format = new NumberFormatInfo
                    {
                        NumberDecimalSeparator = decimals > 0 && signs.Count > 0 ? $"{signs[^1]}" : ".",
                        NumberGroupSeparator = signs.Count > (decimals > 0 ? 1 : 0) ? $"{signs[0]}" : "",
                    };
                    return price.ToString($"N{decimals}", format);
                },
                1
            );

    public static string Date(DateTime day) =>
        Localizer.Text(
            "key_form_date",
            day.Day == 1 ? Localizer.Text("key_form_first_day") : day.Day,
            Localizer.Text("key_form_months").Split(' ')[day.Month - 1],
            day.Year
        );

    [GeneratedRegex(@"\d+([.,'’\s]\d+)*")]
    private static partial Regex Amount();
}
