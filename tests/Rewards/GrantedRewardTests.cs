namespace Tests.RewardsTests;

public sealed class GrantedRewardTests : RewardFxTests.RewardTestBase
{
    private const string UnknownItemCode = "9999_1";

    private static CombinedReward CreateRewardOfAllKinds() =>
        new()
        {
            Items =
            [
                new()
                {
                    SetIDLevel = "12_3",
                    Quantity = 2,
                    Sorting = 4,
                },
                new() { SetIDLevel = UnknownItemCode, Quantity = 1 },
            ],
            Collectables = [new() { Id = GemId, Quantity = 5 }],
            UnlimitedEnergy = new() { Level = 1 },
            SupRewards = [new() { Boosters = [new() { Id = 1, Quantity = 3 }] }],
            RangeBasedChests =
            [
                new() { Collectables = [new() { Id = GemId, Quantity = 7 }], Items = [new() { SetIDLevel = "11_2", Quantity = 1 }] },
            ],
            RewardBoxItems = [new() { SetIDLevel = "11_4", Quantity = 1 }],
        };

    [Fact]
    public void AllPartsOfARewardAreGrantedAndShown()
    {
        GoHome();
        var (gems, items, boosters) = (User.Gem, User.ActiveRewards.Count, User.Boosters[0].BoosterCount);

        CreateRewardOfAllKinds().GrantReward("test").ShowThenFly();
        const int SingleGems = 5,
            GemsInChest = 7;
        Assert.Equal(gems + SingleGems + GemsInChest, User.Gem);
        const int SingleItems = 2,
            ItemsInChest = 1,
            ItemsInRewardBox = 1;
        Assert.Equal(items + SingleItems + ItemsInChest + ItemsInRewardBox, User.ActiveRewards.Count);
        Assert.Equal(boosters + 3, User.Boosters[0].BoosterCount);
        Assert.True(User.UnlimitedEnergyEntity.Active);
        // An item that does not exist is logged and left out.
        Assert.Contains(Game.LogMessages, message => message.Contains(UnknownItemCode));

        // The gems have not landed yet, so the counter still shows the old amount.
        Assert.Equal(gems, CurrencyCounters.DisplayedGems);
        WaitForRewardPresentation();
        Game.RunFor(3);
        // Gems, unlimited energy, boosters, single items, the chest and the item of the reward box.
        Assert.Equal(6, DisplayedRewards.Count);
        TapRewardPresentation();
        WaitUntilRewardsHaveLanded();
        AssertCountersMatchSave();
    }
}
