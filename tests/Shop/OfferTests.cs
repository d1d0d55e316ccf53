/*
 * Checks the shop's offers, from the arithmetic of their schedules to the popups that sell them
 * and the reports about them. The plainest tests build a package or a catalogue in memory and ask
 * it one question. Most start a ShopGame, change the player's record or the active balance, move
 * the clock with ShiftClock or Restart, and let the game run for a moment so that it takes notice.
 * They then ask the ShopOfferManager what is due or look at the open popup. The game is reached
 * through static members such as IAPController.Instance and PopupManager, so each test disposes of
 * its own.
 */
namespace Tests.ShopTests;

/// <summary>Which offers run, and when they show themselves.</summary>
public class OfferTests
{
    /// <summary>
    /// In seconds, as ShiftClock and Restart take them, while DateUtils and the times in the
    /// records count milliseconds.
    /// </summary>
    private const int Day = 86_400;

    /// <summary>
    /// One round is duration plus interval, here 100 + 50 = 150, and the offer runs in the first
    /// 100 of it. At 1099 the round is 99 old and runs, at 1100 it pauses, at 1150 the next begins,
    /// and at 1250 that one is 100 old and pauses. An interval of -100 makes a round of 0, which
    /// must give false and not a division by zero.
    /// </summary>
    [Theory]
    [InlineData(999, 50, false)]
    [InlineData(1000, 50, true)]
    [InlineData(1099, 50, true)]
    [InlineData(1100, 50, false)]
    [InlineData(1150, 50, true)]
    [InlineData(1250, 50, false)]
    [InlineData(1150, -100, false)]
    public void An_offer_comes_back_after_its_interval(long now, long interval, bool valid) =>
        Assert.Equal(
            valid,
            new ShopGemPackage
            {
                OfferStart = 1000,
                OfferDuration = 100,
                OfferInterval = interval,
            }.IsOfferActiveAt(now)
        );

    /// <summary>Also when the clock was set back behind its beginning.</summary>
    [Theory]
    [InlineData(-1, true)]
    [InlineData(0, false)]
    [InlineData(99, false)]
    [InlineData(100, true)]
    public void AShelfIsFilledAnewWhenItsTimeIsOver(long sinceItsBeginning, bool isOver)
    {
        using var bench = new HeadlessEngine();
        // The period lasts 100 milliseconds and its end no longer belongs to it: 99 is inside, 100
        // is over. With -1 the beginning lies one millisecond ahead, which counts as over too.
        // Case 99 needs a clock that stands still until the check.
        var start = DateUtils.GetCurrentMilliseconds() - sinceItsBeginning;
        var shelf = new StockPeriod { StartUnix = start, FinishDateTime = DateTime.UnixEpoch.AddMilliseconds(start + 100) };
        Assert.Equal(isOver, !shelf.IsInProgress());
    }

    /// <summary>By this the safe tells how much more it holds than the shop sells for its price.</summary>
    [Fact]
    public void MoneyBetweenTwoPlainPacksIsWorthTheGemsBetweenThem()
    {
        using var bench = new HeadlessEngine();
        var catalogue = IAPPackagesConfig.Load();
        var packs = catalogue.GetShopGemPackages();
        // Pairs each pack with its neighbour, which makes sense only if the catalogue lists them
        // from small to large.
        foreach (var (small, large) in packs.Zip(packs.Skip(1)))
        {
            // Whole cents: the division may drop half a cent, one reason why the gems for this
            // price are compared within one percent and not within 0.01.
            int price = (small.GetPriceCent() + large.GetPriceCent()) / 2;
            float gems = (small.Contents.Gems + large.Contents.Gems) / 2f;
            Assert.Equal(large.Contents.Gems, catalogue.GetStandardGemsForPrice(large.GetPriceCent()), tolerance: 0.01f);
            Assert.Equal(gems, catalogue.GetStandardGemsForPrice(price), tolerance: 0.01f * gems);
            // 1.515 times the usual gems is 51.5 percent extra. With 50 expected and a tolerance
            // of 1, the exact figure would fail, so the result has to be rounded down.
            Assert.Equal(50, catalogue.GetExtraGemPercent(1.515f * gems, price), tolerance: 1f);
        }
    }

