using Tests.ScreensTests;

namespace Tests.SdkTests;

/// <summary>The rules for interstitial ads, which are shown only to developers and on platforms with an ad network.</summary>
public class InterstitialTests() : ScreenTestBase(developer: true)
{
    private static AdController AdController => AdController.Instance!;

    /// <summary>Ads follow each task from the fifth on after 60 seconds of play, and also the second and the third task at once.</summary>
    [Theory]
    // The first and the fourth task are too early.
    [InlineData(1, 100, false, 50, false)]
    [InlineData(4, 100, false, 50, false)]
    // The second and the third allow an ad at once, exception not on the home screen, and not with less than 10 energy.
    [InlineData(2, 0, false, 50, true)]
    [InlineData(3, 0, true, 50, false)]
    [InlineData(2, 0, false, 9, false)]
    // From the fifth on, an ad needs 60 seconds of play.
    [InlineData(5, 50, false, 50, false)]
    [InlineData(5, 61, false, 10, true)]
    [InlineData(9, 61, true, 50, true)]
    public void InterstitialsDependOnTasksTimeEnergyAndScreen(int tasksDone, int seconds, bool isOnHomeScreen, int energy, bool isAllowed)
    {
        SetInterstitialRules(secondsBeforeFirst: 60, secondsBetween: 30, firstTask: 5, earlyTasks: [2, 3], minEnergy: 10, sessionCap: 9);
        Game.Master.BoardEntity.BoardTask.CompletedMaxTaskNoInRow = tasksDone;
        User.Energy = energy;
        Game.ShiftClock(seconds);
        Assert.Equal(isAllowed, AdController.CanShowInterstitial(isOnHomeScreen, printLogs: false));
        // Never after the player has bought "no ads".
        User.NoAds = true;
        Assert.False(AdController.CanShowInterstitial(isOnHomeScreen, printLogs: false));
    }

    [Fact]
    public void NoInterstitialInterruptsATutorial()
    {
        using var game = new HeadlessGame(isDeveloper: true, hasTutorials: true);
        game.Start();
        game.RunUntil(() => TutorialController.Instance.ActiveStepConfig != null);
        SetInterstitialRules();
        AdController.TryShowInterstitial(ReportEvents.ReasonPrefix.Board);
        game.RunFor(1);
        Assert.False(game.Master.IsAdOpen);
    }

    [Fact]
    public void TheRatingPromptIsNotShownIfAnInterstitialIsDue()
    {
        MakeInterstitialDue();
        AssertRatingPromptPermission(false);
    }

    [Fact]
    public void TheRatingPromptCanBeShownIfThePlayerHasBoughtTheRemovalOfAds()
    {
        MakeInterstitialDue();
        User.NoAds = true;
        AssertRatingPromptPermission(true);
    }

    [Fact]
    public void TheRatingPromptCanBeShownIfNoInterstitialIsReady()
    {
        MakeInterstitialDue();
        AdCheats.SetAds(LocalAdNetwork.AdBehavior.None);
        AssertRatingPromptPermission(true);
    }

    [Fact]
    public void TheRatingPromptCanBeShownBeforeTheFirstTaskWithAnInterstitial()
    {
        MakeInterstitialDue();
        Game.Master.BoardEntity.BoardTask.CompletedMaxTaskNoInRow = FirstTaskWithInterstitial - 1;
        AssertRatingPromptPermission(true);
    }

    [Fact]
    public void TheRatingPromptCanBeShownBeforeTheTimeOfTheFirstInterstitial()
    {
        SetRulesForFirstInterstitial();
        AssertRatingPromptPermission(true);
    }

    [Fact]
    public void TheRatingPromptIsNotShownAtHomeIfAnInterstitialIsDue()
    {
        MakeInterstitialDue();
        Game.GoHomeAndClosePopupsUntil(() => false);
        AssertRatingPromptPermission(false);
    }

    private const int FirstTaskWithInterstitial = 5,
        SecondsBeforeFirstInterstitial = 60;

    private void SetRulesForFirstInterstitial()
    {
        SetInterstitialRules(secondsBeforeFirst: SecondsBeforeFirstInterstitial, secondsBetween: 30, firstTask: FirstTaskWithInterstitial);
        Game.Master.BoardEntity.BoardTask.CompletedMaxTaskNoInRow = FirstTaskWithInterstitial;
        User.NoAds = false;
    }

