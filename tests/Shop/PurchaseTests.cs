/*
 * Plays purchases with real money from the tap to the reward, including failures, cancellations,
 * crashes, restored products, prices and product requests. Some tests pay in the dialog of the
 * demo store: they start a purchase by a tap or by PurchaseButton.StartPurchase, call
 * ConfirmPurchase and wait for a popup. Others pass a ScriptedPaymentStore to UsePaymentStore
 * before the game starts, and then let it report orders or failures. The results are read from the
 * player's save, the open popup, the recorded bus events and the store's list of confirmed orders.
 * A few tests at the end use a PurchaseLedgerEntity without a game.
 */
using Tests.StartupTests;
using static Tests.ItemCodes;

namespace Tests.ShopTests;

/// <summary>Purchases with real money.</summary>
public class PurchaseTests
{
    /// <summary>
    /// The path names no product. The tests rely on the gem tile that it finds being the smallest
    /// pack.
    /// </summary>
    private const string SmallestGemPackButton = "GemTile/PurchaseButton";

    /// <summary>
    /// The bubble has six seconds left. The payment dialog and the popup are each open for eight,
    /// so the bubble survives only if its countdown is paused during both.
    /// </summary>
    [Fact]
    public void BubbleCountdownPausesUntilThePurchasePopupIsClosed()
    {
        using var game = new ShopTestGame(developer: true).StartAtLevel(5);
        game.PutItem($"{MakeupLevel3} bubbled", 3, 5);
        var bubble = game.FindItem(3, 5)!.Entity;
        const int SecondsUntilBubbleBursts = 6,
            SecondsLongerThanBubbleLasts = SecondsUntilBubbleBursts + 2;
        // The finish time is in milliseconds, so six seconds are 6000.
        bubble.BubbleFinishAtTick = DateUtils.GetCurrentUnixMilliseconds() + SecondsUntilBubbleBursts * 1000;
        PurchaseButton.StartPurchase(ShopTestGame.PackageCatalogue.GetShopGemPackagesSortedByPrice()[0]);
        game.RunUntil(() => HeadlessEngine.FindVisibleNode("PaymentStoreDialog/TakeButton") != null);
        // The first eight seconds pass while the payment dialog waits for the player.
        game.RunFor(SecondsLongerThanBubbleLasts);
        game.ConfirmPurchase();
        game.WaitForPopup(nameof(PurchaseCompletePopup));
        // The next eight seconds pass while the popup with the bought gems is open.
        game.RunFor(SecondsLongerThanBubbleLasts);
        game.PressKey(Key.Escape);
        // The bubble's countdown continues after the purchase.
        game.RunFor(1);
        Assert.True(bubble.IsBubbled);
        // With the second above, the countdown has now run for seven seconds, more than the six
        // that were left.
        game.RunFor(SecondsUntilBubbleBursts);
        // The item may have vanished, which gives null, or may have lost its bubble, which gives
        // false. Both differ from true.
        Assert.NotEqual(true, game.FindItem(3, 5)?.Entity.IsBubbled);
    }

    [Fact]
    public void GemCounterIsInFrontOfTheShopButBehindThePurchaseCompletePopup()
    {
        using var game = new ShopTestGame(developer: true).StartAtLevel(5);
        var gems = TopBarController.CurrentTopBar!.GemPanel;
        // The layer is read before any popup opens and serves as the reference for both checks.
        var layerBehindPopups = Sorting.GetLayerAndOrder(gems);
        game.TapEach("ShopButton", "GemsTab", SmallestGemPackButton);
        Assert.NotEqual(layerBehindPopups, Sorting.GetLayerAndOrder(gems));
        game.ConfirmPurchase();
        game.RunUntil(() => game.PopupName == nameof(PurchaseCompletePopup));
        // The counter has to be back on its first layer while the popup is still open, not just
        // after it has closed.
        Assert.Equal(layerBehindPopups, Sorting.GetLayerAndOrder(gems));
    }

    /// <summary>Behind the fading popup, the counter would flicker.</summary>
    [Fact]
    public void GemCounterInFrontOfTheEnergyPopupStaysThereUntilThePopupHasFadedOut()
    {
        using var game = new ShopTestGame(developer: true).StartAtLevel(5);
        var gems = TopBarController.CurrentTopBar!.GemPanel;
        var layerBehindPopups = Sorting.GetLayerAndOrder(gems);
        game.TapEach("EnergyPanel");
        game.PressKey(Key.Escape);
        // The popup's name is already gone when the popup starts to fade, so the next check falls
        // into the fading.
        game.RunUntil(() => game.PopupName == "none");
        Assert.NotEqual(layerBehindPopups, Sorting.GetLayerAndOrder(gems));
        // One second is enough for the popup to fade out.
        game.RunFor(1);
        Assert.Equal(layerBehindPopups, Sorting.GetLayerAndOrder(gems));
    }

    [Fact]
    public void QueuedEnergyPopupDoesNotOpenAfterEnergyWasBoughtInTheShop()
    {
        using var game = new ShopTestGame(developer: true).StartAtLevel(5);
        // This queues the energy popup.
        game.TapEach("EnergyPanel", "GemPanel");
        // Without a queued popup, the last check would succeed for the wrong reason.
        Assert.True(PopupManager.IsQueued<EnergyPopup>());
        // The package is bought directly through the shop's controller, while the energy popup
        // waits in the queue.
        ShopPagesController.BuyPackage(ShopTestGame.PackageCatalogue.GetOutOfEnergyPackage()!);
        game.ConfirmPurchase();
        game.WaitForPopup(nameof(PurchaseCompletePopup));
        // Closing the last popup is the moment when a queued one would open.
        game.PressEscape();
        Assert.Equal("none", game.PopupName);
    }

    [Fact]
    public void ShopShowsNoPricesInMoneyWithoutAPaymentStore()
    {
        using var game = StartWithoutPaymentStore();
        game.TapEach("ShopButton");
        Assert.Null(HeadlessEngine.FindVisibleNode("GemsTab"));
        // Inactive buttons may still exist, so the search is limited to the active ones.
        Assert.Empty(Node.Root.GetComponentsInChildren<PurchaseButton>(activeOnly: true));
    }

    [Fact]
    public void StarterPackDoesNotOpenWithoutAPaymentStore()
    {
        using var game = StartWithoutPaymentStore();
        game.GoHomeAndCloseAllPopups();
        // The popup could have been opened and closed on the way home, so the test asks whether it
        // was opened today and not whether it is open now.
        Assert.False(PopupManager.WasOpenedToday<StarterPackPopup>());
    }

