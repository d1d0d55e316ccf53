using Newtonsoft.Json.Linq;

namespace RibbonRoom;

/// <summary>The stored player as a whole: printed, exchanged or deleted.</summary>
public static class SaveCheats
{
    public const string TestPlayerFile = "players/remote_board.txt";

    [Cheat("Logs the player's record as packed text")]
    public static void PrintRecord() => LogManager.LogPanel("Board Entity: " + Pack(CurrentGame.Player!));

    internal static string Pack(BoardEntity record) => JsonUtils.Compress(JsonUtils.ForceSerializeToJson(record));

    /// <summary>She comes with the game, and is made by <c>./dev test-player</c>.</summary>
    internal static BoardEntity ReadTestPlayer() =>
        Unpack(JsonUtils.LoadTxtFile(TestPlayerFile) ?? throw new CheatRefusedException("There is no test player"));

    internal static BoardEntity ReadRemotePlayer() =>
        RemoteFeatures.RemoteBoard.Value is { Value: { Length: > 0 } text }
            ? Unpack(text)
            : throw new CheatRefusedException("Empty Vesk Remote Board data");

    /// <summary>
    /// Goes on as another player. The server forgets the present one first, so that it cannot bring her back; until the game is opened
    /// anew, nothing is sent to it.
    /// </summary>
    /// <exception cref="CheatRefusedException">The record could not be played.</exception>
    internal static void Install(BoardEntity record)
    {
        // As at loading, and before anything is deleted.
        if (!SaveRepair.HasAllParts(record))
            throw new CheatRefusedException("failed to save dp board: the record is not whole");
        Exchange(record).Forget();
    }

    [Cheat("Deletes all that is stored on this machine, and begins as a new player")]
    public static void ClearStore()
    {
        SaveWorker.Instance?.IsLocked = true;
        DataSaveWrapper.DeleteAll();
        MasterController.Instance.RestartApp();
    }

    /// <summary>The account goes first: a new start would ask the server for the old player.</summary>
    internal static async Task DeleteEverything()
    {
        await TryForgetPlayer();
        ClearStore();
    }

    internal static async Task DeleteAccount()
    {
        await TryForgetPlayer();
        if (MasterController.Instance.AccountController.IsRestartDue)
            MasterController.Instance.RestartApp();
    }

    /// <summary>Has the server forget the player; answers whether it did.</summary>
    private static async Task<bool> TryForgetPlayer()
    {
        if (!MasterApiController.IsConnected && !MasterApiController.IsForgotten)
        {
            LogManager.LogPanelWarning("No Internet");
            return false;
        }
        if (MasterApiController.IsForgotten || await MasterController.Instance.AccountController.DeleteAccount())
            return true;
        LogManager.LogPanelWarning("Delete Account Failed");
        return false;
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
        if (!DataFiles.Exists(ConfigStore.AllConfigEncryptFileName))
            return;
        ConfigStore.RemoveFeaturesFile();
        LogManager.Log("File deleted: " + ConfigStore.AllConfigEncryptFileName);
    }

    private static async Task Exchange(BoardEntity record)
    {
        if (!await TryForgetPlayer())
        {
            LogManager.LogPanelWarning("failed to save dp board");
            if (MasterController.Instance.AccountController.IsRestartDue)
                MasterController.Instance.RestartApp();
            return;
        }
        record.LastSaveTimestamp = $"{DateUtils.CurrentMillisecond()}";
        // Under the lock the old screen can no longer write the old player over the new one.
        JsonUtils.SaveStringAndForceLocalPrefsToWrite(
            MasterController.KeyDefaultBoardLabel,
            JsonUtils.ForceSerializeToJson(record),
            lockSave: true
        );
        MasterController.Instance.RestartApp();
    }

    private static BoardEntity Unpack(string text)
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
