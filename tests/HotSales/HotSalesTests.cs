/*
 * Checks the timed shop shelf from its restock arithmetic up to taps in a headless game. The tests
 * of the running game start a ShopTestGame at a level where the sales are active, then act through
 * taps, clock shifts or direct edits of the saved slots, and compare the handler, the user's gems
 * and the visible nodes. They reach the shelf through the static ShopTestGame.HotSales, so a game
 * must be started before its slots are read. Tests of the choice of items bypass the shelf and
 * build a HotSalesItemPicker from a small config made by CreateItemPicker. Tests that need a
 * certain log or sequence of picks fix the random seed first.
 */
using Tests.ModelTests;
using Tests.ShopTests;
using Tests.TasksTests;
using static RibbonRoom.HotSalesHandler;

namespace Tests.HotSalesTests;

/// <summary>Hot sales are a shelf in the shop that is restocked every six hours.</summary>
public class HotSalesTests
{
    /// <summary>
    /// Tests read the slots directly after starting at this level, so it must be high enough for
    /// the sales to be active at once.
    /// </summary>
    private const int SecondsPerDay = 86_400,
        PlayerLevelWithHotSales = 5;

    /// <summary>At this level, new item sets have replaced the first make-up and hair items.</summary>
    private const int PlayerLevelAfterItemSetReplacement = 16;

    /// <summary>
    /// This must equal the period that the game itself uses, because tests shift the clock by
    /// exactly this much and expect one new shelf.
    /// </summary>
    private const int RestockPeriodSeconds = 6 * 3600;
    /// <summary>
    /// The current handler is read on each access, so the property follows the game that is
    /// running. It must not be used before a game is started.
    /// </summary>
    private static ItemCollectionHandler ItemAlbum => ItemCollectionHandler.Current!;

    /// <summary>
    /// Throws if the shelf has no slot for gems. Since the slots are sorted by price behind the ad
    /// slot, this is also the cheapest item for gems.
    /// </summary>
    private static HotSalesSlot GetFirstSlotWithGemPrice() => ShopTestGame.HotSales.Slots.First(slot => !slot.IsPaidByWatchingAd());

    [Fact]
    public void TheShopReportsEachItemOfTheHotSalesThatItShows()
    {
        using var game = new ShopTestGame().StartAtLevel(PlayerLevelWithHotSales, gems: 100);
        // The recorder must exist before the tap, because the reports are expected while the shop
        // opens.
        var shown = new RecordedBusEvents<AnalyticsEvents.HotSalesItemShown>();
        game.TapEach("ShopButton");
        // The sequences are compared with their order and length, so a slot that is reported twice
        // or left out fails the test.
        Assert.Equal(ShopTestGame.HotSales.Slots, shown.Select(report => report.Slot));
        Assert.All(shown, report => Assert.Equal(HotSalesSlot.SaleLocation.Shop, report.Location));
    }

    [Fact]
    public void TappingAnItemCardExplainsTheItemWithoutBuyingIt()
    {
        const int Gems = 100;
        using var game = new ShopTestGame().StartAtLevel(PlayerLevelWithHotSales, Gems);
        game.TapEach("ShopButton");
        // The tap goes to the position of the card and not to its price button, which would start
        // a purchase.
        game.Tap(Camera.WorldToScreen(FindShelfSlotView(GetFirstSlotWithGemPrice()).Node.WorldPosition));
        game.WaitUntilIdle();
        Assert.Equal(nameof(ItemTreePopup), game.PopupName);
        Assert.Equal(Gems, game.User.Gem);
    }

    [Fact]
    public void AnItemCanBeBoughtUntilItIsSoldOut()
    {
        const int Gems = 100;
        using var game = new ShopTestGame().StartAtLevel(PlayerLevelWithHotSales, Gems);
        // The helper taps the price once more than the stock allows, so the checks below also
        // prove that the last tap gave no item and took no gems. With a stock of 2 and a price of
        // 5, three taps must leave 100 - 2 * 5 = 90 gems.
        var slot = BuyFirstItemUntilItIsSoldOut(game);
        int gemsLeft = Gems - slot.InitialStock * slot.GemPrice;
        Assert.Equal(slot.InitialStock, game.CountItemsInRewardsArea(slot.ItemInfo));
        Assert.Equal(slot.ItemInfo.GetSprite(), ShopTestGame.SpriteOfRewardInRewardsArea);
        Assert.Equal(gemsLeft, game.User.Gem);
        // The number on the screen is checked apart from the model, as it could lag behind the
        // user's real gems.
        Assert.Equal(gemsLeft, game.DisplayedGems);
    }

    [Theory]
    [InlineData(HotSalesSlot.Type.Gem, "hotsales_gemspend")]
    [InlineData(HotSalesSlot.Type.Rewarded, "hotsales_rv")]
    public void TheReportedOriginOfAnItemDependsOnWhetherItCostGemsOrAnAd(HotSalesSlot.Type price, string expectedOrigin)
    {
        using var game = new ShopTestGame().StartAtLevel(PlayerLevelWithHotSales, gems: 100);
        var slot = GetFirstSlotWithGemPrice();
        // Overwriting the saved type lets both cases run on the same slot. It happens before the
        // shop opens, so the card is shown for the changed type. For the gem case this changes
        // nothing.
        slot.SavedSlot.Type = (int)price;
        game.TapEach("ShopButton");
        game.TapNode(FindShelfSlotView(slot).PriceButton.Node);
        // Only the ad delays the reward, so the clip has to play to its end before there is a
        // rewards popup to close.
        if (price == HotSalesSlot.Type.Rewarded)
            game.RunFor(AdClip.DurationSeconds);
        game.CloseRewardsPopup();
        // The won items are not cleared in this test, so an equal item may already be there.
        // Taking the last match, and the last record of its history, reads the purchase made just
        // now.
        var item = game.User.ActiveRewards.Last(reward => reward.ToItemInfo() == slot.ItemInfo);
        Assert.Equal(expectedOrigin, item.RewardHistoryEntity!.HistoryRecordList[^1].Trigger);
    }