    /// <summary>Time begins in a week of hers. A payer is shown the next larger one.</summary>
    [Theory]
    [InlineData(false, 110)]
    [InlineData(true, 290)]
    public void The_designers_trunk_comes_by_itself_once_the_balance_lets_it(bool isPayer, int gems)
    {
        using var game = new ShopGame(developer: true).At(9);
        // Has to happen before the trunk is chosen, because one purchase on record decides between
        // the 110 and the 290 gems.
        if (isPayer)
            game.Master.BoardEntity.Meta.AddPurchase(IAPController.GetPackagesConfig().Packages[0]);
        Assert.False(game.ComeHomeTo<PackageOfferPopup>());
        CurrentGame.Balance.BalanceShopConfig.DesignerAndStylistActive = true;
        // Leaves the home screen, so that there is a second homecoming at which the trunk can show
        // itself.
        game.Click("PlayButton");
        Assert.True(game.ComeHomeTo<PackageOfferPopup>());
        // Read with the popup already open, so the difference at the end comes from the purchase
        // alone.
        int before = game.User.Gem;
        game.Tap("PackageOfferPopup/PurchaseButton");
        game.ConfirmPurchase();
        game.WaitFor(nameof(PurchaseCompletePopup));
        Assert.Equal(before + gems, game.User.Gem);
    }

    [Fact]
    public void A_trunk_that_was_left_does_not_come_by_itself_again()
    {
        using var game = new ShopGame(developer: true).At(9);
        game.Master.BoardEntity.Meta.AddPurchase(IAPController.GetPackagesConfig().Packages[0]);
        CurrentGame.Balance.BalanceShopConfig.DesignerAndStylistActive = true;
        Assert.True(game.ComeHomeTo<PackageOfferPopup>());
        game.Escape();
        game.ShiftClock(14 * Day);
        game.RunFor(0.1f);
        Assert.Null(IAPController.Instance!.ShopOfferManager.GetDuePopup());
        // With the notes about packages gone the trunk is due again. So it was these notes that
        // held it back above, not an offer that had run out in the two weeks.
        ConfigClient.AnalyticsEntity!.PackageDetails.Clear();
        Assert.NotNull(IAPController.Instance.ShopOfferManager.GetDuePopup());
    }

    [Fact]
    public void Reports_tell_a_shop_that_was_asked_for_from_one_that_came_back()
    {
        using var game = new ShopGame().At(9);
        Assert.Equal("shop_icon", OriginOf(() => ShopPopup.Open(new(IsOpenedByPlayer: true))));
        // A lack of gems does not change the origin by itself; in these three cases only the shop
        // reopened after a click on its icon is told apart.
        Assert.Equal("shop_icon", OriginOf(() => ShopPopup.Open(new(IsOpenedByPlayer: false, MissingGemAmount: 500))));
        Assert.Equal(
            "gem_hud_board",
            OriginOf(() => ShopPopup.Open(new(IsOpenedByPlayer: false, IsShopIconClick: true, IsReopened: true)))
        );

        string OriginOf(Action open)
        {
            open();
            game.WaitFor(nameof(ShopPopup));
            // Kept in a variable because the search finds only active popups, and the detail is
            // read after the closing.
            var shop = PopupManager.FindActivePopup<ShopPopup>()!;
            shop.Close();
            game.Settle();
            return shop.ReportDetail;
        }
    }

    /// <summary>A list springs back from beyond its end.</summary>
    [Theory]
    [InlineData(75, 0.25f, 0.5f)]
    [InlineData(100, -0.1f)]
    public void Reports_tell_how_far_down_the_shop_was_looked_at(int rate, params float[] heights)
    {
        using var game = new ShopGame().At(9);
        // Listens before the shop opens, since the first of the two expected reports is the one
        // about the opening.
        var reports = new Heard<ReportEvents.PopupStatusChanged>();
        game.Click("ShopButton");
        var page = PopupManager.FindActivePopup<ShopPopup>()!.ShopUIController.TodayPage;
        foreach (float height in heights)
        {
            // Height 1 is the top of the page and 0 its end, so 0.25 means 75 percent down. Going
            // back up to 0.5 must not lower that, as the deepest point counts, and -0.1 would make
            // 110 but is held at 100.
            page.NormalizedPosition = page.NormalizedPosition.WithY(height);
            // Lets the page see each height before the next one replaces it.
            game.RunFor(0.2f);
        }
        game.Escape();
        Assert.Equal(
            [(false, 0, "click_gameplay_shop_icon"), (true, rate, "click_gameplay_shop_icon")],
            reports.Where(report => report.Name == "new_shop").Select(report => (report.IsClosed, report.ScrollRate, report.Reason))
        );
    }

