/*
 * Walks through the shop as a player would, by clicks and taps in a headless game, and checks
 * stock, gems, badge and reports. A test starts a ShopGame at a level and moves time by shifting
 * the clock or by restarting, which also shows what the record has kept. Cards and Take read the
 * shop popup that is open at the moment, so a click on the shop button has to come first. Several
 * checks compare whole tuples, so one failure shows all the values together.
 */
using Newtonsoft.Json.Linq;
using Tests.RecurringEventsTests;
using Tests.ShopTests;

namespace Tests.DailySuppliesTests;

/// <summary>The daily supplies, and the shop around them.</summary>
public class SuppliesTests
{
    private static readonly ItemInfo DailyBox = new(360, 1);

    /// <summary>
    /// Asks for a visible node, so a badge that exists but is hidden counts as not showing.
    /// </summary>
    private static bool BadgeShows => HeadlessEngine.FindVisibleNode("ShopButton/Badge") != null;

    [Fact]
    public void Free_supplies_are_had_once_a_day()
    {
        using var game = new ShopGame().At(3);
        Assert.True(BadgeShows);
        game.Click("ShopButton");
        // She knows the box from here.
        var box = ItemCollectionHandler.Current!.FindElement(DailyBox)!;
        Assert.Equal(ItemCollectionElement.Type.Discovered, box.DiscoveryState);
        // The second round taps the same two buttons again and must bring nothing more.
        for (int round = 0; round < 2; round++)
        {
            Take(game, 0);
            Take(game, 1);
        }
        Assert.DoesNotContain(Cards, card => card.FreeItemGlow.Active);

        // The start gives 50 gems and the gift 5. A second gift would make it 60, and two boxes
        // instead of one.
        Assert.Equal((1, 55, 55), (game.Won(DailyBox), game.User.Gem, game.ShownGems));
        game.Escape();
        Assert.False(BadgeShows);

        game.Restart(3600);
        Assert.False(ShopGame.Supplies.HasFreeItemInStock());
        game.ShiftClock(86_400);
        game.RunFor(0.2f);
        Assert.True(BadgeShows);
        // Back on the first day, its stock must still be known as taken, although a newer one has
        // been there since.
        game.Restart(-86_400);
        Assert.False(ShopGame.Supplies.HasFreeItemInStock());
    }

    [Fact]
    public void WhoHasTakenTheGiftNeedsNoLessonAboutIt()
    {
        using var game = new HeadlessGame(hasTutorials: true);
        int[] lessons = [(int)TutorialStepId.ShopButton, (int)TutorialStepId.FreeSupply];
        game.ReturnAt(3, toLearn: lessons);
        // Every slot is emptied before the shop opens, so the lesson has nothing left to show. It
        // must end as completed, not merely stay hidden.
        ShopGame.Supplies.Slots.ForEach(slot => slot.GrantAndReport());
        game.Tap("ShopButton");
        game.RunFor(2);
        Assert.Equal(TutorialStepId.None, TutorialController.Instance.ActiveTutorialStepId);
        Assert.True(game.Master.BoardEntity.AreTutorialStepsCompleted(lessons));
    }