    [Fact]
    public void PurchaseWithoutAPaymentStoreFailsAndReturnsToTheShop()
    {
        using var game = StartWithoutPaymentStore();
        // The recorder has to exist before the purchase starts to receive its event.
        var finishedPurchases = new RecordedBusEvents<PurchaseEvents.PurchaseFinished>();
        game.TapEach("ShopButton");
        // Without a store the shop has no button for this, so the purchase is started through the
        // controller.
        ShopPagesController.BuyPackage(IAPController.GetPackagesConfig().GetShopGemPackagesSortedByPrice()[0]);
        game.WaitForPopup(nameof(PurchaseFailPopup));
        Assert.Equal(
            Localizer.GetText("key_no_store_description"),
            PopupManager.FindActivePopup<PurchaseFailPopup>()!.DescriptionText.Text
        );
        // The failure must be announced exactly once and as unsuccessful.
        Assert.False(Assert.Single(finishedPurchases).IsSuccess);
        Assert.Equal(ShopTestGame.InitialGems, game.User.Gem);
        Assert.False(game.GameRoot.PlayerSave.Meta.HasAnyPurchase());

        // The shop was open when the purchase failed, so closing the message has to lead back
        // there.
        game.TapEach("ContinueButton");
        Assert.Equal(nameof(ShopPopup), game.PopupName);
    }

    /// <summary>With a payment store, the starter pack would be offered too.</summary>
    private static ShopTestGame StartWithoutPaymentStore() => new ShopTestGame().StartAtLevel(5, isStarterPackOffered: true);

    [Fact]
    public void EnergyPopupOpensAgainAfterMissingGemsWereBought()
    {
        // With no gems the player cannot afford the refill, which is why its button leads to the
        // gem packs.
        using var game = new ShopTestGame(developer: true).StartAtLevel(5, gems: 0);
        BuyGemsForEnergyRefill(game);
        // The energy popup must not be open behind the purchase popup yet. It comes back after the
        // tap below.
        Assert.Equal(1, PopupManager.GetActivePopupCount());
        game.TapEach("ContinueButton");
        Assert.Equal(nameof(EnergyPopup), game.PopupName);
    }

    [Fact]
    public void GemCounterShowsBoughtGemsAfterThePurchaseCompletePopupIsClosed()
    {
        using var game = new ShopTestGame(developer: true).StartAtLevel(5, gems: 0);
        BuyGemsForEnergyRefill(game);
        Assert.Equal(ShopTestGame.GemsInSmallestPack, game.User.Gem);
        // The gems are already granted and saved, but the counter waits until the popup is closed.
        Assert.Equal(0, game.DisplayedGems);
        game.TapEach("ContinueButton");
        Assert.Equal(ShopTestGame.GemsInSmallestPack, game.DisplayedGems);
    }

    [Fact]
    public void BubbleCountdownsResumeOnlyOnceAfterAPurchaseInTheShop()
    {
        using var game = new ShopTestGame(developer: true).StartAtLevel(5, gems: 0);
        // This purchase passes through several popups, and each one that closes could resume the
        // countdowns. The recorder counts how often that happens.
        var resumed = new RecordedBusEvents<ScreenEvents.ResumeBubbleCountdowns>();
        BuyGemsForEnergyRefill(game);
        game.TapEach("ContinueButton");
        Assert.Single(resumed);
    }

    [Fact]
    public void PurchaseIsReportedAndSavedWithItsDetails()
    {
        // The shop was opened by the refill button and not by the player, and the report has to
        // tell the two apart.
        const string ReasonIfShopOpenedForMissingGems = "auto_gameplay_gem_hud";
        const int PriceInCents = 199;
        using var game = new ShopTestGame(developer: true).StartAtLevel(5, gems: 0);
        var reports = new RecordedBusEvents<AnalyticsEvents.PurchaseFinished>();
        BuyGemsForEnergyRefill(game);
        var report = Assert.Single(reports);
        Assert.Equal(ReasonIfShopOpenedForMissingGems, report.Reason);
        // The report holds the price as text, while the saved purchase below holds it as a number.
        Assert.Equal($"{PriceInCents}", report.PriceInCents);

        var savedPurchase = Assert.Single(game.GameRoot.PlayerSave.Meta.PurchasedItemEntities);
        Assert.Equal(ShopTestGame.SmallestGemPackId, savedPurchase.GetProductId());
        Assert.Equal(PriceInCents, savedPurchase.PriceCent);
        Assert.Equal(App.Version, savedPurchase.PurchaseVersion);
        const int TwentySeconds = 20_000;
        // The lower limit of 0 rejects a purchase time in the future, and the upper one leaves
        // time for the popup to appear.
        Assert.InRange(DateUtils.GetCurrentUnixMilliseconds() - savedPurchase.PurchaseTime, 0, TwentySeconds);
    }

    /// <summary>
    /// Goes from the energy popup to the gem packs and buys the smallest one. The game has to be
    /// started without gems, or the refill itself could be bought. The purchase popup is left open,
    /// so each caller can look at it before closing it.
    /// </summary>
    private static void BuyGemsForEnergyRefill(ShopTestGame game)
    {
        game.TapEach("EnergyPanel", "GemRefillButton", SmallestGemPackButton);
        game.ConfirmPurchase();
        game.WaitForPopup(nameof(PurchaseCompletePopup));
    }

    [Fact]
    public void BoardStaysPlayableIfAPaymentArrivesWhileTheLoadingPopupIsOpening() =>
        AssertBoardStaysPlayableAfterEarlyStoreResponse(
            respond: store => store.ReportPurchase(ShopTestGame.SmallestGemPackId, "t1"),
            expectedPopup: nameof(PurchaseCompletePopup)
        );

    [Fact]
    public void BoardStaysPlayableIfAPurchaseFailsWhileTheLoadingPopupIsOpening() =>
        AssertBoardStaysPlayableAfterEarlyStoreResponse(
            respond: store => store.ReportFailure(ShopTestGame.SmallestGemPackId, PurchaseFailureReason.UserCancelled),
            expectedPopup: nameof(PurchaseFailPopup)
        );

    /// <summary>
    /// Lets the store answer before the loading popup has finished opening, and then checks that
    /// the board still takes input. The response is a parameter, so the same steps cover a payment
    /// and a failure.
    /// </summary>
    private static void AssertBoardStaysPlayableAfterEarlyStoreResponse(Action<ScriptedPaymentStore> respond, string expectedPopup)
    {
        using var game = new ShopTestGame();
        // The store has to be in place before the start, when the game creates its payment store.
        var store = UsePaymentStore(new());
        game.Start();
        // Two equal items lie side by side, so that they can be merged at the end as proof that
        // the board reacts.
        game.PutItem(MakeupLevel2, 3, 4);
        game.PutItem(MakeupLevel2, 3, 3);
        // The store answers 0.4 seconds before the purchase is started, so the game handles the
        // answer while the loading popup is still opening.
        respond(store);
        game.RunFor(0.4f);
        PurchaseButton.StartPurchase(ShopTestGame.PackageCatalogue.FindPackageByProductId(ShopTestGame.SmallestGemPackId)!);
        var loadingPopup = PopupManager.FindActivePopup<ShopLoadingPopup>()!;
        game.RunUntil(() => !loadingPopup.IsAlive());
        // This checks the timing of the test itself: the popup has to be gone before its opening
        // animation was finished.
        Assert.False(loadingPopup.IsOpeningAnimationFinished);

        game.WaitForPopup(expectedPopup);
        game.PressEscape();
        game.Drag("3,4", "3,3");
        game.RunFor(1);
        // Two items of level 2 merge into one of level 3. If the board were still blocked, the
        // drag would do nothing.
        Assert.Equal(MakeupLevel3, game.FindItem(3, 3)!.Entity.ToString());
    }

