namespace Tests.RewardFxTests;

public sealed class LevelUpChestDrawTests : IDisposable
{
    private readonly HeadlessEngine _bench = new();

    public void Dispose() => _bench.Dispose();

    private static LevelUpReward Authored() =>
        new()
        {
            MinCoinCount = 10,
            MaxCoinCount = 30,
            MinGemCount = 2,
            MaxGemCount = 6,
            MinEnergyCount = 20,
            MaxEnergyCount = 20,
            Boosters = [new() { ID = 2, Amount = 7 }],
            Rewards =
            [
                new()
                {
                    ItemSet = 11,
                    ItemLevel = 2,
                    Amount = 0,
                },
            ],
        };

    private static LevelUpRewardData Chances(int slots, float booster = 0.15f)
    {
        var chances = JsonUtils.LoadFromFile<LevelUpRewardData>("rewards/level-up-chances")!;
        chances.SlotChancesDefault = [new(slots, 1)];
        chances.RewardTypeChances =
        [
            new(RewardType.COIN, (1 - booster) / 2),
            new(RewardType.GEM, (1 - booster) / 2),
            new(RewardType.BOOSTER, booster),
        ];
        return chances;
    }

    [Fact]
    public void A_draw_fixes_the_amounts_in_a_copy_and_leaves_the_level_table_alone()
    {
        var authored = Authored();
        var chest = LevelUpChestPicker.PickChestContents(authored, chances: null, "");
        LevelUpChestPicker.PickChestContents(authored, Chances(5), "");

        Assert.Equal(JsonConvert.SerializeObject(Authored()), JsonConvert.SerializeObject(authored));
        Assert.Equal((chest.MinCoinCount, chest.MinGemCount, 20), (chest.MaxCoinCount, chest.MaxGemCount, chest.MaxEnergyCount));
        Assert.InRange(chest.MaxCoinCount, 10, 30);
        Assert.Equal(7, Assert.Single(chest.Boosters!).Amount);
        Assert.Equal(1, Assert.Single(chest.Rewards!).Amount);
    }

    [Theory]
    [InlineData(3)]
    [InlineData(4)]
    [InlineData(6)]
    [InlineData(7)]
    public void Every_slot_beyond_energy_and_item_holds_something_different(int slots)
    {
        for (int draw = 0; draw < 200; draw++)
        {
            var chest = LevelUpChestPicker.PickChestContents(Authored(), Chances(slots, booster: 0.8f), "");
            Assert.Equal(slots - 2, chest.Boosters!.Count + Math.Sign(chest.MaxCoinCount) + Math.Sign(chest.MaxGemCount));
            Assert.Distinct(chest.Boosters.Select(booster => booster.ID));
            Assert.All(chest.Boosters, booster => Assert.True(booster is { ID: >= 1 and <= 4, Amount: >= 1 }));
            if (slots == 7)
                Assert.True(chest.MaxCoinCount + chest.MaxGemCount > 0);
        }
    }

    [Fact]
    public void A_hard_level_draws_from_its_own_table()
    {
        var chances = Chances(3, booster: 0);
        chances.SlotChancesHard = [new(5, 0.2f)];

        Assert.Equal(0, LevelUpChestPicker.PickChestContents(Authored(), chances, "").MaxCoinCount);
        Assert.True(LevelUpChestPicker.PickChestContents(Authored(), chances, "hard") is { MaxCoinCount: > 0, MaxGemCount: > 0 });
    }

    [Fact]
    public void Amounts_lean_towards_the_minimum()
    {
        var draws = Enumerable.Range(0, 4000).Select(_ => LevelUpChestPicker.PickAmountNearMin(2, 4)).ToList();

        Assert.InRange(draws.Count(draw => draw == 3) / 4000.0, 0.2, 0.245);
        Assert.All(draws, draw => Assert.InRange(draw, 2, 3));
        Assert.Equal(6, LevelUpChestPicker.PickAmountNearMin(6, 3));
    }
}
