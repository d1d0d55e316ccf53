namespace Tests.PopupsTests;

/// <summary>Popups that wait for others to close, and the reports about them.</summary>
public class PopupQueueTests : PopupTestBase
{
    [Fact]
    public void WaitingPopupsOpenOneAfterTheOther()
    {
        OpenNoticesWhenIdle("first", "second", "third");
        DuePopup.TryOpenNext();
        Assert.False(DuePopup.TryOpenNext());

        Assert.Equal(["first"], OpenPopupNames);
        CloseNoticeAfterTwoSeconds();
        Assert.Equal(["second"], OpenPopupNames);
        CloseNoticeAfterTwoSeconds();
        Assert.Equal(["third"], OpenPopupNames);
        CloseNoticeAfterTwoSeconds();
        Assert.Empty(OpenPopupNames);
    }

    [Fact]
    public void WaitingPopupsAreReportedWhenTheyOpenAndClose()
    {
        var reports = new RecordedEvents<ReportEvents.PopupStatusChanged>();
        OpenNoticesWhenIdle("first", "second", "third");
        DuePopup.TryOpenNext();
        for (var popup = 0; popup < 3; popup++)
            CloseNoticeAfterTwoSeconds();
        Assert.Equal(
            ["first opened", "first closed", "second opened", "second closed", "third opened", "third closed"],
            reports.Select(report => $"{report.PopupName} {(report.IsClosed ? "closed" : "opened")}")
        );
        Assert.All(reports, report => Assert.Equal("auto_gameplay", report.Reason));
        Assert.All(reports.Where(report => report.IsClosed), report => Assert.InRange(report.DurationMs, 2000, 2300));
    }

    private static void OpenNoticesWhenIdle(params string[] names)
    {
        foreach (string name in names)
            PopupManager.OpenWhenIdle<NoticePopup>(popup => popup.Initialize("key_ok", "key_ok", name));
    }

    private void CloseNoticeAfterTwoSeconds()
    {
        Game.RunFor(2);
        Game.Tap("NoticePopup/CloseButton");
    }

    [Fact]
    public void ADuePopupWaitsForItsScreen()
    {
        var requiredScreen = ScreenType.Meta;
        Teller.Add(() => new(PopupPriority.News, () => OpenNotice("news")) { RequiredScreen = requiredScreen });
        Assert.False(PopupManager.WillPopupOpen());
        Assert.False(DuePopup.TryOpenNext());
        requiredScreen = ScreenType.Gameplay;
        Assert.True(PopupManager.WillPopupOpen());
        Assert.True(DuePopup.TryOpenNext());
        Assert.Equal(["news"], OpenPopupNames);
    }

    [Fact]
    public void APurchaseRemovesPopupsThatWouldOpenAgainAfterTheShopAndKeepsTheOthers()
    {
        PopupManager.OpenWhenIdle<EnergyPopup>(popup => popup.Initialize());
        PopupManager.OpenWhenIdle<NoticePopup>(popup => popup.Initialize("key_ok", "key_ok", "gift"));
        PopupManager.RemoveFromQueue<IReopensAfterShop>();
        Assert.False(PopupManager.IsQueued<EnergyPopup>());
        Assert.True(PopupManager.IsQueued<NoticePopup>());
    }

    [Fact]
    public void AChainOfPopupsThatIsInterruptedByAPauseOfTheGameIsReportedOnceAsPaused() =>
        AssertInterruptedChainIsReportedOnce(PopupManager.OnApplicationPause, PopupFunnelState.Paused);

    [Fact]
    public void AChainOfPopupsThatIsInterruptedByAVisitToAnEventBoardIsReportedOnceAsFinished()
    {
        AssertInterruptedChainIsReportedOnce(GoToEventBoard, PopupFunnelState.Finished);

        static void GoToEventBoard() =>
            PopupManager.OnSceneChanged(new() { PreviousSceneIndex = GameScene.MainSceneIndex, SceneIndex = GameScene.EventSceneIndex });
    }

    /// <summary>The interruption comes before the last popup of the chain is closed.</summary>
    private void AssertInterruptedChainIsReportedOnce(Action interrupt, PopupFunnelState reportedEnd)
    {
        PopupManager.Initialize(PopupService);
        var steps = new RecordedEvents<ReportEvents.PopupStepReached>();
        OpenNoticeWhenIdle("a");
        OpenNoticeWhenIdle("b");
        DuePopup.TryOpenNext();
        PopupService.OnBackgroundClicked();
        DuePopup.TryOpenNext();
        interrupt();
        interrupt();
        Assert.Equal([new(PopupFunnelState.Tracking, 1, "a"), new(reportedEnd, 2, "b")], steps);
    }

    [Fact]
    public void OnlyTheFirstChainOfPopupsIsReported()
    {
        PopupManager.Initialize(PopupService);
        var steps = new RecordedEvents<ReportEvents.PopupStepReached>();
        OpenNoticeWhenIdle("a");
        OpenNoticeWhenIdle("b");
        DuePopup.TryOpenNext();
        for (int closed = 0; closed < 2; closed++)
        {
            PopupService.OnBackgroundClicked();
            Game.RunFor(0.1f);
        }
        // The first chain has ended, so this popup begins a second one.
        OpenNoticeWhenIdle("late");
        DuePopup.TryOpenNext();
        Assert.Equal([new(PopupFunnelState.Tracking, 1, "a"), new(PopupFunnelState.Finished, 2, "b")], steps);
    }
}
