using Tests.BoardWeeksTests;

namespace Tests.ScreensTests;

public class EnergyTests : ScreenTestBase
{
    private const int FullEnergy = 100,
        EnergyPerRefill = 100;

    [Fact]
    public void TheRefillPriceRisesByHalfWithEachRefillUntilMidnight()
    {
        const int Gems = 500;
        RestartWith(user => (user.Energy, user.Gem) = (0, Gems));
        Assert.Equal([10, 15], [BuyRefillAndGetPrice(), BuyRefillAndGetPrice()]);
        RestartWith();
        Assert.Equal([22, 33], [BuyRefillAndGetPrice(), BuyRefillAndGetPrice()]);

        Game.RunFor(2);
        Assert.Equal(Gems - 10 - 15 - 22 - 33, User.Gem);
        // The energy that refills with time may add one.
        Assert.InRange(User.Energy, 4 * EnergyPerRefill, 4 * EnergyPerRefill + 1);
        Assert.Equal(User.Energy.ToString(), TopBar.EnergyText.Text);

        Game.ShiftClock(SecondsUntilNextDay);
        WaitUntilIdle();
        Assert.Equal(10, BuyRefillAndGetPrice());
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void AnEnergyPopupThatIsOpenAtMidnightShowsTheNewDaysPriceAndOffersAdClipsAgain(bool isOnBoardWeek)
    {
        using var boardWeek = isOnBoardWeek ? new BoardWeekGame() : null;
        boardWeek?.OpenEventBoard();
        var game = boardWeek ?? Game;
        game.User.ChangeGems(500);
        const int MoreThanDailyLimit = 99;
        game.User.RewardedAdEntity.EnergyRefillAdCount = MoreThanDailyLimit;
        var firstPrice = OpenEnergyPopup().RefillGemAmountText.Text;
        game.Tap("GemRefillButton");
        game.RunFor(5);
        var popup = OpenEnergyPopup();
        Assert.NotEqual((firstPrice, true), (popup.RefillGemAmountText.Text, popup.AdRefillPanel.Active));
        game.ShiftClock(DateUtils.GetMillisecondsToMidnight(useUTC: false) / 1000.0);
        game.RunFor(1);
        var gems = game.User.Gem;
        Assert.Equal((firstPrice, true), (popup.RefillGemAmountText.Text, popup.AdRefillPanel.Active));
        game.Tap("GemRefillButton");
        Assert.Equal(firstPrice, $"{gems - game.User.Gem}");

        EnergyPopup OpenEnergyPopup()
        {
            EnergyPopup.Open();
            game.RunFor(2);
            return PopupManager.FindActivePopup<EnergyPopup>()!;
        }
    }

    [Theory]
    [InlineData("board")]
    [InlineData("home")]
    public void ARefillIsGrantedAndReportedOnce(string screen)
    {
        RestartWith(user => (user.Level, user.Energy) = (2, FullEnergy));
        if (screen == "home")
            Tap("HomeButton");
        var (gains, costs) = (new RecordedEvents<ReportEvents.EnergyReceived>(), new RecordedEvents<ReportEvents.GemsSpent>());
        var price = BuyRefillAndGetPrice();
        Game.RunFor(2);
        const int Expected = FullEnergy + EnergyPerRefill;
        Assert.Equal((Expected, $"{Expected}"), (User.Energy, TopBar.EnergyText.Text));
        Assert.Equal("none", Game.PopupName);
        var gain = Assert.Single(gains);
        Assert.Equal(("gem_spend", EnergyPerRefill), (gain.Reason, gain.Amount));
        var cost = Assert.Single(costs);
        Assert.Equal(("energy", price), (cost.Reason, cost.Amount));
    }

    [Fact]
    public void TheEnergyPopupShowsTheRefillAmountAndTheTimeUntilTheNextEnergy()
    {
        foreach (var (energy, title) in new[] { (0, "key_outofenergy"), (50, "key_moreenergy"), (FullEnergy, "key_moreenergy") })
        {
            (User.Energy, User.NextEnergyUpdatesAt) = (energy, DateUtils.GetCurrentUnixMilliseconds() + 60_000);
            Tap("EnergyPanel");
            var popup = PopupManager.FindActivePopup<EnergyPopup>()!;
            Assert.Equal(LocalizedTexts.Get(title), popup.TitleText!.Text);
            Assert.Equal($"{EnergyPerRefill}", popup.RefillAmountText.Text);
            Assert.Equal(
                energy < FullEnergy
                    ? Localizer.GetText("key_energy_next", TopBar.EnergyCountdownText.Text)
                    : LocalizedTexts.Get("key_energy_full"),
                popup.EnergyCountdownText.Text
            );
            Assert.Equal(energy < FullEnergy, popup.EnergyCountdownIcon.Active);

            // After an hour there is some energy, so the title changes while the popup is open.
            Game.MinimizeWindowFor(3600);
            Game.RunFor(1);
            Assert.Equal(LocalizedTexts.Get("key_moreenergy"), popup.TitleText.Text);
            Tap("EnergyPopup/CloseButton");
        }
    }

    [Fact]
    public void TheGemCounterOpensTheShopInPlaceOfAllPopupsAndTheLowestComesBackAfterwards()
    {
        Tap("EnergyPanel");
        PopupManager.Open<NoticePopup>(popup => popup.Initialize("key_ok", "key_ok", "second popup"));
        WaitUntilIdle();
        TopBar.GemButton.Click();
        WaitUntilIdle();
        Assert.Equal([nameof(ShopPopup)], PopupManager.GetActivePopups().Select(popup => popup.GetType().Name));
        Game.PressKey(Key.Escape);
        WaitUntilIdle();
        Assert.Equal([nameof(EnergyPopup)], PopupManager.GetActivePopups().Select(popup => popup.GetType().Name));
    }

    [Fact]
    public void ADoubleTapBuysOnlyOneRefill()
    {
        Tap("EnergyPanel");
        var place = Game.GetScreenPosition("GemRefillButton");
        Game.Tap(place);
        Game.Tap(place);
        WaitUntilIdle();
        Assert.Equal((FullEnergy + EnergyPerRefill, 1), (User.Energy, User.CurrentEnergyPriceIndex));
    }

    [Fact]
    public void WithTooFewGemsARefillChangesNothing()
    {
        const int TooFewGems = 9;
        RestartWith(user => (user.Energy, user.Gem) = (FullEnergy, TooFewGems));
        Tap("EnergyPanel");
        Assert.True(IsVisible("AdRefillButton"));
        Tap("GemRefillButton");
        Assert.Equal((FullEnergy, TooFewGems), (User.Energy, User.Gem));
        Assert.Equal(0, User.CurrentEnergyPriceIndex);
        Assert.NotEqual("none", Game.PopupName);
    }

    [Theory]
    [InlineData("board")]
    [InlineData("home")]
    public void TheGemCounterAboveTheEnergyPopupOpensTheShopAndClosingTheShopBringsThePopupBack(string screen)
    {
        RestartWith(user => user.Level = 2);
        if (screen == "home")
            Tap("HomeButton");
        var layerBefore = Sorting.GetLayerAndOrder(TopBar.GemPanel);
        Tap("EnergyPanel");
        Tap("GemPanel");
        Assert.Equal(nameof(ShopPopup), Game.PopupName);
        Tap("ShopPopup/CloseButton");
        Assert.Equal(nameof(EnergyPopup), Game.PopupName);
        Tap("EnergyPopup/CloseButton");
        Assert.Equal("none", Game.PopupName);
        Assert.Equal(layerBefore, Sorting.GetLayerAndOrder(TopBar.GemPanel));
    }

    [Fact]
    public void TheEnergyPopupComesBackOnceAfterTheShopThatItOpenedOnTheHomeScreen()
    {
        RestartWith(user => (user.Level, user.Gem) = (2, 0));
        Tap("HomeButton");
        Tap("EnergyPanel");
        Tap("GemRefillButton");
        Tap("ShopPopup/CloseButton");
        Assert.Equal(nameof(EnergyPopup), Game.PopupName);
        Assert.False(PopupManager.IsQueued<EnergyPopup>());
    }

    [Theory]
    [InlineData(SceneController.State.GAMEPLAY_ACTIVE)]
    [InlineData(SceneController.State.GAMEPLAY_PAUSED)]
    [InlineData(SceneController.State.TUTORIAL)]
    public void TheCountdownToTheNextEnergyIsShownOnlyBelowFullEnergy(SceneController.State state)
    {
        Assert.False(IsVisible("EnergyCountdownPanel"));
        RestartWith(user => (user.Energy, user.NextEnergyUpdatesAt) = (FullEnergy - 1, DateUtils.GetCurrentUnixMilliseconds() + 30_000));
        EventBus<CanvasEvents.GameplayEnabledChanged>.Raise(new(state == SceneController.State.GAMEPLAY_ACTIVE));
        if (state == SceneController.State.TUTORIAL)
            EventBus<CanvasEvents.TutorialScreenChanged>.Raise(new(IsTutorialActive: true));
        Assert.Equal(state, GameComponent.SceneState);
        Game.RunFor(10);
        // Less than 20 of the 30 seconds are left.
        Assert.Matches(@"^1\ds$", TopBar.EnergyCountdownText.Text);
        Game.RunFor(20);
        Assert.Equal($"{FullEnergy}", TopBar.EnergyText.Text);
        Assert.False(IsVisible("EnergyCountdownPanel"));
    }

    [Fact]
    public void UnlimitedEnergyEndsOnTime()
    {
        User.UnlimitedEnergyEntity = new()
        {
            Active = true,
            StartedTimeStampMs = DateUtils.GetCurrentUnixMilliseconds(),
            Duration = 3000,
        };
        Game.RunFor(2.8f);
        Assert.True(User.UnlimitedEnergyEntity.Active && IsVisible("UnlimitedEnergyIcon"));
        Game.RunFor(0.4f);
        Assert.False(User.UnlimitedEnergyEntity.Active || IsVisible("UnlimitedEnergyIcon"));
    }

    [Fact]
    public void ACounterRaisedAboveTwoPopupsReturnsToItsOwnLayer()
    {
        var layerBefore = Sorting.GetLayerAndOrder(TopBar.GemPanel);
        string[] gems = ["GemPanel"];
        TopBar.RaiseElementsAbovePopup(100, gems);
        TopBar.RaiseElementsAbovePopup(200, ["GemPanel", "Unknown"]);
        Assert.Equal(("Popup", 200 + layerBefore.Order), Sorting.GetLayerAndOrder(TopBar.GemPanel));
        for (var i = 0; i < 3; i++)
            TopBar.LowerElementsBehindPopup(gems);
        Assert.Equal("Popup", Sorting.GetLayerAndOrder(TopBar.GemPanel).Layer);

        // The gem counter is still raised for one popup when the next popup raises it again. It must return to its own layer all the same.
        TopBar.RaiseElementsAbovePopup(100, gems);
        TopBar.LowerElementsBehindPopup(gems);
        Game.RunFor(0.3f);
        Assert.Equal(layerBefore, Sorting.GetLayerAndOrder(TopBar.GemPanel));
    }

    /// <summary>Each offer comes only once, and none comes while there is energy left.</summary>
    [Fact]
    public void ClosingTheEnergyPopupWithoutEnergyOpensAnOfferOfMore()
    {
        HeadlessEngine.SetPaymentStoreOpen(true);
        RestartWith(user => (user.Level, user.Energy) = (5, FullEnergy));
        Game.ClosePopupsUntil(() => false);
        Assert.Equal("none", ClosePopupAndGetOffer(energy: 1));
        Assert.Equal(nameof(StarterPackPopup), ClosePopupAndGetOffer(energy: 0));
        Assert.Equal("none", ClosePopupAndGetOffer(energy: 0));

        // A popup that comes back after the shop is followed by no offer.
        PopupManager.AutoPopupRules.EndPlaySession();
        PopupManager.OpenWhenIdle<EnergyPopup>(popup => popup.Initialize(isReopenedAfterShop: true));
        DuePopup.TryOpenNext();
        WaitUntilIdle();
        Tap("EnergyPopup/CloseButton");
        Assert.Equal("none", Game.PopupName);

        var shop = Game.Master.BoardEntity.GetShopEntity();
        Assert.Equal(nameof(OutOfEnergyPackPopup), ClosePopupAndGetOffer(energy: 0, shop.DisableStarterPack));
        Assert.Equal("none", ClosePopupAndGetOffer(energy: 0));

        string ClosePopupAndGetOffer(int energy, Action? beforeClosing = null)
        {
            EnergyPopup.Open();
            WaitUntilIdle();
            User.Energy = energy;
            beforeClosing?.Invoke();
            Tap("EnergyPopup/CloseButton");
            var offer = Game.PopupName;
            if (offer != "none")
                Game.CloseTopPopup();
            WaitUntilIdle();
            return offer;
        }
    }

    /// <summary>The first refill costs 10 gems, and each further one half as much again. Returns the price that the popup showed.</summary>
    private int BuyRefillAndGetPrice()
    {
        var cost = Balance.BalanceEnergyRefillCost;
        (cost.InitialCost, cost.Multiplier, cost.CostStepLimit) = (10, 1.5f, 0);
        Tap("EnergyPanel");
        var price = int.Parse(GetText("RefillGemAmountText"));
        Tap("GemRefillButton");
        return price;
    }
}
