/*
 * Drives a test game between the board and the home screen and checks which automatic popups open
 * on a visit, in what order, and which wait for a later visit. A test registers features through
 * AddFeatureWithDuePopup, each offering one NoticePopup, and then makes visits.
 * GoHomeAndGetOpenedPopupNames leaves home if needed, comes back and lets
 * CloseAndGetOpenedPopupNames close popup after popup and join their names with spaces.
 * ReachLevelWithBoxAndGetPopupNamesAfterIt does the same for a visit that begins with a discovery
 * box. Features stay registered during a test and the game remembers what it has opened, so the
 * order of the visits matters.
 */
using Tests.ScreensTests;

namespace Tests.PopupsTests;

/// <summary>Rules for popups that open automatically when the player comes home.</summary>
public class AutomaticPopupTests : ScreenTestBase
{
    private const int SecondsPerMinute = 60,
        SecondsPerHour = 3600,
        SecondsPerDay = 86_400;

    /// <summary>
    /// Level 3 is just below level 4, the lowest level at which these tests expect a discovery box.
    /// Visits without a level-up therefore bring no box into the results.
    /// </summary>
    public AutomaticPopupTests() => RestartWithChangedSave(user => user.Level = 3);

    /// <summary>Popups of the same priority are sorted by their order, which is 0 by default.</summary>
    [Fact]
    public void EachVisitOpensTheTwoDuePopupsWithTheHighestPriority()
    {
        // The features are added in an order that differs from the expected one. "season" has
        // order -1 and so precedes "race" with order 0, although it was added later.
        AddFeatureWithDuePopup("trail", PopupPriority.Offer);
        AddFeatureWithDuePopup("party", PopupPriority.Daily);
        AddFeatureWithDuePopup("race", PopupPriority.News);
        AddFeatureWithDuePopup("season", PopupPriority.News, orderWithinPriority: -1);
        Assert.Equal("season race", GoHomeAndGetOpenedPopupNames());
        Assert.Equal("party trail", GoHomeAndGetOpenedPopupNames());
        // The four features still report their popups as due, so the empty result shows that the
        // game itself remembers what it has opened.
        Assert.Equal("", GoHomeAndGetOpenedPopupNames());
    }

    [Fact]
    public void PopupsOpenAgainOnlyAfterALongBreak()
    {
        // The two breaks enclose the limit: after 1500 seconds the opened popups still count as
        // seen, after 3600 seconds they open again.
        const int ShortBreak = 25 * SecondsPerMinute,
            LongBreak = SecondsPerHour;
        AddFeatureWithDuePopup("race", PopupPriority.News);
        AddFeatureWithDuePopup("season", PopupPriority.News, orderWithinPriority: -1);
        Assert.Equal("season race", GoHomeAndGetOpenedPopupNames());
        Game.MinimizeWindowFor(ShortBreak);
        Assert.Equal("", GoHomeAndGetOpenedPopupNames());
        Game.MinimizeWindowFor(LongBreak);
        Assert.Equal("season race", GoHomeAndGetOpenedPopupNames());
    }

    [Fact]
    public void TheDailyGiftComesBeforeNewsThatStartATutorial()
    {
        AddFeatureWithDuePopup("party", PopupPriority.Daily);
        AddFeatureWithDuePopup("gift", PopupPriority.Gift);
        // The tutorial is what puts "pinata" behind the gift. Without one, news come before the
        // gift, as the next test shows with "season gift".
        AddFeatureWithDuePopup("pinata", PopupPriority.News, tutorialAfterPopup: TutorialStepId.PinataParty);
        // Only two popups open per visit.
        Assert.Equal("gift pinata", GoHomeAndGetOpenedPopupNames());
    }

