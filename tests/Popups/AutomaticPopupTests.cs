using Tests.ScreensTests;

namespace Tests.PopupsTests;

/// <summary>Rules for popups that open automatically when the player comes home: how many, in which order, and when.</summary>
public class AutomaticPopupTests : ScreenTestBase
{
    private const int SecondsPerMinute = 60,
        SecondsPerHour = 3600,
        SecondsPerDay = 86_400;

    public AutomaticPopupTests() => RestartWithChangedSave(user => user.Level = 3);

    /// <summary>Popups of the same priority are sorted by their order within the priority, which is 0 by default.</summary>
    [Fact]
    public void EachVisitOpensTheTwoDuePopupsWithTheHighestPriority()
    {
        AddDuePopup("trail", PopupPriority.Offer);
        AddDuePopup("party", PopupPriority.Daily);
        AddDuePopup("race", PopupPriority.News);
        AddDuePopup("season", PopupPriority.News, orderWithinPriority: -1);
        Assert.Equal("season race", GoHomeAndGetOpenedPopups());
        Assert.Equal("party trail", GoHomeAndGetOpenedPopups());
        Assert.Equal("", GoHomeAndGetOpenedPopups());
    }

    [Fact]
    public void PopupsOpenAgainOnlyAfterALongBreak()
    {
        const int ShortBreak = 25 * SecondsPerMinute,
            LongBreak = SecondsPerHour;
        AddDuePopup("race", PopupPriority.News);
        AddDuePopup("season", PopupPriority.News, orderWithinPriority: -1);
        Assert.Equal("season race", GoHomeAndGetOpenedPopups());
        Game.MinimizeWindowFor(ShortBreak);
        Assert.Equal("", GoHomeAndGetOpenedPopups());
        Game.MinimizeWindowFor(LongBreak);
        Assert.Equal("season race", GoHomeAndGetOpenedPopups());
    }

    [Fact]
    public void TheDailyGiftComesBeforeNewsThatStartATutorial()
    {
        AddDuePopup("party", PopupPriority.Daily);
        AddDuePopup("gift", PopupPriority.Gift);
        AddDuePopup("pinata", PopupPriority.News, tutorialAfterPopup: TutorialStepId.PinataParty);
        Assert.Equal("gift pinata", GoHomeAndGetOpenedPopups());
    }

    [Fact]
    public void TheDailyGiftIsAlwaysAmongTheFirstTwoPopups()
    {
        AddDuePopup("gift", PopupPriority.Gift);
        AddDuePopup("season", PopupPriority.News);
        AddDuePopup("garden", PopupPriority.News);
        AddDuePopup("race", PopupPriority.News);
        Assert.Equal("season gift", GoHomeAndGetOpenedPopups());
        Assert.Equal("garden race", GoHomeAndGetOpenedPopups());
    }

    /// <summary>An invitation is late if other popups took its place on an earlier day.</summary>
    [Fact]
    public void EachVisitOpensOneLateInvitationInAdditionToTwoOtherPopups()
    {
        AddDuePopup("gift", PopupPriority.Gift);
        AddDuePopup("season", PopupPriority.News);
        AddDuePopup("race", PopupPriority.News, orderWithinPriority: 1, wasDelayedFromEarlierDay: true);
        AddDuePopup("dream", PopupPriority.News, orderWithinPriority: 2, wasDelayedFromEarlierDay: true);
        Assert.Equal("season race gift", GoHomeAndGetOpenedPopups());
        Assert.Equal("dream", GoHomeAndGetOpenedPopups());
    }

    [Fact]
    public void APopupForTheHomeScreenOpensOnlyWhenThePlayerHasArrivedThere()
    {
        const string OpenedAutomaticallyAtHome = "auto_meta";
        AddDuePopup("season", PopupPriority.News);
        Game.Tap("HomeButton");
        Assert.False(DuePopupOpener.TryOpenNextImmediately());
        Assert.Equal("none", Game.PopupName);
        WaitUntilIdle();
        Assert.Equal(OpenedAutomaticallyAtHome, PopupManager.FindActivePopup()!.GetOpenReason());
    }

