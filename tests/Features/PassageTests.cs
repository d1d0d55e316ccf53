/*
 * Walks a simulated player through whole features and gives the course of each walk a name. Each
 * test builds a game (TimedEvent, HeadlessGame or the helper AtHome), wraps it in a Passage,
 * chains taps and named actions on it, and ends with GoesAs. A step runs as soon as it is added;
 * the loops in TheSales and TheParty read the state of the game between steps and depend on that.
 * The order of a chain is therefore the test itself: a step relies on the popup, balance or clock
 * that the steps before it have left. After a purchase, Take comes first and then a tap on
 * ContinueButton.
 */
using Tests.RecurringEventsTests;
using Tests.TasksTests;
using PassType = RibbonRoom.ShopSeasonPassPackage.SeasonPassPackageType;

namespace Tests.FeaturesTests;

/// <summary>What a player does in a feature, step by step, and all that follows from it. The notes lie in the folder passages.</summary>
public sealed partial class PassageTests
{
    /// <summary>
    /// Each key of TimedEvent.Turns becomes one case of AnEvent, so an event added there is walked
    /// through here without further work. Toys gives it an empty list until it gets an entry of its
    /// own.
    /// </summary>
    public static TheoryData<string> Events => [.. TimedEvent.Turns.Keys];

    /// <summary>
    /// Looked up anew at each use, so that it follows the manager of the running game. It throws
    /// when no manager or no album is there, which is why tests touch it only after
    /// AtHome("CardAlbum").
    /// </summary>
    private static CardAlbumHandler Album => CardAlbumManager.Current!.CurrentAlbum!;

    /// <summary>From the invitation to the farewell.</summary>
    [Theory]
    [NeedsFonts]
    [MemberData(nameof(Events))]
    public void AnEvent(string name)
    {
        // Disposed of at the end of the test, also when a step throws.
        using var game = new TimedEvent(name);
        var passage = new Passage(game).Tap("PlayButton").Tap("InfoButton").Back();
        // The value that Tap returns is dropped, here and in other loops: the steps gather in the
        // one Passage object, so a loop can add to a chain that goes on later.
        foreach (var button in Toys(name))
            passage.Tap(button);
        // Only this event gets the extra scroll, which has to happen while its popup is still
        // open, before the Back that begins the next chain.
        if (name == "GalacticDream")
            passage.Act("up to the stars", () => game.ScrollWheel("px:560,1300", 10));
        // The event is played in three parts: while it runs, after its end, and in its next turn.
        // SecondsLeft is read inside the lambda, when the step is reached, and one second more
        // puts the clock just past the end. GetCoins runs once on each side of that moment, so
        // that coins found too late can be told from those that count. Moving either call across
        // "time is up" would lose the comparison.
        passage
            .Back()
            .Act("earn", game.Earn)
            .Act("claim", game.BeginClaim)
            .Act("what the shows leave behind", game.SeeShows)
            .Act("see it through", game.BeQuiet)
            .Act("to the board and home", game.ComeHome)
            .Act("to the board", game.GoToBoard)
            .Act("earn", game.Earn)
            .Act("coins while it runs", GetCoins)
            .Act("a tap for 10 energy", () => Spend(game, 10))
            .Act("a tap for 60 energy", () => Spend(game, 60))
            .Act("look on", () => game.RunFor(3))
            .Tap("PopupButton")
            .Act("see it through", game.BeQuiet)
            .Act("time is up", () => game.ShiftClock(game.SecondsLeft + 1))
            .Act("coins that come too late", GetCoins)
            .Tap("PopupButton")
            .Back()
            .Back()
            .Act("home", game.ComeHome)
            .Return("its next turn", game.ComeForNextTurn)
            .Tap("PlayButton")
            .Act("earn", game.Earn)
            .Back()
            .Act("claim", game.BeginClaim)
            .Act("see it through", game.BeQuiet)
            .GoesAs(name);

        // Goes through ChangeCoin with a reason rather than setting a balance, so it is a gain of
        // 5 coins whatever she had before.
        void GetCoins() => game.User.ChangeCoin(5, reason: "found");
    }