    [Fact]
    public void TheDailyGiftIsAlwaysAmongTheFirstTwoPopups()
    {
        AddFeatureWithDuePopup("gift", PopupPriority.Gift);
        AddFeatureWithDuePopup("season", PopupPriority.News);
        AddFeatureWithDuePopup("garden", PopupPriority.News);
        AddFeatureWithDuePopup("race", PopupPriority.News);
        // All three news rank before the gift, but the second place is kept for it. So "garden"
        // moves to the next visit, where it opens together with "race".
        Assert.Equal("season gift", GoHomeAndGetOpenedPopupNames());
        Assert.Equal("garden race", GoHomeAndGetOpenedPopupNames());
    }

    /// <summary>An invitation is delayed if other popups took its place on an earlier day.</summary>
    [Fact]
    public void EachVisitOpensOneInvitationDelayedFromAnEarlierDayAndTwoOtherPopups()
    {
        AddFeatureWithDuePopup("gift", PopupPriority.Gift);
        AddFeatureWithDuePopup("season", PopupPriority.News);
        // A delayed invitation comes on top of the two usual popups but keeps its place in the
        // sorting: "race" with order 1 opens after "season" with order 0 and before the gift.
        AddFeatureWithDuePopup("race", PopupPriority.News, orderWithinPriority: 1, wasDelayedFromEarlierDay: true);
        AddFeatureWithDuePopup("dream", PopupPriority.News, orderWithinPriority: 2, wasDelayedFromEarlierDay: true);
        // "season" and "gift" are the two usual popups. "race" and "dream" are both delayed, so "dream" waits for the next visit.
        Assert.Equal("season race gift", GoHomeAndGetOpenedPopupNames());
        Assert.Equal("dream", GoHomeAndGetOpenedPopupNames());
    }

    [Fact]
    public void APopupForTheHomeScreenOpensOnlyWhenThePlayerHasArrivedThere()
    {
        const string OpenedAutomaticallyAtHome = "auto_meta";
        AddFeatureWithDuePopup("season", PopupPriority.News);
        // After the Tap helper a popup at home is already open. Game.Tap is used here to look at
        // the moment when the button is pressed but the player has not arrived yet.
        Game.Tap("HomeButton");
        Assert.False(DuePopupOpener.TryOpenDuePopupImmediately());
        Assert.Equal("none", Game.PopupName);
        WaitUntilIdle();
        Assert.Equal(OpenedAutomaticallyAtHome, PopupManager.FindActivePopup()!.GetOpenReason());
    }

    [Fact]
    public void OnlyOneOfferOpensPerHomeVisit()
    {
        AddFeatureWithDuePopup("trail", PopupPriority.Offer);
        AddFeatureWithDuePopup("safe", PopupPriority.Offer);
        AddFeatureWithDuePopup("bundles", PopupPriority.Offer);
        // Each visit must give exactly one name. Two offers in one visit would give a text such as
        // "trail safe" and an empty one later, which would not match. Sorting the visits leaves
        // open which offer comes first.
        string[] popupsOfVisits = [GoHomeAndGetOpenedPopupNames(), GoHomeAndGetOpenedPopupNames(), GoHomeAndGetOpenedPopupNames()];
        Assert.Equal(["bundles", "safe", "trail"], popupsOfVisits.Order());
    }

    /// <summary>What has to wait opens at the next visit.</summary>
    [Theory]
    [InlineData(false, "race icon", "trail")]
    [InlineData(true, "race", "icon trail")]
    public void AfterADiscoveryBoxOffersAndTutorialsOfIconsWait(bool hasDiscoveryBox, string expectedNow, string expectedNextTime)
    {
        // The player arrives home before any feature is added, so that the box, if there is one,
        // opens before the other popups are due.
        WaitUntilIdle();
        Tap("HomeButton");
        if (hasDiscoveryBox)
            OpenAndCloseDiscoveryBox();
        AddFeatureWithDuePopup("race", PopupPriority.News);
        AddFeatureWithDuePopup("trail", PopupPriority.Offer);
        AddFeatureWithDuePopup("icon", PopupPriority.Tutorial, tutorialAfterPopup: TutorialStepId.SeasonIcon);
        // The player is already at home, so no arrival triggers the check and the test has to
        // request it.
        PopupManager.RequestCheckForDuePopups();
        WaitUntilIdle();
        Assert.Equal(expectedNow, CloseAndGetOpenedPopupNames());
        Assert.Equal(expectedNextTime, GoHomeAndGetOpenedPopupNames());
    }

