using Tests.RecurringEventsTests;
using Tests.TasksTests;
using PassType = RibbonRoom.ShopSeasonPassPackage.SeasonPassPackageType;

namespace Tests.FeaturesTests;

/// <summary>What a player does in a feature, step by step, and all that follows from it. The notes lie in the folder passages.</summary>
public sealed partial class PassageTests
{
    public static TheoryData<string> Events => [.. TimedEvent.Turns.Keys];

    private static CardCollectionHandler Album => CardCollectionHandlerManager.Current!.ActiveCardCollectionHandler!;

    /// <summary>From the invitation to the farewell.</summary>
    [Theory]
    [NeedsFonts]
    [MemberData(nameof(Events))]
    public void AnEvent(string name)
    {
        using var game = new TimedEvent(name);
        var passage = new Passage(game).Tap("PlayButton").Tap("InfoButton").Back();
        foreach (var button in Toys(name))
            passage.Tap(button);
        if (name == "GalacticDream")
            passage.Act("up to the stars", () => game.Wheel("px:560,1300", 10));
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
            .Act("look on", () => game.Step(3))
            .Tap("PopupButton")
            .Act("see it through", game.BeQuiet)
            .Act("time is up", () => game.MoveClock(game.SecondsLeft + 1))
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

        void GetCoins() => game.User.ChangeCoin(5, triggerName: "found");
    }

    /// <summary>What one event sells, earns and ends with is nothing to the other.</summary>
    [Fact]
    [NeedsFonts]
    public void TwoEventsAtOnce()
    {
        const double WeekAndFriday = 9 * 86400;
        using var game = new TimedEvent("HatTrick");
        HeadlessEngine.AlsoRun("DateNight", "SpecialOffers");
        HeadlessEngine.SetStore(true);
        game.Reopen(WeekAndFriday);
        game.ComeHome();
        new Passage(game)
            .Act("buy for the one", () => PurchaseButton.Buy(IAPController.GetIAPConfig().GetPackageByID("hat_sticks")!))
            .Take()
            .Tap("ContinueButton")
            .Act("look at the other", () => Date().ShowGenericPopup())
            .Act("time is up for the one", () => game.MoveClock(game.SecondsLeft + 1))
            .Back()
            .Act("see it through", game.BeQuiet)
            .Tap("PlayButton")
            .GoesAs("TwoEvents");

        static RecurringEventHandlerBase Date() => CurrentGame.Features!.GetHandler<RecurringEventHandlerBase>(FeatureIDs.DateNight)!;
    }

    /// <summary>She is a level too young, and hears what it takes to join in.</summary>
    [Theory]
    [NeedsFonts]
    [InlineData("Rush")]
    [InlineData("MiniBoardProgression")]
    public void AnEventForLater(string name)
    {
        using var game = new HeadlessGame();
        HeadlessEngine.AlsoRun(name);
        game.KeepJournal();
        game.ReturnAt(name == "Rush" ? 4 : 7, TimedEvent.Turns[name].SecondsLater);
        Assert.True(game.ComeHomeTo(() => PopupManager.GetLastActivePopup<BasePopup>() is RecurringEventPopupBase));
        new Passage(game)
            .Act("great", () => game.TapOn(PopupManager.GetLastActivePopup<RecurringEventPopup>()!.PlayButton.Node))
            .Tap("RecurringEventHomeIcon/ButtonComponent")
            .Back()
            .Act("a level higher", () => game.CallCheat("SetPlayer", "Field=Level", $"Value={game.User.Level + 1}"))
            .Act("home", () => game.ComeHomeTo(() => PopupManager.GetLastActivePopup<BasePopup>() is RecurringEventPopupBase))
            .GoesAs($"{name}-later");
    }