    [Fact]
    public void An_offer_that_ended_while_it_waited_makes_room_for_the_next()
    {
        using var game = new ShopGame(developer: true).At(9);
        // The condition never holds, so no popup that comes up can end this homecoming early.
        game.ComeHomeTo(() => false);
        CurrentGame.Balance.BalanceShopConfig.DesignerAndStylistActive = true;
        var offers = IAPController.Instance!.ShopOfferManager;
        // The clock moves on after each check, so weeks 0, 1 and 2 are looked at. The due offer is
        // never opened, so it is still waiting when its time runs out, and another must take its
        // place.
        for (var week = 0; week < 3; week++, game.ShiftClock(7 * Day))
        {
            game.RunFor(0.1f);
            Assert.True(offers.GetDuePopup() is { PopupKey: Type key } && key == typeof(PackageOfferPopup), $"week {week}");
        }
    }

    /// <summary>Only purchases of the time before versions were noted count, and only for those who have played since then.</summary>
    [Theory]
    [InlineData("2.0.5", null, 799, 3)]
    [InlineData("2.0.5", "", 800, 4)]
    [InlineData("2.0.5", null, 1299, 4)]
    [InlineData("2.0.5", null, 1300, 5)]
    [InlineData("2.0.5", null, 2500, 6)]
    [InlineData("2.0.5", "2.0.5", 2500, 3)]
    [InlineData("2.0.6", null, 2500, 3)]
    public void Customers_of_the_old_shop_begin_at_a_tier_that_fits_their_last_purchase(
        string installed,
        string? purchaseVersion,
        int price,
        int tier
    )
    {
        using var game = new ShopGame();
        game.Start();
        // The versions decide whether prices count at all: 2500 gives tier 6 for 2.0.5, but the
        // lowest tier 3 for 2.0.6.
        game.Master.BoardEntity.InstallVersion = installed;
        var meta = game.Master.BoardEntity.Meta;
        // The last purchase decides, not the first of 5 cents. Up to 799 cents it gives tier 3,
        // from 800 tier 4, from 1300 tier 5, and 2500 gives 6. A version of null or "" counts as
        // not noted; with a version noted the price is ignored and the tier stays 3.
        meta.PurchasedItemEntities = [new() { PriceCent = 5 }, new() { PriceCent = price, PurchaseVersion = purchaseVersion }];
        Assert.Equal(tier, meta.GetFirstDailyBundleTier());
    }

    [Theory]
    [InlineData(new int[0], 10)]
    [InlineData(new[] { 1 }, 11)]
    [InlineData(new[] { 1, 11 }, 12)]
    [InlineData(new[] { 1, 11, 12 }, null)]
    public void A_payer_climbs_the_ladder_of_variants(int[] bought, int? next)
    {
        // Number 99 is named in the ladder but is no package, so the climb has to pass over it
        // from 11 to 12. Who has bought package 1 itself goes on to 11, not to 10, and after 12
        // there is nothing left.
        var catalogue = CatalogueReader.ReadCatalogue(
            """
            { "Packages": [{ "Kind": "Gem", "ID": 1, "PurchaserTierPackages": [10, 11, 99, 12] },
                           { "Kind": "Gem", "ID": 10 }, { "Kind": "Gem", "ID": 11 }, { "Kind": "Gem", "ID": 12 }] }
            """
        );
        var meta = new MetaEntity { PurchasedItemEntities = [.. bought.Select(id => new PurchaseItemEntity { ID = id })] };
        Assert.Equal(next, catalogue.Packages[0].FindVariantForPayer(meta)?.ID);
    }

