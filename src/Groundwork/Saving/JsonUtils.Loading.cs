namespace Groundwork;

// Loads and replaces saves in the key-value store.
public static partial class JsonUtils
{
    public const string DeveloperLogsKey = "zq_developer_logs";
    public const string EditorEntityKey = "zq_developer_editor_entity";
    public const string CustomIntegerKey = "zq_developer_custom_integer";
    public const string CustomFloat1Key = "zq_developer_custom_float_1";
    public const string CustomFloat2Key = "zq_developer_custom_float_2";
    public const string LocalDateOffsetKey = "zq_local_date_offset";
    public const string RemoteDateOffsetKey = "zq_remote_date_offset";
    public const string FirstSceneLoadTimeKey = "first_scene_load_time";

    /// <summary>The prefix of the key under which a save's compressed copy is stored.</summary>
    public const string CompressedKeyPrefix = "enc_";

    /// <summary>
    /// Loads a save. Uses the newest compressed copy that is undamaged, or else the uncompressed copy. Returns null if there is none.
    /// </summary>
    /// <param name="key">The key of the uncompressed copy.</param>
    public static T? LoadSave<T>(string key)
        where T : class => MissingValueFiller.FillMissingValues(LoadSave(key, new SaveRecovery<T>(), out _));

    /// <param name="key">The key of the uncompressed copy.</param>
    /// <param name="recovery">Determines what can be recovered from a damaged copy.</param>
    /// <param name="source">The copy that was loaded.</param>
    public static T? LoadSave<T>(string key, SaveRecovery<T> recovery, out SaveCopy source)
        where T : class
    {
        source = SaveCopy.Newest;
        var compressedKey = CompressedKeyPrefix + key;
        if (!Store.HasKey(compressedKey))
            return LoadUncompressed(key, recovery, ref source);

        var newestCopy = Store.GetString(compressedKey);
        var isUndamaged = TryReadCompressed(key, newestCopy, Decompress, recovery.CheckAndRepair, DeserializeOrThrow<T>, out var save);
        if (isUndamaged)
            return save;

        // Backs up the files, because the next saves overwrite every copy. Support or a newer version of the game may still be able to read
        // the damaged copy.
        Store.BackUpFiles();
        source = SaveCopy.Older;
        List<string> olderCopies = [.. Store.GetOlderValues(compressedKey)];
        if (TryLoadOlderCopy(key, newestCopy, olderCopies, recovery, ref source, out save))
            return save;
        if (TryLoadPartsOfDamagedCopy(key, [newestCopy, .. olderCopies], recovery, ref source, out save))
            return save;
        return LoadUncompressed(key, recovery, ref source);
    }

    /// <summary>
    /// Reads the latest undamaged copy. If the newest copy only lacks some values, it is used, and the older copy provides the missing
    /// values.
    /// </summary>
    private static bool TryLoadOlderCopy<T>(
        string key,
        string newestCopy,
        List<string> olderCopies,
        SaveRecovery<T> recovery,
        ref SaveCopy source,
        out T? save
    )
        where T : class
    {
        var compressedKey = CompressedKeyPrefix + key;
        foreach (var olderCopy in olderCopies)
        {
            var isUndamaged = TryReadCompressed(key, olderCopy, Decompress, recovery.CheckAndRepair, DeserializeOrThrow<T>, out save);
            if (!isUndamaged)
                continue;
            var filledNewestCopy = FillMissingValues(newestCopy, olderCopy, recovery);
            if (filledNewestCopy == null)
            {
                // Replaces the damaged copy in the store by this undamaged one. Otherwise the next flush would overwrite the last undamaged
                // copy with the damaged one.
                Store.SetString(compressedKey, olderCopy);
                return true;
            }
            source = SaveCopy.Incomplete;
            Store.SetString(compressedKey, Compress(filledNewestCopy));
            save = DeserializeOrThrow<T>(filledNewestCopy);
            return true;
        }
        save = null;
        return false;
    }

