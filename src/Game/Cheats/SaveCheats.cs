using Newtonsoft.Json.Linq;

namespace RibbonRoom;

/// <summary>The stored player as a whole: printed, exchanged or deleted.</summary>
public static class SaveCheats
{
    public const string TestPlayerFile = "players/remote_board.txt";

    [Cheat("Logs the player's record as packed text")]
    public static void PrintRecord() => LogManager.LogDebugPanelMessage("Board Entity: " + CompressSave(CurrentGame.Player!));

    internal static string CompressSave(BoardEntity save) => JsonUtils.Compress(JsonUtils.SerializeWithRetries(save));

    /// <summary>She comes with the game, and is made by <c>./dev test-player</c>.</summary>
    internal static BoardEntity ReadTestPlayer() =>
        DecompressSave(JsonUtils.LoadTextFile(TestPlayerFile) ?? throw new CheatRefusedException("There is no test player"));

    internal static BoardEntity ReadRemotePlayer() =>
        RemoteFeatures.RemoteBoard.Value is { Value: { Length: > 0 } text }
            ? DecompressSave(text)
            : throw new CheatRefusedException("Empty Vesk Remote Board data");

    /// <summary>
    /// Goes on as another player. The server forgets the present one first, so that it cannot bring her back; until the game is opened
    /// anew, nothing is sent to it.
    /// </summary>
    /// <exception cref="CheatRefusedException">The record could not be played.</exception>
    internal static void ReplacePlayer(BoardEntity save)
    {
        // As at loading, and before anything is deleted.
        if (!SaveRepair.HasAllParts(save))
            throw new CheatRefusedException("failed to save dp board: the record is not whole");
        DeleteAccountAndReplaceSave(save).FireAndForget();
    }

    [Cheat("Deletes all that is stored on this machine, and begins as a new player")]
    public static void ClearStore()
    {
        SaveWorker.Instance?.IsLocked = true;
        DataSaveWrapper.DeleteAll();
        MasterController.Instance.RestartApp();
    }

    /// <summary>The account goes first: a new start would ask the server for the old player.</summary>
    internal static async Task DeleteAccountAndLocalData()
    {
        await TryDeleteAccountOnServer();
        ClearStore();
    }

    internal static async Task DeleteAccount()
    {
        await TryDeleteAccountOnServer();
        if (MasterController.Instance.AccountController.IsRestartDue)
            MasterController.Instance.RestartApp();
    }

    /// <summary>Has the server forget the player; answers whether it did.</summary>
    private static async Task<bool> TryDeleteAccountOnServer()
    {
        if (MasterApiController.IsAccountDeleted)
            return true;
        if (!MasterApiController.IsConnected)
        {
            LogManager.LogDebugPanelWarning("No Internet");
            return false;
        }
        var isDeleted = await MasterController.Instance.AccountController.DeleteAccount();
        if (!isDeleted)
            LogManager.LogDebugPanelWarning("Delete Account Failed");
        return isDeleted;
    }

    [Cheat("Lets the configuration's rules see another install version, such as 2.9.1")]
    public static void ChangeInstallVersion(string version)
    {
        if (!Version.TryParse(version, out _))
            throw new CheatRefusedException($"'{version}' is no version");
        // The next start asks the player's record first.
        CurrentGame.Player?.InstallVersion = version;
        ConfigClient.AnalyticsEntity?.FirstAppOpenVersion = version;
        UserAttributes.SetAttribute(UserAttributes.INSTALL_VERSION, new JValue(UserAttributes.ConvertVersionToInt(version)));
        EventBusRaiser.SaveBoard();
        ConfigClient.SaveAnalyticsEntity();
    }

    [Cheat("Deletes the configuration that was fetched last")]
    public static void DeleteFetchedConfiguration()
    {
        if (!DataFiles.Exists(ConfigStore.CacheFileName))
            return;
        ConfigStore.DeleteCacheFile();
        LogManager.Log("File deleted: " + ConfigStore.CacheFileName);
    }

    private static async Task DeleteAccountAndReplaceSave(BoardEntity save)
    {
        if (!await TryDeleteAccountOnServer())
        {
            LogManager.LogDebugPanelWarning("failed to save dp board");
            if (MasterController.Instance.AccountController.IsRestartDue)
                MasterController.Instance.RestartApp();
            return;
        }
        save.LastSaveTimestamp = $"{DateUtils.GetCurrentMilliseconds()}";
        // Under the lock the old screen can no longer write the old player over the new one.
        JsonUtils.ReplaceSaveAndFlush(MasterController.MainBoardLabel, JsonUtils.SerializeWithRetries(save), lockSave: true);
        MasterController.Instance.RestartApp();
    }

    private static BoardEntity DecompressSave(string text)
    {
        try
        {
            return JsonUtils.Deserialize<BoardEntity>(JsonUtils.Decompress(text.Trim()))
                ?? throw new CheatRefusedException("The record cannot be read");
        }
        catch (Exception failure) when (failure is FormatException or InvalidDataException or JsonException)
        {
            throw new CheatRefusedException($"The record cannot be read: {failure.Message}");
        }
    }
}