    [Fact]
    public void Each_kind_of_package_holds_what_is_written_in_it()
    {
        using var game = new ShopGame();
        game.Start();
        // The order matches the expected texts below, one for each package.
        ShopBasePackage[] packages =
        [
            new ShopGemPackage { GemAmount = 5 },
            new ShopBundlePackage
            {
                GemAmount = 5,
                EnergyAmount = 6,
                BoosterCount = 7,
            },
            new ShopGemEnergyBoosterPackage
            {
                GemAmount = 5,
                EnergyAmount = 6,
                BoosterCountById = [0, 7],
            },
            new ShopOutOfEnergyPackage { GemAmount = 5, EnergyAmount = 6 },
            new EnergyPopupOfferPackage
            {
                EnergyAmount = 6,
                BoosterId = 2,
                BoosterCount = 7,
            },
            new ShopInventorySlotPackage
            {
                GemAmount = 5,
                EnergyAmount = 6,
                SlotCount = 8,
            },
        ];
        // Gems appear as prize 62, energy as 61 and boosters under their own numbers. A single
        // BoosterCount in the bundle goes to each of 1 to 4, while BoosterCountById starts at
        // booster 1, so [0, 7] gives seven of booster 2 and no entry for the empty first. Slots
        // are no prize but a number of their own, written here as +8.
        Assert.Equal(
            ["62x5", "62x5 61x6 1x7 2x7 3x7 4x7", "62x5 61x6 2x7", "62x5 61x6", "61x6 2x7", "62x5 61x6 +8"],
            packages.Select(package =>
                string.Join(' ', package.Contents.GetUncheckedEntries().Select(prize => $"{prize.Id}x{prize.Amount}"))
                + (package.Contents.Slots > 0 ? $" +{package.Contents.Slots}" : "")
            )
        );
    }

    [Fact]
    public void The_balance_overrides_a_package()
    {
        using var game = new ShopGame().At(1);
        var package = ShopGame.Catalogue.FindPackageByProductId("gems_1")!;
        BalanceConfig.GetActiveBalanceValues().BalanceShopConfig.GemPackageList =
        [
            new()
            {
                // The ID ties the override to the package in the catalogue.
                ID = package.ID,
                PriceCent = 99_999,
                GemAmount = 5,
                SerializedAndroidPackageID = "dear",
                Items =
                [
                    new()
                    {
                        // Stands for set 11, level 2. The fixed quantity is 0 and the weighted
                        // list has one entry, so the random draw can only give 3.
                        SetIDLevel = "11_2",
                        Quantity = 0,
                        QuantityWeightList = [new() { Amount = 3, Weight = 1 }],
                    },
                ],
            },
        ];
        // The package was fetched before the override, so it has to look up the balance when asked
        // and not keep what it was loaded with.
        Assert.Equal((5, "dear"), (package.Contents.Gems, package.GetProductId()));
        Assert.Equal(
            ("11_2", 3),
            package.Contents.ResolveRandomAmounts().Items.Select(item => ($"{item.SetID}_{item.LevelID}", item.Amount)).Single()
        );
        // At 99,999 cents it has moved to the end, so the list is ordered by the overridden price.
        // The object is still the same one.
        Assert.Same(package, ShopGame.Catalogue.GetShopGemPackages()[^1]);
    }

    [Fact]
    public void Without_a_store_a_weekend_at_home_shows_no_price_in_money_and_none_of_the_offers_icons()
    {
        using var game = new ShopGame();
        Settings.Overrides[FeatureList.OnlyFeaturesSetting] = "";
        game.At(14);
        game.Restart(2 * Day);
        // 24 looks, two seconds apart. Each closes an open popup or else changes between board and
        // home, so whatever comes up on either screen is seen.
        for (int look = 0; look < 24; look++)
        {
            if (game.AcceptsInput && game.PopupName != "none")
                game.PressKey(Key.Escape);
            else if (game.AcceptsInput)
                game.Tap(game.ScreenName == "board" ? "HomeButton" : "PlayButton");
            game.RunFor(2);
            Assert.Empty(Node.Root.GetComponentsInChildren<PurchaseButton>(activeOnly: true));
            // An icon may exist in the scene as long as it is not visible.
            Assert.DoesNotContain(Node.Root.GetComponentsInChildren<BaseHomeIcon>(activeOnly: true), icon =>
                icon.IsVisible()
                && icon
                    is StarterPackHomeIcon
                        or DailyBundlesHomeIcon
                        or SafeIcon
                        or EndlessTreasureHomeIcon
                        or SpecialOfferIcon
                        or NoAdsHomeIcon
            );
        }
    }

