/*
 * Most tests here edit a balance record in place, have the item config registry reload its
 * configs, and then ask item data objects for charge times, drawn items or lists. The edit has to
 * come before the reload, and the reload before the item is queried. `ConfigureMakeupBag` and
 * `ConfigureBoxWithItemTables` keep that order for the bag and the parcel; tests that add other
 * records reload by themselves. The star tests instead start a `StarCurrencyEvent`, whose single
 * flag decides whether the next pick is a star. A few tests call the picker or a config object
 * directly and need no registry.
 */
using static RibbonRoom.ItemSetIDs;
using static Tests.ItemCodes;
using static Tests.ModelTests.TestItemSetIDs;

namespace Tests.ModelTests;

/// <summary>The code of an item consists of its set and level.</summary>
public class SpawnedItemTests : GameModelTestBase
{
    /// <summary>A set without items.</summary>
    private const int TestItemSetId = 900;
    /// <summary>
    /// Joins `TestItemSetId` and level 1 in the form set_level. A record added under this code
    /// belongs to an item object created with set 900 and level 1, so the two constants must change
    /// together.
    /// </summary>
    private const string TestBoxOrChestCode = "900_1";

    /// <summary>
    /// `GetChargeTimeMs` answers in milliseconds while `ChargeTime` is configured in seconds, so
    /// the setup divides this by 1000 and gets 3600.
    /// </summary>
    private const int OneHourMs = 3_600_000;

    /// <summary>
    /// The bag is looked up again at each use, so an assertion after a reload does not work with an
    /// object fetched before it. Level 4 must match the `_4` of the record that
    /// `ConfigureMakeupBag` edits.
    /// </summary>
    private static TapSpawnerBoardItem MakeupBag => GetItemData<TapSpawnerBoardItem>(MakeUpBag, 4);

    [Fact]
    public void ASpawnerThatUsesTheLargerOfItsTwoCapacitiesRechargesInTheConfiguredTime()
    {
        ConfigureMakeupBagThatRechargesInAnHour(bigCapacity: 10, smallCapacity: 4, usesBigCapacity: true);
        Assert.Equal(OneHourMs, MakeupBag.GetChargeTimeMs());
    }

    /// <summary>
    /// The configured hour is the time for the big capacity. A bag that holds 4 instead of 10 needs
    /// 4/10 of it: 3,600,000 * 4 / 10 = 1,440,000 ms. The expected value multiplies first, because
    /// 4 / 10 in integers would be 0.
    /// </summary>
    [Fact]
    public void ASpawnerThatUsesTheSmallerOfItsTwoCapacitiesRechargesProportionallyFaster()
    {
        ConfigureMakeupBagThatRechargesInAnHour(bigCapacity: 10, smallCapacity: 4, usesBigCapacity: false);
        Assert.Equal(OneHourMs * 4 / 10, MakeupBag.GetChargeTimeMs());
    }

    /// <summary>
    /// The capacity switch is set before `ConfigureMakeupBag` runs, because that method ends with
    /// the reload and both changes must be in place by then.
    /// </summary>
    private static void ConfigureMakeupBagThatRechargesInAnHour(int bigCapacity, int smallCapacity, bool usesBigCapacity)
    {
        Balance.ItemSetsConfigOfMainBoard.SpawnersUseBigCapacity = usesBigCapacity;
        ConfigureMakeupBag(bag =>
        {
            bag.ChargeTime = OneHourMs / 1000;
            bag.BigCapacity = bigCapacity;
            bag.SmallCapacity = smallCapacity;
        });
    }

    [Fact]
    public void ASpawnerGivesItsItemsWithTheConfiguredProbabilities()
    {
        // With independent draws, the count for 0.7 has a standard deviation of about 145 and the
        // one for 0.2 about 126. The accepted bands of 700 and 500 to either side are four to five
        // times as wide, so chance rarely fails the test. Fewer draws would need wider bands.
        const int Draws = 100_000;
        ConfigureMakeupBag(bag => bag.SpawnedItems = CreateSpawnableItems((MakeupLevel1, 0.7f), (HairLevel1, 0.2f), (MakeupLevel2, 0.1f)));
        var counts = Enumerable.Range(0, Draws).CountBy(_ => MakeupBag.PickRandomItem().ToItemInfo().ToString()).ToDictionary();
        // Exactly three codes means that no draw gave anything outside the table. It also bounds
        // the third item without a check of its own: what the other two ranges leave over is
        // between 8,800 and 11,200 draws.
        Assert.Equal(3, counts.Count);
        // The probabilities are 0.7 and 0.2.
        Assert.InRange(counts[MakeupLevel1], 0.693 * Draws, 0.707 * Draws);
        Assert.InRange(counts[HairLevel1], 0.195 * Draws, 0.205 * Draws);
    }

