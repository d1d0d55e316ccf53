namespace Tests.ShopTests;

/// <summary>The road of a purchase for money.</summary>
public class PurchaseTests
{
    private const string FirstGemPack = "GemTile/PurchaseButton";

    [Fact]
    public void ABubbleWaitsWhileShePaysAndIsThankedAndThenRunsOut()
    {
        using var game = new ShopGame(developer: true).At(5);
        game.PutItem("11_3 bubbled", 3, 5);
        var bubble = game.FindItem(3, 5)!.Entity;
        bubble.BubbleFinishAtTick = DateUtils.GetCurrentMilliseconds() + 6000;
        PurchaseButton.StartPurchase(ShopGame.Catalogue.GetShopGemPackages()[0]);
        game.RunUntil(() => HeadlessEngine.FindVisibleNode("PaymentStoreDialog/TakeButton") != null);
        game.RunFor(8);
        game.ConfirmPurchase();
        game.WaitFor(nameof(PurchaseCompletePopup));
        game.RunFor(8);
        game.PressKey(Key.Escape);
        game.RunFor(1);
        Assert.True(bubble.IsBubbled);
        game.RunFor(6);
        Assert.False(game.FindItem(3, 5)?.Entity.IsBubbled == true);
    }

    [Fact]
    public void TheCountersStayInTheDarkAsTheThanksCome()
    {
        using var game = new ShopGame(developer: true).At(5);
        var gems = TopBarController.CurrentTopBar!.GemPanel;
        var resting = Sorting.GetLayerAndOrder(gems);
        game.Click("ShopButton", "GemsTab", FirstGemPack);
        Assert.NotEqual(resting, Sorting.GetLayerAndOrder(gems));
        game.ConfirmPurchase();
        game.RunUntil(() => game.PopupName == nameof(PurchaseCompletePopup));
        Assert.Equal(resting, Sorting.GetLayerAndOrder(gems));
    }

    /// <summary>It would go out and light up again.</summary>
    [Fact]
    public void ALiftedCounterStaysUpWhileItsPopupFades()
    {
        using var game = new ShopGame(developer: true).At(5);
        var gems = TopBarController.CurrentTopBar!.GemPanel;
        var resting = Sorting.GetLayerAndOrder(gems);
        game.Click("EnergyPanel");
        game.PressKey(Key.Escape);
        game.RunUntil(() => game.PopupName == "none");
        Assert.NotEqual(resting, Sorting.GetLayerAndOrder(gems));
        game.RunFor(1);
        Assert.Equal(resting, Sorting.GetLayerAndOrder(gems));
    }

    [Fact]
    public void WhoHasBoughtEnergyInTheShopIsNotOfferedItAgain()
    {
        using var game = new ShopGame(developer: true).At(5);
        game.Click("EnergyPanel", "GemPanel");
        Assert.True(PopupManager.IsQueued<EnergyPopup>());
        ShopUIController.BuyPackage(ShopGame.Catalogue.GetOutOfEnergyPackage()!);
        game.ConfirmPurchase();
        game.WaitFor(nameof(PurchaseCompletePopup));
        game.Escape();
        Assert.Equal("none", game.PopupName);
    }

    [Fact]
    public void Without_a_store_nothing_is_offered_for_money_and_a_stray_purchase_is_refused()
    {
        using var game = new ShopGame().At(5, starterPack: true);
        var results = new Heard<PurchaseEvents.PurchaseFinished>();
        game.Click("ShopButton");
        Assert.Null(HeadlessEngine.FindVisibleNode("GemsTab"));
        Assert.Empty(Node.Root.GetComponentsInChildren<PurchaseButton>(activeOnly: true));

        ShopUIController.BuyPackage(IAPController.GetPackagesConfig().GetShopGemPackages()[0]);
        game.WaitFor(nameof(PurchaseFailPopup));
        Assert.Equal(Localizer.GetText("key_no_store_description"), PopupManager.FindActivePopup<PurchaseFailPopup>()!.Description.Text);
        Assert.False(Assert.Single(results).IsSuccess);
        game.Click("ContinueButton");
        Assert.Equal((nameof(ShopPopup), 50, false), (game.PopupName, game.User.Gem, game.Master.BoardEntity.Meta.HasAnyPurchase()));
        Assert.False(PopupManager.WasOpenedToday<StarterPackPopup>());
    }

