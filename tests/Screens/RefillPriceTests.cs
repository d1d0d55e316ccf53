/*
 * Checks the gem-free arithmetic of EnergyPopup.GetRefillPrice with made-up cost models, without
 * starting a game.
 */
namespace Tests.ScreensTests;

public class RefillPriceTests
{
    /// <summary>
    /// A limit of 0 means no limit. Otherwise growth stops at that step: 10 × 1.5² = 22.5 gives 22,
    /// and stays there.
    /// </summary>
    [Theory]
    [InlineData(0, new[] { 10, 15, 22, 33 })]
    [InlineData(2, new[] { 10, 15, 22, 22 })]
    public void EachPaidRefillIsDearerUntilTheStepLimit(int limit, int[] prices)
    {
        var cost = new BalanceEnergyRefillCostModel
        {
            InitialCost = 10,
            Multiplier = 1.5f,
            CostStepLimit = limit,
        };
        Assert.Equal(prices, Enumerable.Range(0, 4).Select(paid => EnergyPopup.GetRefillPrice(cost, paid)));
    }

    /// <summary>
    /// 10 × 2²⁰⁰ is far beyond an int, so the price has to stop at the maximum.
    /// </summary>
    [Fact]
    public void WithoutALimitThePriceNeverWrapsRound() =>
        Assert.Equal(int.MaxValue, EnergyPopup.GetRefillPrice(new() { InitialCost = 10, Multiplier = 2 }, 200));
}
