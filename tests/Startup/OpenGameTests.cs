/*
 * Compares a game that stays open, be it minimised, asleep or on screen, with one that is closed
 * and started again. LiveAMonth goes through a list of visits, lets StayAway pass the time between
 * them and writes down what each visit brought, so that two months can be compared as text. The
 * other tests look at single absences: whether the return counts as a new session, and whether the
 * place, coins, album and popups are as they should be.
 */
using Newtonsoft.Json.Linq;

namespace Tests.StartupTests;

/// <summary>Nobody ends a desktop game: whatever a start brings comes to one that stays open, too.</summary>
public sealed class OpenGameTests
{
    private const int Day = 86_400;

    /// <summary>Two weekends with the same offer are among them, two evenings, and an album that nobody knew of at first.</summary>
    private static readonly double[] Visits = [1, 1.4, 2, 3, 4, 4.4, 7, 10, 14, 17, 18, 30, 100];

    /// <summary>
    /// The month of the closed game is the standard for each case. It is static because xUnit
    /// creates a new instance for each case; cases of one class run one after another, so the first
    /// one fills it for the rest.
    /// </summary>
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
    [InlineData("EnergyPanel AdRefillButton", "SkipButton", false)]
    [InlineData("GemPanel GemTile/PurchaseButton", "PaymentStoreDialog/TakeButton", false)]
    [InlineData("HomeButton TrophyButton ChangeNamePopup/NameField", "ChangeNamePopup/NameField", false)]
    public void AReturnAfterHoursIsAStartThatTakesNothingFromHer(string taps, string place, bool isStart)
    {
        using var game = new HeadlessGame(isDeveloper: true);
        HeadlessEngine.EnableFeatures("Leaderboard");
        Device.Language = "de";
        game.ReturnAt(9);
        game.Master.BoardEntity.CompleteTutorialStep(TutorialStepId.GoHome);
        // A space separates two taps, while a slash belongs to the name of one button: "GemPanel
        // GemTile/PurchaseButton" means two taps. The empty text means none.
        foreach (var button in taps.Split(' ', StringSplitOptions.RemoveEmptyEntries))
        {
            game.Tap(button);
            game.RunFor(3);
        }
        // Taken just before the absence, so that a higher count afterwards shows that the return
        // was a start.
        var session = ConfigClient.AnalyticsEntity!.SessionCount;
        game.MinimizeFor(5 * 3600);
        game.RunFor(1);
        Assert.NotNull(HeadlessEngine.FindVisibleNode(place));
        // With an ad, a payment or a name field open, the count must stay the same. The language
        // must be kept in either case.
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
        HeadlessEngine.EnableFeatures("CardAlbum");
        game.Start().SetLevelAndBoosters(16, 3);
        game.SkipIntroductions();
        game.CallCheat("StartAlbum");
        game.CallCheat("SetAlbumStars", "Count=174");
        game.CallCheat("SetLessons", "Steps=14");
        game.PressKey(Key.Escape);
        // The first absence outlasts the album. The two single days show that it comes up again as
        // long as she has not closed it.
        foreach (var days in (int[])[34, 1, 1])
        {
            StayAway(game, evening, days * Day);
            Assert.True(game.ComeHomeTo<CardAlbumMainPopup>());
            Assert.Contains("174", HeadlessEngine.FindVisibleNode("FinishedHeader/FinishedText")!.GetComponent<Label>()!.Text);
        }
    }

    /// <summary>Another program holds her files, or the disk is full: a start could not read them, or would not find all in them.</summary>
    [Theory]
    [InlineData(Store.FileName)]
    [InlineData("device-id")]
    public void AGameThatCannotBeReadAgainGoesOn(string held)
    {
        using var game = new HeadlessGame().Start();
        DataFiles.IsHeldByOtherProgram = name => name == held;
        // The coins change while the file is held, so a start from the files could miss them.
        game.User.ChangeCoin(1000);
        var session = ConfigClient.AnalyticsEntity!.SessionCount;
        game.MinimizeFor(5 * 3600);
        // The same session goes on, with the coins still in memory.
        Assert.Equal((session, 1000), (ConfigClient.AnalyticsEntity!.SessionCount, game.User.Coin));

        DataFiles.IsHeldByOtherProgram = null;
        game.MinimizeFor(5 * 3600);
        // Once the file is free, an equally long absence leads to exactly one new session, and the
        // coins must survive it.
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
        game.SleepFor(seconds);
        // A whole minute passes without input, which gives a popup ample time to open too early.
        game.RunFor(60);
        Assert.Equal(("home", "none"), (game.ScreenName, game.PopupName));
        // Moving the pointer is enough to show that she is there; no click is needed.
        Pointer.QueueAction(PointerAction.Move, new Vector2(500, 1200));
        game.RunFor(5);
        Assert.NotEqual("none", game.PopupName);
    }

