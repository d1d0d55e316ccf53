using static RibbonRoom.ItemSetIDs;
using static Tests.ModelTests.TestItemSetIDs;

namespace Tests.ModelTests;

/// <summary>
/// An item chain has links: a spawner with its products, and later generations that replace them at a certain player level.
/// </summary>
public class ItemChainTests : ModelTestBase
{
    /// <summary>The player levels at which the second generation replaces the first.</summary>
    private const int MakeupArchiveLevel = 15,
        SportsArchiveLevel = 19;

    /// <summary>An archived id is 1,000,000 + 1000 * the generation + the id of the first generation's set.</summary>
    [Theory]
    [InlineData(1_000_000 + 999, 999, 999)]
    [InlineData(1_000_000 + 1000, 100_000, 0)] // The second generation has the id 100,000 + the id of the first.
    [InlineData(1_000_000 + 5000 + 12, 104_000 + 12, 12)] // Each later generation adds 1000.
    public void TheIdOfAnArchivedSetContainsTheIdsOfTheOriginalSetAndItsFirstGeneration(int id, int set, int setOfFirstGeneration)
    {
        Assert.Equal(set, ItemChainManager.GetSetIDFromArchivedID(id));
        Assert.Equal(setOfFirstGeneration, ItemChainManager.GetDefaultSetIDFromArchivedID(id));
    }

    [Theory]
    [InlineData(-1, -1)]
    [InlineData(1000, 0)]
    [InlineData(5012, 5012)]
    [InlineData(101_012, 12)]
    public void AnIdThatIsNotArchivedIsTheIdOfItsOwnSet(int id, int setOfFirstGeneration)
    {
        Assert.Equal(id, ItemChainManager.GetSetIDFromArchivedID(id));
        Assert.Equal(setOfFirstGeneration, ItemChainManager.GetDefaultSetIDFromArchivedID(id));
    }

    [Fact]
    public void WithVariantItemsTwoGiftsOfLevelFourMergeToLevelFive()
    {
        CreateItemChainsForGifts(useVariantItems: true);
        Assert.IsType<BoardItemPerishableSpawner>(Board.GetBoardItemData(Gifts, 5));
        Assert.Equal($"{Gifts}_5", $"{Board.GetMergedItemData(Gifts, 4)}");
    }

    [Fact]
    public void WithoutVariantItemsFourIsTheTopLevelOfGifts()
    {
        CreateItemChainsForGifts(useVariantItems: false);
        Assert.IsType<BoardItemPerishableSpawner>(Board.GetBoardItemData(Gifts, 4));
        Assert.Equal("", $"{Board.GetMergedItemData(Gifts, 4)}");
    }

    private static void CreateItemChainsForGifts(bool useVariantItems)
    {
        Balance.BalanceItemSetConfig.UseVariantItemDictionary = useVariantItems;
        User.Level = 10;
        CreateItemChains();
    }

    [Fact]
    public void ArchivingAChainArchivesThePlayersItemsOfItAndNoOthers()
    {
        var makeup = PutItem(0, MakeUp, 3);
        var soap = PutItem(1, BathTime, 2);
        var storedBag = ItemEntityFactory.Create(new(MakeUpBag, 4), "DP");
        Player.Inventory.AddToInventory(storedBag);
        User.AddWonItem(SportsGear, 1, "gift");

        ReachLevelAndArchiveChains(MakeupArchiveLevel);
        Assert.Equal(ArchivedMakeUp, makeup.SetID);
        Assert.Equal(ArchivedMakeUpBag, Player.Inventory.InventoryItems[0].SetID);
        Assert.Equal(BathTime, soap.SetID);
        Assert.Equal([$"{SportsGear}_1"], GetWonItemCodes());

        ReachLevelAndArchiveChains(SportsArchiveLevel);
        Assert.Equal([$"{ArchivedSportsGear}_1"], GetWonItemCodes());
    }

