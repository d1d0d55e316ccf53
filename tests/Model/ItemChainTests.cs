using static RibbonRoom.ItemSetIDs;
using static Tests.ModelTests.TestItemSetIDs;

namespace Tests.ModelTests;

/// <summary>
/// An item chain is a series of versions that replace each other as the player's level rises. Each version consists of a spawner and
/// the items that it gives.
/// </summary>
public class ItemChainTests : GameModelTestBase
{
    private const int PlayerLevelWhenMakeupIsArchived = 15,
        PlayerLevelWhenSportsItemsAreArchived = 19;

    /// <summary>An archived id is 1,000,000 + 1000 * the version + the id of the first version's set.</summary>
    [Theory]
    [InlineData(1_000_000 + 999, 999, 999)]
    [InlineData(1_000_000 + 1000, 100_000, 0)] // The second version has the id 100,000 + the id of the first.
    [InlineData(1_000_000 + 5000 + 12, 104_000 + 12, 12)] // Each later version adds 1000.
    public void TheIdOfAnArchivedSetContainsTheIdsOfTheOriginalSetAndItsFirstVersion(int id, int set, int setOfFirstVersion)
    {
        Assert.Equal(set, ItemChainManager.GetUnarchivedSetId(id));
        Assert.Equal(setOfFirstVersion, ItemChainManager.GetSetIdInFirstChainVersion(id));
    }

    [Theory]
    [InlineData(-1, -1)]
    [InlineData(1000, 0)]
    [InlineData(5012, 5012)] // A set of the first version.
    [InlineData(101_012, 12)] // The third version of set 12.
    public void ASetIdThatIsNotArchivedIsReturnedUnchanged(int id, int setOfFirstVersion)
    {
        Assert.Equal(id, ItemChainManager.GetUnarchivedSetId(id));
        Assert.Equal(setOfFirstVersion, ItemChainManager.GetSetIdInFirstChainVersion(id));
    }

    [Fact]
    public void WithVariantItemsTwoGiftsOfLevelFourMergeToLevelFive()
    {
        CreateItemChainsIncludingGifts(useVariantItems: true);
        Assert.IsType<PerishableSpawnerBoardItem>(Board.GetItemInCurrentChainVersion(Gifts, 5));
        Assert.Equal($"{Gifts}_5", $"{Board.GetMergeResult(Gifts, 4)}");
    }

    [Fact]
    public void WithoutVariantItemsFourIsTheTopLevelOfGifts()
    {
        CreateItemChainsIncludingGifts(useVariantItems: false);
        Assert.IsType<PerishableSpawnerBoardItem>(Board.GetItemInCurrentChainVersion(Gifts, 4));
        Assert.Equal("", $"{Board.GetMergeResult(Gifts, 4)}");
    }

    private static void CreateItemChainsIncludingGifts(bool useVariantItems)
    {
        Balance.ShownBoardItemSetsConfig.UseVariantItemDictionary = useVariantItems;
        User.Level = 10;
        CreateItemChains();
    }

    [Fact]
    public void ArchivingAnItemChainArchivesOnlyItsOwnItems()
    {
        var makeup = PutItemOnBoard(0, MakeUp, 3);
        var soap = PutItemOnBoard(1, BathTime, 2);
        var storedBag = ItemEntityFactory.Create(new(MakeUpBag, 4), "DP");
        Player.Inventory.AddToInventory(storedBag);
        User.AddWonItem(SportsGear, 1, "gift");

        ReachPlayerLevelAndArchiveChains(PlayerLevelWhenMakeupIsArchived);
        Assert.Equal(ArchivedMakeUp, makeup.SetID);
        Assert.Equal(ArchivedMakeUpBag, Player.Inventory.InventoryItems[0].SetID);
        Assert.Equal(BathTime, soap.SetID);
        Assert.Equal([$"{SportsGear}_1"], GetItemCodesInRewardsArea());

        // The won item belongs to the next chain, which is archived only at this level.
        ReachPlayerLevelAndArchiveChains(PlayerLevelWhenSportsItemsAreArchived);
        Assert.Equal([$"{ArchivedSportsGear}_1"], GetItemCodesInRewardsArea());
    }

