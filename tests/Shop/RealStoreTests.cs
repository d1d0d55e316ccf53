/*
 * Plays purchases against a scripted store whose answers each test gives by hand, so that
 * failures, late payments and breakdowns come in a chosen order. Most tests call Open to start the
 * game with that store, then Press to begin a purchase and keep its slip. Fail or Report then
 * delivers the store's answer, and the popup, the gem total and the confirmed payments show how
 * the game took it. A slip kept from an earlier press lets a payment arrive long after its
 * purchase seemed over.
 */
namespace Tests.ShopTests;

/// <summary>A store behind a network: answers are lost, pages are closed, and money takes its time.</summary>
public sealed class RealStoreTests : IDisposable
{
    private readonly ShopGame _game = new();
    /// <summary>
    /// A test that needs a differently scripted store must replace this before Open, which hands
    /// the current instance to the game.
    /// </summary>
    private ScriptedStore _store = new();

    public RealStoreTests() => HeadlessEngine.EnableFeatures("EndlessTreasure", "Safe", "SpecialOffers");

    public void Dispose() => _game.Dispose();

    /// <summary>
    /// The last number is how many cancelled gem purchases follow before the payment arrives: 3
    /// after her own cancellation, 30 after the other answers.
    /// </summary>
    [Theory]
    [InlineData("safe_1", PurchaseFailureReason.Unknown, 30)]
    [InlineData("safe_1", PurchaseFailureReason.NotPaidYet, 30)]
    [InlineData("safe_1", PurchaseFailureReason.UserCancelled, 3)]
    [InlineData("endless_1", PurchaseFailureReason.Unknown, 30)]
    [InlineData("double_treat", PurchaseFailureReason.NotPaidYet, 30)]
    public void WhatWasNotPaidAtFirstIsWhatWasPromisedWhenItIs(string product, PurchaseFailureReason answer, int cancelledSince)
    {
        Open();
        _game.User.PiggyBankEntity.PiggyBankTotalGemCount = 70;
        // Taken before the press, while the safe holds 70 and the offers are still active, because
        // this is the promise that the late payment has to keep.
        int gems = _game.User.Gem + ShopGame.Catalogue.FindPackageByProductId(product)!.Contents.Gems;
        var slip = Press(product);
        _store.Fail(product, answer);
        _game.WaitFor(nameof(PurchaseFailPopup));
        _game.Escape();
        for (int press = 0; press < cancelledSince; press++)
        {
            Press("gems_1");
            _store.Fail("gems_1", PurchaseFailureReason.UserCancelled);
            _game.WaitFor(nameof(PurchaseFailPopup));
            _game.Escape();
        }
        // By then nothing stands where it stood.
        SafeHandler.PlayerSafe.EmptySafe();
        // With the safe emptied, the offers off and nine days gone, the reward can no longer be
        // worked out from the current state.
        foreach (var offer in MasterController.Instance.SpecialOffersConfig!.SpecialOffers)
            offer.Active = false;
        _game.ShiftClock(9 * 24 * 3600);
        _game.RunFor(1);
        // The slip of the first press ties the payment to that purchase and not to the cancelled
        // ones made since.
        _store.Report(product, "t1", slip);
        _game.WaitFor(nameof(PurchaseCompletePopup));
        Assert.Equal((gems, 1), (_game.User.Gem, _store.Confirmed.Count));
    }

    /// <summary>She has tried again, and both payments arrive.</summary>
    [Fact]
    public void ASafeThatWasSoldTwiceIsPaidTwiceAndTakesNothingFromTheNext()
    {
        Open();
        SafeCheats.FillSafe(70);
        int gems = _game.User.Gem;
        var first = Press("safe_1");
        _store.Fail("safe_1", PurchaseFailureReason.Unknown);
        _game.WaitFor(nameof(PurchaseFailPopup));
        _game.Escape();
        // The argument is evaluated first, so this presses again and pays the second purchase at
        // once, while the first is still open.
        _store.Report("safe_1", "t2", Press("safe_1"));
        _game.WaitFor(nameof(PurchaseCompletePopup));
        _game.Escape();
        SafeCheats.FillSafe(90);
        _store.Report("safe_1", "t1", first);
        _game.WaitFor(nameof(PurchaseCompletePopup));
        // Each payment brings the 70 gems the safe held when it was pressed, 140 together, and the
        // 90 collected since stay in the safe.
        Assert.Equal((gems + 140, 90), (_game.User.Gem, SafeHandler.PlayerSafe.PiggyBankTotalGemCount));
    }

