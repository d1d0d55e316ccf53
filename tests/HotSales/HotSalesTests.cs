using Tests.ModelTests;
using Tests.ShopTests;
using Tests.TasksTests;
using static RibbonRoom.HotSalesHandler;

namespace Tests.HotSalesTests;

/// <summary>Hot sales are a shelf in the shop with a limited stock, which is restocked every six hours.</summary>
public class HotSalesTests
{
    private const int SecondsPerDay = 86_400;

    /// <summary>The time after which the shelf is restocked, in seconds.</summary>
    private const int RestockPeriodSeconds = 6 * 3600;
    private static ItemCollectionHandler ItemAlbum => ItemCollectionHandler.Current!;

    private static HotSalesSlot GetFirstGemSlot() => ShopGame.HotSales.Slots.First(slot => !slot.IsPaidByAd());

    [Fact]
    public void AnItemCanBeBoughtUntilItIsSoldOutAndTheShelfSurvivesARestart()
    {
        using var game = new ShopGame().StartAtLevel(5, gems: 100);
        game.User.RemoveAllWonItems();
        var slot = GetFirstGemSlot();
        var shown = new RecordedEvents<ReportEvents.HotSalesItemShown>();
        game.TapAll("ShopButton");
        Assert.Equal(ShopGame.HotSales.Slots.Select(each => (each, HotSalesSlot.SalePlace.Shop)), shown.Select(e => (e.Slot, e.Location)));
        var card = Node.Root.GetComponentsInChildren<ShelfCard>().Single(card => card.Slot == slot);
        // A tap on the card explains the item and buys nothing.
        game.Tap(Camera.WorldToScreen(card.Node.WorldPosition));
        game.WaitUntilIdle();
        Assert.Equal((nameof(ItemTreePopup), 100), (game.PopupName, game.User.Gem));
        game.PressKey(Key.Escape);
        game.WaitUntilIdle();
        // One tap more than there are items.
        for (int tap = 0; tap <= slot.InitialStock; tap++)
        {
            game.Tap(Camera.WorldToScreen(card.PriceButton.Node.WorldPosition));
            game.CloseRewardsPopup();
        }

        int gemsLeft = 100 - slot.InitialStock * slot.GemCost;
        Assert.Equal(slot.InitialStock, game.CountWonItems(slot.ItemInfo));
        Assert.Equal((gemsLeft, gemsLeft), (game.User.Gem, game.DisplayedGems));
        Assert.Equal(slot.ItemInfo.GetSprite(), ShopGame.NewestWonItemSprite);
        // Reports name the purchase from which an item comes.
        var bought = game.User.ActiveRewards.Last(reward => reward.ToItemInfo() == slot.ItemInfo);
        Assert.Equal("hotsales_gemspend", bought.RewardHistoryEntity!.HistoryRecordList[^1].Trigger);
        string shelfBefore = DescribeShelf();
        game.Restart(60);
        Assert.Equal(shelfBefore, DescribeShelf());
    }

    [Fact]
    public void ANewVersionOfTheConfigRestocksTheShelf()
    {
        using var game = new ShopGame().StartAtLevel(5);
        ShopGame.HotSales.Slots[0].SlotEntity.RemainingCount = 0;

        game.Master.BoardEntity.FeatureEntity!.HotSalesEntity!.Version--;
        game.User.SaveBoard();
        game.Restart(60);
        Assert.All(ShopGame.HotSales.Slots, each => Assert.Equal(each.InitialStock, each.SlotEntity.RemainingCount));
    }

    [Fact]
    public void TheSlotForAnAdComesFirstAndTheOthersFollowByPrice()
    {
        using var game = new ShopGame(developer: true).StartAtLevel(5, gems: 100);
        for (int shelf = 0; shelf < 6; shelf++, game.ShiftClock(RestockPeriodSeconds), game.RunFor(0.5f))
        {
            var slots = ShopGame.HotSales.Slots;
            Assert.Equal([true, false], slots.Select(slot => slot.IsPaidByAd()).Distinct());
            var prices = slots.Where(slot => !slot.IsPaidByAd()).Select(slot => slot.GemCost).ToList();
            Assert.Equal(prices.Order(), prices);
            // The stock depends on the position on the shelf.
            Assert.Equal(HotSalesFeature.Config.Value.InitialStocks.Take(slots.Count), slots.Select(slot => slot.InitialStock));
        }
    }

