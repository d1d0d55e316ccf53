using Tests.ModelTests;
using Tests.ShopTests;
using Tests.TasksTests;
using static RibbonRoom.HotSalesHandler;

namespace Tests.HotSalesTests;

/// <summary>What goes on sale, for how long, and what buying does.</summary>
public class HotSalesTests
{
    private static ItemCollectionHandler Album => ItemCollectionHandler.Current!;

    private static HotSalesSlot ForGems => ShopGame.Sales.Slots.First(slot => !slot.IsPaidByAd());

    [Fact]
    public void A_card_sells_its_stock_and_the_stock_survives_a_restart()
    {
        using var game = new ShopGame().At(5, gems: 100);
        game.User.RemoveAllWonItems();
        var slot = ForGems;
        var shown = new Heard<ReportEvents.HotSalesItemShown>();
        game.Click("ShopButton");
        Assert.Equal(ShopGame.Sales.Slots.Select(each => (each, HotSalesSlot.SalePlace.Shop)), shown.Select(e => (e.Slot, e.Location)));
        var card = Node.Root.GetComponentsInChildren<ShelfCard>().Single(card => card.Slot == slot);
        game.Tap(Camera.WorldToScreen(card.Node.WorldPosition));
        game.Settle();
        Assert.Equal((nameof(ItemTreePopup), 100), (game.PopupName, game.User.Gem));
        game.PressKey(Key.Escape);
        game.Settle();
        for (int tap = 0; tap <= slot.InitialStock; tap++)
        {
            game.Tap(Camera.WorldToScreen(card.PriceButton.Node.WorldPosition));
            game.Collect();
        }

        int left = 100 - slot.InitialStock * slot.GemCost;
        Assert.Equal((slot.InitialStock, left, left), (game.Won(slot.ItemInfo), game.User.Gem, game.ShownGems));
        Assert.Equal(slot.ItemInfo.GetSprite(), ShopGame.Tray);
        // Reports follow a thing back to what paid for it.
        var bought = game.User.ActiveRewards.Last(reward => reward.ToItemInfo() == slot.ItemInfo);
        Assert.Equal("hotsales_gemspend", bought.RewardHistoryEntity!.HistoryRecordList[^1].Trigger);
        string shelf = Shelf();
        game.Restart(60);
        Assert.Equal(shelf, Shelf());

        // A new plan of the makers' lays out the shelf anew.
        game.Master.BoardEntity.FeatureEntity!.HotSalesEntity!.Version--;
        game.User.SaveBoard();
        game.Restart(60);
        Assert.All(ShopGame.Sales.Slots, each => Assert.Equal(each.InitialStock, each.SlotEntity.RemainingCount));
    }

    [Fact]
    public void What_a_clip_buys_stands_first_and_then_the_cheapest()
    {
        using var game = new ShopGame(developer: true).At(5, gems: 100);
        for (int shelf = 0; shelf < 6; shelf++, game.ShiftClock(6 * 3600), game.RunFor(0.5f))
        {
            var slots = ShopGame.Sales.Slots;
            Assert.Equal([true, false], slots.Select(slot => slot.IsPaidByAd()).Distinct());
            var prices = slots.Where(slot => !slot.IsPaidByAd()).Select(slot => slot.GemCost).ToList();
            Assert.Equal(prices.Order(), prices);
            // Of what stands first there is most.
            Assert.Equal(HotSalesFeature.Config.Value.InitialStocks.Take(slots.Count), slots.Select(slot => slot.InitialStock));
        }
    }