    [Fact]
    public void TheItemsOnTheShelfAndTheirRemainingStockAreTheSameAfterARestart()
    {
        using var game = new ShopTestGame().StartAtLevel(PlayerLevelWithHotSales, gems: 100);
        BuyFirstItemUntilItIsSoldOut(game);
        // The shelf is kept as text, so the comparison rests on the item, price and remaining
        // stock and not on slot objects from before the restart. One slot is sold out at this
        // point, so its zero stock has to survive as well.
        string shelfBefore = DescribeItemsOnShelf();
        // The gap must stay inside the current restock period, or a new shelf would be compared
        // with the old one.
        game.Restart(secondsLater: 60);
        Assert.Equal(shelfBefore, DescribeItemsOnShelf());
    }

    /// <summary>
    /// Needs a started game and enough gems for the whole stock of the slot. It leaves the shop
    /// open and returns the emptied slot, so that callers can work out the expected gems and items.
    /// </summary>
    private static HotSalesSlot BuyFirstItemUntilItIsSoldOut(ShopTestGame game)
    {
        // Without this, items won earlier would be counted together with the bought ones in the
        // rewards area.
        game.User.RemoveAllWonItems();
        var slot = GetFirstSlotWithGemPrice();
        game.TapEach("ShopButton");
        // A stock of 2 gives three rounds, and the last one taps the price of an empty slot.
        int onePurchaseTooMany = slot.InitialStock + 1;
        for (int purchase = 0; purchase < onePurchaseTooMany; purchase++)
        {
            // The card is looked up again in each round, so the loop does not depend on one view
            // object outliving a purchase.
            game.TapNode(FindShelfSlotView(slot).PriceButton.Node);
            game.CloseRewardsPopup();
        }
        return slot;
    }

    [Fact]
    public void ANewVersionOfTheConfigRestocksTheShelf()
    {
        using var game = new ShopTestGame().StartAtLevel(PlayerLevelWithHotSales);
        var soldOutSlot = ShopTestGame.HotSales.Slots[0];
        // An emptied slot makes the restock visible, since an untouched shelf would have full
        // stock anyway.
        soldOutSlot.SavedSlot.RemainingCount = 0;

        // The built-in config counts as new if the save has a lower version.
        game.GameRoot.PlayerSave.FeatureEntity!.HotSalesEntity!.Version--;
        // The lowered version has to be written to the save before the restart, because the
        // restarted game compares the version it loads.
        game.User.SavePlayerData();
        game.Restart(secondsLater: 60);
        Assert.All(ShopTestGame.HotSales.Slots, slot => Assert.Equal(slot.InitialStock, slot.SavedSlot.RemainingCount));
    }

    [Fact]
    public void TheItemForAnAdComesFirstAndTheOthersAreSortedByPrice()
    {
        using var game = new ShopTestGame(developer: true).StartAtLevel(PlayerLevelWithHotSales, gems: 100);
        // The sequence is lazy, so each shelf is checked before the clock moves on to the next
        // one.
        foreach (var slots in GetSlotsAfterEachOfSeveralRestocks(game))
        {
            Assert.True(slots[0].IsPaidByWatchingAd());
            Assert.DoesNotContain(slots.Skip(1), slot => slot.IsPaidByWatchingAd());
            // Prices are compared with their own ascending order, so equal prices next to each
            // other are allowed. The check for an empty list keeps the comparison from passing on
            // a shelf that has nothing but the ad item.
            var prices = slots.Skip(1).Select(slot => slot.GemPrice).ToList();
            Assert.NotEmpty(prices);
            Assert.Equal(prices.Order(), prices);
        }
    }

    [Fact]
    public void TheStockOfAnItemDependsOnlyOnItsPlaceOnTheShelf()
    {
        using var game = new ShopTestGame(developer: true).StartAtLevel(PlayerLevelWithHotSales, gems: 100);
        var configuredStocks = HotSalesFeature.RemoteConfig.Value.InitialStocks;
        // The slot at index i must have the configured stock at index i, whatever item it holds.
        // Take cuts the list to the number of slots, so the config may hold more stocks than there
        // are slots, but not fewer.
        foreach (var slots in GetSlotsAfterEachOfSeveralRestocks(game))
            Assert.Equal(configuredStocks.Take(slots.Count), slots.Select(slot => slot.InitialStock));
    }

    /// <summary>The items are chosen at random.</summary>
    private static IEnumerable<List<HotSalesSlot>> GetSlotsAfterEachOfSeveralRestocks(ShopTestGame game)
    {
        // The first of the six shelves is the one from the start of the game. The clock moves only
        // when the caller asks for the next shelf, and it also moves once after the sixth, whose
        // successor is not returned.
        for (int restocks = 0; restocks < 6; restocks++)
        {
            yield return ShopTestGame.HotSales.Slots;
            game.ShiftClock(RestockPeriodSeconds);
            // Shifting the clock is not enough by itself: the game has to run on for a moment to
            // notice the new time and restock.
            game.RunFor(0.5f);
        }
    }

    [Fact]
    public void ThePlayerCanPayForThreeRestocksInEachPeriod()
    {
        // Only the sum of the three restocks is fixed here, so the price of a single one may
        // differ from the others.
        const int Gems = 100,
            CostOfThreeRestocks = 15;
        using var game = new ShopTestGame().StartAtLevel(PlayerLevelWithHotSales, Gems);
        game.TapEach("ShopButton", "PayGemsToRefreshStockButton", "PayGemsToRefreshStockButton", "PayGemsToRefreshStockButton");
        Assert.Null(HeadlessEngine.FindVisibleNode("PayGemsToRefreshStockButton"));
        // The handler is called directly because the button is gone by now. This proves that the
        // limit is kept by the sales themselves, and the gem check after it proves that the
        // refused call costs nothing.
        Assert.Equal(StockRefreshResult.FailCapOverflow, ShopTestGame.HotSales.TryRefreshStockWithGems());
        Assert.Equal(Gems - CostOfThreeRestocks, game.User.Gem);

        game.ShiftClock(RestockPeriodSeconds);
        game.RunFor(0.5f);
        // The button returns because the count of paid restocks starts again with the new period.
        Assert.NotNull(HeadlessEngine.FindVisibleNode("PayGemsToRefreshStockButton"));
    }

