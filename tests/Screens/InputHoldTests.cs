namespace Tests.ScreensTests;

public sealed class InputHoldTests : IDisposable
{
    private readonly HeadlessGame _game = new HeadlessGame().Start();

    public void Dispose() => _game.Dispose();

    [Fact]
    public void TheInputIsFreeWhenTheLastHoldHasEnded()
    {
        var first = ScreenInput.Hold();
        using (ScreenInput.Hold())
        {
            first.Dispose();
            first.Dispose();
            Assert.True(Pointer.Blocked);
        }
        Assert.False(Pointer.Blocked);
    }

    /// <summary>A show may take its time, but so much is a fault. Each counts by itself.</summary>
    [Theory]
    [InlineData(9)]
    [InlineData(11, true, false, true, false)]
    public void AHoldOfMoreThanTenSecondsIsReportedAndSoIsItsEnd(float seconds, params bool[] told)
    {
        var reports = new Heard<ReportEvent.InputBlockedAboveThreshold>();
        for (var shows = 0; shows < 2; shows++)
        {
            using (ScreenInput.Hold())
                _game.Frames((int)(seconds * 5), 0.2f);
            _game.Frames(55, 0.2f);
        }
        Assert.Equal(told, reports.Select(report => report.BlockEnabled));
    }

    [Fact]
    public void AHoldEndsWithThePopupThatTookIt()
    {
        PopupManager.Open<NoticePopup>(popup => popup.Initialize("key_ok", "key_ok", "notice"), byItself: true);
        var popup = PopupManager.GetActivePopup()!;
        _ = ScreenInput.Hold(popup);
        _game.Step(1);
        Assert.True(Pointer.Blocked);
        popup.ClosePopupClick();
        Assert.False(Pointer.Blocked);
        _ = ScreenInput.Hold(popup);
        Assert.False(Pointer.Blocked);
    }

    [Fact]
    public void AChangeOfScreenEndsEveryHold()
    {
        _ = ScreenInput.Hold();
        SceneController.Instance!.ScreenNavigator.OpenMetaScreen();
        _game.StepUntil(() => !CurrentGame.IsBoardShown);
        _game.StepUntil(() => !Pointer.Blocked);
        Assert.False(Pointer.Blocked);
    }

    [Fact]
    public void APopupThatOpensAsTheCurtainClosesLeavesTheInputHeld()
    {
        SceneController.Instance!.ScreenNavigator.OpenMetaScreen();
        PopupManager.Open<NoticePopup>(popup => popup.Initialize("key_ok", "key_ok", "notice"), byItself: true);
        var popup = PopupManager.GetActivePopup()!;
        _game.StepUntil(() => !popup.IsAlive() || !popup.IsOpening);
        Assert.True(Pointer.Blocked);
        _game.StepUntil(() => !CurrentGame.IsBoardShown && !Pointer.Blocked);
    }
}
