/*
 * Checks how reward configs of several kinds are read into RewardEntry lists and how those are
 * granted to the player. A typical test builds a config in memory, reads it with GetValidRewards,
 * and compares ids, amounts and texts. Tests that grant something also take a snapshot with
 * OwnedRewardCounter first, because the player's gain is measured as a difference from it. Amounts
 * are compared as sums by key where order and splitting do not matter, and as plain lists where
 * the order itself is under test. Small factory methods supply the configs and the deliberately
 * invalid rewards that several tests share.
 */
using Tests.ModelTests;
using static RibbonRoom.ShopPackagesConfig;
using static Tests.ItemCodes;

namespace Tests.RewardsTests;

public sealed class RewardReaderTests : GameModelTestBase
{
    /// <summary>
    /// The configs and CreateForCurrency take plain int ids, so the enum values are converted once
    /// here.
    /// </summary>
    private const int EnergyId = (int)CollectableType.Energy,
        GemId = (int)CollectableType.Gem,
        CoinId = (int)CollectableType.Coin;

    /// <summary>One config of each kind, with all rewards that it can contain.</summary>
    public static TheoryData<string> RewardConfigNames => [.. RewardConfigsByName.Keys];

    /// <summary>
    /// The getter builds the dictionary anew on each access, so a test case can grant a config
    /// without changing the one of another case. The keys double as the theory data above: an entry
    /// added here becomes a test case without further changes.
    /// </summary>
    private static Dictionary<string, IReward> RewardConfigsByName =>
        new()
        {
            ["a chest of chests"] = new CombinedReward
            {
                Items = [new() { SetIDLevel = "11_2", Quantity = 2 }],
                Collectables = [.. AllCurrencyIds.Select(id => new ConfiguredCurrencyReward { Id = id, Quantity = 5 })],
                Boosters = [new() { Id = 1, Quantity = 3 }],
                UnlimitedEnergy = new() { Level = 1 },
                SupRewards = [new() { Boosters = [new() { Id = 2, Quantity = 1 }] }],
                RangeBasedChests = [new() { Collectables = [new() { Id = GemId, Quantity = 7 }] }],
                RewardBoxItems = [new() { SetIDLevel = "70_1", Quantity = 1 }],
            },
            ["a day's gift"] = new DailyRewardData
            {
                Currencies = [.. AllCurrencyIds.Select(id => new CollectableReward { Id = id, Quantity = 5 })],
                GameplayBoosters = [new() { Id = 1, Quantity = 2 }, new() { Id = 2, Quantity = 9 }],
                UnlimitedEnergy = new() { Duration = 5 },
                Item = new()
                {
                    Id = 12,
                    Level = 3,
                    Quantity = 2,
                },
                SurpriseBox = true,
            },
            ["an event's step"] = new RecurringEventStepData
            {
                Items =
                [
                    new()
                    {
                        // This kind of config gives the set and the level as two numbers, while
                        // the chest of chests joins them in one text, as in "11_2" for level 2 of
                        // set 11.
                        SetId = 11,
                        Level = 1,
                        Quantity = 2,
                    },
                ],
                Collectables = [.. AllCurrencyIds.Select(id => new CollectableReward { Id = id, Quantity = 5 })],
                Boosters = [new() { Id = 3, Quantity = 1 }],
                EventCurrencyReward = new() { Quantity = 4 },
                SupRewards = [new() { Collectables = [new() { Id = GemId, Quantity = 1 }] }],
            },
            ["a package"] = new PackageContents(Gems: 5, Energy: 6)
            {
                Coins = 7,
                Boosters = new PackageConfig { BoosterCountById = [0, 2, 1] }
                    .ConfiguredContents
                    .Boosters,
                UnlimitedEnergyLevel = 1,
            },
        };

    /// <summary>
    /// Takes the ids from the enum, so a currency added to it is covered by the configs above at
    /// once. Casting to int works as long as int is the underlying type of the enum.
    /// </summary>
    private static IEnumerable<int> AllCurrencyIds => Enum.GetValues<CollectableType>().Cast<int>();

