using static RibbonRoom.ItemSetIDs;
using static Tests.ModelTests.OtherItemSetIDs;

namespace Tests.ModelTests;

/// <summary>Which items the spawners, boxes and chests give. Items have codes of set and level, such as "11_3" for the lipstick.</summary>
public class SpawnedItemTests : ModelBench
{
    private const string EyePencil = "11_1",
        BlushBrush = "11_2",
        Lipstick = "11_3",
        Hairpin = "12_1",
        HairBow = "12_2",
        Comb = "12_3",
        SportsSocks = "21_2",
        SkippingRope = "22_2",
        Coin = "63_1";

    /// <summary>A set without items, for boxes and chests that only a test uses.</summary>
    private const int TestSet = 900;
    private const string TestBox = "900_1";

    private static BoardItemTapSpawner MakeupBag => GetItemData<BoardItemTapSpawner>(MakeUpBag, 4);

    [Theory]
    [InlineData(true, 3600)]
    [InlineData(false, 3600 * 4 / 10)]
    public void ASpawnerWithSmallCapacityChargesInAProportionalTime(bool useBigCapacity, int expectedSeconds)
    {
        Balance.BalanceItemSetConfig.SpawnersUseBigCapacity = useBigCapacity;
        ConfigureMakeupBag(bag => (bag.ChargeTime, bag.BigCapacity, bag.SmallCapacity) = (3600, 10, 4));
        Assert.Equal(expectedSeconds * 1000L, MakeupBag.GetChargeTimeMs());
    }

    [Fact]
    public void ASpawnerGivesItsItemsWithTheConfiguredProbabilities()
    {
        const int Draws = 100_000;
        ConfigureMakeupBag(bag => bag.SpawnedItems = CreateSpawnTable((EyePencil, 0.7f), (Hairpin, 0.2f), (BlushBrush, 0.1f)));
        var counts = Enumerable.Range(0, Draws).CountBy(_ => MakeupBag.PickRandomItem().ToItemInfo().ToString()).ToDictionary();
        Assert.Equal(3, counts.Count);
        Assert.InRange(counts[EyePencil], 0.693 * Draws, 0.707 * Draws);
        Assert.InRange(counts[Hairpin], 0.195 * Draws, 0.205 * Draws);
    }

    [Fact]
    public void ARollAboveTheSumOfTheProbabilitiesGivesNothing()
    {
        List<SpawnedItem> items = [new() { Probability = 0.4f }, new() { Probability = 0.2f }];
        Assert.Same(items[1], SpawnTable.FindItemAtRoll(items, roll: 0.59f));
        Assert.Null(SpawnTable.FindItemAtRoll(items, roll: 0.61f));
    }

    [Fact]
    public void ARoundingErrorInTheSumOfTheProbabilitiesIsTolerated()
    {
        // In single precision, 50 * 0.02 is a little less than 1.
        List<SpawnedItem> items = [.. Enumerable.Range(0, 50).Select(_ => new SpawnedItem { Probability = 0.02f })];
        Assert.Same(items[^1], SpawnTable.FindItemAtRoll(items, roll: 1));
    }

    [Fact]
    public void ASpawnerGivesTheEventCurrencyOnce()
    {
        FeatureHandlers.StartHandler(new StarEvent { ID = FeatureIDs.HatTrick });
        Assert.Equal(Stars, MakeupBag.PickRandomItem()!.itemData.SetID);
        Assert.NotEqual(Stars, MakeupBag.PickRandomItem()!.itemData.SetID);
    }

    [Fact]
    public void TheEventCurrencyHasAtMostTheHighestLevelOfItsSet()
    {
        const string HighestStar = "64_5";
        // The event lets the spawner give a star of level 7.
        FeatureHandlers.StartHandler(new StarEvent { ID = FeatureIDs.HatTrick });
        Assert.Equal(HighestStar, MakeupBag.PickRandomItem().ToItemInfo().ToString());
    }

    [Fact]
    public void ListingTheItemsOfASpawnerDoesNotUseUpTheEventCurrency()
    {
        FeatureHandlers.StartHandler(new StarEvent { ID = FeatureIDs.HatTrick });
        Assert.DoesNotContain(MakeupBag.GetSpawnedItems(), entry => entry.itemData.SetID == Stars);
        Assert.Equal(Stars, MakeupBag.PickRandomItem()!.itemData.SetID);
    }

    [Fact]
    public void AChestGivesTheEventCurrencyOnce()
    {
        FeatureHandlers.StartHandler(new StarEvent { ID = FeatureIDs.HatTrick });
        var chest = GetItemData<BoardItemChestSpawner>(WoodenChest, 1);
        Assert.Equal(Stars, chest.TakeNextItem(0)!.itemData.SetID);
        Assert.NotEqual(Stars, chest.TakeNextItem(0)!.itemData.SetID);
    }

