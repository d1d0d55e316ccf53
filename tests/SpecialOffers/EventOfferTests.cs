using Tests.GuessWhoTests;
using Tests.HatTrickTests;
using Tests.RecurringEventsTests;

namespace Tests.SpecialOfferTests;

/// <summary>What an event sells while it runs.</summary>
public sealed class EventOfferTests
{
    [Fact]
    public void A_player_without_sticks_can_buy_a_hatful_three_times_and_a_crash_pays_it_once()
    {
        using var game = Begin();
        var reports = new Heard<ReportEvents.PurchaseFinished>();
        int gems = game.User.Gem;
        for (int sold = 1; sold <= 3; sold++)
        {
            game.Trick.RecurringEventEntity.EventCurrency = 0;
            game.Tap(sold == 2 ? "HatTrickMainPopup/OfferPlusIcon" : "HatTrickHatView/ClickButton");
            game.RunUntil(() => game.PopupName == nameof(SpecialOfferPopup) && game.AcceptsInput);
            game.RunFor(1);
            Assert.Equal($"{4 - sold} left for you", PopupManager.FindActivePopup<SpecialOfferPopup>()!.PacksLeftText!.Text);
            game.Tap("PackageViews/PurchaseButton");
            game.ConfirmPurchase();
            game.RunUntil(() => game.PopupName == nameof(PurchaseCompletePopup) && game.AcceptsInput);
            game.RunFor(1);
            game.PressKey(Key.Escape);
            game.RunUntil(() => game.PopupName == nameof(HatTrickMainPopup) && game.AcceptsInput);
            Assert.Equal((12, gems + 40 * sold), (game.Sticks, game.User.Gem));
        }

        Assert.Equal(
            ["spend_attempt_packsleft_3", "icon_click_packsleft_2", "spend_attempt_packsleft_1"],
            reports.Select(report => report.Reason.Split("_RE_currency_")[^1])
        );
        // With the last pack the way to the offer is gone, also in the popup that is still open.
        Assert.False(game.Trick.HasOffer);
        Assert.Null(HeadlessEngine.FindVisibleNode("HatTrickMainPopup/OfferPlusIcon"));
        game.SimulateCrash();
        game.Start().RunFor(2);
        Assert.Equal((12, gems + 120), (game.Sticks, game.User.Gem));
    }

    [Fact]
    public void Of_an_order_that_arrives_after_the_event_only_its_currency_waits_for_the_next_turn()
    {
        using var game = Begin();
        int gems = game.User.Gem;
        PurchaseButton.StartPurchase(IAPController.GetPackagesConfig().FindPackageByProductId("hat_sticks")!);
        game.ConfirmPurchase();
        game.SimulateCrash();
        game.ShiftClock(6 * 24 * 3600);
        game.Start();
        game.RunUntil(() => game.PopupName == nameof(PurchaseCompletePopup));
        Assert.Equal(
            Localizer.GetText("key_purchase_later"),
            PopupManager.FindActivePopup<PurchaseCompletePopup>()!.PostponedItemsText.Text
        );
        Assert.Equal((false, gems + 40), (game.Trick.IsActive, game.User.Gem));

        game.RunFor(1);
        game.PressKey(Key.Escape);
        game.RunFor(3);
        game.Restart(22 * 24 * 3600);
        game.GoHome();
        game.JoinAfterFarewell();
        game.RunFor(1);
        Assert.Equal(3 + 12, game.Sticks);
        Assert.Empty(game.Master.BoardEntity.GetOffers().WaitingForEvents);
    }