    /// <summary>The box is one of the two popups of the visit.</summary>
    [Fact]
    public void AnInvitationWithATutorialWaitsOnceForAVisitWithoutADiscoveryBox()
    {
        WaitUntilIdle();
        AddFeatureWithDuePopup("party", PopupPriority.Daily);
        AddFeatureWithDuePopup("race", PopupPriority.News);
        AddFeatureWithDuePopup("pinata", PopupPriority.News, tutorialAfterPopup: TutorialStepId.PinataParty);
        // The box takes one of the two places, and "race" gets the other because "pinata" would
        // start a tutorial. At level 5 there is a box again, but "pinata" has already waited once
        // and now takes the free place before "party".
        Assert.Equal("race", ReachLevelWithBoxAndGetPopupNamesAfterIt(4));
        Assert.Equal("pinata", ReachLevelWithBoxAndGetPopupNamesAfterIt(5));
    }

    /// <summary>A player who comes home only after level-ups gets a box at nearly every visit.</summary>
    [Fact]
    public void EverythingWaitsForAtMostOneDiscoveryBox()
    {
        WaitUntilIdle();
        AddFeatureWithDuePopup("trail", PopupPriority.Offer);
        AddFeatureWithDuePopup("icon", PopupPriority.Tutorial, tutorialAfterPopup: TutorialStepId.SeasonIcon);
        AddFeatureWithDuePopup("pinata", PopupPriority.News, orderWithinPriority: 1, tutorialAfterPopup: TutorialStepId.PinataParty);
        // Each visit has one place left beside its box. At level 4 all three popups wait. From
        // level 5 on they have waited once and open one by one, which takes until level 7. Select
        // calls the helper lazily in the order of the levels, so the visits happen in that order
        // too.
        int[] levelsWithBoxes = [4, 5, 6, 7];
        Assert.Equal(["", "icon", "pinata", "trail"], levelsWithBoxes.Select(ReachLevelWithBoxAndGetPopupNamesAfterIt));
    }

    [Fact]
    public void TheInvitationToAnEventThatEndsWithinADayDoesNotWaitForTheNextVisit()
    {
        WaitUntilIdle();
        // The tutorial alone would make this popup wait for a visit without a box. The event that
        // ends soon overrules that.
        AddFeatureWithDuePopup("hats", PopupPriority.News, tutorialAfterPopup: TutorialStepId.HatTrick, isEventEndingSoon: true);
        Assert.Equal("hats", ReachLevelWithBoxAndGetPopupNamesAfterIt(4));
    }

    /// <summary>The box and the daily gift are the two usual popups. The player may not return before the event ends.</summary>
    [Fact]
    public void TheInvitationToAnEventThatEndsWithinADayOpensEvenAfterADiscoveryBoxAndADailyGift()
    {
        WaitUntilIdle();
        AddFeatureWithDuePopup("gift", PopupPriority.Gift);
        AddFeatureWithDuePopup("season", PopupPriority.News);
        // "race" opens as a third popup beside the box and the gift. "season" has no such reason
        // to exceed the limit and is left out.
        AddFeatureWithDuePopup("race", PopupPriority.News, isEventEndingSoon: true);
        Assert.Equal("race gift", ReachLevelWithBoxAndGetPopupNamesAfterIt(4));
    }

