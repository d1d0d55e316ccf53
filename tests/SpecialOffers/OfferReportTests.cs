/*
 * Checks what the game tells analytics about special offers. The first two tests drive a headless
 * game through offer popups and payments and record the PurchaseFinished events from the bus. The
 * middle group starts a game with the payment store enabled and reads the ReportedOffer of single
 * packages, without buying anything. The gift tests start no game: they build an offer config in
 * memory and compare the reason string that it returns.
 */
using Tests.StartupTests;

namespace Tests.SpecialOfferTests;

public sealed class OfferReportTests
{
    [Fact]
    public void APurchaseInTheShopDoesNotReportAnOfferWhosePaymentWasCanceledBefore()
    {
        using var game = new HeadlessGame(isDeveloper: true);
        HeadlessGame.EnableGameFeatures("SpecialOffers");
        game.StartAtLevel(9);
        game.GoHomeAndCloseAllPopups();
        // Recording begins before the canceled payment, so if the cancellation raised this event,
        // it would become reports[0] and fail the checks below.
        var reports = new RecordedBusEvents<AnalyticsEvents.PurchaseFinished>();
        CancelPaymentOfOffer();
        // Starts from the package config and not from an offer popup, so an offer in the report
        // could only be left over from the canceled payment.
        PurchaseButton.StartPurchase(IAPController.GetPackagesConfig().FindPackageByProductId("gems_1")!);
        game.ConfirmPurchase();
        game.RunUntil(() => reports.Count > 0);
        const string HomeScreen = "meta";
        Assert.Equal(HomeScreen, reports[0].Reason);
        Assert.Null(reports[0].Offer);

        // Waits for the PurchaseFailPopup at the end, so the game has dealt with the cancellation
        // before the next purchase starts.
        void CancelPaymentOfOffer()
        {
            game.CallCheat("ShowOffer", "offer=triple_treat");
            game.RunUntil(() => game.PopupName == nameof(SpecialOfferPopup) && game.AcceptsInput);
            game.RunFor(1);
            game.Tap("PackageViews/PurchaseButton");
            game.RunUntil(() => HeadlessEngine.FindVisibleNode("PaymentStoreDialog/LeaveButton") != null);
            game.RunFor(0.5f);
            game.Tap("PaymentStoreDialog/LeaveButton");
            game.RunUntil(() => game.PopupName == nameof(PurchaseFailPopup) && game.AcceptsInput);
        }
    }

    [Fact]
    public void APurchaseReportsThatTheOfferWasOpenedByItsIcon()
    {
        using var game = new HeadlessGame(isDeveloper: true);
        HeadlessGame.EnableGameFeatures("SpecialOffers");
        game.StartAtLevel(9);
        game.GoHomeAndCloseAllPopups();
        game.CallCheat("ShowOffer", "offer=triple_treat");
        game.RunUntil(() => game.PopupName == nameof(SpecialOfferPopup) && game.AcceptsInput);
        game.RunFor(1);
        // Closes the popup that the cheat opened. The purchase must come from a second opening, by
        // the icon, or the reason would describe the cheat.
        game.PressKey(Key.Escape);
        game.RunFor(2);
        TapOfferIcon();
        game.RunFor(1);
        var reports = new RecordedBusEvents<AnalyticsEvents.PurchaseFinished>();
        game.Tap("PackageViews/PurchaseButton");
        game.ConfirmPurchase();
        game.RunUntil(() => reports.Count > 0);
        const string OpenedByIconOnHomeScreen = "_click_meta_";
        Assert.Contains(OpenedByIconOnHomeScreen, reports[0].Reason);

        // Taps by position: the center of the icon's button is converted from world to screen
        // coordinates. Fails with a null reference if the home screen shows no offer icon.
        void TapOfferIcon() =>
            game.Tap(Camera.WorldToScreen(Node.Root.GetComponentInChildren<SpecialOfferHomeIcon>()!.Button!.Node.WorldRect.Center));
    }

    private const string ProductIdInMultiPriceOffer = "weekend_energy",
        ProductIdInSinglePriceOffer = "double_treat";

