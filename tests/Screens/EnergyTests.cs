/*
 * Tests how energy is bought, regained and shown: refill prices and their reset at midnight, the
 * texts and offers of the energy popup, the countdown, unlimited energy, and the counters drawn
 * above popups. Most tests bring the inherited Game into a state with RestartWithChangedSave and
 * then act by tapping named buttons. The midnight helpers take the game as a parameter, because
 * one test runs them on a second game with an event board. BuyRefillAndGetPrice sets the price
 * rule itself, so the prices 10, 15, 22 and 33 do not depend on the balance data; tests that do
 * not call it work with the balance as loaded.
 */
using Tests.BoardWeeksTests;
using Tests.StartupTests;

namespace Tests.ScreensTests;

public class EnergyTests : ScreenTestBase
{
    /// <summary>
    /// Full is where waiting stops adding energy, not an upper bound: a refill at 100 leads to 200.
    /// </summary>
    private const int FullEnergy = 100,
        EnergyPerRefill = 100;

    [Fact]
    public void TheRefillPriceRisesFiftyPercentWithEachRefillUntilMidnight()
    {
        // The five purchases cost 10 + 15 + 22 + 33 + 10 = 90 gems, so 500 are enough.
        RestartWithChangedSave(user => user.Gem = 500);
        Assert.Equal(10, BuyRefillAndGetPrice());
        Assert.Equal(15, BuyRefillAndGetPrice());
        // A restart does not lower the price.
        RestartWithChangedSave();
        Assert.Equal(22, BuyRefillAndGetPrice());
        Assert.Equal(33, BuyRefillAndGetPrice());

        Game.ShiftClock(SecondsUntilNextDay);
        // Lets the running game notice the new day before the popup is opened.
        WaitUntilIdle();
        Assert.Equal(10, BuyRefillAndGetPrice());
    }

    [Fact]
    public void SeveralRefillsCostTheSumOfTheirPricesAndAddUpTheirEnergy()
    {
        const int Gems = 500;
        // Starting from zero, the energy at the end is the sum of the four refills.
        RestartWithChangedSave(user => (user.Energy, user.Gem) = (0, Gems));
        BuyRefillAndGetPrice();
        BuyRefillAndGetPrice();
        // The restart in between shows that gems, energy and the price step are all kept in the
        // save.
        RestartWithChangedSave();
        BuyRefillAndGetPrice();
        BuyRefillAndGetPrice();
        Game.RunFor(2);
        Assert.Equal(Gems - 10 - 15 - 22 - 33, User.Gem);
        // One energy may have been refilled automatically in the meantime.
        Assert.InRange(User.Energy, 4 * EnergyPerRefill, 4 * EnergyPerRefill + 1);
        Assert.Equal(User.Energy.ToString(), TopBar.EnergyText.Text);
    }

    [Fact]
    public void AnOpenEnergyPopupResetsItsPriceAndAdClipsAtMidnight()
    {
        // The first price is taken from the popup as text and compared later, so this test holds
        // for whatever prices the balance sets.
        var firstPrice = UseUpAdClipsBuyRefillAndGetItsPrice(Game);
        // The same popup object is checked before and after midnight, so it has to update itself;
        // reopening it would hide a stale price.
        var popup = OpenPopupWithHigherPriceAndNoAdClip(Game, firstPrice);
        WaitUntilMidnight(Game);
        AssertFirstPriceAndAdClipAreOffered(Game, popup, firstPrice);
    }

    [Fact]
    public void AnOpenEnergyPopupOnAnEventBoardResetsItsPriceAndAdClipsAtMidnight()
    {
        // A second game beside the inherited one. The helpers must get this one, or they would tap
        // on the wrong board.
        using var boardWeek = new BoardWeekTestGame();
        boardWeek.OpenEventBoard();
        var firstPrice = UseUpAdClipsBuyRefillAndGetItsPrice(boardWeek);
        var popup = OpenPopupWithHigherPriceAndNoAdClip(boardWeek, firstPrice);
        WaitUntilMidnight(boardWeek);
        AssertFirstPriceAndAdClipAreOffered(boardWeek, popup, firstPrice);
    }

