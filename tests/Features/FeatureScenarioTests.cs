/*
 * Plays features in a headless game and compares what each step leaves behind with a recorded
 * snapshot. A test starts a game, often through StartOnHomeScreen or as a RecurringEventTestGame,
 * and hands it to a FeatureScenario that performs and records one step after another. The steps
 * run at once and in the order of the chain, so each one relies on the screen that the step before
 * has left. Local functions hold steps that need more than a tap, and they reach the running game
 * also through static members such as CurrentGame and PopupManager. Every test disposes of its
 * game at the end.
 */
using Tests.RecurringEventsTests;
using Tests.TasksTests;

namespace Tests.FeaturesTests;

/// <summary>Plays each feature as a player would.</summary>
public sealed partial class FeatureScenarioTests
{
    /// <summary>
    /// The last two are waits in game time. A shorter one would let the next step of the prize
    /// wheel begin while the wheel still turns or the ad clip still plays.
    /// </summary>
    private const int SecondsPerDay = 86_400,
        SecondsUntilWheelStops = 4,
        SecondsUntilAdClipEnds = 7;
    /// <summary>
    /// Each key becomes one run of the theory below, so an event that is added to the dictionary is
    /// played as well and needs a snapshot of its own.
    /// </summary>
    public static TheoryData<string> EventNames => [.. RecurringEventTestGame.EventIdsAndSecondsUntilStartByName.Keys];

    /// <summary>
    /// Looked up at each use, so that a test works with the album of the running game. It throws if
    /// there is no manager or no current album, so it may only be used after the start.
    /// </summary>
    private static CardAlbum CardAlbum => CardAlbumManager.Current!.CurrentAlbum!;

    /// <summary>
    /// Plays one event from the first visit to its next run four weeks later, with the same steps
    /// for each event. The name selects the game, the additional taps and the snapshot.
    /// </summary>
    [TheoryWithGameFonts]
    [MemberData(nameof(EventNames))]
    public void PlayingAnEventMatchesItsSnapshot(string name)
    {
        using var game = new RecurringEventTestGame(name);
        var scenario = new FeatureScenario(game).Tap("PlayButton").Tap("InfoButton").PressEscape();
        // For an event without buttons of its own the array is empty, and the scenario goes
        // straight on.
        foreach (var button in GetButtonsToTapInEventPopup(name))
            scenario.Tap(button);
        // Only this event has a screen that is scrolled before it is closed.
        if (name == "GalacticDream")
            scenario.PerformActionAndRecord("up to the stars", () => game.ScrollWheel("px:560,1300", 10));
        // The chain earns a reward at home and one on the board, then moves the clock one second
        // past the end. The coins before and after that moment show that an event counts them only
        // while it runs. The restart leads to the next run, where earning and claiming must work
        // again from the beginning.
        scenario
            .PressEscape()
            .PerformActionAndRecord("earn", game.EarnFeatureReward)
            .PerformActionAndRecord("claim", game.StartClaimingReward)
            .PerformActionAndRecord("what the shows leave behind", game.CloseRewardPresentations)
            .PerformActionAndRecord("see it through", game.CloseAllPopups)
            .PerformActionAndRecord("to the board and home", game.GoHomeAndCloseAllPopups)
            .PerformActionAndRecord("to the board", game.GoToBoard)
            .PerformActionAndRecord("earn", game.EarnFeatureReward)
            .PerformActionAndRecord("coins while it runs", GetCoins)
            .PerformActionAndRecord("a tap for 10 energy", () => SpendEnergyOnSpawner(game, 10))
            .PerformActionAndRecord("a tap for 60 energy", () => SpendEnergyOnSpawner(game, 60))
            .PerformActionAndRecord("look on", () => game.RunFor(3))
            .Tap("PopupButton")
            .PerformActionAndRecord("see it through", game.CloseAllPopups)
            .PerformActionAndRecord("time is up", () => game.ShiftClock(game.SecondsUntilFeatureEnds + 1))
            .PerformActionAndRecord("coins that come too late", GetCoins)
            .Tap("PopupButton")
            .PressEscape()
            .PressEscape()
            .PerformActionAndRecord("home", game.GoHomeAndCloseAllPopups)
            // Four weeks after its first start, the event takes place again.
            .PerformRestartAndRecord("its next turn", game.RestartAtNextEventRun)
            .Tap("PlayButton")
            .PerformActionAndRecord("earn", game.EarnFeatureReward)
            .PressEscape()
            .PerformActionAndRecord("claim", game.StartClaimingReward)
            .PerformActionAndRecord("see it through", game.CloseAllPopups)
            .CompareWithSnapshot(name);

        // Some events give points for coins.
        void GetCoins() => game.User.ChangeCoins(5, reason: "found");
    }

    [FactWithGameFonts]
    public void PlayingTwoEventsAtTheSameTimeMatchesTheSnapshot()
    {
        // The game starts with the first event alone. 9 * 86,400 = 777,600 seconds later the
        // second one runs too, and the first has not ended yet.
        const double SecondsUntilBothEventsRun = 9 * SecondsPerDay;
        using var game = new RecurringEventTestGame("HatTrick");
        // The second event and the offers are enabled before the restart, which then starts the
        // game with them.
        HeadlessGame.EnableGameFeatures("DateNight", "SpecialOffers");
        HeadlessGame.SetPaymentStoreEnabled(true);
        game.Restart(SecondsUntilBothEventsRun);
        game.GoHomeAndCloseAllPopups();
        new FeatureScenario(game)
            .PerformActionAndRecord("buy for the one", BuyWandsForHatTrick)
            .ConfirmPurchase()
            .Tap("ContinueButton")
            .PerformActionAndRecord("look at the other", OpenDateNight)
            .PerformActionAndRecord("time is up for the one", EndHatTrick)
            .PressEscape()
            .PerformActionAndRecord("see it through", game.CloseAllPopups)
            .Tap("PlayButton")
            .CompareWithSnapshot("TwoEvents");

        // Starts the purchase by its product ID, without a button on the screen. The payment is
        // only completed by ConfirmPurchase, which is recorded as a step of its own.
        static void BuyWandsForHatTrick() =>
            PurchaseButton.StartPurchase(IAPController.GetPackagesConfig().FindPackageByProductId("hat_sticks")!);

        // Opens the popup through the handler, because the step before ended in another event's
        // purchase and not at an icon.
        static void OpenDateNight() => CurrentGame.Features!.GetHandler<RecurringEventHandlerBase>(FeatureIDs.DateNight)!.OpenEventPopup();

        // The seconds belong to the event that the game was created for, so one second more ends
        // that event while the popup of the other one is open.
        void EndHatTrick() => game.ShiftClock(game.SecondsUntilFeatureEnds + 1);
    }