    [Fact]
    public void AfterThreeMissedPeriodsTheShelfIsRestockedOnlyOnce()
    {
        using var game = new ShopTestGame().StartAtLevel(PlayerLevelWithHotSales);
        var restocks = new RecordedBusEvents<ShopShelfEvents.ShelfRestocked>();
        game.ShiftClock(3 * RestockPeriodSeconds);
        game.RunFor(0.5f);
        // The predicate leaves out restocks of other shelves, which may fall into the same time. A
        // handler that caught up on each missed period would send three events for this shelf and
        // fail.
        Assert.Single(restocks, restocked => restocked.Shelf == ShopTestGame.HotSales);
    }

    [Fact]
    public void AfterAFastClockIsCorrectedTheShelfIsRestockedWithinOnePeriod()
    {
        using var game = new ShopTestGame().StartAtLevel(PlayerLevelWithHotSales);
        const int SecondsAhead = 3 * SecondsPerDay;
        // The game has to run after this shift, so that the sales restock on the fast time, and
        // again after the correction. If the sales kept the restock time from the fast clock, the
        // player would wait for about three days.
        game.ShiftClock(SecondsAhead);
        game.RunFor(0.5f);
        game.ShiftClock(-SecondsAhead);
        game.RunFor(0.5f);
        // The upper bound is one whole period, 21,600,000 ms. The lower bound of 1 rules out a
        // restock that is overdue but was not carried out.
        Assert.InRange(ShopTestGame.HotSales.MsUntilRestock, 1, RestockPeriodSeconds * 1000);
    }

    [Fact]
    public void AWatchedAdRestocksTheShelfOncePerPeriod()
    {
        using var game = new ShopTestGame(developer: true).StartAtLevel(PlayerLevelWithHotSales);
        var soldOutSlot = ShopTestGame.HotSales.Slots[0];
        // Selling out one slot by hand lets the check of the stocks tell a restocked shelf from an
        // untouched one.
        soldOutSlot.SavedSlot.RemainingCount = 0;
        game.TapEach("ShopButton", "WatchAdToRefreshStockButton");
        game.RunFor(AdClip.DurationSeconds);
        game.WaitUntilIdle();
        Assert.All(ShopTestGame.HotSales.Slots, slot => Assert.Equal(slot.InitialStock, slot.SavedSlot.RemainingCount));
        Assert.Null(HeadlessEngine.FindVisibleNode("WatchAdToRefreshStockButton"));
        // The handler is asked as well as the screen, so the limit does not rest on the hidden
        // button alone.
        Assert.False(ShopTestGame.HotSales.CanRefreshStockByWatchingAd);

        game.ShiftClock(RestockPeriodSeconds);
        game.RunFor(0.5f);
        Assert.True(ShopTestGame.HotSales.CanRefreshStockByWatchingAd);
    }

    [Fact]
    public void PlayersOfHighLevelsCanRestockTheShelfOnlyForGems()
    {
        using var game = new ShopTestGame(developer: true).StartAtLevel(PlayerLevelWithHotSales);
        // This shows that the ad restock is available at first, so the later refusal can only come
        // from the raised level.
        Assert.True(ShopTestGame.HotSales.CanRefreshStockByWatchingAd);
        const int LowestLevelWithoutAdRestock = 20;
        // The boundary is exclusive: a player whose level equals it has already lost the ad
        // restock. The constant also pins the built-in value, so a change of that config value
        // must be repeated here.
        game.User.Level = HotSalesFeature.RemoteConfig.Value.RewardedUpperLevelBoundary;
        Assert.Equal(LowestLevelWithoutAdRestock, game.User.Level);
        Assert.False(ShopTestGame.HotSales.CanRefreshStockByWatchingAd);
        game.TapEach("ShopButton");
        Assert.Null(HeadlessEngine.FindVisibleNode("WatchAdToRefreshStockButton"));
        Assert.NotNull(HeadlessEngine.FindVisibleNode("PayGemsToRefreshStockButton"));
    }

    [Fact]
    public void BuyingAnItemWithoutGemsShowsAMessage()
    {
        using var game = new ShopTestGame(developer: true).StartAtLevel(PlayerLevelWithHotSales, gems: 0);
        game.TapEach("ShopButton");
        // The button is looked up before the recording starts, so the recorded action consists of
        // the tap alone.
        var priceButton = FindShelfSlotView(GetFirstSlotWithGemPrice()).PriceButton;
        Assert.Contains(
            $"“{LocalizedTexts.Get("key_not_enough_gem")}”",
            GameReactionRecorder.PerformActionAndGetReactions(game, () => game.TapNode(priceButton.Node))
        );
    }

    [Fact]
    public void AGemPurchaseForAnItemOnSaleIsReportedAsMadeForTheHotSales()
    {
        using var game = new ShopTestGame(developer: true).StartAtLevel(PlayerLevelWithHotSales, gems: 0);
        game.TapEach("ShopButton");
        // The shop is already open when the price is tapped, so the reason for opening it must be
        // replaced in the open popup.
        game.TapNode(FindShelfSlotView(GetFirstSlotWithGemPrice()).PriceButton.Node);
        Assert.Equal(ShopGemPurchaseReasonForAnalytics, PopupManager.FindActivePopup<ShopPopup>()!.GetOpenReason());
    }

    [Fact]
    public void AWatchedAdGrantsTheTappedItemEvenIfTheShelfIsRestockedMeanwhile()
    {
        using var game = new ShopTestGame().StartAtLevel(PlayerLevelWithHotSales);
        var tapped = ShopTestGame.HotSales.Slots[0];
        // Turning the first slot into an ad slot makes the tap below start a clip, whose running
        // time leaves room for a restock.
        tapped.SavedSlot.Type = (int)HotSalesSlot.Type.Rewarded;
        game.TapEach("ShopButton");
        game.Tap("SaleCard");
        // One second lets the ad begin before the clock is shifted. The later run lasts a full
        // clip length, which is more than the rest of the ad needs.
        game.RunFor(1);
        game.ShiftClock(RestockPeriodSeconds);
        game.RunFor(AdClip.DurationSeconds);
        // This proves that the restock really came before the reward was claimed. Without it the
        // test could pass on an unchanged shelf.
        Assert.DoesNotContain(tapped, ShopTestGame.HotSales.Slots);
        game.CloseRewardsPopup();
        Assert.Equal(1, game.CountItemsInRewardsArea(tapped.ItemInfo));
    }