    /// <summary>
    /// The probabilities are added up in list order, to 0.4 and then 0.6. A roll of 0.59 lies
    /// between these sums and finds the second item, while 0.61 lies above the total and finds
    /// none. The excess of 0.01 also shows that the tolerance for rounding errors is smaller than
    /// that.
    /// </summary>
    [Fact]
    public void ARandomNumberAboveTheSumOfTheProbabilitiesGivesNoItem()
    {
        List<SpawnableItem> items = [new() { Probability = 0.4f }, new() { Probability = 0.2f }];
        Assert.Same(items[1], RandomSpawnedItemPicker.FindItemAtRoll(items, roll: 0.59f));
        Assert.Null(RandomSpawnedItemPicker.FindItemAtRoll(items, roll: 0.61f));
    }

    [Fact]
    public void ARoundingErrorInTheSumOfTheProbabilitiesIsTolerated()
    {
        // In single precision, 50 * 0.02 is a little less than 1.
        List<SpawnableItem> items = [.. Enumerable.Range(0, 50).Select(_ => new SpawnableItem { Probability = 0.02f })];
        // A roll of 1 is above the computed sum, so a strict comparison would find nothing. The
        // last entry has to take it, or a complete table would now and then give no item.
        Assert.Same(items[^1], RandomSpawnedItemPicker.FindItemAtRoll(items, roll: 1));
    }

    /// <summary>
    /// The first pick uses up the star by turning off the event's flag, the only state of the event
    /// that can change. The second pick then comes from the bag's own table.
    /// </summary>
    [Fact]
    public void ASpawnerGivesAnEventCurrencyItemOnce()
    {
        StartEventWithOneStarToSpawn();
        Assert.Equal(Stars, MakeupBag.PickRandomItem()!.Item.SetID);
        Assert.NotEqual(Stars, MakeupBag.PickRandomItem()!.Item.SetID);
    }

    /// <summary>
    /// The event asks for level 7, but the star set ends at level 5, so the pick is `64_5`. The
    /// event returns its level unlimited, which leaves the limit to the code that creates the item.
    /// </summary>
    [Fact]
    public void TheLevelOfAnEventCurrencyItemIsLimitedToTheHighestLevelOfItsSet()
    {
        const string HighestStar = "64_5";
        StartEventWithOneStarToSpawn(starLevel: 7);
        Assert.Equal(HighestStar, MakeupBag.PickRandomItem().ToItemInfo().ToString());
    }

    /// <summary>
    /// The list is read before the pick on purpose: if listing turned off the event's flag, the
    /// pick after it could not be a star.
    /// </summary>
    [Fact]
    public void ListingTheItemsOfASpawnerDoesNotUseUpItsEventCurrencyItem()
    {
        StartEventWithOneStarToSpawn();
        Assert.DoesNotContain(MakeupBag.GetSpawnableItems(), entry => entry.Item.SetID == Stars);
        Assert.Equal(Stars, MakeupBag.PickRandomItem()!.Item.SetID);
    }

    [Fact]
    public void AChestGivesAnEventCurrencyItemOnce()
    {
        StartEventWithOneStarToSpawn();
        var chest = GetItemData<ChestBoardItem>(TestItemSetIDs.WoodenChest, 1);
        // Both picks pass the same remaining count, so the different results come from the event's
        // flag and not from the chest's progress.
        Assert.Equal(Stars, chest.PickNextItem(remainingItemCount: 0)!.Item.SetID);
        Assert.NotEqual(Stars, chest.PickNextItem(remainingItemCount: 0)!.Item.SetID);
    }