    [Fact]
    public void Daily_bundles_swing_and_sink_without_a_purchase_and_climb_with_one()
    {
        using var game = new ShopGame(developer: true).At(5);
        var record = game.Record.DailyBundlesEntity;
        List<(int Real, int Active, int Version)> days = [];
        // The first day is noted without moving the clock, so four days take three changes of
        // date.
        for (int day = 0; day < 4; day++)
        {
            if (day > 0)
                NextDay();
            days.Add((record.CurrentRealTier, record.CurrentActiveTier, record.CurrentTierVersion));
        }

        // Without a purchase the active tier drops one below the real one, 3 to 2, and comes back
        // the next day with a new version. On the fourth day the real tier sinks to 2 as well, and
        // the active one with it.
        Assert.Equal([(3, 3, 1), (3, 2, 1), (3, 3, 2), (2, 2, 2)], days);
        var bundles = IAPController.Instance!.GetActiveSegmentedDailyBundlePackages();
        Assert.All(bundles, bundle => Assert.Equal((2, 2), (bundle.Today.TierNo, bundle.Version)));
        // Granted directly, without the shop and its popups, as only the effect on the next day's
        // tiers counts.
        foreach (var bundle in (ShopTieredPackage[])[bundles[2], bundles[0]])
            PurchaseGranter.GrantPackage(bundle, PendingPurchase.CreatePendingPurchase(bundle, click: default), game.Master.BoardEntity);
        NextDay();
        // The two purchases lift both tiers from 2 to 4 at the next change of date.
        Assert.Equal((4, 4), (record.CurrentRealTier, record.CurrentActiveTier));

        void NextDay()
        {
            game.ShiftClock(Day);
            game.RunFor(0.2f);
        }
    }

    /// <summary>As when the player takes over a record from another device.</summary>
    [Fact]
    public void A_record_that_comes_in_the_middle_of_a_day_gets_its_bundles_at_once()
    {
        using var game = new ShopGame(developer: true).At(5);
        // An empty record, as if no day had been noted yet. It is swapped in before the restart,
        // which has to fill it.
        game.Master.BoardEntity.Meta.ShopEntity!.DailyBundlesEntity = new([]);
        game.Master.RestartApp();
        game.Settle();
        Assert.Equal(IAPController.DailyBundleCount, IAPController.Instance!.GetActiveSegmentedDailyBundlePackages().Count);
        // Single also demands that exactly one day was noted. The second restart falls on the same
        // day and must not raise its count.
        int sessions = game.Record.DailyBundlesEntity.Days.Single().SessionCount;
        game.Master.RestartApp();
        game.Settle();
        Assert.Equal(sessions, game.Record.DailyBundlesEntity.Days.Single().SessionCount);
    }

    [Fact]
    public void The_starter_pack_runs_from_its_first_showing_and_never_returns()
    {
        using var game = new ShopGame(developer: true).At(3, starterPack: true);
        // The alternatives are tried in order, and GoHome runs only if the pack has neither been
        // opened nor come up by now. It always returns true, so it is there for its effect; the
        // wait below is the real check.
        Assert.True(PopupManager.WasOpenedToday<StarterPackPopup>() || NextPopup.Look() || GoHome());
        game.WaitFor(nameof(StarterPackPopup));
        // Read only now, because the first showing sets the end.
        long end = game.Record.StarterPackEntity.StarterPackFinishTime;
        Assert.Equal(TimeLeft(), PopupManager.FindActivePopup<StarterPackPopup>()!.Clock.CountdownText.Text);
        game.Escape();
        Assert.Equal(TimeLeft(), Node.Root.GetComponentInChildren<StarterPackHomeIcon>()!.ClockText.Node.GetComponent<Label>()!.Text);

        game.Restart(600);
        game.Settle();
        Assert.False(PopupManager.WasOpenedToday<StarterPackPopup>() || IAPController.Instance!.ShopOfferManager.GetDuePopup() != null);
        // Opened by hand a second time, the pack must keep its end and not start a new period.
        PopupManager.Open<StarterPackPopup>(popup => popup.Initialize());
        Assert.Equal(end, game.Record.StarterPackEntity.StarterPackFinishTime);

        Device.AdvanceVirtualTime(2 * Day);
        game.RunFor(0.5f);
        Assert.False(PopupManager.IsPopupActive<StarterPackPopup>());
        // Turns the clock back to before the end. The pack must stay over, so the time alone may
        // not decide.
        game.Restart(-2 * Day);
        Assert.False(IAPController.Instance!.ShopOfferManager.IsStarterPackActive());

        // Works out the rest anew at each call, since the clock has moved between the two places
        // that show it.
        string TimeLeft() => TimeTexts.GetCountdownText(end - DateUtils.GetCurrentMilliseconds());

        bool GoHome()
        {
            SceneController.Instance!.ScreenNavigator.OpenMetaScreen();
            return true;
        }
    }

