using System.Globalization;

namespace RibbonRoom.Localization;

/// <summary>
/// Numbers as the player's language writes them: "12.5%", "12,5 %". The forms are texts of the game, as not every system knows them.
/// Reports and saved fields have forms of their own.
/// </summary>
public static class Written
{
    /// <param name="form">As .NET has it, such as "0.#".</param>
    public static string Number(decimal number, string form = "0.##") =>
        number.ToString(form, CultureInfo.InvariantCulture).Replace(".", Localizer.Text("key_form_point"));

    public static string Share(decimal percent) => Localizer.Text("key_form_share", Number(percent, "0.#"));

    public static string Price(int cent) => Localizer.Text("key_form_price", Number(cent / 100m, "0.00"));

    public static string Date(DateTime day) =>
        Localizer.Text(
            "key_form_date",
            day.Day == 1 ? Localizer.Text("key_form_first_day") : day.Day,
            Localizer.Text("key_form_months").Split(' ')[day.Month - 1],
            day.Year
        );
}