    private static string UseUpAdClipsBuyRefillAndGetItsPrice(HeadlessGame game)
    {
        game.User.ChangeGems(500);
        const int MoreThanDailyLimit = 99;
        // Stands for a day's worth of watched clips, so that the popup has none left to offer.
        game.User.RewardedAdEntity.EnergyRefillAdCount = MoreThanDailyLimit;
        // The price is read before the purchase, which raises it.
        var price = OpenEnergyPopup(game).RefillGemPriceText.Text;
        game.Tap("GemRefillButton");
        game.RunFor(5);
        return price;
    }

    private static EnergyPopup OpenPopupWithHigherPriceAndNoAdClip(HeadlessGame game, string firstPrice)
    {
        var popup = OpenEnergyPopup(game);
        // Both conditions must hold before midnight, otherwise the later check would pass without
        // any reset.
        Assert.NotEqual(firstPrice, popup.RefillGemPriceText.Text);
        Assert.False(popup.AdRefillPanel.Active);
        return popup;
    }

    /// <summary>
    /// Opens the popup from code, so it works on the normal board and on an event board. The
    /// overload with an energy value taps the panel of the inherited Game instead.
    /// </summary>
    private static EnergyPopup OpenEnergyPopup(HeadlessGame game)
    {
        EnergyPopup.Open();
        game.RunFor(2);
        return PopupManager.FindActivePopup<EnergyPopup>()!;
    }

    private static void WaitUntilMidnight(HeadlessGame game)
    {
        // The day ends at local midnight, not at UTC. Dividing by 1000.0 keeps the milliseconds;
        // whole seconds could stop just short of midnight. The second after it lets the popup
        // react.
        game.ShiftClock(DateUtils.GetMillisecondsToMidnight(useUTC: false) / 1000.0);
        game.RunFor(1);
    }

    private static void AssertFirstPriceAndAdClipAreOffered(HeadlessGame game, EnergyPopup popup, string firstPrice)
    {
        Assert.Equal(firstPrice, popup.RefillGemPriceText.Text);
        Assert.True(popup.AdRefillPanel.Active);
        var gems = game.User.Gem;
        game.Tap("GemRefillButton");
        // The label alone could be right while the charge is wrong, so a refill is bought and the
        // gems that it took are compared with the label.
        Assert.Equal(firstPrice, $"{gems - game.User.Gem}");
    }

    [Theory]
    [InlineData("board")]
    [InlineData("home")]
    public void AnEnergyRefillIsGrantedAndReportedOnce(string screen)
    {
        RestartWithChangedSave(user => (user.Level, user.Energy) = (2, FullEnergy));
        if (screen == "home")
            Tap("HomeButton");
        // Recording starts after the restart and the change of screen, so what these raise is not
        // mixed in with the purchase.
        var (gains, costs) = (new RecordedBusEvents<AnalyticsEvents.EnergyReceived>(), new RecordedBusEvents<AnalyticsEvents.GemsSpent>());
        var price = BuyRefillAndGetPrice();
        Game.RunFor(2);
        const int Expected = FullEnergy + EnergyPerRefill;
        Assert.Equal(Expected, User.Energy);
        Assert.Equal($"{Expected}", TopBar.EnergyText.Text);
        Assert.Equal("none", Game.PopupName);
        // Assert.Single fails on a second event as well as on none, which is the "once" in the
        // test's name.
        var gain = Assert.Single(gains);
        Assert.Equal("gem_spend", gain.Reason);
        Assert.Equal(EnergyPerRefill, gain.Amount);
        var cost = Assert.Single(costs);
        Assert.Equal("energy", cost.Reason);
        Assert.Equal(price, cost.Amount);
    }

