/*
 * Checks holds on the input taken through ScreenInput.Block: they add up, end with their handle,
 * popup or screen, and are reported when they last too long. Pointer.IsBlocked stays true until
 * the last hold has ended. Each test runs in a started game of its own, which Dispose ends.
 */
namespace Tests.ScreensTests;

public sealed class InputHoldTests : IDisposable
{
    private readonly HeadlessGame _game = new HeadlessGame().Start();

    public void Dispose() => _game.Dispose();

    [Fact]
    public void TheInputIsFreeWhenTheLastHoldHasEnded()
    {
        var first = ScreenInput.Block();
        using (ScreenInput.Block())
        {
            // The first handle is disposed twice while the inner hold lasts, and the repeat must
            // not release that one.
            first.Dispose();
            first.Dispose();
            Assert.True(Pointer.IsBlocked);
        }
        Assert.False(Pointer.IsBlocked);
    }

    /// <summary>A show may take its time, but so much is a fault. Each counts by itself.</summary>
    [Theory]
    [InlineData(9)]
    [InlineData(11, true, false, true, false)]
    public void AHoldOfMoreThanTenSecondsIsReportedAndSoIsItsEnd(float seconds, params bool[] told)
    {
        var reports = new Heard<ReportEvents.InputBlockedTooLong>();
        for (var shows = 0; shows < 2; shows++)
        {
            // Five steps of 0.2 seconds make a second, so 11 seconds are 55 steps.
            using (ScreenInput.Block())
                _game.RunFrames((int)(seconds * 5), 0.2f);
            // These 55 steps are a pause of 11 seconds, which keeps the two holds apart.
            _game.RunFrames(55, 0.2f);
        }
        // The expected flags come from the test data: none for 9 seconds, and a start and an end
        // for each of the two holds of 11 seconds.
        Assert.Equal(told, reports.Select(report => report.IsInputBlocked));
    }

    [Fact]
    public void AHoldEndsWithThePopupThatTookIt()
    {
        PopupManager.Open<NoticePopup>(popup => popup.Initialize("key_ok", "key_ok", "notice"), isAutomatic: true);
        var popup = PopupManager.FindActivePopup()!;
        _ = ScreenInput.Block(popup);
        _game.RunFor(1);
        Assert.True(Pointer.IsBlocked);
        popup.OnCloseClicked();
        Assert.False(Pointer.IsBlocked);
        // A hold for a popup that is already closed must not take effect, as its end has passed.
        _ = ScreenInput.Block(popup);
        Assert.False(Pointer.IsBlocked);
    }

    [Fact]
    public void AChangeOfScreenEndsEveryHold()
    {
        _ = ScreenInput.Block();
        SceneController.Instance!.ScreenNavigator.OpenMetaScreen();
        _game.RunUntil(() => !CurrentGame.IsBoardShown);
        _game.RunUntil(() => !Pointer.IsBlocked);
        Assert.False(Pointer.IsBlocked);
    }

    [Fact]
    public void APopupThatOpensAsTheCurtainClosesLeavesTheInputHeld()
    {
        SceneController.Instance!.ScreenNavigator.OpenMetaScreen();
        PopupManager.Open<NoticePopup>(popup => popup.Initialize("key_ok", "key_ok", "notice"), isAutomatic: true);
        var popup = PopupManager.FindActivePopup()!;
        _game.RunUntil(() => !popup.IsAlive() || !popup.IsOpening);
        // The popup has opened by now, so what still holds the input is the change of screen.
        Assert.True(Pointer.IsBlocked);
        _game.RunUntil(() => !CurrentGame.IsBoardShown && !Pointer.IsBlocked);
    }
}
