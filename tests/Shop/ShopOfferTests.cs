/*
 * Tests when the shop makes its offers, what they contain and cost, and how a player's earlier
 * purchases change them. Some tests call the catalogue or the save's entities directly, while
 * others play a headless game by tapping, shifting the clock and restarting. Tests that buy
 * through the interface use a developer's game and confirm the purchase there. Configuration and
 * save values are often changed in the running game, and the offer manager is then asked what is
 * due or active. Helpers at the tests open popups, move to the next day or load the save again.
 */
using Tests.StartupTests;
using static Tests.ItemCodes;

namespace Tests.ShopTests;

public class ShopOfferTests
{
    private const int TenMinutesInSeconds = 600,
        SecondsPerDay = 86_400,
        SecondsPerWeek = 7 * SecondsPerDay;

    /// <summary>
    /// One cycle lasts 150 ms. The offer runs from 1000 to 1099, pauses until 1149 and runs again
    /// from 1150 to 1249.
    /// </summary>
    private const long OfferStartMs = 1000,
        OfferDurationMs = 100,
        MsBetweenOffers = 50;

    private const long ShelfStockPeriodMs = 100;

    /// <summary>The tier of the first daily bundles if no earlier purchase raises it.</summary>
    private const int LowestPriceTierWithoutPurchases = 3;

    /// <summary>
    /// Also used as the version at installation. The last purchase can raise the tier for a player
    /// who installed this version, but not for one who installed 2.0.6.
    /// </summary>
    private const string LastVersionWithOldShop = "2.0.5";

    /// <summary>
    /// The rows lie on both sides of each edge: the start belongs to the offer and the end does
    /// not, in the first round as in the second.
    /// </summary>
    [Theory]
    [InlineData(OfferStartMs - 1, false)]
    [InlineData(OfferStartMs, true)]
    [InlineData(OfferStartMs + OfferDurationMs - 1, true)]
    [InlineData(OfferStartMs + OfferDurationMs, false)]
    [InlineData(OfferStartMs + OfferDurationMs + MsBetweenOffers, true)]
    [InlineData(OfferStartMs + OfferDurationMs + MsBetweenOffers + OfferDurationMs, false)]
    public void OfferRepeatsAfterAPause(long nowMs, bool isActive) =>
        Assert.Equal(isActive, CreateRepeatingOffer(MsBetweenOffers).IsOfferActiveAt(nowMs));

    /// <summary>
    /// A pause of -100 ms cancels the duration of 100 ms, which leaves a cycle of length 0. The
    /// time checked is 1150, when the offer with a pause of 50 ms would be active again.
    /// </summary>
    [Fact]
    public void OfferWithANegativePauseDoesNotRepeat() =>
        Assert.False(
            CreateRepeatingOffer(msBetweenOffers: -OfferDurationMs).IsOfferActiveAt(OfferStartMs + OfferDurationMs + MsBetweenOffers)
        );

    private static ShopGemPackage CreateRepeatingOffer(long msBetweenOffers) =>
        new()
        {
            OfferStart = OfferStartMs,
            OfferDuration = OfferDurationMs,
            OfferInterval = msBetweenOffers,
        };

    /// <summary>Before its start, the period counts as over too.</summary>
    [Theory]
    [InlineData(-1, false)]
    [InlineData(0, true)]
    [InlineData(ShelfStockPeriodMs - 1, true)]
    [InlineData(ShelfStockPeriodMs, false)]
    public void StockPeriodIsInProgressOnlyFromItsStartToItsEnd(long msSinceStart, bool isInProgress)
    {
        using var game = new HeadlessGame();
        // The period is placed around the present. With 99 ms since the start the end is 1 ms
        // ahead, with 100 it is now, and with -1 the start is still to come. The clock must not
        // advance before the check, or the row with 99 ms would fail.
        var start = DateUtils.GetCurrentUnixMilliseconds() - msSinceStart;
        var end = DateTime.UnixEpoch.AddMilliseconds(start + ShelfStockPeriodMs);
        Assert.Equal(isInProgress, new ShelfStockPeriod { StartUnix = start, FinishDateTime = end }.IsInProgress());
    }

    [Fact]
    public void PriceBetweenTwoGemPacksBuysAGemAmountBetweenThem()
    {
        using var game = new HeadlessGame();
        var catalogue = IAPPackagesConfig.Load();
        var packs = catalogue.GetShopGemPackagesSortedByPrice();
        // Pairs each pack with the next more expensive one. The last pack appears only as the
        // larger of a pair.
        foreach (var (smallPack, largePack) in packs.Zip(packs.Skip(1)))
        {
            // The integer division drops half a cent: 199 and 500 give 349. The tolerance of one
            // percent below allows for the small shift in gems.
            int middlePrice = (smallPack.GetPriceInCents() + largePack.GetPriceInCents()) / 2;
            // Dividing by 2f keeps the half gem that an integer division would lose.
            float middleGems = (smallPack.Contents.Gems + largePack.Contents.Gems) / 2f;
            Assert.Equal(middleGems, catalogue.EstimateGemsInPackWithPrice(middlePrice), tolerance: 0.01f * middleGems);
        }
    }

    [Fact]
    public void PriceOfAGemPackBuysTheGemsOfThatPack()
    {
        using var game = new HeadlessGame();
        var catalogue = IAPPackagesConfig.Load();
        // Covers the ends of each price range, including the cheapest and the most expensive pack,
        // while the test above covers the middles.
        foreach (var pack in catalogue.GetShopGemPackagesSortedByPrice())
            Assert.Equal(pack.Contents.Gems, catalogue.EstimateGemsInPackWithPrice(pack.GetPriceInCents()), tolerance: 0.01f);
    }