    [Fact]
    public void WhoLeavesTheStarterPackAtHomeIsShownTheWayToTheShop()
    {
        using var game = new HeadlessGame(isDeveloper: true, hasTutorials: true);
        // Leaves just these two steps to learn, which is why the follower below must have seen
        // exactly them.
        game.ReturnAt(3, starterPack: true, toLearn: [(int)TutorialStepId.ShopButton, (int)TutorialStepId.FreeSupply]);
        game.ComeHomeTo<StarterPackPopup>();
        game.CloseTopPopup();
        game.RunFor(1);
        var pupil = new TutorialFollower(game);
        pupil.FollowTutorial();
        Assert.Equal([(int)TutorialStepId.ShopButton, (int)TutorialStepId.FreeSupply], pupil.SeenSteps);
        game.Tap("StarterPackHomeIcon/Button");
        game.RunFor(2);
        Assert.Equal(nameof(StarterPackPopup), game.PopupName);
        game.CloseTopPopup();
        game.RunFor(1);
        // Closing the pack a second time must not start the lesson again.
        Assert.Equal(("none", TutorialStepId.None), (game.PopupName, TutorialController.Instance.ActiveTutorialStepId));
    }

    /// <summary>Those who met the shop late get a level of peace before it sells bundles.</summary>
    [Fact]
    public void TheDaysBundlesBeginAtALevel()
    {
        using var game = new ShopGame();
        game.Start();
        // Pairs of the level at the first visit and the level at which bundles begin. Normally
        // that is 4; who came at 5 or 6 waits one level more, until 6 or 7, and who came at 7 is
        // back to the normal 4.
        foreach (var (firstVisit, first) in new[] { (2, 4), (5, 6), (6, 7), (7, 4) })
        {
            game.Record.CreatedAtLevel = firstVisit;
            // The level before must still be without bundles, so the boundary is checked from both
            // sides.
            foreach (int level in new[] { first - 1, first })
            {
                game.User.Level = level;
                Assert.Equal(level == first, IAPController.Instance!.ShopOfferManager.AreDailyBundlesActive());
            }
        }
    }

    [Fact]
    public void The_starter_pack_comes_again_at_its_intervals_and_shortly_before_its_end()
    {
        using var game = new ShopGame(developer: true).At(3, starterPack: true);
        var (config, record) = (IAPController.Instance!.ShopOfferManager.StarterPackConfig!, game.Record.StarterPackEntity);
        (config.StarterPackIntervalListSecond, config.GuaranteedTriggerOffsetSecond) = ([100, 300], 50);
        // The end is 1000 seconds away, and the count and the last showing start afresh from now.
        record.StarterPackFinishTime = DateUtils.GetCurrentMilliseconds() + 1_000_000;
        (record.StarterPackAutoShowCount, record.StarterPackLastShowTimeMs) = (0, DateUtils.GetCurrentMilliseconds());
        // Showings fall at 100, 400, 700 and 950 seconds. After the list's end its last interval,
        // 300, is repeated. The next would come at 1000, but the guaranteed one, 50 seconds before
        // the end, comes first, after 250.
        foreach (int seconds in new[] { 100, 300, 300, 250 })
        {
            game.ShiftClock(seconds - 1);
            Assert.False(record.IsAutoPopupDue());
            game.ShiftClock(1);
            Assert.True(record.IsAutoPopupDue());
            // Moves the count and the time of the last showing on; without it the pack would still
            // be due in the next round.
            record.SaveAutoPopupShown();
        }
    }