    [Fact]
    public void StoreExceptionEndsThePurchaseAtOnce()
    {
        // The exception is logged, and a logged error that is not expected would fail the test.
        using var game = new ShopTestGame { ExpectedErrorText = "cut" };
        var store = UsePaymentStore(new());
        game.Start();
        // The exception is set after the start, so the store connects normally and the purchase is
        // what fails.
        store.ExceptionToThrow = new IOException("cut");
        PurchaseButton.StartPurchase(ShopTestGame.PackageCatalogue.FindPackageByProductId(ShopTestGame.SmallestGemPackId)!);
        game.WaitForPopup(nameof(PurchaseFailPopup));
        Assert.Equal(
            LocalizedTexts.Get("key_purchasefailed_description"),
            PopupManager.FindActivePopup<PurchaseFailPopup>()!.DescriptionText.Text
        );
        game.PressEscape();
        Assert.Equal("none", game.PopupName);
    }

    [Fact]
    public void ShopShowsTheUnlockLevelsOfLockedSections()
    {
        using var game = new ShopTestGame();
        // The store is enabled before the start so that the shop shows the sections that sell for
        // money.
        HeadlessGame.SetPaymentStoreEnabled(true);
        // Level 2 is below the unlock level of all three sections, so each of them is still
        // locked.
        game.StartAtLevel(2);
        game.TapEach("ShopButton");
        Assert.Equal(
            ["Daily Supplies: Opens at level 3", "Hot Deals: Opens at level 3", "Daily Bundles: Opens at level 4"],
            Node.Root.GetComponentsInChildren<LockedShopSection>()
                .Select(section => $"{section.TitleText.Text}: {section.UnlockLevelText.Text}")
        );
    }

    [Fact]
    public void DialogOfTheDemoStoreShowsTheProductAndItsPrice()
    {
        using var game = StartOfflineWithDemoStore();
        game.TapEach("ShopButton", "GemsTab", SmallestGemPackButton);
        // The dialog needs some frames to appear, and its texts can be read after that.
        game.RunUntil(() => HeadlessEngine.FindVisibleNode("PaymentStoreDialog/LeaveButton") != null);
        var dialog = Node.Root.GetComponentInChildren<PaymentStoreDialog>()!;
        Assert.Equal($"{ShopTestGame.GemsInSmallestPack} Gems", dialog.ProductNameText.Text);
        Assert.Equal("$1.99", dialog.PriceText.Text);
    }

    [Fact]
    public void CancelingAPurchaseInTheDemoStoreChangesNothing()
    {
        using var game = StartOfflineWithDemoStore();
        // Both cancellations are recorded in the same list, which is why the check looks at its
        // last entry.
        var finishedPurchases = new RecordedBusEvents<PurchaseEvents.PurchaseFinished>();
        AssertNothingIsBoughtAfter(() => game.Tap("PaymentStoreDialog/LeaveButton"));
        // The Escape key has to do the same as the button. The first call leaves no popup open, so
        // the second one starts from the same state.
        AssertNothingIsBoughtAfter(() => game.PressKey(Key.Escape));

        void AssertNothingIsBoughtAfter(Action cancel)
        {
            game.TapEach("ShopButton", "GemsTab", SmallestGemPackButton);
            game.RunUntil(() => HeadlessEngine.FindVisibleNode("PaymentStoreDialog/LeaveButton") != null);
            // After ten seconds, the loading popup behind the dialog could be canceled too.
            game.RunFor(12);
            cancel();
            game.WaitForPopup(nameof(PurchaseFailPopup));
            Assert.Equal(
                Localizer.GetText("key_purchasecanceled"),
                PopupManager.FindActivePopup<PurchaseFailPopup>()!.DescriptionText.Text
            );
            game.TapEach("ContinueButton");
            // The continue button leads back to the shop, and Escape closes that too.
            game.PressEscape();
            Assert.Equal("none", game.PopupName);
            Assert.Equal(ShopTestGame.InitialGems, game.User.Gem);
            Assert.False(finishedPurchases[^1].IsSuccess);
        }
    }

    [Fact]
    public void DemoStoreSellsGemsOffline()
    {
        using var game = StartOfflineWithDemoStore();
        // The second round shows that a gem pack can be bought again, unlike a product that is
        // owned for good.
        for (int purchase = 1; purchase <= 2; purchase++)
        {
            game.TapEach("ShopButton", "GemsTab", SmallestGemPackButton);
            game.ConfirmPurchase();
            game.WaitForPopup(nameof(PurchaseCompletePopup));
            game.TapEach("ContinueButton");
            // The expected amount grows by one pack per round, so a purchase that is lost or
            // granted twice is noticed in the round where it happens.
            int expectedGems = ShopTestGame.InitialGems + purchase * ShopTestGame.GemsInSmallestPack;
            Assert.Equal(expectedGems, game.User.Gem);
            Assert.Equal(expectedGems, game.DisplayedGems);
        }
    }

    /// <summary>
    /// Starts with the demo store and then goes offline. The order matters: the start itself still
    /// happens online, so what is tested is selling without a connection.
    /// </summary>
    private static ShopTestGame StartOfflineWithDemoStore()
    {
        var game = new ShopTestGame();
        HeadlessGame.SetPaymentStoreEnabled(true);
        game.StartAtLevel(2);
        Device.IsOnline = false;
        return game;
    }

