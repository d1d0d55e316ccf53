namespace Tests.SpecialOfferTests;

/// <summary>What a purchase says of the offer that it came from.</summary>
public sealed class OfferReportTests
{
    [Fact]
    public void AnOfferThatWasDeclinedIsNotNamedByTheNextPurchase()
    {
        using var game = new HeadlessGame(isDeveloper: true);
        HeadlessEngine.EnableFeatures("SpecialOffers");
        game.ReturnAt(9);
        game.ComeHomeTo(() => false);
        var reports = new Heard<ReportEvents.PurchaseFinished>();
        game.CallCheat("ShowOffer", "offer=triple_treat");
        game.RunUntil(() => game.PopupName == nameof(SpecialOfferPopup) && game.AcceptsInput);
        game.RunFor(1);
        game.Tap("PackageViews/PurchaseButton");
        game.RunUntil(() => HeadlessEngine.FindVisibleNode("PaymentStoreDialog/LeaveButton") != null);
        game.RunFor(0.5f);
        game.Tap("PaymentStoreDialog/LeaveButton");
        game.RunUntil(() => game.PopupName == nameof(PurchaseFailPopup) && game.AcceptsInput);
        PurchaseButton.StartPurchase(IAPController.GetPackagesConfig().FindPackageByProductId("gems_1")!);
        game.ConfirmPurchase();
        game.RunUntil(() => reports.Count > 0);
        Assert.Equal(("meta", null), (reports[0].Reason, reports[0].Offer));
    }

    [Fact]
    public void APurchaseTellsThatItBeganAtTheOffersIcon()
    {
        using var game = new HeadlessGame(isDeveloper: true);
        HeadlessEngine.EnableFeatures("SpecialOffers");
        game.ReturnAt(9);
        game.ComeHomeTo(() => false);
        game.CallCheat("ShowOffer", "offer=triple_treat");
        game.RunUntil(() => game.PopupName == nameof(SpecialOfferPopup) && game.AcceptsInput);
        game.RunFor(1);
        game.PressKey(Key.Escape);
        game.RunFor(2);
        game.Tap(Camera.WorldToScreen(Node.Root.GetComponentInChildren<SpecialOfferIcon>()!.Button!.Node.WorldRect.Center));
        game.RunFor(1);
        var reports = new Heard<ReportEvents.PurchaseFinished>();
        game.Tap("PackageViews/PurchaseButton");
        game.ConfirmPurchase();
        game.RunUntil(() => reports.Count > 0);
        Assert.Contains("_click_meta_", reports[0].Reason);
    }

    [Theory]
    [InlineData("weekend_energy", "pickonebuyall1", true)]
    [InlineData("double_treat", "1+1", false)]
    [InlineData("gems_1", null, false)]
    public void AProductIsFoundInItsOwnOffer(string product, string? type, bool isChoice)
    {
        using var game = new HeadlessGame();
        HeadlessEngine.SetPaymentStoreOpen(true);
        game.Start();
        var offer = IAPController.GetPackagesConfig().FindPackageByProductId(product)!.ReportedOffer;
        Assert.Equal((type, isChoice), (offer?.Type, offer?.AllPrices != null));
        if (isChoice)
            Assert.StartsWith("""{"1":""", offer!.AllPrices);
        if (offer == null)
            return;
        Assert.Contains("\"Coin\":0,\"Gem\":", offer.Content);
        Assert.DoesNotContain("null", offer.Content);
    }

    [Theory]
    [InlineData("1+2", "purchase_a_1+2_treat_3", false, true, true)]
    [InlineData("1+2", "purchase_c_1+23_treat", false, false, true)]
    public void AGiftIsNamedByWhatWasBoughtUnlessThatMayHaveBeenOneOfSeveral(string type, string trigger, params bool[] areGifts)
    {
        var packages = areGifts
            .Index()
            .Select(each => new SpecialOfferPackage { SerializedPackageID = $"{(char)('a' + each.Index)}", IsFree = each.Item });
        var offer = new SpecialOfferConfig
        {
            Type = type,
            FeatureName = "treat",
            Packages = [.. packages],
        };
        Assert.Equal(trigger, offer.GetGiftReason(2));
    }
}