    [Fact]
    public void A_lack_of_gems_leads_through_a_purchase_and_back_to_the_energy_popup()
    {
        using var game = new ShopGame(developer: true).At(5, gems: 0);
        var reports = new Heard<ReportEvents.PurchaseFinished>();
        var resumed = new Heard<CanvasEvents.ResumeBubbleCountdowns>();
        game.Click("EnergyPanel", "GemRefillButton", FirstGemPack);
        game.ConfirmPurchase();
        game.WaitFor(nameof(PurchaseCompletePopup));
        Assert.Equal((1, 80, 0), (PopupManager.GetActivePopupCount(), game.User.Gem, game.ShownGems));

        game.Click("ContinueButton");
        Assert.Equal((nameof(EnergyPopup), 80), (game.PopupName, game.ShownGems));
        Assert.Equal(("auto_gameplay_gem_hud", "199"), (Assert.Single(reports).Reason, reports[0].GlobalPrice));
        Assert.Single(resumed);
        var entry = Assert.Single(game.Master.BoardEntity.Meta.PurchasedItemEntities);
        Assert.Equal(("gems_1", 199, App.Version), (entry.GetProductId(), entry.PriceCent, entry.PurchaseVersion));
        Assert.InRange(DateUtils.GetCurrentMilliseconds() - entry.PurchaseTime, 0, 20_000);
    }

    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void An_answer_that_comes_while_the_loading_popup_still_opens_leaves_the_board_playable(bool paid)
    {
        using var game = new ShopGame();
        var store = Plug(new());
        game.Start();
        game.PutItem("11_2", 3, 4);
        game.PutItem("11_2", 3, 3);
        if (paid)
            store.Report("gems_1", "t1");
        else
            store.Fail("gems_1", PurchaseFailureReason.UserCancelled);
        game.RunFor(0.4f);
        PurchaseButton.StartPurchase(ShopGame.Catalogue.FindPackageByProductId("gems_1")!);
        var loading = PopupManager.FindActivePopup<ShopLoadingPopup>()!;
        game.RunUntil(() => !loading.IsAlive());
        Assert.False(loading.IsOpeningAnimationFinished);

        game.WaitFor(paid ? nameof(PurchaseCompletePopup) : nameof(PurchaseFailPopup));
        game.Escape();
        game.Drag("3,4", "3,3");
        game.RunFor(1);
        Assert.Equal("11_3", game.FindItem(3, 3)!.Entity.ToString());
    }

    [Fact]
    public void A_store_that_breaks_keeps_nobody_waiting()
    {
        using var game = new ShopGame { ExpectedErrorText = "cut" };
        var store = Plug(new());
        game.Start();
        store.Breakdown = new IOException("cut");
        PurchaseButton.StartPurchase(ShopGame.Catalogue.FindPackageByProductId("gems_1")!);
        game.WaitFor(nameof(PurchaseFailPopup));
        Assert.Equal(
            LocalizedTexts.Get("key_purchasefailed_description"),
            PopupManager.FindActivePopup<PurchaseFailPopup>()!.Description.Text
        );
        game.Escape();
        Assert.Equal("none", game.PopupName);
    }