    /// <summary>The payment took days, and the event has said farewell in the meantime.</summary>
    [Fact]
    public void An_order_that_finds_its_event_asleep_does_not_wait_for_the_next_turn()
    {
        using var game = Begin();
        game.Trick.OnEndPopupShown();
        game.Restart(6 * 24 * 3600);
        game.RunFor(2);
        Assert.False(game.Trick.IsInitialized);
        int gems = game.User.Gem;
        PurchaseButton.StartPurchase(IAPController.GetPackagesConfig().FindPackageByProductId("hat_sticks")!);
        game.ConfirmPurchase();
        game.RunUntil(() => game.PopupName == nameof(PurchaseCompletePopup));
        Assert.Equal(
            Localizer.GetText("key_purchase_later"),
            PopupManager.FindActivePopup<PurchaseCompletePopup>()!.PostponedItemsText.Text
        );
        Assert.Equal(gems + 40, game.User.Gem);
        Assert.Equal(12, Assert.Single(game.Master.BoardEntity.GetOffers().WaitingForEvents).Contents.EventCurrency);
    }

    [Theory]
    [InlineData(3, false)]
    [InlineData(4, true)]
    public void From_its_step_on_it_is_offered_once_as_the_event_is_left(int level, bool isOffered)
    {
        using var game = Begin();
        game.CallCheat("SetHatLevel", $"level={level}");
        game.GoHome();
        // However much has come by itself.
        for (var others = 0; others < AutoPopupRules.MaxPopupsPerHomeVisit; others++)
            PopupManager.AutoPopupRules.OnEventEndPopupOpened();
        foreach (bool expected in (bool[])[isOffered, false])
        {
            game.Tap("RecurringEventHomeIcon/Button");
            game.RunUntil(() => game.PopupName == nameof(HatTrickMainPopup) && game.AcceptsInput);
            game.RunFor(1);
            game.PressKey(Key.Escape);
            game.RunFor(3);
            Assert.Equal(expected, game.PopupName == nameof(SpecialOfferPopup));
            if (expected)
                game.PressKey(Key.Escape);
            game.RunFor(2);
        }
    }

    /// <summary>Whatever its popup is like, and whichever way she leaves it.</summary>
    [Theory]
    [InlineData("MiniBoardProgression", false)]
    [InlineData("PinataParty", true)]
    [InlineData("AirRace", false)]
    [InlineData("GuessWho", false)]
    public void AnyEventMakesItsOfferOnceAndOnlyWhereItIsDue(string name, bool isOnTheWayToPlay)
    {
        using var game = new TimedEvent(name);
        var (turn, offer) = Sell(game, name);
        turn.RecurringEventEntity.Step = 2;
        Assert.Equal([false, true, false], ((int[])[3, 2, 2]).Select(IsOfferedAsSheLeaves));

        bool IsOfferedAsSheLeaves(int dueAt)
        {
            offer.StepTrigger = [dueAt];
            game.RunFor(1);
            Assert.True(turn.HasOffer);
            turn.OpenPopup();
            game.RunUntil(() => game.PopupName != "none" && game.AcceptsInput);
            game.RunFor(1);
            if (isOnTheWayToPlay)
                game.Tap("PlayButton");
            else
                game.PressKey(Key.Escape);
            game.RunFor(4);
            var isOffered = game.PopupName == nameof(SpecialOfferPopup);
            game.ListenFor(() => false);
            game.ComeHomeTo(() => false);
            return isOffered;
        }
    }

    /// <summary>She taps one tile more than she has hammers, and the last one still falls.</summary>
    [Fact]
    public void AnOfferThatSheHasCalledUpDoesNotComeOnceMoreByItself()
    {
        using var game = new CaseGame();
        game.Join();
        HeadlessEngine.EnableFeatures("SpecialOffers");
        HeadlessEngine.SetPaymentStoreOpen(true);
        game.Restart();
        game.ComeHomeTo(() => false);
        var offer = SpecialOfferHandler.FindOfferConfig("guess_hammers")!;
        Assert.True(offer.NoCurrencyTriggerTap);
        offer.NoCurrencyTriggerAuto = true;
        game.Case.RecurringEventEntity.EventCurrency = 1;
        game.Case.OpenPopup();
        game.RunUntil(() => game.PopupName == nameof(GuessWhoMainPopup) && game.AcceptsInput);
        foreach (var tile in game.Case.TileArea.Cells.Where(cell => cell.Item == null).Take(2).ToList())
            game.Hit(tile.Position.x, tile.Position.y);
        game.RunFor(3);
        Assert.Equal((nameof(SpecialOfferPopup), 2), (game.PopupName, PopupManager.GetActivePopupCount()));
    }