    [Theory]
    // The title says "out of energy" only if there is none at all.
    [InlineData(0, "key_outofenergy")]
    [InlineData(50, "key_moreenergy")]
    public void BelowFullEnergyTheEnergyPopupShowsTheTimeUntilTheNextEnergy(int energy, string titleKey)
    {
        var popup = OpenEnergyPopup(energy);
        Assert.Equal(LocalizedTexts.Get(titleKey), popup.TitleText!.Text);
        // Compared with the counter at the top rather than with a fixed time, since both run on
        // while the popup opens.
        Assert.Equal(Localizer.GetText("key_energy_next", GetText("EnergyPanel/EnergyCountdownText")), popup.EnergyCountdownText.Text);
        Assert.True(popup.EnergyCountdownIcon.Active);
    }

    [Fact]
    public void AtFullEnergyTheEnergyPopupOffersMoreEnergyWithoutACountdown()
    {
        var popup = OpenEnergyPopup(FullEnergy);
        Assert.Equal(LocalizedTexts.Get("key_moreenergy"), popup.TitleText!.Text);
        Assert.Equal(LocalizedTexts.Get("key_energy_full"), popup.EnergyCountdownText.Text);
        Assert.False(popup.EnergyCountdownIcon.Active);
    }

    /// <summary>The title changes as soon as some energy has refilled.</summary>
    [Theory]
    [InlineData(0)]
    [InlineData(50)]
    [InlineData(FullEnergy)]
    public void AfterAnHourTheTitleOfAnOpenEnergyPopupOffersMoreEnergy(int energyBefore)
    {
        var popup = OpenEnergyPopup(energyBefore);
        const int OneHour = 3600;
        // An hour is enough for some energy to refill. Starting at 0, the title has to change
        // while the popup stays open; starting at 50 or 100, it has to remain.
        Game.MinimizeWindowFor(OneHour);
        Game.RunFor(1);
        Assert.Equal(LocalizedTexts.Get("key_moreenergy"), popup.TitleText!.Text);
    }

    /// <summary>
    /// The next energy is set a minute ahead, so none arrives while the popup opens and the
    /// expected title still fits the given amount.
    /// </summary>
    private EnergyPopup OpenEnergyPopup(int energy)
    {
        (User.Energy, User.NextEnergyUpdatesAt) = (energy, DateUtils.GetCurrentUnixMilliseconds() + 60_000);
        Tap("EnergyPanel");
        var popup = PopupManager.FindActivePopup<EnergyPopup>()!;
        Assert.Equal($"{EnergyPerRefill}", popup.RefillAmountText.Text);
        return popup;
    }

    [Fact]
    public void OnlyTheLowestPopupReopensAfterTheShopHasReplacedAllPopups()
    {
        Tap("EnergyPanel");
        PopupManager.Open<NoticePopup>(popup => popup.Initialize("key_ok", "key_ok", "second popup"));
        WaitUntilIdle();
        // Clicked as an object and not by a tap on the screen, since two popups are open at this
        // point.
        TopBar.GemButton.Click();
        WaitUntilIdle();
        Assert.Equal([nameof(ShopPopup)], PopupManager.GetActivePopups().Select(popup => popup.GetType().Name));
        Game.PressKey(Key.Escape);
        WaitUntilIdle();
        // The shop has closed both popups, but only the lower one comes back; the notice is gone
        // for good.
        Assert.Equal([nameof(EnergyPopup)], PopupManager.GetActivePopups().Select(popup => popup.GetType().Name));
    }

    [Fact]
    public void ADoubleTapBuysOnlyOneRefill()
    {
        Tap("EnergyPanel");
        // The place is looked up once, before the first tap. The second tap then hits the same
        // point at once, even if the button has begun to vanish.
        var place = Game.GetScreenPosition("GemRefillButton");
        Game.Tap(place);
        Game.Tap(place);
        WaitUntilIdle();
        Assert.Equal(FullEnergy + EnergyPerRefill, User.Energy);
        // The index grows by one per paid refill, so the next price has risen by a single step.
        Assert.Equal(1, User.CurrentEnergyPriceIndex);
    }

