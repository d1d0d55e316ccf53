/*
 * Checks how LevelUpChestRewardPicker turns a configured chest, whose amounts are ranges, into a
 * chest with exact contents. The tests of whole chests start from one small config and pass either
 * no chances at all or chances with a forced number of slots. The rest stays random, so a test
 * checks rules that hold for any outcome, repeats the pick many times or compares a frequency with
 * a tolerance.
 */
namespace Tests.RewardFxTests;

public sealed class LevelUpChestPickerTests : IDisposable
{
    private readonly HeadlessGame _game = new();

    public void Dispose() => _game.Dispose();

    /// <summary>
    /// Builds a new object on each call, so a test can compare a config that went through the
    /// picker with an untouched one. Coins and gems have real ranges, while energy runs from 20 to
    /// 20 and has only one possible result.
    /// </summary>
    private static LevelUpReward CreateChestConfigWithAmountRanges() =>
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

    private static LevelUpChestChances CreateRewardChances(int slotCount, float boosterChance = 0.15f)
    {
        // Starts from the content file and replaces two of its tables. The slot chances for hard
        // levels stay as loaded unless a test sets them.
        var chances = JsonUtils.DeserializeContentFile<LevelUpChestChances>("rewards/level-up-chances")!;
        // A single entry with probability 1 fixes the number of slots.
        chances.SlotChancesDefault = [new(slotCount, 1)];
        // The three chances add up to 1: with 0.15 for boosters, coins and gems get 0.425 each,
        // and with 0.8 they get 0.1 each.
        chances.RewardTypeChances =
        [
            new(RewardType.COIN, (1 - boosterChance) / 2),
            new(RewardType.GEM, (1 - boosterChance) / 2),
            new(RewardType.BOOSTER, boosterChance),
        ];
        return chances;
    }

    [Fact]
    public void PickingTheContentsOfAChestDoesNotChangeTheConfig()
    {
        var configuredChest = CreateChestConfigWithAmountRanges();
        LevelUpChestRewardPicker.PickChestContents(configuredChest, chances: null, levelDifficulty: "");
        LevelUpChestRewardPicker.PickChestContents(configuredChest, CreateRewardChances(slotCount: 5), levelDifficulty: "");

        // Comparing the JSON also covers the nested boosters and rewards, which could change
        // without a change to the chest's own amounts.
        Assert.Equal(JsonConvert.SerializeObject(CreateChestConfigWithAmountRanges()), JsonConvert.SerializeObject(configuredChest));
    }

    [Fact]
    public void APickedChestHasExactAmountsInsteadOfRanges()
    {
        var configuredChest = CreateChestConfigWithAmountRanges();
        var chest = LevelUpChestRewardPicker.PickChestContents(configuredChest, chances: null, levelDifficulty: "");

        Assert.Equal(chest.MinCoinCount, chest.MaxCoinCount);
        Assert.InRange(chest.MaxCoinCount, configuredChest.MinCoinCount, configuredChest.MaxCoinCount);
        Assert.Equal(chest.MinGemCount, chest.MaxGemCount);
        // The minimum and the maximum of the configured energy are equal.
        Assert.Equal(configuredChest.MaxEnergyCount, chest.MaxEnergyCount);
        Assert.Equal(configuredChest.Boosters![0].Amount, Assert.Single(chest.Boosters!).Amount);
        // The configured amount is 0, but a chest gives at least one item.
        Assert.Equal(1, Assert.Single(chest.Rewards!).Amount);
    }

    private const int RandomChestCount = 200;

    /// <summary>With this chance, chests often contain all four boosters.</summary>
    private const float HighBoosterChance = 0.8f;

    /// <summary>One slot holds energy and one the item. The others hold coins, gems and boosters.</summary>
    [Theory]
    [InlineData(3)]
    [InlineData(4)]
    [InlineData(6)]
    [InlineData(7)]
    public void AllSlotsOfAChestHoldDifferentRewards(int slotCount)
    {
        const int SlotsForEnergyAndItem = 2;
        for (int chestNumber = 0; chestNumber < RandomChestCount; chestNumber++)
        {
            var chest = LevelUpChestRewardPicker.PickChestContents(
                CreateChestConfigWithAmountRanges(),
                CreateRewardChances(slotCount, HighBoosterChance),
                levelDifficulty: ""
            );
            var slotsForCurrencies = new[] { chest.MaxCoinCount, chest.MaxGemCount }.Count(amount => amount > 0);
            // Coins and gems take one slot each when present. With seven slots, for example, the
            // five beside energy and the item are two currencies and three boosters, or one
            // currency and four boosters.
            Assert.Equal(slotCount, SlotsForEnergyAndItem + slotsForCurrencies + chest.Boosters!.Count);
            Assert.Distinct(chest.Boosters.Select(booster => booster.ID));
            Assert.All(chest.Boosters, booster => Assert.True(booster is { ID: >= 1 and <= 4, Amount: >= 1 }));
        }
    }

    /// <summary>Beside energy and the item there are five slots, but only four boosters.</summary>
    [Fact]
    public void AChestWithSevenSlotsHasCoinsOrGems()
    {
        for (int chestNumber = 0; chestNumber < RandomChestCount; chestNumber++)
        {
            var chest = LevelUpChestRewardPicker.PickChestContents(
                CreateChestConfigWithAmountRanges(),
                CreateRewardChances(slotCount: 7, HighBoosterChance),
                levelDifficulty: ""
            );
            Assert.True(chest.MaxCoinCount + chest.MaxGemCount > 0);
        }
    }

    [Fact]
    public void AHardLevelUsesItsOwnSlotChances()
    {
        var chances = CreateRewardChances(slotCount: 3, boosterChance: 0);
        // The only entry has a probability of just 0.2, yet five slots are expected, so the
        // probabilities of a table need not add up to 1.
        chances.SlotChancesHard = [new(SlotCount: 5, Probability: 0.2f)];

        var chestWithThreeSlots = PickChest(levelDifficulty: "");
        var chestWithFiveSlots = PickChest(levelDifficulty: "hard");

        // Beside energy, an item and one booster, these chests can only hold coins and gems.
        Assert.Equal(0, chestWithThreeSlots.MaxCoinCount);
        // Five slots minus three leave two, and since rewards do not repeat, one holds coins and
        // the other gems.
        Assert.True(chestWithFiveSlots is { MaxCoinCount: > 0, MaxGemCount: > 0 });

        LevelUpReward PickChest(string levelDifficulty) =>
            LevelUpChestRewardPicker.PickChestContents(CreateChestConfigWithAmountRanges(), chances, levelDifficulty);
    }

    [Fact]
    public void AmountsNearTheMinimumArePickedMoreOften()
    {
        // With 4000 picks, the share of threes has a standard deviation of about 0.0066, so the
        // bounds below lie more than three deviations away from 0.222. Far fewer picks would make
        // the test fail by chance.
        const int Picks = 4000;
        var amounts = Enumerable.Range(0, Picks).Select(_ => LevelUpChestRewardPicker.PickRandomAmountNearMin(2, 4)).ToList();

        // The range does not include its maximum.
        Assert.All(amounts, amount => Assert.InRange(amount, 2, 3));
        // The amount 3 has a chance of 0.222.
        Assert.InRange(amounts.Count(amount => amount == 3) / (double)Picks, 0.2, 0.245);
    }

    [Fact]
    public void TheMinimumIsPickedIfItExceedsTheMaximum() => Assert.Equal(6, LevelUpChestRewardPicker.PickRandomAmountNearMin(6, 3));
}
