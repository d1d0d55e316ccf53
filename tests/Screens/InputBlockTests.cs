namespace Tests.ScreensTests;

public sealed class InputBlockTests : IDisposable
{
    private readonly HeadlessGame _game = new HeadlessGame().Start();

    public void Dispose() => _game.Dispose();

    [Fact]
    public void TheInputIsFreeOnlyAfterTheLastBlockHasEnded()
    {
        var first = ScreenInput.Block();
        using (ScreenInput.Block())
        {
            first.Dispose();
            first.Dispose();
            Assert.True(Pointer.IsBlocked);
        }
        Assert.False(Pointer.IsBlocked);
    }

    /// <summary>Animations may block the input for a while, but such a long block is an error. Each block is measured separately.</summary>
    [Theory]
    [InlineData(9)]
    [InlineData(11, true, false, true, false)]
    public void AnInputBlockOfMoreThanTenSecondsIsReportedAndSoIsItsEnd(float seconds, params bool[] expectedReports)
    {
        var reports = new RecordedEvents<ReportEvents.InputBlockedTooLong>();
        for (var blocks = 0; blocks < 2; blocks++)
        {
            using (ScreenInput.Block())
                _game.RunFrames((int)(seconds * 5), 0.2f);
            // Eleven seconds without a block.
            _game.RunFrames(55, 0.2f);
        }
        Assert.Equal(expectedReports, reports.Select(report => report.IsInputBlocked));
    }

    [Fact]
    public void AnInputBlockEndsWhenItsPopupCloses()
    {
        PopupManager.Open<NoticePopup>(popup => popup.Initialize("key_ok", "key_ok", "notice"), isAutomatic: true);
        var popup = PopupManager.FindActivePopup()!;
        _ = ScreenInput.Block(popup);
        _game.RunFor(1);
        Assert.True(Pointer.IsBlocked);
        popup.OnCloseClicked();
        Assert.False(Pointer.IsBlocked);

        // A popup that has closed can block nothing any more.
        _ = ScreenInput.Block(popup);
        Assert.False(Pointer.IsBlocked);
    }

    [Fact]
    public void AChangeOfScreenEndsEveryInputBlock()
    {
        _ = ScreenInput.Block();
        SceneController.Instance!.ScreenNavigator.OpenMetaScreen();
        _game.RunUntil(() => !CurrentGame.IsBoardShown);
        _game.RunUntil(() => !Pointer.IsBlocked);
        Assert.False(Pointer.IsBlocked);
    }

    [Fact]
    public void APopupThatOpensDuringAChangeOfScreenDoesNotUnblockTheInput()
    {
        SceneController.Instance!.ScreenNavigator.OpenMetaScreen();
        PopupManager.Open<NoticePopup>(popup => popup.Initialize("key_ok", "key_ok", "notice"), isAutomatic: true);
        var popup = PopupManager.FindActivePopup()!;
        _game.RunUntil(() => !popup.IsAlive() || !popup.IsOpening);
        Assert.True(Pointer.IsBlocked);
        _game.RunUntil(() => !CurrentGame.IsBoardShown && !Pointer.IsBlocked);
    }
}