    [Fact]
    public void ARefillThatThePlayerCannotAffordOpensTheShopAndChangesNothingElse()
    {
        // Must stay below the first refill price of the balance data, which this test does not
        // set.
        const int TooFewGems = 9;
        RestartWithChangedSave(user => (user.Energy, user.Gem) = (FullEnergy, TooFewGems));
        Tap("EnergyPanel");
        Assert.True(IsVisible("AdRefillButton"));
        Tap("GemRefillButton");
        Assert.Equal(FullEnergy, User.Energy);
        Assert.Equal(TooFewGems, User.Gem);
        Assert.Equal(0, User.CurrentEnergyPriceIndex);
        Assert.Equal(nameof(ShopPopup), Game.PopupName);
    }

    [Theory]
    [InlineData("board")]
    [InlineData("home")]
    public void TheEnergyPopupReopensAfterTheShopThatWasOpenedFromIt(string screen)
    {
        RestartWithChangedSave(user => user.Level = 2);
        if (screen == "home")
            Tap("HomeButton");
        // Taken before a popup opens, as the state to which the counter has to return at the end.
        var layerBefore = Sorting.GetLayerAndOrder(TopBar.GemPanel);
        Tap("EnergyPanel");
        Tap("GemPanel");
        Assert.Equal(nameof(ShopPopup), Game.PopupName);
        Tap("ShopPopup/CloseButton");
        Assert.Equal(nameof(EnergyPopup), Game.PopupName);
        Tap("EnergyPopup/CloseButton");
        Assert.Equal("none", Game.PopupName);
        // The gem counter is no longer in front of the popups.
        Assert.Equal(layerBefore, Sorting.GetLayerAndOrder(TopBar.GemPanel));
    }

    [Fact]
    public void TheEnergyPopupReopensOnlyOnceAfterTheShopClosesOnTheHomeScreen()
    {
        RestartWithChangedSave(user => (user.Level, user.Gem) = (2, 0));
        Tap("HomeButton");
        Tap("EnergyPanel");
        // Without gems, this button opens the shop.
        Tap("GemRefillButton");
        Tap("ShopPopup/CloseButton");
        Assert.Equal(nameof(EnergyPopup), Game.PopupName);
        // A copy left in the queue would open as soon as the visible popup is closed.
        Assert.False(PopupManager.IsQueued<EnergyPopup>());
    }

    [Theory]
    [InlineData(BoardSceneController.State.GAMEPLAY_ACTIVE)]
    [InlineData(BoardSceneController.State.GAMEPLAY_PAUSED)]
    [InlineData(BoardSceneController.State.TUTORIAL)]
    public void TheCountdownToTheNextEnergyRunsInEachStateOfTheBoardScreenUntilEnergyIsFull(BoardSceneController.State state)
    {
        // A new game starts with full energy, so there is nothing to count down.
        Assert.False(IsVisible("EnergyCountdownPanel"));
        const int MsUntilFullEnergy = 30_000;
        // One energy is missing and arrives in 30 seconds, so that single step makes it full and
        // ends the countdown.
        RestartWithChangedSave(user =>
            (user.Energy, user.NextEnergyUpdatesAt) = (FullEnergy - 1, DateUtils.GetCurrentUnixMilliseconds() + MsUntilFullEnergy)
        );
        EnterState();
        // After 10 of the 30 seconds a little under 20 remain, because entering the state took
        // time as well. The pattern therefore accepts 10 to 19.
        Game.RunFor(10);
        const string TenToNineteenSeconds = @"^1\ds$";
        Assert.Matches(TenToNineteenSeconds, GetText("EnergyPanel/EnergyCountdownText"));
        Game.RunFor(20);
        Assert.Equal($"{FullEnergy}", TopBar.EnergyText.Text);
        Assert.False(IsVisible("EnergyCountdownPanel"));

        // Reaches the state through the events that the board reacts to: true gives
        // GAMEPLAY_ACTIVE, false GAMEPLAY_PAUSED, and false followed by the tutorial event
        // TUTORIAL. The check at the end makes sure that the case really tests its state.
        void EnterState()
        {
            EventBus<ScreenEvents.BoardInteractivityChanged>.Raise(new(state == BoardSceneController.State.GAMEPLAY_ACTIVE));
            if (state == BoardSceneController.State.TUTORIAL)
                EventBus<ScreenEvents.TutorialStepStartedOrEnded>.Raise(new(IsTutorialActive: true));
            Assert.Equal(state, GameComponent.SceneState);
        }
    }