    [Fact]
    public void ArchivingAnItemChainActivatesItsSecondVersion()
    {
        Assert.Equal(MakeUp, ItemChainManager.GetSetIdInCurrentChainVersion(MakeUp));
        var oldLipstick = PutItemOnBoard(0, MakeUp, 3);

        ReachPlayerLevelAndArchiveChains(PlayerLevelWhenMakeupIsArchived);
        User.AddWonItem(HairAndHats, 2, "gift");
        Assert.Equal([$"{SecondVersionHairAndHats}_2"], GetItemCodesInRewardsArea());
        Assert.Equal($"{SecondVersionMakeUp}_3", $"{Board.GetItemInCurrentChainVersion(MakeUp, 3)}");
        Assert.All(GetItemData<BoardItemData>(BeautyParcel, 1).GetSpawnableItems()!, entry =>
            Assert.InRange(entry.Item.SetID, SecondVersionMakeUp, SecondVersionHairAndHats)
        );

        Assert.Equal(1, Player.GetUncoveredBoardItemCount(3, MakeUp));
        Assert.Equal($"{MakeUp}_3", $"{Board.GetItemDataWithExactSetId(oldLipstick.ToItemInfo())}");
    }

    /// <summary>
    /// The shelf takes only a spawner of level 8, which is merged from two of level 7. The trade leaves the player the spawners that are
    /// needed for one of level 8.
    /// </summary>
    [Fact]
    public void TradingInAnItemChainKeepsOnlySpawnersNeededForOneOnTheShelf()
    {
        AddMakeupBagsAndArchiveThem(bagLevelsInInventory: [6, 7, 3], levelsOfWonBags: [7, 2]);
        ItemChainManager.RemoveStoredSurplusSpawnersAndFindThoseOnBoard([], ArchivedMakeUpBag);
        AssertRemainingSpawnerLevels(levelsInInventory: [7], levelsOfWonSpawners: [7]);
    }

    [Fact]
    public void TradingInAnItemChainKeepsAllSpawnersIfTheyAreTooFewToMergeOneForTheShelf()
    {
        AddMakeupBagsAndArchiveThem(bagLevelsInInventory: [5, 1], levelsOfWonBags: [3, 2]);
        ItemChainManager.RemoveStoredSurplusSpawnersAndFindThoseOnBoard([], ArchivedMakeUpBag);
        AssertRemainingSpawnerLevels(levelsInInventory: [5, 1], levelsOfWonSpawners: [3, 2]);
    }

    [Fact]
    public void TradingInAnItemChainRemovesAllSpawnersIfOneIsOnTheShelf()
    {
        AddMakeupBagsAndArchiveThem(bagLevelsInInventory: [6, 7, 3], levelsOfWonBags: [7, 2]);
        Assert.True(TryPutSpawnerOnShelf(ArchivedMakeUpBag));
        ItemChainManager.RemoveStoredSurplusSpawnersAndFindThoseOnBoard([], ArchivedMakeUpBag);
        AssertRemainingSpawnerLevels(levelsInInventory: [], levelsOfWonSpawners: []);
    }

    private static void AddMakeupBagsAndArchiveThem(int[] bagLevelsInInventory, int[] levelsOfWonBags)
    {
        foreach (int level in bagLevelsInInventory)
            Player.Inventory.AddToInventory(ItemEntityFactory.Create(new(MakeUpBag, level), "DP"));
        foreach (int level in levelsOfWonBags)
            User.AddWonItem(MakeUpBag, level, "gift");
        ReachPlayerLevelAndArchiveChains(PlayerLevelWhenMakeupIsArchived);
    }