    [Fact]
    public void ThreePaidRefreshesAreAllowedInEachPeriod()
    {
        using var game = new ShopGame().StartAtLevel(5, gems: 100);
        game.TapAll("ShopButton", "GemRefreshButton", "GemRefreshButton", "GemRefreshButton");
        Assert.Null(HeadlessEngine.FindVisibleNode("GemRefreshButton"));
        const int CostOfThreeRefreshes = 15;
        Assert.Equal(GemRefreshResult.FailCapOverflow, ShopGame.HotSales.TryRefreshWithGems());
        Assert.Equal(100 - CostOfThreeRefreshes, game.User.Gem);

        // Three periods later the shelf is restocked once, and not three times.
        var refreshes = new RecordedEvents<ShelfEvents.ShelfRestocked>();
        game.ShiftClock(3 * RestockPeriodSeconds);
        game.RunFor(0.5f);
        Assert.Single(refreshes, restocked => restocked.Shelf == ShopGame.HotSales);
        Assert.NotNull(HeadlessEngine.FindVisibleNode("GemRefreshButton"));
    }

    [Fact]
    public void AfterAClockThatWasAheadTheShelfIsStillRestockedWithinOnePeriod()
    {
        using var game = new ShopGame().StartAtLevel(5);
        game.ShiftClock(3 * SecondsPerDay);
        game.RunFor(0.5f);
        game.ShiftClock(-3 * SecondsPerDay);
        game.RunFor(0.5f);
        Assert.InRange(ShopGame.HotSales.MsUntilRefresh, 1, RestockPeriodSeconds * 1000);
    }

    [Fact]
    public void AWatchedAdRestocksTheShelfOncePerPeriodAndOnlyUpToAPlayerLevel()
    {
        using var game = new ShopGame(developer: true).StartAtLevel(5);
        ShopGame.HotSales.Slots[0].SlotEntity.RemainingCount = 0;
        game.TapAll("ShopButton", "AdRefreshButton");
        game.RunFor(AdClip.DurationSeconds);
        game.WaitUntilIdle();
        Assert.All(ShopGame.HotSales.Slots, slot => Assert.Equal(slot.InitialStock, slot.SlotEntity.RemainingCount));
        Assert.Null(HeadlessEngine.FindVisibleNode("AdRefreshButton"));
        Assert.False(ShopGame.HotSales.CanRefreshForAd);
        ShopGame.HotSales.ResetPaidRefreshCounts();
        Assert.True(ShopGame.HotSales.CanRefreshForAd);
        game.User.Level = 20;
        Assert.False(ShopGame.HotSales.CanRefreshForAd, "It is offered above the highest level");
        game.PressEscape();
        game.TapAll("ShopButton");
        Assert.Null(HeadlessEngine.FindVisibleNode("AdRefreshButton"));
        Assert.NotNull(HeadlessEngine.FindVisibleNode("GemRefreshButton"));
    }

    [Fact]
    public void BuyingWithoutGemsShowsAMessageAndOpensTheGemShop()
    {
        using var game = new ShopGame(developer: true).StartAtLevel(5);
        game.User.Gem = 0;
        game.TapAll("ShopButton");
        var card = Node.Root.GetComponentInChildren<ShopHotSalesView>()!.Cards.First(card => card.Slot.PriceType == ShelfSlotPriceType.Gem);
        Assert.Contains(
            $"“{LocalizedTexts.Get("key_not_enough_gem")}”",
            ReactionRecorder.RunAndGetReactions(game, () => game.TapOn(card.PriceButton.Node))
        );
        // Gems that the player buys now are reported as bought for the hot sales.
        Assert.Equal(ShopReason, PopupManager.FindActivePopup<ShopPopup>()!.GetOpenReason());
    }

    [Fact]
    public void AWatchedAdGrantsTheTappedItemEvenIfTheShelfIsRestockedMeanwhile()
    {
        using var game = new ShopGame().StartAtLevel(5);
        var tapped = ShopGame.HotSales.Slots[0];
        tapped.SlotEntity.Type = (int)HotSalesSlot.Type.Rewarded;
        game.TapAll("ShopButton");
        game.Tap("SaleCard");
        game.RunFor(1);
        game.ShiftClock(RestockPeriodSeconds);
        game.RunFor(AdClip.DurationSeconds);
        Assert.DoesNotContain(tapped, ShopGame.HotSales.Slots);
        game.CloseRewardsPopup();
        Assert.Equal(1, game.CountWonItems(tapped.ItemInfo));
        var won = game.User.ActiveRewards.Last(reward => reward.ToItemInfo() == tapped.ItemInfo);
        Assert.Equal("hotsales_rv", won.RewardHistoryEntity!.HistoryRecordList[^1].Trigger);
    }

