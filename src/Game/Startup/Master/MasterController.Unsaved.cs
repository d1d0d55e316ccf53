namespace RibbonRoom;

// What the player is told of her save: once when it cannot be written as she closes the game, once when it was damaged, or a newer
// version has written it.
public sealed partial class MasterController
{
    private static bool IsTaught => ActiveTutorialStepConfig != null || TutorialController.IsHolding;

    bool IAppListener.MayClose()
    {
        if (
            CurrentGame.Session.FlushesAtWarning == Store.FlushCount
            || !IsMainSceneStarted
            || FinishSaving()
            || !PopupManager.Service.HasPopupScreen
        )
            return true;
        CurrentGame.Session.FlushesAtWarning = Store.FlushCount;
        PopupManager.Open<QuitPopup>();
        return false;
    }

    /// <summary>At the first moment at which nothing else speaks to her.</summary>
    private async Task TellOfRescuedSave()
    {
        var session = CurrentGame.Session;
        if (!session.IsSaveRescued && !session.IsSaveNewer)
            return;
        await Async.Until(() => IsMainSceneStarted && PlayerActivity.IsFree && !IsTaught, Life);
        bool isRescued = session.IsSaveRescued;
        session.IsSaveRescued = session.IsSaveNewer = false;
        if (isRescued)
            PopupManager.Open<RescuedSavePopup>(popup => popup.Initialize(IsFirstSession), byItself: true);
        else
            PopupManager.Open<NoticePopup>(
                popup => popup.Initialize("key_newer_save_title", "key_newer_save_desc", "newer_save"),
                byItself: true
            );
    }

    /// <summary>The next save drops what only a newer version of the game knows: for that one, the record is kept as it is.</summary>
    private void LookAtVersionOf(BoardEntity record)
    {
        if (record.LastSaveVersion == App.Version)
            return;
        // Another version draws her friends in its own way.
        AvatarPortraitController.DeletePortraits();
        if (
            GeneralUtils.CompareAppVersions(record.LastSaveVersion, App.Version) <= 0
            || JsonUtils.KnowsAllOf<BoardEntity>(KeyDefaultBoardLabel)
        )
            return;
        LogManager.LogWarningToAll($"Version {record.LastSaveVersion} has written the record, and this one does not know all of it");
        Store.KeepAside();
        CurrentGame.Session.IsSaveNewer = true;
    }
}
