namespace RibbonRoom;

// Restarts the game when the player comes back after several hours. Desktop games often stay open for days, and some data is requested only
// at the start and would become outdated.
public sealed partial class MasterController
{
    /// <summary>
    /// The time without input after which the game restarts. It is longer than a break during the day, and shorter than a night.
    /// </summary>
    private const double IdleSecondsBeforeRestart = 4 * 3600;

    private bool _isRestarting;

    /// <summary>True if a restart would interrupt an ad clip, a purchase or text input.</summary>
    private bool WouldRestartInterruptPlayer => IsAdOpen || PopupManager.IsPopupActive<ShopLoadingPopup>() || Keyboard.IsTextInputActive;

    bool IAppListener.CanContinueGame()
    {
        if (Pointer.IdleSeconds < IdleSecondsBeforeRestart || !IsMainSceneStarted || WouldRestartInterruptPlayer)
            return true;
        // Does not restart if the save can't be written or read at the moment, for example because the disk is full or a backup program
        // locks the files. The restart would then lose the progress that exists only in memory.
        var isSaved = SaveToDiskNow();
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
        RestartState.SaveLastScreenshot(SplashScreen.Node, isMainBoardShown, isSameSession: false);
    }
}
