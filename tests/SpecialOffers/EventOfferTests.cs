/*
 * Plays through the offers that sell event currency, from the tap that opens one to the gems and
 * currency that arrive. Most tests start from OpenHatTrickWithOffers, which joins the hat event,
 * enables offers and the store, restarts the game and leaves the event's popup open. From there
 * they tap, wait until a named popup accepts input, and compare balances. Clock shifts, restarts
 * and simulated crashes cover packs that arrive after their event has ended. Two tests use other
 * events, to check when an offer opens by itself and that it does not open twice.
 */
using Tests.GuessWhoTests;
using Tests.HatTrickTests;
using Tests.RecurringEventsTests;

namespace Tests.SpecialOfferTests;

/// <summary>The offers of currency for a running event, such as sticks for hats.</summary>
public sealed class EventOfferTests
{
    /// <summary>
    /// The same text finds the package by its product and the offer by its ID, so both
    /// configurations must use it.
    /// </summary>
    private const string StickPackId = "hat_sticks";

    /// <summary>
    /// The two spans add up to 28 days, so a test that applies one after the other lands in the
    /// next run of the event.
    /// </summary>
    private const int SecondsPerDay = 86_400,
        // The hat event runs for less than six days and returns every four weeks.
        SecondsUntilEventIsOver = 6 * SecondsPerDay,
        SecondsFromEventEndToNextRun = 22 * SecondsPerDay;

    private const int HatTrickSticksPerPack = 12,
        GemsPerPack = 40;

    [Fact]
    public void TheEventCurrencyOfferCanBeBoughtThreeTimes()
    {
        const string Hat = "HatTrickHatView/HatButton",
            PlusIcon = "HatTrickMainPopup/PlusIconForSpecialOffer";
        using var game = OpenHatTrickWithOffers();
        // The recorder must exist before the first purchase, or that report would be missing from
        // the list compared below.
        var reports = new RecordedBusEvents<AnalyticsEvents.PurchaseFinished>();
        int gemsBefore = game.User.Gem;
        BuyPack(tappedButton: Hat, packsLeft: 3);
        Assert.Equal(gemsBefore + GemsPerPack, game.User.Gem);
        BuyPack(tappedButton: PlusIcon, packsLeft: 2);
        Assert.Equal(gemsBefore + 2 * GemsPerPack, game.User.Gem);
        BuyPack(tappedButton: Hat, packsLeft: 1);
        Assert.Equal(gemsBefore + 3 * GemsPerPack, game.User.Gem);
        // Three packs are the limit. After the last one, the offer and the icon that leads to it
        // must both be gone.
        Assert.False(SpecialOfferHandler.Current!.HasOfferForEvent(game.HatTrickHandler));
        Assert.Null(HeadlessEngine.FindVisibleNode(PlusIcon));

        // The reports name the tapped button and the packs that were left.
        Assert.Equal(
            ["spend_attempt_packsleft_3", "icon_click_packsleft_2", "spend_attempt_packsleft_1"],
            reports.Select(report => report.Reason.Split("_RE_currency_")[^1])
        );

        // The last purchase has to survive a crash exactly once: 12 sticks, because they were set
        // to zero before that purchase, and 120 gems for three packs.
        game.SimulateCrash();
        game.Start().RunFor(2);
        Assert.Equal(HatTrickSticksPerPack, game.StickCount);
        Assert.Equal(gemsBefore + 3 * GemsPerPack, game.User.Gem);

        void RemoveAllSticks() => game.HatTrickHandler.CurrentRun.SavedEvent.EventCurrency = 0;

        // Buys one pack and returns to the event's popup, so that calls can follow one another.
        // The expected number of packs is the one shown before the purchase, so it includes the
        // pack about to be bought.
        void BuyPack(string tappedButton, int packsLeft)
        {
            // Without sticks, a tap on the hat is an attempt to spend what the player lacks, which
            // opens the offer. It also makes the count after the purchase exactly that of one
            // pack.
            RemoveAllSticks();
            game.Tap(tappedButton);
            game.RunUntil(() => game.PopupName == nameof(SpecialOfferPopup) && game.AcceptsInput);
            game.RunFor(1);
            Assert.Equal($"{packsLeft} left for you", PopupManager.FindActivePopup<SpecialOfferPopup>()!.RemainingPackagesText!.Text);
            game.Tap("PackageViews/PurchaseButton");
            game.ConfirmPurchase();
            game.RunUntil(() => game.PopupName == nameof(PurchaseCompletePopup) && game.AcceptsInput);
            game.RunFor(1);
            game.PressKey(Key.Escape);
            game.RunUntil(() => game.PopupName == nameof(HatTrickMainPopup) && game.AcceptsInput);
            Assert.Equal(HatTrickSticksPerPack, game.StickCount);
        }
    }