    private static void AssertRemainingSpawnerLevels(int[] levelsInInventory, int[] levelsOfWonSpawners)
    {
        Assert.Equal(levelsInInventory, Player.Inventory.InventoryItems.Select(item => item.Level));
        Assert.Equal(levelsOfWonSpawners, User.ActiveRewards.Select(reward => reward.Level));
    }

    /// <summary>The new hair things have no price of their own, so they are sold at the price of the old ones.</summary>
    [Fact]
    public void HotSalesOfferOnlyTheActiveVersionOfAnItem()
    {
        ReachPlayerLevelAndArchiveChains(PlayerLevelWhenMakeupIsArchived);
        const int PriceOfNewMakeup = 8,
            PriceOfOldHair = 5;
        (int Set, int Gems)[] prices = [(MakeUp, 3), (SecondVersionMakeUp, PriceOfNewMakeup), (HairAndHats, PriceOfOldHair)];
        var catalogue = new HotSalesCatalogue(
            new()
            {
                CatalogueSetList =
                [
                    .. prices.Select(price => new HotSalesCatalogueConfig.BoardItemSetConfig
                    {
                        ItemSetID = price.Set,
                        Items = [new() { SetIDLevel = $"{price.Set}_4", GemCost = price.Gems }],
                    }),
                ],
            }
        );
        Assert.Equal(
            [($"{SecondVersionMakeUp}_4", PriceOfNewMakeup), ($"{SecondVersionHairAndHats}_4", PriceOfOldHair)],
            catalogue.GetProductsByItemSet().SelectMany(set => set.Items).Select(item => ($"{item.ItemInfo}", item.GemCost))
        );
    }

    [Fact]
    public void TheLastSpawnerOfAChainCannotBeSold()
    {
        PutItemOnBoard(0, MakeUpBag, 6);
        // The spawner on the shelf belongs to another chain.
        Assert.True(TryPutSpawnerOnShelf(SportsBag));
        Assert.False(ItemChainManager.CanSellSpawner(MakeUpBag, 6));
    }

    [Fact]
    public void AnArchivedSpawnerCanBeSoldOnceNoTaskRequiresItsProducts()
    {
        PutItemOnBoard(0, MakeUpBag, 6);
        User.Level = PlayerLevelWhenMakeupIsArchived;
        var taskForOldHairThings = new CustomerTask { Goals = [new(HairAndHats, 5, 1)], BoardTaskType = BoardTaskType.Sweeper };
        Player.BoardTask.ActiveTasks.Add(taskForOldHairThings);
        ReachPlayerLevelAndArchiveChains(PlayerLevelWhenMakeupIsArchived);
        // Without a spawner of the new version, the player would not be allowed to sell the old one.
        PutItemOnBoard(1, SecondVersionMakeUpBag, 5);

        Assert.False(ItemChainManager.CanSellSpawner(ArchivedMakeUpBag, 6));
        Player.BoardTask.ActiveTasks.Remove(taskForOldHairThings);
        Assert.True(ItemChainManager.CanSellSpawner(ArchivedMakeUpBag, 6));
    }

    [Fact]
    public void TheLastSpawnerOfTheSecondVersionCannotBeSoldEvenIfThePlayerHasAnArchivedOne()
    {
        PutItemOnBoard(0, MakeUpBag, 6);
        ReachPlayerLevelAndArchiveChains(PlayerLevelWhenMakeupIsArchived);
        PutItemOnBoard(1, SecondVersionMakeUpBag, 5);
        Assert.False(ItemChainManager.CanSellSpawner(SecondVersionMakeUpBag, 5));
    }