    /// <summary>
    /// Runs once for each key of the dictionary. The amounts read from the config are the
    /// expectation, and they are compared both with what the player gained and with what the grant
    /// reports.
    /// </summary>
    [Theory]
    [MemberData(nameof(RewardConfigNames))]
    public void ThePlayerGetsExactlyTheConfiguredRewards(string configName)
    {
        var config = RewardConfigsByName[configName];
        // The expected amounts and the snapshot of the player's possessions must both exist before
        // the grant, since the gain is the difference between the states before and after it.
        var configuredAmounts = OwnedRewardCounter.SumRewardAmountsByKey(config.GetValidRewards());
        var ownedBefore = OwnedRewardCounter.CountOwnedRewards(User);
        var granted = config.GrantReward("test").Rewards;
        // The two checks cover different faults: the first fails if the player's state misses a
        // reward, the second if the returned list does not match what was configured.
        Assert.Equal(configuredAmounts, User.GetRewardsGainedSince(ownedBefore));
        Assert.Equal(configuredAmounts, OwnedRewardCounter.SumRewardAmountsByKey(granted));
    }

    /// <summary>
    /// Energy occurs twice, 2 in the chest and 61 directly, so both places have to survive the
    /// conversion. The amounts 61, 62 and 63 differ so that currencies mixed up with one another
    /// would not pass.
    /// </summary>
    [Fact]
    public void APackageMadeFromRewardsContainsAllOfThem()
    {
        RewardEntry[] rewards =
        [
            RewardEntry.CreateForChest(1, [RewardEntry.CreateForCurrency(EnergyId, 2), RewardEntry.CreateForItem(HairSetId, 3, 1)]),
            RewardEntry.CreateForCurrency(EnergyId, 61),
            RewardEntry.CreateForCurrency(GemId, 62),
            RewardEntry.CreateForCurrency(CoinId, 63),
            RewardEntry.CreateForBooster(BoosterId, 2),
            RewardEntry.CreateForItem(MakeupSetId, 2, 3),
        ];
        var package = PackageContents.CreateFromRewards(rewards);
        // Sums are compared instead of lists, because a package may return the same rewards in
        // another order or grouping.
        Assert.Equal(
            OwnedRewardCounter.SumRewardAmountsByKey(rewards),
            OwnedRewardCounter.SumRewardAmountsByKey(package.GetValidRewards())
        );
    }

    /// <summary>
    /// The tests need these ids to stay undefined. Defining a currency 65, for example, would turn
    /// an invalid reward into a valid one and break the tests below.
    /// </summary>
    private const int UnknownCurrencyId = 65,
        UnknownBoosterId = 9,
        UnknownItemSetId = 9999;

    /// <summary>
    /// Each entry breaks a single rule, so a filter that misses one cause lets exactly one entry
    /// through. Creating such entries does not throw; the faults come to light in FindError and in
    /// the filters.
    /// </summary>
    private static RewardEntry[] CreateInvalidRewards() =>
        [
            RewardEntry.CreateForCurrency(UnknownCurrencyId, 5),
            RewardEntry.CreateForBooster(UnknownBoosterId, 1),
            RewardEntry.CreateForItem(UnknownItemSetId, 1, 1),
            RewardEntry.CreateForCurrency(GemId, 0),
            RewardEntry.CreateForChest(1, []),
        ];

    /// <summary>
    /// The entries with unknown ids have a valid amount, and the entry with amount 0 has a known
    /// id. Therefore just one message fits each of them, whatever the order of the checks.
    /// </summary>
    [Fact]
    public void TheErrorMessageOfAnInvalidRewardNamesItsCause()
    {
        Assert.Equal("there is no such currency", RewardEntry.CreateForCurrency(UnknownCurrencyId, 5).FindError());
        Assert.Equal("there is no such booster", RewardEntry.CreateForBooster(UnknownBoosterId, 1).FindError());
        Assert.Equal("there is no such item", RewardEntry.CreateForItem(UnknownItemSetId, 1, 1).FindError());
        Assert.Equal("the amount must be at least 1", RewardEntry.CreateForCurrency(GemId, 0).FindError());
        Assert.Equal("the chest is empty", RewardEntry.CreateForChest(1, []).FindError());
    }