    [Fact]
    public void DemoStoreRestoresAnOwnedProductInsteadOfSellingItAgain()
    {
        using var game = new ShopTestGame(developer: true);
        game.Start();
        // Ads can be removed only once, so the store remembers this product as owned and does not
        // sell it a second time.
        PurchaseButton.StartPurchase(ShopTestGame.PackageCatalogue.GetShopNoAdsPackage()!);
        game.ConfirmPurchase();
        game.WaitForPopup(nameof(PurchaseCompletePopup));
        // Without pictures of rewards, the popup shows the package's title.
        Assert.Equal(
            ShopTestGame.PackageCatalogue.GetShopNoAdsPackage()!.Title,
            PopupManager.FindActivePopup<PurchaseCompletePopup>()!.PackageTitleText.Text
        );
        game.PressEscape();

        // The save has lost the purchase, but the store still knows it.
        game.User.NoAds = false;
        PurchaseButton.StartPurchase(ShopTestGame.PackageCatalogue.GetShopNoAdsPackage()!);
        // The second purchase fails, and the game restores the first.
        game.WaitForPopup(nameof(PurchaseFailPopup));
        // The purchase popup reports a failure, yet the player must have the product again.
        Assert.True(game.User.NoAds);
    }

    [Fact]
    public void DemoStoreWithADamagedFileStillSellsAndBacksUpTheFile()
    {
        const string DamagedText = "{ damaged";
        using var game = new ShopTestGame(developer: true);
        game.Start();
        // The game is closed while the file is overwritten, so it reads the damaged text at the
        // next start and cannot write over it before.
        game.Close();
        File.WriteAllText(Path.Combine(game.DataFolder, "store-orders.json"), DamagedText);
        game.Start();
        PurchaseButton.StartPurchase(ShopTestGame.PackageCatalogue.FindPackageByProductId(ShopTestGame.SmallestGemPackId)!);
        game.ConfirmPurchase();
        game.WaitForPopup(nameof(PurchaseCompletePopup));
        Assert.Equal(ShopTestGame.InitialGems + ShopTestGame.GemsInSmallestPack, game.User.Gem);
        // The name and folder of the backup are not fixed here. Any file below the data folder
        // will do, as long as it has exactly the damaged text.
        Assert.Contains(Directory.GetFiles(game.DataFolder, "*", SearchOption.AllDirectories), file =>
            File.ReadAllText(file) == DamagedText
        );
    }

    /// <summary>If two purchases got the same transaction id, the second one would count as already granted.</summary>
    [Fact]
    public void DemoStoreSellsAPackTwiceEvenIfTheRandomNumbersRepeat()
    {
        using var game = new ShopTestGame(developer: true).StartAtLevel(5);
        for (int purchase = 1; purchase <= 2; purchase++)
        {
            PurchaseButton.StartPurchase(ShopTestGame.PackageCatalogue.FindPackageByProductId(ShopTestGame.SmallestGemPackId)!);
            // The dialog has to be open before the seed is set, so that random numbers drawn on
            // the way to it do not shift the ones drawn after the confirmation.
            game.RunUntil(() => HeadlessEngine.FindVisibleNode("PaymentStoreDialog/TakeButton") != null);
            const int SameSeedForEachPurchase = 1;
            Rng.SetSeed(SameSeedForEachPurchase);
            game.ConfirmPurchase();
            game.RunFor(3);
            // If the second purchase were taken for the first, the amount would stay at one pack
            // in the second round.
            Assert.Equal(ShopTestGame.InitialGems + purchase * ShopTestGame.GemsInSmallestPack, game.User.Gem);
            // The popup is closed so that the next round starts without one.
            game.PressEscape();
        }
    }

    /// <summary>The game grants the purchase half a second after the player has confirmed it.</summary>
    [Theory]
    [InlineData(0.1f)]
    [InlineData(0.45f)]
    [InlineData(0.55f)]
    [InlineData(0.65f)]
    [InlineData(3f)]
    public void ConfirmedPurchaseIsGrantedOnceDespiteCrashes(float secondsFromConfirmationToCrash)
    {
        using var game = new ShopTestGame(developer: true).StartAtLevel(2, gems: 0);
        PurchaseButton.StartPurchase(ShopTestGame.PackageCatalogue.FindPackageByProductId(ShopTestGame.SmallestGemPackId)!);
        game.ConfirmPurchase();
        // With 0.1 and 0.45 seconds the game crashes before the grant, so the next start has to
        // make up for it. With 0.55 seconds and more it crashes after the grant, which must not be
        // repeated.
        game.RunFor(secondsFromConfirmationToCrash);
        AssertPurchasesAfterTwoCrashes(game, expectedPurchases: 1);
    }

    [Fact]
    public void PurchaseIsNotGrantedIfTheGameCrashesBeforeThePlayerConfirmsIt()
    {
        using var game = new ShopTestGame(developer: true).StartAtLevel(2, gems: 0);
        PurchaseButton.StartPurchase(ShopTestGame.PackageCatalogue.FindPackageByProductId(ShopTestGame.SmallestGemPackId)!);
        // The purchase has to have reached the dialog, or the crash would come before there was
        // anything to restore.
        WaitForConfirmButton();
        AssertPurchasesAfterTwoCrashes(game, expectedPurchases: 0);

        void WaitForConfirmButton() => game.RunUntil(() => HeadlessEngine.FindVisibleNode("PaymentStoreDialog/TakeButton") != null);
    }

    /// <summary>
    /// Restarts the game twice after a crash and checks the gems and the saved purchases each time.
    /// The first restart may complete an unfinished purchase, and the second one must change
    /// nothing. The game has to be started without gems, because the amount is compared with the
    /// packs alone: 1 purchase gives one pack, 0 purchases give 0.
    /// </summary>
    private static void AssertPurchasesAfterTwoCrashes(ShopTestGame game, int expectedPurchases)
    {
        for (int crash = 0; crash < 2; crash++)
        {
            game.SimulateCrash();
            game.Start().RunFor(2);
            Assert.Equal(expectedPurchases * ShopTestGame.GemsInSmallestPack, game.User.Gem);
            Assert.Equal(expectedPurchases, game.GameRoot.PlayerSave.Meta.PurchasedItemEntities.Count);
        }
    }

    /// <summary>
    /// The contents of the product in SecondPackOrder.
    /// </summary>
    private const int GemsInSecondPack = 220;

    /// <summary>
    /// Two orders for products in the catalogue and one for a product that it lacks. Their
    /// transaction ids differ, because an order with a repeated id would count as already granted.
    /// </summary>
    private static readonly StoreOrder FirstPackOrder = new(ShopTestGame.SmallestGemPackId, "a"),
        SecondPackOrder = new("gems_2_25discount_3.49", "b"),
        UnknownProductOrder = new("tiara", "c");

