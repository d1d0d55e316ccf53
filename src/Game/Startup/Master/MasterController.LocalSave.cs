using System.Globalization;

namespace RibbonRoom;

// The player's record on this machine.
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
    /// Until its board is built a record may still turn out unplayable, so the copies on the disk stay. The next save takes all along.
    /// </summary>
    public void SaveBoard()
    {
        if (_boardEntity is { IsInitialized: true } record)
            SaveBoardEntity(record);
    }

    /// <summary>Notes that the player was here, so that the next start knows how long she was away from this board.</summary>
    public void SaveLastPlayedTime(BoardController board)
    {
        // Under the lock the stored record is already another one, with times of its own.
        if (board.BoardEntity is not { IsInitialized: true } || SaveWorker.Instance is not { IsLocked: false })
            return;
        var now = DateUtils.GetCurrentMilliseconds();
        Store.SetInt(AbsenceTimes.KeyLastKnownGameTime, now);
        Store.SetInt(AbsenceTimes.KeyLastSessionDuration, (long)CurrentGame.Session.DurationMilliseconds);
        Store.SetInt(AbsenceTimes.GetBoardTimeKey(board.BoardData.Label), now);
    }

    public void SaveBoardEntity(BoardEntity entity)
    {
        entity.LastSaveTimestamp = DateUtils.GetCurrentMilliseconds().ToString(CultureInfo.InvariantCulture);
        SaveWorker.Instance?.QueueSave(MainBoardLabel, entity);
    }

    /// <summary>
    /// Brings the record onto the disk before it returns, also the changes for which nobody has asked for a save. Answers
    /// whether it got there.
    /// </summary>
    public bool SaveToDiskNow()
    {
        if (_boardEntity is { IsInitialized: true } record)
            SaveWorker.Instance?.QueueSave(MainBoardLabel, record);
        ConfigClient.SaveAnalyticsEntity();
        return SaveWorker.Instance?.SaveAllNow() == true;
    }

    private void LoadSave()
    {
        var repair = new SaveRepair(MainBoardData);
        var record = JsonUtils.Load(MainBoardLabel, repair, out var source);
        var isOlderOrPartial = source is SaveCopy.Older or SaveCopy.Partial;
        var isIncomplete = source == SaveCopy.Incomplete && !SaveRepair.HasAllParts(record);
        if (isOlderOrPartial || isIncomplete)
            CurrentGame.Session.IsRecoveredSaveWarningDue = true;
        if (record != null)
        {
            repair.Repair(record);
            CheckSaveVersion(record);
        }
        SetBoardEntity(record);
        AdjustLoadedSaveToClock();
        ContentDownloader.Initialize(record);
    }
}