    [Fact]
    public void GemAmountIsComparedInPercentWithTheGemPacksForTheSamePrice()
    {
        const int ExtraPercent = 50;
        using var game = new HeadlessGame();
        var catalogue = IAPPackagesConfig.Load();
        var packs = catalogue.GetShopGemPackagesSortedByPrice();
        foreach (var (smallPack, largePack) in packs.Zip(packs.Skip(1)))
        {
            int middlePrice = (smallPack.GetPriceInCents() + largePack.GetPriceInCents()) / 2;
            float middleGems = (smallPack.Contents.Gems + largePack.Contents.Gems) / 2f;
            // If the packs suggest 100 gems for the price, the safe holds 150, which is 50 percent
            // more. The rounded middle price is why the result may differ by one percentage point.
            float gemsInSafe = middleGems * (100 + ExtraPercent) / 100;
            Assert.Equal(ExtraPercent, catalogue.GetExtraGemPercent(gemsInSafe, middlePrice), tolerance: 1f);
        }
    }

    /// <summary>The offer is larger for players who have paid before.</summary>
    [Theory]
    [InlineData(false, 110)]
    [InlineData(true, 290)]
    public void DesignerPackageOfferOpensAtHomeIfTheBalanceConfigEnablesIt(bool isPayer, int gemsOfOffer)
    {
        using var game = new ShopTestGame(developer: true).StartAtLevel(9);
        // Must precede the visit home, because the variant of the offer depends on whether a
        // purchase is recorded.
        if (isPayer)
            AddEarlierPurchase(game);
        // Shows first that the offer stays away while the config does not enable it, so the later
        // success is due to the switch alone.
        Assert.False(game.GoHomeAndClosePopupsUntil<PackageOfferPopup>());
        CurrentGame.Balance.ShopPackagesConfig.DesignerAndStylistActive = true;
        // Returns to the board, so that the game can go home a second time.
        game.TapEach("PlayButton");
        Assert.True(game.GoHomeAndClosePopupsUntil<PackageOfferPopup>());
        // Read just before the purchase, so the difference contains only the gems of the offer.
        int gemsBefore = game.User.Gem;
        game.Tap("PackageOfferPopup/PurchaseButton");
        game.ConfirmPurchase();
        game.WaitForPopup(nameof(PurchaseCompletePopup));
        Assert.Equal(gemsBefore + gemsOfOffer, game.User.Gem);
    }

    [Fact]
    public void ClosedDesignerPackageOfferDoesNotOpenAutomaticallyAgain()
    {
        using var game = new ShopTestGame(developer: true).StartAtLevel(9);
        // Players who have paid before get their own variant of the offer.
        AddEarlierPurchase(game);
        CurrentGame.Balance.ShopPackagesConfig.DesignerAndStylistActive = true;
        Assert.True(game.GoHomeAndClosePopupsUntil<PackageOfferPopup>());
        game.PressEscape();

        const int SecondsUntilNextDesignerOffer = 2 * SecondsPerWeek;
        game.ShiftClock(SecondsUntilNextDesignerOffer);
        // Lets some frames run at the new time before the manager is asked.
        game.RunFor(0.1f);
        Assert.Null(IAPController.Instance!.ShopOfferManager.GetDuePopupRequest());
        // The offer was not due only because the save listed it as already opened.
        Installation.SavedData!.PackageDetails.Clear();
        // With the list of opened packages cleared, the same moment yields a request. This proves
        // that the time and the config were right for an offer.
        Assert.NotNull(IAPController.Instance.ShopOfferManager.GetDuePopupRequest());
    }

    /// <summary>
    /// The first package of the catalogue will do, since the tests need only that some purchase is
    /// recorded.
    /// </summary>
    private static void AddEarlierPurchase(ShopTestGame game) =>
        game.GameRoot.PlayerSave.Meta.AddPurchase(IAPController.GetPackagesConfig().Packages[0]);

    /// <summary>On the board, reports name the shop icon as the origin, whatever opened the shop.</summary>
    [Fact]
    public void ReportsDistinguishANewlyOpenedShopFromOneThatReopened()
    {
        using var game = new ShopTestGame().StartAtLevel(9);
        const string OriginOfOpenedShop = "shop_icon",
            OriginOfReopenedShop = "gem_hud_board";
        // The three cases differ in who opened the shop and whether it reopened. The first two
        // must give the same origin although only one was opened by the player, and only
        // IsReopened leads to the other.
        var openedByPlayer = new ShopOpenReason(IsOpenedByPlayer: true);
        var openedForMissingGems = new ShopOpenReason(IsOpenedByPlayer: false, RequiredGems: 500);
        var reopenedAfterAnotherPopup = new ShopOpenReason(IsOpenedByPlayer: false, IsShopIconClick: true, IsReopened: true);
        Assert.Equal(OriginOfOpenedShop, GetReportedOrigin(openedByPlayer));
        Assert.Equal(OriginOfOpenedShop, GetReportedOrigin(openedForMissingGems));
        Assert.Equal(OriginOfReopenedShop, GetReportedOrigin(reopenedAfterAnotherPopup));

        string GetReportedOrigin(ShopOpenReason reason)
        {
            ShopPopup.Open(reason);
            game.WaitForPopup(nameof(ShopPopup));
            // The popup is fetched while it is active, because it can't be found that way after
            // closing. Its detail is read from the kept reference.
            var shop = PopupManager.FindActivePopup<ShopPopup>()!;
            shop.Close();
            game.WaitUntilIdle();
            return shop.PopupDetailForAnalytics;
        }
    }