    /// <summary>
    /// All calls of `TakeAllItems` share one bag, which remembers how far it is in its script, so
    /// the order of the steps matters. They take 4 + 4 + 1 + 1 = 10 items, the number in
    /// `TutorialItemsOfBag`. With the tenth item the script is finished and the bag leaves its
    /// tutorial state.
    /// </summary>
    [Fact]
    public void SpawnersGiveFixedItemsInTutorialsWithoutUsingTheirCapacity()
    {
        const int TutorialItemsOfBag = 10;
        // Starting from 0 makes the final capacity equal to the number of units added. No board
        // takes part here to subtract them again, so 10 remain, and the attempts that return no
        // item add nothing.
        var bag = new ItemEntity { CurrentCapacity = 0 };
        bag.StartSpawningTutorialItems();
        // Each of these tutorial steps stops the bag after a certain item.
        Assert.Equal([MakeupLevel1, MakeupLevel1, MakeupLevel1, MakeupLevel1], TakeAllItems(TutorialStepId.FirstSpawner));
        Assert.Equal([HairLevel1, HairLevel1, HairLevel1, HairLevel1], TakeAllItems(TutorialStepId.SpawnHairThings));
        Assert.Equal([MakeupLevel1], TakeAllItems(TutorialStepId.FirstJelly));
        Assert.Equal([HairLevel1], TakeAllItems(TutorialStepId.None));
        // Each tutorial item first adds the unit of capacity that the board subtracts for it.
        Assert.Equal(TutorialItemsOfBag, bag.CurrentCapacity);
        Assert.False(bag.SpawnsTutorialItems());

        IEnumerable<string> TakeAllItems(TutorialStepId step)
        {
            // A step without a limit, such as `None` here, counts as unlimited, so the bag gives
            // whatever is left of its script.
            var maxItemCount = TutorialStepFactory.CreateStep(step)?.MaxTutorialItemCount ?? int.MaxValue;
            // Twenty attempts are more than any of these steps allows. Once the limit is reached
            // the picks return null, which `OfType` drops. `ToList` runs the picks exactly once; a
            // lazy query would pick again whenever it is enumerated and move the script on.
            return Enumerable
                .Range(0, 20)
                .Select(_ => MakeupBag.PickNextTutorialItem(bag, maxItemCount)?.Item)
                .OfType<BoardItemData>()
                .Select(item => $"{item}")
                .ToList();
        }
    }

    /// <summary>
    /// Only the record of the first version's level 4 is edited, yet the bag of set 100010 lists
    /// its items. The hair item is also moved to the second version of its own set, from level 2 of
    /// the first to `100012_2`, with its level kept.
    /// </summary>
    [Fact]
    public void TheSecondVersionOfASpawnerUsesTheConfigOfTheFirst()
    {
        ConfigureMakeupBag(bag => bag.SpawnedItems = CreateSpawnableItems((HairLevel2, 0.5f), (CoinLevel1, 0.5f)));
        var items = GetItemData<BoardItemData>(SecondVersionMakeUpBag, 4).GetSpawnableItems()!.Select(entry => $"{entry.Item}");
        // Coins have only one version.
        Assert.Equal([$"{SecondVersionHairAndHats}_2", CoinLevel1], items);
    }

    /// <summary>
    /// A record under the second version's own code takes precedence over the one it would
    /// otherwise share. The last assertion checks the other direction: the first version's bag of
    /// level 5 does not pick up the 777.
    /// </summary>
    [Fact]
    public void TheSecondVersionOfASpawnerCanHaveItsOwnConfig()
    {
        const int CapacityOfSecondVersion = 777;
        Balance.SpawnersConfig.SpawnerConfigs.Add(
            new()
            {
                SetIDLevel = $"{SecondVersionMakeUpBag}_5",
                BigCapacity = CapacityOfSecondVersion,
                SpawnedItems = CreateSpawnableItems((MakeupLevel1, 1)),
            }
        );
        ItemConfigRegistry.Instance.ReloadConfigs();
        Assert.Equal(CapacityOfSecondVersion, GetItemData<RechargingSpawnerBoardItem>(SecondVersionMakeUpBag, 5).Config.BigCapacity);
        Assert.NotEqual(CapacityOfSecondVersion, GetItemData<RechargingSpawnerBoardItem>(MakeUpBag, 5).Config.BigCapacity);
    }

    [Fact]
    public void CoffeeOfTheHighestLevelGivesItems()
    {
        const int HighestLevel = 4;
        Assert.NotEmpty(GetItemData<PerishableSpawnerBoardItem>(Coffee, HighestLevel).GetSpawnableItems());
    }