    [Fact]
    public void ArchivingAChainMakesItsSecondGenerationActive()
    {
        Assert.Equal(MakeUp, ItemChains.GetActiveLinkSetID(MakeUp));
        var oldLipstick = PutItem(0, MakeUp, 3);

        ReachLevelAndArchiveChains(MakeupArchiveLevel);
        User.AddWonItem(HairAndHats, 2, "gift");
        Assert.Equal([$"{SecondGenerationHairAndHats}_2"], GetWonItemCodes());
        Assert.Equal($"{SecondGenerationMakeUp}_3", $"{Board.GetBoardItemData(MakeUp, 3)}");
        Assert.All(GetItemData<BoardItemData>(BeautyParcel, 1).GetSpawnedItems()!, entry =>
            Assert.InRange(entry.itemData.SetID, SecondGenerationMakeUp, SecondGenerationHairAndHats)
        );

        // The archived lipstick is still a lipstick.
        Assert.Equal(1, Player.GetActiveBoardItemCount(3, MakeUp));
        Assert.Equal($"{MakeUp}_3", $"{Board.GetExactItemData(oldLipstick.ToItemInfo())}");
    }

    /// <summary>
    /// The shelf takes only a spawner of the top level, 8, and two of level 7 merge into one. The trade leaves the player what is needed
    /// for that.
    /// </summary>
    /// <param name="isShelved">True if a spawner of this chain is on the shelf already.</param>
    /// <param name="storedLevels">The levels of the spawners in the inventory.</param>
    /// <param name="wonLevels">The levels of the spawners among the won items.</param>
    /// <param name="keptStoredLevels">The levels that remain in the inventory.</param>
    /// <param name="keptWonLevels">The levels that remain among the won items.</param>
    [Theory]
    [InlineData(false, new[] { 6, 7, 3 }, new[] { 7, 2 }, new[] { 7 }, new[] { 7 })]
    [InlineData(false, new[] { 5, 1 }, new[] { 3, 2 }, new[] { 5, 1 }, new[] { 3, 2 })]
    [InlineData(true, new[] { 6, 7, 3 }, new[] { 7, 2 }, new int[0], new int[0])]
    public void TradingAChainKeepsOnlyTheSpawnersThatCanBeMergedIntoOneForTheShelf(
        bool isShelved,
        int[] storedLevels,
        int[] wonLevels,
        int[] keptStoredLevels,
        int[] keptWonLevels
    )
    {
        foreach (int level in storedLevels)
            Player.Inventory.AddToInventory(ItemEntityFactory.Create(new(MakeUpBag, level), "DP"));
        foreach (int level in wonLevels)
            User.AddWonItem(MakeUpBag, level, "gift");
        ReachLevelAndArchiveChains(MakeupArchiveLevel);
        if (isShelved)
            Assert.True(TryPutSpawnerOnShelf(ArchivedMakeUpBag));

        ItemChains.RemoveSpareSpawners([], ArchivedMakeUpBag);

        Assert.Equal(keptStoredLevels, Player.Inventory.InventoryItems.Select(item => item.Level));
        Assert.Equal(keptWonLevels, User.ActiveRewards.Select(reward => reward.Level));
    }