    /// <summary>The player's level is one too low for the event.</summary>
    [TheoryWithGameFonts]
    [InlineData("MiniBoardProgression", 7)]
    public void AnEventThatNeedsAHigherLevelMatchesItsSnapshot(string name, int levelBeforeUnlock)
    {
        using var game = new HeadlessGame();
        HeadlessGame.EnableGameFeatures(name);
        game.StartAnalyticsReportJournal();
        // The second argument moves the clock into the event's run, so that only the level keeps
        // the player out: 7 in the case above.
        game.StartAtLevel(levelBeforeUnlock, RecurringEventTestGame.EventIdsAndSecondsUntilStartByName[name].SecondsLater);
        // The first visit only has room for a discovery box and the daily gift.
        game.GoHomeAndClosePopupsUntil(() => false);
        game.Tap("PlayButton");
        // The result is asserted because the loop may also end without the popup, and the next
        // step would then fail with a less clear message.
        Assert.True(GoHomeUntilEventPopupOpens());
        new FeatureScenario(game)
            .PerformActionAndRecord("great", () => game.TapNode(PopupManager.FindPopupInTopLayer<RecurringEventPopup>()!.PlayButton.Node))
            .Tap("RecurringEventHomeIcon/Button")
            .PressEscape()
            .PerformActionAndRecord("a level higher", () => game.CallCheat("SetPlayer", "Field=Level", $"Value={game.User.Level + 1}"))
            .PerformActionAndRecord("home", () => GoHomeUntilEventPopupOpens())
            .CompareWithSnapshot($"{name}-later");

        // The test for the base class accepts each popup of a recurring event, before the unlock
        // and after it. If no popup is open, the lookup gives null and the condition is false.
        bool GoHomeUntilEventPopupOpens() =>
            game.GoHomeAndClosePopupsUntil(() => PopupManager.FindPopupInTopLayer<BasePopup>() is RecurringEventPopupBase);
    }

    /// <summary>The player hits the piñata with sweets.</summary>
    [FactWithGameFonts]
    public void HittingThePinataWithSweetsMatchesItsSnapshot()
    {
        // This is the item set of the sweets. With the level it forms the code of an item, such as
        // 4101_3 for level 3.
        const int Sweets = 4101;
        using var game = new RecurringEventTestGame("PinataParty");
        // The invitation and the popups after it must be gone before the board can take the taps
        // below.
        game.AcceptInvitation();
        game.CloseAllPopups();
        game.GoToBoard();
        var scenario = new FeatureScenario(game, hasClips: true);
        // Three levels are enough to show how the hit changes with the size of the sweet, and each
        // one is placed on the same cell that the sweet before has left.
        foreach (var level in (int[])[1, 3, 6])
            scenario.PerformActionAndRecord($"a sweet of level {level}", () =>
            {
                game.PutItem($"{Sweets}_{level}", 3, 4);
                // The first tap only selects the sweet.
                game.Tap("3,4");
                game.Tap("3,4");
            });
        // The level 2 sweet is tapped only once, so it is selected and not used, and its info
        // button appears.
        scenario
            .PerformActionAndRecord("what such a sweet is", () =>
            {
                game.PutItem($"{Sweets}_2", 3, 4);
                game.Tap("3,4");
                game.Tap("SelectedItemInfoPanel/InfoButton");
            })
            .PressEscape()
            // The sweet from the customer will be the only won item.
            .PerformActionAndRecord("all that she had won is on the board", () =>
            {
                // The list is emptied directly in the save, so the rewards area is asked to draw
                // itself again on the next line.
                game.User.RemoveAllWonItems();
                EventRaiser.RequestRewardsAreaUpdate();
            })
            .PerformActionAndRecord("a sweet from a customer", () => game.CompleteTask(game.TaskCards[0]))
            .CompareWithSnapshot("PinataParty-sweets");
    }

    /// <summary>Two rivals reach the goal before the player.</summary>
    [TheoryWithGameFonts]
    [InlineData("PoolRace")]
    [InlineData("AirRace")]
    public void FinishingARaceInThirdPlaceMatchesItsSnapshot(string name)
    {
        // The goal is set far higher than a race needs, so that one call finishes a racer. The
        // other numbers are the racers' places in the list, with the player first.
        const int Goal = 9999,
            Player = 0,
            FirstRival = 1,
            SecondRival = 2;
        // The cheat commands below expect the ID of the event, while the test is given its name.
        var id = RecurringEventTestGame.EventIdsAndSecondsUntilStartByName[name].ID;
        using var game = new RecurringEventTestGame(name);
        game.AcceptInvitation();
        game.CloseAllPopups();
        new FeatureScenario(game)
            .PerformActionAndRecord("one rival overtakes another, and both arrive", LetRivalsFinish)
            .PerformActionAndRecord("look on", game.StartClaimingReward)
            .PressEscape()
            .PerformActionAndRecord("and she", () => SetRacePoints(Player, Goal))
            .PerformActionAndRecord("look on", game.StartClaimingReward)
            .TapToContinue()
            .PerformActionAndRecord("see it through", game.CloseAllPopups)
            .PerformActionAndRecord("time is up", () => game.ShiftClock(game.SecondsUntilFeatureEnds + 1))
            .PressEscape()
            .CompareWithSnapshot($"{name}-third");

        void LetRivalsFinish()
        {
            // The player last saw the first rival in the lead.
            SetRacePoints(FirstRival, 50, lastSeenPoints: 50);
            // The order decides the places. The second rival arrives first and the first rival
            // after it, so the player can only become third.
            SetRacePoints(SecondRival, Goal);
            SetRacePoints(FirstRival, Goal);
        }

        // By default, the points that the player last saw stay as they are.
        void SetRacePoints(int racer, int points, int lastSeenPoints = -1) =>
            game.CallCheat("SetRacePoints", $"eventID={id}", $"racer={racer}", $"points={points}", $"seen={lastSeenPoints}");
    }

