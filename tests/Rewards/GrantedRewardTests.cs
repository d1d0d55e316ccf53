namespace Tests.RewardsTests;

public sealed class PaymentTests : RewardFxTests.RewardGame
{
    private static GameMainReward Everything() =>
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
                new() { SetIDLevel = "9999_1", Quantity = 1 },
            ],
            Collectables = [new() { Id = Gem, Quantity = 5 }],
            UnlimitedEnergy = new() { Level = 1 },
            SupRewards = [new() { Boosters = [new() { Id = 1, Quantity = 3 }] }],
            RangeBasedChests =
            [
                new() { Collectables = [new() { Id = Gem, Quantity = 7 }], Items = [new() { SetIDLevel = "11_2", Quantity = 1 }] },
            ],
            RewardBoxItems = [new() { SetIDLevel = "11_4", Quantity = 1 }],
        };

    [Fact]
    public void A_reward_of_many_parts_is_paid_and_shown_whole()
    {
        GoHome();
        var (gems, items, boosters) = (User.Gem, User.ActiveRewards.Count, User.Boosters[0].BoosterCount);

        Everything().GrantReward("test").ShowThenFly();
        Assert.Equal((gems + 12, items + 4, boosters + 3), (User.Gem, User.ActiveRewards.Count, User.Boosters[0].BoosterCount));
        Assert.True(User.UnlimitedEnergyEntity.Active);
        Assert.Contains(Game.LogMessages, message => message.Contains("9999_1"));
        Assert.Equal(gems, Counters.Gem);

        WaitForShow();
        Game.RunFor(3);
        Assert.Equal(6, Plates.Count);
        TapShow();
        WaitUntilAllHasLanded();
        AssertCountersShowTheRecord();
    }
}