    /// <summary>The new hair things have no price of their own and take that of the old ones.</summary>
    [Fact]
    public void HotSalesOfferOnlyTheActiveGenerationOfAnItem()
    {
        ReachLevelAndArchiveChains(MakeupArchiveLevel);
        var prices = new (int Set, int Gems)[] { (MakeUp, 3), (SecondGenerationMakeUp, 8), (HairAndHats, 5) };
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
            [($"{SecondGenerationMakeUp}_4", 8), ($"{SecondGenerationHairAndHats}_4", 5)],
            catalogue.GetProductsByItemSet().SelectMany(set => set.Items).Select(item => ($"{item.ItemInfo}", item.GemCost))
        );
    }

    [Fact]
    public void TheLastSpawnerOfAChainCannotBeSold()
    {
        PutItem(0, MakeUpBag, 6);
        Assert.True(TryPutSpawnerOnShelf(SportsBag));
        Assert.False(ItemChains.IsSpawnerSellable(MakeUpBag, 6));
    }

    [Fact]
    public void AnArchivedSpawnerCanBeSoldOnceNoTaskRequiresItsProducts()
    {
        PutItem(0, MakeUpBag, 6);
        User.Level = MakeupArchiveLevel;
        var task = new BoardTaskItem { Goals = [new(HairAndHats, 5, 1)], BoardTaskType = BoardTaskType.Sweeper };
        Player.BoardTask.ActiveTasks.Add(task);
        ReachLevelAndArchiveChains(MakeupArchiveLevel);
        PutItem(1, SecondGenerationMakeUpBag, 5);

        Assert.False(ItemChains.IsSpawnerSellable(ArchivedMakeUpBag, 6));
        Player.BoardTask.ActiveTasks.Remove(task);
        Assert.True(ItemChains.IsSpawnerSellable(ArchivedMakeUpBag, 6));

        // The last spawner of the second generation stays protected.
        Assert.False(ItemChains.IsSpawnerSellable(SecondGenerationMakeUpBag, 5));
    }

    [Fact]
    public void AStartArchivesItemsWhoseArchiveLevelThePlayerHasPassed()
    {
        PutItem(0, MakeUpBag, 4);
        PutItem(1, Sportswear, 2);
        User.AddWonItem(HairAndHats, 3, "gift");
        User.Level = SportsArchiveLevel;
        Restart();

        var itemsOnBoard = Player.Positions.Take(2).Select(position => $"{position.Item}");
        Assert.Equal([$"{ArchivedMakeUpBag}_4", $"{ArchivedSportswear}_2"], itemsOnBoard);
        Assert.Equal([$"{ArchivedHairAndHats}_3"], GetWonItemCodes());
        Assert.Equal(
            [SecondGenerationMakeUpBag, SecondGenerationSportsBag, Bathroom, WishingTree, SewingBox],
            ItemChains.GetGuaranteedSpawnerLevelsBySetId().Keys
        );

        // One trade for the make-up bags and one for the sports bags, and none again at the next start.
        Assert.Equal(2, Player.Inventory.ArchiveTaskItems.Count);
        Restart();
        Assert.Equal(2, Player.Inventory.ArchiveTaskItems.Count);
    }

    [Fact]
    public void AnOpenTradeKeepsItsRewardWhenTheConfigChanges()
    {
        const int OldReward = 125,
            NewReward = 60;
        PutItem(0, MakeUpBag, 4);
        PutItem(1, Sportswear, 2);
        User.Level = SportsArchiveLevel;
        Restart();

        var links = RemoteFeatures
            .ItemChains.Value.ItemChains!.SelectMany(chain => chain.Links)
            .ToList()
            .FindAll(link => link.ArchiveReward != null);
        var usualRewards = links.ConvertAll(link => link.ArchiveReward);
        links.ForEach(link => link.ArchiveReward = new() { SetID = NewReward, Level = 1 });
        Restart();
        var rewards = new[] { 0, 1, 2 }.Select(chain => ItemChains.GetArchiveReward(new(chain, 0))!.Id).ToList();

        // Other tests use the same config, so the usual rewards are restored.
        foreach (var (link, reward) in links.Zip(usualRewards))
            link.ArchiveReward = reward;

        // Only the trades of the make-up and the sports chain were open.
        Assert.Equal([OldReward, OldReward, NewReward], rewards);
    }

    /// <summary>
    /// The config may raise the player level at which the second generation starts, after the player has got a spawner of that generation.
    /// </summary>
    [Theory]
    [InlineData(SportsBag, Sportswear, Sportswear)]
    [InlineData(SecondGenerationSportsBag, SecondGenerationSportswear, ArchivedSportswear)]
    public void APlayerWithASecondGenerationSpawnerKeepsItsGenerationActive(
        int spawnerOnBoard,
        int activeSportswear,
        int savedIdOfOldSportswear
    )
    {
        PutItem(0, spawnerOnBoard, 5);
        User.Level = SportsArchiveLevel - 2;
        CreateItemChains();
        Assert.Equal(activeSportswear, ItemChains.GetActiveLinkSetID(Sportswear));
        Assert.Equal(savedIdOfOldSportswear, ItemChains.GetSetIdOrArchivedSetId(Sportswear));
    }

    /// <summary>The chest contains a sports bag of level 5, which is worth 16 of level 1, and an item that is always given.</summary>
    [Theory]
    [InlineData(new int[0], new[] { 5 })]
    [InlineData(new[] { 5 }, new int[0])]
    [InlineData(new[] { 4 }, new[] { 4 })]
    [InlineData(new[] { 3, 1 }, new[] { 4, 2, 1 })]
    public void AChestGivesOnlyThePartOfASpawnerThatThePlayerStillNeeds(int[] ownedLevels, int[] givenLevels)
    {
        foreach (int level in ownedLevels)
            User.AddWonItem(SecondGenerationSportsBag, level, "gift", isExactSet: true);
        List<RegularReward> chest =
        [
            new() { ItemSet = SecondGenerationSportsBag, ItemLevel = 5 },
            new() { ItemSet = SportsBag, ItemLevel = 2 },
        ];

        var rewards = ItemChains.GetChestWithoutOwnedSpawners(chest).Select(reward => (reward.ItemSet, reward.ItemLevel));
        Assert.Equal([.. givenLevels.Select(level => (SecondGenerationSportsBag, level)), (SportsBag, 2)], rewards);
    }

    [Fact]
    public void ATradeExpiresOnlyAfterThePlayerWasNotifiedOfIt()
    {
        var (makeupLink, sportsLink) = (new ItemLinkID(0, 0), new ItemLinkID(1, 0));
        long end = ItemChains.GetArchiveTaskEndTime();
        Player.Inventory.ArchiveTaskItems = [new(end, makeupLink), new(end, sportsLink) { Activated = true }];
        var removed = new RecordedEvents<BoardEvents.RemoveArchiveTask>();

        Engine.ShiftClock(end - DateUtils.GetCurrentUnixSeconds() - 1);
        FeatureHandlers.UpdateFeatures();
        Assert.Empty(removed);

        Engine.ShiftClock(1);
        FeatureHandlers.UpdateFeatures();
        Assert.Equal(sportsLink.Value, (int)Assert.Single(removed).LinkID);
        Assert.True(Assert.Single(Player.Inventory.ArchiveTaskItems).IsWaitingForActivation());
    }

    [Theory]
    [InlineData(-200_000)]
    [InlineData(200_000)]
    public void ATradeKeepsItsEndWhenTheClockIsSetWrongAndThenCorrected(int errorSeconds)
    {
        long end = ItemChains.GetArchiveTaskEndTime();
        Player.Inventory.ArchiveTaskItems = [new(end, new ItemLinkID(1, 0)) { Activated = true }];
        foreach (var change in new[] { errorSeconds, -errorSeconds })
        {
            Engine.ShiftClock(change);
            Player.ShiftAllTimers(change * 1000L);
            FeatureHandlers.UpdateFeatures();
        }
        Assert.Equal(end, Assert.Single(Player.Inventory.ArchiveTaskItems).EndTimeSeconds);
    }

    /// <summary>Other tasks are replaced when the trade archives the items that they need.</summary>
    [Theory]
    [InlineData(BoardTaskType.Default, 0)]
    [InlineData(BoardTaskType.Default, MakeupArchiveLevel - 1)]
    [InlineData(BoardTaskType.GemIndex, 0)]
    [InlineData(BoardTaskType.GemIndex, MakeupArchiveLevel)]
    public void TheMakeupTradeIsOfferedIfTheTaskThatRequiresItsItemsCanBeReplaced(BoardTaskType type, int createdAtLevel) =>
        Assert.True(IsMakeupTradeOffered(new() { BoardTaskType = type, CreatedAtLevel = createdAtLevel }, MakeUpBag));

    [Fact]
    public void TheMakeupTradeWaitsForASweeperTaskThatRequiresItsItems() =>
        Assert.False(IsMakeupTradeOffered(new() { BoardTaskType = BoardTaskType.Default, IsSweeperTask = true }, MakeUpBag));

    [Fact]
    public void TheMakeupTradeWaitsForATimeLimitedTaskThatRequiresItsItems() =>
        Assert.False(IsMakeupTradeOffered(new() { BoardTaskType = BoardTaskType.TimeLimited }, MakeUpBag));

    [Fact]
    public void TheMakeupTradeWaitsForAGemTaskOfAnEarlierLevelThatRequiresItsItems() =>
        Assert.False(
            IsMakeupTradeOffered(new() { BoardTaskType = BoardTaskType.GemIndex, CreatedAtLevel = MakeupArchiveLevel - 1 }, MakeUpBag)
        );

    [Fact]
    public void TheMakeupTradeDoesNotWaitForATaskThatRequiresItemsOfAnotherChain() =>
        Assert.True(IsMakeupTradeOffered(new() { BoardTaskType = BoardTaskType.Default, IsSweeperTask = true }, SportsBag));

    private static bool IsMakeupTradeOffered(BoardTaskItem task, int requiredSet)
    {
        OpenMakeupTrade();
        Player.BoardTask.TimeLimitedTaskEntity = new() { TaskEndTime = DateUtils.GetCurrentUnixMilliseconds() + 60_000 };
        task.Goals = [new() { ItemSet = requiredSet, ItemLevel = 4 }];
        Player.BoardTask.ActiveTasks = [task];
        return new ArchiveOfferPopupHandler().GetDuePopupRequest() != null;
    }

    [Fact]
    public void ATradeIsOfferedOnlyAfterTheLevelUpPopup()
    {
        OpenMakeupTrade();
        Assert.NotNull(new ArchiveOfferPopupHandler().GetDuePopupRequest());
        User.TempLevelUpPopupInfo = new() { Set = true };
        Assert.Null(new ArchiveOfferPopupHandler().GetDuePopupRequest());
    }

    /// <summary>
    /// The player must keep a make-up bag of level 4, or two of level 3 to merge into it. Coffee machines have no such rule.
    /// </summary>
    [Theory]
    [InlineData(MakeUpBag, new[] { 4, 3, 3 }, 3, true)]
    [InlineData(MakeUpBag, new[] { 4, 3, 3 }, 4, false)]
    [InlineData(MakeUpBag, new[] { 4, 4 }, 4, true)]
    [InlineData(MakeUpBag, new[] { 3, 3, 1 }, 3, false)]
    [InlineData(CoffeeMachine, new[] { 3, 3 }, 3, true)]
    public void ASpawnerCanBeSoldOnlyIfTheGuaranteedOneRemains(int set, int[] levelsOnBoard, int soldLevel, bool isSellable)
    {
        foreach (var (cell, level) in levelsOnBoard.Index())
            PutItem(cell, set, level);
        Assert.Equal(isSellable, ItemChains.IsSpawnerSellable(set, soldLevel));
    }

    [Fact]
    public void TheLowerGuaranteeOfALaterPlayerLevelDoesNotMakeASpawnerSellable()
    {
        User.Level = 8;
        ItemChains.GetSpawnerGuarantees()[^1].SpawnerList.Find(spawner => spawner.SetID == MakeUpBag)!.SpawnerLevel = 3;
        PutItem(0, MakeUpBag, 3);
        PutItem(1, MakeUpBag, 3);
        Assert.Equal(3, ItemChains.GetGuaranteedSpawnerLevelsBySetId()[MakeUpBag]);
        Assert.False(ItemChains.IsSpawnerSellable(MakeUpBag, 3));
    }

    [Fact]
    public void ASpawnerCanBeSoldIfAnotherIsInTheInventoryOrAmongTheWonItems()
    {
        PutItem(0, MakeUpBag, 4);
        Assert.False(ItemChains.IsSpawnerSellable(MakeUpBag, 4));
        Player.Inventory.AddToInventory(ItemEntityFactory.Create(new(MakeUpBag, 4), "gift"));
        Assert.True(ItemChains.IsSpawnerSellable(MakeUpBag, 4));
        Player.Inventory.ClearItems();
        Assert.False(ItemChains.IsSpawnerSellable(MakeUpBag, 4));
        User.AddWonItem(MakeUpBag, 4, "gift");
        Assert.True(ItemChains.IsSpawnerSellable(MakeUpBag, 4));
    }

    [Fact]
    public void TheShelfTakesOneSpawnerOfAnArchivedChain()
    {
        var inventory = Player.Inventory;
        var topSpawner = GetItemData<BoardItemData>(MakeUpBag, 8);
        Assert.False(inventory.BelongsOnSpawnerShelf(topSpawner));

        ReachLevelAndArchiveChains(MakeupArchiveLevel);
        // Levels 1 to 3 are parts of a spawner.
        Assert.False(inventory.BelongsOnSpawnerShelf(GetItemData<BoardItemData>(MakeUpBag, 3)));
        Assert.True(inventory.BelongsOnSpawnerShelf(GetItemData<BoardItemData>(MakeUpBag, 4)));

        Assert.True(TryPutSpawnerOnShelf(ArchivedMakeUpBag));
        Assert.False(inventory.BelongsOnSpawnerShelf(topSpawner));
    }

    [Fact]
    public void AShelvedItemThatIsNoSpawnerIsRemovedFromTheShelf()
    {
        var inventory = Player.Inventory;
        ReachLevelAndArchiveChains(MakeupArchiveLevel);
        Assert.True(TryPutSpawnerOnShelf(ArchivedMakeUpBag));
        Assert.Empty(inventory.RemoveInvalidShelvedSpawners());

        inventory.SpawnerItems[0].ItemEntity!.Level = 2;
        Assert.Single(inventory.RemoveInvalidShelvedSpawners());
        Assert.Empty(inventory.SpawnerItems);
    }

    private static void Restart()
    {
        CloseGame();
        CreateItemChains();
        ItemChains.ArchiveOverdueLinks();
    }

    private static void OpenMakeupTrade()
    {
        User.Level = MakeupArchiveLevel;
        Player.Inventory.ArchiveTaskItems = [new(ItemChains.GetArchiveTaskEndTime(), ItemChains.FindLinkOfItemSet(MakeUpBag)!.LinkID)];
    }

    /// <summary>Puts a spawner of the top level on the shelf.</summary>
    private static bool TryPutSpawnerOnShelf(int spawnerSet)
    {
        var link = ItemChains.FindLinkOfItemSet(spawnerSet == ArchivedMakeUpBag ? MakeUpBag : spawnerSet)!;
        return Player.Inventory.TryAddToSpawnerShelf(ItemEntityFactory.Create(new(spawnerSet, 8), "DP"), link, ItemChains);
    }

    /// <summary>Brings the player to a level and archives the chains that end there.</summary>
    private static void ReachLevelAndArchiveChains(int level)
    {
        User.Level = level;
        var retiring = ItemChains.GetItemLinksAtArchiveLevel(User.Level);
        ItemChains.ArchiveOwnedItems(retiring, retiring.ConvertAll(link => ItemChains.GetItemChain(link.ChainIndex)!.FindLinkByIndex(1)!));
    }
}