    [Fact]
    public void The_demo_store_asks_everybody_even_offline_and_a_refusal_changes_nothing()
    {
        using var game = new ShopGame();
        HeadlessEngine.SetPaymentStoreOpen(true);
        game.At(2);
        Device.IsOnline = false;
        var results = new Heard<PurchaseEvents.PurchaseFinished>();
        game.Click("ShopButton");
        Assert.Equal(
            ["Daily Supplies: Opens at level 3", "Hot Deals: Opens at level 3", "Daily Bundles: Opens at level 4"],
            Node.Root.GetComponentsInChildren<LockedShopSection>().Select(teaser => $"{teaser.Title.Text}: {teaser.LevelText.Text}")
        );
        game.Escape();
        foreach (bool byKey in (bool[])[false, true])
        {
            game.Click("ShopButton", "GemsTab", FirstGemPack);
            game.RunUntil(() => HeadlessEngine.FindVisibleNode("PaymentStoreDialog/LeaveButton") != null);
            // However long she thinks it over, nothing below the sheet hears her answer.
            game.RunFor(12);
            var sheet = Node.Root.GetComponentInChildren<PaymentStoreDialog>()!;
            Assert.Equal(("80 Gems", "$1.99"), (sheet.ProductName.Text, sheet.PriceText.Text));
            if (byKey)
                game.PressKey(Key.Escape);
            else
                game.Tap("PaymentStoreDialog/LeaveButton");
            game.WaitFor(nameof(PurchaseFailPopup));
            Assert.Equal(Localizer.GetText("key_purchasecanceled"), PopupManager.FindActivePopup<PurchaseFailPopup>()!.Description.Text);
            game.Click("ContinueButton");
            game.Escape();
            Assert.Equal(("none", 50, false), (game.PopupName, game.User.Gem, results[^1].IsSuccess));
        }

        foreach (int gems in (int[])[130, 210])
        {
            game.Click("ShopButton", "GemsTab", FirstGemPack);
            game.ConfirmPurchase();
            game.WaitFor(nameof(PurchaseCompletePopup));
            game.Click("ContinueButton");
            Assert.Equal((gems, gems), (game.User.Gem, game.ShownGems));
        }
    }

    [Fact]
    public void TheDemoStoreSellsNothingTwiceThatIsOwnedAndSellsOnWhenItsOrdersAreDamaged()
    {
        using var game = new ShopGame(developer: true);
        game.Start();
        PurchaseButton.StartPurchase(ShopGame.Catalogue.GetShopNoAdsPackage()!);
        game.ConfirmPurchase();
        game.WaitFor(nameof(PurchaseCompletePopup));
        // It has no picture among the prizes, so it is named.
        Assert.Equal(
            ShopGame.Catalogue.GetShopNoAdsPackage()!.Title,
            PopupManager.FindActivePopup<PurchaseCompletePopup>()!.PackageTitleText.Text
        );
        game.Escape();
        game.User.NoAds = false;
        PurchaseButton.StartPurchase(ShopGame.Catalogue.GetShopNoAdsPackage()!);
        game.WaitFor(nameof(PurchaseFailPopup));
        Assert.True(game.User.NoAds);

        game.Close();
        File.WriteAllText(Path.Combine(game.DataFolder, "store-orders.json"), "{ damaged");
        game.Start();
        PurchaseButton.StartPurchase(ShopGame.Catalogue.FindPackageByProductId("gems_1")!);
        game.ConfirmPurchase();
        game.WaitFor(nameof(PurchaseCompletePopup));
        Assert.Equal(130, game.User.Gem);
        Assert.Contains(Directory.GetFiles(game.DataFolder, "*", SearchOption.AllDirectories), file =>
            File.ReadAllText(file) == "{ damaged"
        );
    }

    /// <summary>Each run of a script begins with the same chance.</summary>
    [Fact]
    public void AnOrderHasANumberOfItsOwnAlsoWhereChanceRepeatsItself()
    {
        using var game = new ShopGame(developer: true).At(5);
        foreach (int gems in (int[])[130, 210])
        {
            PurchaseButton.StartPurchase(ShopGame.Catalogue.FindPackageByProductId("gems_1")!);
            game.RunUntil(() => HeadlessEngine.FindVisibleNode("PaymentStoreDialog/TakeButton") != null);
            Rng.SetSeed(1);
            game.ConfirmPurchase();
            game.RunFor(3);
            Assert.Equal(gems, game.User.Gem);
            game.Escape();
        }
    }