    /// <summary>With a booster, and a pack of cards for an album that has not begun.</summary>
    [Fact]
    public void AtMidnightTheOpenShelfIsStockedAnew()
    {
        using var game = new ShopGame();
        // Has to stand between the constructor and At, so that the game starts with albums
        // enabled.
        HeadlessEngine.EnableFeatures("CardAlbum");
        game.At(14);
        var config = FeatureList
            .EnabledFeatures.OfType<DailySuppliesFeature>()
            .Single()
            .RemoteConfigs.OfType<RemoteFeature<DailySuppliesConfig>>()
            .Single()
            .Value;
        // The slots on the shelf keep their old contents until the next delivery, which the shift
        // by a day brings.
        config.DailySuppliesList =
        [
            new()
            {
                SlotID = 1,
                BoosterReward = new() { ID = (int)BoosterType.Wand, Quantity = 2 },
            },
            new()
            {
                SlotID = 2,
                ItemReward = new() { SetIDLevel = "1_1" },
            },
            new()
            {
                SlotID = 3,
                ItemReward = new() { SetIDLevel = "11_3" },
            },
        ];
        // Opened before the day passes, because the cards already on the screen are the ones that
        // must change.
        game.Click("ShopButton");
        game.ShiftClock(86_400);
        game.RunFor(1);
        // Slot 2 holds the pack of cards and is left out while no album runs.
        Assert.Equal([1, 3], Cards.Select(card => ((DailySupplySlot)card.Slot).SlotID));
        int wands = Wands();
        Take(game, 0);
        Assert.Equal(wands + 2, Wands());
        Assert.Equal($"{wands + 2}", HeadlessEngine.FindVisibleNode("Wand/BoosterCountText")!.GetComponent<Label>()!.Text);

        // Only what can be had is reported as shown.
        game.Escape();
        // Has to listen before the click, as the reports are sent while the shop opens.
        var shown = new Heard<ReportEvents.DailySupplyShown>();
        game.Click("ShopButton");
        Assert.Equal([1, 3], shown.Select(report => report.Slot.SlotID));

        // With the album its packs are for sale, and no tree of items tells of them.
        game.Escape();
        CardAlbumManager.Current!.CurrentAlbum!.StartAlbum();
        game.Click("ShopButton");
        Assert.Equal(
            [(1, false), (2, false), (3, true)],
            Cards.Select(card => (((DailySupplySlot)card.Slot).SlotID, card.InfoButton.Node.Active))
        );

        int Wands() => game.User.Boosters.Find(booster => booster.ID == (int)BoosterType.Wand)!.BoosterCount;
    }

    [Fact]
    public void TheShelvesAreStockedAnewAlsoWhileShePlaysOnAnEventsBoard()
    {
        using var game = LastMinute.Of("Garden");
        game.GoToBoard();
        game.ShiftClock(86_400);
        game.RunFor(1);
        // Checked after the delivery, to prove that she did not have to leave the event's board
        // for it.
        Assert.True(game.Board.IsEventBoard);
        Assert.InRange(ShopGame.Supplies.RemainingMs, 1, 86_400_000);
        Assert.InRange(ShopGame.Sales.MsUntilRefresh, 1, 86_400_000);
    }

    /// <summary>What she has taken is not there again, nor does she wait longer than the clock has said.</summary>
    [Theory]
    [InlineData(0.25)]
    [InlineData(1.75)]
    public void AnotherTimeBetweenDeliveriesBeginsWithTheNext(double share)
    {
        using var game = new ShopGame().At(5);
        ShopGame.Supplies.Slots.FindAll(slot => slot.PriceType == ShelfSlotPriceType.Free).ForEach(slot => slot.GrantAndReport());
        // The ends are points in time, so they stay comparable after a restart that uses up a
        // minute of the countdown.
        var ends = Ends();
        foreach (var (key, member) in new[] { ("daily_supplies", "DurationMs"), ("hot_sales", "RefreshDurationMs") })
        {
            var record = JObject.Parse(Assets.ReadText($"defaults/default_{key}_config.json"));
            // The rest of the default config stays as it is. The cast drops any fraction of a
            // millisecond.
            record[member] = (long)(share * (long)record[member]!);
            game.StartFakeServices().PublishFeature($"qr_{key}_config", record);
        }
        game.Restart(60);
        game.RunFor(1);
        // The restart has loaded the new times, yet both ends must be the same as before and the
        // gifts still gone.
        Assert.Equal((ends, false), (Ends(), ShopGame.Supplies.HasFreeItemInStock()));
        // The remaining time is in milliseconds and the clock takes seconds; one more second leads
        // safely past the end.
        game.ShiftClock(ShopGame.Supplies.RemainingMs / 1000d + 1);
        game.RunFor(1);
        Assert.True(ShopGame.Supplies.HasFreeItemInStock());
        // The new time applies from here on: a share of 0.25 leaves at most 21,600,000 ms, a share
        // of 1.75 at most 151,200,000.
        Assert.InRange(ShopGame.Supplies.RemainingMs, 1, (long)(share * DateUtils.OneDayInMilliSeconds));

        // The var pattern matches anything, so it merely gives the current time a name inside the
        // expression, and default is never returned.
        static (long, long) Ends() =>
            DateUtils.GetCurrentMilliseconds() is var now
                ? (now + ShopGame.Supplies.RemainingMs, now + ShopGame.Sales.MsUntilRefresh)
                : default;
    }