    [Fact]
    public void APackPaidDuringTheEventButReceivedLaterGrantsItsGemsAtOnceAndItsSticksInTheNextEventRun()
    {
        using var game = OpenHatTrickWithOffers();
        int gemsBefore = game.User.Gem;
        // The purchase is started directly, without the offer's popup, because this test is about
        // what happens after payment.
        PurchaseButton.StartPurchase(IAPController.GetPackagesConfig().FindPackageByProductId(StickPackId)!);
        game.ConfirmPurchase();
        // The game crashes before it grants the pack.
        game.SimulateCrash();
        // The clock moves while the game is down, so the event is already over when the next start
        // finds the paid pack.
        game.ShiftClock(SecondsUntilEventIsOver);
        game.Start();
        game.RunUntil(() => game.PopupName == nameof(PurchaseCompletePopup));
        Assert.Equal(
            Localizer.GetText("key_purchase_later"),
            PopupManager.FindActivePopup<PurchaseCompletePopup>()!.PostponedItemsText.Text
        );
        Assert.False(game.HatTrickHandler.IsActive);
        // Gems do not depend on the event and arrive now. Only the sticks are postponed, as the
        // popup's text says.
        Assert.Equal(gemsBefore + GemsPerPack, game.User.Gem);

        ClosePurchasePopup();

        // Together with the earlier shift, this makes 28 days since the purchase, when the event
        // runs again.
        game.Restart(SecondsFromEventEndToNextRun);
        game.GoHome();
        game.JoinNextEventRun();
        game.RunFor(1);
        // A new run begins with 3 sticks, so the player must hold 15 after the postponed 12 are
        // added.
        const int SticksAtStart = 3;
        Assert.Equal(SticksAtStart + HatTrickSticksPerPack, game.StickCount);
        // The stored entry must be removed once it is granted, or the sticks could be granted
        // again.
        Assert.Empty(game.GameRoot.PlayerSave.GetPopupOffersEntity().WaitingForEvents);

        void ClosePurchasePopup()
        {
            game.RunFor(1);
            game.PressKey(Key.Escape);
            game.RunFor(3);
        }
    }

    [Fact]
    public void APackBoughtAfterItsEventGrantsItsGemsAtOnceAndKeepsItsSticksForTheNextEventRun()
    {
        using var game = OpenHatTrickWithOffers();
        // The player has already seen the end popup, so the event is inactive.
        game.HatTrickHandler.OnEndPopupShown();
        game.Restart(SecondsUntilEventIsOver);
        game.RunFor(2);
        Assert.False(game.HatTrickHandler.IsAvailable);
        // The balance is read after the restart, so the difference below comes from the purchase
        // alone.
        int gemsBefore = game.User.Gem;
        PurchaseButton.StartPurchase(IAPController.GetPackagesConfig().FindPackageByProductId(StickPackId)!);
        game.ConfirmPurchase();
        game.RunUntil(() => game.PopupName == nameof(PurchaseCompletePopup));
        Assert.Equal(
            Localizer.GetText("key_purchase_later"),
            PopupManager.FindActivePopup<PurchaseCompletePopup>()!.PostponedItemsText.Text
        );
        Assert.Equal(gemsBefore + GemsPerPack, game.User.Gem);
        // The sticks are kept in the save as a single entry until the next run of the event.
        var itemsForNextRun = Assert.Single(game.GameRoot.PlayerSave.GetPopupOffersEntity().WaitingForEvents);
        Assert.Equal(HatTrickSticksPerPack, itemsForNextRun.Contents.EventCurrency);
    }