    [Fact]
    public void OnlyOneOfferOpensPerHomeVisit()
    {
        AddDuePopup("trail", PopupPriority.Offer);
        AddDuePopup("safe", PopupPriority.Offer);
        AddDuePopup("bundles", PopupPriority.Offer);
        string[] popupsOfVisits = [GoHomeAndGetOpenedPopups(), GoHomeAndGetOpenedPopups(), GoHomeAndGetOpenedPopups()];
        Assert.Equal(["bundles", "safe", "trail"], popupsOfVisits.Order());
    }

    [Fact]
    public void APopupThatThePlayerTriggeredOpensBeforeTheTwoAutomaticPopups()
    {
        AddDuePopup("party", PopupPriority.Daily);
        AddDuePopup("season", PopupPriority.News);
        AddDuePopup("garden", PopupPriority.News);
        AddDuePopup("won", PopupPriority.RequestedByPlayer);
        Assert.Equal("won season garden", GoHomeAndGetOpenedPopups());
    }

    [Fact]
    public void NoFurtherPopupIsExpectedAfterThePopupLimitOfAHomeVisit()
    {
        AddDuePopup("season", PopupPriority.News);
        AddDuePopup("garden", PopupPriority.News);
        AddDuePopup("race", PopupPriority.News);
        // These popups open only on the home screen.
        Assert.False(PopupManager.WillDuePopupOpen());
        Tap("HomeButton");
        Assert.Equal("season", PopupManager.FindActivePopup()!.GetReportedName());
        Assert.True(PopupManager.WillDuePopupOpen());
        Game.PressKey(Key.Escape);
        WaitUntilIdle();
        // Two popups open per visit, so the third waits for the next visit.
        Assert.Equal("garden", PopupManager.FindActivePopup()!.GetReportedName());
        Assert.False(PopupManager.WillDuePopupOpen());
    }

    [Fact]
    public void NoPopupOpensInTheFirstSecondsAfterAPurchase()
    {
        AddDuePopup("season", PopupPriority.News);
        EventBus<PurchaseEvents.PurchaseFinished>.Raise(new("gems_1", IsSuccess: true));
        Assert.Equal("", GoHomeAndGetOpenedPopups());
        const int SecondsWithoutPopups = 10;
        Game.RunFor(SecondsWithoutPopups);
        Assert.Equal("season", GoHomeAndGetOpenedPopups());
    }

    [Fact]
    public void PopupsOpenRightAfterAFailedPurchase()
    {
        AddDuePopup("race", PopupPriority.News);
        EventBus<PurchaseEvents.PurchaseFinished>.Raise(new("gems_1", IsSuccess: false));
        Assert.Equal("race", GoHomeAndGetOpenedPopups());
    }

    [Fact]
    public void PopupsOpenAtHomeAfterALongBreakThere()
    {
        Tap("HomeButton");
        AddDuePopup("season", PopupPriority.News);
        const int ShortBreak = 25 * SecondsPerMinute,
            LongBreak = 31 * SecondsPerMinute;
        Game.MinimizeWindowFor(ShortBreak);
        Game.RunFor(2);
        Assert.Equal("none", Game.PopupName);
        Game.MinimizeWindowFor(LongBreak);
        Game.RunFor(2);
        Assert.Equal("season", PopupManager.FindActivePopup()!.GetReportedName());
    }

    [Fact]
    public void ANewDayAtHomeCountsAsANewHomeVisit()
    {
        AddDuePopup("season", PopupPriority.News);
        Assert.Equal("season", GoHomeAndGetOpenedPopups());
        Assert.Equal("", GoHomeAndGetOpenedPopups());
        Game.ShiftClock(SecondsPerDay);
        Game.RunFor(1);
        Assert.Equal("season", GoHomeAndGetOpenedPopups());
    }