    /// <summary>
    /// Invalid entries are dropped silently: the valid one beside them is kept, and granting
    /// nothing but invalid ones gives an empty result instead of an exception.
    /// </summary>
    [Fact]
    public void InvalidRewardsAreLeftOut()
    {
        var fiveGems = RewardEntry.CreateForCurrency(GemId, 5);
        Assert.Equal([fiveGems], new[] { fiveGems }.Concat(CreateInvalidRewards()).GetValidRewards());
        Assert.Empty(CreateInvalidRewards().GrantReward("test").Rewards);
    }

    /// <summary>
    /// A chest is judged by its valid contents, not by the length of its list. Five invalid entries
    /// leave it empty, and adding five gems to the same entries makes it count as filled.
    /// </summary>
    [Fact]
    public void AChestWithoutValidRewardsCountsAsEmpty()
    {
        var invalidChest = RewardEntry.CreateForChest(1, CreateInvalidRewards());
        Assert.Empty(invalidChest.GetValidRewards());
        Assert.False(invalidChest.HasAnyReward());
        Assert.True(RewardEntry.CreateForChest(1, [.. CreateInvalidRewards(), RewardEntry.CreateForCurrency(GemId, 5)]).HasAnyReward());
    }

    /// <summary>
    /// Two rewards of 3 boosters must give 6, and chests with 5 and 7 gems must give 12. Combining
    /// therefore has to add up amounts even where they are stored as weighted choices or inside a
    /// chest.
    /// </summary>
    [Fact]
    public void CombiningEqualBoostersAndChestsKeepsTheirFullAmounts()
    {
        const int BoostersEach = 3,
            GemsInFirstChest = 5,
            GemsInSecondChest = 7;
        var reward = new CombinedReward
        {
            Boosters = [CreateBoosters(), CreateBoosters()],
            RangeBasedChests = [CreateChest(GemsInFirstChest), CreateChest(GemsInSecondChest)],
        };
        // The snapshot has to precede the grant, because the check looks at the player's gain and
        // ignores the returned list.
        var before = OwnedRewardCounter.CountOwnedRewards(User);
        reward.GetValidRewards().CombineEqualRewards().GrantReward("test");
        Assert.Equal(
            OwnedRewardCounter.SumRewardAmountsByKey([
                RewardEntry.CreateForBooster(1, 2 * BoostersEach),
                RewardEntry.CreateForCurrency(GemId, GemsInFirstChest + GemsInSecondChest),
            ]),
            User.GetRewardsGainedSince(before)
        );

        // Both possible amounts are equal, so the test knows the result.
        static ConfiguredBoosterReward CreateBoosters() =>
            new()
            {
                Id = 1,
                QuantityWeightList = [new() { Amount = BoostersEach, Weight = 1 }, new() { Amount = BoostersEach, Weight = 1 }],
            };

        // Both chests have the same ID but different contents. If they were combined by ID as two
        // copies of the first, the player would get 10 gems instead of 12.
        static InstantChestReward CreateChest(int gems) => new() { ID = 1, Collectables = [new() { Id = GemId, Quantity = gems }] };
    }

    /// <summary>
    /// The config lists the makeup item, the boosters and the piggy bank, and the expected result
    /// is exactly the reverse. A reader that kept the order of the config would fail here.
    /// </summary>
    [Fact]
    public void RewardsWithoutAConfiguredOrderComeBeforeTheSortedOnes()
    {
        var sortedRewards = CreateCombinedRewardWithUnsortedEntries().GetValidRewards();
        // The piggy bank has no configured order.
        Assert.Equal([ItemSetIDs.PiggyBank, BoosterId, MakeupSetId], sortedRewards.Select(reward => reward.Id));
    }

