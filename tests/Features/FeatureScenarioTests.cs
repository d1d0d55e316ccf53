using Tests.RecurringEventsTests;
using Tests.TasksTests;
using PassType = RibbonRoom.ShopSeasonPassPackage.SeasonPassPackageType;

namespace Tests.FeaturesTests;

/// <summary>Plays each feature as a player would, and compares what happens with a saved snapshot.</summary>
public sealed partial class FeatureScenarioTests
{
    private const int SecondsPerDay = 86_400,
        SecondsUntilWheelStops = 4,
        SecondsUntilAdClipEnds = 7;
    public static TheoryData<string> EventNames => [.. TimedEventTestGame.EventIdsAndStartDelaysByName.Keys];

    private static CardAlbum CardAlbum => CardAlbumManager.Current!.CurrentAlbum!;

    [Theory]
    [NeedsFonts]
    [MemberData(nameof(EventNames))]
    public void PlayingAnEventMatchesItsSnapshot(string name)
    {
        using var game = new TimedEventTestGame(name);
        var scenario = new FeatureScenario(game).Tap("PlayButton").Tap("InfoButton").PressEscape();
        foreach (var button in GetButtonsToTapInEventPopup(name))
            scenario.Tap(button);
        if (name == "GalacticDream")
            scenario.PerformAndRecord("up to the stars", () => game.ScrollWheel("px:560,1300", 10));
        scenario
            .PressEscape()
            .PerformAndRecord("earn", game.EarnReward)
            .PerformAndRecord("claim", game.StartClaimingReward)
            .PerformAndRecord("what the shows leave behind", game.CloseRewardPresentations)
            .PerformAndRecord("see it through", game.CloseAllPopups)
            .PerformAndRecord("to the board and home", game.GoHomeAndCloseAllPopups)
            .PerformAndRecord("to the board", game.GoToBoard)
            .PerformAndRecord("earn", game.EarnReward)
            .PerformAndRecord("coins while it runs", GetCoins)
            .PerformAndRecord("a tap for 10 energy", () => SpendEnergyOnSpawner(game, 10))
            .PerformAndRecord("a tap for 60 energy", () => SpendEnergyOnSpawner(game, 60))
            .PerformAndRecord("look on", () => game.RunFor(3))
            .Tap("PopupButton")
            .PerformAndRecord("see it through", game.CloseAllPopups)
            .PerformAndRecord("time is up", () => game.ShiftClock(game.SecondsUntilEnd + 1))
            .PerformAndRecord("coins that come too late", GetCoins)
            .Tap("PopupButton")
            .PressEscape()
            .PressEscape()
            .PerformAndRecord("home", game.GoHomeAndCloseAllPopups)
            .PerformRestartAndRecord("its next turn", game.RestartAtNextEventRun)
            .Tap("PlayButton")
            .PerformAndRecord("earn", game.EarnReward)
            .PressEscape()
            .PerformAndRecord("claim", game.StartClaimingReward)
            .PerformAndRecord("see it through", game.CloseAllPopups)
            .CompareWithSnapshot(name);

        void GetCoins() => game.User.ChangeCoins(5, reason: "found");
    }

    [Fact]
    [NeedsFonts]
    public void PlayingTwoEventsAtTheSameTimeMatchesTheSnapshot()
    {
        const double WeekAndFriday = 9 * SecondsPerDay;
        using var game = new TimedEventTestGame("HatTrick");
        HeadlessEngine.EnableFeatures("DateNight", "SpecialOffers");
        HeadlessEngine.SetPaymentStoreEnabled(true);
        game.Restart(WeekAndFriday);
        game.GoHomeAndCloseAllPopups();
        new FeatureScenario(game)
            .PerformAndRecord("buy for the one", () =>
                PurchaseButton.StartPurchase(IAPController.GetPackagesConfig().FindPackageByProductId("hat_sticks")!)
            )
            .ConfirmPurchase()
            .Tap("ContinueButton")
            .PerformAndRecord("look at the other", () => GetDateNight().OpenEventPopup())
            .PerformAndRecord("time is up for the one", () => game.ShiftClock(game.SecondsUntilEnd + 1))
            .PressEscape()
            .PerformAndRecord("see it through", game.CloseAllPopups)
            .Tap("PlayButton")
            .CompareWithSnapshot("TwoEvents");

        static RecurringEventHandlerBase GetDateNight() =>
            CurrentGame.Features!.GetHandler<RecurringEventHandlerBase>(FeatureIDs.DateNight)!;
    }