    [Fact]
    public void ReportsOfTheOpenedAndTheClosedShopContainThatItsIconWasTapped()
    {
        using var game = new ShopTestGame().StartAtLevel(9);
        // Created before the shop is opened, so that the opening is recorded too.
        var reports = new RecordedBusEvents<AnalyticsEvents.PopupOpenedOrClosed>();
        game.TapEach("ShopButton");
        game.PressEscape();
        const string TapOnShopIcon = "click_gameplay_shop_icon";
        // Opening and closing each send one report, and both must carry the reason of the opening.
        Assert.Equal(
            [TapOnShopIcon, TapOnShopIcon],
            reports.Where(report => report.PopupName == "new_shop").Select(report => report.OpenReason)
        );
    }

    /// <summary>A scroll position is 1 at the top, 0 at the bottom, and negative beyond the bottom.</summary>
    [Theory]
    [InlineData(75, 0.25f, 0.5f)]
    [InlineData(100, -0.1f)]
    public void ReportOfAClosedShopContainsHowFarThePlayerHasScrolledDown(int expectedPercent, params float[] scrollPositions)
    {
        using var game = new ShopTestGame().StartAtLevel(9);
        var reports = new RecordedBusEvents<AnalyticsEvents.PopupOpenedOrClosed>();
        game.TapEach("ShopButton");
        var page = PopupManager.FindActivePopup<ShopPopup>()!.PagesController.TodayPage;
        foreach (float position in scrollPositions)
        {
            // The percentage is the deepest point reached: 0.25 gives 75, and scrolling back up to
            // 0.5 does not lower it. At -0.1 the result would be 110, but the report stops at 100.
            page.NormalizedPosition = page.NormalizedPosition.WithY(position);
            // Each position needs some frames of its own, or the shop could miss one that is
            // replaced at once.
            game.RunFor(0.2f);
        }
        game.PressEscape();

        var shopReports = reports.Where(report => report.PopupName == "new_shop").ToList();
        // The first report must be the opening and the second the closing, as the test takes them
        // apart by position.
        Assert.Equal(2, shopReports.Count);
        var (openingReport, closingReport) = (shopReports[0], shopReports[1]);
        Assert.False(openingReport.IsClosed);
        // The opening report has nothing to tell about scrolling yet, so it carries 0 in both
        // cases.
        Assert.Equal(0, openingReport.MaxScrollPercent);
        Assert.True(closingReport.IsClosed);
        Assert.Equal(expectedPercent, closingReport.MaxScrollPercent);
    }

    [Fact]
    public void DesignerPackageOfferOfEachWeekIsDueEvenIfThePreviousOneWasNeverShown()
    {
        using var game = new ShopTestGame(developer: true).StartAtLevel(9);
        game.GoHomeAndCloseAllPopups();
        CurrentGame.Balance.ShopPackagesConfig.DesignerAndStylistActive = true;
        var offers = IAPController.Instance!.ShopOfferManager;
        // The clock moves after each round, so the offer is checked at 0, 7 and 14 days. Asking
        // for the request does not open the popup, which leaves each offer unseen.
        for (var week = 0; week < 3; week++, game.ShiftClock(SecondsPerWeek))
        {
            game.RunFor(0.1f);
            Assert.True(offers.GetDuePopupRequest() is { PopupKey: Type key } && key == typeof(PackageOfferPopup), $"week {week}");
        }
    }

    /// <summary>The old shop saved its purchases without a version.</summary>
    [Theory]
    [InlineData(null, 799, LowestPriceTierWithoutPurchases)]
    [InlineData("", 800, 4)]
    [InlineData(null, 1299, 4)]
    [InlineData(null, 1300, 5)]
    [InlineData(null, 2500, 6)]
    public void LowestDailyBundleTierRisesWithThePriceOfTheLastPurchaseInTheOldShop(
        string? emptyVersion,
        int priceCents,
        int expectedTier
    ) => Assert.Equal(expectedTier, GetLowestDailyBundlePriceTier(LastVersionWithOldShop, emptyVersion, priceCents));

    /// <summary>
    /// The same price gives tier 6 if the purchase has no version. A version, even the one the
    /// player installed, marks it as made in the new shop.
    /// </summary>
    [Fact]
    public void PurchaseInTheNewShopDoesNotRaiseTheLowestDailyBundleTier() =>
        Assert.Equal(
            LowestPriceTierWithoutPurchases,
            GetLowestDailyBundlePriceTier(LastVersionWithOldShop, purchaseVersion: "2.0.5", priceCents: 2500)
        );

    /// <summary>
    /// Here the purchase has no version, like one from the old shop, but the version at
    /// installation alone keeps the tier at its lowest.
    /// </summary>
    [Fact]
    public void PurchaseDoesNotRaiseTheLowestDailyBundleTierOfAPlayerWhoStartedWithTheNewShop() =>
        Assert.Equal(
            LowestPriceTierWithoutPurchases,
            GetLowestDailyBundlePriceTier(installVersion: "2.0.6", purchaseVersion: null, priceCents: 2500)
        );

    private static int GetLowestDailyBundlePriceTier(string installVersion, string? purchaseVersion, int priceCents)
    {
        using var game = new ShopTestGame();
        game.Start();
        // Set after the start, when the save exists. The tier is then computed from these values
        // directly, without a restart.
        game.GameRoot.PlayerSave.InstallVersion = installVersion;
        var meta = game.GameRoot.PlayerSave.Meta;
        // The cheap purchase comes first, so the tier has to follow from the last entry of the
        // list. A result taken from the first would stay at the lowest tier.
        meta.PurchasedItemEntities = [new() { PriceCent = 5 }, new() { PriceCent = priceCents, PurchaseVersion = purchaseVersion }];
        return meta.GetLowestPriceTierOfDailyBundles();
    }