    /// <summary>
    /// Reads an already sorted list a second time. Ids and amount texts must come out in the same
    /// sequence, so lists of entries can pass through GetValidRewards repeatedly.
    /// </summary>
    [Fact]
    public void SortingRewardsAgainDoesNotChangeThem()
    {
        var sortedRewards = CreateCombinedRewardWithUnsortedEntries().GetValidRewards();
        Assert.Equal(
            sortedRewards.Select(reward => (reward.Id, reward.AmountText)),
            sortedRewards.GetValidRewards().Select(reward => (reward.Id, reward.AmountText))
        );
    }

    [Fact]
    public void SortedRewardsKeepTheirLevelsAndAmounts()
    {
        // The list pattern checks the count and names the entries in one step. The names rely on
        // the sorted order that the test above establishes: piggy bank, boosters, makeup.
        if (CreateCombinedRewardWithUnsortedEntries().GetValidRewards() is not [var piggyBank, var boosters, var makeup])
            throw new InvalidOperationException("There must be three rewards.");
        // The amount of a single item is not shown.
        Assert.Equal(1, piggyBank.ItemLevel);
        Assert.Equal("", piggyBank.AmountText);
        // The level has a meaning for items, and boosters report 0.
        Assert.Equal(0, boosters.ItemLevel);
        // The weighted amounts 2 and 5 must survive the sorting as a range instead of being
        // reduced to one number.
        Assert.Equal("2-5", boosters.AmountText);
        Assert.Equal(1, makeup.ItemLevel);
        Assert.Equal("", makeup.AmountText);
    }

    /// <summary>
    /// The item has sorting 5 and the boosters have 2, against their order in the config, and the
    /// piggy bank has none. Changing one of these values changes the order that the tests above
    /// expect.
    /// </summary>
    private static CombinedReward CreateCombinedRewardWithUnsortedEntries() =>
        new()
        {
            Items =
            [
                new()
                {
                    // The code must have the form of set id, underscore and level, like the text
                    // composed for the piggy bank below, because the tests read the set id and
                    // level 1 back from it.
                    SetIDLevel = MakeupLevel1,
                    Quantity = 1,
                    Sorting = 5,
                },
            ],
            Boosters = [CreateRewardOfTwoToFiveBoosters(sortOrder: 2)],
            RewardBoxItems = [new() { SetIDLevel = $"{ItemSetIDs.PiggyBank}_1", Quantity = 1 }],
        };

    /// <summary>
    /// The entry keeps its choices until CopyWithRandomAmount draws one of them and returns a copy.
    /// </summary>
    [Fact]
    public void ARandomAmountIsShownAsARangeUntilItIsPicked()
    {
        var boosters = Assert.Single(new CombinedReward { Boosters = [CreateRewardOfTwoToFiveBoosters(sortOrder: 0)] }.GetValidRewards());
        Assert.Equal("2-5", boosters.AmountText);
        // The draw can give 2 or 5, so the test cannot expect a certain text and checks instead
        // that no range is left.
        Assert.DoesNotContain("-", boosters.CopyWithRandomAmount().AmountText);
    }

    private const int BoosterId = 1;

    /// <summary>
    /// Both amounts have the same weight, so either can be drawn, and the text of the undrawn entry
    /// is "2-5". The sort order matters to callers that combine the boosters with other rewards.
    /// </summary>
    private static ConfiguredBoosterReward CreateRewardOfTwoToFiveBoosters(int sortOrder) =>
        new()
        {
            Id = BoosterId,
            QuantityWeightList = [new() { Amount = 2, Weight = 1 }, new() { Amount = 5, Weight = 1 }],
            Sorting = sortOrder,
        };

