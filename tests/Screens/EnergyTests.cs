using Tests.BoardWeeksTests;

namespace Tests.ScreensTests;

public class EnergyTests : ScreenTest
{
    [Fact]
    public void TheRefillPriceRisesOutlivesARestartAndFallsAtMidnight()
    {
        Arrange(user => (user.Energy, user.Gem) = (0, 500));
        Assert.Equal([10, 15], [Refill(), Refill()]);
        Arrange();
        Assert.Equal([22, 33], [Refill(), Refill()]);
        Game.RunFor(2);
        Assert.Equal(420, User.Gem);
        Assert.InRange(User.Energy, 400, 401);
        Assert.Equal(User.Energy.ToString(), TopBar.EnergyText.Text);

        Game.ShiftClock(15 * 3600);
        Settle();
        Assert.Equal(10, Refill());
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void APopupThatStaysOpenOverMidnightSellsAtTheNewDaysPriceAndHasItsClips(bool isInGarden)
    {
        using var garden = isInGarden ? new EventPlay() : null;
        garden?.Enter();
        var game = garden ?? Game;
        game.User.ChangeGem(500);
        game.User.RewardedAdEntity.EnergyRefillAdCount = 99;
        var first = Open().RefillGemAmountText.Text;
        game.Tap("GemRefillButton");
        game.RunFor(5);
        var popup = Open();
        Assert.NotEqual((first, true), (popup.RefillGemAmountText.Text, popup.AdRefillPanel.Active));
        game.ShiftClock(DateUtils.GetMillisecondsToMidnight(useUTC: false) / 1000.0);
        game.RunFor(1);
        var gems = game.User.Gem;
        Assert.Equal((first, true), (popup.RefillGemAmountText.Text, popup.AdRefillPanel.Active));
        game.Tap("GemRefillButton");
        Assert.Equal(first, $"{gems - game.User.Gem}");

        EnergyPopup Open()
        {
            EnergyPopup.Open();
            game.RunFor(2);
            return PopupManager.FindActivePopup<EnergyPopup>()!;
        }
    }

    [Theory]
    [InlineData("board")]
    [InlineData("home")]
    public void ARefillIsPaidAndReportedOnceAndGivesTheInputBack(string screen)
    {
        Arrange(user => (user.Level, user.Energy) = (2, 100));
        if (screen == "home")
            Tap("HomeButton");
        var (gains, costs) = (new Heard<ReportEvents.EnergyReceived>(), new Heard<ReportEvents.GemsSpent>());
        var price = Refill();
        Game.RunFor(2);
        Assert.Equal((200, "200", "none"), (User.Energy, TopBar.EnergyText.Text, Game.PopupName));
        Assert.Equal(("gem_spend", 100), (gains.Single().Reason, gains.Single().Amount));
        Assert.Equal(("energy", price), (costs.Single().Reason, costs.Single().Amount));
    }

    [Fact]
    public void ThePopupSaysHowMuchThereIsToHaveAndWhenTheNextComesByItself()
    {
        foreach (var (energy, title) in new[] { (0, "key_outofenergy"), (50, "key_moreenergy"), (100, "key_moreenergy") })
        {
            (User.Energy, User.NextEnergyUpdatesAt) = (energy, DateUtils.GetCurrentMilliseconds() + 60_000);
            Tap("EnergyPanel");
            var popup = PopupManager.FindActivePopup<EnergyPopup>()!;
            Assert.Equal((LocalizedTexts.Get(title), "100"), (popup.TitleText!.Text, popup.RefillAmountText.Text));
            Assert.Equal(
                energy < 100
                    ? Localizer.GetText("key_energy_next", TopBar.EnergyCountdownText.Text)
                    : LocalizedTexts.Get("key_energy_full"),
                popup.EnergyCountdownText.Text
            );
            Assert.Equal(energy < 100, popup.EnergyCountdownIcon.Active);
            Game.MinimizeFor(3600);
            Game.RunFor(1);
            Assert.Equal(LocalizedTexts.Get("key_moreenergy"), popup.TitleText.Text);
            Tap("EnergyPopup/CloseButton");
        }
    }

    [Fact]
    public void TheGemCounterLeadsFromAnyPileOfPopupsToTheShopAndBackToTheLowest()
    {
        Tap("EnergyPanel");
        PopupManager.Open<NoticePopup>(popup => popup.Initialize("key_ok", "key_ok", "over it"));
        Settle();
        TopBar.GemButton.Click();
        Settle();
        Assert.Equal([nameof(ShopPopup)], PopupManager.GetActivePopups().Select(popup => popup.GetType().Name));
        Game.PressKey(Key.Escape);
        Settle();
        Assert.Equal([nameof(EnergyPopup)], PopupManager.GetActivePopups().Select(popup => popup.GetType().Name));
    }

    [Fact]
    public void ADoubleTapBuysOneRefill()
    {
        Tap("EnergyPanel");
        var place = Game.GetScreenPosition("GemRefillButton");
        Game.Tap(place);
        Game.Tap(place);
        Settle();
        Assert.Equal((200, 1), (User.Energy, User.CurrentEnergyPriceIndex));
    }

    [Fact]
    public void WithoutGemsNothingIsGivenButAClipIsOffered()
    {
        Arrange(user => (user.Energy, user.Gem) = (100, 9));
        Tap("EnergyPanel");
        Assert.True(Sees("AdRefillButton"));
        Tap("GemRefillButton");
        Assert.Equal((100, 9, 0), (User.Energy, User.Gem, User.CurrentEnergyPriceIndex));
        Assert.NotEqual("none", Game.PopupName);
    }

    [Theory]
    [InlineData("board")]
    [InlineData("home")]
    public void TheLitGemCounterLeadsToTheShopAndClosingItBackToTheRefill(string screen)
    {
        Arrange(user => user.Level = 2);
        if (screen == "home")
            Tap("HomeButton");
        var resting = Sorting.GetLayerAndOrder(TopBar.GemPanel);
        Tap("EnergyPanel");
        Tap("GemPanel");
        Assert.Equal(nameof(ShopPopup), Game.PopupName);
        Tap("ShopPopup/CloseButton");
        Assert.Equal(nameof(EnergyPopup), Game.PopupName);
        Tap("EnergyPopup/CloseButton");
        Assert.Equal(("none", resting), (Game.PopupName, Sorting.GetLayerAndOrder(TopBar.GemPanel)));
    }

    [Fact]
    public void AtHomeTooTheRefillComesBackWhenTheShopHasNoGemsForIt()
    {
        Arrange(user => (user.Level, user.Gem) = (2, 0));
        Tap("HomeButton");
        Tap("EnergyPanel");
        Tap("GemRefillButton");
        Tap("ShopPopup/CloseButton");
        Assert.Equal((nameof(EnergyPopup), false), (Game.PopupName, PopupManager.IsQueued<EnergyPopup>()));
    }

    [Theory]
    [InlineData(SceneController.State.GAMEPLAY_ACTIVE)]
    [InlineData(SceneController.State.GAMEPLAY_PAUSED)]
    [InlineData(SceneController.State.TUTORIAL)]
    public void TheClockRunsOnlyBelowFullEnergy(SceneController.State state)
    {
        Assert.False(Sees("EnergyCountdownPanel"));
        Arrange(user => (user.Energy, user.NextEnergyUpdatesAt) = (99, DateUtils.GetCurrentMilliseconds() + 30_000));
        EventBus<CanvasEvents.GameplayEnabledChanged>.Raise(new(state == SceneController.State.GAMEPLAY_ACTIVE));
        if (state == SceneController.State.TUTORIAL)
            EventBus<CanvasEvents.TutorialScreenChanged>.Raise(new(IsTutorialActive: true));
        Assert.Equal(state, GameComponent.SceneState);
        Game.RunFor(10);
        Assert.Matches(@"^1\ds$", TopBar.EnergyCountdownText.Text);
        Game.RunFor(20);
        Assert.Equal(("100", false), (TopBar.EnergyText.Text, Sees("EnergyCountdownPanel")));
    }

    [Fact]
    public void UnlimitedEnergyEndsOnTime()
    {
        User.UnlimitedEnergyEntity = new()
        {
            Active = true,
            StartedTimeStampMs = DateUtils.GetCurrentMilliseconds(),
            Duration = 3000,
        };
        Game.RunFor(2.8f);
        Assert.True(User.UnlimitedEnergyEntity.Active && Sees("UnlimitedEnergyIcon"));
        Game.RunFor(0.4f);
        Assert.False(User.UnlimitedEnergyEntity.Active || Sees("UnlimitedEnergyIcon"));
    }

    [Fact]
    public void NestedLiftsCountFromTheFirstPlaceAndReturnToIt()
    {
        var resting = Sorting.GetLayerAndOrder(TopBar.GemPanel);
        string[] gems = ["GemPanel"];
        TopBar.RaiseElementsAbovePopup(100, gems);
        TopBar.RaiseElementsAbovePopup(200, ["GemPanel", "Unknown"]);
        Assert.Equal(("Popup", 200 + resting.Order), Sorting.GetLayerAndOrder(TopBar.GemPanel));
        for (var i = 0; i < 3; i++)
            TopBar.LowerElements(gems);
        Assert.Equal("Popup", Sorting.GetLayerAndOrder(TopBar.GemPanel).Layer);

        // A popup that opens while the last one fades must not take its height for the counter's own.
        TopBar.RaiseElementsAbovePopup(100, gems);
        TopBar.LowerElements(gems);
        Game.RunFor(0.3f);
        Assert.Equal(resting, Sorting.GetLayerAndOrder(TopBar.GemPanel));
    }

    /// <summary>Whatever is on offer, but nothing twice, and nothing to who still has some.</summary>
    [Fact]
    public void WhoLeavesWithoutEnergyIsOfferedMore()
    {
        HeadlessEngine.SetPaymentStoreOpen(true);
        Arrange(user => (user.Level, user.Energy) = (5, 100));
        Game.ListenFor(() => false);
        Assert.Equal(("none", nameof(StarterPackPopup), "none"), (OfferAt(energy: 1), OfferAt(energy: 0), OfferAt(energy: 0)));
        // Nor to who was in the shop meanwhile.
        PopupManager.AutoPopupRules.EndPlaySession();
        PopupManager.OpenWhenIdle<EnergyPopup>(popup => popup.Initialize(isReopenedAfterShop: true));
        NextPopup.Look();
        Settle();
        Tap("EnergyPopup/CloseButton");
        Assert.Equal("none", Game.PopupName);

        var shop = Game.Master.BoardEntity.GetShopEntity();
        Assert.Equal((nameof(OutOfEnergyPackPopup), "none"), (OfferAt(0, shop.DisableStarterPack), OfferAt(0)));

        string OfferAt(int energy, Action? meanwhile = null)
        {
            EnergyPopup.Open();
            Settle();
            User.Energy = energy;
            meanwhile?.Invoke();
            Tap("EnergyPopup/CloseButton");
            var offer = Game.PopupName;
            if (offer != "none")
                Game.CloseTopPopup();
            Settle();
            return offer;
        }
    }

    /// <summary>Answers the price that the popup showed.</summary>
    private int Refill()
    {
        var cost = Balance.BalanceEnergyRefillCost;
        (cost.InitialCost, cost.Multiplier, cost.CostStepLimit) = (10, 1.5f, 0);
        Tap("EnergyPanel");
        var price = int.Parse(TextOf("RefillGemAmountText"));
        Tap("GemRefillButton");
        return price;
    }
}