    [Theory]
    [InlineData(null, 0)]
    [InlineData(0.1f, 80)]
    [InlineData(0.45f, 80)]
    [InlineData(0.55f, 80)]
    [InlineData(0.65f, 80)]
    [InlineData(3f, 80)]
    public void A_crash_neither_loses_what_was_taken_nor_grants_it_twice(float? secondsAfterTaking, int gems)
    {
        using var game = new ShopGame(developer: true).At(2, gems: 0);
        PurchaseButton.StartPurchase(ShopGame.Catalogue.FindPackageByProductId("gems_1")!);
        if (secondsAfterTaking is { } seconds)
        {
            game.ConfirmPurchase();
            game.RunFor(seconds);
        }
        else
            game.RunUntil(() => HeadlessEngine.FindVisibleNode("PaymentStoreDialog/TakeButton") != null);
        for (int crash = 0; crash < 2; crash++)
        {
            game.SimulateCrash();
            game.Start().RunFor(2);
            Assert.Equal((gems, gems / 80), (game.User.Gem, game.Master.BoardEntity.Meta.PurchasedItemEntities.Count));
        }
    }

    [Fact]
    public void Orders_from_before_the_start_are_all_granted_once_and_an_unknown_one_is_kept()
    {
        using var game = new ShopGame();
        StoreOrder[] known = [new("gems_1", "a"), new("gems_2_25discount_3.49", "b")];
        var store = Plug(new() { PaidEarlier = [known[0], new("tiara", "c"), known[1]] });
        game.Start().RunFor(2);
        Assert.Equal(50 + 80 + 220, game.User.Gem);
        Assert.Equal(known, store.Confirmed);
        game.Click("px:560,1700", "px:560,1700");
        Assert.Equal(("none", game.User.Gem), (game.PopupName, game.ShownGems));

        game.Close();
        Plug(new() { PaidEarlier = [.. known] });
        game.Start().RunFor(2);
        Assert.Equal((350, "none"), (game.User.Gem, game.PopupName));
    }

    [Fact]
    public void A_listener_that_fails_keeps_no_sale_from_being_reported_and_thanked_for()
    {
        using var game = new ShopGame(developer: true).At(5);
        var reports = new Heard<ReportEvents.PurchaseFinished>();
        using var stumbling = new Stumbling<PurchaseEvents.PurchaseFinished>();
        game.ExpectedErrorText = "a test";
        game.Click("GemPanel/Pill", FirstGemPack);
        game.ConfirmPurchase();
        game.WaitFor(nameof(PurchaseCompletePopup));
        Assert.Equal("gems_1", Assert.Single(reports).PackageID);
        Assert.False(IAPController.Instance!.IsPurchaseInProgress("gems_1"));
    }

    [Theory]
    [InlineData(typeof(ReportEvents.BoosterReceived))]
    [InlineData(typeof(ReportEvents.RewardAdded))]
    [InlineData(typeof(EntityUpdateEvents.CurrencyChanged))]
    public void A_listener_that_fails_in_the_middle_of_the_grant_neither_stops_nor_repeats_it(Type heard)
    {
        using var game = new ShopGame();
        Plug(new());
        game.At(5, gems: 0);
        var store = Plug(new() { PaidEarlier = [new("daily_v1_t3_2", "t1")] });
        int boosters = game.User.Boosters[0].BoosterCount;
        for (int start = 0; start < 2; start++)
        {
            game.SimulateCrash();
            Plug(store);
            game.FrameCompleted = game.Errors.Clear;
            game.Start();
            using (var stumbling = (IDisposable)Activator.CreateInstance(typeof(Stumbling<>).MakeGenericType(heard))!)
                game.RunFor(2);
            Assert.Equal(
                (210, 400, boosters + 2, 1, start + 1),
                (game.User.Gem, game.User.Energy, game.User.Boosters[0].BoosterCount, game.Won(new(170, 1)), store.Confirmed.Count)
            );
        }
    }

