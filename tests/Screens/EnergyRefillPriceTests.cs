namespace Tests.ScreensTests;

public class EnergyRefillPriceTests
{
    [Theory]
    [InlineData(0, new[] { 10, 15, 22, 33 })]
    [InlineData(2, new[] { 10, 15, 22, 22 })]
    public void EachRefillCostsMoreUntilTheStepLimit(int limit, int[] prices)
    {
        var cost = new BalanceEnergyRefillCostModel
        {
            InitialCost = 10,
            Multiplier = 1.5f,
            CostStepLimit = limit,
        };
        Assert.Equal(prices, Enumerable.Range(0, 4).Select(refillsBefore => EnergyPopup.GetRefillPrice(cost, refillsBefore)));
    }

    [Fact]
    public void WithoutAStepLimitThePriceDoesNotOverflow() =>
        Assert.Equal(int.MaxValue, EnergyPopup.GetRefillPrice(new() { InitialCost = 10, Multiplier = 2 }, paidRefills: 200));
}
