/*
 * Checks how item chains pass from one version to the next: the ids of archived sets, the
 * archiving of owned items, exchange offers, and the selling and shelving of spawners. Many tests
 * give the player items, raise the level and archive, either through
 * ReachPlayerLevelAndArchiveChains or through RestartGame, which imitates a start from the save.
 * Items that are to become archived must be added before that step, since later ones get the
 * active version. The tests share state through the static Player and ItemChainManager of the base
 * class, and some change config objects in place.
 */
using static RibbonRoom.ItemSetIDs;
using static Tests.ModelTests.TestItemSetIDs;

namespace Tests.ModelTests;

/// <summary>
/// An item chain is a series of versions that replace each other as the player's level rises. Each version has a spawner and its items.
/// </summary>
public class ItemChainTests : GameModelTestBase
{
    /// <summary>
    /// At level 15 the make-up chain is archived but the sports chain is not. A start at level 19
    /// archives both. Tests use one level less to stay just below the border.
    /// </summary>
    private const int PlayerLevelWhenMakeupIsArchived = 15,
        PlayerLevelWhenSportsItemsAreArchived = 19,
        UnknownPlayerLevel = 0;

    /// <summary>
    /// A new object is made on each access, so it works with the chains that CreateItemChains built
    /// last.
    /// </summary>
    private static SpawnersToKeep SpawnersToKeep => new(ItemChainManager);

    private static ArchivedItemExchange ArchivedItemExchange => ItemChainManager.ArchivedItemExchange;

    /// <summary>
    /// The versions of set 12 have the ids 12, 100,012, 101,012 and so on. Archived versions have 1,000,012, 1,001,012, 1,002,012 and so
    /// on.
    /// </summary>
    [Theory]
    [InlineData(1_000_999, 999, 999)] // The first version of set 999.
    [InlineData(1_001_000, 100_000, 0)] // The second version of set 0.
    [InlineData(1_005_012, 104_012, 12)] // The sixth version of set 12.
    public void TheIdOfAnArchivedSetContainsTheIdsOfTheOriginalSetAndItsFirstVersion(int archivedId, int originalId, int firstVersionId)
    {
        // Without its leading million, 1,005,012 becomes 5,012: version index 5 of set 12. Later
        // versions start at 100,000 for index 1, so index 5 gives 100,000 + 4 * 1,000 + 12 =
        // 104,012. Index 0 is the plain set id, as 1,000,999 shows.
        Assert.Equal(originalId, ItemChainManager.GetSetIdBeforeArchiving(archivedId));
        Assert.Equal(firstVersionId, ItemChainManager.GetSetIdInFirstChainVersion(archivedId));
    }

    /// <summary>
    /// Only ids from 1,000,000 on are archived, so 101,012 keeps its version part here, although
    /// the lookup of the first version would reduce it to 12.
    /// </summary>
    [Theory]
    [InlineData(-1)] // No set.
    [InlineData(1000)]
    [InlineData(5012)] // A set that belongs to no item chain.
    [InlineData(101_012)] // The third version of set 12.
    public void UnarchivingASetIdThatIsNotArchivedReturnsTheSameId(int id) =>
        Assert.Equal(id, ItemChainManager.GetSetIdBeforeArchiving(id));

    [Theory]
    [InlineData(-1, -1)] // No set.
    [InlineData(1000, 0)] // The last three digits, as for all ids up to 1000.
    [InlineData(5012, 5012)] // Sets from 1001 to 99,999 belong to no item chain, so they have only one version.
    [InlineData(101_012, 12)] // The third version of set 12.
    public void TheIdOfTheFirstVersionIsFoundFromTheIdOfAnyVersion(int id, int firstVersionId) =>
        Assert.Equal(firstVersionId, ItemChainManager.GetSetIdInFirstChainVersion(id));

    /// <summary>The config chooses between two versions of the gifts, whose top level is a gift box.</summary>
    [Fact]
    public void WithAlternativeItemSetsTheGiftBoxIsMergedFromTwoGiftsOfLevelFour()
    {
        ChooseItemSetsAndCreateItemChains(useAlternativeItemSets: true);
        Assert.IsType<PerishableSpawnerBoardItem>(Board.GetItemInCurrentChainVersion(Gifts, 5));
        Assert.Equal($"{Gifts}_5", $"{Board.GetMergeResult(Gifts, 4)}");
    }

    [Fact]
    public void WithoutAlternativeItemSetsTheGiftBoxHasLevelFourAndCannotBeMerged()
    {
        ChooseItemSetsAndCreateItemChains(useAlternativeItemSets: false);
        Assert.IsType<PerishableSpawnerBoardItem>(Board.GetItemInCurrentChainVersion(Gifts, 4));
        Assert.Null(Board.GetMergeResult(Gifts, 4));
    }