    /// <summary>The player's level is one too low for the event, so the invitation shows which level is needed.</summary>
    [Theory]
    [NeedsFonts]
    [InlineData("Rush", 4)]
    [InlineData("MiniBoardProgression", 7)]
    public void AnEventThatNeedsAHigherLevelMatchesItsSnapshot(string name, int levelBeforeUnlock)
    {
        using var game = new HeadlessGame();
        HeadlessEngine.EnableFeatures(name);
        game.StartReportJournal();
        game.StartAtLevel(levelBeforeUnlock, TimedEventTestGame.EventIdsAndStartDelaysByName[name].SecondsLater);
        Assert.True(GoHomeUntilEventPopupOpens());
        new FeatureScenario(game)
            .PerformAndRecord("great", () => game.TapNode(PopupManager.FindTopLayerPopup<RecurringEventPopup>()!.PlayButton.Node))
            .Tap("RecurringEventHomeIcon/Button")
            .PressEscape()
            .PerformAndRecord("a level higher", () => game.CallCheat("SetPlayer", "Field=Level", $"Value={game.User.Level + 1}"))
            .PerformAndRecord("home", () => GoHomeUntilEventPopupOpens())
            .CompareWithSnapshot($"{name}-later");

        bool GoHomeUntilEventPopupOpens() =>
            game.GoHomeAndClosePopupsUntil(() => PopupManager.FindTopLayerPopup<BasePopup>() is RecurringEventPopupBase);
    }

    /// <summary>Sweets are the items with which the player hits the piñata. A sweet of a higher level does more damage.</summary>
    [Fact]
    [NeedsFonts]
    public void HittingThePinataWithSweetsMatchesItsSnapshot()
    {
        const int Sweets = 4101;
        using var game = new TimedEventTestGame("PinataParty");
        game.AcceptInvitation();
        game.CloseAllPopups();
        game.GoToBoard();
        var scenario = new FeatureScenario(game, hasClips: true);
        foreach (var level in (int[])[1, 3, 6])
            scenario.PerformAndRecord($"a sweet of level {level}", () =>
            {
                game.PutItem($"{Sweets}_{level}", 3, 4);
                // The first tap selects the sweet, and the second one uses it.
                game.Tap("3,4");
                game.Tap("3,4");
            });
        scenario
            .PerformAndRecord("what such a sweet is", () =>
            {
                game.PutItem($"{Sweets}_2", 3, 4);
                game.Tap("3,4");
                game.Tap("SelectedItemInfoPanel/InfoButton");
            })
            .PressEscape()
            .PerformAndRecord("all that she had won is on the board", () =>
            {
                game.User.RemoveAllWonItems();
                EventBusRaiser.RequestRewardsAreaUpdate();
            })
            .PerformAndRecord("a sweet from a customer", () => game.CompleteTask(game.TaskCards[0]))
            .CompareWithSnapshot("PinataParty-sweets");
    }

    /// <summary>Two rivals reach the goal before the player, who gets the last reward.</summary>
    [Theory]
    [NeedsFonts]
    [InlineData("PoolRace")]
    [InlineData("AirRace")]
    public void FinishingARaceInThirdPlaceMatchesItsSnapshot(string name)
    {
        const int Goal = 9999,
            Player = 0,
            FirstRival = 1,
            SecondRival = 2;
        var id = TimedEventTestGame.EventIdsAndStartDelaysByName[name].ID;
        using var game = new TimedEventTestGame(name);
        game.AcceptInvitation();
        game.CloseAllPopups();
        new FeatureScenario(game)
            .PerformAndRecord("one rival overtakes another, and both arrive", LetRivalsFinish)
            .PerformAndRecord("look on", game.StartClaimingReward)
            .PressEscape()
            .PerformAndRecord("and she", () => SetRacePoints(Player, Goal))
            .PerformAndRecord("look on", game.StartClaimingReward)
            .TapToContinue()
            .PerformAndRecord("see it through", game.CloseAllPopups)
            .PerformAndRecord("time is up", () => game.ShiftClock(game.SecondsUntilEnd + 1))
            .PressEscape()
            .CompareWithSnapshot($"{name}-third");

        void LetRivalsFinish()
        {
            SetRacePoints(FirstRival, 50, seen: 50);
            SetRacePoints(SecondRival, Goal);
            SetRacePoints(FirstRival, Goal);
        }

        void SetRacePoints(int racer, int points, int seen = -1) =>
            game.CallCheat("SetRacePoints", $"eventID={id}", $"racer={racer}", $"points={points}", $"seen={seen}");
    }