    [Fact]
    public void A_bundle_grants_its_contents_and_the_counters_follow()
    {
        using var game = new ShopGame(developer: true).At(5);
        ShopGame.Catalogue.Packages.Add(
            new ShopTieredPackage
            {
                ID = 900,
                SerializedAndroidPackageID = "mixed",
                Name = "key_bundle_1",
                GemAmount = 7,
                EnergyAmount = 30,
                BoosterCountById = [0, 2, 1, 0, 9],
                BundleItemsExtra =
                [
                    new()
                    {
                        SetID = 11,
                        LevelID = 3,
                        Amount = 2,
                    },
                    new()
                    {
                        SetID = 12,
                        LevelID = 4,
                        Amount = 1,
                    },
                ],
            }
        );
        var before = game.User.Boosters.ConvertAll(booster => booster.BoosterCount);
        PurchaseButton.StartPurchase(ShopGame.Catalogue.Packages[^1]);
        game.ConfirmPurchase();
        game.WaitFor(nameof(PurchaseCompletePopup));
        var thanks = PopupManager.FindActivePopup<PurchaseCompletePopup>()!.PackageView.RewardsParent!;
        Assert.Equal("7 30 x2  x2 ", string.Join(' ', thanks.GetComponentsInChildren<RewardView>().Select(tile => tile.AmountText.Text)));
        game.Click("ContinueButton");

        Assert.Equal([0, 2, 1, 0], game.User.Boosters.Zip(before, (booster, count) => booster.BoosterCount - count));
        Assert.Equal((2, 1), (game.Won(new(11, 3)), game.Won(new(12, 4))));
        Assert.Equal((57, 130, "130"), (game.ShownGems, game.User.Energy, TopBarController.CurrentTopBar!.EnergyText.Text));
    }

    [Fact]
    public void An_owned_bundle_ends_the_ads_but_pays_no_gems_again()
    {
        using var game = new ShopGame();
        Plug(new() { Owned = ["no_ads_bundle"] });
        game.Start().RunFor(1);
        Assert.Equal((true, 50, "none"), (game.User.NoAds, game.User.Gem, game.PopupName));

        game.User.NoAds = false;
        PopupManager.Open<SettingsPopup>(popup => popup.Initialize());
        game.RunFor(1);
        game.Click("RestorePurchaseButton");
        game.RunFor(1);
        Assert.Equal((true, 50, "none"), (game.User.NoAds, game.User.Gem, game.PopupName));

        (Device.IsOnline, game.User.NoAds) = (false, false);
        PopupManager.Open<SettingsPopup>(popup => popup.Initialize());
        game.RunFor(1);
        Assert.Contains(Localizer.GetText("key_no_internet"), Echo.Of(game, () => game.Tap("RestorePurchaseButton")));
        game.Escape();
        game.Click("ShopButton", "GemsTab");
        Assert.Contains(Localizer.GetText("key_no_internet"), Echo.Of(game, () => game.Tap(FirstGemPack)));
        Assert.Equal(nameof(ShopPopup), game.PopupName);
    }

    /// <summary>What she owns already is hers, be it this product or another that the store remembers.</summary>
    [Theory]
    [InlineData("no_ads", null, true)]
    [InlineData("gems_1", "no_ads_bundle", true)]
    [InlineData("gems_1", null, false)]
    public void An_order_that_the_store_has_had_before_ends_the_ads_if_that_was_bought(string product, string? owned, bool endsAds)
    {
        using var game = new ShopGame();
        var store = Plug(new());
        game.Start().RunFor(1);
        if (owned != null)
            store.Owned!.Add(owned);
        store.Fail(product, PurchaseFailureReason.DuplicateTransaction);
        game.WaitFor(nameof(PurchaseFailPopup));
        Assert.Equal((endsAds, 50), (game.User.NoAds, game.User.Gem));
    }