    /// <summary>What one event sells, earns and ends with is nothing to the other.</summary>
    [Fact]
    [NeedsFonts]
    public void TwoEventsAtOnce()
    {
        // Nine days in seconds, 9 * 86400 = 777,600, handed to Restart as the time for the game to
        // start again.
        const double WeekAndFriday = 9 * 86400;
        using var game = new TimedEvent("HatTrick");
        // The second event and the offers are switched on, and the store opened, before the
        // restart, so that the game starts up with all of them in place.
        HeadlessEngine.EnableFeatures("DateNight", "SpecialOffers");
        HeadlessEngine.SetPaymentStoreOpen(true);
        game.Restart(WeekAndFriday);
        game.ComeHome();
        // The purchase is started by product ID, without going through a popup. The popup of the
        // other event is then opened and still open when the first event runs out; the steps after
        // that show what the end of one does while the player looks at the other.
        new Passage(game)
            .Act("buy for the one", () =>
                PurchaseButton.StartPurchase(IAPController.GetPackagesConfig().FindPackageByProductId("hat_sticks")!)
            )
            .Take()
            .Tap("ContinueButton")
            .Act("look at the other", () => Date().OpenPopup())
            .Act("time is up for the one", () => game.ShiftClock(game.SecondsLeft + 1))
            .Back()
            .Act("see it through", game.BeQuiet)
            .Tap("PlayButton")
            .GoesAs("TwoEvents");

        // Asks for the handler when the step runs and not before, so it gets the one that belongs
        // to the restarted game.
        static RecurringEventHandlerBase Date() => CurrentGame.Features!.GetHandler<RecurringEventHandlerBase>(FeatureIDs.DateNight)!;
    }

    /// <summary>She is a level too young, and hears what it takes to join in.</summary>
    [Theory]
    [NeedsFonts]
    [InlineData("Rush")]
    [InlineData("MiniBoardProgression")]
    public void AnEventForLater(string name)
    {
        // A plain HeadlessGame and not a TimedEvent, because the player must not be able to join
        // yet.
        using var game = new HeadlessGame();
        HeadlessEngine.EnableFeatures(name);
        game.StartReportJournal();
        // Rush gets 4 and every other name 7, so a new InlineData case is treated like
        // MiniBoardProgression unless this condition is widened. The time comes from the same
        // table that TimedEvent uses.
        game.ReturnAt(name == "Rush" ? 4 : 7, TimedEvent.Turns[name].SecondsLater);
        // Asserted because the first step reaches into this popup for its button. Without the
        // check a missing invitation would show up only as a null reference there.
        Assert.True(game.ComeHomeTo(() => PopupManager.FindTopLayerPopup<BasePopup>() is RecurringEventPopupBase));
        // The cheat reads the level when its step runs and sets one more, 4 to 5 for instance. The
        // second homecoming waits for the same kind of popup as the first, now for a player who is
        // old enough.
        new Passage(game)
            .Act("great", () => game.TapOn(PopupManager.FindTopLayerPopup<RecurringEventPopup>()!.PlayButton.Node))
            .Tap("RecurringEventHomeIcon/Button")
            .Back()
            .Act("a level higher", () => game.CallCheat("SetPlayer", "Field=Level", $"Value={game.User.Level + 1}"))
            .Act("home", () => game.ComeHomeTo(() => PopupManager.FindTopLayerPopup<BasePopup>() is RecurringEventPopupBase))
            .GoesAs($"{name}-later");
    }

    /// <summary>The finer a sweet is, the harder it hits.</summary>
    [Fact]
    [NeedsFonts]
    public void SweetsForThePinata()
    {
        // Joining and letting things come to rest happen before the Passage is made, so they are
        // no part of the recorded walk.
        using var game = new TimedEvent("PinataParty");
        game.Join();
        game.BeQuiet();
        game.GoToBoard();
        var passage = new Passage(game, hasClips: true);
        // The cast gives the collection expression a type, which foreach needs. The level is a
        // fresh variable in each round, so each lambda keeps its own: 4101_1, then 4101_3, then
        // 4101_6.
        foreach (var level in (int[])[1, 3, 6])
            passage.Act($"a sweet of level {level}", () =>
            {
                // The item is put on the very cell that is tapped afterwards, so both places must
                // change together. Two taps use the sweet, whereas the later step taps once and
                // then finds the info button of the selected item.
                game.PutItem($"4101_{level}", 3, 4);
                game.Tap("3,4");
                game.Tap("3,4");
            });
        passage
            .Act("what such a sweet is", () =>
            {
                // Tapped only once, so that the sweet stays on the board as the selected item and
                // its info button can be reached.
                game.PutItem("4101_2", 3, 4);
                game.Tap("3,4");
                game.Tap("SelectedItemInfo/InfoButton");
            })
            .Back()
            .Act("all that she had won is on the board", () =>
            {
                // The items are taken from the user directly, so the event has to be raised by
                // hand for the rewards area to learn of it. The customer's sweet then arrives in
                // an empty row.
                game.User.RemoveAllWonItems();
                EventBusRaiser.RaiseUpdateRewardsArea();
            })
            .Act("a sweet from a customer", () => game.Serve(game.Cards[0]))
            .GoesAs("PinataParty-sweets");
    }

