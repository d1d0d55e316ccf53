/*
 * Checks that purchases survive a payment store that answers late, wrongly or not at all. Tests
 * configure the scripted _store, and StartWithPaymentStore then starts the game with it.
 * StartPurchaseAndGetItsNumber opens a purchase and returns the number under which the store knows
 * it. The test then plays the store's part with ReportFailure and ReportPurchase, waits for the
 * popup that follows, and compares gems, confirmed orders or texts. Because payments are matched
 * by number, a test must keep the number of a purchase it wants paid later.
 */
using Tests.StartupTests;
using static Tests.ItemCodes;

namespace Tests.ShopTests;

/// <summary>Payment stores can lose responses, report payments late or throw exceptions.</summary>
public sealed class UnreliablePaymentStoreTests : IDisposable
{
    private readonly ShopTestGame _game = new();
    /// <summary>
    /// Not readonly, because some tests put a differently configured store here. They must do so
    /// before StartWithPaymentStore, which binds the game to the object that is here at that
    /// moment.
    /// </summary>
    private ScriptedPaymentStore _store = new();

    /// <summary>
    /// Runs after the field initializer has created _game but before a test starts it, so the
    /// features are already on at the first start.
    /// </summary>
    public UnreliablePaymentStoreTests() => HeadlessGame.EnableGameFeatures("EndlessTreasure", "Safe", "SpecialOffers");

    public void Dispose() => _game.Dispose();

    /// <param name="laterCanceledPurchases">The save keeps only the latest pending purchases, and drops canceled ones first.</param>
    [Theory]
    [InlineData("safe_1", PurchaseFailureReason.Unknown, 30)]
    [InlineData("safe_1", PurchaseFailureReason.NotPaidYet, 30)]
    [InlineData("safe_1", PurchaseFailureReason.UserCancelled, 3)]
    [InlineData("endless_1", PurchaseFailureReason.Unknown, 30)]
    [InlineData("double_treat", PurchaseFailureReason.NotPaidYet, 30)]
    public void LatePaymentGrantsWhatTheOfferContainedWhenItWasTapped(
        string product,
        PurchaseFailureReason firstResponse,
        int laterCanceledPurchases
    )
    {
        const int GemsInSafe = 70;
        StartWithPaymentStore();
        _game.User.PiggyBankEntity.PiggyBankTotalGemCount = GemsInSafe;
        // Computed before the purchase starts and before EmptySafeAndEndAllOffers changes the safe
        // and the offers, so it is the amount promised at the time of the tap.
        int expectedGems = _game.User.Gem + ShopTestGame.PackageCatalogue.FindPackageByProductId(product)!.Contents.Gems;
        // The number is kept because the canceled purchases that follow replace the store's last
        // pending number.
        var purchaseNumber = StartPurchaseAndFail(product, firstResponse);
        // With 30 canceled purchases the tested one survives only if canceled ones are dropped
        // first. In the UserCancelled case the tested purchase counts as canceled itself, so only
        // 3 newer ones follow it.
        for (int purchase = 0; purchase < laterCanceledPurchases; purchase++)
            StartPurchaseAndFail(ShopTestGame.SmallestGemPackId, PurchaseFailureReason.UserCancelled);
        EmptySafeAndEndAllOffers();

        _store.ReportPurchase(product, "t1", purchaseNumber);
        _game.WaitForPopup(nameof(PurchaseCompletePopup));
        Assert.Equal(expectedGems, _game.User.Gem);
        // Of up to 31 purchases only one was paid, so only one order may be confirmed.
        Assert.Single(_store.ConfirmedOrders);

        string StartPurchaseAndFail(string productToBuy, PurchaseFailureReason response)
        {
            var number = StartPurchaseAndGetItsNumber(productToBuy);
            _store.ReportFailure(productToBuy, response);
            _game.WaitForPopup(nameof(PurchaseFailPopup));
            // Closes the failure popup, so that the next call waits for its own popup and not for
            // the one left from this purchase.
            _game.PressEscape();
            return number;
        }

        void EmptySafeAndEndAllOffers()
        {
            GemSafeHandler.SavedGemSafe.ResetToEmpty();
            foreach (var offer in SpecialOfferHandler.Current!.Schedule.Offers.SpecialOffers)
                offer.Active = false;
            const int OneDay = 24 * 3600;
            // Moves the clock by 9 × 86,400 = 777,600 seconds, so that offers limited by time also
            // end, not only those switched off above. The second that follows lets the game react.
            _game.ShiftClock(9 * OneDay);
            _game.RunFor(1);
        }
    }