    [Fact]
    public void PurchasesFromBeforeTheStartAreGrantedUnlessTheirProductIsUnknown()
    {
        using var game = new ShopTestGame();
        // The unknown product stands between the other two, so the test also shows that it does
        // not stop the orders after it.
        var store = UsePaymentStore(new() { PurchasesReportedOnConnect = [FirstPackOrder, UnknownProductOrder, SecondPackOrder] });
        game.Start().RunFor(2);
        Assert.Equal(ShopTestGame.InitialGems + ShopTestGame.GemsInSmallestPack + GemsInSecondPack, game.User.Gem);
        // The unknown order stays unconfirmed, since the player has received nothing for it.
        Assert.Equal([FirstPackOrder, SecondPackOrder], store.ConfirmedOrders);

        const string ContinueButtonOfEitherPopup = "px:560,1700";
        // The two grants are shown one after the other, and each popup takes one tap.
        game.TapEach(ContinueButtonOfEitherPopup, ContinueButtonOfEitherPopup);
        Assert.Equal("none", game.PopupName);
        // With both popups closed, the counter has to have caught up with the gems that were
        // granted.
        Assert.Equal(game.User.Gem, game.DisplayedGems);
    }

    [Fact]
    public void GrantedPurchasesThatTheStoreReportsAgainAtTheNextStartAreNotGrantedAgain()
    {
        using var game = new ShopTestGame();
        UsePaymentStore(new() { PurchasesReportedOnConnect = [FirstPackOrder, SecondPackOrder] });
        game.Start().RunFor(2);
        game.Close();
        // The new store knows nothing of the earlier confirmations and reports the same
        // transaction ids. The game can recognize them only by what it has saved.
        UsePaymentStore(new() { PurchasesReportedOnConnect = [FirstPackOrder, SecondPackOrder] });
        game.Start().RunFor(2);
        Assert.Equal(ShopTestGame.InitialGems + ShopTestGame.GemsInSmallestPack + GemsInSecondPack, game.User.Gem);
        // A purchase that was granted at an earlier start must not show its popup again either.
        Assert.Equal("none", game.PopupName);
    }

    [Fact]
    public void PurchaseIsReportedAndShownEvenIfAnEventReceiverThrows()
    {
        using var game = new ShopTestGame(developer: true).StartAtLevel(5);
        var reports = new RecordedBusEvents<AnalyticsEvents.PurchaseFinished>();
        // The receiver throws as soon as the purchase is announced as finished, which happens
        // before the popup is shown.
        using var receiver = new ThrowingEventReceiver<PurchaseEvents.PurchaseFinished>();
        game.ExpectedErrorText = "a test";
        game.TapEach("GemPanel/Pill", SmallestGemPackButton);
        game.ConfirmPurchase();
        game.WaitForPopup(nameof(PurchaseCompletePopup));
        Assert.Equal(ShopTestGame.SmallestGemPackId, Assert.Single(reports).PackageID);
        // The exception must not leave the purchase marked as running.
        Assert.False(IAPController.Instance!.PurchaseProcess.IsPurchaseInProgress(ShopTestGame.SmallestGemPackId));
    }

    [Theory]
    [InlineData(typeof(AnalyticsEvents.BoosterReceived))]
    [InlineData(typeof(AnalyticsEvents.RewardAddedToRewardsArea))]
    [InlineData(typeof(PlayerDataEvents.CurrencyChanged))]
    public void PackageIsGrantedOnceEvenIfAnEventReceiverThrowsWhileItIsGranted(Type eventType)
    {
        const string BundleWithPinkChest = "daily_v1_t3_2";
        using var game = new ShopTestGame();
        // The first start has no purchases, so the boosters can be counted before the bundle is
        // granted.
        var storeWithoutPurchases = new ScriptedPaymentStore();
        UsePaymentStore(storeWithoutPurchases);
        game.StartAtLevel(5, gems: 0);
        // This store reports the same transaction at both of the following starts.
        var store = new ScriptedPaymentStore { PurchasesReportedOnConnect = [new(BundleWithPinkChest, "t1")] };
        int boostersBefore = game.User.Boosters[0].BoosterCount;
        for (int start = 1; start <= 2; start++)
        {
            // The store is exchanged while the game is down, so the next start connects to the one
            // that reports the bundle.
            game.SimulateCrash();
            UsePaymentStore(store);
            // Logged errors would fail the test.
            game.FrameCompleted = game.LoggedErrors.Clear;
            game.Start();
            // The event type is known only at run time, so the generic receiver is created by
            // reflection. It is registered just for the two seconds in which the bundle is
            // granted, and the checks run without it.
            using (var receiver = (IDisposable)Activator.CreateInstance(typeof(ThrowingEventReceiver<>).MakeGenericType(eventType))!)
                game.RunFor(2);
            const int GemsInBundle = 210,
                BoostersInBundle = 2,
                EnergyInBundle = 300,
                EnergyBefore = 100;
            // The player starts without gems, so the amount equals the bundle's gems. A second
            // grant would make it 420.
            Assert.Equal(GemsInBundle, game.User.Gem);
            Assert.Equal(EnergyBefore + EnergyInBundle, game.User.Energy);
            Assert.Equal(boostersBefore + BoostersInBundle, game.User.Boosters[0].BoosterCount);
            Assert.Equal(1, game.CountItemsInRewardsArea(new(ItemSetIDs.PinkChest, 1)));
            // The purchase is confirmed at each start, but granted only once.
            Assert.Equal(start, store.ConfirmedOrders.Count);
        }
    }

    [Fact]
    public void BundleGrantsItsContentsAndUpdatesTheCounters()
    {
        const int Gems = 7,
            Energy = 30;
        using var game = new ShopTestGame(developer: true).StartAtLevel(5);
        // The package is added to the loaded catalogue after the start, and as its last entry it
        // is found below by the index from the end.
        ShopTestGame.PackageCatalogue.Packages.Add(
            new ShopTieredPackage
            {
                ID = 900,
                SerializedAndroidPackageID = "mixed",
                Name = "key_bundle_1",
                GemAmount = Gems,
                EnergyAmount = Energy,
                BoosterCountById = [0, 2, 1, 0, 9],
                BundleItemsExtra =
                [
                    new()
                    {
                        SetID = MakeupSetId,
                        LevelID = 3,
                        Amount = 2,
                    },
                    new()
                    {
                        SetID = HairSetId,
                        LevelID = 4,
                        Amount = 1,
                    },
                ],
            }
        );
        // ConvertAll copies the counts, so they stay the same when the boosters change.
        var boostersBefore = game.User.Boosters.ConvertAll(booster => booster.BoosterCount);
        PurchaseButton.StartPurchase(ShopTestGame.PackageCatalogue.Packages[^1]);
        game.ConfirmPurchase();
        game.WaitForPopup(nameof(PurchaseCompletePopup));
        // The rewards are expected in the order gems, energy, two boosters of one kind, one of
        // another, two items and one item.
        var shownRewards = PopupManager.FindActivePopup<PurchaseCompletePopup>()!.PackageView.RewardsParent!;
        // Single boosters and items have no number.
        Assert.Equal(
            [$"{Gems}", $"{Energy}", "x2", "", "x2", ""],
            shownRewards.GetComponentsInChildren<RewardView>().Select(reward => reward.AmountText.Text)
        );
        game.TapEach("ContinueButton");

        // The result has four entries because the player has four kinds of boosters. The fifth
        // count in the package, 9, belongs to none of them, so it must be neither shown nor
        // granted.
        Assert.Equal([0, 2, 1, 0], game.User.Boosters.Zip(boostersBefore, (booster, count) => booster.BoosterCount - count));
        // Items go to the rewards area and not straight to the board.
        Assert.Equal(2, game.CountItemsInRewardsArea(new(MakeupSetId, 3)));
        Assert.Equal(1, game.CountItemsInRewardsArea(new(HairSetId, 4)));
        Assert.Equal(ShopTestGame.InitialGems + Gems, game.DisplayedGems);
        const int StartEnergy = 100;
        Assert.Equal(StartEnergy + Energy, game.User.Energy);
        // The counter in the top bar has to follow the player's energy, 100 and 30 making 130.
        Assert.Equal($"{StartEnergy + Energy}", TopBarController.CurrentTopBar!.EnergyText.Text);
    }