    private static void ChooseItemSetsAndCreateItemChains(bool useAlternativeItemSets)
    {
        // The choice and the level must be set before CreateItemChains, which builds the chains
        // and reloads the item configs. Level 10 is below the level at which the make-up chain is
        // archived.
        Balance.ItemSetsConfigOfMainBoard.UseVariantItemDictionary = useAlternativeItemSets;
        User.Level = 10;
        CreateItemChains();
    }

    [Fact]
    public void ArchivingAnItemChainArchivesOnlyItsOwnItems()
    {
        // The items cover the board, the inventory and the won items. The soap belongs to a chain
        // that is not archived at level 15 and must keep its set.
        var makeup = PutItemOnBoard(0, MakeUp, 3);
        var soap = PutItemOnBoard(1, BathTime, 2);
        var storedBag = ItemEntityFactory.Create(new(MakeUpBag, 4), "DP");
        Player.Inventory.AddToInventory(storedBag);
        User.AddWonItem(SportsGear, 1, "gift");

        ReachPlayerLevelAndArchiveChains(PlayerLevelWhenMakeupIsArchived);
        // Archiving changes the entity on the board in place, so the reference taken before shows
        // the new set id.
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
        // The lookup takes the id of the first version and returns the version in use. Before
        // archiving this is the same set, afterwards the second version.
        Assert.Equal(MakeUp, ItemChainManager.GetSetIdInCurrentChainVersion(MakeUp));
        ReachPlayerLevelAndArchiveChains(PlayerLevelWhenMakeupIsArchived);
        Assert.Equal($"{SecondVersionMakeUp}_3", $"{Board.GetItemInCurrentChainVersion(MakeUp, 3)}");
    }

    [Fact]
    public void AfterAnItemChainIsArchivedRewardsAndParcelsGiveItemsOfItsSecondVersion()
    {
        ReachPlayerLevelAndArchiveChains(PlayerLevelWhenMakeupIsArchived);
        // The won item is requested by its first-version id, but AddWonItem stores the active
        // version. Callers that need the set unchanged pass keepsExactSet.
        User.AddWonItem(HairAndHats, 2, "gift");
        Assert.Equal([$"{SecondVersionHairAndHats}_2"], GetItemCodesInRewardsArea());
        // Second versions have ids from 100,000 to 100,999, so this range, which includes both
        // ends, rules out first versions as well as archived ones.
        Assert.All(GetItemData<BoardItemData>(BeautyParcel, 1).GetSpawnableItems()!, entry =>
            Assert.InRange(entry.Item.SetID, SecondVersionMakeUp, SecondVersionHairAndHats)
        );
    }

    [Fact]
    public void AnArchivedItemStillCountsAsAnItemOfItsOriginalSet()
    {
        var oldLipstick = PutItemOnBoard(0, MakeUp, 3);
        ReachPlayerLevelAndArchiveChains(PlayerLevelWhenMakeupIsArchived);
        // The item on the board has the archived id by now, yet both the count and the item data
        // are found under the original set. The count takes the level first and then the set.
        Assert.Equal(1, Player.GetAccessibleBoardItemCount(3, MakeUp));
        Assert.Equal($"{MakeUp}_3", $"{Board.GetItemData(oldLipstick.ToItemInfo())}");
    }

    /// <summary>The shelf takes only a spawner of level 8, which is merged from two of level 7.</summary>
    [Fact]
    public void ExchangingOldItemsKeepsOnlySpawnersThatCanBeMergedForTheSpawnerShelf()
    {
        // The bags of level 7, one in the inventory and one among the won items, make level 8
        // together. Both places count as one stock, so the bags of levels 6, 3 and 2 are surplus.
        AddMakeupBagsAndArchiveThem(bagLevelsInInventory: [6, 7, 3], levelsOfWonBags: [7, 2]);
        RemoveSurplusMakeupBags();
        AssertRemainingSpawnerLevels(levelsInInventory: [7], levelsOfWonSpawners: [7]);
    }

    [Fact]
    public void ExchangingOldItemsKeepsAllSpawnersIfTheyCannotBeMergedIntoOneForTheSpawnerShelf()
    {
        // Counted in bags of level 1, these are 16 + 1 + 4 + 2 = 23, while a bag of level 8 needs
        // 128. As the shelf cannot be filled from them, none is surplus.
        AddMakeupBagsAndArchiveThem(bagLevelsInInventory: [5, 1], levelsOfWonBags: [3, 2]);
        RemoveSurplusMakeupBags();
        AssertRemainingSpawnerLevels(levelsInInventory: [5, 1], levelsOfWonSpawners: [3, 2]);
    }

