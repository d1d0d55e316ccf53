namespace Groundwork;

/// <summary>Loads and replaces saves in the <see cref="KeyValueStore"/>.</summary>
public static partial class StoredSaves
{
    /// <summary>The prefix of the key under which a save's compressed copy is stored.</summary>
    public const string CompressedSaveKeyPrefix = "enc_";

    /// <summary>
    /// Loads a save. Uses the newest compressed copy that is undamaged, or else the uncompressed copy. Returns null if there is none.
    /// </summary>
    /// <param name="key">The key of the uncompressed copy.</param>
    public static T? LoadSave<T>(string key)
        where T : class => MissingValueFiller.FillMissingValues(LoadSave(key, new SaveRecoveryRules<T>(), out _));

    /// <param name="key">The key of the uncompressed copy.</param>
    /// <param name="recovery">Determines what can be recovered from a damaged copy.</param>
    /// <param name="source">The copy that was loaded.</param>
    public static T? LoadSave<T>(string key, SaveRecoveryRules<T> recovery, out LoadedSaveCopyKind source)
        where T : class
    {
        T? save;
        var compressedKey = CompressedSaveKeyPrefix + key;
        if (!KeyValueStore.HasKey(compressedKey))
        {
            (save, source) = LoadUncompressedSave(key, recovery, isNewestCopy: true);
            return save;
        }

        var newestCopy = KeyValueStore.GetString(compressedKey);
        if (TryReadUndamagedSave(key, newestCopy, recovery, out save))
        {
            source = LoadedSaveCopyKind.Newest;
            return save;
        }

        (save, source) = RecoverDamagedSave(key, newestCopy, recovery);
        return save;
    }

    private static bool TryReadUndamagedSave<T>(string key, string compressedCopy, SaveRecoveryRules<T> recovery, out T? save)
        where T : class =>
        TryReadCompressedSave(
            key,
            compressedCopy,
            JsonUtils.Decompress,
            recovery.TryRepairValuesOfReadableSave,
            JsonUtils.DeserializeOrThrow<T>,
            out save
        );

    private static (T? Save, LoadedSaveCopyKind Source) RecoverDamagedSave<T>(string key, string newestCopy, SaveRecoveryRules<T> recovery)
        where T : class
    {
        // Backs up the files, because the next saves overwrite every copy. Support or a newer version may still read the damaged copy.
        KeyValueStore.BackUpFiles();
        List<string> olderCopies = [.. KeyValueStore.GetOlderValuesFromFiles(CompressedSaveKeyPrefix + key)];
        return RestoreOlderSaveCopy(key, newestCopy, olderCopies, recovery)
            ?? LoadPartsOfCompressedSave(key, newestCopy, olderCopies, recovery)
            ?? LoadUncompressedSave(key, recovery, isNewestCopy: false);
    }

    /// <summary>
    /// Loads the latest undamaged copy and stores it in place of the newest one. If the newest copy only lacks some values, the older copy
    /// provides them. Returns null if all copies are damaged.
    /// </summary>
    private static (T? Save, LoadedSaveCopyKind Source)? RestoreOlderSaveCopy<T>(
        string key,
        string newestCopy,
        List<string> olderCopies,
        SaveRecoveryRules<T> recovery
    )
        where T : class
    {
        var compressedKey = CompressedSaveKeyPrefix + key;
        foreach (var olderCopy in olderCopies)
        {
            if (!TryReadUndamagedSave(key, olderCopy, recovery, out var olderSave))
                continue;
            var filledNewestCopy = TryFillMissingValuesFromOlderSave(newestCopy, olderCopy, recovery);
            if (filledNewestCopy != null)
            {
                KeyValueStore.SetString(compressedKey, JsonUtils.Compress(filledNewestCopy));
                return (JsonUtils.DeserializeOrThrow<T>(filledNewestCopy), LoadedSaveCopyKind.NewestWithMissingValues);
            }
            // Stores the undamaged copy as the newest one. Otherwise the next write to the disk would overwrite it with the damaged copy.
            KeyValueStore.SetString(compressedKey, olderCopy);
            return (olderSave, LoadedSaveCopyKind.Older);
        }
        return null;
    }

    private static (T? Save, LoadedSaveCopyKind Source)? LoadPartsOfCompressedSave<T>(
        string key,
        string newestCopy,
        List<string> olderCopies,
        SaveRecoveryRules<T> recovery
    )
        where T : class
    {
        foreach (var copy in (List<string>)[newestCopy, .. olderCopies])
        {
            var isUsable = TryReadCompressedSave(
                key,
                copy,
                DecompressUntilDamage,
                read => recovery.IsDamagedSaveUsable(read.ReadablePart),
                json => ReadDamagedJson<T>(json, recovery.ReplacementFactoryForUnreadableParts),
                out var result
            );
            if (!isUsable)
                continue;
            return (result.ReadablePart, GetKindOfDamagedCopy(copy == newestCopy, result.SkippedValueCount));
        }
        return null;
    }