    [Fact]
    public void StartingTheGameArchivesItemsWhoseArchiveLevelThePlayerHasPassed()
    {
        PutItemOnBoard(0, MakeUpBag, 4);
        PutItemOnBoard(1, Sportswear, 2);
        User.AddWonItem(HairAndHats, 3, "gift");
        User.Level = PlayerLevelWhenSportsItemsAreArchived;
        RestartGame();

        var itemsOnBoard = Player.Positions.Take(2).Select(position => $"{position.Item}");
        Assert.Equal([$"{ArchivedMakeUpBag}_4", $"{ArchivedSportswear}_2"], itemsOnBoard);
        Assert.Equal([$"{ArchivedHairAndHats}_3"], GetItemCodesInRewardsArea());
        // From now on, the player is guaranteed the new bags instead of the old ones.
        Assert.Equal(
            [SecondVersionMakeUpBag, SecondVersionSportsBag, Bathroom, WishingTree, SewingBox],
            ItemChainManager.GetGuaranteedSpawnerLevelsBySetId().Keys
        );
    }

    [Fact]
    public void EachArchivedItemChainIsOfferedForATradeOnlyAtTheFirstStart()
    {
        string[] trades = ["make-up", "sports"];
        PutItemOnBoard(0, MakeUpBag, 4);
        PutItemOnBoard(1, Sportswear, 2);
        User.Level = PlayerLevelWhenSportsItemsAreArchived;
        RestartGame();
        Assert.Equal(trades.Length, Player.Inventory.ArchiveTaskItems.Count);
        RestartGame();
        Assert.Equal(trades.Length, Player.Inventory.ArchiveTaskItems.Count);
    }

    [Fact]
    public void AnOfferedItemChainTradeKeepsItsRewardWhenTheConfigChanges()
    {
        const int OldReward = 125,
            NewReward = 60;
        PutItemOnBoard(0, MakeUpBag, 4);
        PutItemOnBoard(1, Sportswear, 2);
        User.Level = PlayerLevelWhenSportsItemsAreArchived;
        RestartGame();

        var links = RemoteFeatures
            .ItemChains.Value.ItemChains!.SelectMany(chain => chain.Links)
            .ToList()
            .FindAll(link => link.ArchiveReward != null);
        var usualRewards = links.ConvertAll(link => link.ArchiveReward);
        links.ForEach(link => link.ArchiveReward = new() { SetID = NewReward, Level = 1 });
        RestartGame();
        int[] makeupSportsAndThirdChain = [0, 1, 2];
        var rewards = makeupSportsAndThirdChain.Select(chain => ItemChainManager.GetArchiveReward(new(chain, 0))!.Id).ToList();

        // Other tests use the same config, so the usual rewards are restored.
        foreach (var (link, reward) in links.Zip(usualRewards))
            link.ArchiveReward = reward;

        // The make-up and the sports trade were offered before the config changed. There is no trade for the third chain yet.
        Assert.Equal([OldReward, OldReward, NewReward], rewards);
    }

    /// <summary>
    /// The config may raise the player level at which the second version starts, after the player has got a spawner of that version.
    /// </summary>
    [Theory]
    [InlineData(SportsBag, Sportswear, Sportswear)]
    [InlineData(SecondVersionSportsBag, SecondVersionSportswear, ArchivedSportswear)]
    public void APlayerWithASecondVersionSpawnerKeepsItsVersionActive(int spawnerOnBoard, int activeSportswear, int savedIdOfOldSportswear)
    {
        PutItemOnBoard(0, spawnerOnBoard, 5);
        User.Level = PlayerLevelWhenSportsItemsAreArchived - 2;
        CreateItemChains();
        Assert.Equal(activeSportswear, ItemChainManager.GetSetIdInCurrentChainVersion(Sportswear));
        Assert.Equal(savedIdOfOldSportswear, ItemChainManager.GetArchivedSetIdIfArchived(Sportswear));
    }