    /// <summary>Testers can see on these pages how the rivals' points are calculated, and can change the race.</summary>
    [Fact]
    [NeedsFonts]
    public void TheTesterPagesOfARaceMatchTheirSnapshot()
    {
        using var game = new HeadlessGame(isDeveloper: true);
        HeadlessEngine.EnableFeatures("PoolRace");
        game.StartAtLevel(9, TimedEventTestGame.EventIdsAndStartDelaysByName["PoolRace"].SecondsLater);
        game.GoHomeAndClosePopupsUntil(() => false);
        game.User.ChangeCoins(30);
        game.CallCheat("PassRaceIntervals", "count=2");
        var scenario = new FeatureScenario(game).PerformAndRecord("open", () => DebugPanelController.OpenTesterPopup(FeatureIDs.PoolRace));
        foreach (
            var place in (string[])
                ["Memory/RacerFilterText", "Profile", "Coins", "Record", "Utils", "RoseButton", "TealButton", "CreamButton"]
        )
            scenario.Tap(place);
        scenario.Tap("PageButtonsParent/Profile").CompareWithSnapshot("PoolRace-testers");
    }

    /// <summary>Some events open a popup after each step, also after the last one.</summary>
    [Theory]
    [NeedsFonts]
    [InlineData("PinataParty")]
    [InlineData("DateNight")]
    public void CompletingTheLastStepOfAnEventMatchesItsSnapshot(string name)
    {
        using var game = new TimedEventTestGame(name);
        game.AcceptInvitation();
        game.CloseAllPopups();
        game.SkipToLastStep();
        game.CallCheat("AddEventPoints", $"eventID={TimedEventTestGame.EventIdsAndStartDelaysByName[name].ID}", "points=9999");
        new FeatureScenario(game)
            .Tap("RecurringEventHomeIcon/Button")
            .PerformAndRecord("play", () => game.TapNode(PopupManager.FindTopLayerPopup<RecurringEventPopup>()!.PlayButton.Node))
            .PerformAndRecord("see it through", game.CloseAllPopups)
            .CompareWithSnapshot($"{name}-won");
    }

    [Fact]
    [NeedsFonts]
    public void UsingTheCardAlbumMatchesItsSnapshot()
    {
        using var game = StartOnHomeScreen("CardAlbum");
        CardAlbumCheats.FillPage(1, missing: 1);
        CardAlbumCheats.FillPage(2);
        new FeatureScenario(game)
            .PerformAndRecord("open", () => PopupManager.Open<CardAlbumMainPopup>(popup => popup.Initialize(CardAlbum)))
            .Tap("StarStoreButton")
            .Tap("RewardView/ClickButton")
            .Tap("CardPackBubble/InfoButton")
            .PressEscape()
            .Tap("StarStoreChestView/BuyButton")
            .PerformAndRecord("600 stars", () => CardAlbumCheats.SetAlbumStars(600))
            .Tap("StarStoreChestView/BuyButton")
            .TapToContinue()
            .TapToContinue()
            .PressEscape()
            .Tap("CardAlbumPageTile/TileButton")
            .Tap("CardAlbumPageView/CardButton")
            .PressEscape()
            .Tap("CardAlbumPageView/CardButton")
            .Tap("EnlargedCardView/CardButton")
            .PerformAndRecord("a card that she lacks", TapMissingCard)
            .PressEscape()
            .Tap("PageRightArrowButton")
            .Tap("PageLeftArrowButton")
            .Tap("PageBackButton")
            .PerformAndRecord("time is up", () => CardAlbumCheats.EndAlbum())
            .PressEscape()
            .Tap("DeclineOfferPopup/QuitButton")
            .TapToContinue()
            .CompareWithSnapshot("Book");

        void TapMissingCard() =>
            game.TapNode(
                Node.Root.GetComponentsInChildren<AlbumCardView>()
                    .First(icon => icon.Card is { IsOwned: false, CategoryID: 1 })
                    .CardButton.Node
            );
    }

