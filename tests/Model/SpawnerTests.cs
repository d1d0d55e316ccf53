/*
 * These tests check what spawners, chests and boxes give for a certain balance, player level and
 * event. `Tune` edits the record of the bag `10_4` and reloads the registry, after which `Bag` and
 * `Item` show the new values. Tests that add or edit other records must reload before they read,
 * either by themselves or through a later `Tune`. Items are compared as text in the form
 * set_level, so `11_2` is level 2 of set 11. `DroppingEvent` stands for a running event that
 * replaces one pick with its currency.
 */
namespace Tests.ModelTests;

public class SpawnerTests : ModelBench
{
    /// <summary>
    /// Set 10 and level 4 must stay in step with the `10_4` that `Tune` looks for.
    /// </summary>
    private static BoardItemTapSpawner Bag => Item<BoardItemTapSpawner>(10, 4);

    /// <summary>
    /// The charge time of 3600 seconds applies to the big capacity of 10. The small one of 4 takes
    /// 3600 * 4 / 10 = 1440 seconds, which is 1,440,000 ms.
    /// </summary>
    [Theory]
    [InlineData(false, 1_440_000)]
    [InlineData(true, 3_600_000)]
    public void ASmallFillingTakesItsShareOfTheChargeTime(bool useBig, long expectedMs)
    {
        Balance.BalanceItemSetConfig.SpawnersUseBigCapacity = useBig;
        Tune(bag => (bag.ChargeTime, bag.BigCapacity, bag.SmallCapacity) = (3600, 10, 4));
        Assert.Equal(expectedMs, Bag.GetChargeTimeMs());
    }

    [Fact]
    public void SpawnsFollowTheirTable()
    {
        Tune(bag => bag.SpawnedItems = Table(("11_1", 0.7f), ("12_1", 0.2f), ("11_2", 0.1f)));
        var counts = Enumerable.Range(0, 100_000).CountBy(_ => Bag.PickRandomItem().ToItemInfo().ToString()).ToDictionary();
        // A fourth key would mean that something outside the table was drawn. With three keys and
        // the two ranges below, `11_2` is left with 8,800 to 11,200 draws.
        Assert.Equal(3, counts.Count);
        Assert.InRange(counts["11_1"], 69_300, 70_700);
        Assert.InRange(counts["12_1"], 19_500, 20_500);
    }

    /// <summary>
    /// The fifty entries add up to almost 1, and a roll of 1 still finds the last of them. Thirty
    /// entries add up to about 0.6, so a roll of 0.61 is beyond what rounding explains and finds
    /// nothing.
    /// </summary>
    [Fact]
    public void OnlyATableThatIsReallyShortGivesNothing()
    {
        List<SpawnedItem> fiftieths = [.. Enumerable.Range(0, 50).Select(_ => new SpawnedItem { Probability = 0.02f })];
        Assert.Same(fiftieths[^1], SpawnTable.FindItemAtRoll(fiftieths, 1));
        Assert.Null(SpawnTable.FindItemAtRoll(fiftieths[..30], 0.61f));
    }

    /// <summary>
    /// The order of the steps carries the test: the list comes first, and the drop must still be
    /// there for the pick after it. That pick is `64_5` although the event asks for level 7,
    /// because the set ends at 5. The next pick is an ordinary one.
    /// </summary>
    [Fact]
    public void LookingAtASpawnerCostsNoEventDrop()
    {
        FeatureHandlers.StartHandler(new DroppingEvent { ID = FeatureIDs.HatTrick });
        Assert.DoesNotContain(Bag.GetSpawnedItems(), entry => entry.itemData.SetID == 64);
        Assert.Equal("64_5", Bag.PickRandomItem().ToItemInfo().ToString());
        Assert.NotEqual(64, Bag.PickRandomItem()!.itemData.SetID);

        // The bag has used up the drop, so it is made ready again for the chest. `Single` also
        // requires that exactly one such event is running.
        FeatureHandlers.GetHandlers<ISpawnedCurrencyHandler>().Single().SetCurrencyReadyForSpawn(true);
        var chest = Item<BoardItemChestSpawner>(111, 1);
        // The zeros in the array are only there to make two takes. Any set other than 64 is mapped
        // to 0, since the test does not fix what else the chest gives.
        Assert.Equal([64, 0], new[] { 0, 0 }.Select(_ => chest.TakeNextItem(0)!.itemData.SetID is 64 ? 64 : 0));
    }