    [Fact]
    public void APopupThatWaitsOnTheBoardNeverOpensIfThePlayerGoesHome()
    {
        InputBlocker.BlockAutomaticActions();
        PopupManager.OpenWhenIdle<NoticePopup>(popup => popup.Initialize("key_ok", "key_ok", "later"));
        Assert.True(PopupManager.WillDuePopupOpen());
        Tap("HomeButton");
        Assert.Equal("none", Game.PopupName);
    }

    [Fact]
    public void TheFirstPopupAtHomeIsReportedOncePerProgramRun()
    {
        Assert.Equal(1, CountReportsOfFirstPopup(() => OpenNewsPopupAtHome("first")));
        RestartGameInSameProcess();
        Assert.Equal(0, CountReportsOfFirstPopup(() => OpenNewsPopupAtHome("second")));
    }

    [Fact]
    public void TheFirstPopupOnTheBoardIsReportedOncePerProgramRun()
    {
        Assert.Equal(1, CountReportsOfFirstPopup(OpenAndClosePopupOnBoard));
        RestartGameInSameProcess();
        Assert.Equal(0, CountReportsOfFirstPopup(() => OpenNewsPopupAtHome("second")));

        void OpenAndClosePopupOnBoard()
        {
            PopupManager.OpenWhenIdle<NoticePopup>(popup => popup.Initialize("key_ok", "key_ok", "first"));
            WaitUntilIdle();
            Tap("NoticePopup/CloseButton");
        }
    }

    [Fact]
    public void NoFirstPopupIsReportedIfTheFirstHomeVisitHadNoPopup()
    {
        GoHomeAndGetOpenedPopups();
        Assert.Equal(0, CountReportsOfFirstPopup(() => OpenNewsPopupAtHome("first")));
        RestartGameInSameProcess();
        Assert.Equal(0, CountReportsOfFirstPopup(() => OpenNewsPopupAtHome("second")));
    }

    private static int CountReportsOfFirstPopup(Action openPopups)
    {
        var steps = new RecordedBusEvents<AnalyticsEvents.PopupSequenceStateChanged>();
        openPopups();
        return steps.Count(step => step.NewState == PopupSequenceState.Tracking);
    }

    private void OpenNewsPopupAtHome(string name)
    {
        AddDuePopup(name, PopupPriority.News);
        Assert.NotEqual("", GoHomeAndGetOpenedPopups());
    }

    /// <summary>Restarts the game without ending the program, as a change of the language does.</summary>
    private void RestartGameInSameProcess()
    {
        Game.Master.RestartApp();
        WaitUntilIdle();
    }

    /// <summary>
    /// Adds a feature with a due popup. A popup that the player requested is due once. All others stay due after they were shown.
    /// </summary>
    private static void AddDuePopup(
        string name,
        PopupPriority priority,
        int orderWithinPriority = 0,
        TutorialStepId tutorialAfterPopup = default,
        bool wasDelayedFromEarlierDay = false
    )
    {
        var wasShown = false;
        Teller.StartPopupHandler(() =>
            wasShown
                ? null
                : new(priority, Open)
                {
                    OrderWithinPriority = orderWithinPriority,
                    TutorialAfterPopup = tutorialAfterPopup,
                    WasDelayedFromEarlierDay = wasDelayedFromEarlierDay,
                    PopupKey = name,
                }
        );

        void Open()
        {
            wasShown = priority == PopupPriority.RequestedByPlayer;
            PopupManager.Open<NoticePopup>(popup => popup.Initialize("key_ok", "key_ok", name), isAutomatic: true);
        }
    }

    private string GoHomeAndGetOpenedPopups()
    {
        WaitUntilIdle();
        if (Game.ScreenName == "home")
            Tap("PlayButton");
        Tap("HomeButton");
        List<string> popups = [];
        while (PopupManager.FindActivePopup() is { } popup && popups.Count < 9)
        {
            popups.Add(popup.GetReportedName());
            Tap("NoticePopup/CloseButton");
        }
        return string.Join(' ', popups);
    }
}