    /// <summary>
    /// Which popups have already waited for a box is only known until the game closes. An event that the new level unlocks was not due
    /// on an earlier day, even if it began then.
    /// </summary>
    [Theory]
    [InlineData(false, "pinata")]
    [InlineData(true, "")]
    public void AnInvitationDelayedFromAnEarlierDayDoesNotWaitForAVisitWithoutADiscoveryBox(bool isUnlockedByNewLevel, string expected)
    {
        WaitUntilIdle();
        // Both cases have the delay from an earlier day, which normally lets the popup open right
        // after the box. If the new level has just unlocked the feature, that delay does not count
        // and the popup waits like a new one.
        AddFeatureWithDuePopup(
            "pinata",
            PopupPriority.News,
            tutorialAfterPopup: TutorialStepId.PinataParty,
            wasDelayedFromEarlierDay: true,
            isFeatureUnlockedByCurrentLevel: isUnlockedByNewLevel
        );
        Assert.Equal(expected, ReachLevelWithBoxAndGetPopupNamesAfterIt(4));
    }

    /// <summary>
    /// The level must be one that brings a discovery box, because the method runs the game until
    /// that popup is open. The box itself is not part of the returned names.
    /// </summary>
    private string ReachLevelWithBoxAndGetPopupNamesAfterIt(int level)
    {
        // Only an arrival counts as a visit, so a player who is at home has to leave first. The
        // level then changes on the board, before the way home.
        if (Game.ScreenName == "home")
            Tap("PlayButton");
        User.Level = level;
        Tap("HomeButton");
        Game.RunUntil(() => Game.PopupName == nameof(DiscoveryBoxPopup));
        // The box has to be closed here, because CloseAndGetOpenedPopupNames can press only the
        // close button of a NoticePopup.
        Game.CloseTopPopup();
        WaitUntilIdle();
        return CloseAndGetOpenedPopupNames();
    }

    private void OpenAndCloseDiscoveryBox()
    {
        const int LevelWithBox = 4;
        User.Level = LevelWithBox;
        // Without claimed sets the box is due at this level whatever the save contained. The box
        // opens at home, so no new visit begins.
        User.NewItemBoxEntity.ClaimedNewItemBoxSetIds.Clear();
        Assert.True(DiscoveryBoxPopup.TryOpenIfDue());
        WaitUntilIdle();
        Game.CloseTopPopup();
    }

    [Fact]
    public void AnOfferOpensUnlessThePlayerHasOpenedSomethingAtHome()
    {
        AddFeatureWithDuePopup("trail", PopupPriority.Offer);
        Assert.Equal("trail", GoHomeAndGetOpenedPopupNames());

        // Opening the settings counts as an action of the player at home. "safe" then stays closed
        // even after a requested check, and opens at the next visit.
        Tap("SettingsButtonController");
        Game.CloseTopPopup();
        AddFeatureWithDuePopup("safe", PopupPriority.Offer);
        PopupManager.RequestCheckForDuePopups();
        WaitUntilIdle();
        Assert.Equal("none", Game.PopupName);
        Assert.Equal("safe", GoHomeAndGetOpenedPopupNames());
    }

    [Fact]
    public void APopupThatThePlayerTriggeredOpensBeforeTheTwoAutomaticPopups()
    {
        AddFeatureWithDuePopup("party", PopupPriority.Daily);
        AddFeatureWithDuePopup("season", PopupPriority.News);
        AddFeatureWithDuePopup("garden", PopupPriority.News);
        // The requested popup does not use up one of the two automatic places, so three popups
        // open. "party" is the one that no longer fits.
        AddFeatureWithDuePopup("won", PopupPriority.RequestedByPlayer);
        Assert.Equal("won season garden", GoHomeAndGetOpenedPopupNames());
    }

    [Fact]
    public void NoFurtherPopupIsExpectedAfterThePopupLimitOfAHomeVisit()
    {
        AddFeatureWithDuePopup("season", PopupPriority.News);
        AddFeatureWithDuePopup("garden", PopupPriority.News);
        AddFeatureWithDuePopup("race", PopupPriority.News);
        // These popups open only on the home screen.
        Assert.False(PopupManager.WillPopupOpenWhenIdle());
        Tap("HomeButton");
        Assert.Equal("season", PopupManager.FindActivePopup()!.GetNameForAnalytics());
        // While "season" is open, one of the two places is still free, so "garden" is expected.
        // Once "garden" is open, the answer is false although "race" is still due.
        Assert.True(PopupManager.WillPopupOpenWhenIdle());
        Game.PressKey(Key.Escape);
        WaitUntilIdle();
        Assert.Equal("garden", PopupManager.FindActivePopup()!.GetNameForAnalytics());
        Assert.False(PopupManager.WillPopupOpenWhenIdle());
    }