    [Fact]
    public void AGemSafeThatWasPaidTwiceIsGrantedTwiceAndTheNextSafeKeepsItsGems()
    {
        StartWithPaymentStore();
        const int GemsInSafe = 70,
            GemsInNextSafe = 90;
        GemSafeCheats.FillSafe(GemsInSafe);
        int gemsBefore = _game.User.Gem;

        // The first purchase seems to fail.
        var firstPurchase = StartPurchaseAndGetItsNumber("safe_1");
        _store.ReportFailure("safe_1", PurchaseFailureReason.Unknown);
        _game.WaitForPopup(nameof(PurchaseFailPopup));
        _game.PressEscape();
        // Started while the first purchase is still unpaid. The two numbers differ, because the
        // helper waits until the store's number changes.
        var secondPurchase = StartPurchaseAndGetItsNumber("safe_1");
        // The second purchase is paid first, so payments arrive in the reverse order of the taps.
        _store.ReportPurchase("safe_1", "t2", secondPurchase);
        _game.WaitForPopup(nameof(PurchaseCompletePopup));
        _game.PressEscape();

        // The next safe already has gems when the first payment arrives.
        GemSafeCheats.FillSafe(GemsInNextSafe);
        _store.ReportPurchase("safe_1", "t1", firstPurchase);
        _game.WaitForPopup(nameof(PurchaseCompletePopup));
        // Both payments grant the 70 gems the safe held when they were started, 140 in total.
        // Granting the content at the time of payment would give 70 + 90 = 160 and empty the next
        // safe.
        Assert.Equal(gemsBefore + 2 * GemsInSafe, _game.User.Gem);
        Assert.Equal(GemsInNextSafe, GemSafeHandler.SavedGemSafe.PiggyBankTotalGemCount);
    }

    /// <summary>The store does not report that the player has closed its payment page.</summary>
    /// <param name="pressesEscape">True if the player stops waiting with Escape; false with the cancel button.</param>
    /// <param name="lateFailure">Reported after the player has stopped waiting, and before the payment arrives after all.</param>
    [Theory]
    [InlineData(false, PurchaseFailureReason.UserCancelled)]
    [InlineData(true, PurchaseFailureReason.NotPaidYet)]
    public void PlayerCanStopWaitingForTheStoreAndStillGetsALatePayment(bool pressesEscape, PurchaseFailureReason lateFailure)
    {
        StartWithPaymentStore();
        int gemsBefore = _game.User.Gem;
        var purchaseNumber = StartPurchaseAndGetItsNumber(ShopTestGame.SmallestGemPackId);
        AssertEscapeIsIgnoredAtFirst();
        const int SecondsUntilPlayerCanStopWaiting = 10;
        // Together with the 2 seconds of AssertEscapeIsIgnoredAtFirst the player has now waited 12
        // seconds, and both ways out must work.
        _game.RunFor(SecondsUntilPlayerCanStopWaiting);
        if (pressesEscape)
            _game.PressKey(Key.Escape);
        else
            _game.Tap("ShopLoadingPopup/CancelButton");
        _game.WaitForPopup(nameof(PurchaseFailPopup));
        // The store has received the purchase and may still report a payment, so the text must say
        // that it is pending, not that it was canceled.
        Assert.Equal(
            LocalizedTexts.Get("key_purchase_pending_description"),
            PopupManager.FindActivePopup<PurchaseFailPopup>()!.DescriptionText.Text
        );
        _game.PressEscape();

        // A late failure opens no second popup.
        _store.ReportFailure(ShopTestGame.SmallestGemPackId, lateFailure);
        _game.RunFor(2);
        Assert.Equal("none", _game.PopupName);
        // Uses the number from before the player stopped waiting: neither giving up nor the late
        // failure may make the game forget the purchase.
        _store.ReportPurchase(ShopTestGame.SmallestGemPackId, "t1", purchaseNumber);
        _game.WaitForPopup(nameof(PurchaseCompletePopup));
        Assert.Equal(gemsBefore + ShopTestGame.GemsInSmallestPack, _game.User.Gem);

        void AssertEscapeIsIgnoredAtFirst()
        {
            _game.PressKey(Key.Escape);
            _game.RunFor(2);
            Assert.Equal(nameof(ShopLoadingPopup), _game.PopupName);
        }
    }