    /// <summary>Package 1 has the variants 10, 11 and 12, and counts as the first of them.</summary>
    [Theory]
    [InlineData(new int[0], 10)]
    [InlineData(new[] { 1 }, 11)]
    [InlineData(new[] { 1, 11 }, 12)]
    [InlineData(new[] { 1, 11, 12 }, null)]
    public void PlayerIsOfferedTheNextVariantOfAPackageAfterEachPurchase(int[] boughtPackages, int? nextVariant)
    {
        // Package 99 does not exist.
        var catalogue = ShopCatalogueReader.ParseCatalogue(
            """
            { "Packages": [{ "Kind": "Gem", "ID": 1, "PurchaserTierPackages": [10, 11, 99, 12] },
                           { "Kind": "Gem", "ID": 10 }, { "Kind": "Gem", "ID": 11 }, { "Kind": "Gem", "ID": 12 }] }
            """
        );
        // The bought ids decide the variant: with 1 bought, 10 counts as bought and 11 is next.
        // With 11 bought too, the unknown 99 is passed over and 12 follows. After 12 nothing is
        // left, so the result is null.
        var meta = new MetaEntity { PurchasedItemEntities = [.. boughtPackages.Select(id => new CompletedPurchaseEntity { ID = id })] };
        Assert.Equal(nextVariant, catalogue.Packages[0].FindNextOfferVariantForPayingPlayer(meta)?.ID);
    }

    [Fact]
    public void ContentsOfAPackageAreTheRewardsInItsConfig()
    {
        using var game = new ShopTestGame();
        game.Start();
        // Each reward is its id, an "x" and its amount. The boosters have the ids 1 to 4.
        const string Gems = "62x5";
        const string Energy = "61x6";
        const string Boosters2 = "2x7";

        // The other amounts stay at zero here, and rewards with an amount of zero must not appear
        // in the text.
        AssertContents(Gems, new ShopGemPackage { GemAmount = 5 });
        // The single booster count applies to each of the four boosters, so 7 yields 28 boosters
        // in all.
        AssertContents(
            $"{Gems} {Energy} 1x7 {Boosters2} 3x7 4x7",
            new ShopBundlePackage
            {
                GemAmount = 5,
                EnergyAmount = 6,
                BoosterCount = 7,
            }
        );
        // The position in the list gives the booster: the first entry is booster 1 with amount 0,
        // which is left out, and the second is booster 2 with 7.
        AssertContents(
            $"{Gems} {Energy} {Boosters2}",
            new ShopGemEnergyBoosterPackage
            {
                GemAmount = 5,
                EnergyAmount = 6,
                BoosterCountById = [0, 7],
            }
        );
        AssertContents($"{Gems} {Energy}", new OutOfEnergyPackage { GemAmount = 5, EnergyAmount = 6 });
        // Contains one kind of booster, chosen by its id, unlike the bundle above that gives all
        // four.
        AssertContents(
            $"{Energy} {Boosters2}",
            new EnergyPopupOfferPackage
            {
                EnergyAmount = 6,
                BoosterId = 2,
                BoosterCount = 7,
            }
        );
        AssertContents(
            $"{Gems} {Energy} +8 slots",
            new ShopInventorySlotPackage
            {
                GemAmount = 5,
                EnergyAmount = 6,
                SlotCount = 8,
            }
        );

        // Compares the rewards in their order: gems, energy, then boosters by id. Slots are not
        // among the rewards, so they are added to the text separately.
        static void AssertContents(string expected, ShopPackage package)
        {
            var rewards = package.Contents.GetAllRewards().Select(reward => $"{reward.Id}x{reward.Amount}");
            var slots = package.Contents.Slots > 0 ? $" +{package.Contents.Slots} slots" : "";
            Assert.Equal(expected, string.Join(' ', rewards) + slots);
        }
    }

    [Fact]
    public void BalanceConfigOverridesAPackageOfTheCatalogue()
    {
        const int GemAmount = 5,
            ItemAmount = 3,
            HighestPrice = 99_999;
        using var game = new ShopTestGame().StartAtLevel(1);
        // Fetched before the config changes. The same object must show the new values afterwards,
        // so the overrides have to be looked up when a value is read and not copied at loading.
        var package = ShopTestGame.PackageCatalogue.FindPackageByProductId(ShopTestGame.SmallestGemPackId)!;
        BalanceConfig.GetActiveBalanceValues().ShopPackagesConfig.GemPackageList =
        [
            new()
            {
                ID = package.ID,
                PriceCent = HighestPrice,
                GemAmount = GemAmount,
                SerializedAndroidPackageID = "expensive",
                Items =
                [
                    new()
                    {
                        SetIDLevel = MakeupLevel2,
                        Quantity = 0,
                        QuantityWeightList = [new() { Amount = ItemAmount, Weight = 1 }],
                    },
                ],
            },
        ];
        // Read without a restart or a reload of the catalogue.
        Assert.Equal(GemAmount, package.Contents.Gems);
        Assert.Equal("expensive", package.GetProductId());
        // The fixed quantity is 0, so the amount comes from the weighted list. Its only entry has
        // all the weight, which makes the random choice certain to be 3.
        var item = Assert.Single(package.Contents.PickExactContentsToGrant().Items);
        Assert.Equal(MakeupLevel2, $"{item.SetID}_{item.LevelID}");
        Assert.Equal(ItemAmount, item.Amount);
        // The new price moves this pack to the end.
        Assert.Same(package, ShopTestGame.PackageCatalogue.GetShopGemPackagesSortedByPrice()[^1]);
    }

