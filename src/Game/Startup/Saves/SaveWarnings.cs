namespace RibbonRoom;

/// <summary>
/// Warns the player once when the game closes and the save can't be written, and once at the start if the save was damaged or written by a
/// newer version.
/// </summary>
public sealed class SaveWarnings(SaveStore saveStore)
{
    private static bool IsTutorialInProgress => Tutorials.ActiveStep != null || Tutorials.IsInputBlocked;

    /// <summary>Saves the game before the program closes. If this fails, returns false and asks the player, but only once.</summary>
    public bool TrySaveOrAskBeforeClosing()
    {
        var isWarnedSinceLastFlush = CurrentGame.ProgramSession.FlushCountAtLastSaveWarning == KeyValueStore.FlushCount;
        if (isWarnedSinceLastFlush)
            return true;
        var isSaved = saveStore.SaveToDiskNow();
        if (isSaved || !PopupManager.PopupStack.HasPopupContainers)
            return true;
        CurrentGame.ProgramSession.FlushCountAtLastSaveWarning = KeyValueStore.FlushCount;
        PopupManager.Open<QuitPopup>();
        return false;
    }

    public static async Task ShowWarningAboutLoadedSaveWhenIdle(bool isFirstSession, CancellationToken destroyToken)
    {
        var session = CurrentGame.ProgramSession;
        if (!session.ShouldWarnAboutRecoveredSave && !session.ShouldWarnAboutSaveOfNewerVersion)
            return;
        await Async.WaitUntil(() => ScreenIdleCheck.IsScreenIdleWithoutPopup && !IsTutorialInProgress, destroyToken);
        var isRecovered = session.ShouldWarnAboutRecoveredSave;
        session.ShouldWarnAboutRecoveredSave = session.ShouldWarnAboutSaveOfNewerVersion = false;
        if (isRecovered)
            PopupManager.Open<RecoveredSavePopup>(popup => popup.Initialize(isFirstSession), isAutomatic: true);
        else
            PopupManager.Open<NoticePopup>(
                popup => popup.Initialize("key_newer_save_title", "key_newer_save_desc", "newer_save"),
                isAutomatic: true
            );
    }
}
