/*
 * Checks how the contents of a level-up chest reach the player and how long a chest counts as
 * pending. The coins are followed through the currency counters, whose displayed amount may lag
 * behind the saved one. Items, boosters and energy are checked for both ways into a level:
 * NextLevelStart for a normal start and SetLevelAfterXPTableChange for a skipped level. The last
 * test checks which chest belongs to a level that has already started.
 */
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
        // The saved coins grow by 40 at once, while the counters that already run are not told.
        Player.User.ChangeCoins(ChestCoins, updatesCounter: false);
        if (wasGameRestartedBeforeChestOpened)
            counters = StartCounters();

        // Counters started after the change begin with a save that already contains the 40 coins,
        // and older ones do not know of them. The call must lead to the same display in both
        // cases, so it may take the coins out only where they are included.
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

        // 100 XP are just enough for the first row. The level still stays 1, and the chest already
        // refers to the next row with 250 XP, until the pending level-up is cleared.
        user.AddXPAndGrantRewards(levels, addedXP: 100);
        Assert.Equal((1, 250), (user.Level, user.FindPendingChest()?.NewLevelRow?.TotalXP));

        user.AdvanceToNextLevelAndClearPendingLevelUp();
        Assert.Equal((2, null), (user.Level, user.FindPendingChest()));
    }

    /// <summary>
    /// A player skips a level if it needs less XP after an update of the game. The chest's unlimited
    /// energy is not granted then.
    /// </summary>
    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void AChestGivesItemsAndBoostersAlsoIfThePlayerSkipsTheLevel(bool isLevelSkipped)
    {
        var user = Player.User;
        // The item's amount of 2 must become two separate rewards, not one with a quantity. The
        // booster with ID 99 must neither stop the grant nor change the count of the first
        // booster.
        var chest = new LevelUpReward
        {
            Rewards =
            [
                new()
                {
                    ItemSet = 10,
                    ItemLevel = 2,
                    Amount = 2,
                },
            ],
            Boosters = [new() { ID = 1, Amount = 3 }, new() { ID = 99, Amount = 1 }],
            UnlimitedEnergyLevel = 1,
        };
        var boostersBefore = user.Boosters[0].BoosterCount;

        if (isLevelSkipped)
            user.SetLevelAfterXPTableChange(newLevel: 2, levelXP: 0, totalXP: 100, chest);
        else
            new NextLevelStart(Player, CurrentGame.ItemChains, generatedTasks: null).GrantChestAndStartLevel(chest);

        Assert.Equal(2, user.Level);
        Assert.Equal(["10_2", "10_2"], user.ActiveRewards.Select(item => $"{item.SetID}_{item.Level}").Order());
        Assert.Equal(boostersBefore + 3, user.Boosters[0].BoosterCount);
        Assert.Equal(isLevelSkipped ? 0 : Board.UnlimitedEnergyDurationByLevel[1], user.UnlimitedEnergyEntity.Duration);
    }

    [Fact]
    public void AStartedLevelKeepsItsChestWhenTheLevelTableChanges()
    {
        var levels = CurrentGame.Balance.LevelRewardsConfig.LevelData;
        var chest = levels.GetNextLevelRow(Player.User).LevelUpReward;
        // The empty chest is the one granted for the finished level. Starting the level must also
        // fix the chest that can be won in it, which was the next row's until now.
        new NextLevelStart(Player, CurrentGame.ItemChains, generatedTasks: null).GrantChestAndStartLevel(new());
        // The rows are copied because their rewards are replaced below, which would otherwise
        // change the game's own table.
        var newTable = new LevelData { LevelItems = levels.LevelItems.ConvertAll(level => level.ShallowCopy()) };
        newTable.LevelItems.ForEach(level => level.LevelUpReward = new());

        // The started level still gives the old chest although its row in the new table has
        // another one. The row after it follows the new table.
        Assert.Same(chest, newTable.GetCurrentLevelRow(Player.User).LevelUpReward);
        Assert.NotSame(chest, newTable.GetNextLevelRow(Player.User).LevelUpReward);
    }

    private static CurrencyCounters StartCounters()
    {
        var counters = new CurrencyCounters();
        EventBus.Register(counters);
        counters.Initialize(Player);
        return counters;
    }
}