    [Fact]
    public void ASpawnerConfigWithAnInvalidIdIsSkippedAndLogged()
    {
        const string InvalidId = "ten";
        const int CapacityInNextConfig = 31;
        // The invalid record goes to the front, so it is met before the bag's record. If it ended
        // the loading, the capacity of 31 would not arrive. The reload inside `ConfigureMakeupBag`
        // covers both changes.
        Balance.SpawnersConfig.SpawnerConfigs.Insert(0, new() { SetIDLevel = InvalidId });
        ConfigureMakeupBag(bag => bag.BigCapacity = CapacityInNextConfig);
        Assert.Equal(CapacityInNextConfig, MakeupBag.Config.BigCapacity);
        Assert.Contains(Engine.LogMessages, message => message.Contains($"'{InvalidId}' is skipped"));
    }

    /// <summary>
    /// One code cannot be parsed and the other is well formed but names a set that does not exist;
    /// both are dropped. The rest is divided by its sum of 0.4, so 0.3 becomes 0.75 and 0.1 becomes
    /// 0.25. The comparison is exact, which is why the expected values are computed in single
    /// precision too.
    /// </summary>
    [Fact]
    public void UnknownItemsOfASpawnerAreSkippedAndTheOthersShareTheirProbability()
    {
        const string InvalidCode = "not an item",
            UnknownItemCode = "999_1";
        ConfigureMakeupBag(bag =>
            bag.SpawnedItems = CreateSpawnableItems((MakeupLevel1, 0.3f), (InvalidCode, 0.2f), (UnknownItemCode, 0.4f), (HairLevel1, 0.1f))
        );
        var items = MakeupBag.GetSpawnableItems().Select(entry => ($"{entry.Item}", entry.Probability));
        const float SumOfKnownItems = 0.3f + 0.1f;
        Assert.Equal([(MakeupLevel1, 0.3f / SumOfKnownItems), (HairLevel1, 0.1f / SumOfKnownItems)], items);
    }

    [Fact]
    public void ASpawnerThatIsMissingInTheRemoteConfigKeepsItsBuiltInConfig()
    {
        var capacity = MakeupBag.Config.BigCapacity;
        // The delivered balance is built from the current one, with an empty spawner section in
        // place of the real one. A missing record must therefore fall back to the built-in config
        // instead of leaving the bag without one.
        ItemConfigRegistry.Instance.Initialize(new() { BalanceValues = new(Balance) { SpawnersConfig = new() } });
        Assert.Equal(capacity, MakeupBag.Config.BigCapacity);
    }

    /// <summary>
    /// The position in the order follows from the number of items that remain: 2 stands for the
    /// first item, 1 for the second and 0 for the third.
    /// </summary>
    [Fact]
    public void TheSewingDiscoveryBoxGivesItsItemsInAFixedOrder()
    {
        var box = GetItemData<PerishableSpawnerBoardItem>(SewingDiscoveryBox, 1);
        Assert.Equal(SewingBoxLevel4, TakeItemFromBox(box, remainingItemCount: 2));
        Assert.Equal(SewingMachineLevel1, TakeItemFromBox(box, remainingItemCount: 1));
        Assert.Equal(SewingBoxLevel4, TakeItemFromBox(box, remainingItemCount: 0));
    }

    /// <summary>
    /// Each table holds one item with probability 1, so the result shows which table was used. The
    /// first item comes from table 1 and the second from table 2; the third would need a table 3,
    /// so table 2 is used again.
    /// </summary>
    [Fact]
    public void ABoxUsesItsItemTablesInOrderAndRepeatsTheLastTable()
    {
        var box = ConfigureBoxWithItemTables(SportswearLevel2, MakeupLevel3);
        Assert.Equal(SportswearLevel2, TakeItemFromBox(box, remainingItemCount: 3));
        Assert.Equal(MakeupLevel3, TakeItemFromBox(box, remainingItemCount: 2));
        Assert.Equal(MakeupLevel3, TakeItemFromBox(box, remainingItemCount: 1));
    }

