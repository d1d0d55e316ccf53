/*
 * Checks how blocks of the player's input overlap, end and are reported. Block returns a handle
 * whose disposal ends that block, and Pointer.IsBlocked shows whether any block remains. A block
 * can also end with its popup or with a change of screen. xUnit creates the class anew for each
 * test, so each has its own running game, which Dispose ends.
 */
namespace Tests.ScreensTests;

public sealed class InputBlockTests : IDisposable
{
    private readonly HeadlessGame _game = new HeadlessGame().Start();

    public void Dispose() => _game.Dispose();

    [Fact]
    public void TheInputIsAcceptedOnlyAfterAllBlocksHaveEnded()
    {
        var firstBlock = InputBlocker.Block();
        var secondBlock = InputBlocker.Block();
        firstBlock.Dispose();
        // Disposing the same handle twice must count once, or it would also end the second block.
        firstBlock.Dispose();
        Assert.True(Pointer.IsBlocked);
        secondBlock.Dispose();
        Assert.False(Pointer.IsBlocked);
    }

    /// <summary>Animations may block the input, but not for more than ten seconds.</summary>
    [Fact]
    public void TheStartAndEndOfAnInputBlockOverTenSecondsAreReported()
    {
        var reports = new RecordedBusEvents<AnalyticsEvents.LongInputBlockStartedOrEnded>();
        BlockInputTwice(seconds: 11);
        const bool Start = true,
            End = false;
        // Each of the two blocks gives a pair of reports, one for its start and one for its end.
        Assert.Equal([Start, End, Start, End], reports.Select(report => report.IsInputBlocked));
    }

    /// <summary>Two blocks of nine seconds do not add up.</summary>
    [Fact]
    public void InputBlocksOfLessThanTenSecondsAreNotReported()
    {
        var reports = new RecordedBusEvents<AnalyticsEvents.LongInputBlockStartedOrEnded>();
        BlockInputTwice(seconds: 9);
        Assert.Empty(reports);
    }

    /// <summary>
    /// Steps the game at five frames per second: 11 seconds are 55 frames of 0.2 seconds. The pause
    /// after each block is itself longer than ten seconds, so a block still counted after its end
    /// would be reported.
    /// </summary>
    private void BlockInputTwice(int seconds)
    {
        const int SecondsBetweenBlocks = 11,
            FramesPerSecond = 5;
        for (var blocks = 0; blocks < 2; blocks++)
        {
            using (InputBlocker.Block())
                _game.RunFrames(seconds * FramesPerSecond, 1f / FramesPerSecond);
            _game.RunFrames(SecondsBetweenBlocks * FramesPerSecond, 1f / FramesPerSecond);
        }
    }

    [Fact]
    public void APopupCanBlockTheInputOnlyWhileItIsOpen()
    {
        PopupManager.Open<NoticePopup>(popup => popup.Initialize("key_ok", "key_ok", "notice"), isAutomatic: true);
        var popup = PopupManager.FindActivePopup()!;
        // The handle is thrown away, so only closing the popup can end this block.
        _ = InputBlocker.Block(popup);
        _game.RunFor(1);
        Assert.True(Pointer.IsBlocked);
        popup.OnCloseClicked();
        Assert.False(Pointer.IsBlocked);

        // The popup is already closed, so nothing could end a block in its name. Such a block must
        // not begin.
        _ = InputBlocker.Block(popup);
        Assert.False(Pointer.IsBlocked);
    }

    [Fact]
    public void AChangeOfScreenEndsEveryInputBlock()
    {
        _ = InputBlocker.Block();
        BoardSceneController.Instance!.ScreenNavigator.OpenMetaScreen();
        _game.RunUntil(() => !CurrentGame.IsBoardShown);
        // The change of screen has a block of its own, which ends soon.
        _game.RunFor(2);
        Assert.False(Pointer.IsBlocked);
    }

    [Fact]
    public void APopupThatOpensDuringAChangeOfScreenDoesNotUnblockTheInput()
    {
        BoardSceneController.Instance!.ScreenNavigator.OpenMetaScreen();
        PopupManager.Open<NoticePopup>(popup => popup.Initialize("key_ok", "key_ok", "notice"), isAutomatic: true);
        var popup = PopupManager.FindActivePopup()!;
        _game.RunUntil(() => !popup.IsAlive() || !popup.IsOpening);
        // The popup has finished opening, which ends its own hold on the input, but the change of
        // screen must still keep its block.
        Assert.True(Pointer.IsBlocked);

        _game.RunUntil(() => !CurrentGame.IsBoardShown && !Pointer.IsBlocked);
    }
}
