/*
 * CanClose tries a last save and returns false after opening a popup, which keeps the game open.
 * ShowSaveWarningWhenIdle waits until the popup would interrupt nothing. Both keep what was
 * already shown in CurrentGame.ProgramSession.
 */
namespace RibbonRoom;

// Warns the player once when the game closes and the save can't be written, and once at the start if the save was damaged or written by a
// newer version.
public sealed partial class GameRoot
{
    private static bool IsTutorialInProgress => ActiveTutorialStepConfig != null || TutorialController.IsInputBlocked;

    bool IAppListener.CanClose()
    {
        // An unchanged flush count means nothing was written since the last warning, so a second
        // attempt closes the game. After a warning at count 7, closing at 7 is allowed, but at 8
        // the save is tried again.
        var isWarnedSinceLastFlush = CurrentGame.ProgramSession.FlushCountAtLastSaveWarning == KeyValueStore.FlushCount;
        if (isWarnedSinceLastFlush || !IsMainSceneStarted)
            return true;
        var isSaved = SaveStore.SaveToDiskNow();
        if (isSaved || !PopupManager.PopupStack.HasPopupContainers)
            return true;
        CurrentGame.ProgramSession.FlushCountAtLastSaveWarning = KeyValueStore.FlushCount;
        PopupManager.Open<QuitPopup>();
        return false;
    }

    private async Task ShowSaveWarningWhenIdle()
    {
        var session = CurrentGame.ProgramSession;
        if (!session.ShouldWarnAboutRecoveredSave && !session.ShouldWarnAboutSaveOfNewerVersion)
            return;
        await Async.WaitUntil(() => IsMainSceneStarted && ScreenIdleCheck.IsScreenIdleWithoutPopup && !IsTutorialInProgress, DestroyToken);
        var isRecovered = session.ShouldWarnAboutRecoveredSave;
        // Clears both flags before a popup opens, so if both were set, only the recovered save is
        // reported.
        session.ShouldWarnAboutRecoveredSave = session.ShouldWarnAboutSaveOfNewerVersion = false;
        if (isRecovered)
            PopupManager.Open<RecoveredSavePopup>(popup => popup.Initialize(IsFirstSession), isAutomatic: true);
        else
            PopupManager.Open<NoticePopup>(
                popup => popup.Initialize("key_newer_save_title", "key_newer_save_desc", "newer_save"),
                isAutomatic: true
            );
    }
}
