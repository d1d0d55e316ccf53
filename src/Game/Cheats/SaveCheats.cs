using Newtonsoft.Json.Linq;

namespace RibbonRoom;

/// <summary>Prints, replaces or deletes the whole save.</summary>
public static class SaveCheats
{
    public const string TestPlayerSavePath = "players/remote_board.txt";

    [Cheat("Logs the player's save as compressed text")]
    public static void PrintRecord() => LogManager.LogDebugPanelMessage("Board Entity: " + CompressSave(CurrentGame.Player!));

    internal static string CompressSave(PlayerSave save) => JsonUtils.Compress(JsonUtils.SerializeWithRetries(save));

    /// <summary>The test player is created by <c>./dev test-player</c>.</summary>
    internal static PlayerSave ReadTestPlayerSave() =>
        DecompressSave(
            JsonUtils.ReadContentFileOrNull(TestPlayerSavePath)
                ?? throw new CheatRefusedException("There is no test player: create one with \"./dev test-player\"")
        );

    internal static PlayerSave ReadPlayerSaveFromRemoteConfig() =>
        RemoteFeatures.ReplacementPlayerSave.Value is { Value: { Length: > 0 } text }
            ? DecompressSave(text)
            : throw new CheatRefusedException("Empty Vesk Remote Board data");

    /// <summary>
    /// Replaces the player's save with another one. The account is deleted first, so that the server cannot restore the old save. Until the
    /// next start, nothing is sent to the server.
    /// </summary>
    /// <exception cref="CheatRefusedException">The save is incomplete.</exception>
    internal static void ReplacePlayerSave(PlayerSave save)
    {
        // An incomplete save must be refused before anything is deleted.
        if (!DamagedSaveRepair.HasAllRequiredSaveParts(save))
            throw new CheatRefusedException("failed to save dp board: the save is incomplete");
        DeleteAccountAndReplaceSave(save).FireAndForget();
    }

    [Cheat("Deletes all data on this machine, and starts as a new player")]
    public static void ClearStore()
    {
        QueuedSaveWriter.Instance?.IsSavingDisabled = true;
        KeyValueStoreWriter.DeleteAllStoredValues();
        GameRoot.Instance.GameRestart.RestartApp();
    }

    /// <summary>Deletes the account before the local data. Otherwise, the next start would restore the old player.</summary>
    internal static async Task DeleteAccountAndLocalData()
    {
        await TryUnlinkAndDeleteAccount();
        ClearStore();
    }

    internal static async Task DeleteAccount()
    {
        await TryUnlinkAndDeleteAccount();
        RestartAppIfAccountWasUnlinked();
    }

    /// <summary>
    /// Deleting an account starts with unlinking it, so the account may be unlinked even if the deletion failed. The game must then
    /// restart.
    /// </summary>
    private static void RestartAppIfAccountWasUnlinked()
    {
        if (GameRoot.Instance.AccountLinkController.IsGameRestartDue)
            GameRoot.Instance.GameRestart.RestartApp();
    }

    /// <summary>Returns false if the deletion failed.</summary>
    private static async Task<bool> TryUnlinkAndDeleteAccount()
    {
        if (BackendClient.IsAccountDeleted)
            return true;
        if (!BackendClient.IsConnected)
        {
            LogManager.LogDebugPanelWarning("No Internet");
            return false;
        }
        var isDeleted = await GameRoot.Instance.AccountLinkController.DeleteAccount();
        if (!isDeleted)
            LogManager.LogDebugPanelWarning("Delete Account Failed");
        return isDeleted;
    }

    [Cheat("Sets the install version that the rules of the configuration see, such as 2.9.1")]
    public static void ChangeInstallVersion(string version)
    {
        if (!Version.TryParse(version, out _))
            throw new CheatRefusedException($"'{version}' is not a version such as 4.9.1");
        // The install version is also changed in the save, because the next start of the game reads it there first.
        CurrentGame.Player?.InstallVersion = version;
        Installation.SavedData?.FirstAppOpenVersion = version;
        UserAttributes.Current.SetAttribute(UserAttributes.INSTALL_VERSION, new JValue(UserAttributes.ConvertVersionToInt(version)));
        EventRaiser.RequestPlayerDataSave();
        ConfigClient.WriteInstallationSave();
    }

    [Cheat("Deletes the configuration that was fetched last")]
    public static void DeleteFetchedConfiguration()
    {
        if (!PlayerDataFiles.Exists(ConfigSdkKeyValueStore.ConfigCacheFileName))
            return;
        ConfigSdkKeyValueStore.DeleteConfigCacheFile();
        LogManager.Log("File deleted: " + ConfigSdkKeyValueStore.ConfigCacheFileName);
    }

    private static async Task DeleteAccountAndReplaceSave(PlayerSave save)
    {
        var isDeleted = await TryUnlinkAndDeleteAccount();
        if (!isDeleted)
        {
            LogManager.LogDebugPanelWarning("failed to save dp board");
            RestartAppIfAccountWasUnlinked();
            return;
        }
        save.LastSaveTimestamp = $"{DateUtils.GetCurrentUnixMilliseconds()}";
        // Further saving is disabled. Otherwise the current screen would save the old player again.
        StoredSaves.ReplaceSaveOnDisk(SaveKeys.Player, JsonUtils.SerializeWithRetries(save), disablesFurtherSaving: true);
        GameRoot.Instance.GameRestart.RestartApp();
    }

    private static PlayerSave DecompressSave(string compressedSave)
    {
        try
        {
            return JsonUtils.Deserialize<PlayerSave>(JsonUtils.Decompress(compressedSave.Trim()))
                ?? throw new CheatRefusedException("The save cannot be read");
        }
        catch (Exception failure) when (failure is FormatException or InvalidDataException or JsonException)
        {
            throw new CheatRefusedException($"The save cannot be read: {failure.Message}");
        }
    }
}