    [Fact]
    public void Only_the_stocks_of_the_last_days_are_remembered()
    {
        using var game = new ShopGame().At(3);
        // Nine restarts, a day apart, go beyond the eight stocks that the record holds.
        for (int days = 0; days < 9; days++)
            game.Restart(86_400);
        Assert.Equal(8, game.Record.DailySuppliesEntity.DailySupplies.Count);
    }

    /// <summary>
    /// The chest costs 15 and there are two. With 14 gems no tap succeeds, with 15 the gems run out
    /// after one, and with 100 the stock runs out after two, which leaves 100 - 30 = 70.
    /// </summary>
    [Theory]
    [InlineData(14, 14, 0)]
    [InlineData(15, 0, 1)]
    [InlineData(100, 70, 2)]
    public void A_supply_for_gems_needs_the_gems_and_the_stock(int gems, int gemsLeft, int chests)
    {
        using var game = new ShopGame().At(3, gems);
        game.Click("ShopButton");
        // Empties the tray, so that what is won afterwards comes from the three taps.
        game.User.RemoveAllWonItems();
        for (int tap = 0; tap < 3; tap++)
        {
            Take(game, 2);
            // Skipped while nothing has been won, as the pattern needs at least one item.
            // Otherwise the tray must show the newest.
            if (game.User.ActiveRewards is [.., var top])
                Assert.Equal(top.ToItemInfo().GetSprite(), ShopGame.Tray);
        }
        Assert.Equal((gemsLeft, gemsLeft, chests), (game.User.Gem, game.ShownGems, game.Won(new(170, 1))));
        var face = Node.Root.GetComponentsInChildren<PriceTag>(activeOnly: true)[2].Node;
        // The list on the left has one entry, so the comparison also fails if a second label is
        // active on the button.
        Assert.Equal(
            [chests == 2 ? LocalizedTexts.Get("key_back_soon") : "15"],
            face.GetComponentsInChildren<Label>(activeOnly: true).Select(text => text.Text)
        );
        var card = Cards[2];
        Assert.Equal(
            chests < 2 ? Localizer.GetText("key_left", 2 - chests) : LocalizedTexts.Get("key_out_of_stock"),
            card.RemainingStockText.Text
        );
    }

    [Fact]
    public void A_level_up_opens_the_supplies_and_the_sales()
    {
        using var game = new ShopGame().At(2);
        HotSalesFeature.Config.Value.UnlockedLevel = 4;
        // The first round repeats level 2, so that the sales hear of their changed unlock level
        // before anything is checked.
        foreach (var (level, supplies, sales) in new[] { (2, false, false), (3, true, false), (4, true, true) })
        {
            game.User.Level = level;
            game.Master.MasterFeatureHandler.NotifyOfLevelUp();
            Assert.Equal((supplies, supplies, sales), (ShopGame.Supplies.IsActive, BadgeShows, ShopGame.Sales.Slots.Count > 0));
            // True in the first round alone. The shop then stays open, and the later rounds must
            // add their sections to it.
            if (!supplies)
                game.Click("ShopButton");
            // Also in the shop that is open.
            Assert.Equal(
                (supplies, sales),
                (
                    Node.Root.GetComponentInChildren<ShopDailySuppliesController>() != null,
                    Node.Root.GetComponentInChildren<ShopHotSalesView>() != null
                )
            );
        }
    }