    private static bool TryLoadPartsOfDamagedCopy<T>(
        string key,
        List<string> copies,
        SaveRecovery<T> recovery,
        ref SaveCopy source,
        out T? save
    )
        where T : class
    {
        foreach (var copy in copies)
        {
            var skippedCount = 0;
            var isUsable = TryReadCompressed(
                key,
                copy,
                DecompressUndamagedStart,
                recovery.IsUsable,
                json => ReadDamagedJson<T>(json, recovery.PartFactory, out skippedCount),
                out save
            );
            if (!isUsable)
                continue;
            var isWholeNewestCopy = skippedCount == 0 && copy == copies[0];
            source = isWholeNewestCopy ? SaveCopy.Incomplete : SaveCopy.Partial;
            return true;
        }
        save = null;
        return false;
    }

    /// <summary>
    /// True if this version of the game knows all values in the newest copy, so that none would be lost when it is saved again.
    /// </summary>
    public static bool CanReadAllValues<T>(string key)
    {
        try
        {
            var json = Store.HasKey(CompressedKeyPrefix + key)
                ? Decompress(Store.GetString(CompressedKeyPrefix + key))
                : Store.GetString(key);
            JsonConvert.DeserializeObject<T>(
                json,
                new JsonSerializerSettings(SerializerSettings) { MissingMemberHandling = MissingMemberHandling.Error }
            );
            return true;
        }
        catch (Exception e) when (e is JsonException or FormatException or InvalidDataException)
        {
            LogManager.LogAlways($"Not all of {key} is known: {e.Message}");
            return false;
        }
    }

    /// <summary>
    /// Replaces a save and writes it to the disk immediately. If <paramref name="lockSave"/> is true, nothing else is saved until the next
    /// start.
    /// </summary>
    public static void ReplaceSaveAndFlush(string key, string value, bool lockSave)
    {
        ReplaceSave(key, value, lockSave);
        DataSaveWrapper.TryFlushStore(key, forceSave: false);
    }

    /// <summary>Replaces a save without writing it to the disk. The next flush writes it together with all other changes.</summary>
    public static void ReplaceSave(string key, string value, bool lockSave)
    {
        if (lockSave)
            SaveWorker.Instance?.IsSavingDisabled = true;
        // The compressed copy is preferred when loading, so the old one must be deleted.
        Store.Delete(CompressedKeyPrefix + key);
        Store.SetString(key, value);
    }

    /// <summary>Loads the uncompressed copy if there is no usable compressed one.</summary>
    private static T? LoadUncompressed<T>(string key, SaveRecovery<T> recovery, ref SaveCopy source)
        where T : class
    {
        if (!Store.HasKey(key))
            return default;
        var json = Store.GetString(key);
        // An empty text is no damage: the save was removed, for example when an account was unlinked.
        if (json == "" && source == SaveCopy.Newest)
            return default;
        try
        {
            var save = DeserializeOrThrow<T>(json);
            if (recovery.CheckAndRepair(save))
                return save;
        }
        catch (Exception e)
        {
            LogManager.LogWarning($"Error while saving {key} \nMessage: {e}");
        }
        try
        {
            var readablePart = ReadDamagedJson<T>(json, recovery.PartFactory, out int skippedCount);
            var isWholeNewestCopy = skippedCount == 0 && source == SaveCopy.Newest;
            source = isWholeNewestCopy ? SaveCopy.Incomplete : SaveCopy.Partial;
            return recovery.IsUsable(readablePart) ? readablePart : default;
        }
        catch (JsonException)
        {
            source = SaveCopy.Partial;
            return default;
        }
    }
}

/// <summary>The copy of a save that was loaded.</summary>
public enum SaveCopy
{
    Newest,
    Older,

    /// <summary>A copy without the values that could not be read.</summary>
    Partial,

    /// <summary>The newest copy, but it lacks some values. This also happens if it was saved by an older version of the game.</summary>
    Incomplete,
}
