namespace Tests.PopupsTests;

/// <summary>Popups that wait for others to close, and the reports about them.</summary>
public class PopupQueueTests : PopupTestBase
{
    [Fact]
    public void WaitingPopupsOpenOneAfterTheOther()
    {
        var reports = new RecordedEvents<ReportEvents.PopupStatusChanged>();
        foreach (string name in new[] { "first", "second", "third" })
            PopupManager.OpenWhenIdle<NoticePopup>(popup => popup.Initialize("key_ok", "key_ok", name));
        DuePopup.TryOpenNext();
        Assert.False(DuePopup.TryOpenNext());

        foreach (string name in new[] { "first", "second", "third" })
        {
            Assert.Equal([name], OpenPopupNames);
            Game.RunFor(2);
            Game.Tap("NoticePopup/CloseButton");
        }

        Assert.Empty(OpenPopupNames);
        Assert.Equal(
            "+first -first +second -second +third -third",
            string.Join(' ', reports.Select(report => (report.IsClosed ? "-" : "+") + report.PopupName))
        );
        Assert.All(reports, report => Assert.Equal("auto_gameplay", report.Reason));
        Assert.All(reports.Where(report => report.IsClosed), report => Assert.InRange(report.DurationMs, 2000, 2300));
    }

    [Fact]
    public void ADuePopupWaitsForItsScreen()
    {
        var screen = ScreenType.Meta;
        Teller.Add(() => new(PopupPriority.News, () => OpenNotice("news")) { RequiredScreen = screen });
        Assert.Equal((false, false), (PopupManager.WillPopupOpen(), DuePopup.TryOpenNext()));
        screen = ScreenType.Gameplay;
        Assert.Equal((true, true), (PopupManager.WillPopupOpen(), DuePopup.TryOpenNext()));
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

    /// <summary>The player leaves before the last popup of the chain is closed.</summary>
    [Theory]
    [InlineData(false, PopupFunnelState.Paused)]
    [InlineData(true, PopupFunnelState.Finished)]
    public void AnInterruptedChainOfPopupsIsReportedOnce(bool goesToEventBoard, PopupFunnelState end)
    {
        PopupManager.Initialize(PopupService);
        var steps = new RecordedEvents<ReportEvents.PopupStepReached>();
        OpenNoticeWhenIdle("a");
        OpenNoticeWhenIdle("b");
        DuePopup.TryOpenNext();
        PopupService.OnBackgroundClicked();
        DuePopup.TryOpenNext();
        for (int times = 0; times < 2; times++)
            if (goesToEventBoard)
                PopupManager.OnSceneChanged(
                    new() { PreviousSceneIndex = GameScene.MainSceneIndex, SceneIndex = GameScene.EventSceneIndex }
                );
            else
                PopupManager.OnApplicationPause();
        Assert.Equal([new(PopupFunnelState.Tracking, 1, "a"), new(end, 2, "b")], steps);
    }

    [Fact]
    public void OnlyTheFirstChainOfPopupsIsReportedFromItsStartToItsEnd()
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
        OpenNoticeWhenIdle("late");
        DuePopup.TryOpenNext();
        Assert.Equal([new(PopupFunnelState.Tracking, 1, "a"), new(PopupFunnelState.Finished, 2, "b")], steps);
    }
}