    [Fact]
    public void NoPricesInMoneyAndNoOfferIconsAppearWithoutAPaymentStore()
    {
        // This is not a developer's game, so the demo store does not sell in it.
        using var game = new ShopTestGame();
        const string AllFeatures = "";
        AppSettings.SettingOverridesByName[FeatureList.EnabledFeaturesSettingName] = AllFeatures;
        game.StartAtLevel(14);
        // Most offers are made at weekends.
        game.Restart(2 * SecondsPerDay);
        // Wanders through the game for 24 steps of two seconds. Each step closes an open popup, or
        // else changes between board and home, or just waits if the game takes no input.
        for (int step = 0; step < 24; step++)
        {
            if (game.AcceptsInput && game.PopupName != "none")
                game.PressKey(Key.Escape);
            else if (game.AcceptsInput)
                game.Tap(game.ScreenName == "board" ? "HomeButton" : "PlayButton");
            game.RunFor(2);
            // Checked after each step, so a price that appears in a popup along the way is found
            // as well.
            Assert.Empty(Node.Root.GetComponentsInChildren<PurchaseButton>(activeOnly: true));
            // An icon may exist in the scene as long as it is not visible.
            Assert.DoesNotContain(Node.Root.GetComponentsInChildren<BaseHomeIcon>(activeOnly: true), icon =>
                icon.IsVisible()
                && icon
                    is StarterPackHomeIcon
                        or DailyBundlesHomeIcon
                        or GemSafeHomeIcon
                        or EndlessTreasureHomeIcon
                        or SpecialOfferHomeIcon
                        or NoAdsHomeIcon
            );
        }
    }

    /// <summary>Before the tier falls, the bundles of the tier below are offered every other day.</summary>
    [Fact]
    public void DailyBundleTierFallsAfterThreeDaysWithoutPurchases()
    {
        using var game = new ShopTestGame(developer: true).StartAtLevel(5);
        var days = RecordFourDaysWithoutPurchases(game);
        // The player's own tier stays at 3 for three days while the offered tier goes 3, 2, 3. On
        // the fourth day both are 2.
        Assert.Equal((PlayerTier: 3, OfferedTier: 3), (days[0].PlayerTier, days[0].OfferedTier));
        Assert.Equal((PlayerTier: 3, OfferedTier: 2), (days[1].PlayerTier, days[1].OfferedTier));
        Assert.Equal((PlayerTier: 3, OfferedTier: 3), (days[2].PlayerTier, days[2].OfferedTier));
        Assert.Equal((PlayerTier: 2, OfferedTier: 2), (days[3].PlayerTier, days[3].OfferedTier));
        // The bundles themselves must follow the saved tier, not only the numbers in the save.
        Assert.All(ShopOfferManager.GetTodaysDailyBundles(), bundle => Assert.Equal(2, bundle.Today.TierNo));
    }

    /// <summary>Each tier has two versions of its bundles.</summary>
    [Fact]
    public void DailyBundlesOfATierAlternateBetweenTwoVersions()
    {
        using var game = new ShopTestGame(developer: true).StartAtLevel(5);
        var days = RecordFourDaysWithoutPurchases(game);
        // Each tier counts its versions for itself. Days 1 and 2 show version 1 of tiers 3 and 2,
        // and days 3 and 4 show version 2 of the same tiers.
        Assert.Equal((OfferedTier: 3, Version: 1), (days[0].OfferedTier, days[0].Version));
        Assert.Equal((OfferedTier: 2, Version: 1), (days[1].OfferedTier, days[1].Version));
        Assert.Equal((OfferedTier: 3, Version: 2), (days[2].OfferedTier, days[2].Version));
        Assert.Equal((OfferedTier: 2, Version: 2), (days[3].OfferedTier, days[3].Version));
        Assert.All(ShopOfferManager.GetTodaysDailyBundles(), bundle => Assert.Equal(2, bundle.Version));
    }

    /// <summary>
    /// The first entry is the day on which the game started, and three changes of day add the other
    /// three. Nothing is bought in between, so the tiers change through time alone.
    /// </summary>
    private static List<(int PlayerTier, int OfferedTier, int Version)> RecordFourDaysWithoutPurchases(ShopTestGame game)
    {
        List<(int, int, int)> days = [GetTiers()];
        for (int day = 2; day <= 4; day++)
        {
            StartNextDay(game);
            days.Add(GetTiers());
        }
        return days;

        (int, int, int) GetTiers()
        {
            // The state is fetched again for each day, and its values are copied into the tuple,
            // so later changes don't alter the earlier entries.
            var state = game.ShopState.DailyBundlesEntity;
            return (state.CurrentRealTier, state.CurrentActiveTier, state.CurrentTierVersion);
        }
    }

    [Fact]
    public void MostExpensivePurchaseOfADayDeterminesHowFarTheDailyBundleTierRises()
    {
        using var game = new ShopTestGame(developer: true).StartAtLevel(5);
        // After three days without purchases the tier has fallen.
        for (int day = 2; day <= 4; day++)
            StartNextDay(game);

        var state = game.ShopState.DailyBundlesEntity;
        // The test of the falling tier shows that it is 2 on this day, which leaves room for a
        // rise by two.
        int tierBefore = state.CurrentRealTier;
        var bundles = ShopOfferManager.GetTodaysDailyBundles();
        // The expensive bundle is bought first. If the last purchase of the day decided, the cheap
        // one after it would prevent the rise and the test would fail.
        BuyBundle(bundles.MaxBy(bundle => bundle.GetPriceInCents())!);
        // This bundle alone would not raise the tier.
        BuyBundle(bundles.MinBy(bundle => bundle.GetPriceInCents())!);

        // The purchases affect the tier only when the next day begins. From 2 it then rises to 4,
        // both for the player and for the offered bundles.
        StartNextDay(game);
        const int TierRiseForMostExpensiveBundle = 2;
        Assert.Equal(tierBefore + TierRiseForMostExpensiveBundle, state.CurrentRealTier);
        Assert.Equal(tierBefore + TierRiseForMostExpensiveBundle, state.CurrentActiveTier);

        // Grants the bundle directly, without the store and its popups.
        void BuyBundle(ShopTieredPackage bundle) =>
            PurchaseGranter.GrantPackage(bundle, PendingPurchase.CreatePendingPurchase(bundle, click: default), game.GameRoot.PlayerSave);
    }