    [Fact]
    public void Of_an_old_record_the_newest_seven_days_are_kept()
    {
        using var game = new ShopGame().At(1);
        game.Record.DayDetailsEntity.DayDetails =
        [
            .. new[] { 1, 2, 3, 4, 5, 6, 7, 8, 8 }.Select(day => new DayDetailEntity
            {
                Day = $"0{day}-01-2025",
                DailySupplyFreeClaimed = true,
            }),
        ];
        game.User.SaveBoard();
        game.Restart();

        var periods = game.Record.DailySuppliesEntity.DailySupplies;
        Assert.Equal([3, 4, 5, 6, 7, 8], periods.Keys.Select(date => date.Day).Order());
        // The claimed gift has become an empty first slot; the second slot, of which the old
        // record says nothing, is full.
        Assert.Equal([0, 1], periods.Values.First().SlotEntities.Select(slot => slot.RemainingCount));
        Assert.Empty(game.Record.DayDetailsEntity.DayDetails);
    }

    [Theory]
    [InlineData(LocalAdNetwork.AdBehavior.On, 1)]
    [InlineData(LocalAdNetwork.AdBehavior.Unpaid, 0)]
    [InlineData(LocalAdNetwork.AdBehavior.Fail, 0)]
    public void An_ad_pays_only_the_button_that_asked_and_only_when_watched(LocalAdNetwork.AdBehavior mood, int paid)
    {
        using var game = new ShopGame().At(1);
        AdCheats.SetAds(mood);
        int rewards = 0;
        // The two buttons add different amounts, so the sum tells who was paid: 1 for the first,
        // 10 for the second, 11 for both.
        AdController.ShowRewardedOrWarning(Node.Root, "test", () => rewards++);
        AdController.ShowRewardedOrWarning(Node.Root, "test", () => rewards += 10);
        game.RunFor(AdClip.DurationSeconds + 2);
        AdCheats.SetAds();
        // This clip is watched to its end but belongs to no button. A request left over from
        // before would be paid now and change the sum.
        AdController.Instance!.ShowRewarded("for nobody");
        game.RunFor(AdClip.DurationSeconds + 2);
        Assert.Equal(paid, rewards);
    }

    [Theory]
    [InlineData(false, 0, 0)]
    [InlineData(true, 2, 1)]
    public void The_gem_counter_leads_to_the_gem_packs_only_where_they_can_be_bought(bool developer, int page, int pageAfterSwipe)
    {
        using var game = new ShopGame(developer).At(5);
        game.Click("GemPanel");
        var pager = PopupManager.FindActivePopup<ShopPopup>()!.ShopUIController.Pager;
        Assert.Equal(page, pager.CurrentPage);
        // Developers swipe to the right, which leads from page 2 back to 1. Others swipe to the
        // left, which would lead to a next page if there were one.
        game.Drag(developer ? "px:200,520" : "px:900,520", developer ? "px:900,520" : "px:200,520");
        game.Settle();
        // The gems must still be the 50 from the start, since a swipe that counts as a tap could
        // buy something.
        Assert.Equal((pageAfterSwipe, 50), (pager.CurrentPage, game.User.Gem));
    }

    private static List<ShelfCard> Cards => Node.Root.GetComponentInChildren<ShopDailySuppliesController>()!.Cards;

    /// <summary>
    /// Counts places on the shelf from zero, unlike the SlotID, which begins at 1 in the config
    /// above. It taps the price button where it is drawn, and it is also used where the purchase
    /// must fail, so Collect may find nothing to collect.
    /// </summary>
    private static void Take(ShopGame game, int place)
    {
        var shelf = PopupManager.FindActivePopup<ShopPopup>()!.ShopUIController.FindSection<ShopDailySuppliesController>()!.Shelf;
        game.Tap(Camera.WorldToScreen(shelf.Children[place].GetComponent<ShelfCard>()!.PriceButton.Node.WorldPosition));
        game.Collect();
    }
}