    [Fact]
    public void Paid_refreshes_are_capped_until_the_next_period_which_is_not_replayed()
    {
        using var game = new ShopGame().At(5, gems: 100);
        game.Click("ShopButton", "GemRefreshButton", "GemRefreshButton", "GemRefreshButton");
        Assert.Null(HeadlessEngine.FindVisibleNode("GemRefreshButton"));
        Assert.Equal((RefreshGemResult.FailCapOverflow, 85), (ShopGame.Sales.TryRefreshWithGem(), game.User.Gem));

        var refreshes = new Heard<ShelfEvents.ShelfRestocked>();
        game.ShiftClock(3 * 6 * 3600);
        game.RunFor(0.5f);
        Assert.Single(refreshes, restocked => restocked.Shelf == ShopGame.Sales);
        Assert.NotNull(HeadlessEngine.FindVisibleNode("GemRefreshButton"));

        // Whose clock was wrong for a while does not wait for days.
        game.ShiftClock(-3 * 86_400);
        game.RunFor(0.5f);
        Assert.InRange(ShopGame.Sales.MsUntilRefresh, 1, 6 * 3_600_000);
    }

    /// <summary>It comes once in a period, and only up to a level.</summary>
    [Fact]
    public void AClipRestocksTheShelfOnce()
    {
        using var game = new ShopGame(developer: true).At(5);
        game.User.Gem = 0;
        ShopGame.Sales.Slots[0].SlotEntity.RemainingCount = 0;
        game.Click("ShopButton");
        var card = Node.Root.GetComponentInChildren<ShopHotSalesView>()!.Cards.First(card => card.Slot.PriceType == ShelfSlotPriceType.Gem);
        Assert.Contains($"“{LocalizedTexts.Get("key_not_enough_gem")}”", Echo.Of(game, () => game.TapOn(card.PriceButton.Node)));
        // The gems that she now buys are reported as bought for the sale.
        Assert.Equal(ShopReason, PopupManager.FindActivePopup<ShopPopup>()!.GetOpenReason());
        game.Restart(60);
        game.Click("ShopButton", "AdRefreshButton");
        game.RunFor(AdClip.DurationSeconds);
        game.Settle();
        Assert.All(ShopGame.Sales.Slots, slot => Assert.Equal(slot.InitialStock, slot.SlotEntity.RemainingCount));
        Assert.Null(HeadlessEngine.FindVisibleNode("AdRefreshButton"));
        Assert.False(ShopGame.Sales.CanRefreshForAd);
        ShopGame.Sales.ResetPaidRefreshCounts();
        Assert.True(ShopGame.Sales.CanRefreshForAd);
        game.User.Level = 20;
        Assert.False(ShopGame.Sales.CanRefreshForAd);
        game.Escape();
        game.Click("ShopButton");
        Assert.Null(HeadlessEngine.FindVisibleNode("AdRefreshButton"));
        Assert.NotNull(HeadlessEngine.FindVisibleNode("GemRefreshButton"));
    }

    [Fact]
    public void A_watched_clip_pays_the_item_that_was_tapped_though_the_shelf_is_restocked_meanwhile()
    {
        using var game = new ShopGame().At(5);
        var tapped = ShopGame.Sales.Slots[0];
        tapped.SlotEntity.Type = (int)HotSalesSlot.Type.Rewarded;
        game.Click("ShopButton");
        game.Tap("SaleCard");
        game.RunFor(1);
        game.ShiftClock(6 * 3600);
        game.RunFor(AdClip.DurationSeconds);
        Assert.DoesNotContain(tapped, ShopGame.Sales.Slots);
        game.Collect();
        Assert.Equal(1, game.Won(tapped.ItemInfo));
        var paid = game.User.ActiveRewards.Last(reward => reward.ToItemInfo() == tapped.ItemInfo);
        Assert.Equal("hotsales_rv", paid.RewardHistoryEntity!.HistoryRecordList[^1].Trigger);
    }