    /// <summary>
    /// The chest contains a sports bag of level 5, and another item that is always given. Two bags are merged to one of the next level, so
    /// a player who owns a bag of level 4 gets only another one of level 4.
    /// </summary>
    [Theory]
    [InlineData(new int[0], new[] { 5 })]
    [InlineData(new[] { 5 }, new int[0])]
    [InlineData(new[] { 4 }, new[] { 4 })]
    [InlineData(new[] { 3, 1 }, new[] { 4, 2, 1 })]
    public void AChestGivesOnlyThePartOfASpawnerThatThePlayerStillNeeds(int[] ownedLevels, int[] givenLevels)
    {
        foreach (int level in ownedLevels)
            User.AddWonItem(SecondVersionSportsBag, level, "gift", allowsReplacedSet: true);
        List<LevelUpItemReward> chest =
        [
            new() { ItemSet = SecondVersionSportsBag, ItemLevel = 5 },
            new() { ItemSet = SportsBag, ItemLevel = 2 },
        ];

        var rewards = ItemChainManager.ExcludeOwnedSpawners(chest).Select(reward => (reward.ItemSet, reward.ItemLevel));
        Assert.Equal([.. givenLevels.Select(level => (SecondVersionSportsBag, level)), (SportsBag, 2)], rewards);
    }

    [Fact]
    public void AnItemChainTradeExpiresOnlyAfterThePlayerWasNotifiedOfIt()
    {
        ItemChainVersionId chainOfUnknownTrade = new(0, 0),
            chainOfKnownTrade = new(1, 0);
        long end = ItemChainManager.GetEndUnixSecondsOfNewArchiveTask();
        Player.Inventory.ArchiveTaskItems = [new(end, chainOfUnknownTrade), new(end, chainOfKnownTrade) { Activated = true }];
        var removed = new RecordedBusEvents<BoardEvents.RemoveArchiveTaskIcon>();

        var secondsUntilEnd = end - DateUtils.GetCurrentUnixSeconds();
        Engine.ShiftClock(secondsUntilEnd - 1);
        FeatureManager.UpdateFeatures();
        Assert.Empty(removed);

        Engine.ShiftClock(1);
        FeatureManager.UpdateFeatures();
        Assert.Equal(chainOfKnownTrade.PackedChainAndVersionIndex, (int)Assert.Single(removed).ItemChainVersionId);
        Assert.True(Assert.Single(Player.Inventory.ArchiveTaskItems).IsWaitingToBeShown());
    }

    [Theory]
    [InlineData(-200_000)]
    [InlineData(200_000)]
    public void AWrongClockDoesNotChangeWhenAnItemChainTradeEnds(int errorSeconds)
    {
        long end = ItemChainManager.GetEndUnixSecondsOfNewArchiveTask();
        Player.Inventory.ArchiveTaskItems = [new(end, new ItemChainVersionId(1, 0)) { Activated = true }];
        foreach (var change in new[] { errorSeconds, -errorSeconds })
        {
            Engine.ShiftClock(change);
            Player.ShiftAllTimersByClockChange(change * 1000L);
            FeatureManager.UpdateFeatures();
        }
        Assert.Equal(end, Assert.Single(Player.Inventory.ArchiveTaskItems).EndTimeSeconds);
    }

    /// <summary>The trade waits while a task requires the old items. Tasks that can be replaced do not delay it.</summary>
    [Theory]
    [InlineData(BoardTaskType.Default, 0)]
    [InlineData(BoardTaskType.Default, PlayerLevelWhenMakeupIsArchived - 1)]
    [InlineData(BoardTaskType.GemIndex, 0)]
    [InlineData(BoardTaskType.GemIndex, PlayerLevelWhenMakeupIsArchived)]
    public void TheMakeupTradeIsOfferedIfTheTaskThatRequiresItsItemsCanBeReplaced(BoardTaskType type, int playerLevelAtCreation) =>
        Assert.True(IsMakeupTradeInOfferedDuringTask(new() { BoardTaskType = type, CreatedAtLevel = playerLevelAtCreation }, MakeUpBag));

    [Fact]
    public void TheMakeupTradeWaitsForASweeperTaskThatRequiresItsItems() =>
        Assert.False(IsMakeupTradeInOfferedDuringTask(new() { BoardTaskType = BoardTaskType.Default, IsSweeperTask = true }, MakeUpBag));