    [Fact]
    public void ARestartInsideTheGameBringsNewPricesToTheStore()
    {
        using var game = new HeadlessGame(isDeveloper: true);
        var services = game.StartFakeServices();
        game.Start();
        // Published when the game is already running, so the new price has to come in through the
        // restart.
        services.PublishFeature("qr_shop_config", JObject.Parse("""{ "GemPackageList": [{ "ID": 1, "PriceCent": 399 }] }"""));
        game.Master.RestartApp();
        game.RunUntil(() => game.AcceptsInput);
        var pack = IAPController.GetPackagesConfig().Packages.OfType<ShopGemPackage>().Single(pack => pack.ID == 1);
        // 399 cents must arrive as 3.99 in the product the store offers, not just in the config.
        Assert.Equal(3.99m, IAPController.Instance!.FindProduct(pack.GetProductId())!.Price);
    }

    /// <summary>Answers what each visit brought.</summary>
    private static string LiveAMonth(string evening)
    {
        using var game = new HeadlessGame(isDeveloper: true);
        Settings.Overrides[FeatureList.OnlyFeaturesSetting] = "";
        var (journal, services) = (game.StartReportJournal(), game.StartFakeServices());
        game.Start().SetLevelAndBoosters(16, 3);
        game.SkipIntroductions();
        // Holds the day of the previous visit, from which the length of each absence follows.
        var (month, today) = (new List<string>(), 0.0);
        foreach (var day in Visits)
        {
            // Visits are days since the beginning, so the difference counts: from day 1.4 to day 2
            // it is 0.6 × 86,400 = 51,840 seconds.
            StayAway(game, evening, (day - today) * Day);
            today = day;
            List<string> popups = [];
            // Notes the popup at each call and answers false, so that none of them is taken for
            // the goal.
            game.ComeHomeTo(() =>
            {
                popups.Add(game.PopupName);
                return false;
            });
            var clips = CurrentGame.Balance.BalanceRewardedAdConfig;
            var gems = IAPController.GetPackagesConfig().Packages.OfType<ShopGemPackage>().Select(pack => pack.GetProductId());
            // Whatever stands in this text must be the same for each way of spending the evening.
            // Of the reports, those with "_day_" in their name count.
            month.Add(
                $"day {day}: {ConfigClient.GetPlayDayCount()} played, clips give {string.Join(' ', clips.RewardedAdEnergyRewardList)}\n"
                    + $"offers {string.Join(' ', SpecialOfferHandler.Current!.GetActiveOffers().Select(offer => offer.Config.OfferID))}\n"
                    + $"store {string.Join(' ', gems.Select(IAPController.Instance!.FindProduct))}\n"
                    + $"popups {string.Join(' ', popups)}\nbuttons {string.Join(' ', HeadlessEngine.GetReachableButtons().Select(button => button.Parent!.Name))}\n"
                    + $"reports {string.Join(' ', journal.TakeNewEntries().Select(entry => entry.Name).Where(name => name.Contains("_day_")))}"
            );
            // The new configs are published once, after day 7 has been written down, so they can
            // first show in the entry for day 10.
            if (day != 7)
                continue;
            Publish("qr_rewarded_ad_config", """{ "ConfigItemList": [{ "RewardedAdEnergyRewardList": [77] }] }""");
            Publish(
                "qr_shop_config",
                """{ "GemPackageList": [{ "ID": 1, "PriceCent": 399 }, { "ID": 2, "SerializedAndroidPackageID": "gems_2b" }] }"""
            );
        }
        // Two months would also be equal if the new price had reached neither, so its arrival by
        // the last visit is checked separately.
        Assert.Contains("3.99", month[^1]);
        return string.Join('\n', month);

        void Publish(string feature, string value) => services.PublishFeature(feature, JObject.Parse(value));
    }

    /// <summary>
    /// Lets the time pass in the given way; a word other than the three named here means that the
    /// game is left on screen.
    /// </summary>
    private static void StayAway(HeadlessGame game, string evening, double seconds)
    {
        if (evening == "closed")
            game.Restart(seconds);
        else if (evening == "minimised")
            game.MinimizeFor(seconds);
        else
        {
            // On screen the time passes in 100 long frames: a day becomes 100 frames of 864
            // seconds each.
            if (evening == "asleep")
                game.SleepFor(seconds);
            else
                game.RunFrames(100, (float)seconds / 100);
            // A game that was asleep or on screen gets no sign of her return by itself, so the
            // pointer has to move.
            Pointer.QueueAction(PointerAction.Move, new Vector2(500, 1200));
            // The game may still accept input from before, in which case RunUntil would end at
            // once. These frames let it respond to the pointer first.
            game.RunFrames(3);
            game.RunUntil(() => game.AcceptsInput);
        }
    }
}