    /// <summary>On these pages, testers see how the rivals' points are calculated.</summary>
    [FactWithGameFonts]
    public void TheTesterPagesOfARaceMatchTheirSnapshot()
    {
        const int LevelWithRaces = 9;
        // The pages are opened through the debug panel, so the game runs as a developer's.
        using var game = new HeadlessGame(isDeveloper: true);
        HeadlessGame.EnableGameFeatures("PoolRace");
        // Starts at the level for races and moves the clock into the run of this one.
        game.StartAtLevel(LevelWithRaces, RecurringEventTestGame.EventIdsAndSecondsUntilStartByName["PoolRace"].SecondsLater);
        game.GoHomeAndClosePopupsUntil(() => game.PopupName == "none");
        // The player gets a point for each coin.
        game.User.ChangeCoins(30);
        // The points of the rivals depend on the time that has passed, so two intervals go by
        // before the pages are opened.
        game.CallCheat("PassRaceIntervals", "count=2");
        var scenario = new FeatureScenario(game).PerformActionAndRecord("open", () =>
            DebugPanelController.OpenFeatureStatePopup(FeatureIDs.PoolRace)
        );
        // The first page is open at the beginning, so its filter is tapped before any page button.
        // The tapped buttons are 1 + 4 + 3 = 8 in all, and the last three exist only on the page
        // that was opened last.
        const string RacerFilterOfFirstPage = "Memory/RacerFilterText";
        string[] otherPages = ["Profile", "Coins", "Record", "Utils"];
        string[] buttonsOfLastPage = ["RoseButton", "TealButton", "CreamButton"];
        foreach (var button in (string[])[RacerFilterOfFirstPage, .. otherPages, .. buttonsOfLastPage])
            scenario.Tap(button);
        // Goes back to an earlier page before the comparison, so the snapshot also shows that a
        // page can be opened twice.
        scenario.Tap("PageButtonsParent/Profile").CompareWithSnapshot("PoolRace-testers");
    }

    /// <summary>Some events open a popup after each step, also after the last one.</summary>
    [TheoryWithGameFonts]
    [InlineData("PinataParty")]
    [InlineData("DateNight")]
    public void CompletingTheLastStepOfAnEventMatchesItsSnapshot(string name)
    {
        using var game = new RecurringEventTestGame(name);
        game.AcceptInvitation();
        game.CloseAllPopups();
        // Skips the earlier steps, so that the points added next can complete the last one.
        game.SkipToLastStep();
        // The amount is larger than a step needs, so the last step is complete whatever its goal
        // is.
        game.CallCheat("AddEventPoints", $"eventID={RecurringEventTestGame.EventIdsAndSecondsUntilStartByName[name].ID}", "points=9999");
        new FeatureScenario(game)
            .Tap("RecurringEventHomeIcon/Button")
            .PerformActionAndRecord("play", () => game.TapNode(PopupManager.FindPopupInTopLayer<RecurringEventPopup>()!.PlayButton.Node))
            .PerformActionAndRecord("see it through", game.CloseAllPopups)
            .CompareWithSnapshot($"{name}-won");
    }

    [FactWithGameFonts]
    public void UsingTheCardAlbumMatchesItsSnapshot()
    {
        using var game = StartOnHomeScreen("CardAlbum");
        // Page 1 keeps one gap, which the step with the missing card needs, while page 2 is
        // complete and shows the other case.
        CardAlbumCheats.FillPage(1, missing: 1);
        CardAlbumCheats.FillPage(2);
        // The chain visits the star store first without stars and then with 600, so the same
        // button is recorded once when it refuses and once when it sells. It then turns to the
        // pages and ends the album while a page has been looked at, which leads to the last offer
        // and its refusal.
        new FeatureScenario(game)
            .PerformActionAndRecord("open", () => PopupManager.Open<CardAlbumMainPopup>(popup => popup.Initialize(CardAlbum)))
            .Tap("StarStoreButton")
            .Tap("RewardView/ClickButton")
            .Tap("CardPackBubble/InfoButton")
            .PressEscape()
            // The album has no stars yet.
            .Tap("StarStoreChestView/BuyButton")
            .PerformActionAndRecord("600 stars", () => CardAlbumCheats.SetAlbumStars(600))
            .Tap("StarStoreChestView/BuyButton")
            .TapToContinue()
            .TapToContinue()
            .PressEscape()
            .Tap("CardAlbumPageTile/TileButton")
            .Tap("CardAlbumPageView/CardButton")
            .PressEscape()
            .Tap("CardAlbumPageView/CardButton")
            .Tap("EnlargedCardView/CardButton")
            .PerformActionAndRecord("a card that she lacks", TapMissingCard)
            .PressEscape()
            .Tap("PageRightArrowButton")
            .Tap("PageLeftArrowButton")
            .Tap("PageBackButton")
            .PerformActionAndRecord("time is up", () => CardAlbumCheats.EndAlbum())
            .PressEscape()
            .Tap("DeclineOfferPopup/QuitButton")
            .TapToContinue()
            .CompareWithSnapshot("Book");

        // Page 1 was filled except for one card, so the pattern finds exactly that one. A view
        // without a card does not match the pattern and is passed over.
        void TapMissingCard() =>
            game.TapNode(
                Node.Root.GetComponentsInChildren<AlbumCardView>().First(icon => icon.Card is { IsOwned: false, PageId: 1 }).CardButton.Node
            );
    }