    /// <summary>The finer a sweet is, the harder it hits.</summary>
    [Fact]
    [NeedsFonts]
    public void SweetsForThePinata()
    {
        using var game = new TimedEvent("PinataParty");
        game.Join();
        game.BeQuiet();
        game.GoToBoard();
        var passage = new Passage(game, hasClips: true);
        foreach (var level in (int[])[1, 3, 6])
            passage.Act($"a sweet of level {level}", () =>
            {
                game.Put($"4101_{level}", 3, 4);
                game.Tap("3,4");
                game.Tap("3,4");
            });
        passage
            .Act("what such a sweet is", () =>
            {
                game.Put("4101_2", 3, 4);
                game.Tap("3,4");
                game.Tap("ActiveItemInfo/InfoButton");
            })
            .Back()
            .Act("all that she had won is on the board", () =>
            {
                game.User.RemoveAllActiveRewards();
                EventBusRaiser.RewardAreaUIUpdate();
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
        const int Goal = 9999;
        var id = TimedEvent.Turns[name].ID;
        using var game = new TimedEvent(name);
        game.Join();
        game.BeQuiet();
        new Passage(game)
            .Act("one rival overtakes another, and both arrive", Overtake)
            .Act("look on", game.BeginClaim)
            .Back()
            .Act("and she", () => Place(0, Goal))
            .Act("look on", game.BeginClaim)
            .Go()
            .Act("see it through", game.BeQuiet)
            .Act("time is up", () => game.MoveClock(game.SecondsLeft + 1))
            .Back()
            .GoesAs($"{name}-third");

        void Overtake()
        {
            Place(1, 50, seen: 50);
            Place(2, Goal);
            Place(1, Goal);
        }

        void Place(int racer, int points, int seen = -1) =>
            game.CallCheat("SetRacePoints", $"eventID={id}", $"racer={racer}", $"points={points}", $"seen={seen}");
    }

    /// <summary>How the rivals reckon, and what can be done about it.</summary>
    [Fact]
    [NeedsFonts]
    public void ARaceAsTestersSeeIt()
    {
        using var game = new HeadlessGame(developer: true);
        HeadlessEngine.AlsoRun("PoolRace");
        game.ReturnAt(9, TimedEvent.Turns["PoolRace"].SecondsLater);
        game.ComeHomeTo(() => false);
        game.User.ChangeCoin(30);
        game.CallCheat("PassRaceIntervals", "count=2");
        var passage = new Passage(game).Act("open", () => DebugController.OpenFeatureTestPopup(FeatureIDs.PoolRace));
        foreach (
            var place in (string[])
                ["Memory/RacerDropdown", "Profile", "Coins", "Record", "Utils", "RoseButton", "TealButton", "CreamButton"]
        )
            passage.Tap(place);
        passage.Tap("OptionParent/Profile").GoesAs("PoolRace-testers");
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
        game.SkipToLastStep();
        game.CallCheat("AddEventPoints", $"eventID={TimedEvent.Turns[name].ID}", "points=9999");
        new Passage(game)
            .Tap("RecurringEventHomeIcon/ButtonComponent")
            .Act("play", () => game.TapOn(PopupManager.GetLastActivePopup<RecurringEventPopup>()!.PlayButton.Node))
            .Act("see it through", game.BeQuiet)
            .GoesAs($"{name}-won");
    }

    [Fact]
    [NeedsFonts]
    public void TheBookOfCards()
    {
        using var game = AtHome("CardAlbum");
        CardAlbumCheats.FillPage(1, missing: 1);
        CardAlbumCheats.FillPage(2);
        new Passage(game)
            .Act("open", () => PopupManager.Open<CardCollectionMainPopup>(popup => popup.Initialize(Album)))
            .Tap("StarStoreButton")
            .Tap("BaseRewardImage/ClickButton")
            .Tap("CardPackBubble/InfoButton")
            .Back()
            .Tap("StarStoreChestContainer/BuyButton")
            .Act("600 stars", () => CardAlbumCheats.SetAlbumStars(600))
            .Tap("StarStoreChestContainer/BuyButton")
            .Go()
            .Go()
            .Back()
            .Tap("CardCollectionAlbumCategoryIcon/TileButton")
            .Tap("CardCollectionCategoryPage/CardButton")
            .Back()
            .Tap("CardCollectionCategoryPage/CardButton")
            .Tap("HighlightedCard/CardButton")
            .Act("a card that she lacks", TapMissingCard)
            .Back()
            .Tap("PageRightArrowButton")
            .Tap("PageLeftArrowButton")
            .Tap("PageBackButton")
            .Act("time is up", () => CardAlbumCheats.EndAlbum())
            .Back()
            .Tap("CommonLastChancePopup/QuitButton")
            .Go()
            .GoesAs("Book");

        void TapMissingCard() =>
            game.TapOn(
                Node.Root.GetAllInChildren<CardCollectionCardIcon>()
                    .First(icon => icon.Card is { IsTaken: false, CategoryID: 1 })
                    .CardButton.Node
            );
    }

    [Fact]
    [NeedsFonts]
    public void APackOfCards()
    {
        using var game = AtHome("CardAlbum");
        CardAlbumCheats.FillPage(1, missing: 1);
        game.User.Gem = 12;
        Win(game, new(1, 3))
            .Tap("RewardsController/Button")
            .Act("a card that she has, her last of a page, and a new one", () => CardAlbumCheats.ArrangePack("1_1 1_9 2_1"))
            .Tap("BackClickButton")
            .Tap("ReplaceButton")
            .Back()
            .Tap("ReplaceButton")
            .Tap("CommonLastChancePopup/QuitButton")
            .Tap("ReplaceButton")
            .Tap("CollectButton")
            .Act("a large one, whose cards are not exchanged", WinLargePack)
            .Tap("RewardsController/Button")
            .Tap("BackClickButton")
            .Tap("BackClickButton")
            .GoesAs("Pack");

        void WinLargePack()
        {
            Album.Album.CardPackData.UseReplace = false;
            game.User.RemoveAllActiveRewards();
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
        CardAlbumCheats.FillPage(1, missing: 1);
        (Album.Album.UseJokerTimer, Album.Album.JokerUseTime) = (kind == "golden", 3_600_000);
        var passage = Win(game, new(kind == "golden" ? 4 : 3, 1))
            .Tap("RewardsController/Button")
            .Tap("TakeButton")
            .Tap("CardCollectionJokerRewardCategoryInfo/CardButton");
        // A card that she has already becomes stars.
        if (kind == "common")
            passage.Tap("ShowCardsButton").Tap("CardCollectionJokerRewardCategoryInfo/CardButton");
        passage.Tap("TakeButton").Back().Tap("TakeButton").Tap("ConfirmButton").Tap("ContinueOverlayButton").Go().GoesAs($"Joker-{kind}");
    }

    [Fact]
    [NeedsFonts]
    public void ASeason()
    {
        using var game = AtHome("SeasonPass");
        var season = CurrentGame.Season!;
        void Open() => SeasonPassUIController.Open(season);
        new Passage(game)
            .Act("70 points", () => SeasonPassCheats.AddSeasonPoints(70))
            .Act("open", Open)
            .Tap("FreeClaimableController/ClaimButton")
            .Tap("PaidClaimableController/ClickButton")
            .Back()
            .Act("a present that waits for a pass", () => TapPaidPresent(1))
            .Act("a season with one pass", () => season.Rules.SuperPassActive = false)
            .Tap("OfferButton")
            .Back()
            .Act("and with two", () => season.Rules.SuperPassActive = true)
            .Tap("OfferButton")
            .Tap("GoldPassPurchaseButton")
            .Take()
            .Tap("ContinueButton")
            .Tap("PaidClaimableController/ClaimButton")
            .Act("the picture of the next present", () => TapPaidPresent(2))
            .Act("of one that is still to come", () => TapPaidPresent(3))
            .Tap("OfferButton")
            .Back()
            .Back()
            .Act("super pass", () => season.Record.SetPass(PassType.SuperPass))
            .Act("open", Open)
            .Back()
            .Tap("PlayButton")
            .Act("along the customers", () => game.Drag("px:1000,660", "px:100,660"))
            .Tap("SeasonPassStripIcon/Button")
            .Back()
            .Tap("HomeButton")
            .Act("all points", () => SeasonPassCheats.AddSeasonPoints(5000))
            .Act("open", Open)
            .Act("down the track", () => game.Wheel("px:560,1300", -50))
            .Tap("SeasonPassBank/button")
            .Act("a look into the last chest", () => TapPaidPresent(15))
            .Act("time is up", () => game.MoveClock(season.RemainingTime / 1000 + 1))
            .Tap("ContinueButton")
            .Tap("ContinueButton")
            .GoesAs("Season");

        void TapPaidPresent(int phase) =>
            game.TapOn(Node.Root.GetAllInChildren<SeasonPassPaidClaimableController>()[phase].RewardImage.Node);
    }

    [Fact]
    [NeedsFonts]
    public void TheCalendar()
    {
        using var game = AtHome("", user => user.DailyReward.TotalProgress = 6);
        new Passage(game)
            .Act("tomorrow", () => game.MoveClock(86400))
            .Tap("CalendarHomeIcon/ButtonComponent")
            .Tap("CalendarProgressChest/Button")
            .Act("today's gift", () => game.TapOn(Cells().Find(day => day.Status == CalendarDayStatus.Claimable)!.Node))
            .Go()
            .Go()
            .Act("tomorrow", () => game.MoveClock(86400))
            .Back()
            .Go()
            .GoesAs("Calendar");

        static List<CalendarRewardCell> Cells() => PopupManager.GetActivePopup<CalendarPopup>()!.CalendarRewardCells;
    }

    [Fact]
    [NeedsFonts]
    public void TheWheel()
    {
        using var game = AtHome("");
        new Passage(game)
            .Tap("PrizeWheelIcon/ButtonComponent")
            .Tap("StopButton")
            .Act("look on", () => game.Step(4))
            .Go()
            .Tap("SpinAdButton")
            .Act("see the clip", () => game.Step(7))
            .Tap("StopButton")
            .Act("look on", () => game.Step(4))
            .Go()
            .Tap("PrizeWheelPopup/PurchaseButton")
            .Take()
            .Tap("PurchaseCompletePopup/ContinueButton")
            .Tap("StopButton")
            .Act("look on", () => game.Step(4))
            .Go()
            .Act("tomorrow", () => ComeBack(game, 86400))
            .Tap("PrizeWheelIcon/ButtonComponent")
            .Act("midnight passes over a spin that waits for its clip", () => game.MoveClock(86400))
            .GoesAs("Wheel");
    }

    [Fact]
    [NeedsFonts]
    public void TheTrail()
    {
        using var game = AtHome("EndlessTreasure");
        new Passage(game)
            .Tap("EndlessTreasureButtonController/ButtonComponent")
            .Act("a locked one", () => game.TapOn(Node.Root.GetAllInChildren<EndlessOfferController>()[1].PurchaseButton.Node))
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
        new Passage(game)
            .Tap("DailyBundleButtonController/ButtonComponent")
            .Tap("PurchaseButton")
            .Take()
            .Tap("ContinueButton")
            .GoesAs("Bundles");
    }

    [Fact]
    [NeedsFonts]
    public void ThePacksForSale()
    {
        using var game = AtHome("CardAlbum");
        new Passage(game)
            .Tap("ShopButton")
            .Act("look for packs", ScrollToPacks)
            .Act("what is in the last one", () => game.TapOn(Node.Root.GetInChildren<ShopCardSalesController>()!.Cards[^1].InfoButton.Node))
            .Back()
            .Tap("ShopCardSaleItem/PriceButton")
            .Go()
            .Act("one for gems", () => game.TapOn(Node.Root.GetInChildren<ShopCardSalesController>()!.Cards[^1].PriceButton.Node))
            .Go()
            .GoesAs("Packs for sale");

        static void ScrollToPacks()
        {
            var shop = Node.Root.GetInChildren<ShopUIController>()!;
            shop.ScrollTo(shop.GetShopPart<ShopCardSalesController>());
        }
    }

    [Fact]
    [NeedsFonts]
    public void TheOffer()
    {
        using var game = AtHome("SpecialOffers");
        new Passage(game)
            .Act("the weekend", () => game.Sleep(3 * 86400))
            .Tap("HomeButton")
            .Back()
            .Tap("SpecialOfferIcon/ButtonComponent")
            .Act("time is up", () => Device.Advance(2 * 86400))
            .Act("the next weekend", ComeBack)
            .Act("a gift whose turn has not come", () =>
                game.TapOn(PopupManager.GetActivePopup<SpecialOfferPopup>()!.RewardGroups[1].PurchaseButton.Node)
            )
            .Tap("RewardGroups/PurchaseButton")
            .Take()
            .Tap("ContinueButton")
            .Tap("RewardGroups/PurchaseButton")
            .GoesAs("Offer");

        void ComeBack()
        {
            game.Sleep(5 * 86400);
            game.ComeHomeTo<SpecialOfferPopup>();
        }
    }

    /// <summary>Of three things she may have one, or all.</summary>
    [Fact]
    [NeedsFonts]
    public void AnOfferWithAChoice()
    {
        using var game = AtHome("SpecialOffers");
        new Passage(game)
            .Act("the weekend's three", () => game.CallCheat("ShowOffer", "offer=weekend_trio"))
            .Back()
            .Tap("SpecialOfferIcon/ButtonComponent")
            .Act("the first one", () => game.TapOn(PopupManager.GetActivePopup<SpecialOfferPopup>()!.RewardGroups[0].PurchaseButton.Node))
            .Take()
            .Tap("ContinueButton")
            .Act("look on", () => game.Step(3))
            .GoesAs("Choice");
    }

    [Fact]
    [NeedsFonts]
    public void TheSafe()
    {
        using var game = AtHome("Safe");
        static void Open() => PopupManager.Open<SafePopup>(popup => popup.Initialize());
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
            .Act("enough in the next one", () => SafeCheats.FillSafe(SafeHandler.Data.GetCurrentMin(SafeHandler.Record)))
            .Act("open", Open)
            .Back()
            .Act("full, for too long", () => SafeCheats.FillSafe(500))
            .Act("open", Open)
            .Act("time is up", () => Device.Advance(86460))
            .GoesAs("Safe");
    }

    [Fact]
    [NeedsFonts]
    public void TheSales()
    {
        using var game = AtHome("");
        game.User.Gem = 40;
        var passage = new Passage(game).Tap("ShopButton").Tap("GemRefreshButton");
        var card = Node.Root.GetInChildren<ShopHotSalesView>()!.Cards.First(card => card.Slot.SlotType == SupplyPriceType.Gem);
        for (var taps = 0; taps <= card.Slot.RemainingCount; taps++)
            passage.Act("buy", () => game.TapOn(card.PriceButton.Node)).Go();
        passage
            .Tap("RewardedRefreshButton")
            .Act("see the clip", () => game.Step(7))
            .Act("without a gem", () => game.User.ChangeGem(-game.User.Gem))
            .Tap("GemRefreshButton")
            .Tap("TodayTab")
            .Act("tomorrow", () => game.MoveClock(86400))
            .Back()
            .GoesAs("Sales");
    }

    [Fact]
    [NeedsFonts]
    public void TheParty()
    {
        using var game = AtHome("DailyChallenge");
        var day = CurrentGame.Features!.GetHandler<DailyChallengeDayHandler>()!;
        void Open() => PopupManager.Open<DailyChallengeDayPopup>(popup => popup.Initialize(day));
        var passage = new Passage(game).Act("half a task", () => day.Advance(day.Config.TaskConfigList[0], 5)).Act("open", Open).Back();
        foreach (var task in day.Config.TaskConfigList)
            passage.Act($"task {task.TaskID}", () => DailyChallengeCheats.CompleteChallengeTask(task.TaskID));
        passage.Act("open", Open).Tap("DailyChallengeWeekTrack/InfoButton").Back();
        while (!day.IsBigRewardClaimable)
        {
            passage.Tap("DailyChallengeTaskItem/ClaimButton");
            while (game.PopupName == nameof(RewardsShowAreaPopup))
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

        void ClaimTask(DailyChallengeTaskConfig task)
        {
            DailyChallengeCheats.CompleteChallengeTask(task.TaskID);
            day.TaskClaim(task.TaskID);
        }

        void Restart()
        {
            game.Reopen();
            game.ComeHomeTo(() => false);
            day = CurrentGame.Features!.GetHandler<DailyChallengeDayHandler>()!;
        }

        void VisitBoard()
        {
            game.Tap("PlayButton");
            game.StepUntil(() => game.ScreenName == "board" && game.TakesInput);
            game.ComeHomeTo<DailyChallengeDayPopup>();
        }

        void SkipToPlainWeek()
        {
            foreach (var week in DailyChallengeHandlerManager.Current!.Config.Weeks)
                week.RewardList.Clear();
            game.MoveClock(28 * 86400);
        }
    }

    private static void ComeBack(HeadlessGame game, double secondsLater)
    {
        game.MoveClock(secondsLater);
        game.ListenFor(() => false);
    }

    /// <summary>What there is to press in the event's own popup.</summary>
    private static string[] Toys(string name) =>
        name switch
        {
            "HatTrick" =>
            [
                "HatTrickHatContainer/ClickButton",
                "HatTrickHatContainer/ClickButton",
                "HatTrickPrizePanel/ContinueButton",
                "HatTrickHatContainer/ClickButton",
                "InventoryButton",
            ],
            "GuessWho" => [.. Enumerable.Repeat("GuessWhoTileCellView/ClickButton", 3), "GuessWhoMainPopup/ChestButton"],
            _ => [],
        };

    private static void Spend(HeadlessGame game, int energy)
    {
        var bag = game.Board.SpawnerList[0];
        CurrentGame.Features!.TellOfTap(new(bag, SpawnerUsedEnergy: true, energy, bag.Entity.ToItemInfo(), bag.Entity.BoardIndex));
    }

    /// <summary>On the board, with that in the row of won things.</summary>
    private static Passage Win(HeadlessGame game, ItemInfo item)
    {
        game.Tap("PlayButton");
        game.StepUntil(() => game.ScreenName == "board" && game.TakesInput);
        game.User.RemoveAllActiveRewards();
        game.CallCheat("SpawnItem", $"ItemSet={item.SetID}", $"ItemLevel={item.Level}");
        return new(game);
    }

    /// <summary>A player in Japan, at home, who has seen all invitations. Her day ends nine hours before the shop's.</summary>
    private static HeadlessGame AtHome(string feature, Action<UserEntity>? player = null)
    {
        var game = new HeadlessGame(developer: true);
        Device.TimeZone = TimeZoneInfo.CreateCustomTimeZone("Japan", TimeSpan.FromHours(9), null, null);
        if (feature != "")
            HeadlessEngine.AlsoRun(feature);
        game.KeepJournal();
        game.ReturnAt(14);
        if (player != null)
        {
            player(game.User);
            game.User.SaveBoard();
            game.Reopen();
        }
        game.ComeHomeTo(() => false);
        game.User.ChangeGem(300);
        if (feature == "CardAlbum")
            Album.StartCollection();
        return game;
    }
}