    [Fact]
    public void What_the_store_does_not_know_is_not_ordered()
    {
        using var game = new ShopGame();
        var store = Plug(new() { RefusesFetch = _ => true });
        game.Start();
        PurchaseButton.StartPurchase(ShopGame.Catalogue.FindPackageByProductId("gems_1")!);
        game.WaitFor(nameof(PurchaseFailPopup));
        Assert.Equal((null, false), (store.Slip, IAPController.Instance!.IsPurchaseInProgress("gems_1")));
    }

    [Fact]
    public void APassThatHasToWaitForItsSeasonSaysSoOnce()
    {
        using var game = new ShopGame();
        var store = Plug(new());
        game.Start();
        store.Report("season_gold_pass", "t1");
        game.WaitFor(nameof(PurchaseFailPopup));
        Assert.Equal(
            Localizer.GetText("key_purchase_waits_description"),
            PopupManager.FindActivePopup<PurchaseFailPopup>()!.Description.Text
        );
        game.Click("ContinueButton");
        game.RunFor(10);
        Assert.Equal(("none", 1), (game.PopupName, store.Confirmed.Count));
        game.Restart();
        game.RunFor(10);
        Assert.Equal(("none", 1), (game.PopupName, game.User.SeasonPassEntity.OwedPasses.Count));
    }

    /// <summary>It was pressed on another device, and here the safe is empty, or the trail away.</summary>
    [Theory]
    [InlineData("safe_1")]
    [InlineData("endless_1")]
    public void AnOrderOfWhichNothingTellsWhatItBringsStaysWithTheStore(string product)
    {
        using var game = new ShopGame();
        var store = Plug(new());
        game.Start();
        store.Report(product, "t1", "pressed elsewhere");
        game.RunFor(5);
        Assert.Equal(("none", 0, false), (game.PopupName, store.Confirmed.Count, game.Master.BoardEntity.Meta.HasAnyPurchase()));
    }

    /// <summary>The confirmation was lost on its way, and the season has ended since.</summary>
    [Fact]
    public void A_pass_that_was_granted_and_is_reported_again_is_confirmed_without_a_word()
    {
        using var game = new ShopGame();
        var store = Plug(new());
        game.Start();
        IAPController.Instance!.PurchaseLedger.TryMarkTransactionGranted("t1");
        store.Report("season_gold_pass", "t1");
        game.RunFor(8);
        Assert.Equal(("none", 1), (game.PopupName, store.Confirmed.Count));
    }

    /// <summary>Until the restart nothing of the record in play is saved any more.</summary>
    [Fact]
    public void An_order_that_meets_a_record_about_to_be_replaced_waits_for_the_new_one()
    {
        using var game = new ShopGame();
        var store = Plug(new());
        game.Start();
        SaveWorker.Instance!.IsLocked = true;
        store.Report("gems_1", "t1");
        game.RunFor(2);
        game.Master.RestartApp();
        game.Settle();
        game.RunFor(2);
        Assert.Equal((130, 1), (game.User.Gem, store.Confirmed.Count));
    }

    [Fact]
    public void What_the_store_remembers_is_no_longer_for_sale_at_home()
    {
        using var game = new ShopGame(developer: true).At(9);
        game.ComeHomeTo(() => false);
        EventBus<MetaEvents.FirstAdPlayed>.Raise(new());
        var icon = SceneController.Instance!.HomeScreenService!.HomeUIController.FindHomeIcon<NoAdsHomeIcon>()!;
        Assert.True(icon.IsVisible());
        icon.Button!.Click();
        game.WaitFor(nameof(PackageOfferPopup));
        game.Escape();
        game.User.DisableAds();
        game.RunFor(0.5f);
        Assert.False(icon.IsVisible());
    }