    [Fact]
    [NeedsFonts]
    public void OpeningCardPacksMatchesItsSnapshot()
    {
        using var game = StartOnHomeScreen("CardAlbum");
        CardAlbumCheats.FillPage(1, missing: 1);
        game.User.Gem = 12;
        const int PinkPack = 3;
        // A card is named by its page and its place on the page.
        const string OwnedCard = "1_1",
            LastMissingCardOfPage = "1_9",
            NewCard = "2_1";
        StartScenarioWithWonItem(game, new(ItemSetIDs.CardPack, PinkPack))
            .Tap("RewardsAreaController/Button")
            .PerformAndRecord("a card that she has, her last of a page, and a new one", () =>
                CardAlbumCheats.ArrangePack($"{OwnedCard} {LastMissingCardOfPage} {NewCard}")
            )
            .Tap("BackgroundButton")
            .Tap("ReplaceButton")
            .PressEscape()
            .Tap("ReplaceButton")
            .Tap("DeclineOfferPopup/QuitButton")
            .Tap("ReplaceButton")
            .Tap("CollectButton")
            .PerformAndRecord("a large one, whose cards are not exchanged", WinLargePack)
            .Tap("RewardsAreaController/Button")
            .Tap("BackgroundButton")
            .Tap("BackgroundButton")
            .CompareWithSnapshot("Pack");

        void WinLargePack()
        {
            CardAlbum.AlbumConfig.CardPackData.UseReplace = false;
            game.User.RemoveAllWonItems();
            game.CallCheat("SpawnItem", $"ItemSet={ItemSetIDs.ShinyCardPack}", "ItemLevel=5");
            CardAlbumCheats.ArrangePack("1_1 1_2 1_3 2_1 2_2 2_3 3_1 3_2");
        }
    }

    [Fact]
    [NeedsFonts]
    public void ExchangingACommonJokerForAMissingCardMatchesItsSnapshot()
    {
        using var game = StartOnHomeScreen("CardAlbum");
        CardAlbumCheats.FillPage(1, missing: 1);
        SetWhetherJokersExpire(doJokersExpire: false);
        var scenario = StartScenarioWithWonItem(game, new(ItemSetIDs.Joker, 1))
            .Tap("RewardsAreaController/Button")
            .Tap("ChooseCardButton")
            .Tap("CardAlbumJokerPageRow/CardButton")
            // If the player chooses a card that the album already has, it is exchanged for stars.
            .Tap("MissingCardsFilterButton")
            .Tap("CardAlbumJokerPageRow/CardButton");
        ExchangeJokerForChosenCard(scenario).CompareWithSnapshot("Joker-common");
    }

    [Fact]
    [NeedsFonts]
    public void ExchangingAGoldenJokerThatExpiresMatchesItsSnapshot()
    {
        using var game = StartOnHomeScreen("CardAlbum");
        CardAlbumCheats.FillPage(1, missing: 1);
        SetWhetherJokersExpire(doJokersExpire: true);
        var scenario = StartScenarioWithWonItem(game, new(ItemSetIDs.GoldenJoker, 1))
            .Tap("RewardsAreaController/Button")
            .Tap("ChooseCardButton")
            .Tap("CardAlbumJokerPageRow/CardButton");
        ExchangeJokerForChosenCard(scenario).CompareWithSnapshot("Joker-golden");
    }

    private static void SetWhetherJokersExpire(bool doJokersExpire)
    {
        const int MsPerHour = 3_600_000;
        (CardAlbum.AlbumConfig.UseJokerTimer, CardAlbum.AlbumConfig.JokerUseTime) = (doJokersExpire, MsPerHour);
    }

    /// <summary>Exchanges the joker for the chosen card, after canceling the confirmation once.</summary>
    private static FeatureScenario ExchangeJokerForChosenCard(FeatureScenario scenario) =>
        scenario
            .Tap("ChooseCardButton")
            .PressEscape()
            .Tap("ChooseCardButton")
            .Tap("ConfirmButton")
            .Tap("TapToContinueButton")
            .TapToContinue();