    [Fact]
    public void UnlimitedEnergyEndsOnTime()
    {
        const int ThreeSecondsMs = 3000;
        User.UnlimitedEnergyEntity = new()
        {
            Active = true,
            StartedTimeStampMs = DateUtils.GetCurrentUnixMilliseconds(),
            Duration = ThreeSecondsMs,
        };
        // Looks at 2.8 and 3.2 seconds, so the end may be off by no more than 0.2 seconds in
        // either direction.
        Game.RunFor(2.8f);
        Assert.True(User.UnlimitedEnergyEntity.Active && IsVisible("UnlimitedEnergyIcon"));
        Game.RunFor(0.4f);
        // Both must be gone: the saved flag and the icon.
        Assert.False(User.UnlimitedEnergyEntity.Active || IsVisible("UnlimitedEnergyIcon"));
    }

    private static readonly string[] NamesOfElementsRaisedAbovePopup = ["GemPanel"];

    private const int SortingOrderOfFirstPopup = 100,
        SortingOrderOfSecondPopup = 200;

    [Fact]
    public void ACounterIsDrawnAboveTheLastOfTwoPopups()
    {
        var ownLayer = Sorting.GetLayerAndOrder(TopBar.GemPanel);
        TopBar.RaiseElementsAbovePopup(SortingOrderOfFirstPopup, NamesOfElementsRaisedAbovePopup);
        TopBar.RaiseElementsAbovePopup(SortingOrderOfSecondPopup, NamesOfElementsRaisedAbovePopup);
        // The order is that of the last popup plus the counter's own, here 200 + own. Raising
        // twice must not add the 100 of the first popup on top.
        Assert.Equal((SortingLayer.Popup, SortingOrderOfSecondPopup + ownLayer.Order), Sorting.GetLayerAndOrder(TopBar.GemPanel));
    }

    [Fact]
    public void AnUnknownCounterDoesNotPreventOtherCountersFromBeingDrawnAboveAPopup()
    {
        var ownLayer = Sorting.GetLayerAndOrder(TopBar.GemPanel);
        // The unknown name comes first on purpose: if it stopped the loop, the gem counter behind
        // it would not be raised.
        TopBar.RaiseElementsAbovePopup(SortingOrderOfFirstPopup, ["UnknownCounter", .. NamesOfElementsRaisedAbovePopup]);
        Assert.Equal((SortingLayer.Popup, SortingOrderOfFirstPopup + ownLayer.Order), Sorting.GetLayerAndOrder(TopBar.GemPanel));
    }

    [Fact]
    public void ACounterReturnsToItsOwnLayerEvenIfAnotherPopupOpensDuringTheFadeOut()
    {
        var ownLayer = Sorting.GetLayerAndOrder(TopBar.GemPanel);
        OpenPopup(SortingOrderOfFirstPopup);
        OpenPopup(SortingOrderOfSecondPopup);
        ClosePopup();
        ClosePopup();
        // Closing a closed popup again must change nothing.
        ClosePopup();
        // The counter stays in front until the last popup has faded out.
        Assert.Equal(SortingLayer.Popup, Sorting.GetLayerAndOrder(TopBar.GemPanel).Layer);

        // Another popup opens and closes during the fade-out.
        OpenPopup(SortingOrderOfFirstPopup);
        ClosePopup();
        const float SecondsUntilPopupHasFadedOut = 0.3f;
        // The fade-out that was interrupted must neither leave the counter in the popup layer nor
        // make that layer its own.
        Game.RunFor(SecondsUntilPopupHasFadedOut);
        Assert.Equal(ownLayer, Sorting.GetLayerAndOrder(TopBar.GemPanel));

        void OpenPopup(int sortingOrder) => TopBar.RaiseElementsAbovePopup(sortingOrder, NamesOfElementsRaisedAbovePopup);

        void ClosePopup() => TopBar.LowerElementsBehindPopup(NamesOfElementsRaisedAbovePopup);
    }

