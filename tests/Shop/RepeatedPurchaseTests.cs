/*
 * Plays purchases whose payments arrive late, repeatedly or out of order, and checks what the
 * player owns and which orders the game confirms. A test starts the game with chosen features,
 * presses a price with StartPurchase, and then lets the scripted store report a failure or a
 * payment. The number of the pending purchase links a payment to the press that caused it.
 * RestartLater closes the game, shifts its clock and starts it again with the same store object,
 * so unconfirmed orders outlive a restart. Expected amounts are the amounts owned before plus the
 * contents kept in the pending purchase.
 */
using Tests.StartupTests;

namespace Tests.ShopTests;

/// <summary>The player buys a package again after a seeming failure, and then several payments arrive.</summary>
public sealed class RepeatedPurchaseTests : IDisposable
{
    /// <summary>
    /// These are doubles because RestartLater takes fractional seconds. A month counts as 30 days,
    /// which is 2,592,000 seconds.
    /// </summary>
    private const double SecondsPerHour = 3600,
        SecondsPerDay = 24 * SecondsPerHour,
        SecondsPerMonth = 30 * SecondsPerDay;

    /// <summary>Free gifts follow each paid step of the endless treasure.</summary>
    private const int FirstPaidTreasureStep = 3,
        SecondPaidTreasureStep = 6,
        ThirdPaidTreasureStep = 9;

    /// <summary>
    /// xUnit creates a new instance of this class for each test case, so game and store start fresh
    /// for every row of data.
    /// </summary>
    private readonly ShopTestGame _game = new();
    /// <summary>
    /// Handed to the game again at each restart, so its lists of confirmed and unconfirmed orders
    /// cover the whole test.
    /// </summary>
    private readonly ScriptedPaymentStore _store = new();

    public void Dispose() => _game.Dispose();

    /// <summary>
    /// All three purchases are open at once before the first payment arrives. The third is paid a
    /// month later in a restarted game, so the grant can't depend on what the running game
    /// remembers.
    /// </summary>
    [Theory]
    [InlineData("triple_treat")]
    [InlineData("double_treat")]
    [InlineData("endless_1")]
    [InlineData("safe_1")]
    public void PackageThatWasPaidThreeTimesIsGrantedThreeTimes(string product)
    {
        StartWithFeatures("EndlessTreasure", "Safe", "SpecialOffers");
        MakeAllPackagesAvailable();
        // An empty package counts no items, so the item part starts at 0. The comparison at the
        // end therefore holds only if the player had won none of the package's items before.
        var ownedBefore = GetOwnedAmounts(new());
        // The elements are evaluated from left to right, so each entry belongs to its own press
        // and has its own number.
        List<PendingPurchase> purchases = [StartPurchaseThatSeemsToFail(), StartPurchaseThatSeemsToFail(), StartPurchaseThatSeemsToFail()];

        ReportPayment("t1", purchases[0]);
        ReportPayment("t2", purchases[1]);
        // Orders that were confirmed are gone from the store's unconfirmed list, so this restart
        // does not report t1 and t2 again if the game has confirmed them.
        RestartLater(SecondsPerMonth);
        ReportPayment("t3", purchases[2]);

        _game.GoHomeAndCloseAllPopups();
        // Distinct makes this a count of different orders, so confirming one order twice can't
        // stand in for a missing one.
        Assert.Equal(3, _store.ConfirmedOrders.Distinct().Count());
        // Adds the contents of each purchase in turn, starting from the amounts owned before. If a
        // package holds 5 gems, the expected gems rise by 15.
        var expected = purchases.Select(purchase => purchase.ContentsAndFreeGifts).Aggregate(ownedBefore, AddPackageContents);
        // The items of the first purchase select which won items are counted, which relies on the
        // other two containing the same kinds.
        Assert.Equal(expected, GetOwnedAmounts(purchases[0].ContentsAndFreeGifts));

        void MakeAllPackagesAvailable()
        {
            GemSafeCheats.FillSafe(70);
            OpenFirstPaidTreasureStep();
            // Matches triple_treat and double_treat, the two products here that are shown through
            // the offer cheat.
            if (product.EndsWith("treat"))
                _game.CallCheat("ShowOffer", $"offer={product}");
            _game.CloseAllPopups();
        }

        PendingPurchase StartPurchaseThatSeemsToFail()
        {
            var purchase = StartPurchase(product);
            // The failure names only the product. The returned purchase keeps the number that the
            // later payment refers to.
            _store.ReportFailure(product, PurchaseFailureReason.Unknown);
            _game.CloseAllPopups();
            return purchase;
        }

        void ReportPayment(string transaction, PendingPurchase purchase)
        {
            _store.ReportPurchase(product, transaction, purchase.Number);
            // Gives the game three seconds to handle the payment before its popups are closed.
            _game.RunFor(3);
            _game.CloseAllPopups();
        }
    }