    [Fact]
    [NeedsFonts]
    public void PlayingASeasonMatchesItsSnapshot()
    {
        using var game = StartOnHomeScreen("SeasonPass");
        var season = CurrentGame.Season!;
        void Open() => SeasonPassTrackPopup.OpenTrackPopup(season);
        new FeatureScenario(game)
            .PerformAndRecord("70 points", () => SeasonPassCheats.AddSeasonPoints(70))
            .PerformAndRecord("open", Open)
            .Tap("FreeRewardTile/ClaimButton")
            .Tap("PaidRewardTile/ClickButton")
            .PressEscape()
            .PerformAndRecord("a present that waits for a pass", () => TapPaidPresent(1))
            .PerformAndRecord("a season with one pass", () => season.TrackConfig.SuperPassActive = false)
            .Tap("OfferButton")
            .PressEscape()
            .PerformAndRecord("and with two", () => season.TrackConfig.SuperPassActive = true)
            .Tap("OfferButton")
            .Tap("GoldPassPurchaseButton")
            .ConfirmPurchase()
            .Tap("ContinueButton")
            .Tap("PaidRewardTile/ClaimButton")
            .PerformAndRecord("the picture of the next present", () => TapPaidPresent(2))
            .PerformAndRecord("of one that is still to come", () => TapPaidPresent(3))
            .Tap("OfferButton")
            .PressEscape()
            .PressEscape()
            .PerformAndRecord("super pass", () => season.SavedSeasonProgress.SetPassType(PassType.SuperPass))
            .PerformAndRecord("open", Open)
            .PressEscape()
            .Tap("PlayButton")
            .PerformAndRecord("along the customers", () => game.Drag("px:1000,660", "px:100,660"))
            .Tap("SeasonPassStripIcon/Button")
            .PressEscape()
            .Tap("HomeButton")
            .PerformAndRecord("all points", () => SeasonPassCheats.AddSeasonPoints(5000))
            .PerformAndRecord("open", Open)
            .PerformAndRecord("down the track", () => game.ScrollWheel("px:560,1300", -50))
            .Tap("SeasonPassBonusBankRow/button")
            .PerformAndRecord("a look into the last chest", () => TapPaidPresent(15))
            .PerformAndRecord("time is up", () => game.ShiftClock(season.RemainingMs / 1000 + 1))
            .Tap("ContinueButton")
            .Tap("ContinueButton")
            .CompareWithSnapshot("Season");

        void TapPaidPresent(int phase) =>
            game.TapNode(Node.Root.GetComponentsInChildren<SeasonPassPaidRewardTile>()[phase].RewardImage.Node);
    }

    [Fact]
    [NeedsFonts]
    public void ClaimingCalendarGiftsMatchesItsSnapshot()
    {
        const int ClaimedGifts = 6;
        using var game = StartOnHomeScreen("", user => user.DailyReward.TotalProgress = ClaimedGifts);
        new FeatureScenario(game)
            .PerformAndRecord("tomorrow", () => game.ShiftClock(SecondsPerDay))
            .Tap("CalendarHomeIcon/Button")
            .Tap("CalendarChestView/Button")
            .PerformAndRecord("today's gift", () => game.TapNode(Cells().Find(day => day.Status == CalendarDayStatus.Claimable)!.Node))
            .TapToContinue()
            .TapToContinue()
            .PerformAndRecord("tomorrow", () => game.ShiftClock(SecondsPerDay))
            .PressEscape()
            .TapToContinue()
            .CompareWithSnapshot("Calendar");

        static List<CalendarDayCell> Cells() => PopupManager.FindActivePopup<CalendarPopup>()!.DayCells;
    }

    [Fact]
    [NeedsFonts]
    public void SpinningThePrizeWheelMatchesItsSnapshot()
    {
        using var game = StartOnHomeScreen("");
        new FeatureScenario(game)
            .Tap("PrizeWheelIcon/Button")
            .Tap("StopButton")
            .PerformAndRecord("look on", () => game.RunFor(SecondsUntilWheelStops))
            .TapToContinue()
            .Tap("SpinForAdButton")
            .PerformAndRecord("see the clip", () => game.RunFor(SecondsUntilAdClipEnds))
            .Tap("StopButton")
            .PerformAndRecord("look on", () => game.RunFor(SecondsUntilWheelStops))
            .TapToContinue()
            .Tap("PrizeWheelPopup/PurchaseButton")
            .ConfirmPurchase()
            .Tap("PurchaseCompletePopup/ContinueButton")
            .Tap("StopButton")
            .PerformAndRecord("look on", () => game.RunFor(SecondsUntilWheelStops))
            .TapToContinue()
            .PerformAndRecord("tomorrow", () => ShiftClockAndClosePopups(game, SecondsPerDay))
            .Tap("PrizeWheelIcon/Button")
            .PerformAndRecord("midnight passes over a spin that waits for its clip", () => game.ShiftClock(SecondsPerDay))
            .CompareWithSnapshot("Wheel");
    }

