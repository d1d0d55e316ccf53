using Tests.ScreensTests;

namespace Tests.SdkTests;

/// <summary>The rules for interstitials, which only developers and platforms with a network meet.</summary>
public class InterstitialTests() : ScreenTest(developer: true)
{
    private static AdController Ads => AdController.Instance!;

    [Theory]
    [InlineData(1, 100, false, 50, false)] // Too early a task.
    [InlineData(2, 0, false, 50, true)] // Some early tasks wait for nothing,
    [InlineData(3, 0, true, 50, false)] // but not at home,
    [InlineData(2, 0, false, 9, false)] // nor with too little energy.
    [InlineData(4, 100, false, 50, false)]
    [InlineData(5, 50, false, 50, false)] // Too soon after the start.
    [InlineData(5, 61, false, 10, true)]
    [InlineData(9, 61, true, 50, true)]
    public void TaskTimeAndEnergyDecide(int tasksDone, int seconds, bool isMeta, int energy, bool isAllowed)
    {
        AdCheats.SetInterstitialRules("60,30,90,-1,5,2,3", minEnergy: 10, sessionCap: 9);
        Game.Master.BoardEntity.BoardTask.CompletedMaxTaskNoInRow = tasksDone;
        User.Energy = energy;
        Game.ShiftClock(seconds);
        Assert.Equal(isAllowed, Ads.CanShowInterstitial(isMeta, printLogs: false));
        User.NoAds = true;
        Assert.False(Ads.CanShowInterstitial(isMeta, printLogs: false));
    }

    [Fact]
    public void NoneBreaksIntoALesson()
    {
        using var game = new HeadlessGame(isDeveloper: true, hasTutorials: true);
        game.Start();
        game.RunUntil(() => TutorialController.Instance.ActiveStepConfig != null);
        AdCheats.SetInterstitialRules("0,0,0,-1,0");
        Ads.TryShowInterstitial(ReportEvents.ReasonPrefix.Board);
        game.RunFor(1);
        Assert.False(game.Master.IsAdOpen);
    }

    /// <summary>Nobody asks for stars where an ad is about to come.</summary>
    [Theory]
    [InlineData("", false)]
    [InlineData("no ads bought", true)]
    [InlineData("no ad ready", true)]
    [InlineData("too early a task", true)]
    [InlineData("too soon", true)]
    [InlineData("at home", false)]
    public void TheQuestionForStarsGivesWayToAnAdThatIsDue(string but, bool mayAsk)
    {
        AdCheats.SetInterstitialRules("60,30,90,-1,5");
        Game.Master.BoardEntity.BoardTask.CompletedMaxTaskNoInRow = but == "too early a task" ? 4 : 5;
        User.NoAds = but == "no ads bought";
        if (but != "too soon")
            Game.ShiftClock(61);
        if (but == "at home")
            Game.ComeHomeTo(() => false);
        if (but == "no ad ready")
            AdCheats.SetAds(LocalAdNetwork.AdBehavior.None);
        Assert.Equal((mayAsk, false), Ads.GetRatingPromptPermissions());
    }

    [Theory]
    [InlineData(2, true)]
    [InlineData(3, false)]
    public void TheAdOfOneEarlyTaskOffersTheEndOfAds(int tasksDone, bool isOffered)
    {
        Settings.Overrides["Store"] = "demo";
        AdCheats.SetInterstitialRules("0,30,90,2,5,2,3");
        Game.Master.BoardEntity.BoardTask.CompletedMaxTaskNoInRow = tasksDone;
        Ads.ShowInterstitialIgnoringRules("board");
        Game.RunUntil(() => !Game.Master.IsAdOpen);
        Settle();
        Assert.Equal(isOffered ? nameof(PackageOfferPopup) : "none", Game.PopupName);
    }

