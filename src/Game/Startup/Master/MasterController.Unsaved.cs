namespace RibbonRoom;

// What the player is told of her save: once when it cannot be written as she closes the game, once when it was damaged, or a newer
// version has written it.
public sealed partial class MasterController
{
    private bool _isSaveRescued,
        _isSaveNewer;
    private int _flushesAtWarning = -1;

    private static bool IsTaught => ActiveTutorialStepConfig != null || TutorialController.IsHolding;

    bool IAppListener.MayClose()
    {
        if (_flushesAtWarning == Store.FlushCount || !IsMainSceneStarted || FinishSaving() || !PopupManager.Service.HasPopupScreen)
            return true;
        _flushesAtWarning = Store.FlushCount;
        PopupManager.Open<QuitPopup>();
        return false;
    }

    /// <summary>At the first moment at which nothing else speaks to her.</summary>
    private async Task TellOfRescuedSave()
    {
        if (!_isSaveRescued && !_isSaveNewer)
            return;
        bool isRescued = _isSaveRescued;
        _isSaveRescued = _isSaveNewer = false;
        await Async.Until(() => IsMainSceneStarted && Moment.IsFree && !IsTaught, Life);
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
        LogManager.LogWarningAll($"Version {record.LastSaveVersion} has written the record, and this one does not know all of it");
        Store.KeepAside();
        _isSaveNewer = true;
    }
}
