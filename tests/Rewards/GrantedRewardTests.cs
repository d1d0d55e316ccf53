namespace Tests.RewardsTests;

public sealed class GrantedRewardTests : RewardFxTests.RewardTestBase
{
    private const string UnknownItem = "9999_1";

    private static GameMainReward CreateRewardOfAllKinds() =>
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
                new() { SetIDLevel = UnknownItem, Quantity = 1 },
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
    public void ARewardWithAllKindsOfPartsIsGrantedAndShownCompletely()
    {
        GoHome();
        var (gems, items, boosters) = (User.Gem, User.ActiveRewards.Count, User.Boosters[0].BoosterCount);

        CreateRewardOfAllKinds().GrantReward("test").ShowThenFly();
        Assert.Equal(gems + 5 + 7, User.Gem);
        // Two single items, one in the chest and one in the reward box.
        Assert.Equal(items + 2 + 1 + 1, User.ActiveRewards.Count);
        Assert.Equal(boosters + 3, User.Boosters[0].BoosterCount);
        Assert.True(User.UnlimitedEnergyEntity.Active);
        Assert.Contains(Game.LogMessages, message => message.Contains(UnknownItem));
        Assert.Equal(gems, CurrencyCounters.DisplayedGems);

        WaitForRewardsShow();
        Game.RunFor(3);
        Assert.Equal(6, RewardPictures.Count);
        TapRewardsShow();
        WaitUntilRewardsHaveLanded();
        AssertCountersMatchSave();
    }
}
