namespace RibbonRoom;

// Restarts the game when the player comes back after hours. Desktop games often stay open, and what is requested only at a start would
// become outdated.
public sealed partial class MasterController
{
    /// <summary>Longer than a break during the day, and shorter than a night.</summary>
    private const double IdleSecondsBeforeRestart = 4 * 3600;

    private bool _isRestarting;

    /// <summary>True if a restart would interrupt an ad clip, a purchase or text input.</summary>
    private bool WouldRestartInterruptPlayer => IsAdOpen || PopupManager.IsPopupActive<ShopLoadingPopup>() || Keyboard.IsTextInputActive;

    bool IAppListener.CanContinueGame()
    {
        if (Pointer.IdleSeconds < IdleSecondsBeforeRestart || !IsMainSceneStarted || WouldRestartInterruptPlayer)
            return true;
        // If the disk is full or a backup locks the files, a restarted game could not read the save that the running game still has in
        // memory.
        var isSaved = SaveToDiskNow();
        if (!isSaved || !PlayerDataFiles.CanReadAllFiles)
            return true;
        LogManager.LogAlways("The player is back after hours");
        _isRestarting = true;
        var isBoard = CurrentGame.IsBoardShown && BoardController is { IsEventBoard: false };
        RestartState.SaveLastScreenPicture(SplashScreen.Node, isBoard, isSameSession: false);
        return false;
    }
}