    [Fact]
    public void TheItemTreeSellsAnItemThatIsOnSale()
    {
        using var game = new ShopGame().StartAtLevel(5);
        game.User.RemoveAllWonItems();
        var slot = GetFirstGemSlot();
        game.User.ChangeGems(slot.GemCost - game.User.Gem);
        ItemTreePopup.Open(slot.ItemInfo);
        game.WaitUntilIdle();
        var (sold, shown) = (new RecordedEvents<ReportEvents.HotSalesItemBought>(), new RecordedEvents<ReportEvents.HotSalesItemShown>());
        game.Tap("ItemTreeSaleButton");
        game.RunFor(2);
        Assert.Equal(nameof(RewardsShowPopup), game.PopupName);
        Assert.Equal(
            (HotSalesSlot.SalePlace.ItemTree, HotSalesSlot.SalePlace.ItemTree),
            (Assert.Single(sold).Location, Assert.Single(shown).Location)
        );
        game.CloseRewardsPopup();
        Assert.Equal((1, 0), (game.CountWonItems(slot.ItemInfo), game.User.Gem));
        Assert.Equal(slot.ItemInfo.GetSprite(), ShopGame.NewestWonItemSprite);
    }

    [Fact]
    public void TheItemTreeOpensTheShopIfThePlayerHasTooFewGems()
    {
        using var game = new ShopGame().StartAtLevel(5);
        var slot = GetFirstGemSlot();
        slot.SlotEntity.GemPrice = 4;
        game.User.Gem = slot.GemCost - 1;
        ItemTreePopup.Open(slot.ItemInfo);
        game.WaitUntilIdle();
        var missingGems = new RecordedEvents<PurchaseEvents.OpenShopForMissingGems>();
        game.TapAll("ItemTreeSaleButton");
        Assert.Equal((nameof(ShopPopup), 1), (game.PopupName, PopupManager.GetActivePopupCount()));
        // The offers of the shop must cover the whole price, and not only the missing gem.
        Assert.Equal(slot.GemCost, Assert.Single(missingGems).RequiredGems);
        game.User.Gem = 0;
        // Gems that the player buys now are reported as bought for the hot sales.
        game.TapAll("GemRefreshButton");
        Assert.Equal(ShopReason, PopupManager.FindActivePopup<ShopPopup>()!.GetOpenReason());
    }

    [Fact]
    public void TheItemTreeShowsThatAnItemIsSoldOut()
    {
        using var game = new ShopGame().StartAtLevel(5);
        var slot = GetFirstGemSlot();
        slot.SlotEntity.RemainingCount = 1;
        game.User.Gem = slot.GemCost;
        ItemTreePopup.Open(slot.ItemInfo);
        game.WaitUntilIdle();
        game.Tap("ItemTreeSaleButton");
        game.CloseRewardsPopup();
        Assert.Contains(
            LocalizedTexts.Get("key_back_soon"),
            HeadlessEngine.FindVisibleNode("ItemTreeSaleButton")!.GetComponentsInChildren<Label>(activeOnly: true).Select(text => text.Text)
        );
        Assert.Contains(
            $"“{LocalizedTexts.Get("key_out_of_stock")}”",
            ReactionRecorder.RunAndGetReactions(game, () => game.Tap("ItemTreeSaleButton"))
        );
    }

    [Fact]
    public void OnlyTheItemTreeOfASetThatIsOnSaleHasASalesPanel()
    {
        using var game = new ShopGame().StartAtLevel(5);
        var setsOnSale = ShopGame.HotSales.Slots.Select(slot => slot.ItemInfo.SetID).ToHashSet();
        var otherSet = Enumerable
            .Range(10, 20)
            .First(set => !setsOnSale.Contains(set) && game.Board.BoardData.GetBoardItemSet(set) != null);
        Assert.True(HasSalesPanel(GetFirstGemSlot().ItemInfo.SetID));
        Assert.False(HasSalesPanel(otherSet));

        bool HasSalesPanel(int set)
        {
            ItemTreePopup.Open(new(set, 1));
            game.WaitUntilIdle();
            var isVisible = HeadlessEngine.FindVisibleNode("ItemTreeShopPanel") != null;
            game.PressKey(Key.Escape);
            game.WaitUntilIdle();
            return isVisible;
        }
    }