    /// <param name="isOldSave">Saves of older versions don't contain which step was bought last.</param>
    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void LatePaymentOfAnEarlierTreasureStepKeepsTheGiftsOfALaterStep(bool isOldSave)
    {
        StartWithFeatures("EndlessTreasure");
        // The index is set directly, so the steps before the paid one need not be played.
        _game.User.EndlessTreasureIndex = FirstPaidTreasureStep;
        // The purchase seems to fail, but its payment arrives at the end of the test.
        var latePurchase = StartPurchase("endless_1");
        _store.ReportFailure("endless_1", PurchaseFailureReason.Unknown);

        // Meanwhile the player buys the next paid step and does not claim its gifts.
        _game.User.EndlessTreasureIndex = SecondPaidTreasureStep;
        // The argument is evaluated first, so the purchase is already pending when the store
        // reports its payment.
        _store.ReportPurchase("endless_2", "t1", StartPurchase("endless_2").Number);
        _game.CloseAllPopups();
        // Read after the payment of step 6, when its gifts are the next steps. The late payment
        // must leave exactly these in place.
        var unclaimedGifts = DescribeNextTreasureSteps();
        if (isOldSave)
        {
            // Clears the record of the last bought step. The restart then makes the game work from
            // a save without it.
            _game.User.EndlessTreasureBought = 0;
            Restart();
        }

        // The payment for step 3 arrives while the treasure already stands at the gifts of step 6.
        // Moving back to the gifts of step 3 would change the ids compared below.
        _store.ReportPurchase("endless_1", "t2", latePurchase.Number);
        _game.CloseAllPopups();
        // Shows that the saved state is right too, not only the one in memory.
        Restart();
        Assert.Equal(2, _store.ConfirmedOrders.Count);
        Assert.Equal(unclaimedGifts, DescribeNextTreasureSteps());
    }

    /// <param name="product">The product of the paid step at the position.</param>
    /// <param name="isOldSave">Saves of older versions contain only the position, not the gifts.</param>
    [Theory]
    [InlineData("endless_2", SecondPaidTreasureStep, false)]
    [InlineData("endless_3", ThirdPaidTreasureStep, false)]
    [InlineData("endless_3", ThirdPaidTreasureStep, true)]
    public void GiftsOfABoughtTreasureStepStayIfAnUpdateRemovesTheStep(string product, int position, bool isOldSave)
    {
        StartWithFeatures("EndlessTreasure");
        BuyStep("endless_1", FirstPaidTreasureStep);
        // Clears the gifts of the first step, so that only those of the tested step are open when
        // the catalogue changes.
        ClaimGifts();
        BuyStep(product, position);
        var unclaimedGifts = DescribeNextTreasureSteps();
        // Leaves the position as the only hint to the gifts, which the game must then work out
        // although the step's product is gone.
        if (isOldSave)
            _game.User.EndlessTreasureGifts = null;

        using var content = new ContentFolderCopy();
        RemoveProductFromCatalogue();
        // The new start reads the changed catalogue. The assertion after it makes sure that the
        // product is really missing, or the test would prove nothing.
        Restart();
        Assert.Null(ShopTestGame.PackageCatalogue.FindPackageByProductId(product));
        Assert.Equal(unclaimedGifts, DescribeNextTreasureSteps());

        void BuyStep(string productOfStep, int positionOfStep)
        {
            _game.User.EndlessTreasureIndex = positionOfStep;
            // The product id doubles as the transaction id, which gives the two purchases of a
            // test different transactions.
            _store.ReportPurchase(productOfStep, transaction: productOfStep, StartPurchase(productOfStep).Number);
            _game.RunFor(3);
            _game.CloseAllPopups();
        }

        static void ClaimGifts()
        {
            // Stops at the next step that has a price. Current is read anew in each round and must
            // not become null, so a paid step has to follow the gifts.
            while (EndlessTreasureHandler.Current!.IsCurrentStepFree())
                EndlessTreasureHandler.Current.ClaimRewardsOfFreeStep();
        }

        void RemoveProductFromCatalogue()
        {
            var catalogue = Newtonsoft.Json.Linq.JObject.Parse(Assets.ReadText(ShopCatalogueReader.FileName));
            // The matches are copied to a list first, because removing entries while the query
            // still runs over them would disturb it.
            catalogue.SelectTokens($"Packages[?(@.Product == '{product}')]").ToList().ForEach(line => line.Remove());
            content.WriteFile(ShopCatalogueReader.FileName, $"{catalogue}");
        }
    }