    [Fact]
    public void RestoredBundleRemovesAdsButGrantsNoGemsAgain()
    {
        using var game = new ShopTestGame();
        // The store lists the bundle as owned but reports no new order for it.
        UsePaymentStore(new() { OwnedProductIds = ["no_ads_bundle"] });
        // The store reports the bundle at each start.
        game.Start().RunFor(1);
        AssertOnlyAdsHaveEnded();

        // The player can also restore the bundle in the settings.
        game.User.NoAds = false;
        PopupManager.Open<SettingsPopup>(popup => popup.Initialize());
        game.RunFor(1);
        // Ads are enabled again before this, so the second check can succeed only through the
        // button.
        game.TapEach("RestorePurchaseButton");
        game.RunFor(1);
        AssertOnlyAdsHaveEnded();

        // Used after both ways of restoring. The gems must stay at their first amount, since a
        // restored bundle gives back what lasts and not what is spent, and no popup may be open.
        void AssertOnlyAdsHaveEnded()
        {
            Assert.True(game.User.NoAds);
            Assert.Equal(ShopTestGame.InitialGems, game.User.Gem);
            Assert.Equal("none", game.PopupName);
        }
    }

    [Fact]
    public void BuyingAndRestoringShowAMessageWhenTheDeviceIsOffline()
    {
        using var game = new ShopTestGame();
        UsePaymentStore(new());
        game.Start().RunFor(1);
        // The device goes offline after the start, so the store is already connected and the
        // message comes from the tap.
        Device.IsOnline = false;
        PopupManager.Open<SettingsPopup>(popup => popup.Initialize());
        game.RunFor(1);
        // The tap runs inside the recorder, because the message is a reaction that may be gone
        // again afterwards.
        Assert.Contains(
            Localizer.GetText("key_no_internet"),
            GameReactionRecorder.PerformActionAndGetReactions(game, () => game.Tap("RestorePurchaseButton"))
        );
        game.PressEscape();
        game.TapEach("ShopButton", "GemsTab");
        Assert.Contains(
            Localizer.GetText("key_no_internet"),
            GameReactionRecorder.PerformActionAndGetReactions(game, () => game.Tap(SmallestGemPackButton))
        );
        // The purchase must end with the message, without a loading or failure popup over the
        // shop.
        Assert.Equal(nameof(ShopPopup), game.PopupName);
    }

    /// <summary>
    /// The store's list of owned products stays empty here, so the rejection alone has to be enough
    /// proof that the player owns the product.
    /// </summary>
    [Fact]
    public void RejectedRepeatedPurchaseOfNoAdsStillRemovesAds() =>
        AssertEffectOfRejectedRepeatedPurchase(product: "no_ads", otherOwnedProducts: [], removesAds: true);

    /// <summary>After the rejection, the game asks the store for all owned products.</summary>
    [Fact]
    public void RejectedRepeatedPurchaseOfGemsRemovesAdsIfThePlayerAlsoOwnsANoAdsProduct() =>
        AssertEffectOfRejectedRepeatedPurchase(
            product: ShopTestGame.SmallestGemPackId,
            otherOwnedProducts: ["no_ads_bundle"],
            removesAds: true
        );

    /// <summary>
    /// The counterpart to the test above: a rejected gem pack says nothing about ads, and the store
    /// lists no other product that would remove them.
    /// </summary>
    [Fact]
    public void RejectedRepeatedPurchaseOfGemsDoesNotRemoveAds() =>
        AssertEffectOfRejectedRepeatedPurchase(product: ShopTestGame.SmallestGemPackId, otherOwnedProducts: [], removesAds: false);

    /// <summary>
    /// Reports a rejected repeated purchase and checks whether it removes ads. The gems must stay
    /// unchanged in each case, because a rejected purchase is not paid again.
    /// </summary>
    private static void AssertEffectOfRejectedRepeatedPurchase(string product, List<string> otherOwnedProducts, bool removesAds)
    {
        using var game = new ShopTestGame();
        var store = UsePaymentStore(new());
        game.Start().RunFor(1);
        // The products are added after the start. Otherwise the game would have restored them
        // while starting, and the rejection would have no visible effect.
        store.OwnedProductIds!.AddRange(otherOwnedProducts);
        // No purchase was started in the game, so the failure arrives unasked, and the popup still
        // has to appear.
        store.ReportFailure(product, PurchaseFailureReason.DuplicateTransaction);
        game.WaitForPopup(nameof(PurchaseFailPopup));
        Assert.Equal(removesAds, game.User.NoAds);
        Assert.Equal(ShopTestGame.InitialGems, game.User.Gem);
    }

    [Fact]
    public void ProductUnknownToTheStoreCannotBeBought()
    {
        using var game = new ShopTestGame();
        // Refusing every request means that the store never returns a product.
        var store = UsePaymentStore(new() { ShouldRefuseNthProductRequest = _ => true });
        game.Start();
        PurchaseButton.StartPurchase(ShopTestGame.PackageCatalogue.FindPackageByProductId(ShopTestGame.SmallestGemPackId)!);
        game.WaitForPopup(nameof(PurchaseFailPopup));
        // A number is set when a purchase reaches the store, so null shows that the game stopped
        // before that.
        Assert.Null(store.LastPendingPurchaseNumber);
        Assert.False(IAPController.Instance!.PurchaseProcess.IsPurchaseInProgress(ShopTestGame.SmallestGemPackId));
    }