    /// <summary>
    /// The tables name the first version of makeup, and the box converts it when it gives the item.
    /// Sportswear keeps its first version at level 15, so the conversion is decided for each chain
    /// separately. The level must be set before the chains are created, or they would be built for
    /// the old level.
    /// </summary>
    [Fact]
    public void ABoxGivesTheSecondVersionOfAnItemToPlayersWhoHaveReachedThatVersion()
    {
        const int FirstPlayerLevelWithSecondVersionOfMakeup = 15;
        User.Level = FirstPlayerLevelWithSecondVersionOfMakeup;
        // The version of an item is decided when the item chains are created.
        CreateItemChains();
        var box = ConfigureBoxWithItemTables(SportswearLevel2, MakeupLevel3);
        Assert.Equal(SportswearLevel2, TakeItemFromBox(box, remainingItemCount: 3));
        Assert.Equal($"{SecondVersionMakeUp}_3", TakeItemFromBox(box, remainingItemCount: 2));
        Assert.Equal($"{SecondVersionMakeUp}_3", TakeItemFromBox(box, remainingItemCount: 1));
    }

    /// <summary>The box takes its first item from the first table, and all others from the second.</summary>
    private static PerishableSpawnerBoardItem ConfigureBoxWithItemTables(string onlyItemOfFirstTable, string onlyItemOfSecondTable)
    {
        // The parcel's record must already exist in the balance; `Find` returns null otherwise and
        // the next line fails. The record is edited in place, so the reload has to follow before
        // the box is fetched.
        var config = Balance.ChestsConfig.PerishableConfigs.Find(candidate => candidate.SetIDLevel == $"{ItemSetIDs.BeautyParcel}_1")!;
        config.UseIndexedSpawn = true;
        config.IndexedSpawnedItems =
        [
            new() { Index = 1, ItemList = CreateSpawnableItems((onlyItemOfFirstTable, 1)) },
            new() { Index = 2, ItemList = CreateSpawnableItems((onlyItemOfSecondTable, 1)) },
        ];
        ItemConfigRegistry.Instance.ReloadConfigs();
        return GetItemData<PerishableSpawnerBoardItem>(ItemSetIDs.BeautyParcel, 1);
    }

    /// <summary>The chest contains makeup from player level 5 on, and a hair item from level 10 on.</summary>
    [Theory]
    [InlineData(4, "")]
    [InlineData(5, MakeupLevel2)]
    [InlineData(9, MakeupLevel2)]
    [InlineData(10, HairLevel3)]
    public void TheContentsOfAChestCanDependOnThePlayerLevel(int playerLevel, string contents)
    {
        User.Level = playerLevel;
        ChestConfig config = new() { SetIDLevel = TestBoxOrChestCode };
        // The thresholds are out of order, so the chest cannot rely on the order of the list: it
        // has to find the highest threshold that the player has reached. At level 9 that is 5, not
        // 10. At level 4 only the entry with threshold 0 is reached, and the expected result is
        // empty, so such an entry gives no items.
        foreach (var (fromLevel, item) in new[] { (10, HairLevel3), (5, MakeupLevel2), (20, SportswearLevel2), (0, SportsGearLevel2) })
            config.LevelBasedChestSpawnList.Add(new() { LevelThreshold = fromLevel, SpawnedItems = CreateSpawnableItems((item, 1)) });
        Balance.ChestsConfig.LevelBasedChestConfigs.Add(config);
        ItemConfigRegistry.Instance.ReloadConfigs();
        var chest = new PlayerLevelBasedChestBoardItem { SetID = TestItemSetId, Level = 1 };
        Assert.Equal(contents, string.Join(' ', chest.GetSpawnableItems().Select(entry => $"{entry.Item}")));
        // Without contents the pick returns null, which the interpolation turns into an empty
        // string. The same expected text thus serves for the list and for the pick.
        Assert.Equal(contents, $"{chest.PickNextItem(remainingItemCount: 0)?.Item}");
    }

    /// <summary>
    /// A bucket includes its `MaxLevel`: level 5 still uses the first one and level 6 moves on to
    /// the second. The config is asked directly, so neither the balance nor a reload is involved.
    /// </summary>
    [Theory]
    [InlineData(5, MakeupLevel2)]
    [InlineData(6, MakeupLevel3)]
    [InlineData(10, MakeupLevel3)] // The last choices stay for all higher levels.
    public void TheChoicesOfAPickBoxDependOnThePlayerLevel(int playerLevel, string expectedChoices)
    {
        var box = new PickBoxConfig
        {
            LevelBuckets =
            [
                new() { MaxLevel = 5, SpawnedItems1 = CreateSpawnableItems((MakeupLevel2, 1)) },
                new() { MaxLevel = 9, SpawnedItems1 = CreateSpawnableItems((MakeupLevel3, 1)) },
            ],
        };
        Assert.Equal(expectedChoices, box.GetPossibleItemsOfEachChoice(playerLevel)[0]![0].SetIDLevel);
    }