    [FactWithGameFonts]
    public void OpeningCardPacksMatchesItsSnapshot()
    {
        using var game = StartOnHomeScreen("CardAlbum");
        // With a single gap on page 1, the last missing card of the pack completes the page.
        CardAlbumCheats.FillPage(1, missing: 1);
        // Replaces the gems that the start has given, so the snapshot begins with a small known
        // amount.
        game.User.Gem = 12;
        const int PinkPack = 3;
        // A card is named by its page and its place on the page.
        const string OwnedCard = "1_1",
            LastMissingCardOfPage = "1_9",
            NewCard = "2_1";
        // The contents are arranged after the won pack was tapped and before the next tap goes on
        // to its cards, so they do not depend on chance. The offer to exchange cards is then
        // closed, declined and opened again before the cards are collected, which records each way
        // out of it.
        StartScenarioWithWonItem(game, new(ItemSetIDs.CardPack, PinkPack))
            .Tap("RewardsAreaController/Button")
            .PerformActionAndRecord("a card that she has, her last of a page, and a new one", () =>
                CardAlbumCheats.ArrangePack($"{OwnedCard} {LastMissingCardOfPage} {NewCard}")
            )
            .Tap("BackgroundButton")
            .Tap("ReplaceCardsButton")
            .PressEscape()
            .Tap("ReplaceCardsButton")
            .Tap("DeclineOfferPopup/QuitButton")
            .Tap("ReplaceCardsButton")
            .Tap("CollectButton")
            .PerformActionAndRecord("a large one, whose cards are not exchanged", WinLargePack)
            .Tap("RewardsAreaController/Button")
            .Tap("BackgroundButton")
            .Tap("BackgroundButton")
            .CompareWithSnapshot("Pack");

        // Puts a second pack among the won items, with eight known cards and with the exchange
        // turned off.
        void WinLargePack()
        {
            // Changes the configuration of the current album, so it holds for each pack that is
            // opened afterwards.
            CardAlbum.AlbumConfig.CardPackData.UseReplace = false;
            // Removes what is left from the first pack, so that the button of the rewards area
            // leads to the new one.
            game.User.RemoveAllWonItems();
            game.CallCheat("SpawnItem", $"ItemSet={ItemSetIDs.ShinyCardPack}", "ItemLevel=5");
            CardAlbumCheats.ArrangePack("1_1 1_2 1_3 2_1 2_2 2_3 3_1 3_2");
        }
    }

    [FactWithGameFonts]
    public void ExchangingACommonJokerForAMissingCardMatchesItsSnapshot()
    {
        using var game = StartOnHomeScreen("CardAlbum");
        // The gap matters for both kinds of card: the album has owned cards that the joker would
        // turn into stars, and missing ones that it can fill.
        CardAlbumCheats.FillPage(1, missing: 1);
        // Set before the joker is won, so that the rule already applies when the item is created.
        SetWhetherJokersExpire(doJokersExpire: false);
        // The first choice is an owned card, and the filter then leaves only missing ones, so the
        // second tap on the same path chooses another card.
        var scenario = StartScenarioWithWonItem(game, new(ItemSetIDs.Joker, 1))
            .Tap("RewardsAreaController/Button")
            .Tap("ChooseCardButton")
            // The album already has this card, so it would be exchanged for stars.
            .Tap("CardAlbumJokerPageRow/CardButton")
            .Tap("MissingCardsFilterButton")
            .Tap("CardAlbumJokerPageRow/CardButton");
        // The steps from the choice to the last tap are the same for both jokers. Only the choice
        // of the card differs.
        ExchangeJokerForChosenCard(scenario).CompareWithSnapshot("Joker-common");
    }

    [FactWithGameFonts]
    public void ExchangingAGoldenJokerThatExpiresMatchesItsSnapshot()
    {
        using var game = StartOnHomeScreen("CardAlbum");
        CardAlbumCheats.FillPage(1, missing: 1);
        // The timer is the difference from the test before, so the recorded popups also show the
        // time that is left.
        SetWhetherJokersExpire(doJokersExpire: true);
        // No filter is used here, and the first card button of the list is taken as it stands.
        var scenario = StartScenarioWithWonItem(game, new(ItemSetIDs.GoldenJoker, 1))
            .Tap("RewardsAreaController/Button")
            .Tap("ChooseCardButton")
            .Tap("CardAlbumJokerPageRow/CardButton");
        ExchangeJokerForChosenCard(scenario).CompareWithSnapshot("Joker-golden");
    }

    private static void SetWhetherJokersExpire(bool doJokersExpire)
    {
        // The time is given in milliseconds, and 3,600,000 are one hour. It is set in both cases,
        // but has an effect only while the timer is in use.
        const int MsPerHour = 3_600_000;
        (CardAlbum.AlbumConfig.UseJokerTimer, CardAlbum.AlbumConfig.JokerUseTime) = (doJokersExpire, MsPerHour);
    }

    /// <summary>Cancels the first confirmation.</summary>
    private static FeatureScenario ExchangeJokerForChosenCard(FeatureScenario scenario) =>
        scenario
            .Tap("ChooseCardButton")
            .PressEscape()
            .Tap("ChooseCardButton")
            .Tap("ConfirmButton")
            .Tap("TapToContinueButton")
            .TapToContinue();

