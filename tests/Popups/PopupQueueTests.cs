/*
 * Tests the queue of popups that wait until nothing else is open, and the events that report them.
 * OpenWhenIdle puts a popup into the queue, DuePopupOpener opens the next one if it may, and
 * closing a popup makes room for its successor. The later tests follow a sequence of popups as a
 * series of numbered steps, of which only the first sequence in a session is reported. They
 * therefore call ResetPopupSequenceReports before they begin to record.
 */
namespace Tests.PopupsTests;

public class PopupQueueTests : PopupTestBase
{
    [Fact]
    public void WaitingPopupsOpenOneAfterTheOther()
    {
        OpenNoticePopupsWhenIdle("first", "second", "third");
        DuePopupOpener.TryOpenDuePopupImmediately();
        // The second call must fail because "first" is open, although two more are waiting.
        Assert.False(DuePopupOpener.TryOpenDuePopupImmediately());

        Assert.Equal(["first"], OpenPopupNames);
        CloseNoticePopupAfterTwoSeconds();
        Assert.Equal(["second"], OpenPopupNames);
        CloseNoticePopupAfterTwoSeconds();
        Assert.Equal(["third"], OpenPopupNames);
        CloseNoticePopupAfterTwoSeconds();
        Assert.Empty(OpenPopupNames);
    }

    [Fact]
    public void WaitingPopupsAreReportedWhenTheyOpenAndClose()
    {
        // Has to exist before the first popup opens, or its "opened" event would be missing from
        // the list.
        var reports = new RecordedBusEvents<AnalyticsEvents.PopupOpenedOrClosed>();
        OpenNoticePopupsWhenIdle("first", "second", "third");
        DuePopupOpener.TryOpenDuePopupImmediately();
        for (var popup = 0; popup < 3; popup++)
            CloseNoticePopupAfterTwoSeconds();
        Assert.Equal(
            ["first opened", "first closed", "second opened", "second closed", "third opened", "third closed"],
            reports.Select(report => $"{report.PopupName} {(report.IsClosed ? "closed" : "opened")}")
        );
        Assert.All(reports, report => Assert.Equal("auto_gameplay", report.OpenReason));
        // Each popup stays open for the two seconds of the helper. The 300 ms above that leave
        // room for the tap and the closing.
        Assert.All(reports.Where(report => report.IsClosed), report => Assert.InRange(report.OpenDurationMs, 2000, 2300));
    }

    private static void OpenNoticePopupsWhenIdle(params string[] names)
    {
        foreach (string name in names)
            PopupManager.OpenWhenIdle<NoticePopup>(popup => popup.Initialize("key_ok", "key_ok", name));
    }

    /// <summary>
    /// The next waiting popup is already open when this returns, so callers can check the names at
    /// once without running the game further.
    /// </summary>
    private void CloseNoticePopupAfterTwoSeconds()
    {
        Game.RunFor(2);
        Game.Tap("NoticePopup/CloseButton");
    }

    [Fact]
    public void ADuePopupOpensOnTheBoardOnlyIfItBelongsThere()
    {
        // The due popup may open only on the home screen, but the player is on the board.
        var requiredScreen = ScreenType.Meta;
        // The callback reads requiredScreen each time it is asked, so changing the variable below
        // changes the answer of the same feature.
        PopupRequestingTestFeature.StartTestFeatureThatRequestsPopups(() =>
            new(PopupPriority.News, () => OpenNoticePopup("news")) { RequiredScreen = requiredScreen }
        );
        Assert.False(PopupManager.WillPopupOpenWhenIdle());
        // The opener has to agree with WillPopupOpenWhenIdle, both when the screen is wrong and
        // when it fits.
        Assert.False(DuePopupOpener.TryOpenDuePopupImmediately());
        requiredScreen = ScreenType.Gameplay;
        Assert.True(PopupManager.WillPopupOpenWhenIdle());
        Assert.True(DuePopupOpener.TryOpenDuePopupImmediately());
        Assert.Equal(["news"], OpenPopupNames);
    }