    [Fact]
    public void ClosingTheEventShowsItsOfferOnceFromTheConfiguredLevelOn()
    {
        using var game = StartHatTrickAtEventLevel(FirstEventLevelWithOffer);
        // The same closing is done twice at level 4. The first shows the offer, and the second
        // must not, because it has been shown.
        Assert.True(IsOfferShownAfterClosingHatTrick(game));
        Assert.False(IsOfferShownAfterClosingHatTrick(game));
    }

    [Fact]
    public void ClosingTheEventBeforeTheConfiguredLevelShowsNoOffer()
    {
        // Level 3 is one below the threshold. The second closing shows that the first did not
        // merely delay the offer.
        using var game = StartHatTrickAtEventLevel(FirstEventLevelWithOffer - 1);
        Assert.False(IsOfferShownAfterClosingHatTrick(game));
        Assert.False(IsOfferShownAfterClosingHatTrick(game));
    }

    private const int FirstEventLevelWithOffer = 4;

    /// <summary>
    /// Returns a game that stands on the home screen with the given event level. The caller owns it
    /// and must dispose of it.
    /// </summary>
    private static HeadlessGame StartHatTrickAtEventLevel(int eventLevel)
    {
        var game = OpenHatTrickWithOffers();
        game.CallCheat("SetHatLevel", $"level={eventLevel}");
        // Home comes before the counting below, because the limit applies to one visit there.
        game.GoHome();
        // The offer ignores the limit of automatic popups.
        for (var popup = 0; popup < AutoPopupRules.MaxPopupsPerHomeVisit; popup++)
            PopupManager.AutoPopupRules.CountPopupOpenedWithoutRequest();
        return game;
    }

    /// <summary>
    /// Opens the event from the home screen, closes it, and tells whether the offer followed. An
    /// offer that appears is closed too, so that the next call finds the home screen again.
    /// </summary>
    private static bool IsOfferShownAfterClosingHatTrick(HeadlessGame game)
    {
        game.Tap("RecurringEventHomeIcon/Button");
        game.RunUntil(() => game.PopupName == nameof(HatTrickMainPopup) && game.AcceptsInput);
        game.RunFor(1);
        game.PressKey(Key.Escape);
        game.RunFor(3);
        var isOffered = game.PopupName == nameof(SpecialOfferPopup);
        if (isOffered)
            game.PressKey(Key.Escape);
        game.RunFor(2);
        return isOffered;
    }

    /// <param name="isOnTheWayToPlay">True if the player leaves the event's popup by its play button instead of closing it.</param>
    [Theory]
    [InlineData("MiniBoardProgression", false)]
    [InlineData("PinataParty", true)]
    [InlineData("AirRace", false)]
    [InlineData("GuessWho", false)]
    public void LeavingAnEventShowsItsOfferOnceAndOnlyAtTheConfiguredStep(string name, bool isOnTheWayToPlay)
    {
        using var game = new RecurringEventTestGame(name);
        var (eventHandler, offer) = StartEventWithOffer(game, name);
        const int CurrentStep = 2;
        // The event stays at step 2 while the offer's step changes: at 3 nothing is shown, at 2
        // the offer appears, and at 2 again it has been used up.
        eventHandler.CurrentRun.SavedEvent.Step = CurrentStep;
        Assert.False(IsOfferedAfterLeaving(offerStep: CurrentStep + 1));
        Assert.True(IsOfferedAfterLeaving(offerStep: CurrentStep));
        // The offer has already been shown.
        Assert.False(IsOfferedAfterLeaving(offerStep: CurrentStep));

        bool IsOfferedAfterLeaving(int offerStep)
        {
            offer.StepTrigger = [offerStep];
            game.RunFor(1);
            // The offer must be available here, so that a false result can only mean that it was
            // not opened, and not that it was missing.
            Assert.True(SpecialOfferHandler.Current!.HasOfferForEvent(eventHandler));
            eventHandler.OpenEventPopup();
            // The popup's type differs from event to event, so any open popup that accepts input
            // will do.
            game.RunUntil(() => game.PopupName != "none" && game.AcceptsInput);
            game.RunFor(1);
            if (isOnTheWayToPlay)
                game.Tap("PlayButton");
            else
                game.PressKey(Key.Escape);
            game.RunFor(4);
            var isOffered = game.PopupName == nameof(SpecialOfferPopup);
            // Whatever followed is closed, and the game returns home, so the next call starts from
            // the same place.
            game.CloseAllPopups();
            game.GoHomeAndCloseAllPopups();
            return isOffered;
        }
    }