    /// <summary>Two rivals are there before her, and she wins what is left.</summary>
    [Theory]
    [NeedsFonts]
    [InlineData("PoolRace")]
    [InlineData("AirRace")]
    public void AThirdPlace(string name)
    {
        // The points that bring a racer to the finish. Both rivals and the player get the same
        // number, so only the order in which they arrive tells them apart.
        const int Goal = 9999;
        var id = TimedEvent.Turns[name].ID;
        using var game = new TimedEvent(name);
        game.Join();
        game.BeQuiet();
        // BeginClaim is called twice: once when the rivals have arrived, and once when she has
        // too. The first look has to be closed with Back before her own points are set.
        new Passage(game)
            .Act("one rival overtakes another, and both arrive", Overtake)
            .Act("look on", game.BeginClaim)
            .Back()
            .Act("and she", () => Place(0, Goal))
            .Act("look on", game.BeginClaim)
            .Go()
            .Act("see it through", game.BeQuiet)
            .Act("time is up", () => game.ShiftClock(game.SecondsLeft + 1))
            .Back()
            .GoesAs($"{name}-third");

        // Racer 1 starts in front with 50 points that count as already seen. Racer 2 then goes to
        // 9999 and passes it, and racer 1 follows to 9999. The places are thus racer 2, racer 1,
        // and the third is left for her; changing the order of the last two calls would change the
        // winner.
        void Overtake()
        {
            Place(1, 50, seen: 50);
            Place(2, Goal);
            Place(1, Goal);
        }

        // Racer 0 is the player, 1 and 2 are rivals. When seen is left out, -1 is handed to the
        // cheat.
        void Place(int racer, int points, int seen = -1) =>
            game.CallCheat("SetRacePoints", $"eventID={id}", $"racer={racer}", $"points={points}", $"seen={seen}");
    }

    /// <summary>How the rivals reckon, and what can be done about it.</summary>
    [Fact]
    [NeedsFonts]
    public void ARaceAsTestersSeeIt()
    {
        using var game = new HeadlessGame(isDeveloper: true);
        HeadlessEngine.EnableFeatures("PoolRace");
        game.ReturnAt(9, TimedEvent.Turns["PoolRace"].SecondsLater);
        // The condition never holds, so no popup is taken as the goal of coming home, and the
        // result is not checked.
        game.ComeHomeTo(() => false);
        game.User.ChangeCoin(30);
        game.CallCheat("PassRaceIntervals", "count=2");
        var passage = new Passage(game).Act("open", () => DebugController.OpenTesterPopup(FeatureIDs.PoolRace));
        // The tabs and buttons are tapped one after another in the same popup, with no Back
        // between them, so each must still be in reach after the one before.
        foreach (
            var place in (string[])
                ["Memory/RacerFilterText", "Profile", "Coins", "Record", "Utils", "RoseButton", "TealButton", "CreamButton"]
        )
            passage.Tap(place);
        // The path names the parent, to hit the page button and not some other node called
        // Profile.
        passage.Tap("PageButtonsParent/Profile").GoesAs("PoolRace-testers");
    }

    /// <summary>What is opened for each step is opened for the last one, too, and not at home.</summary>
    [Theory]
    [NeedsFonts]
    [InlineData("PinataParty")]
    [InlineData("DateNight")]
    public void TheLastStep(string name)
    {
        using var game = new TimedEvent(name);
        game.Join();
        game.BeQuiet();
        // The skip comes before the points, so that the 9999 fall on the last step. The other way
        // round they would be spent on the steps before it.
        game.SkipToLastStep();
        game.CallCheat("AddEventPoints", $"eventID={TimedEvent.Turns[name].ID}", "points=9999");
        new Passage(game)
            .Tap("RecurringEventHomeIcon/Button")
            .Act("play", () => game.TapOn(PopupManager.FindTopLayerPopup<RecurringEventPopup>()!.PlayButton.Node))
            .Act("see it through", game.BeQuiet)
            .GoesAs($"{name}-won");
    }

