namespace Tavrel;

// Saved records and simple values in the key-value store.
public static partial class JsonUtils
{
    public const string DpDeveloperLogs = "zq_developer_logs";
    public const string KeyDPEditorEntity = "zq_developer_editor_entity";
    public const string DpCustomInteger = "zq_developer_custom_integer";
    public const string DpCustomFloat1 = "zq_developer_custom_float_1";
    public const string DpCustomFloat2 = "zq_developer_custom_float_2";
    public const string DpLocalDateOffset = "zq_local_date_offset";
    public const string DpRemoteDateOffset = "zq_remote_date_offset";
    public const string KeyFirstSceneLoadTime = "first_scene_load_time";

    /// <summary>A record's compressed copy lives under this prefix and the record's key.</summary>
    public const string EncryptedPrefix = "enc_";

    /// <summary>The saved record: its compressed copy, else that of one flush earlier, else its plain copy, else nothing.</summary>
    /// <param name="key">The key of the plain copy.</param>
    public static T? Load<T>(string key) => Load<T>(key, _ => true, _ => false, out _);

    /// <param name="key">The key of the plain copy.</param>
    /// <param name="isWhole">Tells a copy that is well-formed but lacks something, which then counts as damaged.</param>
    /// <param name="isOfUse">Tells whether a damaged copy, read without what cannot be read, still beats the very first save.</param>
    /// <param name="source">Which copy it was.</param>
    public static T? Load<T>(string key, Predicate<T?> isWhole, Predicate<T?> isOfUse, out SaveCopy source)
    {
        source = SaveCopy.Newest;
        var compressedKey = EncryptedPrefix + key;
        if (DataSaveWrapper.HasKey(compressedKey))
        {
            if (TryReadCompressed(key, GetString(compressedKey), isWhole, Read<T>, out var record))
                return record;
            // The next saves overwrite every copy, and a newer version of the game or support may still read this one.
            Store.KeepAside();
            source = SaveCopy.Older;
            List<string> copies = [GetString(compressedKey), .. Store.GetOlderValues(compressedKey)];
            foreach (var older in copies.Skip(1))
            {
                if (!TryReadCompressed(key, older, isWhole, Read<T>, out record))
                    continue;
                // Or the next flush would put the damaged copy in the place of this last good one.
                SaveString(compressedKey, older, false);
                return record;
            }
            source = SaveCopy.Partial;
            foreach (var copy in copies)
                if (TryReadCompressed(key, copy, isOfUse, ReadWhatCanBeRead<T>, out record))
                    return record;
        }

        if (!DataSaveWrapper.HasKey(key))
            return default;
        var json = GetString(key);
        try
        {
            if (Read<T>(json) is var plain && isWhole(plain))
                return plain;
        }
        catch (Exception e)
        {
            LogManager.LogWarning($"Error while saving {key} \nMessage: {e}");
        }
        source = SaveCopy.Partial;
        return ReadWhatCanBeRead<T>(json) is var rest && isOfUse(rest) ? rest : default;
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

    private static bool TryReadCompressed<T>(string key, string compressed, Predicate<T?> isGood, Func<string, T?> read, out T? record)
    {
        try
        {
            var json = GzipDecompress(compressed);
            record = json.Length > 0 ? read(json) : throw new InvalidDataException("It is empty.");
            return isGood(record) ? true : throw new InvalidDataException("It is incomplete.");
        }
        catch (Exception e)
        {
            LogManager.LogWarningAll($"A compressed copy of {key} is damaged, falling back to an older one: {e.Message}");
            record = default;
            return false;
        }
    }

    /// <summary>Leaves out each value that cannot be read, and keeps all others.</summary>
    private static T? ReadWhatCanBeRead<T>(string json)
    {
        const int Patience = 1000;
        var skipped = 0;
        var settings = new JsonSerializerSettings(Settings)
        {
            Error = (_, error) =>
            {
                LogManager.LogWarningAll($"Left out: {error.ErrorContext.Path}: {error.ErrorContext.Error.Message}");
                error.ErrorContext.Handled = ++skipped < Patience;
            },
        };
        return JsonConvert.DeserializeObject<T>(json, settings);
    }
}

/// <summary>Which copy of a record was read.</summary>
public enum SaveCopy
{
    Newest,
    Older,
    Partial,
}
