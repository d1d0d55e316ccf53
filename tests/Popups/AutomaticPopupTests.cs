using Tests.ScreensTests;

namespace Tests.PopupsTests;

/// <summary>Rules for popups that open automatically when the player comes home: how many, in which order, and when.</summary>
public class AutomaticPopupTests : ScreenTest
{
    private const int OneMinute = 60,
        OneHour = 3600,
        OneDay = 86_400;

    public AutomaticPopupTests() => RestartWith(user => user.Level = 3);

    [Fact]
    public void TwoPopupsOpenPerVisitNewsFirstAndOffersLast()
    {
        AddDuePopup("trail", PopupPriority.Offer);
        AddDuePopup("party", PopupPriority.Daily);
        AddDuePopup("race", PopupPriority.News);
        AddDuePopup("season", PopupPriority.News, order: -1);
        Assert.Equal("season race", GoHomeAndCloseAllPopups());
        Assert.Equal("party trail", GoHomeAndCloseAllPopups());
        Assert.Equal("", GoHomeAndCloseAllPopups());
    }

    [Fact]
    public void PopupsOpenAgainAfterALongBreakButNotAfterAShortOne()
    {
        AddDuePopup("race", PopupPriority.News);
        AddDuePopup("season", PopupPriority.News, order: -1);
        Assert.Equal("season race", GoHomeAndCloseAllPopups());
        Game.MinimizeFor(25 * OneMinute);
        Assert.Equal("", GoHomeAndCloseAllPopups());
        Game.MinimizeFor(OneHour);
        Assert.Equal("season race", GoHomeAndCloseAllPopups());
    }

    [Fact]
    public void TheDailyGiftComesBeforeNewsThatStartATutorial()
    {
        AddDuePopup("party", PopupPriority.Daily);
        AddDuePopup("gift", PopupPriority.Gift);
        AddDuePopup("pinata", PopupPriority.News, tutorial: TutorialStepId.PinataParty);
        Assert.Equal("gift pinata", GoHomeAndCloseAllPopups());
    }

    [Fact]
    public void TheDailyGiftIsAmongTheFirstTwoPopupsHoweverMuchNewsThereIs()
    {
        AddDuePopup("gift", PopupPriority.Gift);
        AddDuePopup("season", PopupPriority.News);
        AddDuePopup("garden", PopupPriority.News);
        AddDuePopup("race", PopupPriority.News);
        Assert.Equal("season gift", GoHomeAndCloseAllPopups());
        Assert.Equal("garden race", GoHomeAndCloseAllPopups());
    }

    [Fact]
    public void OneInvitationThatWasDelayedYesterdayOpensAsAThirdPopup()
    {
        AddDuePopup("gift", PopupPriority.Gift);
        AddDuePopup("season", PopupPriority.News);
        AddDuePopup("race", PopupPriority.News, order: 1, isLate: true);
        AddDuePopup("dream", PopupPriority.News, order: 2, isLate: true);
        Assert.Equal("season race gift", GoHomeAndCloseAllPopups());
        Assert.Equal("dream", GoHomeAndCloseAllPopups());
    }

    [Fact]
    public void NoPopupOpensBeforeThePlayerHasArrivedAtHome()
    {
        AddDuePopup("season", PopupPriority.News);
        Game.Tap("HomeButton");
        Assert.False(DuePopup.TryOpen());
        Assert.Equal("none", Game.PopupName);
        WaitUntilIdle();
        Assert.Equal("auto_meta", PopupManager.FindActivePopup()!.GetOpenReason());
    }

    [Fact]
    public void OnlyOneOfferOpensPerVisit()
    {
        AddDuePopup("trail", PopupPriority.Offer);
        AddDuePopup("safe", PopupPriority.Offer);
        AddDuePopup("bundles", PopupPriority.Offer);
        var visits = new[] { GoHomeAndCloseAllPopups(), GoHomeAndCloseAllPopups(), GoHomeAndCloseAllPopups() };
        Assert.Equal(3, visits.Distinct().Count(popups => popups != "" && !popups.Contains(' ')));
    }

    [Fact]
    public void APopupThatThePlayerHasCausedOpensFirstAndDoesNotCountTowardsTheLimit()
    {
        AddDuePopup("party", PopupPriority.Daily);
        AddDuePopup("season", PopupPriority.News);
        AddDuePopup("garden", PopupPriority.News);
        AddDuePopup("won", PopupPriority.RequestedByPlayer);
        Assert.Equal("won season garden", GoHomeAndCloseAllPopups());
    }

    [Fact]
    public void NoFurtherPopupIsExpectedWhenTheLimitOfTheVisitIsReached()
    {
        AddDuePopup("season", PopupPriority.News);
        AddDuePopup("garden", PopupPriority.News);
        AddDuePopup("race", PopupPriority.News);
        Assert.False(PopupManager.WillPopupOpen());
        Tap("HomeButton");
        Assert.Equal("season", PopupManager.FindActivePopup()!.GetReportedName());
        Assert.True(PopupManager.WillPopupOpen());
        Game.PressKey(Key.Escape);
        WaitUntilIdle();
        Assert.Equal("garden", PopupManager.FindActivePopup()!.GetReportedName());
        Assert.False(PopupManager.WillPopupOpen());
    }