    /// <summary>
    /// The player taps two tiles with one hammer. The second tap opens the offer, and spending the hammer would open it again.
    /// </summary>
    [Fact]
    public void AnOfferOpenedByThePlayerIsNotOpenedAgainAutomatically()
    {
        using var game = new GuessWhoTestGame();
        game.JoinEvent();
        HeadlessGame.EnableGameFeatures("SpecialOffers");
        HeadlessGame.SetPaymentStoreEnabled(true);
        game.Restart();
        game.GoHomeAndClosePopupsUntil(() => false);
        var offer = SpecialOfferHandler.Current!.FindOfferConfig("guess_hammers")!;
        // The configuration already opens the offer on a tap without currency. Opening it
        // automatically is switched on as well, so both triggers could fire here.
        Assert.True(offer.NoCurrencyTriggerTap);
        offer.NoCurrencyTriggerAuto = true;
        const int OneHammer = 1;
        game.GuessWhoHandler.CurrentRun.SavedEvent.EventCurrency = OneHammer;
        game.GuessWhoHandler.OpenEventPopup();
        game.RunUntil(() => game.PopupName == nameof(GuessWhoMainPopup) && game.AcceptsInput);
        // The two tiles are picked before the first tap. Without ToList, the search would go on
        // between the taps, while the wall may be changing.
        foreach (var tile in game.GuessWhoHandler.CurrentWall.Cells.Where(cell => cell.Item == null).Take(2).ToList())
            game.TapTile(tile.Position.x, tile.Position.y);
        game.RunFor(3);
        Assert.Equal(nameof(SpecialOfferPopup), game.PopupName);
        // The event's popup and one offer make two. A second opening would leave three.
        const int EventAndOneOffer = 2;
        Assert.Equal(EventAndOneOffer, PopupManager.GetActivePopupCount());
    }

    /// <summary>The popup for the purchase covers the icon at first.</summary>
    [Fact]
    public void EventCurrencyBoughtAtHomeFliesIntoTheEventIconWhenThePurchasePopupCloses()
    {
        const string Badge = "RecurringEventHomeIcon/Badge",
            FlyingCurrency = "AnimatedEventCurrency";
        using var game = OpenHatTrickWithOffers();
        OpenOfferByLeavingEventWithoutSticks();
        game.Tap("PackageViews/PurchaseButton");
        game.ConfirmPurchase();
        game.RunUntil(() => game.PopupName == nameof(PurchaseCompletePopup) && game.AcceptsInput);
        // The sticks are already counted while the popup is open; only their flight has to wait.
        Assert.Equal(HatTrickSticksPerPack, game.StickCount);
        game.RunFor(2);
        // This looks through all nodes and not just the visible ones, so the animation must not
        // even exist yet.
        Assert.Null(Node.Root.GetSelfAndDescendants().FirstOrDefault(node => node.Name == FlyingCurrency));

        game.PressKey(Key.Escape);
        game.RunUntil(() => HeadlessEngine.FindVisibleNode(FlyingCurrency) != null);
        // The badge stays hidden during the flight and comes back with the new count, so it does
        // not show the sticks before they land.
        Assert.Null(HeadlessEngine.FindVisibleNode(Badge));
        game.RunUntil(() => HeadlessEngine.FindVisibleNode(Badge) != null);
        Assert.Equal($"{HatTrickSticksPerPack}", HeadlessEngine.FindVisibleNode(Badge)!.GetComponentInChildren<Label>()!.Text);

        // Level 4 is the first at which closing the event brings up the offer. The sticks are set
        // to zero so that the badge must read exactly 12 after the purchase.
        void OpenOfferByLeavingEventWithoutSticks()
        {
            game.CallCheat("SetHatLevel", $"level={FirstEventLevelWithOffer}");
            game.GoHome();
            game.HatTrickHandler.CurrentRun.SavedEvent.EventCurrency = 0;
            game.Tap("RecurringEventHomeIcon/Button");
            game.RunUntil(() => game.PopupName == nameof(HatTrickMainPopup) && game.AcceptsInput);
            game.RunFor(1);
            game.PressKey(Key.Escape);
            game.RunUntil(() => game.PopupName == nameof(SpecialOfferPopup) && game.AcceptsInput);
        }
    }