    [Fact]
    public void TheMakeupTradeWaitsForATimeLimitedTaskThatRequiresItsItems() =>
        Assert.False(IsMakeupTradeInOfferedDuringTask(new() { BoardTaskType = BoardTaskType.TimeLimited }, MakeUpBag));

    [Fact]
    public void TheMakeupTradeWaitsForAGemTaskOfAnEarlierLevelThatRequiresItsItems() =>
        Assert.False(
            IsMakeupTradeInOfferedDuringTask(
                new() { BoardTaskType = BoardTaskType.GemIndex, CreatedAtLevel = PlayerLevelWhenMakeupIsArchived - 1 },
                MakeUpBag
            )
        );

    [Fact]
    public void TheMakeupTradeDoesNotWaitForATaskThatRequiresItemsOfAnotherChain() =>
        Assert.True(IsMakeupTradeInOfferedDuringTask(new() { BoardTaskType = BoardTaskType.Default, IsSweeperTask = true }, SportsBag));

    private static bool IsMakeupTradeInOfferedDuringTask(CustomerTask task, int requiredSetId)
    {
        OfferMakeupTradeIn();
        Player.BoardTask.TimeLimitedTaskEntity = new() { TaskEndTime = DateUtils.GetCurrentUnixMilliseconds() + 60_000 };
        task.Goals = [new() { ItemSet = requiredSetId, ItemLevel = 4 }];
        Player.BoardTask.ActiveTasks = [task];
        return new ArchiveItemsPopupHandler().GetDuePopupRequest() != null;
    }

    [Fact]
    public void AnItemChainTradeIsOfferedOnlyAfterTheLevelUpPopup()
    {
        OfferMakeupTradeIn();
        Assert.NotNull(new ArchiveItemsPopupHandler().GetDuePopupRequest());
        // The player has reached a level whose popup has not opened yet.
        User.TempLevelUpPopupInfo = new() { Set = true };
        Assert.Null(new ArchiveItemsPopupHandler().GetDuePopupRequest());
    }

    /// <summary>Each player is guaranteed a make-up bag of level 4, which is merged from two of level 3.</summary>
    [Theory]
    [InlineData("another bag of level 4 remains", MakeUpBag, new[] { 4, 4 }, 4, true)]
    [InlineData("a bag of level 4 remains", MakeUpBag, new[] { 4, 3, 3 }, 3, true)]
    [InlineData("the bag is the only one of the highest level", MakeUpBag, new[] { 4, 3, 3 }, 4, false)]
    [InlineData("the remaining bags cannot be merged to level 4", MakeUpBag, new[] { 3, 3, 1 }, 3, false)]
    [InlineData("no coffee machine is guaranteed", CoffeeMachine, new[] { 3, 3 }, 3, true)]
    public void ASpawnerCanBeSoldOnlyIfThePlayerKeepsTheGuaranteedSpawner(
        string reason,
        int set,
        int[] levelsOnBoard,
        int soldLevel,
        bool isSellable
    )
    {
        foreach (var (cell, level) in levelsOnBoard.Index())
            PutItemOnBoard(cell, set, level);
        Assert.True(isSellable == ItemChainManager.CanSellSpawner(set, soldLevel), reason);
    }

    /// <summary>The guarantee is a make-up bag of level 4 for new players, and of level 3 for players of level 8.</summary>
    [Fact]
    public void ALowerGuaranteeAtALaterPlayerLevelDoesNotMakeSpawnersSellable()
    {
        const int LoweredBagLevel = 3;
        User.Level = 8;
        ItemChainManager.GetGuaranteedSpawnersConfigs()[^1].SpawnerList.Find(spawner => spawner.SetID == MakeUpBag)!.SpawnerLevel =
            LoweredBagLevel;
        PutItemOnBoard(0, MakeUpBag, LoweredBagLevel);
        PutItemOnBoard(1, MakeUpBag, LoweredBagLevel);
        Assert.Equal(LoweredBagLevel, ItemChainManager.GetGuaranteedSpawnerLevelsBySetId()[MakeUpBag]);
        Assert.False(ItemChainManager.CanSellSpawner(MakeUpBag, LoweredBagLevel));
    }