    [Fact]
    public void AnItemOnSaleIsReportedForEachPieceThatACustomerWants()
    {
        using var game = new ShopGame().StartAtLevel(5);
        var (slot, shown) = (GetFirstGemSlot(), new RecordedEvents<ReportEvents.HotSalesItemShown>());
        var order = BoardTaskItem.CreateShortTask([new(slot.ItemInfo.SetID, slot.ItemInfo.Level, 2)], 10, 0);
        TaskAnalytics.ReportTaskShown(order, game.Master.BoardEntity, eventEntity: null);
        Assert.Equal([slot.SlotEntity, slot.SlotEntity], shown.Select(report => report.Slot.SlotEntity));
    }

    [Fact]
    public void SalesBeginAtTheirStartTimeAndUnlockLevelWithNewRefreshes()
    {
        using var game = new ShopGame().StartAtLevel(5, gems: 100);
        var config = SaveSnapshot.Create(HotSalesFeature.Config.Value);
        Assert.Equal(GemRefreshResult.Success, ShopGame.HotSales.TryRefreshWithGems());
        config.InitialStartTimeMs = DateUtils.GetCurrentUnixMilliseconds() + 60_000;
        ShopGame.HotSales.OnDisabledByConfig();
        ModelTestBase.CloseGame();
        var sales = new HotSalesHandler(config, game.Master.BoardEntity);
        sales.Initialize();
        Assert.False(sales.IsActive);
        Assert.Empty(sales.Slots);

        game.ShiftClock(61);
        config.UnlockedLevel = game.User.Level + 1;
        sales.UpdateFeature();
        Assert.False(sales.IsActive);
        config.UnlockedLevel--;
        sales.OnLevelUp();
        Assert.True(sales.IsActive);
        Assert.NotEmpty(sales.Slots);
        Assert.Equal(0, game.Master.BoardEntity.FeatureEntity!.HotSalesEntity!.GemRefreshCount);
    }

    [Theory]
    [InlineData(0, 250, 300)]
    [InlineData(0, 300, 400)]
    [InlineData(1000, 1001, 1100)]
    [InlineData(1000, 950, 1000)]
    public void PeriodsEndAtFixedTimesAfterTheirOrigin(long origin, long now, long end) =>
        Assert.Equal(end, ShopHelper.GetNextPeriodStart(origin, periodMs: 100, now));

    /// <summary>A slot sells an item one to three levels below the wanted one. The item of level 5 is not sold for an ad.</summary>
    [Theory]
    [InlineData(7, false, "4 5 6")]
    [InlineData(7, true, "4 6 7")]
    [InlineData(2, false, "1")]
    [InlineData(12, false, "9")]
    public void ASlotOffersAnItemSomeLevelsBelowTheWantedOne(int wantedLevel, bool isPaidByAd, string offeredLevels)
    {
        using var game = new ShopGame().StartAtLevel(5);
        var picker = CreatePicker(game, [new(ItemSetIDs.MakeUp, wantedLevel)], 3, isPaidByAd);
        var offered = Enumerable.Range(0, 60).Select(_ => picker.PickSlots().Single().ItemInfo).ToList();
        Assert.All(offered, item => Assert.Equal(ItemSetIDs.MakeUp, item.SetID));
        Assert.Equal(offeredLevels, string.Join(' ', offered.Select(item => item.Level).Distinct().Order()));
    }

    [Fact]
    public void SlotsForGemsGetTheMostValuableWantedItemsAndEachSetIsLimited()
    {
        using var game = new ShopGame().StartAtLevel(5);
        ItemInfo[] wanted = [new(ItemSetIDs.HairAndHats, 4), new(ItemSetIDs.MakeUp, 7), new(ItemSetIDs.MakeUp, 6)];
        var slots = CreatePicker(game, wanted, sameSetMax: 1, true, false).PickSlots();
        Assert.Equal(
            [(2, ItemSetIDs.MakeUp, false), (1, ItemSetIDs.HairAndHats, true)],
            slots.Select(slot => (slot.ID, slot.ItemInfo.SetID, slot.GemPrice == 0))
        );
    }