    [Fact]
    public void AnOfferWithALastChanceAsksForConfirmationBeforeItCloses()
    {
        using var game = OpenHatTrickWithOffers();
        // The last chance is switched on for this offer here, before its popup is opened.
        SpecialOfferHandler.Current!.FindOfferConfig(StickPackId)!.ShowLastChance = true;
        game.Tap("HatTrickMainPopup/PlusIconForSpecialOffer");
        game.RunUntil(() => game.PopupName == nameof(SpecialOfferPopup) && game.AcceptsInput);
        game.PressKey(Key.Escape);
        game.RunFor(1);
        Assert.Equal(nameof(DeclineOfferPopup), game.PopupName);
        // The second Escape declines for good. It must close the question and the offer behind it,
        // which leaves the event's popup in front.
        game.PressKey(Key.Escape);
        game.RunFor(1);
        Assert.Equal(nameof(HatTrickMainPopup), game.PopupName);
    }

    /// <summary>Joins an event and returns to the home screen. An event without an offer gets that of another event.</summary>
    private static (RecurringEventHandlerBase Handler, SpecialOfferConfig Offer) StartEventWithOffer(
        RecurringEventTestGame game,
        string name
    )
    {
        game.AcceptInvitation();
        HeadlessGame.EnableGameFeatures("SpecialOffers");
        HeadlessGame.SetPaymentStoreEnabled(true);
        game.Restart();
        game.GoHomeAndCloseAllPopups();
        var id = RecurringEventTestGame.EventIdsAndSecondsUntilStartByName[name].ID;
        var offers = SpecialOfferHandler.Current!.Schedule.Offers.FeatureOffers;
        // Offers name their event by its ID as text. If none belongs to this event, the offer
        // dolls_van is borrowed, and the next line ties it to the event so that the handler finds
        // it.
        var offer = offers.Find(each => each.FeatureID == $"{id}") ?? offers.Find(each => each.OfferID == "dolls_van")!;
        offer.FeatureID = $"{id}";
        return (CurrentGame.Features!.FindRecurringEvent<RecurringEventHandlerBase>(id)!, offer);
    }

    /// <summary>
    /// Returns a game with the event's popup open and ready for input, so callers can tap its
    /// buttons at once. The caller must dispose of it.
    /// </summary>
    private static HatTrickTestGame OpenHatTrickWithOffers()
    {
        var game = new HatTrickTestGame();
        game.JoinEvent();
        HeadlessGame.EnableGameFeatures("SpecialOffers");
        HeadlessGame.SetPaymentStoreEnabled(true);
        // The restart follows the two switches, so the game starts with offers and the store
        // enabled.
        game.Restart();
        game.GoHome();
        game.Tap("RecurringEventHomeIcon/Button");
        game.RunUntil(() => game.PopupName == nameof(HatTrickMainPopup) && game.AcceptsInput);
        game.RunFor(1);
        return game;
    }
}
