namespace RibbonRoom;

// What the player is told of her save: once when it cannot be written as she closes the game, once when it was damaged, or a newer
// version has written it.
public sealed partial class MasterController
{
    private static bool IsTutorialInProgress => ActiveTutorialStepConfig != null || TutorialController.IsInputBlocked;

    bool IAppListener.CanClose()
    {
        var isAlreadyWarned = CurrentGame.Session.FlushCountAtSaveWarning == Store.FlushCount;
        if (isAlreadyWarned || !IsMainSceneStarted)
            return true;
        var isSaved = SaveToDiskNow();
        if (isSaved || !PopupManager.PopupService.HasPopupScreens)
            return true;
        CurrentGame.Session.FlushCountAtSaveWarning = Store.FlushCount;
        PopupManager.Open<QuitPopup>();
        return false;
    }

    /// <summary>At the first moment at which nothing else speaks to her.</summary>
    private async Task ShowSaveWarningWhenIdle()
    {
        var session = CurrentGame.Session;
        if (!session.IsRecoveredSaveWarningDue && !session.IsNewerSaveWarningDue)
            return;
        await Async.WaitUntil(() => IsMainSceneStarted && PlayerActivity.IsIdleWithoutPopup && !IsTutorialInProgress, DestroyToken);
        bool isRescued = session.IsRecoveredSaveWarningDue;
        session.IsRecoveredSaveWarningDue = session.IsNewerSaveWarningDue = false;
        if (isRescued)
            PopupManager.Open<RecoveredSavePopup>(popup => popup.Initialize(IsFirstSession), isAutomatic: true);
        else
            PopupManager.Open<NoticePopup>(
                popup => popup.Initialize("key_newer_save_title", "key_newer_save_desc", "newer_save"),
                isAutomatic: true
            );
    }

    /// <summary>The next save drops what only a newer version of the game knows: for that one, the record is kept as it is.</summary>
    private void CheckSaveVersion(BoardEntity boardEntity)
    {
        if (boardEntity.LastSaveVersion == App.Version)
            return;
        // Another version draws her friends in its own way.
        AvatarPortraitController.DeletePortraits();
        var isFromNewerVersion = GeneralUtils.CompareAppVersions(boardEntity.LastSaveVersion, App.Version) > 0;
        if (!isFromNewerVersion || JsonUtils.CanReadAllValues<BoardEntity>(MainBoardLabel))
            return;
        LogManager.LogWarningAlways($"Version {boardEntity.LastSaveVersion} has written the record, and this one does not know all of it");
        Store.BackUpFiles();
        CurrentGame.Session.IsNewerSaveWarningDue = true;
    }
}