    /// <summary>
    /// One bag goes through all steps and continues its script where the last step stopped, so the
    /// calls cannot be reordered. The 4 + 4 + 1 + 1 items add ten units of capacity, and nothing
    /// subtracts them here.
    /// </summary>
    [Fact]
    public void EachFirstLessonGetsItsScriptedItemsForFree()
    {
        var bag = new ItemEntity();
        bag.ActivateTutorialState();
        Assert.Equal("11_1 11_1 11_1 11_1", TapDry(7));
        Assert.Equal("12_1 12_1 12_1 12_1", TapDry(11));
        Assert.Equal("11_1", TapDry(20));
        Assert.Equal("12_1", TapDry(0));
        Assert.Equal((10, false), (bag.CurrentCapacity, bag.IsInTutorialState()));

        // Takes more often than a step allows; the surplus takes return null and are filtered out.
        // `Join` enumerates the query once, so nothing is taken twice.
        string TapDry(int step) =>
            string.Join(
                ' ',
                Enumerable.Range(0, 20).Select(_ => Bag.TakeTutorialItem(bag, (TutorialStepId)step)?.itemData).OfType<BoardItemData>()
            );
    }

    [Fact]
    public void OneRecordServesEveryLinkUnlessALinkHasItsOwn()
    {
        Balance.BalanceSpawnerConfig.SpawnerConfigs.Add(
            new()
            {
                SetIDLevel = "100010_5",
                BigCapacity = 777,
                SpawnedItems = Table(("11_9", 1)),
            }
        );
        // Its reload also takes in the record added above, so it has to come after the `Add`.
        // Level 4 of set 100010 has no record of its own here and uses `10_4`, with `12_2` turned
        // into `100012_2`.
        Tune(bag => bag.SpawnedItems = Table(("12_2", 0.5f), ("63_1", 0.5f)));
        Assert.Equal(["100012_2", "63_1"], Item<BoardItemData>(100010, 4).GetSpawnedItems()!.Select(entry => $"{entry.itemData}"));
        Assert.Equal(777, Item<BoardItemSpawnerData>(100010, 5).Config.BigCapacity);
        Assert.NotEqual(777, Item<BoardItemSpawnerData>(10, 5).Config.BigCapacity);
    }

    [Fact]
    public void AProductThatSpawnsKeepsItsOwnRecord() => Assert.NotEmpty(Item<BoardItemPerishableSpawner>(51, 4).GetSpawnedItems());

    [Fact]
    public void ABrokenRecordCostsOnlyItself()
    {
        // Placed before the bag's record, so a loader that gave up at the broken one would not
        // reach the 31.
        Balance.BalanceSpawnerConfig.SpawnerConfigs.Insert(0, new() { SetIDLevel = "ten" });
        Tune(bag => bag.BigCapacity = 31);
        Assert.Equal(31, Bag.Config.BigCapacity);
        Assert.Contains(Bench.LogMessages, message => message.Contains("'ten' is skipped"));
    }

    [Fact]
    public void AnOutputThatNamesNothingCostsOnlyItself()
    {
        Tune(bag => bag.SpawnedItems = Table(("11_1", 0.3f), ("eleven", 0.2f), ("999_1", 0.4f), ("12_1", 0.1f)));
        // The two known outputs sum to 0.4 and are scaled up to 1: 0.3 / 0.4 = 0.75 and 0.1 / 0.4
        // = 0.25.
        Assert.Equal([("11_1", 0.75f), ("12_1", 0.25f)], Bag.GetSpawnedItems().Select(entry => ($"{entry.itemData}", entry.Probability)));
    }

    [Fact]
    public void WhatADeliveredBalanceLeavesOutIsAsItComesWithTheGame()
    {
        var capacity = Bag.Config.BigCapacity;
        ItemConfigRegistry.Instance.Initialize(new() { BalanceValues = new(Balance) { BalanceSpawnerConfig = new() } });
        Assert.Equal(capacity, Bag.Config.BigCapacity);
    }

    /// <summary>
    /// The counts are deliberately not descending. The box derives the item from the number left
    /// alone, not from earlier calls: 2 left gives `80_4`, 1 gives `85_1` and 0 gives `80_4` again.
    /// </summary>
    [Fact]
    public void ABoxWithAFixedOrderGivesItsItemsInTurn()
    {
        var box = Item<BoardItemPerishableSpawner>(205, 1);
        Assert.Equal(
            ["85_1", "80_4", "80_4"],
            new[] { 1, 0, 2 }.Select(left => $"{box.TakeNextItem(left, box.Config.GetContents())!.itemData}")
        );
    }

    [Fact]
    public void ABoxMayHaveATableForEachUse()
    {
        var record = Balance.BalanceChestConfig.PerishableConfigs.Find(each => each.SetIDLevel == "98_1")!;
        record.UseIndexedSpawn = true;
        record.IndexedSpawnedItems =
        [
            new() { Index = 1, ItemList = Table(("21_2", 1)) },
            new() { Index = 2, ItemList = Table(("11_3", 1)) },
        ];
        // The level has to be set before the chains start, as they settle which version of a set
        // is in use. At 15 set 11 is replaced by 100011, while set 21 stays.
        User.Level = 15;
        StartChains();
        ItemConfigRegistry.Instance.ReloadConfigs();
        var box = Item<BoardItemPerishableSpawner>(98, 1);
        Assert.Equal(
            ["21_2", "100011_3", "100011_3"],
            new[] { 3, 2, 1 }.Select(left => $"{box.TakeNextItem(left, box.Config.GetContents())!.itemData}")
        );
    }