    private static LoadedSaveCopyKind GetKindOfDamagedCopy(bool isNewestCopy, int skippedValueCount)
    {
        var onlyLacksValues = skippedValueCount == 0;
        return isNewestCopy && onlyLacksValues ? LoadedSaveCopyKind.NewestWithMissingValues : LoadedSaveCopyKind.Partial;
    }

    /// <summary>
    /// True if this version of the game knows all values in the newest copy, so that none would be lost when it is saved again.
    /// </summary>
    public static bool CanReadAllSavedValues<T>(string key)
    {
        try
        {
            var json = KeyValueStore.HasKey(CompressedSaveKeyPrefix + key)
                ? JsonUtils.Decompress(KeyValueStore.GetString(CompressedSaveKeyPrefix + key))
                : KeyValueStore.GetString(key);
            JsonConvert.DeserializeObject<T>(
                json,
                new JsonSerializerSettings(JsonUtils.SerializerSettings) { MissingMemberHandling = MissingMemberHandling.Error }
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
    /// Replaces a save on the disk immediately. If <paramref name="disablesFurtherSaving"/> is true, nothing else is saved until the next
    /// start.
    /// </summary>
    public static void ReplaceSaveOnDisk(string key, string json, bool disablesFurtherSaving)
    {
        ReplaceSaveWithoutWritingToDisk(key, json, disablesFurtherSaving);
        KeyValueStoreWriter.TryWriteStoreToDisk(key, isForced: false);
    }

    /// <summary>
    /// If the game cannot start with a save, replaces it with the next older copy. If all copies were tried, restores the first one and
    /// returns false.
    /// </summary>
    public static bool TrySwitchToOlderSaveCopy(string key, List<string> triedCopies)
    {
        var compressedKey = CompressedSaveKeyPrefix + key;
        if (!KeyValueStore.HasKey(compressedKey))
            return false;
        KeyValueStore.BackUpFiles();
        triedCopies.Add(KeyValueStore.GetString(compressedKey));
        var next = KeyValueStore.GetOlderValuesFromFiles(compressedKey).FirstOrDefault(copy => !triedCopies.Contains(copy));
        KeyValueStore.SetString(compressedKey, next ?? triedCopies[0]);
        return next != null;
    }

    public static void ReplaceSaveWithoutWritingToDisk(string key, string json, bool disablesFurtherSaving)
    {
        if (disablesFurtherSaving)
            QueuedSaveWriter.Instance?.IsSavingDisabled = true;
        // The compressed copy is preferred when loading, so the old one must be deleted.
        KeyValueStore.Delete(CompressedSaveKeyPrefix + key);
        KeyValueStore.SetString(key, json);
    }

    /// <summary>Loads the uncompressed copy, if the compressed one is missing or damaged.</summary>
    private static (T? Save, LoadedSaveCopyKind Source) LoadUncompressedSave<T>(
        string key,
        SaveRecoveryRules<T> recovery,
        bool isNewestCopy
    )
        where T : class
    {
        var undamagedSource = isNewestCopy ? LoadedSaveCopyKind.Newest : LoadedSaveCopyKind.Older;
        if (!KeyValueStore.HasKey(key))
            return (null, undamagedSource);
        var json = KeyValueStore.GetString(key);
        // An empty text is no damage: the save was removed, for example when an account was unlinked.
        var wasNewestSaveEmptied = isNewestCopy && json == "";
        if (wasNewestSaveEmptied)
            return (null, undamagedSource);
        try
        {
            var save = JsonUtils.DeserializeOrThrow<T>(json);
            if (recovery.TryRepairValuesOfReadableSave(save))
                return (save, undamagedSource);
        }
        catch (Exception e)
        {
            LogManager.LogWarning($"Error while saving {key} \nMessage: {e}");
        }
        return LoadPartsOfUncompressedSave(json, recovery, isNewestCopy);
    }

    private static (T? Save, LoadedSaveCopyKind Source) LoadPartsOfUncompressedSave<T>(
        string json,
        SaveRecoveryRules<T> recovery,
        bool isNewestCopy
    )
        where T : class
    {
        try
        {
            var (readablePart, skippedValueCount) = ReadDamagedJson<T>(json, recovery.ReplacementFactoryForUnreadableParts);
            var source = GetKindOfDamagedCopy(isNewestCopy, skippedValueCount);
            return (recovery.IsDamagedSaveUsable(readablePart) ? readablePart : null, source);
        }
        catch (JsonException)
        {
            return (null, LoadedSaveCopyKind.Partial);
        }
    }
}

/// <summary>The copy of a save that was loaded.</summary>
public enum LoadedSaveCopyKind
{
    Newest,
    Older,

    /// <summary>A copy without the values that could not be read.</summary>
    Partial,

    /// <summary>The newest copy, which can be read but lacks some values, for example because an older version saved it.</summary>
    NewestWithMissingValues,
}