    [Fact]
    public void TheItemTreeSellsAnItemThatIsOnSale()
    {
        using var game = new ShopTestGame().StartAtLevel(PlayerLevelWithHotSales);
        game.User.RemoveAllWonItems();
        var slot = OpenItemTreePopupWithExactlyEnoughGems(game);
        game.Tap("ItemTreeSaleButton");
        game.RunFor(2);
        Assert.Equal(nameof(RewardPresentationPopup), game.PopupName);

        game.CloseRewardsPopup();
        Assert.Equal(1, game.CountItemsInRewardsArea(slot.ItemInfo));
        // The helper left the player with exactly the price, so zero means that the item was paid
        // for once and at that price.
        Assert.Equal(0, game.User.Gem);
        Assert.Equal(slot.ItemInfo.GetSprite(), ShopTestGame.SpriteOfRewardInRewardsArea);
    }

    [Fact]
    public void TheTaskStripScrollsToAnItemThatWasBoughtInTheItemTree()
    {
        using var game = new ShopTestGame();
        game.StartAtBeginningOfLevel(PlayerLevelWithHotSales);
        var strip = game.TaskStrip.ScrollView;
        game.TaskStrip.ScrollToEntry(game.TaskCards[^1].Node);
        // Proves that the strip was really scrolled away from its left end, allowing a tolerance
        // of 1. Otherwise the last check would hold even if the purchase did not scroll.
        Assert.NotEqual(0, strip.ScrollOffset.X, 1f);
        OpenItemTreePopupWithExactlyEnoughGems(game);
        game.Tap("ItemTreeSaleButton");
        game.CloseRewardsPopup();
        // The bought item waits at the left end of the strip.
        Assert.Equal(0, strip.ScrollOffset.X, 1f);
    }

    [Fact]
    public void AnItemSoldInTheItemTreeIsReportedAsShownAndSoldThere()
    {
        using var game = new ShopTestGame().StartAtLevel(PlayerLevelWithHotSales);
        OpenItemTreePopupWithExactlyEnoughGems(game);
        // Recording begins only once the popup is open, so the single report of each kind has to
        // arrive from the tap onwards.
        var soldReports = new RecordedBusEvents<AnalyticsEvents.HotSalesItemBought>();
        var shownReports = new RecordedBusEvents<AnalyticsEvents.HotSalesItemShown>();
        game.Tap("ItemTreeSaleButton");
        game.RunFor(2);
        Assert.Equal(HotSalesSlot.SaleLocation.ItemTree, Assert.Single(soldReports).Location);
        Assert.Equal(HotSalesSlot.SaleLocation.ItemTree, Assert.Single(shownReports).Location);
    }

    /// <summary>The player has exactly as many gems as the item costs.</summary>
    private static HotSalesSlot OpenItemTreePopupWithExactlyEnoughGems(ShopTestGame game)
    {
        var slot = GetFirstSlotWithGemPrice();
        // ChangeGems takes a difference and not a new total. With 100 gems and a price of 8 it
        // gets -92, which leaves 8.
        game.User.ChangeGems(slot.GemPrice - game.User.Gem);
        ItemTreePopup.Open(slot.ItemInfo);
        game.WaitUntilIdle();
        return slot;
    }

    [Fact]
    public void TheItemTreeOpensTheShopIfThePlayerHasTooFewGems()
    {
        using var game = new ShopTestGame().StartAtLevel(PlayerLevelWithHotSales);
        var slot = GetFirstSlotWithGemPrice();
        // A price of 4 leaves the player with 3 gems. The whole price, 4, then differs from the
        // missing amount, 1, so the last check can tell which of them the shop was given.
        slot.SavedSlot.GemPrice = 4;
        game.User.Gem = slot.GemPrice - 1;
        ItemTreePopup.Open(slot.ItemInfo);
        game.WaitUntilIdle();
        game.TapEach("ItemTreeSaleButton");
        Assert.Equal(nameof(ShopPopup), game.PopupName);
        // A count of one shows that the shop took the place of the item tree instead of opening on
        // top of it.
        Assert.Equal(1, PopupManager.GetActivePopupCount());
        // The shop must offer the whole price, and not only the missing gem.
        Assert.Equal(slot.GemPrice, PopupManager.FindPopupInTopLayer<ShopPopup>()!.ShopOpenReason.RequiredGems);
    }

    [Fact]
    public void AGemPurchaseForARestockIsReportedAsMadeForTheHotSales()
    {
        using var game = new ShopTestGame().StartAtLevel(PlayerLevelWithHotSales);
        // Until the restock button is tapped, a gem purchase would be reported as made for the item tree.
        OpenShopFromItemTree();
        // With no gems the restock cannot be paid, so the tap has to turn into a gem purchase and
        // set its reason.
        game.User.Gem = 0;
        game.TapEach("PayGemsToRefreshStockButton");
        Assert.Equal(ShopGemPurchaseReasonForAnalytics, PopupManager.FindActivePopup<ShopPopup>()!.GetOpenReason());

        // Having no gems makes the sale button lead to the shop. The final check makes sure that
        // the shop was reached this way before the restock button is tried.
        void OpenShopFromItemTree()
        {
            game.User.Gem = 0;
            ItemTreePopup.Open(GetFirstSlotWithGemPrice().ItemInfo);
            game.WaitUntilIdle();
            game.TapEach("ItemTreeSaleButton");
            Assert.Equal(nameof(ShopPopup), game.PopupName);
        }
    }

    [Fact]
    public void TheItemTreeShowsThatAnItemIsSoldOut()
    {
        using var game = new ShopTestGame().StartAtLevel(PlayerLevelWithHotSales);
        var slot = GetFirstSlotWithGemPrice();
        // With one copy left, a single purchase sells the slot out, and the gems below are just
        // enough for it.
        slot.SavedSlot.RemainingCount = 1;
        game.User.Gem = slot.GemPrice;
        ItemTreePopup.Open(slot.ItemInfo);
        game.WaitUntilIdle();
        game.Tap("ItemTreeSaleButton");
        game.CloseRewardsPopup();
        // Only active labels are read, so a text that is present but hidden does not count as
        // shown.
        Assert.Contains(
            LocalizedTexts.Get("key_back_soon"),
            HeadlessEngine.FindVisibleNode("ItemTreeSaleButton")!.GetComponentsInChildren<Label>(activeOnly: true).Select(text => text.Text)
        );
        // The button still reacts when the item is sold out. The player has no gems left by now,
        // so this also shows that the missing stock is reported and not the missing gems.
        Assert.Contains(
            $"“{LocalizedTexts.Get("key_out_of_stock")}”",
            GameReactionRecorder.PerformActionAndGetReactions(game, () => game.Tap("ItemTreeSaleButton"))
        );
    }