    /// <summary>The first three steps are free. The fourth step must be bought, and a free step follows.</summary>
    [Fact]
    [NeedsFonts]
    public void TakingStepsOfTheEndlessTreasureMatchesItsSnapshot()
    {
        using var game = StartOnHomeScreen("EndlessTreasure");
        new FeatureScenario(game)
            .Tap("EndlessTreasureHomeIcon/Button")
            .PerformAndRecord("a locked one", () =>
                game.TapNode(Node.Root.GetComponentsInChildren<EndlessTreasureStepCard>()[1].PurchaseButton.Node)
            )
            .Tap("PurchaseButton")
            .Tap("PurchaseButton")
            .Tap("PurchaseButton")
            .Tap("PurchaseButton")
            .ConfirmPurchase()
            .Tap("ContinueButton")
            .Tap("PurchaseButton")
            .Tap("EndlessTreasureCard/RewardImage")
            .Tap("PurchaseButton")
            .PressEscape()
            .CompareWithSnapshot("Trail");
    }

    [Fact]
    [NeedsFonts]
    public void BuyingADailyBundleMatchesItsSnapshot()
    {
        using var game = StartOnHomeScreen("DailyBundles");
        new FeatureScenario(game)
            .Tap("DailyBundlesHomeIcon/Button")
            .Tap("PurchaseButton")
            .ConfirmPurchase()
            .Tap("ContinueButton")
            .CompareWithSnapshot("Bundles");
    }

    [Fact]
    [NeedsFonts]
    public void BuyingCardPacksInTheShopMatchesItsSnapshot()
    {
        using var game = StartOnHomeScreen("CardAlbum");
        new FeatureScenario(game)
            .Tap("ShopButton")
            .PerformAndRecord("look for packs", ScrollToPacks)
            .PerformAndRecord("what is in the last one", () =>
                game.TapNode(Node.Root.GetComponentInChildren<ShopCardPackOffersSection>()!.SlotCards[^1].InfoButton.Node)
            )
            .PressEscape()
            .Tap("ShopCardSaleItem/PriceButton")
            .TapToContinue()
            .PerformAndRecord("one for gems", () =>
                game.TapNode(Node.Root.GetComponentInChildren<ShopCardPackOffersSection>()!.SlotCards[^1].PriceButton.Node)
            )
            .TapToContinue()
            .CompareWithSnapshot("Packs for sale");

        static void ScrollToPacks()
        {
            var shop = Node.Root.GetComponentInChildren<ShopUIController>()!;
            shop.ScrollToSection(shop.FindSection<ShopCardPackOffersSection>());
        }
    }

    [Fact]
    [NeedsFonts]
    public void BuyingAWeekendOfferMatchesItsSnapshot()
    {
        const int DaysUntilWeekend = 3,
            DaysOfWeekend = 2,
            DaysUntilNextWeekend = 5;
        using var game = StartOnHomeScreen("SpecialOffers");
        new FeatureScenario(game)
            .PerformAndRecord("the weekend", () => game.SimulateComputerSleep(DaysUntilWeekend * SecondsPerDay))
            .Tap("HomeButton")
            .PressEscape()
            .Tap("SpecialOfferHomeIcon/Button")
            .PerformAndRecord("time is up", () => Device.AdvanceVirtualTime(DaysOfWeekend * SecondsPerDay))
            .PerformAndRecord("the next weekend", ComeBack)
            .PerformAndRecord("a gift whose turn has not come", () =>
                game.TapNode(PopupManager.FindActivePopup<SpecialOfferPopup>()!.PackageViews[1].PurchaseButton.Node)
            )
            .Tap("PackageViews/PurchaseButton")
            .ConfirmPurchase()
            .Tap("ContinueButton")
            .Tap("PackageViews/PurchaseButton")
            .CompareWithSnapshot("Offer");

        void ComeBack()
        {
            game.SimulateComputerSleep(DaysUntilNextWeekend * SecondsPerDay);
            game.GoHomeAndClosePopupsUntil<SpecialOfferPopup>();
        }
    }