    /// <summary>The game restarts its scene, but must keep its store object, because only this object reports the payment.</summary>
    [Fact]
    public void APendingPaymentStillArrivesAfterHoursInTheBackground()
    {
        // Records each store the factory creates, so that the test can notice a second one.
        List<ScriptedPaymentStore> createdStores = [];
        _game.StartAtLevel(14);
        // The factory has to be replaced while the game is closed, so that the next start takes
        // its store from it.
        _game.Close();
        PlatformServices.Current.PaymentStoreFactory = () =>
        {
            createdStores.Add(new());
            return createdStores[^1];
        };
        _game.Start();
        _game.WaitUntilIdle();
        int gemsBefore = _game.User.Gem;
        PurchaseButton.StartPurchase(ShopTestGame.PackageCatalogue.FindPackageByProductId(ShopTestGame.SmallestGemPackId)!);
        _game.RunUntil(() => createdStores[0].LastPendingPurchaseNumber != null);
        createdStores[0].ReportFailure(ShopTestGame.SmallestGemPackId, PurchaseFailureReason.NotPaidYet);
        _game.WaitForPopup(nameof(PurchaseFailPopup));
        const int SixHours = 6 * 3600;
        _game.MinimizeWindowFor(SixHours);
        // Removes the failure popup and whatever the return from the background has opened, before
        // the test waits for the popup of the payment.
        _game.CloseAllPopups();
        createdStores[0].ReportPurchase(ShopTestGame.SmallestGemPackId, "t1", createdStores[0].LastPendingPurchaseNumber);
        _game.WaitForPopup(nameof(PurchaseCompletePopup));
        Assert.Equal(gemsBefore + ShopTestGame.GemsInSmallestPack, _game.User.Gem);
        // A second store would mean that the game had let go of the first, the only one that
        // reports this payment.
        Assert.Single(createdStores);
    }

    [Fact]
    public void MessageAboutAPendingPaymentDisappearsWhenThePaymentArrives()
    {
        StartWithPaymentStore();
        var purchaseNumber = StartPurchaseAndGetItsNumber(ShopTestGame.SmallestGemPackId);
        _store.ReportFailure(ShopTestGame.SmallestGemPackId, PurchaseFailureReason.NotPaidYet);
        _game.WaitForPopup(nameof(PurchaseFailPopup));
        // Reported while the failure popup is still open; unlike in other tests, Escape is not
        // pressed first.
        _store.ReportPurchase(ShopTestGame.SmallestGemPackId, "t1", purchaseNumber);
        _game.WaitForPopup(nameof(PurchaseCompletePopup));
        _game.PressEscape();
        // One Escape closed the purchase popup. If the message about the pending payment were
        // still open beneath it, its name would appear here.
        Assert.Equal("none", _game.PopupName);
    }

    [Fact]
    public void PurchaseThatWasCanceledBeforeItReachedTheStoreIsNotStarted()
    {
        // Without products from the start, a purchase must first request its product.
        _store = new() { ShouldRefuseNthProductRequest = _ => true };
        StartWithPaymentStore();
        // Keeps the product request unanswered until the test calls SetResult, so the player can
        // cancel in between.
        var products = new TaskCompletionSource<List<StoreProduct>?>();
        _store.ProductsResponse = products.Task;
        // Called directly, because StartPurchaseAndGetItsNumber would wait for a number that this
        // purchase must never get.
        PurchaseButton.StartPurchase(ShopTestGame.PackageCatalogue.FindPackageByProductId(ShopTestGame.SmallestGemPackId)!);
        // The popup can be closed only after some seconds.
        _game.RunFor(12);
        _game.PressKey(Key.Escape);
        _game.WaitForPopup(nameof(PurchaseFailPopup));
        // Here nothing has been sent to the store, so the text says canceled, whereas a purchase
        // the store already knows is shown as pending.
        Assert.Equal(LocalizedTexts.Get("key_purchasecanceled"), PopupManager.FindActivePopup<PurchaseFailPopup>()!.DescriptionText.Text);
        // The response arrives after the player has canceled.
        products.SetResult([new(ShopTestGame.SmallestGemPackId, "2,29 €")]);
        _game.RunFor(2);
        Assert.Null(_store.LastPendingPurchaseNumber);
    }