    [Fact]
    public void TheReportOfAPackageFromAnOfferWithSeveralPricesNamesThemAll()
    {
        using var game = StartWithPaymentStore();
        var offer = IAPController.GetPackagesConfig().FindPackageByProductId(ProductIdInMultiPriceOffer)!.ReportedOffer!;
        Assert.Equal("pickonebuyall1", offer.Type);
        // Matches {"1":"99","2":"199","3":"299","4":"399"} but not a price such as "1.99", because
        // only digits are allowed. The anchors also rule out a fifth price.
        const string PricesOfAllFourPackages = """^\{"1":"\d+","2":"\d+","3":"\d+","4":"\d+"\}$""";
        Assert.Matches(PricesOfAllFourPackages, offer.AllPrices);
    }

    [Fact]
    public void TheReportOfAPackageHasNoPriceListIfItsOfferHasOnePrice()
    {
        using var game = StartWithPaymentStore();
        var offer = IAPController.GetPackagesConfig().FindPackageByProductId(ProductIdInSinglePriceOffer)!.ReportedOffer!;
        Assert.Equal("1+1", offer.Type);
        Assert.Null(offer.AllPrices);
    }

    /// <summary>
    /// The searched text has no spaces and puts the coins directly before the gems, so it also pins
    /// down the order and the compact form of the JSON.
    /// </summary>
    [Theory]
    [InlineData(ProductIdInMultiPriceOffer)]
    [InlineData(ProductIdInSinglePriceOffer)]
    public void TheReportedContentsOfAPackageHaveAZeroForAMissingCurrencyAndNoNulls(string product)
    {
        using var game = StartWithPaymentStore();
        var offer = IAPController.GetPackagesConfig().FindPackageByProductId(product)!.ReportedOffer!;
        // Neither package contains coins.
        Assert.Contains("\"Coin\":0,\"Gem\":", offer.Content);
        Assert.DoesNotContain("null", offer.Content);
    }

    [Fact]
    public void TheReportOfAGemPackFromTheShopNamesNoOffer()
    {
        using var game = StartWithPaymentStore();
        Assert.Null(IAPController.GetPackagesConfig().FindPackageByProductId("gems_1")!.ReportedOffer);
    }

    /// <summary>
    /// Sets the features and the payment store before Start, so the game already starts with them.
    /// The caller owns the returned game and must dispose it.
    /// </summary>
    private static HeadlessGame StartWithPaymentStore()
    {
        var game = new HeadlessGame();
        HeadlessGame.EnableGameFeatures("SpecialOffers");
        HeadlessGame.SetPaymentStoreEnabled(true);
        game.Start();
        return game;
    }

    private const string OfferType = "TYPE",
        OfferFeatureName = "FEATURE",
        PaidPackageId = "paid-package",
        GiftPackageId = "gift-package";

    /// <summary>
    /// Counts from 1, as the reported reason does. The gift is therefore at index 3 - 1 = 2 of the
    /// package list.
    /// </summary>
    private const int GiftPositionInOffer = 3;

    /// <summary>
    /// Expects "purchase_paid-package_TYPE_FEATURE_3", with the position at the end.
    /// </summary>
    [Fact]
    public void TheReportOfAGiftNamesThePaidPackageIfThereIsOnlyOne() =>
        Assert.Equal(
            $"purchase_{PaidPackageId}_{OfferType}_{OfferFeatureName}_{GiftPositionInOffer}",
            GetReportedGiftReason(hasTwoPaidPackages: false)
        );

    /// <summary>
    /// Expects "purchase_gift-package_TYPE3_FEATURE": here the position follows the type without a
    /// separator.
    /// </summary>
    [Fact]
    public void TheReportOfAGiftNamesTheGiftItselfIfTheOfferHasTwoPaidPackages() =>
        Assert.Equal(
            $"purchase_{GiftPackageId}_{OfferType}{GiftPositionInOffer}_{OfferFeatureName}",
            GetReportedGiftReason(hasTwoPaidPackages: true)
        );

    /// <summary>
    /// The second package switches the case: it is free if there is one paid package, and has a
    /// price if there are two. The examined gift stays third in both cases.
    /// </summary>
    private static string GetReportedGiftReason(bool hasTwoPaidPackages)
    {
        var offer = new SpecialOfferConfig
        {
            Type = OfferType,
            FeatureName = OfferFeatureName,
            Packages =
            [
                new() { SerializedPackageID = PaidPackageId },
                new() { SerializedPackageID = "second-package", IsFree = !hasTwoPaidPackages },
                new() { SerializedPackageID = GiftPackageId, IsFree = true },
            ],
        };
        return offer.GetGiftReasonForAnalytics(packageIndex: GiftPositionInOffer - 1);
    }
}
