namespace Tests.RewardFxTests;

public sealed class LevelUpChestPickerTests : IDisposable
{
    private readonly HeadlessEngine _bench = new();

    public void Dispose() => _bench.Dispose();

    private static LevelUpReward CreateConfiguredChest() =>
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

    private static LevelUpRewardData CreateChances(int slots, float booster = 0.15f)
    {
        var chances = JsonUtils.DeserializeContentFile<LevelUpRewardData>("rewards/level-up-chances")!;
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
    public void PickingTheContentsOfAChestDoesNotChangeTheConfig()
    {
        var configuredChest = CreateConfiguredChest();
        var chest = LevelUpChestPicker.PickChestContents(configuredChest, chances: null, "");
        LevelUpChestPicker.PickChestContents(configuredChest, CreateChances(5), "");

        Assert.Equal(JsonConvert.SerializeObject(CreateConfiguredChest()), JsonConvert.SerializeObject(configuredChest));

        // The picked chest has exact amounts in place of ranges.
        Assert.Equal(chest.MinCoinCount, chest.MaxCoinCount);
        Assert.Equal(chest.MinGemCount, chest.MaxGemCount);
        Assert.Equal(20, chest.MaxEnergyCount);
        Assert.InRange(chest.MaxCoinCount, 10, 30);
        Assert.Equal(7, Assert.Single(chest.Boosters!).Amount);
        Assert.Equal(1, Assert.Single(chest.Rewards!).Amount);
    }

    [Theory]
    [InlineData(3)]
    [InlineData(4)]
    [InlineData(6)]
    [InlineData(7)]
    public void ASlotForEnergyAndOneForTheItemAreFilledAndAllOthersHoldDifferentRewards(int slots)
    {
        for (int amount = 0; amount < 200; amount++)
        {
            var chest = LevelUpChestPicker.PickChestContents(CreateConfiguredChest(), CreateChances(slots, booster: 0.8f), "");
            Assert.Equal(slots - 2, chest.Boosters!.Count + Math.Sign(chest.MaxCoinCount) + Math.Sign(chest.MaxGemCount));
            Assert.Distinct(chest.Boosters.Select(booster => booster.ID));
            Assert.All(chest.Boosters, booster => Assert.True(booster is { ID: >= 1 and <= 4, Amount: >= 1 }));
            if (slots == 7)
                Assert.True(chest.MaxCoinCount + chest.MaxGemCount > 0);
        }
    }

    [Fact]
    public void AHardLevelUsesItsOwnSlotChances()
    {
        var chances = CreateChances(3, booster: 0);
        chances.SlotChancesHard = [new(5, 0.2f)];

        // Three slots leave no room for both coins and gems, five do.
        Assert.Equal(0, LevelUpChestPicker.PickChestContents(CreateConfiguredChest(), chances, "").MaxCoinCount);
        Assert.True(
            LevelUpChestPicker.PickChestContents(CreateConfiguredChest(), chances, "hard") is { MaxCoinCount: > 0, MaxGemCount: > 0 }
        );
    }

    [Fact]
    public void AmountsNearTheMinimumArePickedMoreOften()
    {
        var amounts = Enumerable.Range(0, 4000).Select(_ => LevelUpChestPicker.PickAmountNearMin(2, 4)).ToList();

        Assert.InRange(amounts.Count(amount => amount == 3) / 4000.0, 0.2, 0.245);
        Assert.All(amounts, amount => Assert.InRange(amount, 2, 3));
        Assert.Equal(6, LevelUpChestPicker.PickAmountNearMin(6, 3));
    }
}