    private static void StartNextDay(ShopTestGame game)
    {
        game.ShiftClock(SecondsPerDay);
        // The clock alone changes nothing; the game has to run for some frames to notice the new
        // day.
        game.RunFor(0.2f);
    }

    /// <summary>The player can take over a save from another device during the day.</summary>
    [Fact]
    public void SaveThatIsLoadedDuringTheDayGetsDailyBundlesAtOnce()
    {
        using var game = new ShopTestGame(developer: true).StartAtLevel(5);
        LoadSaveWithoutDailyBundles(game);
        // No day passes after the loading, so the bundles must come from the start itself.
        Assert.Equal(ShopOfferManager.DailyBundleCount, ShopOfferManager.GetTodaysDailyBundles().Count);
    }

    [Fact]
    public void LoadingASaveDuringTheDayDoesNotCountAsANewSession()
    {
        using var game = new ShopTestGame(developer: true).StartAtLevel(5);
        LoadSaveWithoutDailyBundles(game);
        // Single also checks that the first loading created exactly one day. The second must
        // neither add a day nor raise its count of sessions.
        int sessions = game.ShopState.DailyBundlesEntity.Days.Single().SessionCount;
        LoadSaveAgain(game);
        Assert.Equal(sessions, game.ShopState.DailyBundlesEntity.Days.Single().SessionCount);
    }

    private static void LoadSaveWithoutDailyBundles(ShopTestGame game)
    {
        // An entity without any days stands for a save in which no bundles have been chosen yet.
        game.GameRoot.PlayerSave.Meta.ShopEntity!.DailyBundlesEntity = new([]);
        LoadSaveAgain(game);
    }

    /// <summary>The game restarts in the same way to take over a save from another device.</summary>
    private static void LoadSaveAgain(ShopTestGame game)
    {
        // Restarts within the same process and at the same time, unlike Restart, which the other
        // tests use to move the clock.
        game.GameRoot.GameRestart.RestartApp();
        game.WaitUntilIdle();
    }

    [Fact]
    public void StarterPackDoesNotOpenAutomaticallyAgainTenMinutesLater()
    {
        using var game = new ShopTestGame(developer: true).StartAtLevel(3, isStarterPackOffered: true);
        OpenStarterPackForTheFirstTime(game);
        game.Restart(TenMinutesInSeconds);
        game.WaitUntilIdle();
        // The new start has not opened the popup by itself, and the next line shows that no
        // request is waiting to open it either.
        Assert.False(PopupManager.WasOpenedToday<StarterPackPopup>());
        Assert.Null(IAPController.Instance!.ShopOfferManager.GetDuePopupRequest());
    }

    [Fact]
    public void StarterPackEndsTwoDaysAfterItWasFirstShownAndDoesNotReturn()
    {
        using var game = new ShopTestGame(developer: true).StartAtLevel(3, isStarterPackOffered: true);
        OpenStarterPackForTheFirstTime(game);
        // The end is fixed when the popup is first shown. It is kept here to prove that later
        // openings don't move it.
        long end = game.ShopState.StarterPackEntity.StarterPackFinishTime;

        game.Restart(TenMinutesInSeconds);
        game.WaitUntilIdle();
        // Opened by hand, because it does not open automatically so soon. Showing it again must
        // not grant another two days.
        PopupManager.Open<StarterPackPopup>(popup => popup.Initialize());
        Assert.Equal(end, game.ShopState.StarterPackEntity.StarterPackFinishTime);

        // Time passes while the popup is open, so it has to close by itself when the offer ends,
        // ten minutes before the time reached here.
        Device.AdvanceVirtualTime(2 * SecondsPerDay);
        game.RunFor(0.5f);
        Assert.False(PopupManager.IsPopupActive<StarterPackPopup>());
        // Brings the clock back to ten minutes after the first showing, when the pack was still
        // active. It must stay ended all the same, so the clock can't revive it.
        game.Restart(-2 * SecondsPerDay);
        Assert.False(IAPController.Instance!.ShopOfferManager.IsStarterPackActive());
    }

    [Fact]
    public void PopupAndHomeIconOfTheStarterPackShowTheTimeLeft()
    {
        using var game = new ShopTestGame(developer: true).StartAtLevel(3, isStarterPackOffered: true);
        OpenStarterPackForTheFirstTime(game);
        // The expected text is computed at this moment from the saved end, so popup and test must
        // agree on the displayed unit of time.
        Assert.Equal(GetTimeLeft(), PopupManager.FindActivePopup<StarterPackPopup>()!.CountdownView.CountdownText.Text);
        game.PressEscape();
        var icon = Node.Root.GetComponentInChildren<StarterPackHomeIcon>()!;
        Assert.Equal(GetTimeLeft(), icon.CountdownText.Node.GetComponent<Label>()!.Text);

        string GetTimeLeft() =>
            TimeFormatter.GetCountdownText(game.ShopState.StarterPackEntity.StarterPackFinishTime - DateUtils.GetCurrentUnixMilliseconds());
    }

    /// <summary>The popup opens automatically at the start or on the home screen.</summary>
    private static void OpenStarterPackForTheFirstTime(ShopTestGame game)
    {
        // Does nothing if the start has already opened the popup. Otherwise it opens a popup that
        // is due now, and only if there is none does it go to the home screen, where the pack then
        // opens.
        if (!PopupManager.WasOpenedToday<StarterPackPopup>() && !DuePopupOpener.TryOpenDuePopupImmediately())
            BoardSceneController.Instance!.ScreenNavigator.OpenMetaScreen();
        game.WaitForPopup(nameof(StarterPackPopup));
    }

