/*
 * Checks how numbers, percentages, prices and dates are written in each language, and how a price
 * can copy the style of an example from a payment store. The language tests set the device's
 * language before starting a game, because the start fixes the language that the formatters
 * follow.
 */
namespace Tests.LocalizationTests;

public class NumberFormatTests
{
    [Theory]
    [InlineData("en", "1,234.5", "12.5%", "$1.99", "March 4, 2026")]
    [InlineData("de", "1.234,5", "12,5\u00a0%", "1,99\u00a0$", "4. März 2026")]
    [InlineData("fr", "1\u00a0234,5", "12,5\u00a0%", "1,99\u00a0$", "4 mars 2026")]
    [InlineData("es", "1.234,5", "12,5\u00a0%", "1,99\u00a0$", "4 de marzo de 2026")]
    [InlineData("it", "1.234,5", "12,5%", "1,99\u00a0$", "4 marzo 2026")]
    [InlineData("pt", "1.234,5", "12,5%", "US$\u00a01,99", "4 de março de 2026")]
    [InlineData("ja", "1,234.5", "12.5%", "$1.99", "2026年3月4日")]
    [InlineData("ko", "1,234.5", "12.5%", "$1.99", "2026년 3월 4일")]
    public void NumbersPercentagesPricesAndDatesFollowTheRulesOfEachLanguage(
        string language,
        string number,
        string percentage,
        string price,
        string date
    )
    {
        using var game = new HeadlessGame();
        Device.Language = language;
        game.Start();
        Assert.Equal(number, NumberFormatter.Format(1234.5m));
        // Takes the percentage itself, 12.5, and not the fraction 0.125.
        Assert.Equal(percentage, NumberAndDateFormatter.FormatPercent(12.5m));
        Assert.Equal(price, NumberAndDateFormatter.FormatPrice(cents: 199));
        Assert.Equal(date, NumberAndDateFormatter.FormatDate(new(2026, 3, 4)));
    }

    /// <summary>
    /// The amount tells what a separator means: in "₩6,986" for 6986 the comma marks thousands,
    /// while in "KWD 1.250" for 1.25 the point marks three decimals. "$9.99" shows no thousands, so
    /// none are separated. Without decimals, 1234.5 is rounded up to 1235.
    /// </summary>
    [Theory]
    [InlineData("$9.99", 9.99, "$1234.50")]
    [InlineData("$1,009.99", 1009.99, "$1,234.50")]
    [InlineData("0,99\u00a0€", 0.99, "1234,50\u00a0€")]
    [InlineData("1\u00a0996\u00a0Ft", 1996, "1\u00a0235\u00a0Ft")]
    [InlineData("4\u202f491,00\u00a0₽", 4491, "1\u202f234,50\u00a0₽")]
    [InlineData("₩6,986", 6986, "₩1,235")]
    [InlineData("￥748", 748, "￥1235")]
    [InlineData("Rp 1.599.840,00", 1599840, "Rp 1.234,50")]
    [InlineData("CHF 1’009.50", 1009.5, "CHF 1’234.50")]
    [InlineData("KWD 1.250", 1.25, "KWD 1234.500")]
    public void APriceIsFormattedLikeAnExampleFromThePaymentStore(string example, decimal amountOfExample, string formattedPrice) =>
        Assert.Equal(formattedPrice, NumberAndDateFormatter.FormatPriceLikeExample(example, amountOfExample, price: 1234.5m));

    [Theory]
    [InlineData("en", "March 1, 2026")]
    [InlineData("fr", "1er mars 2026")]
    [InlineData("pt", "1º de março de 2026")]
    public void TheFirstDayOfAMonthIsAnOrdinalNumberInFrenchAndPortuguese(string language, string date)
    {
        using var game = new HeadlessGame();
        Device.Language = language;
        game.Start();
        Assert.Equal(date, NumberAndDateFormatter.FormatDate(new(2026, 3, 1)));
    }
}