    [Fact]
    public void WithoutWantedItemsOnlyItemsThatThePlayerCanMakeAreOnSale()
    {
        using var game = new ShopGame().StartAtLevel(5);
        var picker = CreatePicker(game, [], 3, false);
        Assert.All(Enumerable.Range(0, 30).Select(_ => picker.PickSlots().Single()), slot =>
            Assert.NotEqual(UnobtainableSetId, slot.ItemInfo.SetID)
        );
    }

    [Fact]
    public void AnItemThatThePlayerHasNotDiscoveredIsNotOnSale()
    {
        using var game = new ShopGame().StartAtLevel(5);
        var picker = CreatePicker(game, [new(ItemSetIDs.MakeUp, 7)], 3, false);
        foreach (int level in (int[])[4, 6])
            ItemAlbum.SetDiscoveryState(ItemAlbum.FindElement(new(ItemSetIDs.MakeUp, level))!, ItemCollectionElement.Type.Unknown);
        Assert.All(Enumerable.Range(0, 20).Select(_ => picker.PickSlots().Single()), slot =>
            Assert.Equal(new(ItemSetIDs.MakeUp, 5), slot.ItemInfo)
        );
    }

    /// <summary>When the tasks come from a fixed list, the sales look for the first task on it that the player cannot complete yet.</summary>
    [Fact]
    public void SalesHelpWithTheFirstTaskThatThePlayerCannotComplete()
    {
        using var game = new ShopGame().StartAtLevel(5);
        var tasks = game.Master.BoardEntity.BoardTask;
        var activeTasks = tasks.ActiveTasks;
        var picker = CreatePicker(game, [], 3, false);
        (tasks.DynamicTaskEnabled, tasks.ActiveTasks, picker.TesterLog) = (false, activeTasks, HotSalesTesterLog.Instance);
        var helpedTask = FindHelpedTask();
        for (int task = 0; task < activeTasks.Count; task++)
            game.PutItemsForTasks();
        Assert.Equal(tasks.GetMinUncompletedTaskNo(), helpedTask);
        Assert.DoesNotContain(FindHelpedTask(), tasks.GetCompletableTaskNumbers(game.Master.BoardEntity));

        int FindHelpedTask()
        {
            Assert.Single(picker.PickSlots());
            var taskRange = HotSalesTesterLog.Instance.GetLogEntries().First(item => item.Title.Contains("[1S]")).LogText;
            return int.Parse(taskRange.Split('[', ',')[1]);
        }
    }

    /// <summary>At a higher level, new item sets replace old ones. A new set may have its own price, or the price of the old set.</summary>
    [Fact]
    public void AfterAnItemSetIsReplacedOnlyTheNewItemsAreOnSaleAndAtTheirOwnPrice()
    {
        using var game = new ShopGame().StartAtLevel(16);
        var makeUp = new ItemInfo(ItemSetIDs.MakeUp, 1).ToGrantedItemInfo();
        var hats = new ItemInfo(ItemSetIDs.HairAndHats, 1).ToGrantedItemInfo();
        Assert.NotEqual(ItemSetIDs.MakeUp, makeUp.SetID);
        var catalogue = new HotSalesCatalogue(
            new() { CatalogueSetList = [Row(ItemSetIDs.MakeUp, 3), Row(ItemSetIDs.HairAndHats, 4), Row(makeUp.SetID, 5)] }
        );
        Assert.Equal(
            [(makeUp, 5), (hats, 4)],
            catalogue
                .GetProductsByItemSet()
                .SelectMany(set => set.Items)
                .Select(item => (item.ItemInfo, item.GemCost))
                .OrderByDescending(item => item.GemCost)
        );

        var shelf = CreatePicker(game, [], 9, false, false, false, false).PickSlots().ConvertAll(slot => slot.ItemInfo.ToGrantedItemInfo());
        Assert.Equal(shelf.Distinct(), shelf);
        // An item that was on sale before its set was replaced is sold as the new item.
        Assert.Equal(makeUp, new HotSalesSlot(new() { ItemInfo = new(ItemSetIDs.MakeUp, 1) }).ItemInfo);

        static HotSalesCatalogueConfig.BoardItemSetConfig Row(int set, int cost) =>
            new() { ItemSetID = set, Items = [new() { SetIDLevel = $"{set}_1", GemCost = cost }] };
    }

