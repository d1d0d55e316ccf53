using System.Security.Cryptography;

namespace ConfigSdk;

/// <summary>The SDK's access to the key-value store and to its cache file. Failures are logged, never raised.</summary>
public static class ConfigStore
{
    public const string AllConfigEncryptFileName = "all_config_data.txt";

    public static void SetString(string key, string val)
    {
        Store.SetString(key, val);
        // The start-up saves often and must not wait for the disk.
        DataSaveWrapper.SavePrefsInBackground().Forget();
    }

    /// <summary>The record under a key; null when there is none or it cannot be read.</summary>
    public static T? GetJson<T>(string key)
    {
        try
        {
            return Store.GetString(key) is var text && string.IsNullOrWhiteSpace(text)
                ? default
                : ConfigJson.Convert<T>(ConfigJson.Parse(text));
        }
        catch (Exception failure) when (ConfigJson.IsMalformed(failure))
        {
            ConfigLogger.LogWarningToAll($"The entry {key} cannot be read: {failure.Message}");
            return default;
        }
    }

    public static void SetJson(string key, object value) => Store.SetString(key, JsonConvert.SerializeObject(value));

    /// <summary>A missing, empty or damaged file is no failure: it answers success without a text.</summary>
    public static async Task<(bool Succeeded, string? Text)> LoadDataFromLocalFileAsync(string path)
    {
        try
        {
            return (true, await BackgroundJobs.Run(() => DataFiles.ReadText(path) is { Length: > 0 } text ? AesEncryption.Decrypt(text) : null));
        }
        catch (Exception failure) when (failure is FormatException or CryptographicException)
        {
            ConfigLogger.LogWarningToAll($"{path} is damaged: {failure.Message}");
            return (true, null);
        }
        catch (Exception failure)
        {
            ConfigLogger.Report(ConfigError.LoadDataFromLocalFileAsync, $"LoadDataFromLocalFile path: {path} READ FAIL: ", failure);
            return (false, null);
        }
    }

    public static async Task<bool> SaveDataToLocalFileAsync(string path, string saveFile)
    {
        try
        {
            await BackgroundJobs.Run(() => DataFiles.WriteText(path, AesEncryption.Encrypt(saveFile)));
            ConfigLogger.Log("success save all config local file");
            return true;
        }
        catch (Exception failure)
        {
            ConfigLogger.Report(ConfigError.SaveDataToLocalFileAsync, $"SaveDataToLocalFile path: {path} WRITE FAIL: ", failure);
            return false;
        }
    }

    public static void RemoveFeaturesFile() =>
        DataFiles.Try($"{AllConfigEncryptFileName} cannot be deleted", () => DataFiles.Delete(AllConfigEncryptFileName));
}
