using System.Globalization;

namespace RibbonRoom;

/// <summary>The player's save in memory and on this computer.</summary>
public sealed class SaveStore
{
    /// <summary>Null until it is loaded, and for a new player until the game is initialized.</summary>
    public PlayerSave? PlayerSave { get; private set; }

    public void SetPlayerSave(PlayerSave? playerSave)
    {
        PlayerSave = playerSave;
        CurrentGame.Player = playerSave;
        if (playerSave == null)
            return;
        playerSave.LastSaveVersion = App.Version;
        CurrentGame.ItemChains.SetPlayerSave(playerSave);
        AdsAndAnalyticsController.Instance?.AttributionController.CopyAttributionToPlayerSave();
    }

    /// <summary>
    /// Queues the save for writing to disk. Does nothing until the board is built: if no board can be built from the loaded save, the game
    /// needs the older copies on disk, which would be overwritten.
    /// </summary>
    public void SavePlayerData()
    {
        if (PlayerSave is { IsInitialized: true } save)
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
        if (PlayerSave is { IsInitialized: true } save)
            QueuedSaveWriter.Instance?.QueueSave(SaveKeys.Player, save);
        ConfigClient.WriteInstallationSave();
        return QueuedSaveWriter.Instance?.SaveAllNow() == true;
    }

    public void Load(BoardData mainBoard)
    {
        var repair = new DamagedSaveRepair(mainBoard);
        var save = StoredSaves.LoadSave(SaveKeys.Player, repair, out var loadedCopy);
        if (IsLoadedCopyOlderOrIncomplete(loadedCopy, save))
            CurrentGame.ProgramSession.ShouldWarnAboutRecoveredSave = true;
        if (save != null)
        {
            repair.RepairSave(save);
            PrepareSaveFromOtherVersion(save);
        }
        SetPlayerSave(save);
    }

    private static bool IsLoadedCopyOlderOrIncomplete(LoadedSaveCopyKind loadedCopy, PlayerSave? save) =>
        loadedCopy switch
        {
            LoadedSaveCopyKind.Older or LoadedSaveCopyKind.Partial => true,
            LoadedSaveCopyKind.NewestWithMissingValues => !DamagedSaveRepair.HasAllRequiredSaveParts(save),
            _ => false,
        };

    /// <summary>Creates the save in memory. It is written to the disk as soon as the first board is built.</summary>
    public void CreateSaveOfNewPlayer(BoardData mainBoard)
    {
        var playerSave = new PlayerSave(mainBoard);
        SetPlayerSave(playerSave);
        if (Installation.IsTester())
            playerSave.GetTesterCountersEntity().StartSessionCounters();
    }

    private static void PrepareSaveFromOtherVersion(PlayerSave playerSave)
    {
        if (playerSave.LastSaveVersion == App.Version)
            return;
        // Deletes the stored portraits of the player, because this version may draw the characters differently from the version that drew
        // the portraits.
        AvatarPortraitController.DeletePortraitFiles();
        var isFromNewerVersion = GeneralUtils.CompareAppVersions(playerSave.LastSaveVersion, App.Version) > 0;
        if (isFromNewerVersion && !StoredSaves.CanReadAllSavedValues<PlayerSave>(SaveKeys.Player))
            BackUpSaveOfNewerVersion(playerSave);
    }

    /// <summary>Backs up a save from a newer version, because the next save drops the values that only the newer version knows.</summary>
    private static void BackUpSaveOfNewerVersion(PlayerSave playerSave)
    {
        LogManager.LogWarningAlways($"Version {playerSave.LastSaveVersion} wrote the save, and this version cannot read all of it");
        KeyValueStore.BackUpFiles();
        CurrentGame.ProgramSession.ShouldWarnAboutSaveOfNewerVersion = true;
    }

    /// <summary>Returns when the save was written last, or 0 if this is not known.</summary>
    public static long GetLastSaveTime(PlayerSave playerSave) =>
        long.TryParse(playerSave.LastSaveTimestamp, CultureInfo.InvariantCulture, out var time) ? time : 0;
}
