/*
 * Checks that reading a reward, paying it and showing it agree with each other. GetValidEntries
 * turns the different kinds of records into a list of RewardEntry, and GrantReward pays a record
 * or a list and reports what was paid. Where the order or the form of the entries doesn't matter,
 * the tests compare sums from PlayersOwn, which opens range-based chests and adds equal entries
 * up. Where it does matter, they compare the entries or their captions one by one.
 */
using Tests.ModelTests;
using static RibbonRoom.BalanceShopConfigModel;

namespace Tests.RewardsTests;

public sealed class ReadTests : ModelBench
{
    /// <summary>One of each kind of record, with all that it can name.</summary>
    public static TheoryData<string> Records => [.. AllRecords.Keys];

    /// <summary>
    /// Builds new records at each access, so a test that pays one can't change it for another. The
    /// keys serve as the theory's data, and the test looks its record up by name.
    /// </summary>
    private static Dictionary<string, IReward> AllRecords =>
        new()
        {
            ["a chest of chests"] = new GameMainReward
            {
                Items = [new() { SetIDLevel = "11_2", Quantity = 2 }],
                Collectables = [.. Currencies.Select(id => new GameCollectableReward { Id = id, Quantity = 5 })],
                Boosters = [new() { Id = 1, Quantity = 3 }],
                UnlimitedEnergy = new() { Level = 1 },
                SupRewards = [new() { Boosters = [new() { Id = 2, Quantity = 1 }] }],
                RangeBasedChests = [new() { Collectables = [new() { Id = 62, Quantity = 7 }] }],
                RewardBoxItems = [new() { SetIDLevel = "70_1", Quantity = 1 }],
            },
            ["a day's gift"] = new DailyRewardData
            {
                Currencies = [.. Currencies.Select(id => new DailyRewardCurrency { Id = id, Quantity = 5 })],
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
            ["an event's step"] = new RecurringRewardData
            {
                Items =
                [
                    new()
                    {
                        SetId = 11,
                        Level = 1,
                        Quantity = 2,
                    },
                ],
                Collectables = [.. Currencies.Select(id => new CollectableReward { Id = id, Quantity = 5 })],
                Boosters = [new() { Id = 3, Quantity = 1 }],
                EventCurrencyReward = new() { Quantity = 4 },
                SupRewards = [new() { Collectables = [new() { Id = 62, Quantity = 1 }] }],
            },
            ["a package"] = new PackageContents(Gems: 5, Energy: 6)
            {
                Coins = 7,
                Boosters = new PackageEntry { BoosterCountById = [0, 2, 1] }
                    .OwnContents
                    .Boosters,
                UnlimitedEnergyLevel = 1,
            },
        };

    /// <summary>
    /// A new value of CollectableType enters the records that use this list by itself.
    /// PlayersOwn.Count names its currencies one by one and needs the new one too, or the payment
    /// can't be found among the user's belongings.
    /// </summary>
    private static IEnumerable<int> Currencies => Enum.GetValues<CollectableType>().Cast<int>();

    /// <summary>
    /// Compares three views of one reward: the entries read beforehand, the growth of the user's
    /// belongings and the entries that the payment reports.
    /// </summary>
    [Theory]
    [MemberData(nameof(Records))]
    public void WhatIsReadIsWhatThePlayerThenOwns(string name)
    {
        var record = AllRecords[name];
        // Both have to be taken before GrantReward, as it changes the user.
        var (shown, before) = (PlayersOwn.Sum(record.GetValidEntries()), PlayersOwn.Count(User));
        var paid = record.GrantReward("test").Rewards;
        Assert.Equal(shown, User.Since(before));
        Assert.Equal(shown, PlayersOwn.Sum(paid));
    }

    /// <summary>
    /// Converts a list into a package and reads it back. The sums are compared, so the package may
    /// open the chest or order its entries differently. Currency 61 comes from two places, 2 in the
    /// chest and 61 beside it, and must add up to 63.
    /// </summary>
    [Fact]
    public void AnOfferSellsAllThatItLists()
    {
        RewardEntry[] listed =
        [
            RewardEntry.CreateChest(1, [RewardEntry.CreateCurrency(61, 2), RewardEntry.CreateItem(12, 3, 1)]),
            .. Enumerable.Range(61, 3).Select(currency => RewardEntry.CreateCurrency(currency, currency)),
            RewardEntry.CreateBooster(1, 2),
            RewardEntry.CreateItem(11, 2, 3),
        ];
        Assert.Equal(PlayersOwn.Sum(listed), PlayersOwn.Sum(PackageContents.CreateFromRewards(listed).GetValidEntries()));
    }

    [Fact]
    public void WhatTheGameDoesNotKnowIsLeftOutWithItsReason()
    {
        // Each entry breaks one rule, in the order of the messages expected below.
        RewardEntry[] unknown =
        [
            RewardEntry.CreateCurrency(65, 5),
            RewardEntry.CreateBooster(9, 1),
            RewardEntry.CreateItem(9999, 1, 1),
            RewardEntry.CreateCurrency(62, 0),
            RewardEntry.CreateChest(1, []),
        ];
        Assert.Equal(
            [
                "there is no such currency",
                "there is no such booster",
                "there is no such item",
                "the amount must be at least 1",
                "the chest is empty",
            ],
            unknown.Select(prize => prize.FindError())
        );
        // The valid entry survives among the unknown ones, and paying only unknown ones grants
        // nothing and doesn't throw.
        Assert.Equal([RewardEntry.CreateCurrency(62, 5)], new[] { RewardEntry.CreateCurrency(62, 5) }.Concat(unknown).GetValidEntries());
        Assert.Empty(unknown.GrantReward("test").Rewards);
        // A chest is worth as much as its contents: with unknown entries only, it is left out
        // itself. A single valid entry is enough to make it count.
        var chest = RewardEntry.CreateChest(1, unknown);
        Assert.Equal((0, false), (chest.GetValidEntries().Count, chest.HasAnyReward()));
        Assert.True(RewardEntry.CreateChest(1, [.. unknown, RewardEntry.CreateCurrency(62, 5)]).HasAnyReward());
    }

    /// <summary>
    /// Merging entries before the payment must not lose a draw or a chest. Two boosters of 3 make
    /// 6, and the chests with 5 and 7 gems make 12.
    /// </summary>
    [Fact]
    public void WhatIsStillToBeDrawnOrOpenedIsPaidInFullAlsoFromAList()
    {
        // Both possible amounts are 3, so the booster still has to be drawn but its result is
        // certain.
        static GameBoosterReward Drawn() =>
            new() { Id = 1, QuantityWeightList = [new() { Amount = 3, Weight = 1 }, new() { Amount = 3, Weight = 1 }] };
        static GameRangeBasedChestReward Chest(int gems) => new() { ID = 1, Collectables = [new() { Id = 62, Quantity = gems }] };
        var reward = new GameMainReward { Boosters = [Drawn(), Drawn()], RangeBasedChests = [Chest(5), Chest(7)] };
        var before = PlayersOwn.Count(User);
        reward.GetValidEntries().MergeEqualEntries().GrantReward("test");
        Assert.Equal(PlayersOwn.Sum([RewardEntry.CreateBooster(1, 6), RewardEntry.CreateCurrency(62, 12)]), User.Since(before));
    }

    /// <summary>
    /// Entries are ordered by Sorting, not by the order of the lists: the booster with 2 stands
    /// before the item with 5, and the box without a value comes first.
    /// </summary>
    [Fact]
    public void APartHasItsPlaceAndReadingTwiceChangesNothing()
    {
        var reward = new GameMainReward
        {
            Items =
            [
                new()
                {
                    SetIDLevel = "11_1",
                    Quantity = 1,
                    Sorting = 5,
                },
            ],
            Boosters =
            [
                new()
                {
                    Id = 1,
                    QuantityWeightList = [new() { Amount = 2, Weight = 1 }, new() { Amount = 5, Weight = 1 }],
                    Sorting = 2,
                },
            ],
            RewardBoxItems = [new() { SetIDLevel = "70_1", Quantity = 1 }],
        };
        var once = reward.GetValidEntries();
        // A single item has no caption, hence the space at the end of its text. The booster isn't
        // drawn yet and shows its range, 2-5.
        Assert.Equal(["70_1 ", "1_0 2-5", "11_1 "], once.Select(prize => $"{prize.Id}_{prize.Level} {prize.Caption}"));
        // Once an amount is picked, the caption shows that amount instead of a range.
        Assert.DoesNotContain("-", once[1].CopyWithPickedAmount().Caption);
        // Reading entries that were already read must keep their order and their ranges, without
        // drawing an amount.
        Assert.Equal(once.Select(prize => (prize.Id, prize.Caption)), once.GetValidEntries().Select(prize => (prize.Id, prize.Caption)));
    }

    /// <summary>
    /// The Sorting values run against the order of the properties, so the expected order can only
    /// come from them. No quantity is set, and the gifts still count as valid.
    /// </summary>
    [Fact]
    public void ADaysGiftsStandInTheirPlacesAndItsBoxComesLast()
    {
        DailyRewardData day = new()
        {
            Currencies = [new() { Id = 62, Sorting = 4 }],
            GameplayBoosters = [new() { Id = 1, Sorting = 3 }],
            UnlimitedEnergy = new() { Duration = 5, Sorting = 2 },
            Item = new()
            {
                Id = 12,
                Level = 3,
                Sorting = 1,
            },
            SurpriseBox = true,
        };
        // Unlimited energy has the ID 0. The last entry is the box, which SkipLast removes from
        // the comparison.
        Assert.Equal([12, 0, 1, 62], day.GetValidEntries().Select(prize => prize.Id).SkipLast(1));
    }

    /// <summary>Records count it in minutes, seconds or by a level.</summary>
    [Fact]
    public void FiveMinutesOfUnlimitedEnergyAreFiveWhoeverPaysThem()
    {
        // The table holds milliseconds, so level 1 stands for 300,000 of them, the same as the 300
        // seconds below. It has to be set before the records that name a level are read.
        Board.UnlimitedEnergyDurationByLevel[1] = 5 * 60 * 1000;
        IReward[] records =
        [
            new DailyRewardData { UnlimitedEnergy = new() { Duration = 5 } },
            new GameUnlimitedEnergyReward { Level = 1 },
            new GameUnlimitedEnergyReward { Seconds = 300 },
            new LevelUpReward { UnlimitedEnergyLevel = 1 },
            new PackageContents { UnlimitedEnergyLevel = 1 },
        ];
        Assert.All(records, record => Assert.Equal("5m", Assert.Single(record.GetValidEntries()).Caption));
    }

    /// <summary>
    /// CopyWithItem puts the new item before the existing ones and returns another reward. The
    /// shared one must still have its two entries, or the item would turn up for its other users
    /// too.
    /// </summary>
    [Fact]
    public void OneMoreItemLiesInFrontInAChestThatOthersShare()
    {
        LevelUpReward shared = new() { Rewards = [new() { ItemSet = 11, ItemLevel = 2 }], Boosters = [new() { ID = 1, Amount = 3 }] };
        var chest = shared.CopyWithItem(new() { ItemSet = 12, ItemLevel = 1 });
        Assert.Equal(
            [RewardEntry.CreateItem(12, 1, 1), RewardEntry.CreateItem(11, 2, 1), RewardEntry.CreateBooster(1, 3)],
            chest.GetValidEntries()
        );
        Assert.Equal(2, shared.GetValidEntries().Count);
    }

    /// <summary>
    /// An amount of 2 is won as two separate items, and an item without an amount is won once.
    /// </summary>
    [Fact]
    public void APackagesExtrasAreAllThere()
    {
        List<PackageItem> extras =
        [
            new()
            {
                SetID = 11,
                LevelID = 3,
                Amount = 2,
            },
            new() { SetID = 12, LevelID = 1 },
        ];
        new PackageContents { Items = extras }.GrantReward("test");
        Assert.Equal(["11_3", "11_3", "12_1"], WonItems());
    }

    /// <summary>
    /// Items and boosters show their amount with an x and only from 2 upwards, while currencies
    /// show the bare number even for 1. A range whose ends are equal shrinks to one number. A chest
    /// shows nothing, and unlimited energy turns its 300 seconds into minutes.
    /// </summary>
    [Fact]
    public void AmountsReadAsPlayersExpect()
    {
        static List<GameQuantityWeight> Between(int least, int most) =>
            [new() { Amount = least, Weight = 1 }, new() { Amount = most, Weight = 1 }];
        (RewardEntry Prize, string Text)[] cases =
        [
            (RewardEntry.CreateItem(11, 1, 1), ""),
            (RewardEntry.CreateItem(11, 1, 3), "x3"),
            (RewardEntry.CreateBooster(1, 0).CopyWithAmountRange([new() { Amount = 4, Weight = 1 }]), "x4"),
            (RewardEntry.CreateItem(11, 1, 1).CopyWithAmountRange(Between(2, 5)), "2-5"),
            (RewardEntry.CreateCurrency(62, 1), "1"),
            (RewardEntry.CreateCurrency(62, 0).CopyWithAmountRange(Between(100, 100)), "100"),
            (RewardEntry.CreateChest(1, [RewardEntry.CreateCurrency(62, 5)]), ""),
            (RewardEntry.CreateUnlimitedEnergy(300), "5m"),
        ];
        Assert.Equal(cases.Select(row => row.Text), cases.Select(row => row.Prize.Caption));
    }

    /// <summary>
    /// Coins become 5 + 3 = 8 and unlimited energy 3600 + 1800 = 5400 seconds, each where it first
    /// appeared. Item 7 of level 4 stays apart from level 3, as entries are equal only if their
    /// levels are too.
    /// </summary>
    [Fact]
    public void APaymentAddsEqualThingsUpInThePlaceOfTheFirst()
    {
        var payment = new GrantedRewards(
            RewardEntry.CreateCurrency(63, 5),
            RewardEntry.CreateItem(7, 3, 1),
            RewardEntry.CreateUnlimitedEnergy(3600),
            RewardEntry.CreateCurrency(63, 3),
            RewardEntry.CreateItem(7, 4, 1),
            RewardEntry.CreateUnlimitedEnergy(1800),
            RewardEntry.CreateItem(7, 3, 2)
        );
        Assert.Equal(
            [
                RewardEntry.CreateCurrency(63, 8),
                RewardEntry.CreateItem(7, 3, 3),
                RewardEntry.CreateUnlimitedEnergy(5400),
                RewardEntry.CreateItem(7, 4, 1),
            ],
            payment.Rewards
        );
    }
}