    [Fact]
    [NeedsFonts]
    public void TheBookOfCards()
    {
        using var game = AtHome("CardAlbum");
        // Page 1 lacks exactly one card, which TapMissingCard depends on, and page 2 is full. The
        // album is filled before it is opened, so the popup shows this state from the start.
        CardAlbumCheats.FillPage(1, missing: 1);
        CardAlbumCheats.FillPage(2);
        // The same BuyButton is tapped before and after the stars are set to 600, to show the
        // chest both out of reach and bought. Missing stars are thus a part of the test, and the
        // first tap must stay ahead of the cheat.
        new Passage(game)
            .Act("open", () => PopupManager.Open<CardAlbumMainPopup>(popup => popup.Initialize(Album)))
            .Tap("StarStoreButton")
            .Tap("RewardView/ClickButton")
            .Tap("CardPackBubble/InfoButton")
            .Back()
            .Tap("StarStoreChestView/BuyButton")
            .Act("600 stars", () => CardAlbumCheats.SetAlbumStars(600))
            .Tap("StarStoreChestView/BuyButton")
            .Go()
            .Go()
            .Back()
            .Tap("CardAlbumPageTile/TileButton")
            .Tap("CardAlbumPageView/CardButton")
            .Back()
            .Tap("CardAlbumPageView/CardButton")
            .Tap("HighlightedCardView/CardButton")
            .Act("a card that she lacks", TapMissingCard)
            .Back()
            .Tap("PageRightArrowButton")
            .Tap("PageLeftArrowButton")
            .Tap("PageBackButton")
            .Act("time is up", () => CardAlbumCheats.EndAlbum())
            .Back()
            .Tap("LastChancePopup/QuitButton")
            .Go()
            .GoesAs("Book");

        // Searches by state and not by position, since a path would hit the first card, owned or
        // not. First throws if page 1 is complete, so the page has to be filled with a card
        // missing.
        void TapMissingCard() =>
            game.TapOn(
                Node.Root.GetComponentsInChildren<AlbumCardView>()
                    .First(icon => icon.Card is { IsOwned: false, CategoryID: 1 })
                    .CardButton.Node
            );
    }

    [Fact]
    [NeedsFonts]
    public void APackOfCards()
    {
        using var game = AtHome("CardAlbum");
        // Leaves 1_9 as the one card missing from page 1 and page 2 empty. The first pack, 1_1 1_9
        // 2_1, therefore holds a duplicate, the card that completes a page, and a new one.
        CardAlbumCheats.FillPage(1, missing: 1);
        // Replaces the balance that AtHome has built up, so the exchanges below start from exactly
        // 12 gems.
        game.User.Gem = 12;
        // Win has already gone to the board, so the chain begins with a tap on the won pack.
        // ReplaceButton is pressed several times on purpose: one try ends with Back, one with
        // quitting the last-chance popup, and only then is the hand collected.
        Win(game, new(1, 3))
            .Tap("RewardsAreaController/Button")
            .Act("a card that she has, her last of a page, and a new one", () => CardAlbumCheats.ArrangePack("1_1 1_9 2_1"))
            .Tap("BackgroundButton")
            .Tap("ReplaceButton")
            .Back()
            .Tap("ReplaceButton")
            .Tap("LastChancePopup/QuitButton")
            .Tap("ReplaceButton")
            .Tap("CollectButton")
            .Act("a large one, whose cards are not exchanged", WinLargePack)
            .Tap("RewardsAreaController/Button")
            .Tap("BackgroundButton")
            .Tap("BackgroundButton")
            .GoesAs("Pack");

        // Exchange is switched off in the album's config before the pack is opened. The row of won
        // things is emptied first, so that the next tap on RewardsAreaController/Button can only
        // mean this pack. Its eight cards are arranged before that tap.
        void WinLargePack()
        {
            Album.AlbumConfig.CardPackData.UseReplace = false;
            game.User.RemoveAllWonItems();
            game.CallCheat("SpawnItem", "ItemSet=2", "ItemLevel=5");
            CardAlbumCheats.ArrangePack("1_1 1_2 1_3 2_1 2_2 2_3 3_1 3_2");
        }
    }

    [Theory]
    [NeedsFonts]
    [InlineData("common")]
    [InlineData("golden")]
    public void AJoker(string kind)
    {
        using var game = AtHome("CardAlbum");
        // With one card missing from page 1, the joker's choice contains both owned cards and one
        // that is lacking there.
        CardAlbumCheats.FillPage(1, missing: 1);
        (Album.AlbumConfig.UseJokerTimer, Album.AlbumConfig.JokerUseTime) = (kind == "golden", 3_600_000);
        // The timer settings are changed before the joker is won, so that it comes under them;
        // only the golden one has the timer on. The kind also picks the item, 4 for golden and 3
        // for common.
        var passage = Win(game, new(kind == "golden" ? 4 : 3, 1))
            .Tap("RewardsAreaController/Button")
            .Tap("TakeButton")
            .Tap("CardAlbumJokerCategoryRow/CardButton");
        // A card that she has already becomes stars.
        if (kind == "common")
            passage.Tap("OnlyMissingButton").Tap("CardAlbumJokerCategoryRow/CardButton");
        // The first TakeButton is answered with Back, so the question is seen and declined once
        // before the second is confirmed.
        passage.Tap("TakeButton").Back().Tap("TakeButton").Tap("ConfirmButton").Tap("ContinueOverlayButton").Go().GoesAs($"Joker-{kind}");
    }