    [Fact]
    public void What_an_event_sold_at_home_leaps_into_its_icon_and_is_counted_there()
    {
        const string badge = "RecurringEventHomeIcon/Badge";
        using var game = Begin();
        game.CallCheat("SetHatLevel", "level=4");
        game.GoHome();
        game.Trick.RecurringEventEntity.EventCurrency = 0;
        game.Tap("RecurringEventHomeIcon/Button");
        game.RunUntil(() => game.PopupName == nameof(HatTrickMainPopup) && game.AcceptsInput);
        game.RunFor(1);
        game.PressKey(Key.Escape);
        game.RunUntil(() => game.PopupName == nameof(SpecialOfferPopup) && game.AcceptsInput);
        game.Tap("PackageViews/PurchaseButton");
        game.ConfirmPurchase();
        game.RunUntil(() => game.PopupName == nameof(PurchaseCompletePopup) && game.AcceptsInput);
        Assert.Equal(12, game.Sticks);
        // Not behind the thanks for it.
        game.RunFor(2);
        Assert.Null(Node.Root.GetSelfAndDescendants().FirstOrDefault(node => node.Name == "AnimatedEventCurrency"));
        game.PressKey(Key.Escape);
        game.RunUntil(() => HeadlessEngine.FindVisibleNode("AnimatedEventCurrency") != null);
        Assert.Null(HeadlessEngine.FindVisibleNode(badge));
        game.RunUntil(() => HeadlessEngine.FindVisibleNode(badge) != null);
        Assert.Equal("12", HeadlessEngine.FindVisibleNode(badge)!.GetComponentInChildren<Label>()!.Text);
    }

    [Fact]
    public void Some_offers_ask_before_they_let_go()
    {
        using var game = Begin();
        SpecialOfferHandler.FindOfferConfig("hat_sticks")!.ShowLastChance = true;
        game.Tap("HatTrickMainPopup/OfferPlusIcon");
        game.RunUntil(() => game.PopupName == nameof(SpecialOfferPopup) && game.AcceptsInput);
        game.PressKey(Key.Escape);
        game.RunFor(1);
        Assert.Equal(nameof(LastChancePopup), game.PopupName);
        game.PressKey(Key.Escape);
        game.RunFor(1);
        Assert.Equal(nameof(HatTrickMainPopup), game.PopupName);
    }

    /// <summary>She has joined, and is at home with the store open. An event that sells nothing today gets another's offer.</summary>
    private static (RecurringEventHandlerBase Turn, SpecialOfferConfig Offer) Sell(TimedEvent game, string name)
    {
        game.Join();
        HeadlessEngine.EnableFeatures("SpecialOffers");
        HeadlessEngine.SetPaymentStoreOpen(true);
        game.Restart();
        game.ComeHomeTo(() => false);
        var id = TimedEvent.Turns[name].ID;
        var plan = game.Master.SpecialOffersConfig!.FeatureOffers;
        var offer = plan.Find(each => each.FeatureID == $"{id}") ?? plan.Find(each => each.OfferID == "dolls_van")!;
        offer.FeatureID = $"{id}";
        return (CurrentGame.Features!.GetHandlerEvenIfUninitialized<RecurringEventHandlerBase>(id)!, offer);
    }

    /// <summary>In the hall, with the store open.</summary>
    private static HatShow Begin()
    {
        var game = new HatShow();
        game.Join();
        HeadlessEngine.EnableFeatures("SpecialOffers");
        HeadlessEngine.SetPaymentStoreOpen(true);
        game.Restart();
        game.GoHome();
        game.Tap("RecurringEventHomeIcon/Button");
        game.RunUntil(() => game.PopupName == nameof(HatTrickMainPopup) && game.AcceptsInput);
        game.RunFor(1);
        return game;
    }
}
