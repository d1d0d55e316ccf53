namespace Groundwork;

/// <summary>
/// Saves changed objects. They are copied shortly after a change, but only converted to JSON when the store is written to the disk.
/// </summary>
public sealed class QueuedSaveWriter : Component
{
    private const double SecondsBeforeCopyingSaves = 0.08,
        MinSecondsBetweenDiskWrites = 3,
        MaxSecondsBetweenDiskWrites = 60;

    private readonly Dictionary<string, object> _changedSavesByKey = [];
    private double _firstQueuedSaveTime;
    private double _lastDiskWriteTime = Device.ProgramUptimeSeconds - MinSecondsBetweenDiskWrites;
    private bool _isDiskWritePending;
    private volatile bool _hasSavingFailed;

    public static QueuedSaveWriter? Instance { get; private set; }

    /// <summary>True if the store contains a save that must not be overwritten. Changes that were not copied yet are discarded.</summary>
    public bool IsSavingDisabled
    {
        get;
        set
        {
            field = value;
            if (value)
                _changedSavesByKey.Clear();
        }
    }

    /// <summary>
    /// Saves an object soon, but never in the middle of a frame. An item that is just being moved could otherwise be saved in two places or
    /// in none.
    /// </summary>
    /// <param name="canWaitForOtherChanges">
    /// True if this change alone is no reason to write to the disk. It may then be lost if the game crashes within the next minute.
    /// </param>
    public void QueueSave(string key, object save, bool canWaitForOtherChanges = false)
    {
        if (IsSavingDisabled)
            return;
        if (_changedSavesByKey.Count == 0)
            _firstQueuedSaveTime = Device.ProgramUptimeSeconds;
        _changedSavesByKey[key] = save;
        _isDiskWritePending |= !canWaitForOtherChanges;
    }

    /// <summary>
    /// Writes all changes to the disk. Returns false if this failed for an object, which then keeps its last saved version.
    /// </summary>
    public bool SaveAllNow()
    {
        _hasSavingFailed = false;
        CopyChangedSaves();
        _isDiskWritePending = !KeyValueStoreWriter.TryWriteStoreToDisk("the store", isForced: true);
        return !_isDiskWritePending && !_hasSavingFailed;
    }

    protected override void OnCreate()
    {
        if (Instance == null)
            Instance = this;
        else
            RemoveFromNode();
    }

    protected override void OnDestroy()
    {
        if (Instance == this)
            Instance = null;
    }

    protected override void FixedUpdate()
    {
        if (_changedSavesByKey.Count > 0 && Device.ProgramUptimeSeconds - _firstQueuedSaveTime >= SecondsBeforeCopyingSaves)
            CopyChangedSaves();
        // Waits until all changes are copied, because changes that are not copied yet would be missing in this write to the disk.
        if (_changedSavesByKey.Count > 0)
            return;
        var flushInterval = _isDiskWritePending ? MinSecondsBetweenDiskWrites : MaxSecondsBetweenDiskWrites;
        if (Device.ProgramUptimeSeconds - _lastDiskWriteTime >= flushInterval)
            WriteStoreToDisk().FireAndForget();
    }

    private async Task WriteStoreToDisk()
    {
        _isDiskWritePending = false;
        _lastDiskWriteTime = Device.ProgramUptimeSeconds;
        var isFlushed = await KeyValueStoreWriter.WriteStoreInBackground();
        if (!isFlushed)
            _isDiskWritePending = true;
    }

    private void CopyChangedSaves()
    {
        foreach (var (key, record) in _changedSavesByKey)
        {
            try
            {
                StoreSaveAsJson(key, InMemorySaveCopier.CreateCopy(record));
            }
            catch (Exception e)
            {
                _hasSavingFailed = true;
                LogManager.LogWarningAlways($"{key} cannot be copied: {e.Message}");
            }
        }
        _changedSavesByKey.Clear();
    }

    private void StoreSaveAsJson(string key, object saveCopy)
    {
        Lazy<string?> json = new(() => SerializeSave(saveCopy));
        // The very first save of an object is also stored uncompressed. This uncompressed copy is never overwritten.
        if (!KeyValueStore.HasKey(StoredSaves.CompressedSaveKeyPrefix + key))
            KeyValueStore.SetString(key, json);
        KeyValueStore.SetString(
            StoredSaves.CompressedSaveKeyPrefix + key,
            new Lazy<string?>(() => json.Value is { } text ? JsonUtils.Compress(text) : null)
        );
    }

    private string? SerializeSave(object saveCopy)
    {
        var json = JsonUtils.TrySerialize(saveCopy);
        _hasSavingFailed |= json == null;
        return json;
    }
}