    /// <summary>
    /// The first table leaves only sportswear, so the second must skip it and offer sports gear.
    /// Both have the same probability there, so a box that ignored earlier choices would be wrong
    /// in about half of the rounds; twenty rounds make it very unlikely that this goes unnoticed.
    /// </summary>
    [Fact]
    public void APickBoxNeverOffersTwoItemsOfTheSameSet()
    {
        Balance.ChestsConfig.PickBoxConfigs.Add(
            new()
            {
                SetIDLevel = TestBoxOrChestCode,
                SpawnedItems1 = CreateSpawnableItems((SportswearLevel2, 1)),
                SpawnedItems2 = CreateSpawnableItems((SportswearLevel2, 1), (SportsGearLevel2, 1)),
                SpawnedItems3 = CreateSpawnableItems((SportsGearLevel2, 1), (SportswearLevel2, 1)),
            }
        );
        ItemConfigRegistry.Instance.ReloadConfigs();
        var box = new PickBoxBoardItem { SetID = TestItemSetId, Level = 1 };
        // The third table has only sets that are offered already, so the box offers its fallback item, makeup.
        for (int i = 0; i < 20; i++)
            Assert.Equal([SportswearLevel2, SportsGearLevel2, MakeupLevel1], box.PickRandomOptions().Select(entry => $"{entry.Item}"));
    }

    /// <summary>
    /// The fixed order comes from the box's own config and is passed along with each pick. A pick
    /// that gives nothing makes the test fail here with an exception.
    /// </summary>
    private static string TakeItemFromBox(PerishableSpawnerBoardItem box, int remainingItemCount) =>
        $"{box.PickNextItem(remainingItemCount, box.Config.GetItemsInFixedOrder())!.Item}";

    /// <summary>
    /// The callback edits the live record of the bag's level 4, which must exist, and the reload
    /// afterwards makes the change visible to items.
    /// </summary>
    private static void ConfigureMakeupBag(Action<SpawnerConfig> changeConfig)
    {
        changeConfig(Balance.SpawnersConfig.SpawnerConfigs.Find(config => config.SetIDLevel == $"{MakeUpBag}_4")!);
        ItemConfigRegistry.Instance.ReloadConfigs();
    }

    /// <summary>The makeup bag or the wooden chest gives one star instead of its next item.</summary>
    private static void StartEventWithOneStarToSpawn(int starLevel = 1) =>
        FeatureManager.StartHandler(new StarCurrencyEvent(starLevel) { ID = FeatureIDs.HatTrick });

    private sealed class StarCurrencyEvent(int starLevel) : TestFeatureHandler, IEventWithSpawnedCurrency, IEventWithCurrencyItems
    {
        /// <summary>
        /// Starts as true, so a star is due at the first pick. Nothing in this class sets it back,
        /// so each started event is good for one star.
        /// </summary>
        private bool _isCurrencyReadyToSpawn = true;

        public List<int> ItemSetIdsOfSpawnersWithCountedTaps => [MakeUpBag, TestItemSetIDs.WoodenChest];

        public void OnSpawnerTapped(SpawnerTap tap) { }

        public bool IsCurrencyReadyToSpawn() => _isCurrencyReadyToSpawn;

        public void SetCurrencyReadyToSpawn(bool isReady) => _isCurrencyReadyToSpawn = isReady;

        public int GetLevelOfNextCurrencyItem() => starLevel;

        public int GetCurrencyItemSetId() => Stars;

        /// <summary>
        /// Goes through the board's current chain version instead of building a set, so the board
        /// must know the star set.
        /// </summary>
        public BoardItemSetData GetCurrencyItemSet() => Board.GetItemSetInCurrentChainVersion(Stars)!;

        public int GetPointValueOfCurrencyItem(int itemLevel) => itemLevel;

        public void OnCurrencyItemClicked(ItemEntity item) { }
    }
}