    [Fact]
    public void TheTesterLogExplainsHowItemsForSaleAreChosenWithoutChangingTheChoice()
    {
        using var game = new ShopGame().StartAtLevel(5);
        var picker = CreatePicker(game, [new(ItemSetIDs.HairAndHats, 4), new(ItemSetIDs.MakeUp, 7)], 1, false, false, true);
        var shelves = new[] { HotSalesTesterLog.Instance, null }.Select(tester =>
        {
            Rng.SetSeed(3);
            picker.TesterLog = tester;
            return string.Join(' ', picker.PickSlots().Select(slot => $"{slot.ItemInfo}:{slot.GemPrice}"));
        });
        Assert.Single(shelves.Distinct());

        var first = HotSalesTesterLog.Instance.GetLogEntries().Where(item => item.Title.StartsWith("SlotID: 1\n")).ToList();
        Assert.Equal(["1S", "2S", "3S", "4S", "5S", "6S"], first.Select(item => item.Title.Split('[', ']')[1]));
        Assert.Contains("(11_8, 4R5)", first[3].LogText);

        // Entries from before the first slot belong to no slot, also in a new log.
        HotSalesTesterLog.Instance.StartNewLog();
        HotSalesTesterLog.Instance.LogPickerStep("1E2", "");
        Assert.StartsWith("SlotID: -1\n[1E2]", Assert.Single(HotSalesTesterLog.Instance.GetLogEntries()).Title);
    }

    private static string DescribeShelf() =>
        string.Join(' ', ShopGame.HotSales.Slots.Select(slot => $"{slot.ItemInfo}:{slot.GemCost}:{slot.RemainingStock}"));

    /// <summary>A set whose items the player cannot make, as no spawner gives them.</summary>
    private const int UnobtainableSetId = 97;

    /// <summary>
    /// Creates a picker for whole item sets in which an item is worth its level and costs as many gems. The player has discovered all items.
    /// </summary>
    /// <param name="wanted">The items that customers want.</param>
    /// <param name="sameSetMax">The most items of one set on the shelf.</param>
    /// <param name="rewardedSlots">For each slot, whether its item is paid for by watching an ad.</param>
    private static HotSalesItemPicker CreatePicker(ShopGame game, ItemInfo[] wanted, int sameSetMax, params bool[] rewardedSlots)
    {
        int[] sets = [ItemSetIDs.MakeUp, ItemSetIDs.HairAndHats, UnobtainableSetId];
        var levels = Enumerable.Range(1, 12);
        var config = new HotSalesConfig
        {
            SameItemSetMax = sameSetMax,
            Slots =
            [
                .. rewardedSlots.Select(
                    (rewarded, i) =>
                        new HotSalesSlotConfig
                        {
                            Properties = new() { SlotID = i + 1, RewardedSlot = rewarded },
                            ItemPicker = new() { RandomizerItemMinusMin = 3, RandomizerItemMinusMax = 1 },
                        }
                ),
            ],
        };
        config.RankConfig.RankSetList =
        [
            .. sets.Select(set => new HotSalesRankConfig.BoardItemSetConfig
            {
                ItemSetID = set,
                Items =
                [
                    .. levels.Select(level => new HotSalesRankConfig.BoardItemConfig { SetIDLevel = $"{set}_{level}", Value = level }),
                ],
            }),
        ];
        config.CatalogueConfig.CatalogueSetList =
        [
            .. sets.Select(set => new HotSalesCatalogueConfig.BoardItemSetConfig
            {
                ItemSetID = set,
                Items =
                [
                    .. levels
                        .Take(9)
                        .Select(level => new HotSalesCatalogueConfig.BoardItemConfig
                        {
                            SetIDLevel = $"{set}_{level}",
                            GemCost = level,
                            Rewarded = level != 5,
                        }),
                ],
            }),
        ];

        foreach (var item in sets.SelectMany(set => levels.Select(level => new ItemInfo(set, level))))
        {
            ItemAlbum.TryMarkDiscovered(item);
            ItemAlbum.TryMarkDiscovered(item.ToGrantedItemInfo());
        }
        var tasks = game.Master.BoardEntity.BoardTask;
        tasks.DynamicTaskEnabled = true;
        tasks.ActiveTasks =
        [
            .. wanted.Select(item => new BoardTaskItem { BoardTaskType = BoardTaskType.Default, Goals = [new(item.SetID, item.Level, 1)] }),
        ];
        return new(config, game.Master.BoardEntity, new(config.CatalogueConfig));
    }
}