    [Fact]
    public void ShopTutorialOpensOnceAfterTheStarterPackWasClosed()
    {
        using var game = new HeadlessGame(isDeveloper: true, hasTutorials: true);
        // Only the two steps about the shop are left uncompleted, so no other tutorial can come
        // before them.
        game.StartAtLevel(
            3,
            isStarterPackOffered: true,
            uncompletedTutorialSteps: [(int)TutorialStepId.ShopButton, (int)TutorialStepId.FreeSupply]
        );
        // The starter pack must be closed first, because the tutorial waits for that.
        game.GoHomeAndClosePopupsUntil<StarterPackPopup>();
        game.CloseTopPopup();
        game.RunFor(1);
        var autoPlayer = new TutorialAutoPlayer(game);
        autoPlayer.FollowTutorial();
        // The list must match exactly, so a step that is skipped, repeated or shown in the wrong
        // order fails.
        Assert.Equal([(int)TutorialStepId.ShopButton, (int)TutorialStepId.FreeSupply], autoPlayer.SeenStepNumbers);
        // The tutorial does not open a second time.
        game.Tap("StarterPackHomeIcon/Button");
        game.RunFor(2);
        Assert.Equal(nameof(StarterPackPopup), game.PopupName);
        // Closing the starter pack started the tutorial the first time, so the same action is
        // repeated here.
        game.CloseTopPopup();
        game.RunFor(1);
        Assert.Equal("none", game.PopupName);
        Assert.Equal(TutorialStepId.None, Tutorials.ActiveStepId);
    }

    /// <summary>Players who first see the shop at level 5 or 6 get bundles from the next level on.</summary>
    [Fact]
    public void DailyBundlesStartAtALevelThatDependsOnTheFirstVisitToTheShop()
    {
        using var game = new ShopTestGame();
        game.Start();
        const int NormalUnlockLevel = 4;
        Assert.Equal(NormalUnlockLevel, FindUnlockLevel(levelOfFirstVisit: 2));
        Assert.Equal(5 + 1, FindUnlockLevel(levelOfFirstVisit: 5));
        // A first visit at level 6 delays the bundles to 7, while one at level 7 brings back the
        // normal level 4. The delay thus applies to levels 5 and 6 only.
        Assert.Equal(6 + 1, FindUnlockLevel(levelOfFirstVisit: 6));
        Assert.Equal(NormalUnlockLevel, FindUnlockLevel(levelOfFirstVisit: 7));

        int FindUnlockLevel(int levelOfFirstVisit)
        {
            // The level of the first visit is set directly. The level is then raised from 1 until
            // the bundles are active, so the loop ends only if they start at some level.
            game.ShopState.CreatedAtLevel = levelOfFirstVisit;
            game.User.Level = 1;
            while (!IAPController.Instance!.ShopOfferManager.AreDailyBundlesActive())
                game.User.Level++;
            return game.User.Level;
        }
    }

    [Fact]
    public void StarterPackOpensAgainAfterItsIntervalsAndShortlyBeforeItsEnd()
    {
        const int ThousandSecondsInMs = 1_000_000;
        using var game = new ShopTestGame(developer: true).StartAtLevel(3, isStarterPackOffered: true);
        var config = IAPController.Instance!.ShopOfferManager.StarterPackConfig!;
        config.StarterPackIntervalListSecond = [100, 300];
        config.GuaranteedTriggerOffsetSecond = 50;
        var starterPack = game.ShopState.StarterPackEntity;
        // Sets the state as if the popup had just been shown with 1000 seconds left, so the first
        // interval counts from now.
        starterPack.StarterPackFinishTime = DateUtils.GetCurrentUnixMilliseconds() + ThousandSecondsInMs;
        starterPack.StarterPackAutoShowCount = 0;
        starterPack.StarterPackLastShowTimeMs = DateUtils.GetCurrentUnixMilliseconds();

        // The last interval repeats until 50 of the 1000 seconds are left. Then the popup opens once more.
        foreach (int seconds in new[] { 100, 300, 300, 250 })
        {
            // One second before each time the popup must not be due yet. The times are 100, 400,
            // 700 and 950 seconds after the start. The next interval would end at 1000, but the
            // guaranteed showing at 1000 - 50 comes first.
            game.ShiftClock(seconds - 1);
            Assert.False(starterPack.IsAutoPopupDue(config));
            game.ShiftClock(1);
            Assert.True(starterPack.IsAutoPopupDue(config));
            // Without this the popup would stay due, and the next interval would not begin.
            starterPack.MarkAutoPopupAsShown();
        }
    }

    [Fact]
    public void EnergyPackCanBeBoughtTwiceADay()
    {
        using var game = new ShopTestGame(developer: true).StartAtLevel(5);
        // The text is read before, between and after purchases; the limit must count down from 2
        // to 1.
        Assert.Contains("2", ReadPacksLeft());
        game.TapEach("EnergyPanel", "EnergyPack/PurchaseButton");
        CompletePurchase();
        Assert.Contains("1", ReadPacksLeft());
        game.TapEach("EnergyPanel", "EnergyPopup/CloseButton");
        // Only the energy popup was open, so closing it must not bring the pack up again.
        Assert.Equal("none", game.PopupName);
        game.TapEach("EnergyPanel", "EnergyPack/PurchaseButton");
        CompletePurchase();
        const int StartEnergy = 100,
            EnergyOfPack = 400,
            GemsOfPack = 40;
        // Two packs of 400 on top of 100 give 900 energy, and the gems rise by 80. Nothing may
        // have been spent in between.
        Assert.Equal(StartEnergy + 2 * EnergyOfPack, game.User.Energy);
        Assert.Equal(ShopTestGame.InitialGems + 2 * GemsOfPack, game.DisplayedGems);

        game.TapEach("EnergyPanel");
        // After the second purchase the energy panel must still open something, but without the
        // pack.
        Assert.Null(HeadlessEngine.FindVisibleNode("Pack"));
        game.PressEscape();
        Assert.Equal("none", game.PopupName);
        // A day later the count starts anew.
        game.Restart(SecondsPerDay);
        game.RunFor(1);
        Assert.True(IAPController.Instance!.ShopOfferManager.CanOfferOutOfEnergyPack());

        string ReadPacksLeft()
        {
            // Opens the popup directly only to read its text, which is possible from the kept
            // reference after closing. The countdown runs to midnight in local time, when the
            // limit ends.
            PopupManager.Open<OutOfEnergyPackPopup>(popup => popup.Initialize());
            game.WaitUntilIdle();
            var offer = PopupManager.FindActivePopup<OutOfEnergyPackPopup>()!;
            Assert.Equal(
                TimeFormatter.GetCountdownText(DateUtils.GetMillisecondsToMidnight(useUTC: false)),
                offer.CountdownView.CountdownText.Text
            );
            game.PressEscape();
            return offer.DescriptionText.Text;
        }

        void CompletePurchase()
        {
            game.ConfirmPurchase();
            game.WaitForPopup(nameof(PurchaseCompletePopup));
            game.TapEach("ContinueButton");
        }
    }

