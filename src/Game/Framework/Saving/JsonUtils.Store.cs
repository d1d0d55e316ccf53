namespace Tavrel;

// Saved records and simple values in the key-value store.
public static partial class JsonUtils
{
    public const string DpDeveloperLogs = "zq_developer_logs";
    public const string DpLocalDateOffset = "zq_local_date_offset";
    public const string DpRemoteDateOffset = "zq_remote_date_offset";
    public const string KeyFirstSceneLoadTime = "first_scene_load_time";

    /// <summary>A record's compressed copy lives under this prefix and the record's key.</summary>
    public const string EncryptedPrefix = "enc_";

    /// <summary>The saved record: its compressed copy, else that of one flush earlier, else its plain copy, else nothing.</summary>
    public static T? Load<T>(string key)
    {
        var compressedKey = EncryptedPrefix + key;
        if (DataSaveWrapper.HasKey(compressedKey)
            && (TryReadCompressed(key, GetString(compressedKey), out T? record)
                || TryReadCompressed(key, Store.GetLastGood(compressedKey), out record)))
            return record;

        try
        {
            return DataSaveWrapper.HasKey(key) ? Read<T>(GetString(key)) : default;
        }
        catch (Exception e)
        {
            LogManager.LogWarning($"Error while saving {key} \nMessage: {e}");
            return default;
        }
    }

    public static int GetInt(string key) => DataSaveWrapper.GetInt(key);
    public static float GetFloat(string key) => DataSaveWrapper.GetFloat(key);
    public static string GetString(string key) => DataSaveWrapper.GetString(key);
    public static void SaveString(string key, string value, bool writeDisc) => DataSaveWrapper.SetStringAsync(key, value, writeDisc);
    public static void SaveInt(string key, int value, bool writeDisc) => DataSaveWrapper.SetIntAsync(key, value, writeDisc);
    public static void SaveFloat(string key, float value, bool writeDisc) => DataSaveWrapper.SetFloatAsync(key, value, writeDisc);
    public static void DeleteKey(string key) => DataSaveWrapper.DeleteKey(key);

    /// <summary>Replaces a record on disk at once. The lock keeps background saves out until the next start.</summary>
    public static void SaveStringAndForceLocalPrefsToWrite(string key, string value, bool lockSave)
    {
        if (lockSave) SetAsyncSaveLocked(true);
        // Loading prefers the compressed copy, so an old one must not outlive the record it was made from.
        DeleteKey(EncryptedPrefix + key);
        SaveString(key, value, true);
    }

    private static bool TryReadCompressed<T>(string key, string? compressed, out T? record)
    {
        record = default;
        if (compressed == null) return false;
        try
        {
            var json = GzipDecompress(compressed);
            record = json.Length > 0 ? Read<T>(json) : throw new InvalidDataException("It is empty.");
            return true;
        }
        catch (Exception e)
        {
            LogManager.LogWarningAll($"A compressed copy of {key} is damaged, falling back to an older one: {e.Message}");
            return false;
        }
    }
}