    [Theory]
    [InlineData(4, "")]
    [InlineData(5, "11_2")]
    [InlineData(9, "11_2")]
    [InlineData(10, "12_3")]
    public void AChestMayHoldOtherThingsFromALevelOn(int level, string contents)
    {
        User.Level = level;
        ChestConfig record = new() { SetIDLevel = "900_1" };
        // The entry with the highest threshold reached applies, whatever its place in the list: at
        // level 9 it is the one from 5. At level 4 only the threshold 0 is reached, which yields
        // nothing.
        foreach (var (from, item) in new[] { (10, "12_3"), (5, "11_2"), (20, "21_1"), (0, "22_1") })
            record.LevelBasedChestSpawnList.Add(new() { LevelThreshold = from, SpawnedItems = Table((item, 1)) });
        Balance.BalanceChestConfig.LevelBasedChestConfigs.Add(record);
        ItemConfigRegistry.Instance.ReloadConfigs();
        var chest = new LevelBasedChestSpawner { SetID = 900, Level = 1 };
        Assert.Equal(contents, string.Join(' ', chest.GetSpawnedItems().Select(entry => $"{entry.itemData}")));
        Assert.Equal(contents, $"{chest.TakeNextItem(0)?.itemData}");
    }

    /// <summary>
    /// `upTo` is both the bucket's last level and the level of its item, so `11_5` means the first
    /// bucket and `11_9` the second. Level 10 is beyond both and stays with the second.
    /// </summary>
    [Theory]
    [InlineData(5, 5)]
    [InlineData(6, 9)]
    [InlineData(10, 9)]
    public void APickBoxOffersWhatSuitsHerLevel(int level, int upTo)
    {
        var box = new PickBoxConfig
        {
            LevelBuckets =
            [
                new() { MaxLevel = 5, SpawnedItems1 = Table(("11_5", 1)) },
                new() { MaxLevel = 9, SpawnedItems1 = Table(("11_9", 1)) },
            ],
        };
        Assert.Equal($"11_{upTo}", box.GetChoices(level)[0]![0].SetIDLevel);
    }

    /// <summary>
    /// Each choice excludes the sets taken before it. The second table can then give only set 22,
    /// and the third has nothing left, so `11_1` steps in. The repetition guards against a random
    /// pick that is right by luck.
    /// </summary>
    [Fact]
    public void APickBoxNeverOffersASetTwice()
    {
        Balance.BalanceChestConfig.PickBoxConfigs.Add(
            new()
            {
                SetIDLevel = "900_1",
                SpawnedItems1 = Table(("21_2", 1)),
                SpawnedItems2 = Table(("21_2", 1), ("22_2", 1)),
                SpawnedItems3 = Table(("22_2", 1), ("21_2", 1)),
            }
        );
        ItemConfigRegistry.Instance.ReloadConfigs();
        var box = new BoardItemPickBox { SetID = 900, Level = 1 };
        for (int i = 0; i < 20; i++)
            Assert.Equal(["21_2", "22_2", "11_1"], box.PickRandomOptions().Select(entry => $"{entry.itemData}"));
    }

    /// <summary>
    /// The record must exist, as `Find` returns null otherwise. Items read the change only after
    /// the reload.
    /// </summary>
    private static void Tune(Action<SpawnerConfig> change)
    {
        change(Balance.BalanceSpawnerConfig.SpawnerConfigs.Find(config => config.SetIDLevel == "10_4")!);
        ItemConfigRegistry.Instance.ReloadConfigs();
    }

    private sealed class DroppingEvent : RunningFeature, ISpawnedCurrencyHandler, IItemCurrencyHandler
    {
        /// <summary>
        /// The one state of the event: a pick that gives the currency turns it off through the
        /// setter, and a test can turn it on again.
        /// </summary>
        private bool _isReady = true;

        public List<int> EligibleSpawnerSetIds => [10, 111];

        public void OnSpawnerTapped(SpawnerTap tap) { }

        public bool IsCurrencyReadyForSpawn() => _isReady;

        public void SetCurrencyReadyForSpawn(bool isReady) => _isReady = isReady;

        /// <summary>
        /// Higher than the top level of set 64, which is 5, so picks also show that the level is
        /// limited.
        /// </summary>
        public int GetCurrencySpawnLevel() => 7;

        public int GetCurrencyItemSetId() => 64;

        public BoardItemSetData GetCurrencyItemSet() => Board.GetBoardItemSet(64)!;

        public int GetPointsOfCurrencyItem(int itemLevel) => itemLevel;

        public void OnCurrencyItemClicked(ItemRuntimeData itemRuntimeData) { }
    }
}
