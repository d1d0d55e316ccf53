/*
 * Compares a game that stays open for months with one that is closed between visits, and checks
 * when a return after hours restarts the game by itself. SimulateMonthAndDescribeVisits plays the
 * same visits for a given way to leave and describes them as text, and the text for "closed" is
 * what the others must equal. LeaveGameFor turns the name of a way to leave into simulated time.
 * Several tests recognise a restart by the session count in Installation.SavedData, which they
 * read before and after the absence.
 */
using Newtonsoft.Json.Linq;

namespace Tests.StartupTests;

/// <summary>Everything that a start updates must also be updated in a game that is never closed.</summary>
public sealed class NeverClosedGameTests
{
    private const int SecondsPerDay = 86_400,
        FiveHoursInSeconds = 5 * 3600;

    /// <summary>Includes two weekends with the same offer, two second visits on one day, and the start of a new album.</summary>
    private static readonly double[] VisitDays = [1, 1.4, 2, 3, 4, 4.4, 7, 10, 14, 17, 18, 30, 100];

    /// <summary>
    /// xUnit creates a new instance for each case, so the field is static: the slow simulation of
    /// the closed game then runs only once for all ways to leave.
    /// </summary>
    private static string? _expectedVisitDescription;

    [Theory]
    [SlowTest]
    [InlineData("minimized")]
    [InlineData("asleep")]
    [InlineData("left on screen")]
    public void AGameThatIsNeverClosedShowsTheSameAsOneThatIsRestartedDaily(string wayToLeave)
    {
        _expectedVisitDescription ??= SimulateMonthAndDescribeVisits("closed");
        Assert.Equal(_expectedVisitDescription, SimulateMonthAndDescribeVisits(wayToLeave));
    }

    /// <param name="buttonsTappedBefore">The buttons that lead to the screen on which the player leaves the game.</param>
    [Theory]
    [InlineData("", "HomeButton")]
    [InlineData("HomeButton", "PlayButton")]
    public void ReturningAfterHoursRestartsTheGameOnTheSameScreen(string buttonsTappedBefore, string nodeOfScreen) =>
        Assert.True(DoesGameRestartAfterFiveHours(buttonsTappedBefore, nodeOfScreen));

    /// <summary>The player has opened an ad, a payment dialog or the field for a name.</summary>
    [Theory]
    [InlineData("EnergyPanel AdRefillButton", "SkipButton")]
    [InlineData("GemPanel GemTile/PurchaseButton", "PaymentStoreDialog/TakeButton")]
    [InlineData("HomeButton TrophyButton ChangeNamePopup/NameField", "ChangeNamePopup/NameField")]
    public void ReturningAfterHoursDoesNotRestartTheGameIfThePlayerIsBusy(string buttonsTappedBefore, string nodeThatStaysOpen) =>
        Assert.False(DoesGameRestartAfterFiveHours(buttonsTappedBefore, nodeThatStaysOpen));

    private static void MarkTutorialOfHomeScreenAsCompleted(HeadlessGame game) =>
        game.CallCheat("SetLessons", $"Steps={(int)TutorialStepId.GoHome}");

    /// <summary>
    /// Returns whether the session count has risen after five hours in a minimized window. The
    /// given node must be visible in both cases: a restarted game has to return to the same screen,
    /// and a game that did not restart has to keep its dialog open.
    /// </summary>
    private static bool DoesGameRestartAfterFiveHours(string buttonsTappedBefore, string nodeVisibleAfterwards)
    {
        using var game = new HeadlessGame(isDeveloper: true);
        HeadlessGame.EnableGameFeatures("Leaderboard");
        Device.Language = "de";
        game.StartAtLevel(9);
        game.GameRoot.PlayerSave.CompleteTutorialStep(TutorialStepId.GoHome);
        // Spaces separate the buttons and slashes belong to a node's path, so "HomeButton
        // TrophyButton ChangeNamePopup/NameField" makes three taps. With no buttons, the player
        // leaves from the first screen.
        foreach (var button in buttonsTappedBefore.Split(' ', StringSplitOptions.RemoveEmptyEntries))
        {
            game.Tap(button);
            game.RunFor(3);
        }
        var sessionsBefore = Installation.SavedData!.SessionCount;
        game.MinimizeWindowFor(FiveHoursInSeconds);
        // A restart begins on the return and needs some frames before its screen can be found.
        game.RunFor(1);
        Assert.NotNull(HeadlessEngine.FindVisibleNode(nodeVisibleAfterwards));
        // The language was chosen before the start and must outlast a restart.
        Assert.Equal("de", LocalizedTexts.CurrentLanguage);
        return Installation.SavedData.SessionCount > sessionsBefore;
    }