    /// <summary>No season is running when the payment arrives.</summary>
    [Fact]
    public void MessageAboutASeasonPassThatIsKeptForTheNextSeasonIsShownOnce()
    {
        using var game = new ShopTestGame();
        var store = UsePaymentStore(new());
        game.Start();
        store.ReportPurchase("season_gold_pass", "t1");
        game.WaitForPopup(nameof(PurchaseFailPopup));
        Assert.Equal(
            Localizer.GetText("key_purchase_waits_description"),
            PopupManager.FindActivePopup<PurchaseFailPopup>()!.DescriptionText.Text
        );
        game.TapEach("ContinueButton");
        // Ten seconds leave time for a second message, which must not come.
        game.RunFor(10);
        Assert.Equal("none", game.PopupName);
        // The order is confirmed although no season is running, because the pass is saved as owed
        // to the player.
        Assert.Single(store.ConfirmedOrders);
        // After the restart the message must not be repeated, and the owed pass must still be
        // there exactly once.
        game.Restart();
        game.RunFor(10);
        Assert.Equal("none", game.PopupName);
        Assert.Single(game.User.SeasonPassEntity.OwedPasses);
    }

    /// <summary>On this device, the safe is empty, or the treasure is not available.</summary>
    [Theory]
    [InlineData("safe_1")]
    [InlineData("endless_1")]
    public void PurchaseWithUnknownContentsIsNotConfirmed(string product)
    {
        using var game = new ShopTestGame();
        var store = UsePaymentStore(new());
        game.Start();
        // The number belongs to no pending purchase on this device, so the contents cannot be
        // taken from the save, and the package itself has none to offer either.
        store.ReportPurchase(product, "t1", "number from another device");
        game.RunFor(5);
        Assert.Equal("none", game.PopupName);
        // A confirmation would settle an order for which the player has received nothing.
        Assert.Empty(store.ConfirmedOrders);
        Assert.False(game.GameRoot.PlayerSave.Meta.HasAnyPurchase());
    }

    /// <summary>The store did not receive the first confirmation.</summary>
    [Fact]
    public void GrantedSeasonPassThatIsReportedAgainIsConfirmedWithoutAPopup()
    {
        const string GrantedTransaction = "t1";
        using var game = new ShopTestGame();
        var store = UsePaymentStore(new());
        game.Start();
        // The ledger entry stands for a grant in the past, so the order below counts as already
        // granted.
        IAPController.Instance!.PurchaseLedger.TryMarkTransactionAsGranted(GrantedTransaction);
        store.ReportPurchase("season_gold_pass", GrantedTransaction);
        game.RunFor(8);
        Assert.Equal("none", game.PopupName);
        // The order has to be confirmed again although nothing is granted, or the store would
        // still regard it as open.
        Assert.Single(store.ConfirmedOrders);
    }

    /// <summary>While another save is about to replace the current one, changes are not saved.</summary>
    [Fact]
    public void PurchaseDuringTheReplacementOfASaveIsGrantedInTheNewSave()
    {
        using var game = new ShopTestGame();
        var store = UsePaymentStore(new());
        game.Start();
        // From here on a grant would change the game in memory but would not reach the save.
        QueuedSaveWriter.Instance!.IsSavingDisabled = true;
        store.ReportPurchase(ShopTestGame.SmallestGemPackId, "t1");
        game.RunFor(2);
        // The restart loads the save from before the purchase.
        game.GameRoot.GameRestart.RestartApp();
        game.WaitUntilIdle();
        game.RunFor(2);
        // Exactly one pack must be there after the restart. A grant before it would have been lost
        // with the old state.
        Assert.Equal(ShopTestGame.InitialGems + ShopTestGame.GemsInSmallestPack, game.User.Gem);
        // One confirmation in total shows that the order was not also confirmed during the
        // replacement.
        Assert.Single(store.ConfirmedOrders);
    }

    [Fact]
    public void NoAdsIconOpensAnOffer()
    {
        using var game = new ShopTestGame(developer: true).StartAtLevel(9);
        var icon = GoHomeAndShowNoAdsIcon(game);
        icon.Button!.Click();
        game.WaitForPopup(nameof(PackageOfferPopup));
    }

    [Fact]
    public void NoAdsIconDisappearsWhenAdsAreDisabled()
    {
        using var game = new ShopTestGame(developer: true).StartAtLevel(9);
        var icon = GoHomeAndShowNoAdsIcon(game);
        // The icon has to be visible first, or its absence at the end would prove nothing.
        Assert.True(icon.IsVisible());
        game.User.DisableAds();
        game.RunFor(0.5f);
        Assert.False(icon.IsVisible());
    }

    /// <summary>The icon appears after the first interstitial.</summary>
    private static NoAdsHomeIcon GoHomeAndShowNoAdsIcon(ShopTestGame game)
    {
        game.GoHomeAndCloseAllPopups();
        // The event is raised by hand, so no ad has to be shown. It comes after the way home, when
        // the home screen can react to it.
        EventBus<HomeScreenEvents.FirstInterstitialShown>.Raise(new());
        return BoardSceneController.Instance!.HomeScreenService!.HomeUIController.Icons.FindHomeIcon<NoAdsHomeIcon>()!;
    }

    [Fact]
    public void NoAdsProductWithAnOlderIdStillRemovesAds()
    {
        const string OlderId = "no_ads_of_old";
        using var game = new ShopTestGame();
        UsePaymentStore(new() { OwnedProductIds = [OlderId] });
        // The game is started step by step here, because the catalogue has to be changed in the
        // middle of the start.
        GameBoot.StartGame();
        // The catalogue is loaded before the game asks the store which products the player owns.
        game.RunUntil(() => IAPController.Instance != null);
        // The older id is known to the catalogue only through this list, while the store reports
        // nothing but that id.
        ShopTestGame.PackageCatalogue.GetShopNoAdsPackage()!.NonConsumableAndroidIDList = [OlderId];
        game.RunUntil(() => game.AcceptsInput);
        game.RunFor(1);
        Assert.True(game.User.NoAds);
    }

