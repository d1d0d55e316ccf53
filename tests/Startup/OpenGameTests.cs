using Newtonsoft.Json.Linq;

namespace Tests.StartupTests;

/// <summary>Nobody ends a desktop game: whatever a start brings comes to one that stays open, too.</summary>
public sealed class OpenGameTests
{
    private const int Day = 86_400;

    /// <summary>Two weekends with the same offer are among them, two evenings, and an album that nobody knew of at first.</summary>
    private static readonly double[] Visits = [1, 1.4, 2, 3, 4, 4.4, 7, 10, 14, 17, 18, 30, 100];

    private static string? _closedEachEvening;

    [Theory]
    [TakesLong]
    [InlineData("minimised")]
    [InlineData("asleep")]
    [InlineData("left on screen")]
    public void AMonthIsTheSameToWhoNeverClosesIt(string evening)
    {
        _closedEachEvening ??= LiveAMonth("closed");
        Assert.Equal(_closedEachEvening, LiveAMonth(evening));
    }

    /// <summary>She comes back to where she was, and what she has begun still lies open.</summary>
    [Theory]
    [InlineData("", "HomeButton", true)]
    [InlineData("HomeButton", "PlayButton", true)]
    [InlineData("EnergyPanelBackground AdRefillBtn", "SkipClip", false)]
    [InlineData("GemBackground GemTile/PurchaseButton", "PaymentStoreDialog/TakeButton", false)]
    [InlineData("HomeButton TrophyButton ChangeNamePopup/InputField", "ChangeNamePopup/InputField", false)]
    public void AReturnAfterHoursIsAStartThatTakesNothingFromHer(string taps, string place, bool isStart)
    {
        using var game = new HeadlessGame(developer: true);
        HeadlessEngine.AlsoRun("Leaderboard");
        Device.Language = "de";
        game.ReturnAt(9);
        game.Master.BoardEntity.AddToCompletedTutorials(TutorialIndex.GoHome);
        foreach (var button in taps.Split(' ', StringSplitOptions.RemoveEmptyEntries))
        {
            game.Tap(button);
            game.Step(3);
        }
        var session = ConfigClient.AnalyticsEntity!.SessionCount;
        game.Minimise(5 * 3600);
        game.Step(1);
        Assert.NotNull(HeadlessEngine.Visible(place));
        Assert.Equal((isStart, "de"), (ConfigClient.AnalyticsEntity.SessionCount > session, LocalizedTexts.Language));
    }

    /// <summary>Its album has ended while she was away, and its stars are still to be spent.</summary>
    [Theory]
    [InlineData("minimised")]
    [InlineData("asleep")]
    [InlineData("left on screen")]
    public void AFinishedAlbumStaysOpenUntilSheClosesItHerself(string evening)
    {
        using var game = new HeadlessGame();
        HeadlessEngine.AlsoRun("CardAlbum");
        game.Start().Equip(16, 3);
        game.SkipIntroductions();
        game.CallCheat("StartAlbum");
        game.CallCheat("SetAlbumStars", "Count=174");
        game.CallCheat("SetLessons", "Steps=14");
        game.PressKey(Key.Escape);
        foreach (var days in (int[])[34, 1, 1])
        {
            StayAway(game, evening, days * Day);
            Assert.True(game.ComeHomeTo<CardCollectionMainPopup>());
            Assert.Contains("174", HeadlessEngine.Visible("FinishedHeader/FinishedText")!.Get<Label>()!.Text);
        }
    }

    /// <summary>Another program holds her files, or the disk is full: a start could not read them, or would not find all in them.</summary>
    [Theory]
    [InlineData(Store.FileName)]
    [InlineData("device-id")]
    public void AGameThatCannotBeReadAgainGoesOn(string held)
    {
        using var game = new HeadlessGame().Start();
        DataFiles.IsHeld = name => name == held;
        game.User.ChangeCoin(1000);
        var session = ConfigClient.AnalyticsEntity!.SessionCount;
        game.Minimise(5 * 3600);
        Assert.Equal((session, 1000), (ConfigClient.AnalyticsEntity!.SessionCount, game.User.Coin));

        DataFiles.IsHeld = null;
        game.Minimise(5 * 3600);
        Assert.Equal((session + 1, 1000), (ConfigClient.AnalyticsEntity!.SessionCount, game.User.Coin));
    }