    [Fact]
    public void TutorialStepsGiveScriptedItemsThatUseNoCapacity()
    {
        var bag = new ItemEntity();
        bag.ActivateTutorialState();
        Assert.Equal([EyePencil, EyePencil, EyePencil, EyePencil], TakeAllItems(TutorialStepId.FirstSpawner));
        Assert.Equal([Hairpin, Hairpin, Hairpin, Hairpin], TakeAllItems(TutorialStepId.SpawnHairThings));
        Assert.Equal([EyePencil], TakeAllItems(TutorialStepId.FirstJelly));
        Assert.Equal([Hairpin], TakeAllItems(TutorialStepId.None));
        Assert.Equal(10, bag.CurrentCapacity);
        Assert.False(bag.IsInTutorialState());

        IEnumerable<string> TakeAllItems(TutorialStepId step) =>
            Enumerable
                .Range(0, 20)
                .Select(_ => MakeupBag.TakeTutorialItem(bag, step)?.itemData)
                .OfType<BoardItemData>()
                .Select(item => $"{item}")
                .ToList();
    }

    [Fact]
    public void TheSecondGenerationOfASpawnerUsesTheConfigOfTheFirst()
    {
        ConfigureMakeupBag(bag => bag.SpawnedItems = CreateSpawnTable((HairBow, 0.5f), (Coin, 0.5f)));
        var items = GetItemData<BoardItemData>(SecondMakeUpBag, 4).GetSpawnedItems()!.Select(entry => $"{entry.itemData}");
        Assert.Equal([$"{SecondHairAndHats}_2", Coin], items);
    }

    [Fact]
    public void TheSecondGenerationOfASpawnerCanHaveItsOwnConfig()
    {
        Balance.BalanceSpawnerConfig.SpawnerConfigs.Add(
            new()
            {
                SetIDLevel = $"{SecondMakeUpBag}_5",
                BigCapacity = 777,
                SpawnedItems = CreateSpawnTable((EyePencil, 1)),
            }
        );
        ItemConfigRegistry.Instance.ReloadConfigs();
        Assert.Equal(777, GetItemData<BoardItemSpawnerData>(SecondMakeUpBag, 5).Config.BigCapacity);
        Assert.NotEqual(777, GetItemData<BoardItemSpawnerData>(MakeUpBag, 5).Config.BigCapacity);
    }

    [Fact]
    public void TheTopLevelOfCoffeeGivesItemsAlthoughCoffeeIsAProduct()
    {
        const int Coffee = 51;
        Assert.NotEmpty(GetItemData<BoardItemPerishableSpawner>(Coffee, 4).GetSpawnedItems());
    }

    [Fact]
    public void ASpawnerConfigWithAnInvalidIdIsSkippedAndLogged()
    {
        Balance.BalanceSpawnerConfig.SpawnerConfigs.Insert(0, new() { SetIDLevel = "ten" });
        ConfigureMakeupBag(bag => bag.BigCapacity = 31);
        Assert.Equal(31, MakeupBag.Config.BigCapacity);
        Assert.Contains(Engine.LogMessages, message => message.Contains("'ten' is skipped"));
    }

    [Fact]
    public void UnknownItemsOfASpawnerAreSkippedAndTheOthersShareTheirProbability()
    {
        ConfigureMakeupBag(bag =>
            bag.SpawnedItems = CreateSpawnTable((EyePencil, 0.3f), ("not an item", 0.2f), ("999_1", 0.4f), (Hairpin, 0.1f))
        );
        var items = MakeupBag.GetSpawnedItems().Select(entry => ($"{entry.itemData}", entry.Probability));
        Assert.Equal([(EyePencil, 0.3f / 0.4f), (Hairpin, 0.1f / 0.4f)], items);
    }

    [Fact]
    public void ASpawnerThatARemoteConfigLeavesOutKeepsItsBuiltInConfig()
    {
        var capacity = MakeupBag.Config.BigCapacity;
        ItemConfigRegistry.Instance.Initialize(new() { BalanceValues = new(Balance) { BalanceSpawnerConfig = new() } });
        Assert.Equal(capacity, MakeupBag.Config.BigCapacity);
    }

    [Fact]
    public void TheSewingDiscoveryBoxGivesItsItemsInAFixedOrder()
    {
        const string SewingBox = "80_4",
            SewingMachine = "85_1";
        var box = GetItemData<BoardItemPerishableSpawner>(SewingDiscoveryBox, 1);
        Assert.Equal(SewingBox, TakeItem(box, remainingItems: 2));
        Assert.Equal(SewingMachine, TakeItem(box, remainingItems: 1));
        Assert.Equal(SewingBox, TakeItem(box, remainingItems: 0));
    }