    [Fact]
    [NeedsFonts]
    public void ASeason()
    {
        using var game = AtHome("SeasonPass");
        // Held for the whole test, so config changes, points and the remaining time all concern
        // the one season that the popup shows.
        var season = CurrentGame.Season!;
        void Open() => SeasonPassTrackPopup.Open(season);
        // The offer is opened once with SuperPassActive off and again with it on, since it differs
        // between the two. The gold pass is bought like a purchase, but the super pass is written
        // straight into the saved progress, so the popup must be opened again to show it. At the
        // end RemainingMs is turned into seconds plus one: with 90,500 ms left, whole-number
        // division gives 91, already past the end.
        new Passage(game)
            .Act("70 points", () => SeasonPassCheats.AddSeasonPoints(70))
            .Act("open", Open)
            .Tap("FreeRewardTile/ClaimButton")
            .Tap("PaidRewardTile/ClickButton")
            .Back()
            .Act("a present that waits for a pass", () => TapPaidPresent(1))
            .Act("a season with one pass", () => season.TrackConfig.SuperPassActive = false)
            .Tap("OfferButton")
            .Back()
            .Act("and with two", () => season.TrackConfig.SuperPassActive = true)
            .Tap("OfferButton")
            .Tap("GoldPassPurchaseButton")
            .Take()
            .Tap("ContinueButton")
            .Tap("PaidRewardTile/ClaimButton")
            .Act("the picture of the next present", () => TapPaidPresent(2))
            .Act("of one that is still to come", () => TapPaidPresent(3))
            .Tap("OfferButton")
            .Back()
            .Back()
            .Act("super pass", () => season.SavedProgress.SetPass(PassType.SuperPass))
            .Act("open", Open)
            .Back()
            .Tap("PlayButton")
            .Act("along the customers", () => game.Drag("px:1000,660", "px:100,660"))
            .Tap("SeasonPassStripIcon/Button")
            .Back()
            .Tap("HomeButton")
            .Act("all points", () => SeasonPassCheats.AddSeasonPoints(5000))
            .Act("open", Open)
            .Act("down the track", () => game.ScrollWheel("px:560,1300", -50))
            .Tap("SeasonPassBankRow/button")
            .Act("a look into the last chest", () => TapPaidPresent(15))
            .Act("time is up", () => game.ShiftClock(season.RemainingMs / 1000 + 1))
            .Tap("ContinueButton")
            .Tap("ContinueButton")
            .GoesAs("Season");

        // All tiles share one path, so they are told apart by their index, which starts at 0:
        // phase 1 is the second tile. The last call needs at least 16 tiles.
        void TapPaidPresent(int phase) => game.TapOn(Node.Root.GetComponentsInChildren<SeasonPassPaidRewardTile>()[phase].RewardImage.Node);
    }

    [Fact]
    [NeedsFonts]
    public void TheCalendar()
    {
        // The progress goes through the player parameter because AtHome then saves and restarts,
        // so the calendar starts up with 6 and is not changed under way.
        using var game = AtHome("", user => user.DailyReward.TotalProgress = 6);
        // The claimable day is searched for by status, so the step holds wherever the track
        // stands. Find gives null if no day is claimable, and the step then throws. The second day
        // passes while the popup is still open.
        new Passage(game)
            .Act("tomorrow", () => game.ShiftClock(86400))
            .Tap("CalendarHomeIcon/Button")
            .Tap("CalendarTrackChest/Button")
            .Act("today's gift", () => game.TapOn(Cells().Find(day => day.Status == CalendarDayStatus.Claimable)!.Node))
            .Go()
            .Go()
            .Act("tomorrow", () => game.ShiftClock(86400))
            .Back()
            .Go()
            .GoesAs("Calendar");

        // Read from the open popup at each call; it throws if the calendar is not open.
        static List<CalendarRewardCell> Cells() => PopupManager.FindActivePopup<CalendarPopup>()!.DayCells;
    }

    [Fact]
    [NeedsFonts]
    public void TheWheel()
    {
        using var game = AtHome("");
        // Three spins follow one another: the first without payment, one for a clip, and one
        // bought. RunFor gives the wheel and the clip time to finish before the next step. The day
        // after is reached with ComeBack, whereas the midnight at the end is a mere shift of the
        // clock while the popup stays open.
        new Passage(game)
            .Tap("PrizeWheelIcon/Button")
            .Tap("StopButton")
            .Act("look on", () => game.RunFor(4))
            .Go()
            .Tap("SpinAdButton")
            .Act("see the clip", () => game.RunFor(7))
            .Tap("StopButton")
            .Act("look on", () => game.RunFor(4))
            .Go()
            .Tap("PrizeWheelPopup/PurchaseButton")
            .Take()
            .Tap("PurchaseCompletePopup/ContinueButton")
            .Tap("StopButton")
            .Act("look on", () => game.RunFor(4))
            .Go()
            .Act("tomorrow", () => ComeBack(game, 86400))
            .Tap("PrizeWheelIcon/Button")
            .Act("midnight passes over a spin that waits for its clip", () => game.ShiftClock(86400))
            .GoesAs("Wheel");
    }

