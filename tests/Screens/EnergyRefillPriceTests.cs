/*
 * Checks the price formula of EnergyPopup on its own, without a running game.
 */
namespace Tests.ScreensTests;

public class EnergyRefillPriceTests
{
    /// <summary>Prices are rounded down: 10 * 1.5 = 15, 15 * 1.5 = 22.5, and so on.</summary>
    [Theory]
    [InlineData(0, new[] { 10, 15, 22, 33 })]
    [InlineData(2, new[] { 10, 15, 22, 22 })]
    public void EachRefillCostsFiftyPercentMoreUntilTheStepLimit(int stepLimit, int[] expectedPrices)
    {
        var cost = new EnergyRefillPriceConfig
        {
            InitialCost = 10,
            Multiplier = 1.5f,
            CostStepLimit = stepLimit,
        };
        // A limit of 2 keeps the fourth price at 22, like the third; a limit of 0 means none, so
        // it rises to 33.
        Assert.Equal(expectedPrices, Enumerable.Range(0, 4).Select(refillsBefore => EnergyPopup.GetRefillPrice(cost, refillsBefore)));
    }

    /// <summary>
    /// 10 * 2^200 is far beyond an int, so the price has to stop at the largest one.
    /// </summary>
    [Fact]
    public void WithoutAStepLimitThePriceDoesNotOverflow() =>
        Assert.Equal(int.MaxValue, EnergyPopup.GetRefillPrice(new() { InitialCost = 10, Multiplier = 2 }, paidRefills: 200));
}