    [Fact]
    public void The_item_tree_sells_on_the_spot_or_sends_to_the_shop()
    {
        using var game = new ShopGame().At(5);
        game.User.RemoveAllWonItems();
        var slot = ForGems;
        game.User.ChangeGem(slot.GemCost - game.User.Gem);
        ItemTreePopup.Open(slot.ItemInfo);
        game.Settle();
        var (sold, shown) = (new Heard<ReportEvents.HotSalesItemBought>(), new Heard<ReportEvents.HotSalesItemShown>());
        game.Tap("ItemTreeSaleButton");
        game.RunFor(2);
        Assert.Equal(nameof(RewardsShowPopup), game.PopupName);
        Assert.Equal(
            (HotSalesSlot.SalePlace.ItemTree, HotSalesSlot.SalePlace.ItemTree),
            (Assert.Single(sold).Location, Assert.Single(shown).Location)
        );
        game.Collect();
        Assert.Equal((1, 0, slot.ItemInfo.GetSprite()), (game.Won(slot.ItemInfo), game.User.Gem, ShopGame.Tray));

        // Offers that follow have to cover the whole price.
        slot.SlotEntity.GemPrice = 4;
        game.User.Gem = slot.GemCost - 1;
        var lacks = new Heard<PurchaseEvents.OpenShopForMissingGems>();
        game.Click("ItemTreeSaleButton");
        Assert.Equal((nameof(ShopPopup), 1), (game.PopupName, PopupManager.GetActivePopupCount()));
        Assert.Equal(slot.GemCost, Assert.Single(lacks).RequiredGems);
        game.User.Gem = 0;
        // The gems that she now buys are reported as bought for the sale.
        game.Click("GemRefreshButton");
        Assert.Equal(ShopReason, PopupManager.FindActivePopup<ShopPopup>()!.GetOpenReason());

        game.PressKey(Key.Escape);
        game.Settle();
        // With the last one the tag tells that there is no more.
        slot.SlotEntity.RemainingCount = 1;
        game.User.ChangeGem(slot.GemCost);
        ItemTreePopup.Open(slot.ItemInfo);
        game.Settle();
        game.Tap("ItemTreeSaleButton");
        game.Collect();
        Assert.Contains(
            LocalizedTexts.Get("key_back_soon"),
            HeadlessEngine.FindVisibleNode("ItemTreeSaleButton")!.GetComponentsInChildren<Label>(activeOnly: true).Select(text => text.Text)
        );
        Assert.Contains($"“{LocalizedTexts.Get("key_out_of_stock")}”", Echo.Of(game, () => game.Tap("ItemTreeSaleButton")));
        game.PressKey(Key.Escape);
        game.Settle();
        foreach (var isOnSale in new[] { true, false })
        {
            var set = isOnSale
                ? slot.ItemInfo.SetID
                : Enumerable
                    .Range(10, 20)
                    .First(set =>
                        !ShopGame.Sales.Slots.Exists(each => each.ItemInfo.SetID == set)
                        && game.Board.BoardData.GetBoardItemSet(set) != null
                    );
            ItemTreePopup.Open(new(set, 1));
            game.Settle();
            Assert.Equal(isOnSale, HeadlessEngine.FindVisibleNode("ItemTreeShopPanel") != null);
            game.PressKey(Key.Escape);
            game.Settle();
        }
    }

    [Fact]
    public void EachThingACustomerWantsThatIsOnSaleIsReported()
    {
        using var game = new ShopGame().At(5);
        var (slot, shown) = (ForGems, new Heard<ReportEvents.HotSalesItemShown>());
        var order = BoardTaskItem.CreateShortTask([new(slot.ItemInfo.SetID, slot.ItemInfo.Level, 2)], 10, 0);
        TaskAnalytics.ReportTaskShown(order, game.Master.BoardEntity, eventEntity: null);
        Assert.Equal([slot.SlotEntity, slot.SlotEntity], shown.Select(report => report.Slot.SlotEntity));
    }