    [Fact]
    public void GiftsOfABoughtTreasureStepAreGrantedEvenIfTheClockWasWrongWhenItsPeriodEnded()
    {
        StartWithFeatures("EndlessTreasure");
        // Must come before the purchase, so that the bought step belongs to the treasure that uses
        // the other index.
        StartNextTreasurePeriod();
        // The next treasure saves its position separately.
        _game.User.EndlessTreasureFashionIndex = FirstPaidTreasureStep;
        var purchase = StartPurchase("endless_1");
        var ownedBefore = GetOwnedAmounts(purchase.ContentsAndFreeGifts);
        _store.ReportPurchase("endless_1", "t1", purchase.Number);
        _game.RunFor(3);
        _game.CloseAllPopups();

        // The clock is set back to a time before the treasure's period, and corrected after it.
        RestartLater(-1 * SecondsPerDay);
        // The shifts add up: the clock stands one day before the purchase, then 8 days after it,
        // and after the last restart 18 days after it.
        RestartLater(9 * SecondsPerDay);
        // A later start must not grant the gifts again.
        RestartLater(10 * SecondsPerDay);
        _game.GoHomeAndCloseAllPopups();
        // The amounts must match exactly, so both missing gifts and gifts granted twice would
        // fail.
        Assert.Equal(AddPackageContents(ownedBefore, purchase.ContentsAndFreeGifts), GetOwnedAmounts(purchase.ContentsAndFreeGifts));

        void StartNextTreasurePeriod()
        {
            // The difference is in milliseconds and the shift in seconds. With 7,200,000 ms left,
            // the clock moves by 7200 + 3600 = 10,800 seconds, an hour into the next period.
            var secondsToNextPeriod = (EndlessTreasureHandler.Current!.TrailEndTimeMs - DateUtils.GetCurrentUnixMilliseconds()) / 1000;
            RestartLater(secondsToNextPeriod + SecondsPerHour);
        }
    }

    /// <summary>An update has removed the product or switched off its feature.</summary>
    [Theory]
    [InlineData("starter_pack")]
    [InlineData("endless_1")]
    public void PaidPackageIsGrantedEvenIfItIsNoLongerSold(string product)
    {
        StartWithFeatures("EndlessTreasure");
        OpenFirstPaidTreasureStep();
        var purchase = StartPurchase(product);
        var ownedBefore = GetOwnedAmounts(purchase.ContentsAndFreeGifts);
        _store.ReportFailure(product, PurchaseFailureReason.NotPaidYet);
        // Must follow StartPurchase, which looks the product up in the catalogue and needs to find
        // it.
        SwitchOffEndlessTreasureAndRemoveStarterPack();

        _store.ReportPurchase(product, "t1", purchase.Number);
        _game.WaitForPopup(nameof(PurchaseCompletePopup));
        Assert.Equal(AddPackageContents(ownedBefore, purchase.ContentsAndFreeGifts), GetOwnedAmounts(purchase.ContentsAndFreeGifts));
        Assert.Single(_store.ConfirmedOrders);
        // The recorded price must equal the one kept in the pending purchase, even though the
        // catalogue may no longer know the product.
        Assert.Equal(purchase.PriceCent, _game.GameRoot.PlayerSave.Meta.FindLatestPurchase()!.PriceCent);

        void SwitchOffEndlessTreasureAndRemoveStarterPack()
        {
            const string AnotherFeature = "Safe";
            // The list now names only another feature, so the endless treasure is off once the
            // game has restarted.
            AppSettings.SettingOverridesByName[FeatureList.EnabledFeaturesSettingName] = AnotherFeature;
            Restart();
            // Follows the restart because it changes only the catalogue in memory, which a later
            // start could load again.
            ShopTestGame.PackageCatalogue.Packages.RemoveAll(package => package.SerializedAndroidPackageID == "starter_pack");
        }
    }

