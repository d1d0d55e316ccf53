using System.Globalization;

namespace RibbonRoom;

// Loads and writes the save on this computer.
public sealed partial class MasterController
{
    public void SetBoardEntity(BoardEntity? entity)
    {
        _boardEntity = entity;
        if (entity == null)
            return;
        entity.LastSaveVersion = App.Version;
        MasterFeatureHandler.ItemChainManager.SetBoardEntity(entity);
        SDKController.Instance?.AttributionController.SaveAttributionToPlayer();
    }

    /// <summary>
    /// Saves only once the board is built. Until then, the save may turn out to be unplayable, so the copies on disk must stay. The next
    /// save includes all changes.
    /// </summary>
    public void SaveBoard()
    {
        if (_boardEntity is { IsInitialized: true } save)
            SaveBoardEntity(save);
    }

    /// <summary>Stores when the player was last on this board, so that the next start can calculate how long the player was away.</summary>
    public void SaveLastPlayedTime(BoardController board)
    {
        // While saving is locked, the stored save is already another one, whose times must not be overwritten.
        if (board.BoardEntity is not { IsInitialized: true } || SaveWorker.Instance is not { IsSavingDisabled: false })
            return;
        var now = DateUtils.GetCurrentUnixMilliseconds();
        Store.SetInt(AbsenceTimes.LastKnownGameTimeKey, now);
        Store.SetInt(AbsenceTimes.LastSessionDurationKey, (long)CurrentGame.Session.DurationMilliseconds);
        Store.SetInt(AbsenceTimes.GetBoardTimeKey(board.BoardData.Label), now);
    }

    public void SaveBoardEntity(BoardEntity entity)
    {
        entity.LastSaveTimestamp = DateUtils.GetCurrentUnixMilliseconds().ToString(CultureInfo.InvariantCulture);
        SaveWorker.Instance?.QueueSave(MainBoardLabel, entity);
    }

    /// <summary>
    /// Writes the save to disk before it returns, including changes for which no save was requested. Returns true on success.
    /// </summary>
    public bool SaveToDiskNow()
    {
        if (_boardEntity is { IsInitialized: true } save)
            SaveWorker.Instance?.QueueSave(MainBoardLabel, save);
        ConfigClient.SaveAnalyticsEntity();
        return SaveWorker.Instance?.SaveAllNow() == true;
    }

    private void LoadSave()
    {
        var repair = new SaveRepair(MainBoardData);
        var save = JsonUtils.LoadSave(MainBoardLabel, repair, out var source);
        var isOlderOrPartial = source is SaveCopy.Older or SaveCopy.Partial;
        var hasMissingParts = source == SaveCopy.Incomplete && !SaveRepair.HasAllRequiredParts(save);
        if (isOlderOrPartial || hasMissingParts)
            CurrentGame.Session.IsRecoveredSaveWarningDue = true;
        if (save != null)
        {
            repair.Repair(save);
            CheckSaveVersion(save);
        }
        SetBoardEntity(save);
        AdjustLoadedSaveToClock();
        ContentDownloader.Initialize(save);
    }
}