    /// <summary>
    /// One request can contain at most 50 products, so 121 products need three batches. The second batch fails three times, and the last
    /// one once.
    /// </summary>
    [Fact]
    public void ProductsAreFetchedInBatchesWithRetriesAfterGrowingPauses()
    {
        // The batches add up to 121. Three batches of 40 would leave one product over, which the
        // last batch takes.
        const int FirstBatch = 40,
            SecondBatch = 40,
            LastBatch = 41;
        using var game = new ShopTestGame();
        // Requests 1, 5 and 7 succeed. Requests 2, 3 and 4 are the failures of the second batch,
        // and request 6 is the one of the last batch.
        var store = UsePaymentStore(new() { ShouldRefuseNthProductRequest = attempt => attempt is 2 or 3 or 4 or 6 });
        var fetchedBatches = new RecordedBusEvents<HomeScreenEvents.PaymentStoreConnected>();
        GameBoot.StartGame();
        game.RunUntil(() => IAPController.Instance != null);
        // The catalogue has to be full before the first request, since the batches are formed from
        // its products.
        FillCatalogue(productCount: FirstBatch + SecondBatch + LastBatch);
        // The pauses add up to 9 seconds, so the limit of 30 leaves enough room. Each fetched
        // batch raises one event.
        game.RunUntil(() => fetchedBatches.Count == 3, 30);

        // A failed batch is requested again with the same products before the next one begins. The
        // pauses after the failures are 0.6, 1.2, 2.4 and 4.8 seconds, so the success of request 5
        // does not set the pause back to 0.6.
        int[] firstRequests = [FirstBatch],
            secondRequests = [SecondBatch, SecondBatch, SecondBatch, SecondBatch],
            lastRequests = [LastBatch, LastBatch];
        Assert.Equal([.. firstRequests, .. secondRequests, .. lastRequests], store.ProductRequests.Select(fetch => fetch.Count));
        // The next batch follows a success at once. Each failure doubles the pause.
        Assert.Equal(
            [0, 0.6, 1.2, 2.4, 0, 4.8],
            store.ProductRequests.Zip(store.ProductRequests.Skip(1), (a, b) => Math.Round(b.Time - a.Time, 1))
        );

        // Adds gem packages until the catalogue has the wanted size, counting those already in it.
        // The ids follow the growing count, so no two added packages share one.
        static void FillCatalogue(int productCount)
        {
            var packages = ShopTestGame.PackageCatalogue.Packages;
            while (packages.Count < productCount)
                packages.Add(new ShopGemPackage { ID = 1000 + packages.Count, SerializedAndroidPackageID = $"p{packages.Count}" });
        }
    }

    [Fact]
    public void OpenShopShowsThePricesOfTheStoreAsSoonAsItIsConnected()
    {
        const string PriceOfStore = "2,29 €";
        using var game = new ShopTestGame();
        // The first connection fails, so the shop opens without prices from the store.
        var store = UsePaymentStore(new() { ConnectResponse = Task.FromResult(false) });
        game.Start();
        ShopPopup.Open(new(IsOpenedByPlayer: true));
        game.RunFor(2);
        Assert.DoesNotContain(PriceOfStore, ReadPrices());

        // The shop stays open while the store becomes reachable, and the game has to try again by
        // itself.
        store.ConnectResponse = Task.FromResult(true);
        var connections = new RecordedBusEvents<HomeScreenEvents.PaymentStoreConnected>();
        // The limit of 30 seconds allows for the pause before the next attempt.
        game.RunUntil(() => connections.Count > 0, 30);
        // One distinct price over all active buttons means that none of them still shows its old
        // text.
        Assert.Equal([PriceOfStore], ReadPrices().Distinct());

        static IEnumerable<string> ReadPrices() =>
            Node
                .Root.GetComponentsInChildren<PurchaseButton>(activeOnly: true)
                .Select(button => button.Node.GetComponentInChildren<Label>()!.Text);
    }

    [Fact]
    public void ProductHasItsLastKnownPriceOrItsListPriceWithoutTheStore()
    {
        const string ListPrice = "$1.99",
            PriceOfStore = "2,29 €";
        using var game = new ShopTestGame();
        // The three starts share one data folder, so each builds on the save of the one before:
        // first no price is known, then the store sends one, and at last the saved price has to
        // replace the missing answer.
        Assert.Equal(ListPrice, StartAndReadPrice(storeReturnsPrices: false));
        game.Close();
        Assert.Equal(PriceOfStore, StartAndReadPrice(storeReturnsPrices: true));
        game.Close();
        Assert.Equal(PriceOfStore, StartAndReadPrice(storeReturnsPrices: false));

        // Starts the game with a store that either answers all product requests or refuses them
        // all. The game has to be closed before the next call.
        string StartAndReadPrice(bool storeReturnsPrices)
        {
            UsePaymentStore(new() { ShouldRefuseNthProductRequest = _ => !storeReturnsPrices });
            game.Start();
            return ShopTestGame.PackageCatalogue.FindPackageByProductId(ShopTestGame.SmallestGemPackId)!.GetPriceText();
        }
    }

    [Fact]
    public void PurchaseLedgerKeepsTheLatestPriceOfAProduct()
    {
        var ledger = new PurchaseLedgerEntity();
        ledger.TrySavePriceInLocalCurrency(new(ShopTestGame.SmallestGemPackId, "1,99 €"));
        // The second price replaces the first one of the same product.
        ledger.TrySavePriceInLocalCurrency(new(ShopTestGame.SmallestGemPackId, "2,29 €"));
        Assert.Equal("2,29 €", ledger.FindPriceInLocalCurrency(ShopTestGame.SmallestGemPackId));
    }

    [Fact]
    public void PurchaseLedgerRejectsATransactionWithoutAnId() => Assert.False(new PurchaseLedgerEntity().TryMarkTransactionAsGranted(""));

    [Fact]
    public void PurchaseLedgerKeepsTheNewestTwoHundredTransactions()
    {
        const int MaxTransactions = 200;
        const string OldestTransaction = "t1",
            SecondOldestTransaction = "t2";
        var ledger = new PurchaseLedgerEntity();
        // This marks 201 transactions, one more than the ledger keeps, so t1 is dropped and t2 to
        // t201 remain.
        for (int number = 1; number <= MaxTransactions + 1; number++)
            Assert.True(ledger.TryMarkTransactionAsGranted($"t{number}"));
        Assert.False(ledger.IsTransactionGranted(OldestTransaction));
        // A transaction that is still known cannot be marked again. The result false therefore
        // shows that t2 was kept and that just one entry was dropped.
        Assert.False(ledger.TryMarkTransactionAsGranted(SecondOldestTransaction));
    }

    /// <summary>
    /// Makes the game use the given store. It has to be called before the start that should use it.
    /// The factory returns the same object each time, so the test can give it orders and read its
    /// records while the game runs.
    /// </summary>
    private static ScriptedPaymentStore UsePaymentStore(ScriptedPaymentStore store)
    {
        PlatformServices.Current.PaymentStoreFactory = () => store;
        return store;
    }

    /// <summary>
    /// Throws at each event of one type, to show that a failing receiver does not stop a purchase.
    /// It listens from its creation until it is disposed.
    /// </summary>
    private sealed class ThrowingEventReceiver<T> : IEventReceiver<T>, IDisposable
        where T : struct, IBusEvent
    {
        public ThrowingEventReceiver() => EventBus<T>.Register(this);

        /// <summary>
        /// The bus is shared by the whole process, so a receiver that stayed registered would also
        /// throw in later tests.
        /// </summary>
        public void Dispose() => EventBus<T>.Unregister(this);

        /// <summary>
        /// Tests that allow this error look for the same text in ExpectedErrorText, so both have to
        /// be changed together.
        /// </summary>
        public void OnEvent(T e) => throw new InvalidOperationException("a test");
    }
}