    [FactWithGameFonts]
    public void PlayingASeasonMatchesItsSnapshot()
    {
        using var game = StartOnHomeScreen("SeasonPass");
        // One object serves the whole chain, because the game is not restarted before the
        // comparison at the end.
        var season = CurrentGame.Season!;
        // Opens the track directly, so the steps after a change of the points do not depend on an
        // icon that may be covered or out of view.
        void Open() => SeasonPassTrackPopup.OpenTrackPopup(season);
        // The chain goes through the kinds of pass in rising order: none, gold and super. In
        // between, the configuration is switched to a season with a single pass and back, which
        // changes what the offer shows. Later steps add 5000 points to reach the end of the track,
        // and the clock then moves past the end of the season. The extra second is needed because
        // the division by 1000 may drop a fraction.
        new FeatureScenario(game)
            .PerformActionAndRecord("70 points", () => SeasonPassCheats.AddSeasonPoints(70))
            .PerformActionAndRecord("open", Open)
            .Tap("FreeRewardTile/ClaimButton")
            .Tap("PaidRewardTile/ClickButton")
            .PressEscape()
            .PerformActionAndRecord("a present that waits for a pass", () => TapPaidPresent(1))
            .PerformActionAndRecord("a season with one pass", () => season.TrackConfig.SuperPassActive = false)
            .Tap("OfferButton")
            .PressEscape()
            .PerformActionAndRecord("and with two", () => season.TrackConfig.SuperPassActive = true)
            .Tap("OfferButton")
            .Tap("GoldPassPurchaseButton")
            .ConfirmPurchase()
            .Tap("ContinueButton")
            .Tap("PaidRewardTile/ClaimButton")
            .PerformActionAndRecord("the picture of the next present", () => TapPaidPresent(2))
            .PerformActionAndRecord("of one that is still to come", () => TapPaidPresent(3))
            .Tap("OfferButton")
            .PressEscape()
            .PressEscape()
            .PerformActionAndRecord("super pass", () => season.SavedSeasonProgress.SetPassType(SeasonPassType.SuperPass))
            .PerformActionAndRecord("open", Open)
            .PressEscape()
            .Tap("PlayButton")
            .PerformActionAndRecord("along the customers", () => game.Drag("px:1000,660", "px:100,660"))
            .Tap("SeasonPassStripIcon/Button")
            .PressEscape()
            .Tap("HomeButton")
            .PerformActionAndRecord("all points", () => SeasonPassCheats.AddSeasonPoints(5000))
            .PerformActionAndRecord("open", Open)
            .PerformActionAndRecord("down the track", () => game.ScrollWheel("px:560,1300", -50))
            .Tap("SeasonPassBonusBankRow/button")
            .PerformActionAndRecord("a look into the last chest", () => TapPaidPresent(15))
            .PerformActionAndRecord("time is up", () => game.ShiftClock(season.RemainingMs / 1000 + 1))
            .Tap("ContinueButton")
            .Tap("ContinueButton")
            .CompareWithSnapshot("Season");

        // The number is the place among the paid tiles and starts at 0, so 1 is the second tile
        // and 15 the sixteenth. The image is tapped and not the claim button, which gives a look
        // at the present without claiming it.
        void TapPaidPresent(int phase) =>
            game.TapNode(Node.Root.GetComponentsInChildren<SeasonPassPaidRewardTile>()[phase].RewardImage.Node);
    }

    [FactWithGameFonts]
    public void ClaimingCalendarGiftsMatchesItsSnapshot()
    {
        // The seventh gift is a box with several rewards.
        const int ClaimedGifts = 6;
        // The progress is written into the save before the restart in the helper, so the calendar
        // starts with six claimed gifts.
        using var game = StartOnHomeScreen("", user => user.DailyReward.TotalProgress = ClaimedGifts);
        // The day changes first, so that the seventh gift is due. After it the day changes again,
        // and the eighth gift is left to be claimed by closing the popup.
        new FeatureScenario(game)
            .PerformActionAndRecord("tomorrow", () => game.ShiftClock(SecondsPerDay))
            .Tap("CalendarHomeIcon/Button")
            .Tap("CalendarChestView/Button")
            .PerformActionAndRecord("today's gift", () =>
                game.TapNode(Cells().Find(day => day.Status == CalendarDayStatus.Claimable)!.Node)
            )
            .TapToContinue()
            .TapToContinue()
            // Closing the calendar claims the eighth gift, and with it the first chest.
            .PerformActionAndRecord("tomorrow", () => game.ShiftClock(SecondsPerDay))
            .PressEscape()
            .TapToContinue()
            .CompareWithSnapshot("Calendar");

        // Reads the cells from the open popup at each call, since their status changes with each
        // claim. It throws if the calendar is not open.
        static List<CalendarDayCell> Cells() => PopupManager.FindActivePopup<CalendarPopup>()!.DayCells;
    }

    [FactWithGameFonts]
    public void SpinningThePrizeWheelMatchesItsSnapshot()
    {
        using var game = StartOnHomeScreen("");
        // The three spins take different ways to the same stop button, and after each one the
        // scenario waits for the wheel before it goes on. The last step lets midnight pass while a
        // spin still waits for its clip, so the new day arrives with the popup open.
        new FeatureScenario(game)
            // The first spin is free, the second one needs an ad clip, and the third one must be bought.
            .Tap("PrizeWheelIcon/Button")
            .Tap("StopButton")
            .PerformActionAndRecord("look on", () => game.RunFor(SecondsUntilWheelStops))
            .TapToContinue()
            .Tap("WatchAdToSpinButton")
            .PerformActionAndRecord("see the clip", () => game.RunFor(SecondsUntilAdClipEnds))
            .Tap("StopButton")
            .PerformActionAndRecord("look on", () => game.RunFor(SecondsUntilWheelStops))
            .TapToContinue()
            .Tap("PrizeWheelPopup/PurchaseButton")
            .ConfirmPurchase()
            .Tap("PurchaseCompletePopup/ContinueButton")
            .Tap("StopButton")
            .PerformActionAndRecord("look on", () => game.RunFor(SecondsUntilWheelStops))
            .TapToContinue()
            // The first spin is free only on the first day.
            .PerformActionAndRecord("tomorrow", () => ShiftClockAndClosePopups(game, SecondsPerDay))
            .Tap("PrizeWheelIcon/Button")
            .PerformActionAndRecord("midnight passes over a spin that waits for its clip", () => game.ShiftClock(SecondsPerDay))
            .CompareWithSnapshot("Wheel");
    }

