namespace RibbonRoom;

// Nobody ends a desktop game, and what is asked once at a start would grow old in one that stays open. So a return after hours is a start.
public sealed partial class MasterController
{
    /// <summary>Longer than a pause in the day, and shorter than a night.</summary>
    private const double RestartAfterIdleSeconds = 4 * 3600;

    private bool _isRestarting;

    /// <summary>What a new start would take from her: a clip, a purchase, or what she has half typed.</summary>
    private bool IsPlayerOccupied => IsAdOpen || PopupManager.IsPopupActive<ShopLoadingPopup>() || Keyboard.IsTextInputActive;

    bool IAppListener.CanContinue()
    {
        if (Pointer.IdleSeconds < RestartAfterIdleSeconds || !IsMainSceneStarted || IsPlayerOccupied)
            return true;
        // Where the disk is full, or a backup holds the files, this game still has what the next one could not read.
        var isSaved = SaveToDiskNow();
        if (!isSaved || !DataFiles.CanReadAllFiles)
            return true;
        LogManager.LogAlways("The player is back after hours");
        _isRestarting = true;
        var isBoard = CurrentGame.IsBoardShown && BoardController is { IsEventBoard: false };
        RestartState.SetLastScreen(SplashScreen.Node, isBoard, isSameSession: false);
        return false;
    }
}