    /// <summary>She has closed the page on which she was to pay.</summary>
    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void WhoeverWaitsInVainPlaysOnAndGetsWhatIsPaidLater(bool byKey)
    {
        Open();
        int gems = _game.User.Gem;
        var slip = Press("gems_1");
        // Too early to leave: two seconds later the loading popup must still be there. Only after
        // ten more does the key or the button end the wait.
        _game.PressKey(Key.Escape);
        _game.RunFor(2);
        Assert.Equal(nameof(ShopLoadingPopup), _game.PopupName);
        _game.RunFor(10);
        if (byKey)
            _game.PressKey(Key.Escape);
        else
            _game.Tap("ShopLoadingPopup/CancelButton");
        _game.WaitFor(nameof(PurchaseFailPopup));
        Assert.Equal(
            LocalizedTexts.Get("key_purchase_pending_description"),
            PopupManager.FindActivePopup<PurchaseFailPopup>()!.Description.Text
        );
        _game.Escape();

        // She has been told.
        _store.Fail("gems_1", byKey ? PurchaseFailureReason.NotPaidYet : PurchaseFailureReason.UserCancelled);
        _game.RunFor(2);
        // The late failure must not open a second popup, yet the slip stays good for the payment
        // that follows.
        Assert.Equal("none", _game.PopupName);
        _store.Report("gems_1", "t1", slip);
        _game.WaitFor(nameof(PurchaseCompletePopup));
        Assert.Equal(gems + 80, _game.User.Gem);
    }

    /// <summary>Whoever comes back after hours plays on in a new game, and a transfer takes as long.</summary>
    [Fact]
    public void OneStoreIsHeardForTheWholeRun()
    {
        // Collects each store the factory makes, so the count at the end shows whether the new
        // game after the long break asked for another.
        List<ScriptedStore> made = [];
        _game.At(14);
        _game.Close();
        IAPController.PlatformStoreFactory = () =>
        {
            made.Add(new());
            return made[^1];
        };
        _game.Start();
        _game.Settle();
        int gems = _game.User.Gem;
        PurchaseButton.StartPurchase(ShopGame.Catalogue.FindPackageByProductId("gems_1")!);
        // The purchase reaches the store some time after the call, so the slip has to be awaited
        // before the store can answer.
        _game.RunUntil(() => made[0].Slip != null);
        made[0].Fail("gems_1", PurchaseFailureReason.NotPaidYet);
        _game.WaitFor(nameof(PurchaseFailPopup));
        _game.MinimizeFor(6 * 3600);
        _game.ListenFor(() => false);
        made[0].Report("gems_1", "t1", made[0].Slip);
        _game.WaitFor(nameof(PurchaseCompletePopup));
        Assert.Equal((gems + 80, 1), (_game.User.Gem, made.Count));
    }

    /// <summary>Nobody reads after the thanks that it is still to come.</summary>
    [Fact]
    public void WhatIsPaidWhileSheReadsThatItIsNotIsOnlyThankedFor()
    {
        Open();
        var slip = Press("gems_1");
        _store.Fail("gems_1", PurchaseFailureReason.NotPaidYet);
        _game.WaitFor(nameof(PurchaseFailPopup));
        _store.Report("gems_1", "t1", slip);
        _game.WaitFor(nameof(PurchaseCompletePopup));
        _game.Escape();
        // One Escape has to be enough: a failure popup left beneath the thanks would be named
        // here.
        Assert.Equal("none", _game.PopupName);
    }

    [Fact]
    public void WhoeverLeavesBeforeTheStoreWasAskedBuysNothing()
    {
        _store = new() { RefusesFetch = _ => true };
        Open();
        // Keeps the product request unanswered until the test completes it, which holds the
        // purchase back before the store is asked to sell.
        var products = new TaskCompletionSource<List<StoreProduct>?>();
        _store.Products = products.Task;
        PurchaseButton.StartPurchase(ShopGame.Catalogue.FindPackageByProductId("gems_1")!);
        _game.RunFor(12);
        _game.PressKey(Key.Escape);
        _game.WaitFor(nameof(PurchaseFailPopup));
        Assert.Equal(LocalizedTexts.Get("key_purchasecanceled"), PopupManager.FindActivePopup<PurchaseFailPopup>()!.Description.Text);
        // The products arrive after she has left. A slip now would mean that the abandoned
        // purchase had gone ahead.
        products.SetResult([new("gems_1", "2,29 €")]);
        _game.RunFor(2);
        Assert.Null(_store.Slip);
    }