    [Fact]
    public void ExchangingOldItemsRemovesAllOtherSpawnersIfOneIsOnTheSpawnerShelf()
    {
        AddMakeupBagsAndArchiveThem(bagLevelsInInventory: [6, 7, 3], levelsOfWonBags: [7, 2]);
        // The helper creates an extra bag of level 8 for the shelf and takes none from the player.
        // With the shelf filled, even the pair of level 7 becomes surplus.
        Assert.True(TryPutSpawnerOnShelf(ArchivedMakeUpBag));
        RemoveSurplusMakeupBags();
        AssertRemainingSpawnerLevels(levelsInInventory: [], levelsOfWonSpawners: []);
    }

    private static void AddMakeupBagsAndArchiveThem(int[] bagLevelsInInventory, int[] levelsOfWonBags)
    {
        // The bags are added under their original id and archived afterwards, so that they carry
        // the archived id by which RemoveSurplusMakeupBags selects them.
        foreach (int level in bagLevelsInInventory)
            Player.Inventory.AddToInventory(ItemEntityFactory.Create(new(MakeUpBag, level), "DP"));
        foreach (int level in levelsOfWonBags)
            User.AddWonItem(MakeUpBag, level, "gift");
        ReachPlayerLevelAndArchiveChains(PlayerLevelWhenMakeupIsArchived);
    }

    /// <summary>None of the player's spawners is on the board.</summary>
    private static void RemoveSurplusMakeupBags() =>
        SpawnersToKeep.RemoveSurplusSpawnersAndGetThoseLeftOnBoard(itemsOnBoard: [], ArchivedMakeUpBag);

    private static void AssertRemainingSpawnerLevels(int[] levelsInInventory, int[] levelsOfWonSpawners)
    {
        // The lists are compared in order, so the remaining spawners must also keep the order in
        // which they were added.
        Assert.Equal(levelsInInventory, Player.Inventory.InventoryItems.Select(item => item.Level));
        Assert.Equal(levelsOfWonSpawners, User.ActiveRewards.Select(reward => reward.Level));
    }