    [Theory]
    [InlineData("season_gold_pass", false)]
    [InlineData("season_super_pass", true)]
    public void SecondSeasonPassIsUsedForTheNextSeason(string product, bool isSuperPass)
    {
        // Uses the season's own game. The shared one is not started in this test, only its store
        // is used.
        using var season = new SeasonPassTests.SeasonTestGame();
        season.RestartLater(0, _store);
        PayForPass("t1", expectedPopup: nameof(SeasonPassPurchaseSuccessPopup));
        // This popup says that the second pass is kept for the next season.
        PayForPass("t2", expectedPopup: nameof(PurchaseFailPopup));
        Assert.Equal(2, _store.ConfirmedOrders.Count);

        // Goes 100 seconds past the end of the season, and a further day passes with the next
        // restart. By then the stored pass must have been used.
        season.RestartLater(SeasonPassTests.SeasonTestGame.SecondsUntilSeasonEnd + 100, _store);
        season.Game.CloseAllPopups();
        season.RestartLater(SecondsPerDay, _store);
        Assert.Equal(nameof(SeasonPassPurchaseSuccessPopup), season.Game.PopupName);
        const int NextSeasonId = 16;
        var nextSeason = season.User.SeasonPassEntity.FindSavedSeason(NextSeasonId)!;
        Assert.True(nextSeason.IsPaid);
        Assert.Equal(isSuperPass, nextSeason.IsPaidSuper);

        void PayForPass(string transaction, string expectedPopup)
        {
            var ordersBefore = _store.ConfirmedOrders.Count;
            _store.ReportPurchase(product, transaction);
            // Waits for exactly one more confirmed order, so the popup checked below belongs to
            // this payment.
            season.Game.RunUntil(() => _store.ConfirmedOrders.Count == ordersBefore + 1);
            season.WaitUntilRewardsHaveLanded();
            Assert.Equal(expectedPopup, season.Game.PopupName);
            season.Game.CloseAllPopups();
        }
    }

    /// <summary>The treasure alternates between two trails, each with its own index.</summary>
    private void OpenFirstPaidTreasureStep() =>
        _game.User.EndlessTreasureIndex = _game.User.EndlessTreasureFashionIndex = FirstPaidTreasureStep;

    /// <summary>
    /// Joins the ids of the current step and the one after it. The treasure must be active and have
    /// both steps, or this throws.
    /// </summary>
    private static string DescribeNextTreasureSteps() =>
        string.Join(' ', Enumerable.Range(0, 2).Select(ahead => EndlessTreasureHandler.Current!.GetUpcomingStep(ahead)!.Id));

    /// <summary>
    /// Boosters and items are summed over their kinds, as in GetOwnedAmounts, so both sides of a
    /// comparison count alike.
    /// </summary>
    private static (int, int, int, int) AddPackageContents(
        (int Gems, int Energy, int Boosters, int Items) amounts,
        PackageContents contents
    ) =>
        (
            amounts.Gems + contents.Gems,
            amounts.Energy + contents.Energy,
            amounts.Boosters + contents.Boosters.Sum(booster => booster.Amount),
            amounts.Items + contents.Items.Sum(item => item.Amount)
        );

    /// <param name="package">Only its items are counted among the won items.</param>
    private (int Gems, int Energy, int Boosters, int Items) GetOwnedAmounts(PackageContents package) =>
        (
            _game.User.Gem,
            _game.User.Energy,
            _game.User.Boosters.Sum(booster => booster.BoosterCount),
            package.Items.Sum(item => _game.CountItemsInRewardsArea(new(item.SetID, item.LevelID)))
        );

    /// <summary>
    /// The first start does not use the scripted store yet. The restart at the end connects it, so
    /// a test must come through here before it starts a purchase.
    /// </summary>
    private void StartWithFeatures(params string[] features)
    {
        HeadlessGame.EnableGameFeatures(features);
        _game.StartAtLevel(14);
        _game.User.Energy = 1000;
        Restart();
    }

    private void Restart() => RestartLater(0);

    /// <summary>
    /// The clock and the store factory are set while the game is closed, so that the new start sees
    /// the new time and connects to the scripted store.
    /// </summary>
    private void RestartLater(double secondsLater)
    {
        _game.Close();
        _game.ShiftClock(secondsLater);
        PlatformServices.Current.PaymentStoreFactory = () => _store;
        _game.Start();
        _game.CloseAllPopups();
    }

    /// <summary>
    /// Presses the price and waits until the store has received a new pending number. The newest
    /// pending purchase is then the last in the save's list. The product must be in the catalogue.
    /// </summary>
    private PendingPurchase StartPurchase(string product)
    {
        var numberBefore = _store.LastPendingPurchaseNumber;
        PurchaseButton.StartPurchase(ShopTestGame.PackageCatalogue.FindPackageByProductId(product)!);
        _game.RunUntil(() => _store.LastPendingPurchaseNumber != numberBefore);
        return _game.GameRoot.PlayerSave.GetPopupOffersEntity().PendingPurchases[^1];
    }
}