    [Fact]
    [NeedsFonts]
    public void TheTrail()
    {
        using var game = AtHome("EndlessTreasure");
        // Index 1 is the second card, still locked because the first has not been taken. The same
        // path is then tapped again and again as the trail moves on; the fourth tap leads to a
        // purchase, hence the Take after it.
        new Passage(game)
            .Tap("EndlessTreasureHomeIcon/Button")
            .Act("a locked one", () => game.TapOn(Node.Root.GetComponentsInChildren<EndlessTreasureStepCard>()[1].PurchaseButton.Node))
            .Tap("PurchaseButton")
            .Tap("PurchaseButton")
            .Tap("PurchaseButton")
            .Tap("PurchaseButton")
            .Take()
            .Tap("ContinueButton")
            .Tap("PurchaseButton")
            .Tap("EndlessTreasureCard/RewardImage")
            .Tap("PurchaseButton")
            .Back()
            .GoesAs("Trail");
    }

    [Fact]
    [NeedsFonts]
    public void TheBundles()
    {
        using var game = AtHome("DailyBundles");
        new Passage(game).Tap("DailyBundlesHomeIcon/Button").Tap("PurchaseButton").Take().Tap("ContinueButton").GoesAs("Bundles");
    }

    [Fact]
    [NeedsFonts]
    public void ThePacksForSale()
    {
        using var game = AtHome("CardAlbum");
        // AtHome has started the album and given her gems, which the last card's price needs.
        // Cards[^1] is looked up anew in each step, so it is the last one on sale at that moment.
        new Passage(game)
            .Tap("ShopButton")
            .Act("look for packs", ScrollToPacks)
            .Act("what is in the last one", () =>
                game.TapOn(Node.Root.GetComponentInChildren<ShopCardSalesController>()!.Cards[^1].InfoButton.Node)
            )
            .Back()
            .Tap("ShopCardSaleItem/PriceButton")
            .Go()
            .Act("one for gems", () => game.TapOn(Node.Root.GetComponentInChildren<ShopCardSalesController>()!.Cards[^1].PriceButton.Node))
            .Go()
            .GoesAs("Packs for sale");

        // Finds the section by its type and lets the shop scroll there, so the test does not
        // depend on how far down the packs lie.
        static void ScrollToPacks()
        {
            var shop = Node.Root.GetComponentInChildren<ShopUIController>()!;
            shop.ScrollToSection(shop.FindSection<ShopCardSalesController>());
        }
    }

    [Fact]
    [NeedsFonts]
    public void TheOffer()
    {
        using var game = AtHome("SpecialOffers");
        // Three days lead to the weekend, two more to its end, and ComeBack adds five, so 2 + 5 =
        // 7 days lie between one weekend and the next. PackageViews[1] is tapped while the first
        // gift is still untaken, and only afterwards are the gifts taken in turn.
        new Passage(game)
            .Act("the weekend", () => game.SleepFor(3 * 86400))
            .Tap("HomeButton")
            .Back()
            .Tap("SpecialOfferIcon/Button")
            .Act("time is up", () => Device.AdvanceVirtualTime(2 * 86400))
            .Act("the next weekend", ComeBack)
            .Act("a gift whose turn has not come", () =>
                game.TapOn(PopupManager.FindActivePopup<SpecialOfferPopup>()!.PackageViews[1].PurchaseButton.Node)
            )
            .Tap("PackageViews/PurchaseButton")
            .Take()
            .Tap("ContinueButton")
            .Tap("PackageViews/PurchaseButton")
            .GoesAs("Offer");

        // Inside this test the name means this local function, which hides the class's own
        // ComeBack. It also goes home, and expects the offer to open there.
        void ComeBack()
        {
            game.SleepFor(5 * 86400);
            game.ComeHomeTo<SpecialOfferPopup>();
        }
    }

    /// <summary>Of three things she may have one, or all.</summary>
    [Fact]
    [NeedsFonts]
    public void AnOfferWithAChoice()
    {
        using var game = AtHome("SpecialOffers");
        // The cheat brings up the offer at once, so no weekend has to be awaited. The packages are
        // independent choices here, and index 0 picks the first.
        new Passage(game)
            .Act("the weekend's three", () => game.CallCheat("ShowOffer", "offer=weekend_trio"))
            .Back()
            .Tap("SpecialOfferIcon/Button")
            .Act("the first one", () => game.TapOn(PopupManager.FindActivePopup<SpecialOfferPopup>()!.PackageViews[0].PurchaseButton.Node))
            .Take()
            .Tap("ContinueButton")
            .Act("look on", () => game.RunFor(3))
            .GoesAs("Choice");
    }