    [FactWithGameFonts]
    public void TakingStepsOfTheEndlessTreasureMatchesItsSnapshot()
    {
        using var game = StartOnHomeScreen("EndlessTreasure");
        // The second card is tapped while the first step is still open, so it must be refused.
        // After that the same path always finds the step whose turn it is, which is why the tap is
        // repeated: three times for the free steps and once for the paid one.
        new FeatureScenario(game)
            .Tap("EndlessTreasureHomeIcon/Button")
            .PerformActionAndRecord("a locked one", () =>
                game.TapNode(Node.Root.GetComponentsInChildren<EndlessTreasureStepCard>()[1].PurchaseButton.Node)
            )
            // The first three steps are free.
            .Tap("PurchaseButton")
            .Tap("PurchaseButton")
            .Tap("PurchaseButton")
            .Tap("PurchaseButton")
            .ConfirmPurchase()
            .Tap("ContinueButton")
            // The next two steps are free again.
            .Tap("PurchaseButton")
            .Tap("EndlessTreasureCard/RewardImage")
            .Tap("PurchaseButton")
            .PressEscape()
            .CompareWithSnapshot("Trail");
    }

    [FactWithGameFonts]
    public void BuyingADailyBundleMatchesItsSnapshot()
    {
        using var game = StartOnHomeScreen("DailyBundles");
        // A purchase takes two recorded steps, the tap on the price and the confirmation of the
        // payment, so the state between them is in the snapshot too.
        new FeatureScenario(game)
            .Tap("DailyBundlesHomeIcon/Button")
            .Tap("PurchaseButton")
            .ConfirmPurchase()
            .Tap("ContinueButton")
            .CompareWithSnapshot("Bundles");
    }

    [FactWithGameFonts]
    public void BuyingCardPacksInTheShopMatchesItsSnapshot()
    {
        using var game = StartOnHomeScreen("CardAlbum");
        // The last slot is opened for its contents first and bought with gems later. The sale item
        // with its own price button is bought in between, so the snapshot covers two ways to get a
        // pack.
        new FeatureScenario(game)
            .Tap("ShopButton")
            .PerformActionAndRecord("look for packs", ScrollToPacks)
            .PerformActionAndRecord("what is in the last one", () =>
                game.TapNode(Node.Root.GetComponentInChildren<ShopCardPackOffersSection>()!.SlotViews[^1].InfoButton.Node)
            )
            .PressEscape()
            .Tap("ShopCardSaleItem/PriceButton")
            .TapToContinue()
            .PerformActionAndRecord("one for gems", () =>
                game.TapNode(Node.Root.GetComponentInChildren<ShopCardPackOffersSection>()!.SlotViews[^1].PriceButton.Node)
            )
            .TapToContinue()
            .CompareWithSnapshot("Packs for sale");

        static void ScrollToPacks()
        {
            // The section lies further down on the page, so the shop is scrolled to it before its
            // buttons are tapped.
            var shop = Node.Root.GetComponentInChildren<ShopPagesController>()!;
            shop.ScrollToSection(shop.FindSection<ShopCardPackOffersSection>());
        }
    }

    [FactWithGameFonts]
    public void BuyingAWeekendOfferMatchesItsSnapshot()
    {
        // Three days lead from the start to the weekend. Two days later it is over, and five more
        // lead to the next one, since 2 + 5 = 7.
        const int DaysUntilWeekend = 3,
            DaysOfWeekend = 2,
            DaysUntilNextWeekend = 5;
        using var game = StartOnHomeScreen("SpecialOffers");
        // The offer is first left unused until its time is up, and bought only on the second
        // weekend. This records the end of an open offer and its return in one test.
        new FeatureScenario(game)
            .PerformActionAndRecord("the weekend", () => game.SimulateComputerSleep(DaysUntilWeekend * SecondsPerDay))
            .Tap("HomeButton")
            .PressEscape()
            .Tap("SpecialOfferHomeIcon/Button")
            .PerformActionAndRecord("time is up", () => Device.AdvanceVirtualTime(DaysOfWeekend * SecondsPerDay))
            .PerformActionAndRecord("the next weekend", ComeBack)
            // The second package is free, but locked until the first one is bought.
            .PerformActionAndRecord("a gift whose turn has not come", () =>
                game.TapNode(PopupManager.FindActivePopup<SpecialOfferPopup>()!.PackageViews[1].PurchaseButton.Node)
            )
            .Tap("PackageViews/PurchaseButton")
            .ConfirmPurchase()
            .Tap("ContinueButton")
            .Tap("PackageViews/PurchaseButton")
            .CompareWithSnapshot("Offer");

        // Sleeps until the next weekend and then closes the popups that have opened in the
        // meantime, until the one of the offer is on top.
        void ComeBack()
        {
            game.SimulateComputerSleep(DaysUntilNextWeekend * SecondsPerDay);
            game.GoHomeAndClosePopupsUntil<SpecialOfferPopup>();
        }
    }

    [FactWithGameFonts]
    public void BuyingOnePackageOfAnOfferWithAChoiceMatchesItsSnapshot()
    {
        using var game = StartOnHomeScreen("SpecialOffers");
        // The cheat shows the offer on any day, so the test does not have to wait for a weekend.
        // Only one of the three packages can be bought, and the wait at the end shows what becomes
        // of the other two.
        new FeatureScenario(game)
            .PerformActionAndRecord("the weekend's three", () => game.CallCheat("ShowOffer", "offer=weekend_trio"))
            .PressEscape()
            .Tap("SpecialOfferHomeIcon/Button")
            .PerformActionAndRecord("the first one", () =>
                game.TapNode(PopupManager.FindActivePopup<SpecialOfferPopup>()!.PackageViews[0].PurchaseButton.Node)
            )
            .ConfirmPurchase()
            .Tap("ContinueButton")
            .PerformActionAndRecord("look on", () => game.RunFor(3))
            .CompareWithSnapshot("Choice");
    }

