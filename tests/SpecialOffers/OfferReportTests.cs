namespace Tests.SpecialOfferTests;

/// <summary>What a purchase says of the offer that it came from.</summary>
public sealed class OfferReportTests
{
    [Fact]
    public void AnOfferThatWasDeclinedIsNotNamedByTheNextPurchase()
    {
        using var game = new HeadlessGame(developer: true);
        HeadlessEngine.AlsoRun("SpecialOffers");
        game.ReturnAt(9);
        game.ComeHomeTo(() => false);
        var reports = new Heard<ReportEvent.PurchaseFinish>();
        game.CallCheat("ShowOffer", "offer=triple_treat");
        game.StepUntil(() => game.PopupName == nameof(SpecialOfferPopup) && game.TakesInput);
        game.Step(1);
        game.Tap("RewardGroups/PurchaseButton");
        game.StepUntil(() => HeadlessEngine.Visible("PaymentStoreDialog/LeaveButton") != null);
        game.Step(0.5f);
        game.Tap("PaymentStoreDialog/LeaveButton");
        game.StepUntil(() => game.PopupName == nameof(PurchaseFailPopup) && game.TakesInput);
        PurchaseButton.Buy(IAPController.GetIAPConfig().GetPackageByID("gems_1")!);
        game.TakeFromStore();
        game.StepUntil(() => reports.Count > 0);
        Assert.Equal(("meta", null), (reports[0].Trigger, reports[0].Offer));
    }

    [Fact]
    public void APurchaseTellsThatItBeganAtTheOffersIcon()
    {
        using var game = new HeadlessGame(developer: true);
        HeadlessEngine.AlsoRun("SpecialOffers");
        game.ReturnAt(9);
        game.ComeHomeTo(() => false);
        game.CallCheat("ShowOffer", "offer=triple_treat");
        game.StepUntil(() => game.PopupName == nameof(SpecialOfferPopup) && game.TakesInput);
        game.Step(1);
        game.PressKey(Key.Escape);
        game.Step(2);
        game.Tap(Camera.ToScreen(Node.Root.GetInChildren<SpecialOfferIcon>()!.ButtonComponent!.Node.WorldRect.Center));
        game.Step(1);
        var reports = new Heard<ReportEvent.PurchaseFinish>();
        game.Tap("RewardGroups/PurchaseButton");
        game.TakeFromStore();
        game.StepUntil(() => reports.Count > 0);
        Assert.Contains("_click_meta_", reports[0].Trigger);
    }

    [Theory]
    [InlineData("weekend_energy", "pickonebuyall1", true)]
    [InlineData("double_treat", "1+1", false)]
    [InlineData("gems_1", null, false)]
    public void AProductIsFoundInItsOwnOffer(string product, string? type, bool isChoice)
    {
        using var game = new HeadlessGame();
        HeadlessEngine.SetStore(true);
        game.Start();
        var offer = IAPController.GetIAPConfig().GetPackageByID(product)!.ReportedOffer;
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
        Assert.Equal(trigger, offer.GetGiftTrigger(2));
    }
}