    [Fact]
    public void NoPopupOpensInTheFirstSecondsAfterAPurchase()
    {
        AddFeatureWithDuePopup("season", PopupPriority.News);
        EventBus<PurchaseEvents.PurchaseFinished>.Raise(new("gems_1", IsSuccess: true));
        // This visit falls into the time without popups. The popup is not lost by that: it is
        // still due at the visit after the wait.
        Assert.Equal("", GoHomeAndGetOpenedPopupNames());
        const int SecondsWithoutPopups = 10;
        Game.RunFor(SecondsWithoutPopups);
        Assert.Equal("season", GoHomeAndGetOpenedPopupNames());
    }

    [Fact]
    public void PopupsOpenRightAfterAFailedPurchase()
    {
        AddFeatureWithDuePopup("race", PopupPriority.News);
        EventBus<PurchaseEvents.PurchaseFinished>.Raise(new("gems_1", IsSuccess: false));
        Assert.Equal("race", GoHomeAndGetOpenedPopupNames());
    }

    [Fact]
    public void PopupsOpenAtHomeAfterALongBreakThere()
    {
        // The feature is added only after the arrival, so nothing opens at first. The break of 31
        // minutes must trigger the check without a new visit, while 25 minutes must not.
        Tap("HomeButton");
        AddFeatureWithDuePopup("season", PopupPriority.News);
        const int ShortBreak = 25 * SecondsPerMinute,
            LongBreak = 31 * SecondsPerMinute;
        Game.MinimizeWindowFor(ShortBreak);
        Game.RunFor(2);
        Assert.Equal("none", Game.PopupName);
        Game.MinimizeWindowFor(LongBreak);
        Game.RunFor(2);
        Assert.Equal("season", PopupManager.FindActivePopup()!.GetNameForAnalytics());
    }

    [Fact]
    public void PopupsOpenAgainOnTheNextDay()
    {
        AddFeatureWithDuePopup("season", PopupPriority.News);
        Assert.Equal("season", GoHomeAndGetOpenedPopupNames());
        Assert.Equal("", GoHomeAndGetOpenedPopupNames());
        Game.ShiftClock(SecondsPerDay);
        // The game needs some time to run after the clock has been moved, before the next visit is
        // made.
        Game.RunFor(1);
        Assert.Equal("season", GoHomeAndGetOpenedPopupNames());
    }

    [Fact]
    public void APopupThatCouldNotOpenOnTheBoardDoesNotOpenAtHomeInstead()
    {
        // Going home ends the block.
        InputBlocker.BlockAutomaticActions();
        PopupManager.OpenWhenIdle<NoticePopup>(popup => popup.Initialize("key_ok", "key_ok", "later"));
        // The popup is still expected while the block lasts. So the last assertion shows that
        // going home discards the request and does not just postpone it.
        Assert.True(PopupManager.WillPopupOpenWhenIdle());
        Tap("HomeButton");
        Assert.Equal("none", Game.PopupName);
    }

    [Fact]
    public void TheFirstPopupAtHomeIsReportedOncePerProgramRun()
    {
        // The popups are opened inside the callback, because CountReportsOfFirstPopup must start
        // recording before they open.
        Assert.Equal(1, CountReportsOfFirstPopup(() => OpenNewsPopupAtHome("first")));
        RestartGameInSameProcess();
        Assert.Equal(0, CountReportsOfFirstPopup(() => OpenNewsPopupAtHome("second")));
    }

