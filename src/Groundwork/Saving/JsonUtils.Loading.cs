namespace Groundwork;

// Saved records and simple values in the key-value store.
public static partial class JsonUtils
{
    public const string DeveloperLogs = "zq_developer_logs";
    public const string KeyEditorEntity = "zq_developer_editor_entity";
    public const string DebugCustomInteger = "zq_developer_custom_integer";
    public const string DebugCustomFloat1 = "zq_developer_custom_float_1";
    public const string DebugCustomFloat2 = "zq_developer_custom_float_2";
    public const string DebugLocalDateOffset = "zq_local_date_offset";
    public const string DebugRemoteDateOffset = "zq_remote_date_offset";
    public const string KeyFirstSceneLoadTime = "first_scene_load_time";

    /// <summary>A record's compressed copy lives under this prefix and the record's key.</summary>
    public const string CompressedPrefix = "enc_";

    /// <summary>The saved record: its compressed copy, else that of one flush earlier, else its plain copy, else nothing.</summary>
    /// <param name="key">The key of the plain copy.</param>
    public static T? Load<T>(string key)
        where T : class => MissingValueFiller.FillMissingValues(Load(key, new SaveRecovery<T>(), out _));

    /// <param name="key">The key of the plain copy.</param>
    /// <param name="rescue">What may be made of a damaged copy.</param>
    /// <param name="source">Which copy it was.</param>
    public static T? Load<T>(string key, SaveRecovery<T> rescue, out SaveCopy source)
        where T : class
    {
        var skipped = 0;
        T? ReadRest(string json) => ReadDamagedJson<T>(json, rescue.PartFactory, out skipped);

        source = SaveCopy.Newest;
        var compressedKey = CompressedPrefix + key;
        if (Store.HasKey(compressedKey))
        {
            if (
                TryReadCompressed(key, Store.GetString(compressedKey), Decompress, rescue.IsComplete, DeserializeOrThrow<T>, out var record)
            )
                return record;
            // The next saves overwrite every copy, and a newer version of the game or support may still read this one.
            Store.BackUpFiles();
            source = SaveCopy.Older;
            List<string> copies = [Store.GetString(compressedKey), .. Store.GetOlderValues(compressedKey)];
            foreach (var older in copies.Skip(1))
            {
                if (!TryReadCompressed(key, older, Decompress, rescue.IsComplete, DeserializeOrThrow<T>, out record))
                    continue;
                if (FillMissingValues(copies[0], older, rescue) is { } filled)
                {
                    source = SaveCopy.Incomplete;
                    Store.SetString(compressedKey, Compress(filled));
                    return DeserializeOrThrow<T>(filled);
                }
                // Or the next flush would put the damaged copy in the place of this last good one.
                Store.SetString(compressedKey, older);
                return record;
            }
            foreach (var copy in copies)
            {
                if (!TryReadCompressed(key, copy, DecompressUndamagedStart, rescue.IsUsable, ReadRest, out record))
                    continue;
                source = skipped > 0 || copy != copies[0] ? SaveCopy.Partial : SaveCopy.Incomplete;
                return record;
            }
        }

        return LoadUncompressed(key, rescue, ref source);
    }

    /// <summary>Whether this version of the game would save all that the newest copy holds.</summary>
    public static bool CanReadAllValues<T>(string key)
    {
        try
        {
            var json = Store.HasKey(CompressedPrefix + key) ? Decompress(Store.GetString(CompressedPrefix + key)) : Store.GetString(key);
            JsonConvert.DeserializeObject<T>(
                json,
                new JsonSerializerSettings(Settings) { MissingMemberHandling = MissingMemberHandling.Error }
            );
            return true;
        }
        catch (Exception e) when (e is JsonException or FormatException or InvalidDataException)
        {
            LogManager.LogAlways($"Not all of {key} is known: {e.Message}");
            return false;
        }
    }

    /// <summary>Replaces a record on disk at once. The lock keeps background saves out until the next start.</summary>
    public static void ReplaceSaveAndFlush(string key, string value, bool lockSave)
    {
        ReplaceSave(key, value, lockSave);
        DataSaveWrapper.TryFlushStore(key, forceSave: false);
    }

    /// <summary>The same with the next flush, so that it reaches the disk together with what is set until then.</summary>
    public static void ReplaceSave(string key, string value, bool lockSave)
    {
        if (lockSave)
            SaveWorker.Instance?.IsLocked = true;
        // Loading prefers the compressed copy, so an old one must not outlive the record it was made from.
        Store.Delete(CompressedPrefix + key);
        Store.SetString(key, value);
    }

    /// <summary>The plain copy, where no compressed one is of use.</summary>
    private static T? LoadUncompressed<T>(string key, SaveRecovery<T> rescue, ref SaveCopy source)
        where T : class
    {
        if (!Store.HasKey(key))
            return default;
        var json = Store.GetString(key);
        // A record that was taken away, as when an account is unlinked, and none that is damaged.
        if (json == "" && source == SaveCopy.Newest)
            return default;
        try
        {
            if (DeserializeOrThrow<T>(json) is var plain && rescue.IsComplete(plain))
                return plain;
        }
        catch (Exception e)
        {
            LogManager.LogWarning($"Error while saving {key} \nMessage: {e}");
        }
        try
        {
            var rest = ReadDamagedJson<T>(json, rescue.PartFactory, out int skipped);
            source = skipped > 0 || source != SaveCopy.Newest ? SaveCopy.Partial : SaveCopy.Incomplete;
            return rescue.IsUsable(rest) ? rest : default;
        }
        catch (JsonException)
        {
            source = SaveCopy.Partial;
            return default;
        }
    }
}

/// <summary>Which copy of a record was read.</summary>
public enum SaveCopy
{
    Newest,
    Older,

    /// <summary>Without what could not be read.</summary>
    Partial,

    /// <summary>The newest, in which something is missing; to a newer version of the game every record is like that.</summary>
    Incomplete,
}