    /// <summary>
    /// The sorting values run from 4 down to 1 in the order of the members, so the expected list is
    /// the reverse: item, unlimited energy, booster, gems. The surprise box is a mere flag without
    /// a sorting value and must follow them.
    /// </summary>
    [Fact]
    public void TheSurpriseBoxOfACalendarDayComesAfterItsSortedRewards()
    {
        // The gems, boosters and item have no quantity here. The test relies on their default
        // being at least 1, since entries with a lower amount would be left out.
        DailyRewardData day = new()
        {
            Currencies = [new() { Id = GemId, Sorting = 4 }],
            GameplayBoosters = [new() { Id = BoosterId, Sorting = 3 }],
            UnlimitedEnergy = new() { Duration = 5, Sorting = 2 },
            Item = new()
            {
                Id = HairSetId,
                Level = 3,
                Sorting = 1,
            },
            SurpriseBox = true,
        };
        // Unlimited energy has no id in its config, and its entry is expected to carry 0.
        const int UnlimitedEnergyId = 0;
        var rewardIds = day.GetValidRewards().ConvertAll(reward => reward.Id);
        // The last id is left out because it belongs to the surprise box, which is recognised by a
        // predicate below instead of a fixed id.
        Assert.Equal([HairSetId, UnlimitedEnergyId, BoosterId, GemId], rewardIds.SkipLast(1));
        Assert.True(ItemSetIDs.IsSurpriseBox(rewardIds[^1]));
    }

    /// <summary>Configs count unlimited energy in minutes, in seconds or in levels with their own duration.</summary>
    [Fact]
    public void EachKindOfConfigCanContainFiveMinutesOfUnlimitedEnergy()
    {
        const int LevelWithFiveMinutes = 1;
        // Durations by level are in milliseconds: 5 * 60 * 1000 = 300000. This must be set before
        // the configs are read, because three of them name just the level and get their duration
        // from this table.
        Board.UnlimitedEnergyDurationByLevel[LevelWithFiveMinutes] = 5 * 60 * 1000;
        IReward[] configs =
        [
            new DailyRewardData { UnlimitedEnergy = new() { Duration = 5 } },
            new ConfiguredUnlimitedEnergyReward { Level = LevelWithFiveMinutes },
            new ConfiguredUnlimitedEnergyReward { Seconds = 5 * 60 },
            new LevelUpReward { UnlimitedEnergyLevel = LevelWithFiveMinutes },
            new PackageContents { UnlimitedEnergyLevel = LevelWithFiveMinutes },
        ];
        // Asking for a single entry also proves that the unset members of each config add no
        // rewards of their own.
        Assert.All(configs, config => Assert.Equal("5m", Assert.Single(config.GetValidRewards()).AmountText));
    }

    /// <summary>
    /// The extra item must go into a list that belongs to the copy. If both chests shared one list,
    /// the original would have three rewards afterwards instead of two.
    /// </summary>
    [Fact]
    public void AnExtraItemComesFirstInACopiedChestAndIsNotAddedToTheOriginal()
    {
        LevelUpReward original = new()
        {
            Rewards = [new() { ItemSet = MakeupSetId, ItemLevel = 2 }],
            Boosters = [new() { ID = BoosterId, Amount = 3 }],
        };
        var copy = original.CopyWithExtraItem(new() { ItemSet = HairSetId, ItemLevel = 1 });

        RewardEntry extraItem = RewardEntry.CreateForItem(HairSetId, 1, 1),
            originalItem = RewardEntry.CreateForItem(MakeupSetId, 2, 1),
            originalBoosters = RewardEntry.CreateForBooster(BoosterId, 3);
        // The expected entries are separate objects, so this comparison relies on entries with
        // equal contents being equal.
        Assert.Equal([extraItem, originalItem, originalBoosters], copy.GetValidRewards());
        Assert.Equal(2, original.GetValidRewards().Count);
    }