    [Fact]
    public void ClosingTheEnergyPopupWithoutEnergyOpensTheStarterPackOnceAndLaterTheEnergyPack()
    {
        const string NoOffer = "none";
        HeadlessGame.SetPaymentStoreEnabled(true);
        RestartWithChangedSave(user => (user.Level, user.Energy) = (5, FullEnergy));
        // A popup that opened by itself at the start would otherwise be mistaken for an offer.
        Game.CloseAllPopups();
        Assert.Equal(NoOffer, ClosePopupAndGetOffer(energy: 1));
        Assert.Equal(nameof(StarterPackPopup), ClosePopupAndGetOffer(energy: 0));
        // Still no energy, but the starter pack has been shown in this play session and is not
        // offered twice.
        Assert.Equal(NoOffer, ClosePopupAndGetOffer(energy: 0));

        // A player who comes from the shop does not get the starter pack again.
        StartNewPlaySession();
        // The limits have just been reset and the energy is still used up, so the return from the
        // shop is what holds back the offer here.
        ReopenEnergyPopupAfterShop();
        Tap("EnergyPopup/CloseButton");
        Assert.Equal(NoOffer, Game.PopupName);

        var shop = Game.GameRoot.PlayerSave.GetShopEntity();
        // DisableStarterPack is handed over as an action and runs just before the popup closes.
        // With the starter pack out of the way, the energy pack takes its place.
        Assert.Equal(nameof(OutOfEnergyPackPopup), ClosePopupAndGetOffer(energy: 0, shop.DisableStarterPack));
        // From now on, the energy popup itself contains the energy pack.
        Assert.Equal(NoOffer, ClosePopupAndGetOffer(energy: 0));

        static void StartNewPlaySession() => PopupManager.AutoPopupRules.ResetPopupLimitsOfPlaySession();

        void ReopenEnergyPopupAfterShop()
        {
            // Queues the popup with the mark of a return from the shop, then has the queue checked
            // at once.
            PopupManager.OpenWhenIdle<EnergyPopup>(popup => popup.Initialize(isReopenedAfterShop: true));
            DuePopupOpener.TryOpenDuePopupImmediately();
            WaitUntilIdle();
        }

        // The energy is set after the popup has opened, because the offer is decided when it
        // closes. An offer that appears is closed again, so that each call starts without a popup.
        string ClosePopupAndGetOffer(int energy, Action? beforeClosing = null)
        {
            EnergyPopup.Open();
            WaitUntilIdle();
            User.Energy = energy;
            beforeClosing?.Invoke();
            Tap("EnergyPopup/CloseButton");
            var offer = Game.PopupName;
            if (offer != NoOffer)
                Game.CloseTopPopup();
            WaitUntilIdle();
            return offer;
        }
    }

    /// <summary>Each further refill costs 50 % more than the previous one.</summary>
    private int BuyRefillAndGetPrice()
    {
        // Set on each call, so purchases after a restart follow the same rule. A step limit of 0
        // means that the price keeps rising.
        var cost = Balance.EnergyRefillPriceConfig;
        (cost.InitialCost, cost.Multiplier, cost.CostStepLimit) = (10, 1.5f, 0);
        Tap("EnergyPanel");
        // Returns the price on the label, read before the tap; what is really charged must be
        // checked by the caller.
        var price = int.Parse(GetText("RefillGemPriceText"));
        Tap("GemRefillButton");
        return price;
    }
}