    /// <summary>The player may buy one of the three packages, or all.</summary>
    [Fact]
    [NeedsFonts]
    public void BuyingOnePackageOfAnOfferWithAChoiceMatchesItsSnapshot()
    {
        using var game = StartOnHomeScreen("SpecialOffers");
        new FeatureScenario(game)
            .PerformAndRecord("the weekend's three", () => game.CallCheat("ShowOffer", "offer=weekend_trio"))
            .PressEscape()
            .Tap("SpecialOfferHomeIcon/Button")
            .PerformAndRecord("the first one", () =>
                game.TapNode(PopupManager.FindActivePopup<SpecialOfferPopup>()!.PackageViews[0].PurchaseButton.Node)
            )
            .ConfirmPurchase()
            .Tap("ContinueButton")
            .PerformAndRecord("look on", () => game.RunFor(3))
            .CompareWithSnapshot("Choice");
    }

    [Fact]
    [NeedsFonts]
    public void BuyingTheGemsOfTheSafeMatchesItsSnapshot()
    {
        const int GemsInHalfFullSafe = 120,
            MoreGemsThanFit = 500;
        using var game = StartOnHomeScreen("Safe");
        static void Open() => PopupManager.Open<SafePopup>(popup => popup.Initialize());
        new FeatureScenario(game)
            .PerformAndRecord("half full", () => SafeCheats.FillSafe(GemsInHalfFullSafe))
            .Tap("PlayButton")
            .Tap("HomeButton")
            .PerformAndRecord("open", Open)
            .PressEscape()
            .PerformAndRecord("full", () => SafeCheats.FillSafe(MoreGemsThanFit))
            .Tap("PlayButton")
            .Tap("HomeButton")
            .PerformAndRecord("open", Open)
            .Tap("PurchaseButton")
            .ConfirmPurchase()
            .Tap("ContinueButton")
            .PerformAndRecord("enough in the next one", () =>
                SafeCheats.FillSafe(SafeHandler.SafeRules.GetMinGemsToSellSafe(SafeHandler.SavedSafe))
            )
            .PerformAndRecord("open", Open)
            .PressEscape()
            .PerformAndRecord("full, for too long", () => SafeCheats.FillSafe(MoreGemsThanFit))
            .PerformAndRecord("open", Open)
            .PerformAndRecord("time is up", () => Device.AdvanceVirtualTime(SecondsPerDay + 60))
            .CompareWithSnapshot("Safe");
    }

    [Fact]
    [NeedsFonts]
    public void BuyingAndRestockingHotSalesMatchesItsSnapshot()
    {
        using var game = StartOnHomeScreen("");
        game.User.Gem = 40;
        var scenario = new FeatureScenario(game).Tap("ShopButton").Tap("RefreshStockForGemsButton");
        var card = Node
            .Root.GetComponentInChildren<ShopHotSalesSection>()!
            .SlotCards.First(card => card.Slot.PriceType == ShelfSlotPriceType.Gem);
        const int BoughtCopies = 2;
        for (var copy = 0; copy < BoughtCopies; copy++)
            scenario.PerformAndRecord("buy", () => game.TapNode(card.PriceButton.Node)).TapToContinue();
        scenario
            .Tap("RefreshStockForAdButton")
            .PerformAndRecord("see the clip", () => game.RunFor(SecondsUntilAdClipEnds))
            .PerformAndRecord("without a gem", () => game.User.ChangeGems(-game.User.Gem))
            .Tap("RefreshStockForGemsButton")
            .Tap("TodayTab")
            .PerformAndRecord("tomorrow", () => game.ShiftClock(SecondsPerDay))
            .PressEscape()
            .CompareWithSnapshot("Sales");
    }