    /// <param name="isThrownByTask">True if the store returns a failed task; false if the call itself throws.</param>
    /// <param name="isTimeout">True if the exception is that of a timeout.</param>
    [Theory]
    [InlineData(false, false)]
    [InlineData(true, false)]
    [InlineData(true, true)]
    public void GameConnectsAgainAfterAnExceptionOfTheStore(bool isThrownByTask, bool isTimeout)
    {
        var storeException = CreatePaymentStoreException(isTimeout);
        _store = new()
        {
            ExceptionToThrow = storeException,
            ThrowsAsynchronously = isThrownByTask,
            PurchasesReportedOnConnect = [new(ShopTestGame.SmallestGemPackId, "t1")],
            OwnedProductIds = ["no_ads"],
        };
        // Set before the start, because the error already occurs while the game connects.
        _game.ExpectedErrorText = storeException.Message;
        StartWithPaymentStore();
        // Shows that the connection has really failed: no products were requested, so the checks
        // below can only pass through a second attempt.
        Assert.Empty(_store.ProductRequests);

        const int SecondsUntilNextConnection = 6;
        _store.ExceptionToThrow = null;
        _game.RunFor(SecondsUntilNextConnection);
        Assert.Equal("2,29 €", ShopTestGame.PackageCatalogue.FindPackageByProductId(ShopTestGame.SmallestGemPackId)!.GetPriceText());
        Assert.True(_game.User.NoAds);
        // Distinct allows the same order to be confirmed more than once; what matters is that no
        // other order appears.
        Assert.Single(_store.ConfirmedOrders.Distinct());
    }

    /// <param name="isThrownByTask">True if the store returns a failed task; false if the call itself throws.</param>
    /// <param name="isTimeout">True if the exception is that of a timeout.</param>
    [Theory]
    [InlineData(false, false)]
    [InlineData(true, false)]
    [InlineData(true, true)]
    public void RestoringPurchasesShowsWhetherItHasWorked(bool isThrownByTask, bool isTimeout)
    {
        var storeException = CreatePaymentStoreException(isTimeout);
        _game.ExpectedErrorText = storeException.Message;
        // Has no exception yet, so the game connects normally and only the restoring fails later.
        _store = new() { ThrowsAsynchronously = isThrownByTask };
        StartWithPaymentStore();

        AssertRestoringShows("key_default_error", storeException, ownedProducts: []);
        // Null instead of a list is an error too.
        AssertRestoringShows("key_default_error", thrownException: null, ownedProducts: null);
        // An empty list is a success: a player who owns nothing still gets the message that
        // restoring has worked.
        AssertRestoringShows("key_purchases_restored", thrownException: null, ownedProducts: []);

        void AssertRestoringShows(string textKey, Exception? thrownException, List<string>? ownedProducts)
        {
            (_store.ExceptionToThrow, _store.OwnedProductIds) = (thrownException, ownedProducts);
            // Records what the game shows during the action, so a short message is found even if
            // it has gone by the end of the second.
            var shown = GameReactionRecorder.PerformActionAndGetReactions(_game, () =>
            {
                IAPController.Instance!.RestorePurchases();
                _game.RunFor(1);
            });
            Assert.Contains(LocalizedTexts.Get(textKey), shown);
        }
    }

    [Fact]
    public void ShopAndEnergyPopupOpenEvenIfTheStoreCannotBeCreated()
    {
        StartWithMissingPaymentStoreLibrary();
        _game.TapEach("ShopButton");
        Assert.Equal(nameof(ShopPopup), _game.PopupName);
        _game.PressEscape();
        _game.TapEach("EnergyPanel");
        Assert.Equal(nameof(EnergyPopup), _game.PopupName);
    }

    [Fact]
    public void PurchasesWorkAsSoonAsTheStoreCanBeCreated()
    {
        StartWithMissingPaymentStoreLibrary();
        // The library is not missing any more.
        _store.ExceptionToThrow = null;
        const int SecondsUntilNextAttempt = 6;
        _game.RunFor(SecondsUntilNextAttempt);
        _game.TapEach("ShopButton", "GemsTab");
        // A plain Tap, because the next step waits for the store to receive the purchase and not
        // for an idle game.
        _game.Tap("GemTile/PurchaseButton");
        _game.RunUntil(() => _store.LastPendingPurchaseNumber != null);
        _store.ReportPurchase(ShopTestGame.SmallestGemPackId, "t1", _store.LastPendingPurchaseNumber);
        _game.WaitForPopup(nameof(PurchaseCompletePopup));
        Assert.Single(_store.ConfirmedOrders);
    }

    private void StartWithMissingPaymentStoreLibrary()
    {
        // Must match the message of the exception below, since this is the error the game is
        // expected to report.
        _game.ExpectedErrorText = "library is missing";
        _store.ExceptionToThrow = new DllNotFoundException("library is missing");
        StartWithPaymentStore();
    }