    private void MakeInterstitialDue()
    {
        SetRulesForFirstInterstitial();
        Game.ShiftClock(SecondsBeforeFirstInterstitial + 1);
    }

    private void AssertRatingPromptPermission(bool canShowPrompt) =>
        Assert.Equal((canShowPrompt, false), AdController.GetRatingPromptPermissions());

    [Theory]
    [InlineData(2, true)]
    [InlineData(3, false)]
    public void TheNoAdsOfferFollowsTheInterstitialOfTheConfiguredTask(int tasksDone, bool isOffered)
    {
        Settings.OverriddenValues["Store"] = "demo";
        SetInterstitialRules(secondsBetween: 30, noAdsOfferTask: 2, firstTask: 5, earlyTasks: [2, 3]);
        Game.Master.BoardEntity.BoardTask.CompletedMaxTaskNoInRow = tasksDone;
        AdController.ShowInterstitialIgnoringRules("board");
        Game.RunUntil(() => !Game.Master.IsAdOpen);
        WaitUntilIdle();
        Assert.Equal(isOffered ? nameof(PackageOfferPopup) : "none", Game.PopupName);
    }

    [Fact]
    public void TheNoAdsOfferFollowsTheThirdInterstitialOfADayAndTheSessionCapEndsThem()
    {
        Settings.OverriddenValues["Store"] = "demo";
        const int SessionCap = 4;
        SetInterstitialRules(secondsBetween: 30, sessionCap: SessionCap);
        for (var shown = 1; shown <= SessionCap; shown++)
        {
            AdController.TryShowInterstitial(ReportEvents.ReasonPrefix.Board);
            Game.RunFor(1);
            Assert.True(Game.Master.IsAdOpen);
            Game.RunUntil(() => !Game.Master.IsAdOpen);
            WaitUntilIdle();
            Assert.Equal(shown == 3 ? nameof(PackageOfferPopup) : "none", Game.PopupName);
            if (shown == 3)
                Game.PressKey(Key.Escape);
            WaitUntilIdle();
            Assert.False(AdController.CanShowInterstitial(isOnHomeScreen: false, printLogs: false));
            Game.ShiftClock(31);
            Assert.Equal(shown < SessionCap, AdController.CanShowInterstitial(isOnHomeScreen: false, printLogs: false));
        }
        Assert.Equal(SessionCap, User.DailyInterstitialCount);
        // The testers' page counts the interstitials after normal tasks separately for each session.
        Assert.Equal(
            [0, SessionCap],
            Game.Master.BoardEntity.GetTesterEntity().NormalTaskInterstitialCount.Select(session => session.Counter)
        );
    }

    /// <summary>The cap is reset after five hours away.</summary>
    [Fact]
    public void TheSessionCapSurvivesARestartInsideTheGame()
    {
        Assert.True(IsAllowed());
        AdController.TryShowInterstitial(ReportEvents.ReasonPrefix.Board);
        Game.RunFor(1);
        Game.RunUntil(() => !Game.Master.IsAdOpen);
        Game.Master.RestartApp();
        WaitUntilIdle();
        Assert.False(IsAllowed());
        const int FiveHours = 5 * 3600;
        Game.MinimizeWindowFor(FiveHours);
        WaitUntilIdle();
        Assert.True(IsAllowed());

        bool IsAllowed()
        {
            SetInterstitialRules(sessionCap: 1);
            Game.RunFor(2);
            return AdController.CanShowInterstitial(isOnHomeScreen: false, printLogs: false);
        }
    }

    [Fact]
    public void UnlimitedEnergyIsPausedDuringAnInterstitial()
    {
        var usedBefore = StartUnlimitedEnergyAndGetUsedMs();
        var failures = new RecordedEvents<ReportEvents.InterstitialFailedToShow>();
        AdController.TryShowInterstitial(ReportEvents.ReasonPrefix.Board);
        Game.RunUntil(() => Game.Master.IsAdOpen || failures.Count > 0);
        Assert.True(Game.Master.IsUnlimitedEnergyPaused);
        Assert.Empty(failures);

        Game.RunUntil(() => !Game.Master.IsAdOpen);
        Assert.False(Game.Master.IsUnlimitedEnergyPaused);
        Assert.InRange(GetUsedUnlimitedEnergyMs() - usedBefore, 0, 1000);
    }