    [Fact]
    public void ASaleBeginsAtItsTimeAndAfterAPauseAfresh()
    {
        using var game = new ShopGame().At(5, gems: 100);
        var config = SaveSnapshot.Create(HotSalesFeature.Config.Value);
        Assert.Equal(RefreshGemResult.Success, ShopGame.Sales.TryRefreshWithGem());
        config.InitialStartTimeMs = DateUtils.GetCurrentMilliseconds() + 60_000;
        ShopGame.Sales.OnDisabledByConfig();
        ModelBench.Close();
        var sales = new HotSalesHandler(config, game.Master.BoardEntity);
        sales.Initialize();
        Assert.Equal((false, 0), (sales.IsActive, sales.Slots.Count));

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
    public void Periods_end_on_a_fixed_grid(long origin, long now, long end) =>
        Assert.Equal(end, ShopHelper.GetNextPeriodStart(origin, 100, now));

    [Theory]
    [InlineData(7, false, "4 5 6")]
    [InlineData(7, true, "4 6 7")]
    [InlineData(2, false, "1")]
    [InlineData(12, false, "9")]
    public void A_slot_offers_the_levels_a_little_below_a_wish(int wished, bool rewarded, string levels)
    {
        using var game = new ShopGame().At(5);
        var picker = Picker(game, [new(11, wished)], 3, rewarded);
        var offered = Enumerable.Range(0, 60).Select(_ => picker.PickSlots().Single().ItemInfo).ToList();
        Assert.All(offered, item => Assert.Equal(11, item.SetID));
        Assert.Equal(levels, string.Join(' ', offered.Select(item => item.Level).Distinct().Order()));
    }

    [Fact]
    public void Gem_slots_take_the_best_wishes_first_and_no_set_fills_the_shelf()
    {
        using var game = new ShopGame().At(5);
        var picked = Picker(game, [new(12, 4), new(11, 7), new(11, 6)], 1, true, false).PickSlots();
        Assert.Equal([(2, 11, false), (1, 12, true)], picked.Select(slot => (slot.ID, slot.ItemInfo.SetID, slot.GemPrice == 0)));
    }

    [Fact]
    public void Without_wishes_only_what_the_player_can_make_goes_on_sale()
    {
        using var game = new ShopGame().At(5);
        var picker = Picker(game, [], 3, false);
        Assert.All(Enumerable.Range(0, 30).Select(_ => picker.PickSlots().Single()), slot => Assert.NotEqual(97, slot.ItemInfo.SetID));
    }

    [Fact]
    public void An_item_that_the_player_has_not_met_is_passed_over()
    {
        using var game = new ShopGame().At(5);
        var picker = Picker(game, [new(11, 7)], 3, false);
        foreach (int level in (int[])[4, 6])
            Album.SetState(Album.FindElement(new(11, level))!, ItemCollectionElement.Type.Unknown);
        Assert.All(Enumerable.Range(0, 20).Select(_ => picker.PickSlots().Single()), slot => Assert.Equal(new(11, 5), slot.ItemInfo));
    }

    /// <summary>While orders come from a list, the shelf looks ahead on it.</summary>
    [Fact]
    public void TheShelfHelpsWithTheFirstOrderThatSheCannotFillYet()
    {
        using var game = new ShopGame().At(5);
        var record = game.Master.BoardEntity.BoardTask;
        var orders = record.ActiveTasks;
        var picker = Picker(game, [], 3, false);
        (record.DynamicTaskEnabled, record.ActiveTasks, picker.TesterLog) = (false, orders, HotSalesTesterLog.Instance);
        var first = FindHelped();
        for (int order = 0; order < orders.Count; order++)
            game.PutTaskItems();
        Assert.Equal(record.GetMinUncompletedTaskNo(), first);
        Assert.DoesNotContain(FindHelped(), record.GetCompletableTaskNumbers(game.Master.BoardEntity));

        int FindHelped()
        {
            Assert.Single(picker.PickSlots());
            var span = HotSalesTesterLog.Instance.GetLogEntries().First(item => item.Title.Contains("[1S]")).Log;
            return int.Parse(span.Split('[', ',')[1]);
        }
    }

    /// <summary>Makers may price what comes after a trade, or leave it at what its forerunner cost.</summary>
    [Fact]
    public void AfterATradeTheNewThingsAreSoldEachOnceAndAtTheirOwnPrice()
    {
        using var game = new ShopGame().At(16);
        var (bag, hats) = (new ItemInfo(11, 1).ToGrantedItemInfo(), new ItemInfo(12, 1).ToGrantedItemInfo());
        Assert.NotEqual(11, bag.SetID);
        var catalogue = new HotSalesCatalogue(new() { CatalogueSetList = [Row(11, 3), Row(12, 4), Row(bag.SetID, 5)] });
        Assert.Equal(
            [(bag, 5), (hats, 4)],
            catalogue
                .GetProductsByItemSet()
                .SelectMany(set => set.Items)
                .Select(item => (item.ItemInfo, item.GemCost))
                .OrderByDescending(item => item.GemCost)
        );

        var shelf = Picker(game, [], 9, false, false, false, false).PickSlots().ConvertAll(slot => slot.ItemInfo.ToGrantedItemInfo());
        Assert.Equal(shelf.Distinct(), shelf);
        // What lay on the shelf before the trade is sold as what it has become.
        Assert.Equal(bag, new HotSalesSlot(new() { ItemInfo = new(11, 1) }).ItemInfo);

        static HotSalesCatalogueConfig.BoardItemSetConfig Row(int set, int cost) =>
            new() { ItemSetID = set, Items = [new() { SetIDLevel = $"{set}_1", GemCost = cost }] };
    }

    [Fact]
    public void The_trace_explains_a_slot_from_task_to_price_and_changes_nothing()
    {
        using var game = new ShopGame().At(5);
        var picker = Picker(game, [new(12, 4), new(11, 7)], 1, false, false, true);
        var shelves = new[] { HotSalesTesterLog.Instance, null }.Select(tester =>
        {
            Rng.SetSeed(3);
            picker.TesterLog = tester;
            return string.Join(' ', picker.PickSlots().Select(slot => $"{slot.ItemInfo}:{slot.GemPrice}"));
        });
        Assert.Single(shelves.Distinct());

        var first = HotSalesTesterLog.Instance.GetLogEntries().Where(item => item.Title.StartsWith("SlotID: 1\n")).ToList();
        Assert.Equal(["1S", "2S", "3S", "4S", "5S", "6S"], first.Select(item => item.Title.Split('[', ']')[1]));
        Assert.Contains("(11_8, 4R5)", first[3].Log);

        // What is found out before the first slot belongs to none, also the second time.
        HotSalesTesterLog.Instance.StartNewLog();
        HotSalesTesterLog.Instance.LogStep("1E2", "");
        Assert.StartsWith("SlotID: -1\n[1E2]", Assert.Single(HotSalesTesterLog.Instance.GetLogEntries()).Title);
    }

    private static string Shelf() =>
        string.Join(' ', ShopGame.Sales.Slots.Select(slot => $"{slot.ItemInfo}:{slot.GemCost}:{slot.RemainingStock}"));

    /// <summary>Over a catalogue of whole sets in which an item is worth its level, for a player who has met them all.</summary>
    private static HotSalesItemPicker Picker(ShopGame game, ItemInfo[] wishes, int sameSetMax, params bool[] rewardedSlots)
    {
        int[] sets = [11, 12, 97];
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
            Album.TryMarkDiscovered(item);
            Album.TryMarkDiscovered(item.ToGrantedItemInfo());
        }
        var tasks = game.Master.BoardEntity.BoardTask;
        tasks.DynamicTaskEnabled = true;
        tasks.ActiveTasks =
        [
            .. wishes.Select(wish => new BoardTaskItem { BoardTaskType = BoardTaskType.Default, Goals = [new(wish.SetID, wish.Level, 1)] }),
        ];
        return new(config, game.Master.BoardEntity, new(config.CatalogueConfig));
    }
}
