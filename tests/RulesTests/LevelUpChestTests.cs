namespace RulesTests;

public sealed class LevelUpChestTests : RulesTestBase
{
    private const int ChestCoins = 40;

    /// <summary>The coins are saved when the level is completed, but the player sees them only when the chest is open.</summary>
    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void TheCounterExcludesTheCoinsOfAChestUntilTheyFly(bool wasGameRestartedBeforeChestOpened)
    {
        var coinsBefore = Player.User.Coin;
        var counters = StartCounters();
        Player.User.ChangeCoins(ChestCoins, updatesCounter: false);
        if (wasGameRestartedBeforeChestOpened)
            counters = StartCounters();

        counters.EnsureInFlightGain(CollectableType.Coin, ChestCoins);
        Assert.Equal(coinsBefore, counters.DisplayedCoins);

        counters.ShowCoinChange(ChestCoins);
        Assert.Equal(coinsBefore + ChestCoins, counters.DisplayedCoins);
    }

    [Fact]
    public void AChestIsPendingUntilThePlayerClosesIt()
    {
        var user = Player.User;
        var levels = new LevelData { LevelItems = [new() { TotalXP = 100 }, new() { TotalXP = 250 }] };
        Assert.False(user.IsLevelUpPending());

        user.AddXPAndGrantRewards(levels, addedXP: 100);
        Assert.Equal((1, 250), (user.Level, user.FindPendingChest()?.NewLevelRow?.TotalXP));

        user.AdvanceToNextLevelAndClearPendingLevelUp();
        Assert.Equal((2, null), (user.Level, user.FindPendingChest()));
    }

    private static CurrencyCounters StartCounters()
    {
        var counters = new CurrencyCounters();
        EventBus.Register(counters);
        counters.Initialize(Player);
        return counters;
    }
}
