namespace RibbonRoom;

// Restarts the game when the player comes back after several hours. Some data is requested only at the start and would become outdated.
public sealed partial class GameRoot
{
    private const double IdleSecondsBeforeRestart = 4 * 3600;

    private bool _isRestarting;

    private bool WouldRestartInterruptPlayer => IsAdOpen || PopupManager.IsPopupActive<ShopLoadingPopup>() || Keyboard.IsTextInputActive;

    bool IAppListener.CanContinueAfterPlayerAbsence()
    {
        if (Pointer.IdleSeconds < IdleSecondsBeforeRestart || !IsMainSceneStarted || WouldRestartInterruptPlayer)
            return true;
        // Does not restart if the save can't be written or read at the moment, because the restart would then lose the progress that exists
        // only in memory.
        var isSaved = SaveStore.SaveToDiskNow();
        if (!isSaved || !PlayerDataFiles.CanReadAllFiles)
            return true;
        PrepareRestartAfterAbsence();
        return false;
    }

    private void PrepareRestartAfterAbsence()
    {
        LogManager.LogAlways("The player is back after hours");
        _isRestarting = true;
        var isMainBoardShown = CurrentGame.IsBoardShown && BoardController is { IsEventBoard: false };
        RestartTransition.SaveScreenshotBeforeRestart(SplashScreen.Node, isMainBoardShown, continuesProgramSession: false);
    }
}