    /// <summary>The starter pack is offered if it has enough gems, or else the bundle that ends the ads.</summary>
    [Fact]
    public void ClosingTheShopWithoutTheMissingGemsOpensAnOfferThatHasEnough()
    {
        using var game = new ShopTestGame(developer: true).StartAtLevel(5, gems: 0, isStarterPackOffered: true);
        game.CloseAllPopups();
        var (starterPackGems, bundleGems) = (GetGems("starter_pack"), GetGems("no_ads_bundle"));
        // The cases below need this order: an amount between the two is covered by the bundle but
        // not by the starter pack.
        Assert.True(starterPackGems < bundleGems);

        // An offer with exactly the missing amount is enough. One gem more than the bundle holds
        // leaves no offer at all.
        Assert.Equal(nameof(StarterPackPopup), FindOfferForMissingGems(starterPackGems));
        Assert.Equal(nameof(PackageOfferPopup), FindOfferForMissingGems(bundleGems));
        Assert.Equal("none", FindOfferForMissingGems(bundleGems + 1));
        // For a player without ads the bundle is no longer offered, although its gems would
        // suffice.
        game.User.NoAds = true;
        Assert.Equal("none", FindOfferForMissingGems(bundleGems));

        static int GetGems(string product) => ShopTestGame.PackageCatalogue.FindPackageByProductId(product)!.Contents.Gems;

        // Returns the popup that follows the closed shop, or "none". It closes that popup too, so
        // the next call starts from the same state.
        string FindOfferForMissingGems(int missingGems)
        {
            ShopPopup.Open(new(IsOpenedByPlayer: false, RequiredGems: missingGems));
            game.WaitUntilIdle();
            game.PressEscape();
            var offer = game.PopupName;
            if (offer != "none")
                game.PressEscape();
            return offer;
        }
    }

    [Theory]
    [InlineData("50%", true)]
    [InlineData("", false)]
    public void BadgeOfAnOfferIsVisibleOnlyIfItHasAText(string firstLine, bool isVisible)
    {
        using var game = new ShopTestGame(developer: true).StartAtLevel(5);
        var package = ShopTestGame.PackageCatalogue.GetNoAdsBundlePackage()!;
        package.BadgeTextLine1 = firstLine;
        PopupManager.Open<PackageOfferPopup>(popup => popup.Initialize(package));
        game.WaitForPopup(nameof(PackageOfferPopup));
        var offer = PopupManager.FindActivePopup<PackageOfferPopup>()!;
        // The parent of the badge must be hidden as a whole, since an empty text alone could leave
        // its background visible.
        Assert.Equal(isVisible, offer.BadgeParent.Active);
        Assert.Equal(isVisible, offer.BadgeText.Text != "");
    }

    [Fact]
    public void InventorySlotsAreNotOfferedIfThereIsNoRoomForAllFour()
    {
        const int RoomForSlots = 3;
        using var game = new ShopTestGame(developer: true).StartAtLevel(5, gems: 0);
        // Leaves room for 3 slots where the package has 4. The offer must be refused as a whole
        // instead of granting fewer.
        game.GameRoot.PlayerSave.Inventory.InventorySize = game.Board.BoardData.InventoryCellCount - RoomForSlots;
        Assert.False(PackageOfferPopup.TryOpenInventorySlotOffer(wasShopJustClosed: false));
    }

    [Fact]
    public void InventorySlotsAreOfferedOnceToAPlayerWhoClosesTheShopWithoutBuyingGems()
    {
        using var game = new ShopTestGame(developer: true).StartAtLevel(5, gems: 0);
        int slotsBefore = game.GameRoot.PlayerSave.Inventory.InventorySize;
        // The shop asks for 500 gems and the player has none. Closing it without a purchase is
        // what brings the offer of slots.
        OpenShopForSlotAndCloseIt();
        game.TapEach("PurchaseButton");
        game.ConfirmPurchase();
        game.WaitForPopup(nameof(PurchaseCompletePopup));
        game.TapEach("ContinueButton");
        const int SlotsOfPackage = 4;
        // The saved size must have grown by the full package.
        Assert.Equal(slotsBefore + SlotsOfPackage, game.GameRoot.PlayerSave.Inventory.InventorySize);
        // The inventory opens with the bought slots.
        Assert.Equal(nameof(InventoryPopup), game.PopupName);
        game.PressEscape();

        // The shop offers no slots a second time.
        OpenShopForSlotAndCloseIt();
        Assert.Equal("none", game.PopupName);

        void OpenShopForSlotAndCloseIt()
        {
            ShopPopup.OpenForMissingGems(500, isForInventorySlot: true);
            game.WaitUntilIdle();
            game.PressEscape();
        }
    }
}