    [FactWithGameFonts]
    public void BuyingTheGemSafeMatchesItsSnapshot()
    {
        // The second amount is larger than the safe can hold, so filling it with that many gems
        // leads to a full safe.
        const int GemsInHalfFullSafe = 120,
            MoreGemsThanFit = 500;
        using var game = StartOnHomeScreen("Safe");
        // Needed several times, because the popup is closed or used up between the steps and shows
        // the new state only when it is opened again.
        static void Open() => PopupManager.Open<GemSafePopup>(popup => popup.Initialize());
        // The safe is recorded when it is half full, full and sold, and then the next one is
        // filled with just enough gems to be sold. That amount is calculated only when its step
        // runs, after the purchase, so it belongs to the new safe. In the end a full safe is left
        // alone for a day and one minute, 86,460 seconds, while its popup is open.
        new FeatureScenario(game)
            .PerformActionAndRecord("half full", () => GemSafeCheats.FillSafe(GemsInHalfFullSafe))
            // New gems fly into the safe when the player comes home.
            .Tap("PlayButton")
            .Tap("HomeButton")
            .PerformActionAndRecord("open", Open)
            .PressEscape()
            .PerformActionAndRecord("full", () => GemSafeCheats.FillSafe(MoreGemsThanFit))
            .Tap("PlayButton")
            .Tap("HomeButton")
            .PerformActionAndRecord("open", Open)
            .Tap("PurchaseButton")
            .ConfirmPurchase()
            .Tap("ContinueButton")
            .PerformActionAndRecord("enough in the next one", () =>
                GemSafeCheats.FillSafe(GemSafeHandler.GemSafeRules.GetMinGemsToSellSafe(GemSafeHandler.SavedGemSafe))
            )
            .PerformActionAndRecord("open", Open)
            .PressEscape()
            .PerformActionAndRecord("full, for too long", () => GemSafeCheats.FillSafe(MoreGemsThanFit))
            .PerformActionAndRecord("open", Open)
            .PerformActionAndRecord("time is up", () => Device.AdvanceVirtualTime(SecondsPerDay + 60))
            .CompareWithSnapshot("Safe");
    }

    [FactWithGameFonts]
    public void BuyingAndRestockingHotSalesMatchesItsSnapshot()
    {
        using var game = StartOnHomeScreen("");
        // This is enough to restock, and to buy two items.
        game.User.Gem = 40;
        // The stock is renewed first, so the card below is chosen from the slots that will be
        // bought.
        var scenario = new FeatureScenario(game).Tap("ShopButton").Tap("PayGemsToRefreshStockButton");
        // Takes the first slot that costs gems. The view is kept, so both purchases go to the same
        // slot.
        var card = Node
            .Root.GetComponentInChildren<ShopHotSalesSection>()!
            .SlotViews.First(card => card.Slot.PriceType == ShelfSlotPriceType.Gem);
        const int BoughtCopies = 2;
        // Each purchase is followed by a reward that must be tapped away, or it would cover the
        // button for the next one.
        for (var copy = 0; copy < BoughtCopies; copy++)
            scenario.PerformActionAndRecord("buy", () => game.TapNode(card.PriceButton.Node)).TapToContinue();
        // The chain first renews the stock through an ad clip. Taking away as many gems as the
        // player has brings the amount to exactly 0, so the paid renewal is then tried without
        // any.
        scenario
            .Tap("WatchAdToRefreshStockButton")
            .PerformActionAndRecord("see the clip", () => game.RunFor(SecondsUntilAdClipEnds))
            .PerformActionAndRecord("without a gem", () => game.User.ChangeGems(-game.User.Gem))
            .Tap("PayGemsToRefreshStockButton")
            .Tap("TodayTab")
            .PerformActionAndRecord("tomorrow", () => game.ShiftClock(SecondsPerDay))
            .PressEscape()
            .CompareWithSnapshot("Sales");
    }

    [FactWithGameFonts]
    public void CompletingDailyChallengesMatchesItsSnapshot()
    {
        using var game = StartOnHomeScreen("DailyChallenge");
        // The local functions share this variable and read it when a step runs. After Restart has
        // assigned the new game's handler, the same steps work on that one.
        var day = CurrentGame.Features!.GetHandler<DailyChallengeDayHandler>()!;
        void Open() => PopupManager.Open<DailyChallengeDayPopup>(popup => popup.Initialize(day));
        // The first task gets only a part of its goal, so the popup is recorded once with a bar
        // that is neither empty nor full.
        var scenario = new FeatureScenario(game)
            .PerformActionAndRecord("half a task", () => day.AddTaskProgress(day.DayConfig.TaskConfigList[0], 5))
            .PerformActionAndRecord("open", Open)
            .PressEscape();
        // Completes the tasks one by one, but does not claim their rewards, which the loop below
        // does in the popup.
        foreach (var task in day.DayConfig.TaskConfigList)
            scenario.PerformActionAndRecord($"task {task.TaskID}", () => DailyChallengeCheats.CompleteChallengeTask(task.TaskID));
        scenario.PerformActionAndRecord("open", Open).Tap("DailyChallengeWeekRewardsBar/InfoButton").PressEscape();
        // Claims row after row until the big reward is due, so the test does not depend on the
        // number of tasks in the content.
        while (!day.IsBigRewardClaimable)
        {
            scenario.Tap("DailyChallengeTaskRow/ClaimButton");
            // A claim may lead to a different number of reward screens, so the tap is repeated
            // until that popup is gone. Only then is the next claim button in reach.
            while (game.PopupName == nameof(RewardPresentationPopup))
                scenario.TapToContinue();
        }
        // The chain then goes beyond the normal day: more points than the week has rewards for,
        // the golden tasks, a new start of the game and at last a week without prizes. The popup
        // is opened after each change, because only then does it show the new state.
        scenario
            .Tap("BigRewardClaimButton")
            .TapToContinue()
            .TapToContinue()
            .PressEscape()
            .PerformActionAndRecord("all that the week has to give", () => DailyChallengeCheats.AddChallengePoints(9999))
            .PerformActionAndRecord("open", Open)
            .PressEscape()
            .PerformActionAndRecord("all golden tasks", () => day.DayConfig.ExtraTaskConfigList.ForEach(ClaimTask))
            .PerformActionAndRecord("open", Open)
            .PressEscape()
            .PerformActionAndRecord("another start", Restart)
            .PerformActionAndRecord("open", Open)
            .PressEscape()
            .PerformActionAndRecord("a week without prizes", SkipToPlainWeek)
            .PerformActionAndRecord("to the board and home", VisitBoard)
            .Tap("DailyChallengeDayPopup/InfoButton")
            .PressEscape()
            .PressEscape()
            .PerformActionAndRecord("once more", VisitBoard)
            .CompareWithSnapshot("DailyParty");

        // The task has to be completed before its reward can be claimed. The claim goes directly
        // to the handler and not through the popup.
        void ClaimTask(DailyChallengeTaskConfig task)
        {
            DailyChallengeCheats.CompleteChallengeTask(task.TaskID);
            day.ClaimTaskReward(task.TaskID);
        }

        void Restart()
        {
            game.Restart();
            game.GoHomeAndClosePopupsUntil(() => game.PopupName == "none");
            // The handler from before the restart belongs to a game that has ended, so the shared
            // variable is set to the new one.
            day = CurrentGame.Features!.GetHandler<DailyChallengeDayHandler>()!;
        }

        // Leaves the home screen and comes back, because the popup opens by itself on the way
        // home.
        void VisitBoard()
        {
            game.Tap("PlayButton");
            game.RunUntil(() => game.ScreenName == "board" && game.AcceptsInput);
            // Stops as soon as the popup of the challenge is on top, so the steps that follow can
            // use it.
            game.GoHomeAndClosePopupsUntil<DailyChallengeDayPopup>();
        }

        void SkipToPlainWeek()
        {
            // The prizes of all weeks are removed, so it does not matter which of them is reached
            // below.
            foreach (var week in DailyChallengeManager.Current!.Config.WeekConfigs)
                week.RewardList.Clear();
            // 28 days are exactly four weeks, so the new day falls on the same weekday as the old
            // one.
            game.ShiftClock(28 * SecondsPerDay);
        }
    }