    [Fact]
    public void APurchaseCancelsOnlyThePopupsThatWouldReopenAfterTheShop()
    {
        // Both popups are only queued here. Opening one would take it out of the queue and make
        // the checks below meaningless.
        PopupManager.OpenWhenIdle<EnergyPopup>(popup => popup.Initialize());
        PopupManager.OpenWhenIdle<NoticePopup>(popup => popup.Initialize("key_ok", "key_ok", "gift"));
        BuyPackage();
        Assert.False(PopupManager.IsQueued<EnergyPopup>());
        Assert.True(PopupManager.IsQueued<NoticePopup>());

        // A purchase removes the queued popups that would open again after the shop.
        static void BuyPackage() => PopupManager.RemovePopupsWaitingToReopen();
    }

    [Fact]
    public void APauseOfTheGameDuringAPopupSequenceIsReportedOnce() =>
        AssertInterruptedPopupSequenceIsReportedOnce(PopupManager.OnApplicationPause, PopupSequenceState.Paused);

    /// <summary>Going to an event board ends the sequence, although its last popup is still open.</summary>
    [Fact]
    public void GoingToAnEventBoardIsReportedOnceAsTheEndOfAPopupSequence()
    {
        // Uses the state Finished, where a pause gives Paused. The sequence of calls is otherwise
        // the same.
        AssertInterruptedPopupSequenceIsReportedOnce(GoToEventBoard, PopupSequenceState.Finished);

        static void GoToEventBoard() =>
            PopupManager.OnSceneChanged(new() { PreviousSceneIndex = GameScenes.MainSceneIndex, SceneIndex = GameScenes.EventSceneIndex });
    }

    /// <summary>
    /// Popup "a" opens as step 1 and is closed by the click on the background, then "b" opens as
    /// step 2 and is interrupted while open. The two calls of interrupt must add a single step, so
    /// the list is Tracking 1 "a" and then reportedState 2 "b".
    /// </summary>
    private void AssertInterruptedPopupSequenceIsReportedOnce(Action interrupt, PopupSequenceState reportedState)
    {
        // Without the reset, an earlier sequence in this session could have used up the only
        // report.
        ResetPopupSequenceReports();
        var steps = new RecordedBusEvents<AnalyticsEvents.PopupSequenceStateChanged>();
        OpenNoticePopupWhenIdle("a");
        OpenNoticePopupWhenIdle("b");
        DuePopupOpener.TryOpenDuePopupImmediately();
        PopupStack.OnBackgroundClicked();
        // No time has passed since the click, so the opener is called by hand to bring up "b".
        DuePopupOpener.TryOpenDuePopupImmediately();
        interrupt();
        interrupt();
        Assert.Equal([new(PopupSequenceState.Tracking, 1, "a"), new(reportedState, 2, "b")], steps);
    }

    /// <summary>Makes the next sequence of popups the first one of the session.</summary>
    private static void ResetPopupSequenceReports() => PopupManager.Initialize(PopupStack);

    [Fact]
    public void OnlyTheFirstPopupSequenceOfASessionIsReported()
    {
        ResetPopupSequenceReports();
        var reportedSteps = new RecordedBusEvents<AnalyticsEvents.PopupSequenceStateChanged>();
        OpenAndCloseSequenceOfTwoPopups();
        BeginSecondSequence();
        // The end is reported once, with the number and name of the last popup. Nothing from
        // "late" may appear, although it opens as a sequence of its own.
        Assert.Equal([new(PopupSequenceState.Tracking, 1, "a"), new(PopupSequenceState.Finished, 2, "b")], reportedSteps);

        void OpenAndCloseSequenceOfTwoPopups()
        {
            OpenNoticePopupWhenIdle("a");
            OpenNoticePopupWhenIdle("b");
            DuePopupOpener.TryOpenDuePopupImmediately();
            for (int closed = 0; closed < 2; closed++)
            {
                PopupStack.OnBackgroundClicked();
                // The short run lets the game open "b" by itself after "a", and notice after "b"
                // that nothing more is waiting.
                Game.RunFor(0.1f);
            }
        }

        static void BeginSecondSequence()
        {
            OpenNoticePopupWhenIdle("late");
            DuePopupOpener.TryOpenDuePopupImmediately();
        }
    }
}