    [Fact]
    [NeedsFonts]
    public void TheSafe()
    {
        using var game = AtHome("Safe");
        static void Open() => PopupManager.Open<SafePopup>(popup => popup.Initialize());
        // A trip to the board and back lies between filling and opening for 120 and 500 gems, so
        // home is entered anew with that content. The smallest sum that can be bought is asked for
        // inside the lambda, after the purchase, and so belongs to the next safe. The last wait is
        // 86,460 seconds, a day and one minute, to be surely beyond a limit of one day.
        new Passage(game)
            .Act("half full", () => SafeCheats.FillSafe(120))
            .Tap("PlayButton")
            .Tap("HomeButton")
            .Act("open", Open)
            .Back()
            .Act("full", () => SafeCheats.FillSafe(500))
            .Tap("PlayButton")
            .Tap("HomeButton")
            .Act("open", Open)
            .Tap("PurchaseButton")
            .Take()
            .Tap("ContinueButton")
            .Act("enough in the next one", () => SafeCheats.FillSafe(SafeHandler.SafeData.GetMinGemsToBuy(SafeHandler.PlayerSafe)))
            .Act("open", Open)
            .Back()
            .Act("full, for too long", () => SafeCheats.FillSafe(500))
            .Act("open", Open)
            .Act("time is up", () => Device.AdvanceVirtualTime(86460))
            .GoesAs("Safe");
    }

    [Fact]
    [NeedsFonts]
    public void TheSales()
    {
        using var game = AtHome("");
        game.User.Gem = 40;
        var passage = new Passage(game).Tap("ShopButton").Tap("GemRefreshButton");
        // Chosen only after the shop is open and its goods are refreshed, since the views do not
        // exist before. First throws if nothing is sold for gems. The card is kept, so every
        // purchase concerns the same one.
        var card = Node.Root.GetComponentInChildren<ShopHotSalesView>()!.Cards.First(card => card.Slot.PriceType == ShelfSlotPriceType.Gem);
        for (var taps = 0; taps <= card.Slot.RemainingStock; taps++)
            passage.Act("buy", () => game.TapOn(card.PriceButton.Node)).Go();
        // The gems are read when the step runs and taken away to the last one, which leaves 0. The
        // refresh button is then pressed by a player who cannot pay.
        passage
            .Tap("AdRefreshButton")
            .Act("see the clip", () => game.RunFor(7))
            .Act("without a gem", () => game.User.ChangeGem(-game.User.Gem))
            .Tap("GemRefreshButton")
            .Tap("TodayTab")
            .Act("tomorrow", () => game.ShiftClock(86400))
            .Back()
            .GoesAs("Sales");
    }

    [Fact]
    [NeedsFonts]
    public void TheParty()
    {
        using var game = AtHome("DailyChallenge");
        // Shared by the local functions and lambdas below, which read the variable when they run.
        // Restart gives it a new handler, and Open and ClaimTask then work with that one.
        var day = CurrentGame.Features!.GetHandler<DailyChallengeDayHandler>()!;
        void Open() => PopupManager.Open<DailyChallengeDayPopup>(popup => popup.Initialize(day));
        var passage = new Passage(game)
            .Act("half a task", () => day.AddTaskProgress(day.Config.TaskConfigList[0], 5))
            .Act("open", Open)
            .Back();
        // Completing a task does not claim it: the rewards are still waiting when the popup opens,
        // and the loop below collects them.
        foreach (var task in day.Config.TaskConfigList)
            passage.Act($"task {task.TaskID}", () => DailyChallengeCheats.CompleteChallengeTask(task.TaskID));
        passage.Act("open", Open).Tap("DailyChallengeWeekTrack/InfoButton").Back();
        // How many claims the big reward takes is left to the config, so the loop asks the handler
        // each time. A claim may show rewards, in one popup or several, and all must be closed
        // before the next ClaimButton can be reached.
        while (!day.IsBigRewardClaimable)
        {
            passage.Tap("DailyChallengeTaskRow/ClaimButton");
            while (game.PopupName == nameof(RewardsShowPopup))
                passage.Go();
        }
        passage
            .Tap("BigRewardClaimButton")
            .Go()
            .Go()
            .Back()
            .Act("all that the week has to give", () => DailyChallengeCheats.AddChallengePoints(9999))
            .Act("open", Open)
            .Back()
            .Act("all golden tasks", () => day.Config.ExtraTaskConfigList.ForEach(ClaimTask))
            .Act("open", Open)
            .Back()
            .Act("another start", Restart)
            .Act("open", Open)
            .Back()
            .Act("a week without prizes", SkipToPlainWeek)
            .Act("to the board and home", VisitBoard)
            .Tap("DailyChallengeDayPopup/InfoButton")
            .Back()
            .Back()
            .Act("once more", VisitBoard)
            .GoesAs("DailyParty");

        // Completed first and claimed after, because only a finished task has something to give.
        // The claim goes to the handler directly, with no popup involved.
        void ClaimTask(DailyChallengeTaskConfig task)
        {
            DailyChallengeCheats.CompleteChallengeTask(task.TaskID);
            day.ClaimTask(task.TaskID);
        }

        // The handler held so far belongs to the game before the restart, so it is fetched again.
        // Without that, the steps that follow would show and change a state that the running game
        // no longer uses.
        void Restart()
        {
            game.Restart();
            game.ComeHomeTo(() => false);
            day = CurrentGame.Features!.GetHandler<DailyChallengeDayHandler>()!;
        }

        // Waits until the board accepts input before turning back, so the way home does not start
        // in the middle of a change of screens. The popup must then come by itself.
        void VisitBoard()
        {
            game.Tap("PlayButton");
            game.RunUntil(() => game.ScreenName == "board" && game.AcceptsInput);
            game.ComeHomeTo<DailyChallengeDayPopup>();
        }

        // The reward lists are emptied in place before the clock moves on four weeks (28 days), so
        // that the week that begins then finds nothing to give.
        void SkipToPlainWeek()
        {
            foreach (var week in DailyChallengeManager.Current!.Config.Weeks)
                week.RewardList.Clear();
            game.ShiftClock(28 * 86400);
        }
    }