    [Fact]
    public void BubbleCountdownPausesDuringAPurchase()
    {
        StartWithPaymentStore();
        _game.PutItem($"{MakeupLevel3} bubbled", 3, 5);
        const int ThirtySeconds = 30_000;
        // The end is an absolute time in milliseconds, 30,000 from now, so a pause has to move it
        // and not merely stop a counter.
        _game.FindItem(3, 5)!.Entity.BubbleFinishAtTick = DateUtils.GetCurrentUnixMilliseconds() + ThirtySeconds;
        var purchaseNumber = StartPurchaseAndGetItsNumber(ShopTestGame.SmallestGemPackId);
        // Twice the bubble's time: without the pause it would have burst long before the payment.
        _game.RunFor(60);
        _store.ReportPurchase(ShopTestGame.SmallestGemPackId, "t1", purchaseNumber);
        _game.WaitForPopup(nameof(PurchaseCompletePopup));
        _game.PressEscape();
        // The bubble's 30 seconds did not run during the purchase.
        _game.RunFor(20);
        // Also fails if the item is gone, because null is not true. Only 20 of the 30 seconds have
        // been used.
        Assert.True(_game.FindItem(3, 5)?.Entity.IsBubbled);
        _game.RunFor(12);
        // After 20 + 12 = 32 seconds the bubble is over. The check accepts both an item without a
        // bubble and an empty cell, where the result is null.
        Assert.NotEqual(true, _game.FindItem(3, 5)?.Entity.IsBubbled);
    }

    /// <summary>
    /// A real store knows only the ids of the catalogue, so the default build settings and balance values must not change them.
    /// </summary>
    [Fact]
    public void PackagesKeepTheProductIdsOfTheCatalogue()
    {
        StartWithPaymentStore();
        // Compares what the game would send to the store with the id stored in the catalogue, for
        // every package.
        Assert.All(ShopTestGame.PackageCatalogue.Packages, package =>
            Assert.Equal(package.SerializedAndroidPackageID, package.GetProductId())
        );
    }

    /// <summary>Developer mode alone opens the panel only where gems cost no real money.</summary>
    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void CheatPanelOpensWithARealStoreOnlyOnRegisteredTestDevices(bool isTestDevice)
    {
        // The shared _game is created without developer rights, so this test needs a game of its
        // own.
        using var game = new HeadlessGame(isDeveloper: true);
        PlatformServices.Current.PaymentStoreFactory = () => _store;
        game.Start();
        if (isTestDevice)
            Installation.SavedData!.SaveTesterStatus(true);
        game.PressKey(Key.F2);
        game.RunFor(0.2f);
        // The same key press must open the panel on a test device and leave it closed elsewhere,
        // although developer mode is on in both cases.
        Assert.Equal(isTestDevice, DebugPanelController.Instance!.Panel.Node.IsActiveInTree);
    }

    [Fact]
    public void DeveloperModeGivesNoTesterRightsWithARealStoreEvenAfterTheGameHasRestarted()
    {
        using var game = new HeadlessGame(isDeveloper: true);
        PlatformServices.Current.PaymentStoreFactory = () => _store;
        game.Start();
        // Checks a second pass through startup, where tester rights could be granted even if the
        // first start had not done so.
        game.GameRoot.GameRestart.RestartApp();
        game.RunUntilIdle();
        Assert.False(Installation.IsTester());
    }

    /// <summary>
    /// TaskCanceledException is what .NET's HttpClient throws on a timeout. It derives from
    /// OperationCanceledException, so code that ignores cancellations would overlook it;
    /// IOException stands for ordinary failures.
    /// </summary>
    private static Exception CreatePaymentStoreException(bool isTimeout) =>
        isTimeout ? new TaskCanceledException() : new IOException("no connection");

    /// <summary>
    /// The first start creates a save at level 14 with the introduction popups skipped. The game is
    /// then closed, because the factory must be in place before the start that is to use it. The
    /// method group is bound to the current _store object, so assigning another object to the field
    /// afterwards has no effect on the running game; changing the object's properties does.
    /// </summary>
    private void StartWithPaymentStore()
    {
        _game.StartAtLevel(14);
        _game.Close();
        PlatformServices.Current.PaymentStoreFactory = _store.GetPaymentStoreOrThrow;
        _game.Start();
        _game.WaitUntilIdle();
    }

    /// <returns>The number of the pending purchase.</returns>
    private string StartPurchaseAndGetItsNumber(string product)
    {
        // Remembered so that the wait below ends at a new number and not at that of an earlier
        // purchase. It is null before the first purchase.
        var numberBefore = _store.LastPendingPurchaseNumber;
        PurchaseButton.StartPurchase(ShopTestGame.PackageCatalogue.FindPackageByProductId(product)!);
        _game.RunUntil(() => _store.LastPendingPurchaseNumber != numberBefore);
        return _store.LastPendingPurchaseNumber!;
    }
}