    /// <summary>The new hair things are sold at the price of the old ones.</summary>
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
        // Make-up has an entry for each version, so the old one at 3 gems is dropped and the new
        // one costs 8. Hair things have only an old entry, which is turned into the second version
        // and keeps its price of 5.
        Assert.Equal(
            [($"{SecondVersionMakeUp}_4", PriceOfNewMakeup), ($"{SecondVersionHairAndHats}_4", PriceOfOldHair)],
            catalogue.GetProductsByItemSet().SelectMany(set => set.Items).Select(item => ($"{item.ItemInfo}", item.GemCost))
        );
    }

    [Fact]
    public void TheLastSpawnerOfAChainCannotBeSold()
    {
        // This is the player's only make-up bag, so selling it would leave the chain without a
        // spawner.
        PutItemOnBoard(0, MakeUpBag, 6);
        // The spawner on the shelf belongs to another chain.
        Assert.True(TryPutSpawnerOnShelf(SportsBag));
        Assert.False(SpawnersToKeep.CanSellSpawner(MakeUpBag, 6));
    }

    [Fact]
    public void AnArchivedSpawnerCanBeSoldOnceNoTaskRequiresItsProducts()
    {
        PutItemOnBoard(0, MakeUpBag, 6);
        var taskForOldHairThings = new CustomerTask { Goals = [new(HairAndHats, 5, 1)], BoardTaskType = BoardTaskType.Sweeper };
        Player.BoardTask.ActiveTasks.Add(taskForOldHairThings);
        ReachPlayerLevelAndArchiveChains(PlayerLevelWhenMakeupIsArchived);
        // Selling the old spawner requires one of the new version.
        PutItemOnBoard(1, SecondVersionMakeUpBag, 5);

        // The bag of the new version is already on the board, so the task for old hair things is
        // all that prevents the sale. Removing the task must therefore change the answer.
        Assert.False(SpawnersToKeep.CanSellSpawner(ArchivedMakeUpBag, 6));
        Player.BoardTask.ActiveTasks.Remove(taskForOldHairThings);
        Assert.True(SpawnersToKeep.CanSellSpawner(ArchivedMakeUpBag, 6));
    }

    [Fact]
    public void TheLastSpawnerOfTheSecondVersionCannotBeSoldEvenIfThePlayerHasAnArchivedOne()
    {
        PutItemOnBoard(0, MakeUpBag, 6);
        ReachPlayerLevelAndArchiveChains(PlayerLevelWhenMakeupIsArchived);
        PutItemOnBoard(1, SecondVersionMakeUpBag, 5);
        // The archived bag has the higher level, 6 against 5, but it belongs to the first version
        // and cannot stand in for a spawner of the second.
        Assert.False(SpawnersToKeep.CanSellSpawner(SecondVersionMakeUpBag, 5));
    }

    [Fact]
    public void StartingTheGameArchivesItemsWhoseArchiveLevelThePlayerHasPassed()
    {
        PutItemOnBoard(0, MakeUpBag, 4);
        PutItemOnBoard(1, Sportswear, 2);
        User.AddWonItem(HairAndHats, 3, "gift");
        // The level is set without archiving, so the items still have their original ids when the
        // game starts. One start must catch up on both chains, and the sports chain counts as
        // passed at exactly level 19.
        User.Level = PlayerLevelWhenSportsItemsAreArchived;
        RestartGame();

        // The restart has replaced the player's data, so the items are read again from Player
        // instead of being kept from PutItemOnBoard.
        var itemsOnBoard = Player.Positions.Take(2).Select(position => $"{position.Item}");
        Assert.Equal([$"{ArchivedMakeUpBag}_4", $"{ArchivedSportswear}_2"], itemsOnBoard);
        Assert.Equal([$"{ArchivedHairAndHats}_3"], GetItemCodesInRewardsArea());
    }

    [Fact]
    public void AfterAnItemChainIsArchivedThePlayerIsGuaranteedItsNewSpawner()
    {
        PutItemOnBoard(0, MakeUpBag, 4);
        PutItemOnBoard(1, Sportswear, 2);
        User.Level = PlayerLevelWhenSportsItemsAreArchived;
        // The guarantee moves to the second versions although the player still has an archived bag
        // on the board. The expected keys are compared in order.
        RestartGame();
        // The make-up and sports chains are archived at this level.
        Assert.Equal(
            [SecondVersionMakeUpBag, SecondVersionSportsBag, Bathroom, WishingTree, SewingBox],
            SpawnersToKeep.GetGuaranteedSpawnerLevelsBySetId().Keys
        );
    }

    [Fact]
    public void RestartingTheGameDoesNotRepeatAnOfferToExchangeOldItems()
    {
        const int MakeupAndSportsTrades = 2;
        PutItemOnBoard(0, MakeUpBag, 4);
        PutItemOnBoard(1, Sportswear, 2);
        User.Level = PlayerLevelWhenSportsItemsAreArchived;
        RestartGame();
        Assert.Equal(MakeupAndSportsTrades, Player.Inventory.ArchiveTaskItems.Count);
        // The second start reads the two offers back from the save. The level is still past both
        // archive levels, so only what was saved can prevent a second pair of offers.
        RestartGame();
        Assert.Equal(MakeupAndSportsTrades, Player.Inventory.ArchiveTaskItems.Count);
    }

    [Fact]
    public void AnOfferToExchangeOldItemsKeepsItsRewardWhenTheConfigChanges()
    {
        const int OldRewardSet = 125,
            NewRewardSet = 60;
        PutItemOnBoard(0, MakeUpBag, 4);
        PutItemOnBoard(1, Sportswear, 2);
        User.Level = PlayerLevelWhenSportsItemsAreArchived;
        RestartGame();

        var configsWithReward = RemoteFeatures
            .ItemChains.Value.ItemChains!.SelectMany(chain => chain.Links)
            .ToList()
            .FindAll(chainVersion => chainVersion.ArchiveReward != null);
        // The usual rewards are kept in the order of the configs, so that Zip can match them again
        // when they are restored.
        var usualRewards = configsWithReward.ConvertAll(chainVersion => chainVersion.ArchiveReward);
        // This changes the shared config objects in place. The restart builds its chains from
        // them, while the two offers made earlier come back from the save with their old reward.
        configsWithReward.ForEach(chainVersion => chainVersion.ArchiveReward = new() { SetID = NewRewardSet, Level = 1 });
        RestartGame();
        // The results are read before the config is restored and compared only afterwards, so a
        // failed comparison does not leave the changed rewards to other tests.
        int makeupReward = GetRewardSetOfChain(chainIndex: 0),
            sportsReward = GetRewardSetOfChain(chainIndex: 1),
            rewardOfChainWithoutOffer = GetRewardSetOfChain(chainIndex: 2);

        // Other tests use the same config.
        foreach (var (chainVersion, reward) in configsWithReward.Zip(usualRewards))
            chainVersion.ArchiveReward = reward;

        Assert.Equal(OldRewardSet, makeupReward);
        Assert.Equal(OldRewardSet, sportsReward);
        // The third chain has no offer that could preserve a reward. It shows that the changed
        // config was really in use during the comparison.
        Assert.Equal(NewRewardSet, rewardOfChainWithoutOffer);

        // Link index 0 is the first version of the chain, the one whose archiving earns the
        // reward.
        static int GetRewardSetOfChain(int chainIndex) => ArchivedItemExchange.FindReward(new(chainIndex, linkIndex: 0))!.Id;
    }

    /// <summary>The config may raise the level at which the second version starts after the player has got one of its spawners.</summary>
    [Theory]
    [InlineData(SportsBag, Sportswear, Sportswear)] // The second version has not started.
    [InlineData(SecondVersionSportsBag, SecondVersionSportswear, ArchivedSportswear)] // The second version stays active.
    public void BelowItsPlayerLevelTheSecondVersionOfAnItemChainIsActiveOnlyIfThePlayerHasItsSpawner(
        int spawnerOnBoard,
        int expectedActiveSportswear,
        int expectedIdOfFirstSportswear
    )
    {
        PutItemOnBoard(0, spawnerOnBoard, 5);
        // One level below the start of the second version, only the spawner on the board can make
        // that version active.
        User.Level = PlayerLevelWhenSportsItemsAreArchived - 1;
        // The active version is determined when the chains are built, so they are built again once
        // the bag and the level are in place.
        CreateItemChains();
        Assert.Equal(expectedActiveSportswear, ItemChainManager.GetSetIdInCurrentChainVersion(Sportswear));
        // As soon as the second version is active, first-version items are saved under the
        // archived id, even though the archive level has not been reached.
        Assert.Equal(expectedIdOfFirstSportswear, ItemChainManager.GetSetIdUsedInSave(Sportswear));
    }

    /// <summary>
    /// The chest contains a sports bag of level 5. A player who owns a bag of level 4 gets only another one, because two are merged to one
    /// of level 5.
    /// </summary>
    [Theory]
    [InlineData(new int[0], new[] { 5 })]
    [InlineData(new[] { 5 }, new int[0])]
    [InlineData(new[] { 4 }, new[] { 4 })]
    [InlineData(new[] { 3, 1 }, new[] { 4, 2, 1 })] // The two bags of level 1 make one of level 2, and so on up to level 5.
    public void AChestGivesOnlyTheSpawnersThatThePlayerStillNeeds(int[] ownedLevels, int[] givenLevels)
    {
        // Nothing is archived in this test, so keepsExactSet is needed to give the player bags of
        // the second version.
        foreach (int level in ownedLevels)
            User.AddWonItem(SecondVersionSportsBag, level, "gift", keepsExactSet: true);
        // The chest leaves out only spawners of later versions, so it always gives this bag.
        var itemThatIsAlwaysGiven = (ItemSet: SportsBag, ItemLevel: 2);
        List<LevelUpItemReward> chest =
        [
            new() { ItemSet = SecondVersionSportsBag, ItemLevel = 5 },
            new() { ItemSet = itemThatIsAlwaysGiven.ItemSet, ItemLevel = itemThatIsAlwaysGiven.ItemLevel },
        ];

        // Counted in bags of level 1, a bag of level 5 is worth 16. A player with levels 3 and 1
        // owns 4 + 1 = 5, so 11 are missing: 8 + 2 + 1, which are levels 4, 2 and 1. With level 4
        // owned, 8 are missing, which is one more of level 4.
        var rewards = new SpawnersInLevelUpChests(ItemChainManager)
            .ExcludeOwnedSpawners(chest)
            .Select(reward => (reward.ItemSet, reward.ItemLevel));
        // The replacements are expected from the highest level down, in the place of the reward
        // they replace, before the bag that is given in any case.
        Assert.Equal([.. givenLevels.Select(level => (SecondVersionSportsBag, level)), itemThatIsAlwaysGiven], rewards);
    }

    [Fact]
    public void AnOfferToExchangeOldItemsExpiresOnlyIfThePlayerHasSeenIt()
    {
        long end = ArchivedItemExchange.GetEndUnixSecondsOfNewTask();
        // Both offers end at the same second and differ in Activated, so only this flag can
        // explain why one stays.
        InventoryEntity.ArchiveTaskEntity unseenOffer = new(end, new ItemChainVersionId(0, 0)),
            seenOffer = new(end, new ItemChainVersionId(1, 0)) { Activated = true };
        Player.Inventory.ArchiveTaskItems = [unseenOffer, seenOffer];
        // The recorder is created before the first removal, so that it covers both calls.
        var removedIcons = new RecordedBusEvents<BoardEvents.RemoveArchiveTaskIcon>();

        var secondsUntilEnd = end - DateUtils.GetCurrentUnixSeconds();
        // One second before the end nothing may be removed. The end itself already counts as
        // expired, as the next shift by one second shows.
        Engine.ShiftClock(secondsUntilEnd - 1);
        ArchivedItemExchange.RemoveExpiredTasks();
        Assert.Empty(removedIcons);

        Engine.ShiftClock(1);
        ArchivedItemExchange.RemoveExpiredTasks();
        Assert.Equal(seenOffer.LinkId, (int)Assert.Single(removedIcons).ItemChainVersionId);
        Assert.Same(unseenOffer, Assert.Single(Player.Inventory.ArchiveTaskItems));
        // An offer the player has not seen can still be shown after its end has passed.
        Assert.True(unseenOffer.IsWaitingToBeShown());
    }

    [Theory]
    [InlineData(-200_000)]
    [InlineData(200_000)]
    public void AWrongClockDoesNotChangeWhenAnOfferToExchangeOldItemsEnds(int errorSeconds)
    {
        long end = ArchivedItemExchange.GetEndUnixSecondsOfNewTask();
        // The offer is marked as seen because an unseen one would not expire and the test would
        // prove little.
        Player.Inventory.ArchiveTaskItems = [new(end, new ItemChainVersionId(1, 0)) { Activated = true }];
        // The error moves the end by 200,000 seconds in one direction and the correction moves it
        // back by the same amount. The offer must survive the removal of expired offers both
        // times.
        ShiftClockAndUpdateFeatures(errorSeconds);
        int correctionSeconds = -errorSeconds;
        ShiftClockAndUpdateFeatures(correctionSeconds);
        Assert.Equal(end, Assert.Single(Player.Inventory.ArchiveTaskItems).EndTimeSeconds);

        void ShiftClockAndUpdateFeatures(int seconds)
        {
            Engine.ShiftClock(seconds);
            // The timers take milliseconds, while the clock is shifted in seconds. They must move
            // before expired offers are removed, or an offer would seem 200,000 seconds nearer to
            // its end when the clock is fast.
            new SavedTimers(Player).ShiftAllTimersByClockChange(seconds * 1000L);
            ArchivedItemExchange.RemoveExpiredTasks();
        }
    }

    /// <summary>
    /// Only default tasks, and gem tasks of the current player level, can be replaced by tasks for the new items. The offer waits until the
    /// other tasks are completed.
    /// </summary>
    [Theory]
    [InlineData(BoardTaskType.Default, UnknownPlayerLevel)]
    [InlineData(BoardTaskType.Default, PlayerLevelWhenMakeupIsArchived - 1)]
    [InlineData(BoardTaskType.GemIndex, UnknownPlayerLevel)]
    [InlineData(BoardTaskType.GemIndex, PlayerLevelWhenMakeupIsArchived)]
    public void TheOfferToExchangeOldMakeupItemsOpensIfTheTaskThatRequiresThemCanBeReplaced(
        BoardTaskType type,
        int playerLevelAtCreation
    ) =>
        Assert.True(
            CanMakeupExchangePopupOpenDuringTask(new() { BoardTaskType = type, CreatedAtLevel = playerLevelAtCreation }, MakeUpBag)
        );

    /// <summary>
    /// A default task could be replaced, but the sweeper flag takes precedence over the type, so
    /// the offer waits.
    /// </summary>
    [Fact]
    public void TheOfferToExchangeOldMakeupItemsWaitsForASweeperTaskThatRequiresThem() =>
        Assert.False(
            CanMakeupExchangePopupOpenDuringTask(new() { BoardTaskType = BoardTaskType.Default, IsSweeperTask = true }, MakeUpBag)
        );

    [Fact]
    public void TheOfferToExchangeOldMakeupItemsWaitsForATimeLimitedTaskThatRequiresThem() =>
        Assert.False(CanMakeupExchangePopupOpenDuringTask(new() { BoardTaskType = BoardTaskType.TimeLimited }, MakeUpBag));

    /// <summary>
    /// The task was created at level 14 and the player is at level 15, so it is not a gem task of
    /// the current level. A creation level of 0, in contrast, counts as replaceable.
    /// </summary>
    [Fact]
    public void TheOfferToExchangeOldMakeupItemsWaitsForAnOldGemTaskThatRequiresThem() =>
        Assert.False(
            CanMakeupExchangePopupOpenDuringTask(
                new() { BoardTaskType = BoardTaskType.GemIndex, CreatedAtLevel = PlayerLevelWhenMakeupIsArchived - 1 },
                MakeUpBag
            )
        );

    /// <summary>
    /// The same kind of sweeper task blocks the offer when it requires a make-up bag. Here it
    /// requires a bag of the sports chain, so it does not matter.
    /// </summary>
    [Fact]
    public void TheOfferToExchangeOldMakeupItemsDoesNotWaitForATaskThatRequiresOtherItems() =>
        Assert.True(CanMakeupExchangePopupOpenDuringTask(new() { BoardTaskType = BoardTaskType.Default, IsSweeperTask = true }, SportsBag));

    private static bool CanMakeupExchangePopupOpenDuringTask(CustomerTask task, int requiredSetId)
    {
        OfferToExchangeOldMakeupItems();
        // The end is given in milliseconds and lies 60 seconds ahead, so the time-limited task is
        // still running when the handler checks it.
        Player.BoardTask.TimeLimitedTaskEntity = new() { TaskEndTime = DateUtils.GetCurrentUnixMilliseconds() + 60_000 };
        task.Goals = [new() { ItemSet = requiredSetId, ItemLevel = 4 }];
        Player.BoardTask.ActiveTasks = [task];
        // The handler returns null while the offer has to wait, so any request means that the
        // popup may open.
        return new ArchiveItemsPopupHandler().GetDuePopupRequest() != null;
    }

    [Fact]
    public void AnOfferToExchangeOldItemsOpensOnlyAfterTheLevelUpPopup()
    {
        OfferToExchangeOldMakeupItems();
        // The offer is due at first, so the pending level-up popup set next must be the reason for
        // the null that follows.
        Assert.NotNull(new ArchiveItemsPopupHandler().GetDuePopupRequest());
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
        // In the third row the two bags of level 3 could be merged to level 4, but the sale is
        // refused because the player would lose the only bag of the highest level. In the fourth
        // row a 3 and a 1 remain, which cannot be merged. Assert.True is used because it can show
        // the reason of the row when it fails.
        Assert.True(isSellable == SpawnersToKeep.CanSellSpawner(set, soldLevel), reason);
    }

    /// <summary>
    /// New players are guaranteed a make-up bag of level 4, but players of level 8 only one of level 3. The highest guarantee so far
    /// decides what can be sold.
    /// </summary>
    [Fact]
    public void SpawnersStayUnsellableIfALaterPlayerLevelGuaranteesALowerSpawnerLevel()
    {
        const int LoweredBagLevel = 3;
        User.Level = 8;
        // This lowers the bag in the last entry of the guarantee config, which applies to the
        // player level set above.
        ItemChainManager.GetGuaranteedSpawnersConfigs()[^1].SpawnerList.Find(spawner => spawner.SetID == MakeUpBag)!.SpawnerLevel =
            LoweredBagLevel;
        PutItemOnBoard(0, MakeUpBag, LoweredBagLevel);
        PutItemOnBoard(1, MakeUpBag, LoweredBagLevel);
        Assert.Equal(LoweredBagLevel, SpawnersToKeep.GetGuaranteedSpawnerLevelsBySetId()[MakeUpBag]);
        // After a sale one bag of level 3 would remain. That meets the current guarantee, but it
        // cannot become the level 4 that was guaranteed earlier, so the sale is refused.
        Assert.False(SpawnersToKeep.CanSellSpawner(MakeUpBag, LoweredBagLevel));
    }

    [Fact]
    public void ASpawnerCanBeSoldIfAnotherIsInTheInventoryOrAmongTheWonItems()
    {
        PutItemOnBoard(0, MakeUpBag, 4);
        Assert.False(SpawnersToKeep.CanSellSpawner(MakeUpBag, 4));
        Player.Inventory.AddToInventory(ItemEntityFactory.Create(new(MakeUpBag, 4), "gift"));
        Assert.True(SpawnersToKeep.CanSellSpawner(MakeUpBag, 4));
        // The inventory is emptied so that the won bag alone has to make the sale possible in the
        // last step.
        Player.Inventory.ClearItems();
        Assert.False(SpawnersToKeep.CanSellSpawner(MakeUpBag, 4));
        User.AddWonItem(MakeUpBag, 4, "gift");
        Assert.True(SpawnersToKeep.CanSellSpawner(MakeUpBag, 4));
    }

    [Fact]
    public void OnlySpawnersOfArchivedChainsFitOnTheSpawnerShelf()
    {
        var inventory = Player.Inventory;
        // Level 8 is high enough for the shelf, so the refusal can only come from the chain not
        // being archived yet.
        Assert.False(inventory.CanAddToSpawnerShelf(GetItemData<BoardItemData>(MakeUpBag, 8)));

        ReachPlayerLevelAndArchiveChains(PlayerLevelWhenMakeupIsArchived);
        // Levels 1 to 3 are parts of a spawner.
        Assert.False(inventory.CanAddToSpawnerShelf(GetItemData<BoardItemData>(MakeUpBag, 3)));
        // Levels 3 and 4 mark the border: level 4 is the lowest at which the bag gives items.
        Assert.True(inventory.CanAddToSpawnerShelf(GetItemData<BoardItemData>(MakeUpBag, 4)));
    }

    [Fact]
    public void OnlyOneSpawnerOfAChainFitsOnTheSpawnerShelf()
    {
        var topSpawner = GetItemData<BoardItemData>(MakeUpBag, 8);
        ReachPlayerLevelAndArchiveChains(PlayerLevelWhenMakeupIsArchived);
        // The same spawner is accepted while the shelf is empty, so the later refusal is due to
        // the bag that was put there in between.
        Assert.True(Player.Inventory.CanAddToSpawnerShelf(topSpawner));
        Assert.True(TryPutSpawnerOnShelf(ArchivedMakeUpBag));
        Assert.False(Player.Inventory.CanAddToSpawnerShelf(topSpawner));
    }

    [Fact]
    public void AnItemThatIsNoSpawnerIsRemovedFromTheSpawnerShelf()
    {
        var inventory = Player.Inventory;
        ReachPlayerLevelAndArchiveChains(PlayerLevelWhenMakeupIsArchived);
        Assert.True(TryPutSpawnerOnShelf(ArchivedMakeUpBag));
        // This first call shows that a valid bag of level 8 stays, so the removal below is caused
        // by the lowered level. The method takes the spawners off the shelf and returns them.
        Assert.Empty(inventory.RemoveSpawnersNoLongerAllowedOnShelf());

        // Make-up bags give items only from level 4 on.
        inventory.SpawnerItems[0].ItemEntity!.Level = 2;
        Assert.Single(inventory.RemoveSpawnersNoLongerAllowedOnShelf());
        Assert.Empty(inventory.SpawnerItems);
    }

    private static void RestartGame()
    {
        // The save is replaced first, so that the new chains and the archiver work with the loaded
        // data. Unlike ReachPlayerLevelAndArchiveChains, this catches up on all levels the player
        // has passed.
        CloseGame();
        CreateItemChains();
        new ItemChainArchiver(ItemChainManager).ArchiveChainVersionsOfPassedPlayerLevels();
    }

    private static void OfferToExchangeOldMakeupItems()
    {
        // The offer is made by hand and nothing is archived, so the player's items keep their
        // original ids. Assigning a new list makes it the only offer.
        User.Level = PlayerLevelWhenMakeupIsArchived;
        Player.Inventory.ArchiveTaskItems =
        [
            new(ArchivedItemExchange.GetEndUnixSecondsOfNewTask(), ItemChainManager.FindChainVersionOfItemSet(MakeUpBag)!.VersionId),
        ];
    }

    private static bool TryPutSpawnerOnShelf(int spawnerSetId)
    {
        // The chain version is found through the original set, while the item is created with the
        // id that was passed. Only the archived make-up bag is translated, and other ids are
        // looked up as they are.
        var link = ItemChainManager.FindChainVersionOfItemSet(spawnerSetId == ArchivedMakeUpBag ? MakeUpBag : spawnerSetId)!;
        return Player.Inventory.TryAddToSpawnerShelf(ItemEntityFactory.Create(new(spawnerSetId, 8), "DP"), link, ItemChainManager);
    }

    private static void ReachPlayerLevelAndArchiveChains(int playerLevel)
    {
        User.Level = playerLevel;
        var archivedVersions = ItemChainManager.GetChainVersionsArchivedAtPlayerLevel(User.Level);
        // The two lists are matched by position: each archived version is followed by the version
        // with index 1 of the same chain. This fits levels at which a first version is archived,
        // and the chain must have a second one.
        new ItemChainArchiver(ItemChainManager).ArchiveChainVersionsAndOwnedItems(
            archivedVersions,
            archivedVersions.ConvertAll(version => ItemChainManager.GetItemChain(version.ChainIndex)!.FindVersionByIndex(1)!)
        );
    }
}
