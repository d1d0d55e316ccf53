using System.Security.Cryptography;

namespace ConfigSdk;

/// <summary>Gives the SDK access to the key-value store and to its cache file. Errors are logged and never thrown.</summary>
public static class ConfigSdkKeyValueStore
{
    public const string ConfigCacheFileName = "all_config_data.txt";

    public static void SetString(string key, string value)
    {
        KeyValueStore.SetString(key, value);
        // Writes in the background, because values are saved often during the game's start and must not delay it.
        KeyValueStoreWriter.WriteStoreInBackground().FireAndForget();
    }

    /// <summary>Returns the object that is saved under a key, or null if there is none or it cannot be read.</summary>
    public static T? GetJson<T>(string key)
    {
        try
        {
            var text = KeyValueStore.GetString(key);
            return string.IsNullOrWhiteSpace(text) ? default : ConfigJsonConverter.Convert<T>(ConfigJsonConverter.Parse(text));
        }
        catch (Exception failure) when (ConfigJsonConverter.IsMalformedJsonError(failure))
        {
            ConfigLogger.LogWarningAlways($"The entry {key} cannot be read: {failure.Message}");
            return default;
        }
    }

    public static void SetJson(string key, object value) => KeyValueStore.SetString(key, JsonConvert.SerializeObject(value));

    /// <summary>
    /// Loads a text file. The text is null if the file is missing, empty or damaged. WasFileRead is only false if the file could not be
    /// accessed.
    /// </summary>
    public static async Task<(bool WasFileRead, string? Text)> LoadEncryptedFile(string path)
    {
        try
        {
            var text = await BackgroundJobs.Run(() => ReadAndDecrypt(path));
            return (WasFileRead: true, text);
        }
        catch (Exception failure) when (failure is FormatException or CryptographicException)
        {
            ConfigLogger.LogWarningAlways($"{path} is damaged: {failure.Message}");
            return (WasFileRead: true, Text: null);
        }
        catch (Exception failure)
        {
            ConfigLogger.LogAndReportError(
                ConfigError.LoadDataFromLocalFileAsync,
                $"LoadDataFromLocalFile path: {path} READ FAIL: ",
                failure
            );
            return (WasFileRead: false, Text: null);
        }
    }

    private static string? ReadAndDecrypt(string path)
    {
        var encrypted = PlayerDataFiles.ReadText(path);
        return string.IsNullOrEmpty(encrypted) ? null : AesEncryption.Decrypt(encrypted);
    }

    public static async Task<bool> SaveEncryptedFile(string path, string text)
    {
        try
        {
            await BackgroundJobs.Run(() => PlayerDataFiles.WriteText(path, AesEncryption.Encrypt(text)));
            ConfigLogger.Log("success save all config local file");
            return true;
        }
        catch (Exception failure)
        {
            ConfigLogger.LogAndReportError(ConfigError.SaveDataToLocalFileAsync, $"SaveDataToLocalFile path: {path} WRITE FAIL: ", failure);
            return false;
        }
    }

    public static void DeleteConfigCacheFile() =>
        PlayerDataFiles.TryFileActionOrLogError($"{ConfigCacheFileName} cannot be deleted", () =>
            PlayerDataFiles.Delete(ConfigCacheFileName)
        );
}