    [Fact]
    public void APopupAtHomeIsNotReportedAsTheFirstIfOneHasOpenedOnTheBoardBefore()
    {
        // The popup on the board uses up the only report of this program run, and a restart within
        // the process does not bring it back.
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

    /// <summary>The report is about popups at the beginning of a session.</summary>
    [Fact]
    public void NoPopupIsReportedAsTheFirstIfTheFirstHomeVisitHadNone()
    {
        // The names do not matter here. The visit without a popup is what ends the chance of a
        // report, even after a restart.
        GoHomeAndGetOpenedPopupNames();
        Assert.Equal(0, CountReportsOfFirstPopup(() => OpenNewsPopupAtHome("first")));
        RestartGameInSameProcess();
        Assert.Equal(0, CountReportsOfFirstPopup(() => OpenNewsPopupAtHome("second")));
    }

    private static int CountReportsOfFirstPopup(Action openPopups)
    {
        // The recorder has to exist before the popups open, or their events would be missed. Only
        // changes to the Tracking state count as a report.
        var steps = new RecordedBusEvents<AnalyticsEvents.PopupSequenceStateChanged>();
        openPopups();
        return steps.Count(step => step.NewState == PopupSequenceState.Tracking);
    }

    private void OpenNewsPopupAtHome(string name)
    {
        AddFeatureWithDuePopup(name, PopupPriority.News);
        // Without this check, a count of 0 reports could simply mean that no popup had opened.
        Assert.NotEqual("", GoHomeAndGetOpenedPopupNames());
    }

    /// <summary>A change of the language restarts the game in this way.</summary>
    private void RestartGameInSameProcess()
    {
        Game.GameRoot.GameRestart.RestartApp();
        WaitUntilIdle();
    }

    /// <summary>A popup that the player requested is due once. All others stay due after they were shown.</summary>
    private static void AddFeatureWithDuePopup(
        string name,
        PopupPriority priority,
        int orderWithinPriority = 0,
        TutorialStepId tutorialAfterPopup = default,
        bool wasDelayedFromEarlierDay = false,
        bool isEventEndingSoon = false,
        bool isFeatureUnlockedByCurrentLevel = false
    )
    {
        // Shared by the request callback and Open. Once it is true, the callback returns null,
        // which means that nothing is due.
        var wasShown = false;
        PopupRequestingTestFeature.StartTestFeatureThatRequestsPopups(() =>
            wasShown
                ? null
                : new(priority, Open)
                {
                    OrderWithinPriority = orderWithinPriority,
                    TutorialAfterPopup = tutorialAfterPopup,
                    WasDelayedFromEarlierDay = wasDelayedFromEarlierDay,
                    IsEventEndingSoon = isEventEndingSoon,
                    IsFeatureUnlockedByCurrentLevel = isFeatureUnlockedByCurrentLevel,
                    PopupKey = name,
                }
        );

        void Open()
        {
            // For priorities other than RequestedByPlayer this stays false, so the feature goes on
            // reporting its popup as due. If it does not open again, that is the decision of the
            // game.
            wasShown = priority == PopupPriority.RequestedByPlayer;
            // The name is passed as the third text because GetNameForAnalytics returns it, and the
            // tests compare those names.
            PopupManager.Open<NoticePopup>(popup => popup.Initialize("key_ok", "key_ok", name), isAutomatic: true);
        }
    }

    private string GoHomeAndGetOpenedPopupNames()
    {
        WaitUntilIdle();
        // The home button must lead to a new arrival, so a player who is already at home goes to
        // the board first.
        if (Game.ScreenName == "home")
            Tap("PlayButton");
        Tap("HomeButton");
        return CloseAndGetOpenedPopupNames();
    }

    private string CloseAndGetOpenedPopupNames()
    {
        List<string> popups = [];
        // Closing a popup may open the next one, so the search is repeated. The limit of 9 ends
        // the loop if popups keep coming back, and the test then fails with a long list of names
        // instead of hanging.
        while (PopupManager.FindActivePopup() is { } popup && popups.Count < 9)
        {
            popups.Add(popup.GetNameForAnalytics());
            Tap("NoticePopup/CloseButton");
        }
        return string.Join(' ', popups);
    }
}