    [Fact]
    public void TheItemTreeHasAHotSalesPanelOnlyIfItsItemSetIsOnSale()
    {
        using var game = new ShopTestGame().StartAtLevel(PlayerLevelWithHotSales);
        var setsOnSale = ShopTestGame.HotSales.Slots.Select(slot => slot.ItemInfo.SetID).ToHashSet();
        int[] unlockedSets = [ItemSetIDs.MakeUp, ItemSetIDs.HairAndHats, ItemSetIDs.MakeUpBag];
        // At least one of the three sets has to be absent from the shelf, or First throws.
        var otherSet = unlockedSets.First(set => !setsOnSale.Contains(set));
        Assert.True(HasSalesPanel(GetFirstSlotWithGemPrice().ItemInfo.SetID));
        Assert.False(HasSalesPanel(otherSet));

        // Opens the tree at level 1 of the set, since the panel depends on the set and not on the
        // opened level. The popup is closed again, so that each call starts without one from the
        // call before.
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
    public void AnItemOnSaleIsReportedOnceForEachCopyThatATaskRequires()
    {
        using var game = new ShopTestGame().StartAtLevel(PlayerLevelWithHotSales);
        const int WantedCopies = 2;
        var (slot, shown) = (GetFirstSlotWithGemPrice(), new RecordedBusEvents<AnalyticsEvents.HotSalesItemShown>());
        var task = CustomerTask.CreateShortTask(
            [new(slot.ItemInfo.SetID, slot.ItemInfo.Level, WantedCopies)],
            coinReward: 10,
            adIntervalMs: 0
        );
        TaskAnalytics.ReportTaskShown(task, game.Board.Session);
        // One task that wants two copies must give two reports with the same saved slot, and not
        // one report with a count.
        Assert.Equal(Enumerable.Repeat(slot.SavedSlot, WantedCopies), shown.Select(report => report.Slot.SavedSlot));
    }

    [Fact]
    public void NewSalesBeginOnlyWhenBothTheirStartTimeAndTheirUnlockLevelAreReached()
    {
        const int SecondsUntilStart = 60;
        using var game = new ShopTestGame().StartAtLevel(PlayerLevelWithHotSales);
        // The copy keeps the changes to the start time and unlock level out of the shared remote
        // config.
        var config = InMemorySaveCopier.CreateCopy(HotSalesFeature.RemoteConfig.Value);
        var sales = ReplaceSalesByNewOnes(game, config, SecondsUntilStart);
        Assert.False(sales.IsActive);
        Assert.Empty(sales.Slots);

        // The clock is now one second past the start, and the unlock level is one above the
        // player's, so the level alone holds the sales back. The new handler must see this edit,
        // so it has to read the config object it was given.
        game.ShiftClock(SecondsUntilStart + 1);
        config.UnlockedLevel = game.User.Level + 1;
        sales.UpdateFeature();
        Assert.False(sales.IsActive);

        // This has the same effect as raising the player's level.
        config.UnlockedLevel = game.User.Level;
        sales.OnLevelUp();
        Assert.True(sales.IsActive);
        Assert.NotEmpty(sales.Slots);
    }

    [Fact]
    public void RestocksThatWerePaidInEarlierSalesDoNotCountForNewSales()
    {
        const int SecondsUntilStart = 60;
        using var game = new ShopTestGame().StartAtLevel(PlayerLevelWithHotSales, gems: 100);
        // The paid restock gives the save a count above zero, so that the zero at the end proves a
        // reset.
        Assert.Equal(StockRefreshResult.Success, ShopTestGame.HotSales.TryRefreshStockWithGems());
        var sales = ReplaceSalesByNewOnes(game, InMemorySaveCopier.CreateCopy(HotSalesFeature.RemoteConfig.Value), SecondsUntilStart);
        game.ShiftClock(SecondsUntilStart + 1);
        sales.UpdateFeature();
        Assert.True(sales.IsActive);
        int paidRestocks = game.GameRoot.PlayerSave.FeatureEntity!.HotSalesEntity!.GemRefreshCount;
        Assert.Equal(0, paidRestocks);
    }

    /// <summary>
    /// Writes the start time into the given config, ends the present sales, closes the game and
    /// builds a new handler on the same save, so anything left over from the old sales is still
    /// there. Callers must move the clock and then call UpdateFeature or OnLevelUp themselves,
    /// because they drive this handler by hand.
    /// </summary>
    private static HotSalesHandler ReplaceSalesByNewOnes(ShopTestGame game, HotSalesConfig config, int secondsUntilStart)
    {
        // The product is an int, so the delay must stay below about 2.1 million seconds.
        config.InitialStartTimeMs = DateUtils.GetCurrentUnixMilliseconds() + secondsUntilStart * 1000;
        ShopTestGame.HotSales.OnDisabledByConfig();
        // A new config takes effect at the next start.
        GameModelTestBase.CloseGame();
        var newSales = new HotSalesHandler(config, game.GameRoot.PlayerSave);
        newSales.Initialize();
        return newSales;
    }

    /// <summary>Each restock period takes 100 ms, also before the first one.</summary>
    [Theory]
    [InlineData("during the third period", 0, 250, 300)]
    [InlineData("at the start of the fourth period", 0, 300, 400)]
    [InlineData("during the first period", 1000, 1001, 1100)]
    [InlineData("before the first period", 1000, 950, 1000)]
    public void TheNextRestockPeriodStartsAWholeNumberOfPeriodsAfterTheFirst(
        string time,
        long firstPeriodStart,
        long now,
        long expectedStart
    )
    {
        // The result is the first period boundary that lies strictly after now. With a start of 0,
        // a time of 250 gives 300, while 300 itself already belongs to the fourth period and gives
        // 400. Before the first period, at 950, the next boundary is the first start, 1000.
        var nextStart = ShelfRestocker.GetNextStockPeriodStart(firstPeriodStart, periodMs: 100, now);
        Assert.True(nextStart == expectedStart, $"{time}, the next period starts at {nextStart}");
    }

    /// <summary>The highest level on sale is 9.</summary>
    [Theory]
    [InlineData(7, "4 5 6")]
    [InlineData(2, "1")]
    [InlineData(12, "9")]
    public void ASlotForGemsOffersAnItemOneToThreeLevelsBelowTheWantedOne(int wantedLevel, string offeredLevels)
    {
        using var game = new ShopTestGame().StartAtLevel(PlayerLevelWithHotSales);
        // The picker goes from three levels to one level below the wanted one. For 7 that is 4 to
        // 6, for 2 only level 1 exists, and for 12 the range 9 to 11 is cut to 9 because higher
        // levels have no price in the catalogue.
        Assert.Equal(offeredLevels, DescribeLevelsOfOfferedMakeupItems(game, wantedLevel, isPaidByAd: false));
    }

    /// <summary>
    /// The slot has the same settings of 3 and 1 as a slot for gems, yet for an ad the range
    /// reaches up to the wanted level itself.
    /// </summary>
    [Fact]
    public void ASlotForAnAdOffersTheWantedItemOrOneUpToThreeLevelsBelowIt()
    {
        using var game = new ShopTestGame().StartAtLevel(PlayerLevelWithHotSales);
        // This test class sells level 5 only for gems.
        Assert.Equal("4 6 7", DescribeLevelsOfOfferedMakeupItems(game, levelWantedByCustomer: 7, isPaidByAd: true));
    }

    /// <summary>Fills a slot often enough to get each possible item.</summary>
    private static string DescribeLevelsOfOfferedMakeupItems(ShopTestGame game, int levelWantedByCustomer, bool isPaidByAd)
    {
        var picker = CreateItemPicker(game, [new(ItemSetIDs.MakeUp, levelWantedByCustomer)], 3, isPaidByAd);
        // Single holds because the picker is built with one slot. With too few rounds, a possible
        // level might not be drawn and the expected text would be missing it.
        var offered = Enumerable.Range(0, 60).Select(_ => picker.PickItemsForSlots().Single().ItemInfo).ToList();
        Assert.All(offered, item => Assert.Equal(ItemSetIDs.MakeUp, item.SetID));
        return string.Join(' ', offered.Select(item => item.Level).Distinct().Order());
    }

    /// <summary>An item is worth its level. Only one item of each set may be on sale.</summary>
    [Fact]
    public void TheMostValuableWantedItemIsSoldForGemsAndAnItemOfAnotherSetForAnAd()
    {
        using var game = new ShopTestGame().StartAtLevel(PlayerLevelWithHotSales);
        // Make-up of level 7 has the highest value and so decides the item for gems. Only one item
        // per set is allowed, so the other make-up goal cannot fill the second slot and the ad
        // gets the hair item.
        ItemInfo[] wanted = [new(ItemSetIDs.HairAndHats, 4), new(ItemSetIDs.MakeUp, 7), new(ItemSetIDs.MakeUp, 6)];
        const int SlotForAd = 1,
            SlotForGems = 2;
        bool[] arePaidByAds = [true, false];
        var slots = CreateItemPicker(game, wanted, maxItemsPerSet: 1, arePaidByAds).PickItemsForSlots();
        // Slot IDs follow the order of arePaidByAds, starting at 1, so the picker returns the slot
        // for gems first although it was configured second. The shelf shows the ad item first, so
        // its order is not the order of the picker.
        Assert.Equal([SlotForGems, SlotForAd], slots.Select(slot => slot.ID));
        Assert.Equal([ItemSetIDs.MakeUp, ItemSetIDs.HairAndHats], slots.Select(slot => slot.ItemInfo.SetID));
        Assert.NotEqual(0, slots[0].GemPrice);
        Assert.Equal(0, slots[1].GemPrice);
    }

    [Fact]
    public void WithoutWantedItemsOnlyItemsThatThePlayerCanMakeAreOnSale()
    {
        using var game = new ShopTestGame().StartAtLevel(PlayerLevelWithHotSales);
        // An empty list replaces the present tasks with none, whereas null would keep them.
        var picker = CreateItemPicker(game, itemsWantedByCustomers: [], maxItemsPerSet: 3, arePaidByAds: false);
        Assert.All(Enumerable.Range(0, 30).Select(_ => picker.PickItemsForSlots().Single()), slot =>
            Assert.NotEqual(UnobtainableSetId, slot.ItemInfo.SetID)
        );
    }

    [Fact]
    public void AnItemThatThePlayerHasNotDiscoveredIsNotOnSale()
    {
        using var game = new ShopTestGame().StartAtLevel(PlayerLevelWithHotSales);
        // The sales could offer the levels 4 to 6, but only level 5 stays discovered.
        var picker = CreateItemPicker(game, [new(ItemSetIDs.MakeUp, 7)], maxItemsPerSet: 3, arePaidByAds: false);
        // This has to come after CreateItemPicker, which marks all these items as discovered and
        // would undo the change.
        foreach (int undiscoveredLevel in (int[])[4, 6])
            ItemAlbum.SetDiscoveryStateAndGrantGemIfDue(
                ItemAlbum.FindDiscoverableItem(new(ItemSetIDs.MakeUp, undiscoveredLevel))!,
                DiscoverableItem.Type.Unknown
            );
        Assert.All(Enumerable.Range(0, 20).Select(_ => picker.PickItemsForSlots().Single()), slot =>
            Assert.Equal(new(ItemSetIDs.MakeUp, 5), slot.ItemInfo)
        );
    }

    /// <summary>The sales help with the first task on the fixed list that the player cannot complete yet.</summary>
    [Fact]
    public void HotSalesOfferItemsForTheFirstTaskThatThePlayerCannotComplete()
    {
        using var game = new ShopTestGame().StartAtLevel(PlayerLevelWithHotSales);
        var tasks = game.GameRoot.PlayerSave.BoardTask;
        // Without dynamic tasks, the tasks come from the fixed list, whose numbers are compared
        // below.
        tasks.DynamicTaskEnabled = false;
        var picker = CreateItemPicker(game, itemsWantedByCustomers: null, maxItemsPerSet: 3, arePaidByAds: false);
        Assert.Equal(tasks.GetLowestUncompletedTaskNumber(), FindHelpedTask());

        // The sales must skip tasks that the player can complete now.
        PutItemsForAllActiveTasks();
        // The items on the board make the active tasks completable, so the picker must now name a
        // task outside that group.
        Assert.DoesNotContain(FindHelpedTask(), tasks.GetCompletableTaskNumbers(game.GameRoot.PlayerSave));

        void PutItemsForAllActiveTasks()
        {
            for (int task = 0; task < tasks.ActiveTasks.Count; task++)
                game.PutItemsForNextTaskOnBoard();
        }

        // Only the log entry of the first step names the tasks.
        int FindHelpedTask()
        {
            // Picks once with the log switched on and reads the task number from it. The second
            // call gets the right entry only as long as a pick starts a fresh log, because First
            // would otherwise find the entry of the earlier pick.
            picker.TesterLog = HotSalesTesterLog.Instance;
            Assert.Single(picker.PickItemsForSlots());
            var taskRange = HotSalesTesterLog.Instance.GetLogEntries().First(item => item.Title.Contains("[1S]")).LogText;
            // Takes the number between the first bracket and the comma. A text such as "a[12,15]"
            // splits into "a", "12" and "15]", so the result is 12.
            return int.Parse(taskRange.Split('[', ',')[1]);
        }
    }

    /// <summary>At a higher level, new item sets replace old ones.</summary>
    [Fact]
    public void ANewItemThatReplacesAnOldOneOnSaleKeepsTheOldPriceOnlyIfItHasNoPriceOfItsOwn()
    {
        using var game = new ShopTestGame().StartAtLevel(PlayerLevelAfterItemSetReplacement);
        var newMakeup = new ItemInfo(ItemSetIDs.MakeUp, 1).ToCurrentVersionOfItem();
        var newHat = new ItemInfo(ItemSetIDs.HairAndHats, 1).ToCurrentVersionOfItem();
        // Guards the premise of the test: at this level the old make-up set must really be
        // replaced.
        Assert.NotEqual(ItemSetIDs.MakeUp, newMakeup.SetID);
        const int PriceOfOldMakeup = 3,
            PriceOfOldHat = 4,
            PriceOfNewMakeup = 5;
        var catalogue = new HotSalesCatalogue(
            new()
            {
                CatalogueSetList =
                [
                    CreatePrice(ItemSetIDs.MakeUp, PriceOfOldMakeup),
                    CreatePrice(ItemSetIDs.HairAndHats, PriceOfOldHat),
                    CreatePrice(newMakeup.SetID, PriceOfNewMakeup),
                    // The new hats have no price.
                ],
            }
        );
        // The old and the new entry of a set must merge into one product. New make-up has its own
        // price, 5, which beats the old 3, while the new hat has none and takes over the old 4.
        Assert.Equal(
            [(newMakeup, PriceOfNewMakeup), (newHat, PriceOfOldHat)],
            catalogue
                .GetProductsByItemSet()
                .SelectMany(set => set.Items)
                .Select(item => (item.ItemInfo, item.GemCost))
                .OrderByDescending(item => item.GemCost)
        );

        static HotSalesCatalogueConfig.BoardItemSetConfig CreatePrice(int set, int cost) =>
            new() { ItemSetID = set, Items = [new() { SetIDLevel = $"{set}_1", GemCost = cost }] };
    }

    [Fact]
    public void AfterAnItemSetIsReplacedEachItemIsOnTheShelfOnlyOnce()
    {
        using var game = new ShopTestGame().StartAtLevel(PlayerLevelAfterItemSetReplacement);
        // Four slots with up to nine items per set mean that the limit per set cannot be what
        // prevents duplicates.
        bool[] arePaidByAds = [false, false, false, false];
        // Converting to the current version before comparing makes the old and the new ID of one
        // item count as the same item.
        var shelf = CreateItemPicker(game, itemsWantedByCustomers: [], maxItemsPerSet: 9, arePaidByAds)
            .PickItemsForSlots()
            .ConvertAll(slot => slot.ItemInfo.ToCurrentVersionOfItem());
        Assert.Equal(shelf.Distinct(), shelf);
    }

    [Fact]
    public void AnItemThatWasOnSaleBeforeItsSetWasReplacedIsSoldAsTheNewItem()
    {
        using var game = new ShopTestGame().StartAtLevel(PlayerLevelAfterItemSetReplacement);
        var oldMakeup = new ItemInfo(ItemSetIDs.MakeUp, 1);
        // The saved slot still holds the old item, so the conversion has to happen when the slot
        // is read and the save needs no change.
        Assert.Equal(oldMakeup.ToCurrentVersionOfItem(), new HotSalesSlot(new() { ItemInfo = oldMakeup }).ItemInfo);
    }

    [Fact]
    public void TheTesterLogDoesNotChangeWhichItemsAreOnSale()
    {
        using var game = new ShopTestGame().StartAtLevel(PlayerLevelWithHotSales);
        var picker = CreateItemPickerForThreeSlots(game);
        Assert.Equal(PickShelf(HotSalesTesterLog.Instance), PickShelf(log: null));

        string PickShelf(HotSalesTesterLog? log)
        {
            // Seeding before each pick gives both runs the same random numbers. If logging drew a
            // number of its own, the later choices would shift and the texts would differ.
            Rng.SetSeed(3);
            picker.TesterLog = log;
            return string.Join(' ', picker.PickItemsForSlots().Select(slot => $"{slot.ItemInfo}:{slot.GemPrice}"));
        }
    }

    [Fact]
    public void TheTesterLogExplainsInSixStepsHowTheItemOfASlotWasChosen()
    {
        using var game = new ShopTestGame().StartAtLevel(PlayerLevelWithHotSales);
        var steps = PickItemsAndGetLogOfFirstSlot(game);
        // A title such as "SlotID: 1\n[1S]" is split at the brackets, which leaves the step code
        // at index 1.
        Assert.Equal(["1S", "2S", "3S", "4S", "5S", "6S"], steps.Select(step => step.Title.Split('[', ']')[1]));
    }

    [Fact]
    public void TheTesterLogListsEachRejectedItemWithTheReason()
    {
        using var game = new ShopTestGame().StartAtLevel(PlayerLevelWithHotSales);
        var itemSearch = PickItemsAndGetLogOfFirstSlot(game).Single(step => step.Title.Contains("[4S]"));
        const string CodeForLevelTooHighOrTooLow = "4R5";
        // Slot 1 is paid with gems and follows the wanted make-up of level 7, so it may offer
        // levels 4 to 6. Level 8 is outside that range and must be listed with this code.
        Assert.Contains($"({ItemCodes.MakeupLevel8}, {CodeForLevelTooHighOrTooLow})", itemSearch.LogText);
    }

    private static List<TesterLogEntry> PickItemsAndGetLogOfFirstSlot(ShopTestGame game)
    {
        var picker = CreateItemPickerForThreeSlots(game);
        Rng.SetSeed(3);
        picker.TesterLog = HotSalesTesterLog.Instance;
        picker.PickItemsForSlots();
        // The line break after the ID belongs to the filter: without it, slots such as 10 or 11
        // would match too.
        return [.. HotSalesTesterLog.Instance.GetLogEntries().Where(step => step.Title.StartsWith("SlotID: 1\n"))];
    }

    [Fact]
    public void TheFirstEntryOfANewTesterLogBelongsToNoShopSlot()
    {
        using var game = new ShopTestGame().StartAtLevel(PlayerLevelWithHotSales);
        var picker = CreateItemPickerForThreeSlots(game);
        // The pick leaves the log at one of the picker's slots, and StartNewLog below has to clear
        // that.
        picker.TesterLog = HotSalesTesterLog.Instance;
        // The new log must not continue with the last slot of the previous one.
        picker.PickItemsForSlots();
        HotSalesTesterLog.Instance.StartNewLog();
        const int NoSlot = -1;
        const string AnyStepCode = "1E2";
        HotSalesTesterLog.Instance.LogItemPickerStep(AnyStepCode, "");
        Assert.StartsWith($"SlotID: {NoSlot}\n[{AnyStepCode}]", Assert.Single(HotSalesTesterLog.Instance.GetLogEntries()).Title);
    }

    /// <summary>
    /// Slots 1 and 2 are paid with gems and slot 3 with an ad. Tests that filter the log by slot ID
    /// depend on this order.
    /// </summary>
    private static HotSalesItemPicker CreateItemPickerForThreeSlots(ShopTestGame game) =>
        CreateItemPicker(game, [new(ItemSetIDs.HairAndHats, 4), new(ItemSetIDs.MakeUp, 7)], 1, false, false, true);

    /// <summary>
    /// Exactly one card must show the slot, so this throws if the shop has not built its cards or
    /// if a restock has replaced the slot.
    /// </summary>
    private static ShelfSlotView FindShelfSlotView(HotSalesSlot slot) =>
        Node.Root.GetComponentsInChildren<ShelfSlotView>().Single(card => card.Slot == slot);

    private static string DescribeItemsOnShelf() =>
        string.Join(' ', ShopTestGame.HotSales.Slots.Select(slot => $"{slot.ItemInfo}:{slot.GemPrice}:{slot.RemainingStock}"));

    /// <summary>
    /// CreateItemPicker gives this set values and prices like the other sets. Its absence from the
    /// shelf therefore shows that the picker checks whether the player can make an item.
    /// </summary>
    private const int UnobtainableSetId = 97;

    /// <summary>
    /// The catalogue made by CreateItemPicker marks this level as not available for an ad, which
    /// leaves a gap in what ad slots can offer.
    /// </summary>
    private const int LevelSoldOnlyForGems = 5;

    /// <summary>The value and the price of an item are equal to its level. The player has discovered all items.</summary>
    /// <param name="itemsWantedByCustomers">The items that customers want, or null to keep the present tasks.</param>
    /// <param name="maxItemsPerSet">The maximum number of items of one set on the shelf.</param>
    /// <param name="arePaidByAds">For each slot, whether its item is paid for by watching an ad.</param>
    private static HotSalesItemPicker CreateItemPicker(
        ShopTestGame game,
        ItemInfo[]? itemsWantedByCustomers,
        int maxItemsPerSet,
        params bool[] arePaidByAds
    )
    {
        int[] sets = [ItemSetIDs.MakeUp, ItemSetIDs.HairAndHats, UnobtainableSetId];
        // Values exist for all 12 levels but prices only for the first 9, so customers can want
        // levels 10 to 12 although these are not for sale.
        var levels = Enumerable.Range(1, 12);
        var config = new HotSalesConfig
        {
            SameItemSetMax = maxItemsPerSet,
            Slots =
            [
                .. arePaidByAds.Select(
                    (rewarded, i) =>
                        new HotSalesSlotConfig
                        {
                            Properties = new() { SlotID = i + 1, RewardedSlot = rewarded },
                            ItemPicker = new() { RandomizerItemMinusMin = 3, RandomizerItemMinusMax = 1 },
                        }
                ),
            ],
        };
        // A level is written as the set and the level joined by an underscore, so level 4 of set
        // 97 is "97_4". The catalogue below uses the same form.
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
                            Rewarded = level != LevelSoldOnlyForGems,
                        }),
                ],
            }),
        ];

        // Both versions of each item are marked, because at a level where sets have been replaced
        // the current item has another set than the one listed here.
        foreach (var item in sets.SelectMany(set => levels.Select(level => new ItemInfo(set, level))))
        {
            ItemAlbum.TryMarkDiscovered(item);
            ItemAlbum.TryMarkDiscovered(item.ToCurrentVersionOfItem());
        }
        // Null leaves the tasks of the save alone. An empty list goes through this block and
        // removes them.
        if (itemsWantedByCustomers != null)
        {
            var tasks = game.GameRoot.PlayerSave.BoardTask;
            tasks.DynamicTaskEnabled = true;
            // Each wanted item becomes a task of its own with a single copy as its goal, so two
            // items of one set stay two separate wishes.
            tasks.ActiveTasks =
            [
                .. itemsWantedByCustomers.Select(item => new CustomerTask
                {
                    BoardTaskType = BoardTaskType.Default,
                    Goals = [new(item.SetID, item.Level, 1)],
                }),
            ];
        }
        // The catalogue is built from the same config that the picker gets, so both see the same
        // prices. This comes last because the sets, tasks and discoveries must be ready before the
        // first pick.
        return new(config, game.GameRoot.PlayerSave, new(config.CatalogueConfig));
    }
}