    [Fact]
    public void NoPopupOpensShortlyAfterAPurchaseUnlessThePurchaseFailed()
    {
        AddDuePopup("season", PopupPriority.News);
        EventBus<PurchaseEvents.PurchaseFinished>.Raise(new("gems_1", IsSuccess: true));
        Assert.Equal("", GoHomeAndCloseAllPopups());
        Game.RunFor(10);
        Assert.Equal("season", GoHomeAndCloseAllPopups());

        AddDuePopup("race", PopupPriority.News);
        EventBus<PurchaseEvents.PurchaseFinished>.Raise(new("gems_1"));
        Assert.Equal("race", GoHomeAndCloseAllPopups());
    }

    [Fact]
    public void AfterALongBreakAtHomePopupsOpenThere()
    {
        Tap("HomeButton");
        AddDuePopup("season", PopupPriority.News);
        Game.MinimizeFor(25 * OneMinute);
        Game.RunFor(2);
        Assert.Equal("none", Game.PopupName);
        Game.MinimizeFor(31 * OneMinute);
        Game.RunFor(2);
        Assert.Equal("season", PopupManager.FindActivePopup()!.GetReportedName());
    }

    [Fact]
    public void ANewDayCountsAsANewVisit()
    {
        AddDuePopup("season", PopupPriority.News);
        Assert.Equal("season", GoHomeAndCloseAllPopups());
        Assert.Equal("", GoHomeAndCloseAllPopups());
        Game.ShiftClock(OneDay);
        Game.RunFor(1);
        Assert.Equal("season", GoHomeAndCloseAllPopups());
    }

    [Fact]
    public void AWaitingPopupIsDroppedWhenThePlayerLeavesTheScreen()
    {
        ScreenInput.BlockAutomaticActions();
        PopupManager.OpenWhenIdle<NoticePopup>(popup => popup.Initialize("key_ok", "key_ok", "later"));
        Assert.True(PopupManager.WillPopupOpen());
        Tap("HomeButton");
        Assert.Equal("none", Game.PopupName);
    }

    [Fact]
    public void TheFirstPopupAtHomeIsReportedOncePerProgramRun()
    {
        Assert.Equal(1, CountReportedStarts(() => OpenNewsAtHome("first")));
        RestartWithinProgramRun();
        Assert.Equal(0, CountReportedStarts(() => OpenNewsAtHome("second")));
    }

    [Fact]
    public void TheFirstPopupOnTheBoardIsReportedOncePerProgramRun()
    {
        var starts = CountReportedStarts(() =>
        {
            PopupManager.OpenWhenIdle<NoticePopup>(popup => popup.Initialize("key_ok", "key_ok", "later"));
            WaitUntilIdle();
            Tap("NoticePopup/CloseButton");
        });
        Assert.Equal(1, starts);
        RestartWithinProgramRun();
        Assert.Equal(0, CountReportedStarts(() => OpenNewsAtHome("second")));
    }

    [Fact]
    public void NoFirstPopupIsReportedIfTheFirstVisitAtHomeHadNone()
    {
        GoHomeAndCloseAllPopups();
        Assert.Equal(0, CountReportedStarts(() => OpenNewsAtHome("first")));
        RestartWithinProgramRun();
        Assert.Equal(0, CountReportedStarts(() => OpenNewsAtHome("second")));
    }

    private static int CountReportedStarts(Action openPopups)
    {
        var steps = new RecordedEvents<ReportEvents.PopupStepReached>();
        openPopups();
        return steps.Count(step => step.PopupFunnelState == PopupFunnelState.Tracking);
    }

    private void OpenNewsAtHome(string name)
    {
        AddDuePopup(name, PopupPriority.News);
        Assert.NotEqual("", GoHomeAndCloseAllPopups());
    }

    /// <summary>Restarts the game as a change of the language does, without a new start of the program.</summary>
    private void RestartWithinProgramRun()
    {
        Game.Master.RestartApp();
        WaitUntilIdle();
    }

    /// <summary>Adds a feature with a due popup. The popup stays due after it was shown, unless the player has caused it.</summary>
    private static void AddDuePopup(
        string name,
        PopupPriority priority,
        int order = 0,
        TutorialStepId tutorial = default,
        bool isLate = false
    )
    {
        var wasShown = false;
        Teller.Add(() =>
            wasShown
                ? null
                : new(priority, Open)
                {
                    OrderWithinPriority = order,
                    Tutorial = tutorial,
                    WasDelayedBefore = isLate,
                    PopupKey = name,
                }
        );

        void Open()
        {
            wasShown = priority == PopupPriority.RequestedByPlayer;
            PopupManager.Open<NoticePopup>(popup => popup.Initialize("key_ok", "key_ok", name), isAutomatic: true);
        }
    }

    /// <summary>Goes home, closes all popups that open there, and returns their names.</summary>
    private string GoHomeAndCloseAllPopups()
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