    [Fact]
    public void ABoxCanHaveADifferentItemTableForEachUseAndTheLastOneRepeats()
    {
        var config = Balance.BalanceChestConfig.PerishableConfigs.Find(candidate => candidate.SetIDLevel == $"{BeautyParcel}_1")!;
        config.UseIndexedSpawn = true;
        config.IndexedSpawnedItems =
        [
            new() { Index = 1, ItemList = CreateSpawnTable((SportsSocks, 1)) },
            new() { Index = 2, ItemList = CreateSpawnTable((Lipstick, 1)) },
        ];
        // From player level 15 on, the lipstick is one of the second generation.
        User.Level = 15;
        CreateItemChains();
        ItemConfigRegistry.Instance.ReloadConfigs();

        var box = GetItemData<BoardItemPerishableSpawner>(BeautyParcel, 1);
        Assert.Equal(SportsSocks, TakeItem(box, remainingItems: 3));
        Assert.Equal($"{SecondMakeUp}_3", TakeItem(box, remainingItems: 2));
        Assert.Equal($"{SecondMakeUp}_3", TakeItem(box, remainingItems: 1));
    }

    [Theory]
    [InlineData(4, "")]
    [InlineData(5, BlushBrush)]
    [InlineData(9, BlushBrush)]
    [InlineData(10, Comb)]
    public void TheContentsOfAChestCanDependOnThePlayerLevel(int playerLevel, string contents)
    {
        User.Level = playerLevel;
        ChestConfig config = new() { SetIDLevel = TestBox };
        foreach (var (fromLevel, item) in new[] { (10, Comb), (5, BlushBrush), (20, "21_1"), (0, "22_1") })
            config.LevelBasedChestSpawnList.Add(new() { LevelThreshold = fromLevel, SpawnedItems = CreateSpawnTable((item, 1)) });
        Balance.BalanceChestConfig.LevelBasedChestConfigs.Add(config);
        ItemConfigRegistry.Instance.ReloadConfigs();
        var chest = new LevelBasedChestSpawner { SetID = TestSet, Level = 1 };
        Assert.Equal(contents, string.Join(' ', chest.GetSpawnedItems().Select(entry => $"{entry.itemData}")));
        Assert.Equal(contents, $"{chest.TakeNextItem(0)?.itemData}");
    }

    [Theory]
    [InlineData(5, BlushBrush)]
    [InlineData(6, Lipstick)]
    [InlineData(10, Lipstick)]
    public void TheChoicesOfAPickBoxDependOnThePlayerLevel(int playerLevel, string choice)
    {
        var box = new PickBoxConfig
        {
            LevelBuckets =
            [
                new() { MaxLevel = 5, SpawnedItems1 = CreateSpawnTable((BlushBrush, 1)) },
                new() { MaxLevel = 9, SpawnedItems1 = CreateSpawnTable((Lipstick, 1)) },
            ],
        };
        Assert.Equal(choice, box.GetChoices(playerLevel)[0]![0].SetIDLevel);
    }

    [Fact]
    public void APickBoxNeverOffersTwoItemsOfTheSameSet()
    {
        Balance.BalanceChestConfig.PickBoxConfigs.Add(
            new()
            {
                SetIDLevel = TestBox,
                SpawnedItems1 = CreateSpawnTable((SportsSocks, 1)),
                SpawnedItems2 = CreateSpawnTable((SportsSocks, 1), (SkippingRope, 1)),
                SpawnedItems3 = CreateSpawnTable((SkippingRope, 1), (SportsSocks, 1)),
            }
        );
        ItemConfigRegistry.Instance.ReloadConfigs();
        var box = new BoardItemPickBox { SetID = TestSet, Level = 1 };
        // The third table has only sets that are offered already, so the eye pencil replaces it.
        for (int i = 0; i < 20; i++)
            Assert.Equal([SportsSocks, SkippingRope, EyePencil], box.PickRandomOptions().Select(entry => $"{entry.itemData}"));
    }

    private static string TakeItem(BoardItemPerishableSpawner box, int remainingItems) =>
        $"{box.TakeNextItem(remainingItems, box.Config.GetContents())!.itemData}";

    private static void ConfigureMakeupBag(Action<SpawnerConfig> change)
    {
        change(Balance.BalanceSpawnerConfig.SpawnerConfigs.Find(config => config.SetIDLevel == $"{MakeUpBag}_4")!);
        ItemConfigRegistry.Instance.ReloadConfigs();
    }

    /// <summary>An event that lets spawners and the wooden chest give one star of level 7.</summary>
    private sealed class StarEvent : RunningFeature, ISpawnedCurrencyHandler, IItemCurrencyHandler
    {
        private bool _isReady = true;

        public List<int> EligibleSpawnerSetIds => [MakeUpBag, WoodenChest];

        public void OnSpawnerTapped(SpawnerTap tap) { }

        public bool IsCurrencyReadyForSpawn() => _isReady;

        public void SetCurrencyReadyForSpawn(bool isReady) => _isReady = isReady;

        public int GetCurrencySpawnLevel() => 7;

        public int GetCurrencyItemSetId() => Stars;

        public BoardItemSetData GetCurrencyItemSet() => Board.GetBoardItemSet(Stars)!;

        public int GetPointsOfCurrencyItem(int itemLevel) => itemLevel;

        public void OnCurrencyItemClicked(ItemRuntimeData itemRuntimeData) { }
    }
}