    [Fact]
    [NeedsFonts]
    public void CompletingDailyChallengesMatchesItsSnapshot()
    {
        using var game = StartOnHomeScreen("DailyChallenge");
        var day = CurrentGame.Features!.GetHandler<DailyChallengeDayHandler>()!;
        void Open() => PopupManager.Open<DailyChallengeDayPopup>(popup => popup.Initialize(day));
        var scenario = new FeatureScenario(game)
            .PerformAndRecord("half a task", () => day.AddTaskProgress(day.DayConfig.TaskConfigList[0], 5))
            .PerformAndRecord("open", Open)
            .PressEscape();
        foreach (var task in day.DayConfig.TaskConfigList)
            scenario.PerformAndRecord($"task {task.TaskID}", () => DailyChallengeCheats.CompleteChallengeTask(task.TaskID));
        scenario.PerformAndRecord("open", Open).Tap("DailyChallengeWeekRewardsBar/InfoButton").PressEscape();
        while (!day.IsBigRewardClaimable)
        {
            scenario.Tap("DailyChallengeTaskRow/ClaimButton");
            while (game.PopupName == nameof(RewardPresentationPopup))
                scenario.TapToContinue();
        }
        scenario
            .Tap("BigRewardClaimButton")
            .TapToContinue()
            .TapToContinue()
            .PressEscape()
            .PerformAndRecord("all that the week has to give", () => DailyChallengeCheats.AddChallengePoints(9999))
            .PerformAndRecord("open", Open)
            .PressEscape()
            .PerformAndRecord("all golden tasks", () => day.DayConfig.ExtraTaskConfigList.ForEach(ClaimTask))
            .PerformAndRecord("open", Open)
            .PressEscape()
            .PerformAndRecord("another start", Restart)
            .PerformAndRecord("open", Open)
            .PressEscape()
            .PerformAndRecord("a week without prizes", SkipToPlainWeek)
            .PerformAndRecord("to the board and home", VisitBoard)
            .Tap("DailyChallengeDayPopup/InfoButton")
            .PressEscape()
            .PressEscape()
            .PerformAndRecord("once more", VisitBoard)
            .CompareWithSnapshot("DailyParty");

        void ClaimTask(DailyChallengeTaskConfig task)
        {
            DailyChallengeCheats.CompleteChallengeTask(task.TaskID);
            day.ClaimTaskReward(task.TaskID);
        }

        void Restart()
        {
            game.Restart();
            game.GoHomeAndClosePopupsUntil(() => false);
            day = CurrentGame.Features!.GetHandler<DailyChallengeDayHandler>()!;
        }

        void VisitBoard()
        {
            game.Tap("PlayButton");
            game.RunUntil(() => game.ScreenName == "board" && game.AcceptsInput);
            game.GoHomeAndClosePopupsUntil<DailyChallengeDayPopup>();
        }

        void SkipToPlainWeek()
        {
            foreach (var week in DailyChallengeManager.Current!.Config.WeekConfigs)
                week.RewardList.Clear();
            game.ShiftClock(28 * SecondsPerDay);
        }
    }

    private static void ShiftClockAndClosePopups(HeadlessGame game, double secondsLater)
    {
        game.ShiftClock(secondsLater);
        game.ClosePopupsUntil(() => false);
    }

    /// <summary>Returns the buttons to press in the event's own popup.</summary>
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

    private static void SpendEnergyOnSpawner(HeadlessGame game, int energyToSpend)
    {
        var spawner = game.Board.Spawners[0];
        CurrentGame.Features!.NotifyOfSpawnerTap(
            new(spawner, HasSpentEnergy: true, energyToSpend, spawner.Entity.ToItemInfo(), spawner.Entity.BoardIndex)
        );
    }

    private static FeatureScenario StartScenarioWithWonItem(HeadlessGame game, ItemInfo item)
    {
        game.Tap("PlayButton");
        game.RunUntil(() => game.ScreenName == "board" && game.AcceptsInput);
        game.User.RemoveAllWonItems();
        game.CallCheat("SpawnItem", $"ItemSet={item.SetID}", $"ItemLevel={item.Level}");
        return new(game);
    }

    /// <summary>
    /// Starts on the home screen as a player in Japan who has seen all invitations. The day ends there nine hours before the day of the
    /// shop.
    /// </summary>
    private static HeadlessGame StartOnHomeScreen(string featureName, Action<UserEntity>? changeUser = null)
    {
        var game = new HeadlessGame(isDeveloper: true);
        Device.TimeZone = TimeZoneInfo.CreateCustomTimeZone("Japan", TimeSpan.FromHours(9), null, null);
        if (featureName != "")
            HeadlessEngine.EnableFeatures(featureName);
        game.StartReportJournal();
        game.StartAtLevel(14);
        if (changeUser != null)
        {
            changeUser(game.User);
            game.User.SavePlayerData();
            game.Restart();
        }
        game.GoHomeAndClosePopupsUntil(() => false);
        game.User.ChangeGems(300);
        if (featureName == "CardAlbum")
            CardAlbum.StartAlbum();
        return game;
    }
}