    /// <summary>
    /// Moves the clock and then lets the game listen with a condition that never holds, so nothing
    /// that turns up ends the wait early.
    /// </summary>
    private static void ComeBack(HeadlessGame game, double secondsLater)
    {
        game.ShiftClock(secondsLater);
        game.ListenFor(() => false);
    }

    /// <summary>What there is to press in the event's own popup.</summary>
    private static string[] Toys(string name) =>
        name switch
        {
            "HatTrick" =>
            [
                "HatTrickHatView/ClickButton",
                "HatTrickHatView/ClickButton",
                "HatTrickRewardPanel/ContinueButton",
                "HatTrickHatView/ClickButton",
                "InventoryButton",
            ],
            "GuessWho" => [.. Enumerable.Repeat("GuessWhoTileView/ClickButton", 3), "GuessWhoMainPopup/ChestButton"],
            _ => [],
        };

    /// <summary>
    /// Tells the features of a tap on the first spawner without touching the board, so the amount
    /// of energy can be chosen freely. The board must hold at least one spawner.
    /// </summary>
    private static void Spend(HeadlessGame game, int energy)
    {
        var bag = game.Board.Spawners[0];
        CurrentGame.Features!.NotifyOfSpawnerTap(new(bag, HasSpentEnergy: true, energy, bag.Entity.ToItemInfo(), bag.Entity.BoardIndex));
    }

    /// <summary>On the board, with that in the row of won things.</summary>
    private static Passage Win(HeadlessGame game, ItemInfo item)
    {
        // Goes to the board, empties the row of won things so that the new item is the only one
        // there, and spawns it. The Passage is made last, so all this stands outside the recorded
        // walk, and the caller's chain begins on the board.
        game.Tap("PlayButton");
        game.RunUntil(() => game.ScreenName == "board" && game.AcceptsInput);
        game.User.RemoveAllWonItems();
        game.CallCheat("SpawnItem", $"ItemSet={item.SetID}", $"ItemLevel={item.Level}");
        return new(game);
    }

    /// <summary>A player in Japan, at home, who has seen all invitations. Her day ends nine hours before the shop's.</summary>
    private static HeadlessGame AtHome(string feature, Action<UserEntity>? player = null)
    {
        var game = new HeadlessGame(isDeveloper: true);
        // A fixed offset with no daylight saving, set before she comes back, so her midnight is
        // always 15:00 UTC.
        Device.TimeZone = TimeZoneInfo.CreateCustomTimeZone("Japan", TimeSpan.FromHours(9), null, null);
        if (feature != "")
            HeadlessEngine.EnableFeatures(feature);
        game.StartReportJournal();
        game.ReturnAt(14);
        // Changes to the player are saved before the restart, because the restarted game loads
        // what was saved and would otherwise start without them.
        if (player != null)
        {
            player(game.User);
            game.User.SaveBoard();
            game.Restart();
        }
        // No popup is the goal, so she passes all the invitations on her way home.
        game.ComeHomeTo(() => false);
        // Added to what she has, after any restart. A test that needs an exact balance sets Gem
        // itself afterwards.
        game.User.ChangeGem(300);
        // The album must be started explicitly, and before the test fills pages or wins packs.
        // Tests for other features have no album to start.
        if (feature == "CardAlbum")
            Album.StartAlbum();
        return game;
    }
}
