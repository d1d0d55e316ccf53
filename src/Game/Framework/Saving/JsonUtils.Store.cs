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
    /// <param name="key">The key of the plain copy.</param>
    /// <param name="isWhole">Tells a copy that is well-formed but useless, which then counts as damaged.</param>
    public static T? Load<T>(string key, Predicate<T?>? isWhole = null)
    {
        var compressedKey = EncryptedPrefix + key;
        if (DataSaveWrapper.HasKey(compressedKey))
        {
            if (TryReadCompressed(key, GetString(compressedKey), isWhole, out var record))
                return record;
            // The next saves overwrite every copy, and a newer version of the game or support may still read this one.
            Store.KeepAside();
            foreach (var older in Store.GetOlderValues(compressedKey))
            {
                if (!TryReadCompressed(key, older, isWhole, out record))
                    continue;
                // Or the next flush would put the damaged copy in the place of this last good one.
                SaveString(compressedKey, older, false);
                return record;
            }
        }

        try
        {
            return DataSaveWrapper.HasKey(key) && Read<T>(GetString(key)) is var plain && isWhole?.Invoke(plain) != false ? plain : default;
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
        if (lockSave)
            SetAsyncSaveLocked(true);
        // Loading prefers the compressed copy, so an old one must not outlive the record it was made from.
        DeleteKey(EncryptedPrefix + key);
        SaveString(key, value, true);
    }

    private static bool TryReadCompressed<T>(string key, string compressed, Predicate<T?>? isWhole, out T? record)
    {
        try
        {
            var json = GzipDecompress(compressed);
            record = json.Length > 0 ? Read<T>(json) : throw new InvalidDataException("It is empty.");
            return isWhole?.Invoke(record) != false ? true : throw new InvalidDataException("It is incomplete.");
        }
        catch (Exception e)
        {
            LogManager.LogWarningAll($"A compressed copy of {key} is damaged, falling back to an older one: {e.Message}");
            record = default;
            return false;
        }
    }
}