    [Fact]
    public void AfterTheThirdOfADayTheEndOfAdsIsOfferedAndTheCapEndsThem()
    {
        Settings.Overrides["Store"] = "demo";
        AdCheats.SetInterstitialRules("0,30,90,-1,0", sessionCap: 4);
        for (var shown = 1; shown <= 4; shown++)
        {
            Ads.TryShowInterstitial(ReportEvents.ReasonPrefix.Board);
            Game.RunFor(1);
            Assert.True(Game.Master.IsAdOpen);
            Game.RunUntil(() => !Game.Master.IsAdOpen);
            Settle();
            Assert.Equal(shown == 3 ? nameof(PackageOfferPopup) : "none", Game.PopupName);
            if (shown == 3)
                Game.PressKey(Key.Escape);
            Settle();
            Assert.False(Ads.CanShowInterstitial(isOnHomeScreen: false, printLogs: false));
            Game.ShiftClock(31);
            Assert.Equal(shown < 4, Ads.CanShowInterstitial(isOnHomeScreen: false, printLogs: false));
        }
        Assert.Equal(4, User.DailyInterstitialCount);
        // The report for testers keeps those between usual orders, and each session, apart from the others.
        Assert.Equal([0, 4], Game.Master.BoardEntity.GetTesterEntity().NormalTaskInterstitialCount.Select(session => session.Counter));
    }

    /// <summary>A change of language brings no second helping of ads.</summary>
    [Fact]
    public void TheCapHoldsOverARestartUntilSheHasBeenAway()
    {
        Assert.True(IsAllowed());
        Ads.TryShowInterstitial(ReportEvents.ReasonPrefix.Board);
        Game.RunFor(1);
        Game.RunUntil(() => !Game.Master.IsAdOpen);
        Game.Master.RestartApp();
        Settle();
        Assert.False(IsAllowed());
        Game.MinimizeFor(5 * 3600);
        Settle();
        Assert.True(IsAllowed());

        bool IsAllowed()
        {
            AdCheats.SetInterstitialRules("0,0,0,-1,0", sessionCap: 1);
            Game.RunFor(2);
            return Ads.CanShowInterstitial(isOnHomeScreen: false, printLogs: false);
        }
    }

    /// <summary>Nobody pays for an ad with it, nor does it last for ever after one that could not be shown.</summary>
    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void UnlimitedEnergyLastsNoShorterForAnAd(bool isShown)
    {
        AdCheats.SetInterstitialRules("0,30,90,-1,0");
        Game.Master.BoardEntity.AddUnlimitedEnergyDuration(600_000);
        Game.Master.ResumeUnlimitedEnergy();
        var before = Passed();
        if (!isShown)
            AdCheats.SetAds(LocalAdNetwork.AdBehavior.Fail);
        var tries = new Heard<ReportEvents.InterstitialFailedToShow>();
        Ads.TryShowInterstitial(ReportEvents.ReasonPrefix.Board);
        Game.RunUntil(() => Game.Master.IsAdOpen || tries.Count > 0);
        Assert.Equal((isShown, isShown ? 0 : 1), (Game.Master.IsUnlimitedEnergyPaused, tries.Count));
        Game.RunUntil(() => !Game.Master.IsAdOpen);
        Assert.False(Game.Master.IsUnlimitedEnergyPaused);
        Assert.InRange(Passed() - before, 0, 1000);

        long Passed() => DateUtils.GetCurrentMilliseconds() - User.UnlimitedEnergyEntity.StartedTimeStampMs;
    }

    /// <summary>From the third that she bursts, from level 12 on, and twice in a session.</summary>
    [Fact]
    public void WhoBurstsBubblesSeesAnAdNowAndThen()
    {
        AdCheats.SetInterstitialRules("0,0,0,-1,0", sessionCap: 9);
        var bubbles = Balance.BalanceBubbleConfig;
        (bubbles.MinBubblePinCountForAd, bubbles.BubblePinMinLevel, bubbles.SessionBubblePinAdLimit) = (3, 12, 2);
        var ads = "";
        foreach (var level in (int[])[12, 12, 11, 12, 12, 12])
        {
            User.Level = level;
            PopupManager.Open<BubblePopPopup>(popup => popup.Initialize(Game.PutItem("11_3 bubbled", 3, 4)), isAutomatic: true);
            Game.RunFor(1);
            PopupManager.FindActivePopup<BubblePopPopup>()!.OnConfirmClicked();
            Game.RunFor(1.5f);
            ads += Game.Master.IsAdOpen ? "ad " : "- ";
            Game.RunUntil(() => !Game.Master.IsAdOpen);
            Settle();
        }
        Assert.Equal("- - - ad ad - ", ads);
    }
}