    /// <summary>She opened her computer for something else: what came up now would be gone in the evening.</summary>
    [Theory]
    [InlineData(2 * 3600)]
    [InlineData(10 * 3600)]
    public void WhatOpensByItselfAfterASleepWaitsForHerHand(int seconds)
    {
        using var game = new HeadlessGame();
        game.ArriveForTour("home");
        game.CallCheat("SetLessons", "Steps=14");
        game.ListenFor(() => false);
        game.Sleep(seconds);
        game.Step(60);
        Assert.Equal(("home", "none"), (game.ScreenName, game.PopupName));
        Pointer.Queue(PointerAction.Move, new Vector2(500, 1200));
        game.Step(5);
        Assert.NotEqual("none", game.PopupName);
    }

    [Fact]
    public void ARestartInsideTheGameBringsNewPricesToTheStore()
    {
        using var game = new HeadlessGame(developer: true);
        var services = game.OpenServices();
        game.Start();
        services.Publish("qr_shop_config", JObject.Parse("""{ "GemPackageList": [{ "ID": 1, "PriceCent": 399 }] }"""));
        game.Master.RestartApp();
        game.StepUntil(() => game.TakesInput);
        var pack = IAPController.GetIAPConfig().Packages.OfType<ShopGemPackage>().Single(pack => pack.ID == 1);
        Assert.Equal(3.99m, IAPController.Instance!.GetProductWithId(pack.GetPlatformBasedPackageID())!.Price);
    }

    /// <summary>Answers what each visit brought.</summary>
    private static string LiveAMonth(string evening)
    {
        using var game = new HeadlessGame(developer: true);
        Settings.Overrides[FeatureList.OnlySetting] = "";
        var (journal, services) = (game.KeepJournal(), game.OpenServices());
        game.Start().Equip(16, 3);
        game.SkipIntroductions();
        var (month, today) = (new List<string>(), 0.0);
        foreach (var day in Visits)
        {
            StayAway(game, evening, (day - today) * Day);
            today = day;
            List<string> popups = [];
            game.ComeHomeTo(() =>
            {
                popups.Add(game.PopupName);
                return false;
            });
            var clips = CurrentGame.Balance.BalanceRewardedAdConfig;
            var gems = IAPController.GetIAPConfig().Packages.OfType<ShopGemPackage>().Select(pack => pack.GetPlatformBasedPackageID());
            month.Add(
                $"day {day}: {ConfigClient.GetPlayDayCount()} played, clips give {string.Join(' ', clips.RewardedAdEnergyRewardList)}\n"
                    + $"offers {string.Join(' ', SpecialOfferHandler.Current!.GetActiveOffers().Select(offer => offer.Config.OfferID))}\n"
                    + $"store {string.Join(' ', gems.Select(IAPController.Instance!.GetProductWithId))}\n"
                    + $"popups {string.Join(' ', popups)}\nbuttons {string.Join(' ', HeadlessEngine.ReachableButtons().Select(button => button.Parent!.Name))}\n"
                    + $"reports {string.Join(' ', journal.Take().Select(entry => entry.Name).Where(name => name.Contains("_day_")))}"
            );
            if (day != 7)
                continue;
            Publish("qr_rewarded_ad_config", """{ "ConfigItemList": [{ "RewardedAdEnergyRewardList": [77] }] }""");
            Publish(
                "qr_shop_config",
                """{ "GemPackageList": [{ "ID": 1, "PriceCent": 399 }, { "ID": 2, "SerializedAndroidPackageID": "gems_2b" }] }"""
            );
        }
        Assert.Contains("3.99", month[^1]);
        return string.Join('\n', month);

        void Publish(string feature, string value) => services.Publish(feature, JObject.Parse(value));
    }

    private static void StayAway(HeadlessGame game, string evening, double seconds)
    {
        if (evening == "closed")
            game.Reopen(seconds);
        else if (evening == "minimised")
            game.Minimise(seconds);
        else
        {
            if (evening == "asleep")
                game.Sleep(seconds);
            else
                game.Frames(100, (float)seconds / 100);
            Pointer.Queue(PointerAction.Move, new Vector2(500, 1200));
            game.Frames(3);
            game.StepUntil(() => game.TakesInput);
        }
    }
}