    [Theory]
    [InlineData("minimized")]
    [InlineData("asleep")]
    [InlineData("left on screen")]
    public void AFinishedAlbumWithUnspentStarsOpensOnEachReturn(string wayToLeave)
    {
        const int UnspentStars = 174;
        using var game = new HeadlessGame();
        HeadlessGame.EnableGameFeatures("CardAlbum");
        game.Start().SetPlayerLevelAndBoosters(level: 16, boosters: 3);
        game.SkipIntroductionPopups();
        game.CallCheat("StartAlbum");
        game.CallCheat("SetAlbumStars", $"Count={UnspentStars}");
        MarkTutorialOfHomeScreenAsCompleted(game);
        // The album opens on the home screen.
        game.PressKey(Key.Escape);
        // The album ends within the first 34 days.
        foreach (var days in (int[])[34, 1, 1])
        {
            // The first absence takes the game past the end of the album. The two single days
            // after it show that the album opens again as long as its stars are unspent.
            LeaveGameFor(game, wayToLeave, days * SecondsPerDay);
            // Closes other popups on the way and is true only if the album was really among those
            // that opened.
            Assert.True(game.GoHomeAndClosePopupsUntil<CardAlbumMainPopup>());
            Assert.Contains(
                $"{UnspentStars}",
                HeadlessEngine.FindVisibleNode("FinishedAlbumHeader/FinishedAlbumText")!.GetComponent<Label>()!.Text
            );
        }
    }

    /// <summary>A game that was minimized for hours restarts, but cannot read its save while the files are locked.</summary>
    [Theory]
    [InlineData(KeyValueStore.FileName)]
    [InlineData("device-id")]
    public void AGameMinimizedForHoursRestartsOnlyIfItsFilesAreUnlocked(string lockedFile)
    {
        const int Coins = 1000;
        using var game = new HeadlessGame().Start();
        var sessionsBefore = Installation.SavedData!.SessionCount;

        // This lock has no end time; it holds until the function is set to null.
        PlayerDataFiles.IsFileLockSimulated = name => name == lockedFile;
        game.User.ChangeCoins(Coins);
        game.MinimizeWindowFor(FiveHoursInSeconds);
        // With its save unreadable, the game must go on in the same session and keep the new coins
        // in memory.
        AssertRestartCount(0);
        Assert.Equal(Coins, game.User.Coin);

        PlayerDataFiles.IsFileLockSimulated = null;
        // The game decides on a restart when the player returns, so it takes a second absence
        // after the files are unlocked.
        game.MinimizeWindowFor(FiveHoursInSeconds);
        AssertRestartCount(1);
        // The restarted game has read its save again, so the coins that were added during the lock
        // must have reached the disk before.
        Assert.Equal(Coins, game.User.Coin);

        void AssertRestartCount(int restarts) => Assert.Equal(sessionsBefore + restarts, Installation.SavedData!.SessionCount);
    }

    /// <summary>The player may be using the computer for something else.</summary>
    [Theory]
    [InlineData(2 * 3600)]
    // After ten hours, the game restarts.
    [InlineData(10 * 3600)]
    public void AfterTheComputerSleptNoPopupOpensBeforeThePointerMoves(int secondsAsleep)
    {
        using var game = new HeadlessGame();
        game.StartWithAllFeaturesAndGetPopups("home");
        MarkTutorialOfHomeScreenAsCompleted(game);
        game.CloseAllPopups();
        game.SimulateComputerSleep(secondsAsleep);
        // A whole minute passes, so a popup that is merely late would also be noticed.
        game.RunFor(60);
        Assert.Equal("home", game.ScreenName);
        Assert.Equal("none", game.PopupName);
        Pointer.QueueAction(PointerAction.Move, new Vector2(500, 1200));
        game.RunFor(5);
        // Shows that a popup was waiting all the time. Without this check, the test would also
        // pass if there were nothing to open.
        Assert.NotEqual("none", game.PopupName);
    }

    [Fact]
    public void ARestartInsideTheGameAppliesChangedPrices()
    {
        const int PackageId = 1,
            NewPriceInCents = 399;
        using var game = new HeadlessGame(isDeveloper: true);
        var services = game.StartFakeOnlineServices();
        game.Start();
        // The price is published after the start, so the first session began without it and only
        // the restart can apply it.
        services.PublishRemoteFeature(
            "qr_shop_config",
            JObject.Parse($$"""{ "GemPackageList": [{ "ID": {{PackageId}}, "PriceCent": {{NewPriceInCents}} }] }""")
        );
        game.GameRoot.GameRestart.RestartApp();
        // The restart takes several frames; the packages and products are read only after it has
        // finished.
        game.RunUntil(() => game.AcceptsInput);
        var package = IAPController.GetPackagesConfig().Packages.OfType<ShopGemPackage>().Single(package => package.ID == PackageId);
        // The configuration counts in cents and the product in whole units: 399 becomes 3.99. The
        // decimal divisor keeps the result exact.
        Assert.Equal(NewPriceInCents / 100m, IAPController.Instance!.FindProduct(package.GetProductId())!.Price);
    }

