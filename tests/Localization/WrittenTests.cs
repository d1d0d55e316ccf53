/*
 * Starts a game in one language per case and compares how shares, prices and dates are written in
 * it.
 */
namespace Tests.LocalizationTests;

public class WrittenTests
{
    [Theory]
    [InlineData("en", "12.5%", "$1.99", "4 March 2026")]
    [InlineData("de", "12,5\u00a0%", "1,99\u00a0$", "4. März 2026")]
    [InlineData("fr", "12,5\u00a0%", "1,99\u00a0$", "4 mars 2026")]
    [InlineData("es", "12,5\u00a0%", "1,99\u00a0$", "4 de marzo de 2026")]
    [InlineData("it", "12,5%", "1,99\u00a0$", "4 marzo 2026")]
    [InlineData("pt", "12,5%", "US$\u00a01,99", "4 de março de 2026")]
    [InlineData("ja", "12.5%", "$1.99", "2026年3月4日")]
    [InlineData("ko", "12.5%", "$1.99", "2026년 3월 4일")]
    public void NumbersAreWrittenAsTheLanguageHasThem(string language, string share, string price, string date)
    {
        // The language is set between creating and starting the game, so the start already runs
        // with it.
        using var game = new PlayedGame();
        Device.Language = language;
        game.Start();
        Assert.Equal((share, price, date), (Written.Share(12.5m), Written.Price(199), Written.Date(new(2026, 3, 4))));
    }

    [Theory]
    [InlineData("en", "1 March 2026")]
    [InlineData("fr", "1er mars 2026")]
    [InlineData("pt", "1º de março de 2026")]
    public void TheFirstOfAMonthHasANumberOfItsOwn(string language, string date)
    {
        using var game = new PlayedGame();
        Device.Language = language;
        game.Start();
        Assert.Equal(date, Written.Date(new(2026, 3, 1)));
    }
}
