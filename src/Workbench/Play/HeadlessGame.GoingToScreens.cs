/*
 * Steers the game to the home screen or main board by polling: each round checks whether the game
 * has settled there, otherwise makes at most one kind of move, then lets the game run for half a
 * second. Tutorials are handled before popups, and popups before navigation. When Escape has no
 * effect, TutorialAutoPlayer takes over.
 */
namespace Workbench;

public partial class HeadlessGame
{
    private const float MaxSecondsToReachScreen = 120,
        SecondsBetweenMoves = 0.5f;
    /// <summary>
    /// The checks must succeed in a row, half a second apart, because another popup may open
    /// shortly after the last one closed. One busy check resets the count to 0.
    /// </summary>
    private const int IdleChecksUntilDone = 4;

    /// <summary>Goes to the home screen, and closes popups and tutorials until no more of them open.</summary>
    public void GoHomeAndClosePopups() => GoToScreenAndClosePopups("home");

    /// <summary>Goes to the main board, and closes popups and tutorials until no more of them open.</summary>
    public void GoToBoardAndClosePopups() => GoToScreenAndClosePopups("board");

    private void GoToScreenAndClosePopups(string screenName)
    {
        var endTime = PlayedSeconds + MaxSecondsToReachScreen;
        var idleChecks = 0;
        while (idleChecks < IdleChecksUntilDone)
        {
            if (PlayedSeconds > endTime)
                throw new HeadlessGameException(
                    $"The screen '{screenName}' was not reached within {MaxSecondsToReachScreen} s.\n{DescribeGameState()}"
                );
            var isIdle = IsOnScreen(screenName) && ScreenIdleCheck.IsGameIdle && Tutorials.ActiveStep == null;
            idleChecks = isIdle ? idleChecks + 1 : 0;
            // While input is blocked, the round only waits; the time limit still counts.
            if (!isIdle && AcceptsInput && !Tutorials.IsInputBlocked)
                ClosePopupOrLeaveScreen(screenName);
            RunFor(SecondsBetweenMoves);
        }
    }

    /// <summary>
    /// An event board also has the screen name "board", so the main board additionally needs a null
    /// EventEntity. From an event board, the way therefore leads through HomeButton and then
    /// PlayButton.
    /// </summary>
    private bool IsOnScreen(string screenName) => ScreenName == screenName && (screenName == "home" || Board.EventEntity == null);

    private void ClosePopupOrLeaveScreen(string destination)
    {
        if (Tutorials.ActiveStep != null)
            CloseOrFollowTutorialStep();
        else if (PopupName != "none")
            CloseCurrentPopup();
        else if (!ScreenIdleCheck.IsScreenIdle)
            PressKey(Key.Escape); // Leaves a makeover or a visit.
        else if (!IsOnScreen(destination) && FindVisibleNode(ScreenName == "board" ? "HomeButton" : "PlayButton") is { } button)
            Tap(Camera.WorldToScreen(button.WorldRect.Center));
    }

    private void CloseOrFollowTutorialStep()
    {
        var step = Tutorials.ActiveStep;
        PressKey(Key.Escape);
        RunFor(SecondsBetweenMoves);
        // The player can't close the steps of the intro.
        if (Tutorials.ActiveStep == step)
            new TutorialAutoPlayer(this).TryFollowHint();
    }

    /// <summary>
    /// Only a popup that is still the same instance on top gets the second attempt; a newly opened
    /// one is left to the next round.
    /// </summary>
    private void CloseCurrentPopup()
    {
        var popup = PopupManager.FindPopupInTopLayer<BasePopup>();
        CloseTopPopup();
        RunFor(SecondsBetweenMoves);
        if (popup != null && PopupManager.FindPopupInTopLayer<BasePopup>() == popup && AcceptsInput)
            new TutorialAutoPlayer(this).TryClosePopup(popup);
    }
}