    /// <summary>Returns the ads, offers, prices, popups, buttons and reports of each visit.</summary>
    private static string SimulateMonthAndDescribeVisits(string wayToLeave)
    {
        using var game = new HeadlessGame(isDeveloper: true);
        AppSettings.SettingOverridesByName[FeatureList.EnabledFeaturesSettingName] = "";
        // Both are set up before the game starts, so that they also cover its first session.
        var (journal, services) = (game.StartAnalyticsReportJournal(), game.StartFakeOnlineServices());
        game.Start().SetPlayerLevelAndBoosters(level: 16, boosters: 3);
        game.SkipIntroductionPopups();
        var (month, today) = (new List<string>(), 0.0);
        foreach (var day in VisitDays)
        {
            // The list counts days from the start, so only the difference to the previous visit
            // passes: from day 1 to day 1.4, that is 0.4 days or 34,560 seconds.
            LeaveGameFor(game, wayToLeave, (day - today) * SecondsPerDay);
            today = day;
            List<string> popups = [];
            // The condition is never met, so each popup is noted and closed until no more open.
            game.GoHomeAndClosePopupsUntil(() =>
            {
                popups.Add(game.PopupName);
                return false;
            });
            var clips = CurrentGame.Balance.RewardedAdsConfig;
            var gems = IAPController.GetPackagesConfig().Packages.OfType<ShopGemPackage>().Select(pack => pack.GetProductId());
            // The journal returns only the reports since its last call, so it must be asked
            // exactly once per visit. Of these, only names with "_day_" are compared. Any
            // difference in this text between two ways to leave fails the test.
            month.Add(
                $"day {day}: {Installation.GetPlayDayCount()} played, clips give {string.Join(' ', clips.EnergyRewardsByAdNumber)}\n"
                    + $"offers {string.Join(' ', SpecialOfferHandler.Current!.GetActiveOffers().Select(offer => offer.Config.OfferID))}\n"
                    + $"store {string.Join(' ', gems.Select(IAPController.Instance!.FindProduct))}\n"
                    + $"popups {string.Join(' ', popups)}\nbuttons {string.Join(' ', HeadlessEngine.GetReachableButtons().Select(button => button.Parent!.Name))}\n"
                    + $"reports {string.Join(' ', journal.GetReportsSinceLastCall().Select(entry => entry.Name).Where(name => name.Contains("_day_")))}"
            );
            // The new settings are published once, after the visit on day 7 has been described, so
            // the visits from day 10 on have to show them.
            if (day != 7)
                continue;
            Publish("qr_rewarded_ad_config", """{ "ConfigItemList": [{ "RewardedAdEnergyRewardList": [77] }] }""");
            Publish(
                "qr_shop_config",
                """{ "GemPackageList": [{ "ID": 1, "PriceCent": 399 }, { "ID": 2, "SerializedAndroidPackageID": "gems_2b" }] }"""
            );
        }
        // Two descriptions would also be equal if neither game had noticed the new price, so it
        // must appear in the last visit.
        Assert.Contains("3.99", month[^1]);
        return string.Join('\n', month);

        void Publish(string feature, string value) => services.PublishRemoteFeature(feature, JObject.Parse(value));
    }

    /// <param name="wayToLeave">How the player leaves the game: closed, minimized, asleep or left on screen.</param>
    private static void LeaveGameFor(HeadlessGame game, string wayToLeave, double seconds)
    {
        // Every name other than the three tested for here counts as "left on screen".
        if (wayToLeave == "closed")
            game.Restart(seconds);
        else if (wayToLeave == "minimized")
            game.MinimizeWindowFor(seconds);
        else
        {
            if (wayToLeave == "asleep")
                game.SimulateComputerSleep(seconds);
            else
                game.RunFrames(100, (float)seconds / 100);
            // Popups stay closed after a sleep until the pointer moves, so the returning player
            // has to move it before the visit can be described.
            Pointer.QueueAction(PointerAction.Move, new Vector2(500, 1200));
            game.RunFrames(3);
            // The return may have started a restart, during which taps would have no effect.
            game.RunUntil(() => game.AcceptsInput);
        }
    }
}
