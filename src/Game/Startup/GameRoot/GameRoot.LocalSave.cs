using System.Globalization;

namespace RibbonRoom;

// Loads and writes the save on this computer.
public sealed partial class GameRoot
{
    public void SetPlayerSave(PlayerSave? playerSave)
    {
        _playerSave = playerSave;
        CurrentGame.Player = playerSave;
        if (playerSave == null)
            return;
        playerSave.LastSaveVersion = App.Version;
        FeatureManager.ItemChainManager.SetPlayerSave(playerSave);
        AdsAndAnalyticsController.Instance?.AttributionController.CopyAttributionToPlayerSave();
    }

    /// <summary>
    /// Queues the save for writing to disk. Does nothing until the board is built: if no board can be built from the loaded save, the game
    /// needs the older copies on disk, which would be overwritten.
    /// </summary>
    public void SavePlayerData()
    {
        if (_playerSave is { IsInitialized: true } save)
            QueueSaveToDisk(save);
    }

    /// <summary>Stores the times from which the game calculates at its next start how long the player was away.</summary>
    public void SaveLastPlayedTimeOfBoard(BoardController board)
    {
        // While saving is disabled, the files already contain another save. Its times must not be overwritten.
        if (board.PlayerSave is not { IsInitialized: true } || QueuedSaveWriter.Instance is not { IsSavingDisabled: false })
            return;
        var now = DateUtils.GetCurrentUnixMilliseconds();
        KeyValueStore.SetInt(LastSessionTimes.LastKnownGameTimeKey, now);
        KeyValueStore.SetInt(LastSessionTimes.LastSessionDurationKey, (long)CurrentGame.ProgramSession.DurationMilliseconds);
        KeyValueStore.SetInt(LastSessionTimes.GetLastKnownBoardTimeKey(board.BoardData.Label), now);
    }

    public void QueueSaveToDisk(PlayerSave playerSave)
    {
        playerSave.LastSaveTimestamp = DateUtils.GetCurrentUnixMilliseconds().ToString(CultureInfo.InvariantCulture);
        QueuedSaveWriter.Instance?.QueueSave(SaveKeys.Player, playerSave);
    }

    /// <summary>
    /// Writes the save to disk immediately, including changes that were not queued for saving yet. Returns true on success.
    /// </summary>
    public bool SaveToDiskNow()
    {
        if (_playerSave is { IsInitialized: true } save)
            QueuedSaveWriter.Instance?.QueueSave(SaveKeys.Player, save);
        ConfigClient.WriteAnalyticsSaveData();
        return QueuedSaveWriter.Instance?.SaveAllNow() == true;
    }

    private void LoadSave()
    {
        var repair = new SaveRepair(MainBoardData);
        var save = JsonUtils.LoadSave(SaveKeys.Player, repair, out var loadedCopy);
        if (IsLoadedCopyOlderOrIncomplete(loadedCopy, save))
            CurrentGame.ProgramSession.ShouldWarnAboutRecoveredSave = true;
        if (save != null)
        {
            repair.RepairSave(save);
            PrepareSaveFromOtherVersion(save);
        }
        SetPlayerSave(save);
        AdjustLoadedSaveToClock();
        ContentDownloader.Initialize(save);
    }

    private static bool IsLoadedCopyOlderOrIncomplete(LoadedSaveCopyKind loadedCopy, PlayerSave? save) =>
        loadedCopy switch
        {
            LoadedSaveCopyKind.Older or LoadedSaveCopyKind.Partial => true,
            LoadedSaveCopyKind.NewestWithMissingValues => !SaveRepair.HasAllRequiredSaveParts(save),
            _ => false,
        };

    /// <summary>Call this before the features start, because they need the save.</summary>
    public void SetPlayerSaveIfMissing(PlayerSave playerSave)
    {
        if (_playerSave != null)
            return;
        SetPlayerSave(playerSave);
        if (Installation.IsTester())
            playerSave.GetTesterCountersEntity().StartSessionCounters();
    }
}