    [Fact]
    public void The_energy_pack_is_sold_twice_a_day_inside_the_energy_popup_and_does_not_come_again_after_it()
    {
        using var game = new ShopGame(developer: true).At(5);
        Assert.Contains("2", PacksLeft());
        game.Click("EnergyPanel", "EnergyPack/PurchaseButton");
        Finish();
        Assert.Contains("1", PacksLeft());
        game.Click("EnergyPanel", "EnergyPopup/CloseButton");
        // Closing the energy popup after a purchase must not bring up the pack as a popup of its
        // own.
        Assert.Equal("none", game.PopupName);
        game.Click("EnergyPanel", "EnergyPack/PurchaseButton");
        Finish();
        Assert.Equal((900, 130), (game.User.Energy, game.ShownGems));

        game.Click("EnergyPanel");
        // Both packs of the day are sold, so the energy popup opens without the offer inside.
        Assert.Null(HeadlessEngine.FindVisibleNode("Pack"));
        game.Escape();
        Assert.Equal("none", game.PopupName);
        game.Restart(Day);
        game.RunFor(1);
        Assert.True(IAPController.Instance!.ShopOfferManager.IsOutOfEnergyPackActive());

        string PacksLeft()
        {
            PopupManager.Open<OutOfEnergyPackPopup>(popup => popup.Initialize());
            game.Settle();
            var offer = PopupManager.FindActivePopup<OutOfEnergyPackPopup>()!;
            // The offer runs until midnight by the player's local time, not by UTC.
            Assert.Equal(TimeTexts.GetCountdownText(DateUtils.GetMillisecondsToMidnight(useUTC: false)), offer.Clock.CountdownText.Text);
            game.Escape();
            return offer.Description.Text;
        }

        void Finish()
        {
            game.ConfirmPurchase();
            game.WaitFor(nameof(PurchaseCompletePopup));
            game.Click("ContinueButton");
        }
    }

    /// <summary>Of the starter pack and the bundle that ends the ads, the first that is on offer and would do.</summary>
    [Fact]
    public void Who_leaves_the_shop_short_of_gems_is_offered_what_covers_them()
    {
        using var game = new ShopGame(developer: true).At(5, gems: 0, starterPack: true);
        game.ListenFor(() => false);
        var (starter, bundle) = (Pack("starter_pack"), Pack("no_ads_bundle"));
        // The cases below need this order: a lack that the starter pack covers, one that only the
        // bundle covers, and one gem more, which neither does.
        Assert.True(starter < bundle);
        Assert.Equal(nameof(StarterPackPopup), OfferFor(starter));
        Assert.Equal((nameof(PackageOfferPopup), "none"), (OfferFor(bundle), OfferFor(bundle + 1)));
        // Who has no ads any more is not offered the bundle, and the starter pack is too small for
        // this lack.
        game.User.NoAds = true;
        Assert.Equal("none", OfferFor(bundle));

        static int Pack(string product) => ShopGame.Catalogue.FindPackageByProductId(product)!.Contents.Gems;

        string OfferFor(int gems)
        {
            ShopPopup.Open(new(IsOpenedByPlayer: false, MissingGemAmount: gems));
            game.Settle();
            // Closes the shop; only then can the offer come up, whose name is read next.
            game.Escape();
            var offer = game.PopupName;
            // The badge may be seen only if it has a text, and must not be hidden if it has one.
            if (PopupManager.FindActivePopup<PackageOfferPopup>() is { } bundle)
                Assert.Equal(bundle.BadgeParent.Active, bundle.BadgeText.Text != "");
            // Leaves nothing open, so that the next call does not take this offer for its own.
            if (offer != "none")
                game.Escape();
            return offer;
        }
    }

    [Fact]
    public void Leaving_the_shop_without_gems_for_a_slot_offers_slots_once()
    {
        using var game = new ShopGame(developer: true).At(5, gems: 0);
        int size = game.Master.BoardEntity.Inventory.InventorySize;
        // Three cells short of the board's limit, while the pack brings four, so it must not be
        // offered. The size is put back before the purchase, which is checked against it.
        game.Master.BoardEntity.Inventory.InventorySize = game.Board.BoardData.InventoryCellCount - 3;
        Assert.False(PackageOfferPopup.TryOpenInventorySlotOffer(isAfterShop: false));
        game.Master.BoardEntity.Inventory.InventorySize = size;
        LackGemsForASlot();
        game.Click("PurchaseButton");
        game.ConfirmPurchase();
        game.WaitFor(nameof(PurchaseCompletePopup));
        game.Click("ContinueButton");
        Assert.Equal((size + 4, nameof(InventoryPopup)), (game.Master.BoardEntity.Inventory.InventorySize, game.PopupName));

        game.Escape();
        // The same lack again: the offer has had its one showing, so closing the shop leads to
        // nothing.
        LackGemsForASlot();
        Assert.Equal("none", game.PopupName);

        void LackGemsForASlot()
        {
            // Raises the event itself instead of tapping a slot. The flag marks the lack as one
            // for a slot, and the offer is expected once the shop is closed.
            EventBus<PurchaseEvents.OpenShopForMissingGems>.Raise(new(500, "inventory_6", IsForInventorySlot: true));
            game.Settle();
            game.Escape();
        }
    }
}