    /// <summary>
    /// A new day can open popups by itself, and these would cover the icon that the next step wants
    /// to tap.
    /// </summary>
    private static void ShiftClockAndClosePopups(HeadlessGame game, double secondsLater)
    {
        game.ShiftClock(secondsLater);
        game.ClosePopupsUntil(() => game.PopupName == "none");
    }

    /// <summary>
    /// Gives the buttons that only this event has, in the order in which they are tapped. An event
    /// that is not listed gets an empty array. Repeat enters the same path three times, which makes
    /// four taps with the chest.
    /// </summary>
    private static string[] GetButtonsToTapInEventPopup(string eventName) =>
        eventName switch
        {
            "HatTrick" =>
            [
                "HatTrickHatView/HatButton",
                "HatTrickHatView/HatButton",
                "HatTrickRewardPanel/ContinueButton",
                "HatTrickHatView/HatButton",
                "WonRewardsButton",
            ],
            "GuessWho" => [.. Enumerable.Repeat("GuessWhoTileView/TileButton", 3), "GuessWhoMainPopup/ChestButton"],
            _ => [],
        };

    /// <summary>
    /// Reports a paid tap to the features without tapping, so the cost can be chosen freely, such
    /// as 10 or 60. The player's energy and the spawner stay as they are.
    /// </summary>
    private static void SpendEnergyOnSpawner(HeadlessGame game, int energyToSpend)
    {
        // Any spawner will do, but there must be one on the board, or First throws.
        var spawner = game.Board.SpawnerControl.Spawners.First();
        CurrentGame.Features!.NotifyOfSpawnerTap(
            new(HasSpentEnergy: true, energyToSpend, spawner.Entity.ToItemInfo(), spawner.Entity.BoardIndex)
        );
    }

    /// <summary>
    /// Goes to the board and gives the player one won item of the given set and level, so that the
    /// button of the rewards area leads to it.
    /// </summary>
    private static FeatureScenario StartScenarioWithWonItem(HeadlessGame game, ItemInfo item)
    {
        game.Tap("PlayButton");
        game.RunUntil(() => game.ScreenName == "board" && game.AcceptsInput);
        // Items that were won earlier would come before the new one, so they are removed first.
        game.User.RemoveAllWonItems();
        game.CallCheat("SpawnItem", $"ItemSet={item.SetID}", $"ItemLevel={item.Level}");
        // The scenario is created last, and its first entry is recorded only with the first step.
        // The trip to the board is therefore not in the snapshot, but the waiting item is.
        return new(game);
    }

    /// <summary>The player is in Japan, where the local day ends nine hours before the shop's day.</summary>
    private static HeadlessGame StartOnHomeScreen(string featureName, Action<UserEntity>? changeUser = null)
    {
        var game = new HeadlessGame(isDeveloper: true);
        // Set before the level starts, so that the first day is already counted in local time.
        Device.TimeZone = TimeZoneInfo.CreateCustomTimeZone("Japan", TimeSpan.FromHours(9), null, null);
        // Features are enabled before the start of the level. An empty name leaves the features as
        // they are.
        if (featureName != "")
            HeadlessGame.EnableGameFeatures(featureName);
        game.StartAnalyticsReportJournal();
        game.StartAtLevel(14);
        // The change is made on the loaded save, written back and followed by a restart, because
        // the features have already started with the old values.
        if (changeUser != null)
        {
            changeUser(game.User);
            game.User.SavePlayerData();
            game.Restart();
        }
        // The scenario must begin without an open popup, since one would catch the first tap.
        game.GoHomeAndClosePopupsUntil(() => game.PopupName == "none");
        // Added after the start, so that a lack of gems stops no purchase unless a test sets the
        // amount itself.
        game.User.ChangeGems(300);
        // The album is started only now, when the game runs and its manager exists, and tests that
        // pass this name can rely on it.
        if (featureName == "CardAlbum")
            CardAlbum.StartAlbum();
        return game;
    }
}