    [Fact]
    public void ASpawnerCanBeSoldIfAnotherIsInTheInventoryOrAmongTheWonItems()
    {
        PutItemOnBoard(0, MakeUpBag, 4);
        Assert.False(ItemChainManager.CanSellSpawner(MakeUpBag, 4));
        Player.Inventory.AddToInventory(ItemEntityFactory.Create(new(MakeUpBag, 4), "gift"));
        Assert.True(ItemChainManager.CanSellSpawner(MakeUpBag, 4));
        Player.Inventory.ClearItems();
        Assert.False(ItemChainManager.CanSellSpawner(MakeUpBag, 4));
        User.AddWonItem(MakeUpBag, 4, "gift");
        Assert.True(ItemChainManager.CanSellSpawner(MakeUpBag, 4));
    }

    [Fact]
    public void OnlyOneSpawnerOfAnArchivedChainFitsOnTheShelf()
    {
        var inventory = Player.Inventory;
        var topSpawner = GetItemData<BoardItemData>(MakeUpBag, 8);
        Assert.False(inventory.CanAddToSpawnerShelf(topSpawner));

        ReachPlayerLevelAndArchiveChains(PlayerLevelWhenMakeupIsArchived);
        // Levels 1 to 3 are parts of a spawner.
        Assert.False(inventory.CanAddToSpawnerShelf(GetItemData<BoardItemData>(MakeUpBag, 3)));
        Assert.True(inventory.CanAddToSpawnerShelf(GetItemData<BoardItemData>(MakeUpBag, 4)));

        Assert.True(TryPutSpawnerOnShelf(ArchivedMakeUpBag));
        Assert.False(inventory.CanAddToSpawnerShelf(topSpawner));
    }

    [Fact]
    public void AShelvedItemThatIsNoSpawnerIsRemovedFromTheShelf()
    {
        var inventory = Player.Inventory;
        ReachPlayerLevelAndArchiveChains(PlayerLevelWhenMakeupIsArchived);
        Assert.True(TryPutSpawnerOnShelf(ArchivedMakeUpBag));
        Assert.Empty(inventory.RemoveSpawnersNoLongerAllowedOnShelf());

        const int BagLevelWithoutItems = 2;
        inventory.SpawnerItems[0].ItemEntity!.Level = BagLevelWithoutItems;
        Assert.Single(inventory.RemoveSpawnersNoLongerAllowedOnShelf());
        Assert.Empty(inventory.SpawnerItems);
    }

    private static void RestartGame()
    {
        CloseGame();
        CreateItemChains();
        ItemChainManager.ArchiveOverdueChainVersions();
    }

    private static void OfferMakeupTradeIn()
    {
        User.Level = PlayerLevelWhenMakeupIsArchived;
        Player.Inventory.ArchiveTaskItems =
        [
            new(ItemChainManager.GetEndUnixSecondsOfNewArchiveTask(), ItemChainManager.FindChainVersionOfItemSet(MakeUpBag)!.VersionId),
        ];
    }

    private static bool TryPutSpawnerOnShelf(int spawnerSetId)
    {
        var link = ItemChainManager.FindChainVersionOfItemSet(spawnerSetId == ArchivedMakeUpBag ? MakeUpBag : spawnerSetId)!;
        return Player.Inventory.TryAddToSpawnerShelf(ItemEntityFactory.Create(new(spawnerSetId, 8), "DP"), link, ItemChainManager);
    }

    private static void ReachPlayerLevelAndArchiveChains(int playerLevel)
    {
        User.Level = playerLevel;
        var retiring = ItemChainManager.GetChainVersionsWithArchiveLevel(User.Level);
        ItemChainManager.ArchiveChainVersionsAndOwnedItems(
            retiring,
            retiring.ConvertAll(link => ItemChainManager.GetItemChain(link.ChainIndex)!.FindVersionByIndex(1)!)
        );
    }
}