    /// <summary>
    /// Two package items stand for three units: an amount of 2 puts the same code into the rewards
    /// area twice, followed by the single item of the other set.
    /// </summary>
    [Fact]
    public void AllItemsOfAPackageAreGranted()
    {
        List<PackageItem> items =
        [
            new()
            {
                SetID = MakeupSetId,
                LevelID = 3,
                Amount = 2,
            },
            // Without an amount, a package contains one item.
            new() { SetID = HairSetId, LevelID = 1 },
        ];
        new PackageContents { Items = items }.GrantReward("test");
        Assert.Equal([MakeupLevel3, MakeupLevel3, HairLevel1], GetItemCodesInRewardsArea());
    }

    [Fact]
    public void TheFormatOfAnAmountTextDependsOnTheKindOfReward()
    {
        // The boosters and gems have amount 0 because they are mere templates: each check replaces
        // the amount with CopyWithAmountWeights before it reads the text.
        RewardEntry item = RewardEntry.CreateForItem(MakeupSetId, 1, 1),
            boosters = RewardEntry.CreateForBooster(BoosterId, 0),
            gems = RewardEntry.CreateForCurrency(GemId, 0);
        // A single item and a chest show no amount.
        Assert.Equal("", item.AmountText);
        // Items and boosters show a fixed amount with an "x" before it. A weight list with one
        // entry counts as fixed, so the boosters below show "x4" and no range.
        Assert.Equal("x3", RewardEntry.CreateForItem(MakeupSetId, 1, 3).AmountText);
        Assert.Equal("x4", boosters.CopyWithAmountWeights([new() { Amount = 4, Weight = 1 }]).AmountText);
        Assert.Equal("", RewardEntry.CreateForChest(1, [RewardEntry.CreateForCurrency(GemId, 5)]).AmountText);

        // Currencies show the bare number, even for an amount of 1, which an item would hide.
        Assert.Equal("1", RewardEntry.CreateForCurrency(GemId, 1).AmountText);
        // The amount of unlimited energy is in seconds, so 5 * 60 = 300 is shown as "5m".
        Assert.Equal("5m", RewardEntry.CreateForUnlimitedEnergy(5 * 60).AmountText);

        // A range with equal ends is shown as one number.
        Assert.Equal("2-5", item.CopyWithAmountWeights(CreateRandomAmount(2, 5)).AmountText);
        Assert.Equal("100", gems.CopyWithAmountWeights(CreateRandomAmount(100, 100)).AmountText);

        // Weights both ends equally, though the text depends on the smallest and largest amount
        // and not on the weights.
        static List<RewardAmountWeight> CreateRandomAmount(int min, int max) =>
            [new() { Amount = min, Weight = 1 }, new() { Amount = max, Weight = 1 }];
    }

    /// <summary>
    /// Items are equal if both set and level match, so the level 4 item stays apart from those of
    /// level 3. The coins add up to 8, the level 3 items to 3 and the energy to 5400 seconds, and
    /// each sum stands where the first of its kind stood.
    /// </summary>
    [Fact]
    public void EqualRewardsAreCombinedAtThePositionOfTheFirst()
    {
        const int OneHour = 3600,
            HalfAnHour = 1800;
        var granted = new GrantedRewards(
            RewardEntry.CreateForCurrency(CoinId, 5),
            RewardEntry.CreateForItem(MakeupSetId, 3, 1),
            RewardEntry.CreateForUnlimitedEnergy(OneHour),
            RewardEntry.CreateForCurrency(CoinId, 3),
            RewardEntry.CreateForItem(MakeupSetId, 4, 1),
            RewardEntry.CreateForUnlimitedEnergy(HalfAnHour),
            RewardEntry.CreateForItem(MakeupSetId, 3, 2)
        );
        Assert.Equal(
            [
                RewardEntry.CreateForCurrency(CoinId, 5 + 3),
                RewardEntry.CreateForItem(MakeupSetId, 3, 1 + 2),
                RewardEntry.CreateForUnlimitedEnergy(OneHour + HalfAnHour),
                RewardEntry.CreateForItem(MakeupSetId, 4, 1),
            ],
            granted.Rewards
        );
    }
}
