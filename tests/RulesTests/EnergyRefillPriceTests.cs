/*
 * Checks how the price of an energy refill grows with the number of refills already paid, up to a
 * step limit or the largest integer.
 */
namespace RulesTests;

public class EnergyRefillPriceTests
{
    private const int PriceStepLimitThatMeansUnlimited = 0;

    /// <summary>Prices are rounded down: 10 * 1.5 = 15, 15 * 1.5 = 22.5, 22.5 * 1.5 = 33.75.</summary>
    [Theory]
    [InlineData(PriceStepLimitThatMeansUnlimited, new[] { 10, 15, 22, 33 })]
    [InlineData(2, new[] { 10, 15, 22, 22 })]
    public void EachRefillCostsFiftyPercentMoreUntilTheStepLimit(int stepLimit, int[] expectedPrices)
    {
        var config = new EnergyRefillPriceConfig
        {
            InitialCost = 10,
            Multiplier = 1.5f,
            CostStepLimit = stepLimit,
        };
        // The argument is the number of earlier refills, 0 to 3. With a limit of 2, the fourth
        // price stays at 10 * 1.5 * 1.5, rounded down to 22.
        var prices = Enumerable.Range(0, 4).Select(refillsBefore => config.GetPrice(refillsBefore));
        Assert.Equal(expectedPrices, prices);
    }

    /// <summary>
    /// 10 * 2^200 is far beyond the int range, so the price must stop at int.MaxValue instead of
    /// wrapping around.
    /// </summary>
    [Fact]
    public void TheRefillPriceCausesNoIntegerOverflowAfterManyRefills() =>
        Assert.Equal(int.MaxValue, new EnergyRefillPriceConfig { InitialCost = 10, Multiplier = 2 }.GetPrice(paidRefillCount: 200));
}