    [Fact]
    public void Freedom_from_ads_that_was_bought_under_an_older_name_is_still_known()
    {
        using var game = new ShopGame();
        Plug(new() { Owned = ["no_ads_of_old"] });
        GameBoot.StartGame();
        game.RunUntil(() => IAPController.Instance != null);
        ShopGame.Catalogue.GetShopNoAdsPackage()!.NonConsumableAndroidIDList = ["no_ads_of_old"];
        game.RunUntil(() => game.AcceptsInput);
        game.RunFor(1);
        Assert.True(game.User.NoAds);
    }

    [Fact]
    public void A_large_catalogue_is_fetched_in_slices_with_growing_waits()
    {
        using var game = new ShopGame();
        var store = Plug(new() { Connection = Task.FromResult(false), RefusesFetch = attempt => attempt is 2 or 3 or 4 or 6 });
        GameBoot.StartGame();
        game.RunUntil(() => IAPController.Instance != null);
        var packages = ShopGame.Catalogue.Packages;
        while (packages.Count < 121)
            packages.Add(new ShopGemPackage { ID = 1000 + packages.Count, SerializedAndroidPackageID = $"p{packages.Count}" });
        game.RunUntil(() => game.AcceptsInput);
        ShopPopup.Open(new(IsOpenedByPlayer: true));
        game.RunFor(2);
        Assert.DoesNotContain("2,29 €", Prices());
        store.Connection = Task.FromResult(true);
        var announced = new Heard<MetaEvents.PaymentStoreConnected>();
        game.RunUntil(() => announced.Count == 3, 30);

        Assert.Equal([40, 40, 40, 40, 40, 41, 41], store.Fetches.Select(fetch => fetch.Count));
        Assert.Equal([0, 0.6, 1.2, 2.4, 0, 4.8], store.Fetches.Zip(store.Fetches.Skip(1), (a, b) => Math.Round(b.Time - a.Time, 1)));
        Assert.Equal(["2,29 €"], Prices().Distinct());

        static IEnumerable<string> Prices() =>
            Node
                .Root.GetComponentsInChildren<PurchaseButton>(activeOnly: true)
                .Select(button => button.Node.GetComponentInChildren<Label>()!.Text);
    }

    [Fact]
    public void Without_the_store_a_price_is_the_last_one_named_or_else_the_list_price()
    {
        using var game = new ShopGame();
        Plug(new() { RefusesFetch = _ => true });
        game.Start();
        Assert.Equal("$1.99", Price());
        foreach (bool silent in (bool[])[false, true])
        {
            game.Close();
            Plug(new() { RefusesFetch = _ => silent });
            game.Start();
            Assert.Equal("2,29 €", Price());
        }

        static string Price() => ShopGame.Catalogue.FindPackageByProductId("gems_1")!.GetPriceText();
    }

    [Fact]
    public void The_ledger_remembers_the_last_two_hundred_transactions()
    {
        var ledger = new IapPackageEntity();
        foreach (string price in (string[])["1,99 €", "2,29 €"])
            ledger.TrySaveLocalPrice(new("gems_1", price));
        Assert.Equal("2,29 €", ledger.FindLocalPrice("gems_1"));
        Assert.False(ledger.TryMarkTransactionGranted(""));
        for (int i = 0; i <= 200; i++)
            Assert.True(ledger.TryMarkTransactionGranted($"t{i}"));
        Assert.False(ledger.TryMarkTransactionGranted("t1"));
        Assert.False(ledger.IsTransactionGranted("t0"));
    }

    private static ScriptedStore Plug(ScriptedStore store)
    {
        IAPController.PlatformStoreFactory = () => store;
        return store;
    }

    private sealed class Stumbling<T> : IEventReceiver<T>, IDisposable
        where T : struct, IEvent
    {
        public Stumbling() => EventBus<T>.Register(this);

        public void Dispose() => EventBus<T>.UnRegister(this);

        public void OnEvent(T e) => throw new InvalidOperationException("a test");
    }
}
