/*
 * Checks that a completed task pays its coins and items into the save passed to `GrantRewards`.
 */
using Newtonsoft.Json;

namespace RulesTests;

public sealed class CompletedTaskRewardTests : RulesTestBase
{
    [Fact]
    public void TheRewardsOfATaskAreAddedOnlyToTheGivenSave()
    {
        var task = new CustomerTask { CoinReward = 5, ExtraItems = [new() { SetIDLevel = "11_2" }] };
        var otherSave = new PlayerSave(Board) { IsInitialized = true };
        int coins = otherSave.User.Coin;
        // The snapshot of the current player is taken just before the grant, so any difference
        // afterwards comes from it.
        var currentSave = JsonConvert.SerializeObject(Player);

        task.GrantRewards(otherSave);
        Assert.Equal(coins + 5, otherSave.User.Coin);
        Assert.Single(otherSave.User.ActiveRewards);
        Assert.Equal(currentSave, JsonConvert.SerializeObject(Player));
    }
}