    [Fact]
    public void UnlimitedEnergyContinuesIfAnInterstitialCannotBeShown()
    {
        var usedBefore = StartUnlimitedEnergyAndGetUsedMs();
        AdCheats.SetAds(LocalAdNetwork.AdBehavior.Fail);
        var failures = new RecordedEvents<ReportEvents.InterstitialFailedToShow>();
        AdController.TryShowInterstitial(ReportEvents.ReasonPrefix.Board);
        Game.RunUntil(() => Game.Master.IsAdOpen || failures.Count > 0);
        Assert.False(Game.Master.IsUnlimitedEnergyPaused);
        Assert.Single(failures);

        Game.RunUntil(() => !Game.Master.IsAdOpen);
        Assert.False(Game.Master.IsUnlimitedEnergyPaused);
        Assert.InRange(GetUsedUnlimitedEnergyMs() - usedBefore, 0, 1000);
    }

    /// <summary>Returns how much of the unlimited energy is used already.</summary>
    private long StartUnlimitedEnergyAndGetUsedMs()
    {
        const int TenMinutesMs = 600_000;
        SetInterstitialRules(secondsBetween: 30);
        Game.Master.BoardEntity.AddUnlimitedEnergyDuration(TenMinutesMs);
        Game.Master.ResumeUnlimitedEnergy();
        return GetUsedUnlimitedEnergyMs();
    }

    private long GetUsedUnlimitedEnergyMs() => DateUtils.GetCurrentUnixMilliseconds() - User.UnlimitedEnergyEntity.StartedTimeStampMs;

    /// <summary>Ads are shown from level 12 and the third popped bubble on, and at most twice in a session.</summary>
    [Fact]
    public void PoppingBubblesShowsInterstitialsWithinTheConfiguredLimits()
    {
        const string BubbledLipstick = "11_3 bubbled";
        SetInterstitialRules(sessionCap: 9);
        var bubbles = Balance.BalanceBubbleConfig;
        (bubbles.MinBubblePinCountForAd, bubbles.BubblePinMinLevel, bubbles.SessionBubblePinAdLimit) = (3, 12, 2);
        List<bool> isAdShownByBubble = [];
        // The third bubble is popped at a level that is too low.
        foreach (var level in (int[])[12, 12, 11, 12, 12, 12])
        {
            User.Level = level;
            PopupManager.Open<BubblePopPopup>(popup => popup.Initialize(Game.PutItem(BubbledLipstick, 3, 4)), isAutomatic: true);
            Game.RunFor(1);
            PopupManager.FindActivePopup<BubblePopPopup>()!.OnConfirmClicked();
            Game.RunFor(1.5f);
            isAdShownByBubble.Add(Game.Master.IsAdOpen);
            Game.RunUntil(() => !Game.Master.IsAdOpen);
            WaitUntilIdle();
        }
        Assert.Equal([false, false, false, true, true, false], isAdShownByBubble);
    }

    /// <param name="noAdsOfferTask">The number of the task after whose ad "no ads" is offered; -1 for none.</param>
    /// <param name="firstTask">The first task after which an ad can follow, apart from <paramref name="earlyTasks"/>.</param>
    /// <param name="earlyTasks">Earlier tasks after which an ad can follow at once.</param>
    private static void SetInterstitialRules(
        int secondsBeforeFirst = 0,
        int secondsBetween = 0,
        int noAdsOfferTask = -1,
        int firstTask = 0,
        int[]? earlyTasks = null,
        int minEnergy = 0,
        int sessionCap = int.MaxValue
    )
    {
        const int SecondsAfterAdClip = 0;
        int[] values = [secondsBeforeFirst, secondsBetween, SecondsAfterAdClip, noAdsOfferTask, firstTask, .. earlyTasks ?? []];
        AdCheats.SetInterstitialRules(string.Join(',', values), minEnergy, sessionCap);
    }
}