    /// <summary>Whether it throws at once or its answer fails, and also if that is a request which has taken too long.</summary>
    [Theory]
    [InlineData(false, false)]
    [InlineData(true, false)]
    [InlineData(true, true)]
    public void AStoreThatBreaksDownIsAskedAgain(bool later, bool isTimeout)
    {
        // The cast gives both branches a common type; without it the conditional has none for var
        // to take.
        var breakdown = isTimeout ? new TaskCanceledException() : new IOException("cut") as Exception;
        _store = new()
        {
            Breakdown = breakdown,
            BreaksLater = later,
            PaidEarlier = [new("gems_1", "t1")],
            Owned = ["no_ads"],
        };
        _game.ExpectedErrorText = breakdown.Message;
        Open();
        Assert.Empty(_store.Fetches);
        _store.Breakdown = null;
        // Long enough for the game to try again by itself, now that the store works.
        _game.RunFor(6);
        Assert.Equal("2,29 €", ShopGame.Catalogue.FindPackageByProductId("gems_1")!.GetPriceText());
        // Distinct allows the same payment to be confirmed more than once, but it must be one
        // payment.
        Assert.Equal((true, 1), (_game.User.NoAds, _store.Confirmed.Distinct().Count()));

        // An exception and a null list both count as failure, while an empty list is a successful
        // restore that found nothing.
        foreach (
            var (failure, owned, text) in new (Exception?, List<string>?, string)[]
            {
                (breakdown, [], "key_default_error"),
                (null, null, "key_default_error"),
                (null, [], "key_purchases_restored"),
            }
        )
        {
            (_store.Breakdown, _store.Owned) = (failure, owned);
            Assert.Contains(LocalizedTexts.Get(text), Echo.Of(_game, () =>
                {
                    IAPController.Instance!.RestorePurchases();
                    _game.RunFor(1);
                }));
        }
    }

    /// <summary>As where its library is missing. She still gets to what costs no money.</summary>
    [Fact]
    public void AStoreThatCannotBeMadeClosesNothingElseAndSellsSecondsLater()
    {
        _game.ExpectedErrorText = "cut";
        _store.Breakdown = new DllNotFoundException("cut");
        Open();
        // Both popups have to open while the store still cannot be made.
        foreach (var (button, popup) in new[] { ("ShopButton", nameof(ShopPopup)), ("EnergyPanel", nameof(EnergyPopup)) })
        {
            _game.Click(button);
            Assert.Equal(popup, _game.PopupName);
            _game.Escape();
        }
        _store.Breakdown = null;
        _game.RunFor(6);
        _game.Click("ShopButton", "GemsTab");
        _game.Tap("GemTile/PurchaseButton");
        _game.RunUntil(() => _store.Slip != null);
        _store.Report("gems_1", "t1", _store.Slip);
        _game.WaitFor(nameof(PurchaseCompletePopup));
        Assert.Single(_store.Confirmed);
    }

    [Fact]
    public void ABubbleWaitsWhileShePaysElsewhere()
    {
        Open();
        _game.PutItem("11_3 bubbled", 3, 5);
        // Due in 30 seconds, but the 60 spent paying must not count. Afterwards 20 seconds leave
        // it bubbled, and 12 more make 32 and end it.
        _game.FindItem(3, 5)!.Entity.BubbleFinishAtTick = DateUtils.GetCurrentMilliseconds() + 30_000;
        var slip = Press("gems_1");
        _game.RunFor(60);
        _store.Report("gems_1", "t1", slip);
        _game.WaitFor(nameof(PurchaseCompletePopup));
        _game.Escape();
        _game.RunFor(20);
        Assert.True(_game.FindItem(3, 5)?.Entity.IsBubbled);
        _game.RunFor(12);
        // Passes if the item is gone as well as if it is there without its bubble.
        Assert.NotEqual(true, _game.FindItem(3, 5)?.Entity.IsBubbled);
    }

    /// <summary>Whoever sets up a real store reads the names there.</summary>
    [Fact]
    public void TheStoreIsAskedForTheProductsOfTheCatalogue()
    {
        Open();
        Assert.All(ShopGame.Catalogue.Packages, package => Assert.Equal(package.SerializedAndroidPackageID, package.GetProductId()));
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void WhereThingsCostMoneyOnlyAListedDeviceMayTest(bool isListed)
    {
        // Uses its own game with the developer flag set, to show that the flag alone does not open
        // the panel once a platform store is in place.
        using var game = new HeadlessGame(isDeveloper: true);
        IAPController.PlatformStoreFactory = () => _store;
        game.Start();
        if (isListed)
            ConfigClient.AnalyticsEntity!.SetIsTester(true);
        game.PressKey(Key.F2);
        game.RunFor(0.2f);
        Assert.Equal(isListed, DebugController.Instance!.Panel.Node.IsActiveInTree);
    }

    private void Open()
    {
        _game.At(14);
        _game.Close();
        // Must be set between Close and Start, so that the game starts with this store. The method
        // group binds to the instance held now; replacing the field later changes nothing.
        IAPController.PlatformStoreFactory = _store.Make;
        _game.Start();
        _game.Settle();
    }

    private string Press(string product)
    {
        var before = _store.Slip;
        PurchaseButton.StartPurchase(ShopGame.Catalogue.FindPackageByProductId(product)!);
        // Returns once the store holds a new slip, with the purchase still unanswered. This relies
        // on each purchase getting a slip different from the last; an equal one would never end
        // the wait successfully.
        _game.RunUntil(() => _store.Slip != before);
        return _store.Slip!;
    }
}
