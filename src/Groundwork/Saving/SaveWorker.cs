namespace Groundwork;

/// <summary>
/// The way from a change to the disk. Who changes a record says so; a moment later the record is copied, and the store makes a text of the copy
/// when it writes it. Of several saves between two flushes only the last costs more than a copy.
/// </summary>
public sealed class SaveWorker : Component
{
    private const double CopyDelaySeconds = 0.08,
        FlushIntervalSeconds = 3,
        MaxFlushIntervalSeconds = 60;

    private readonly Dictionary<string, object> _changedSavesByKey = [];
    private double _firstChangeTime;
    private double _lastFlushTime = Device.ProgramUptime - FlushIntervalSeconds;
    private bool _isFlushPending;
    private volatile bool _hasFailed;

    public static SaveWorker? Instance { get; private set; }

    /// <summary>What is stored outlasts the records in play: they are no longer saved, nor is what has not been copied yet.</summary>
    public bool IsLocked
    {
        get;
        set
        {
            field = value;
            if (value)
                _changedSavesByKey.Clear();
        }
    }

    /// <summary>Copied soon, but never in the middle of a frame: an item may just be in the bag and on the board, or in neither.</summary>
    /// <param name="key">Of the plain copy.</param>
    /// <param name="record">As it is when it is copied.</param>
    /// <param name="canWait">No flush is made for it alone, so a crash may cost its last minute.</param>
    public void QueueSave(string key, object record, bool canWait = false)
    {
        if (IsLocked)
            return;
        if (_changedSavesByKey.Count == 0)
            _firstChangeTime = Device.ProgramUptime;
        _changedSavesByKey[key] = record;
        _isFlushPending |= !canWait;
    }

    /// <summary>
    /// Brings everything that was saved so far onto the disk before it returns. Answers whether all of it got there: a record that cannot be
    /// copied or written keeps its last text.
    /// </summary>
    public bool SaveAllNow()
    {
        _hasFailed = false;
        CopyChangedSaves();
        _isFlushPending = !DataSaveWrapper.TryFlushStore("the store", forceSave: true);
        return !_isFlushPending && !_hasFailed;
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
        if (_changedSavesByKey.Count > 0 && Device.ProgramUptime - _firstChangeTime >= CopyDelaySeconds)
            CopyChangedSaves();
        // A change that is not copied yet would miss this flush and have to wait for the next one, so the flush waits for the copy.
        if (_changedSavesByKey.Count > 0)
            return;
        var flushInterval = _isFlushPending ? FlushIntervalSeconds : MaxFlushIntervalSeconds;
        if (Device.ProgramUptime - _lastFlushTime >= flushInterval)
            Flush().FireAndForget();
    }

    private async Task Flush()
    {
        _isFlushPending = false;
        _lastFlushTime = Device.ProgramUptime;
        var isFlushed = await DataSaveWrapper.FlushStoreInBackground();
        if (!isFlushed)
            _isFlushPending = true;
    }

    private void CopyChangedSaves()
    {
        foreach (var (key, record) in _changedSavesByKey)
        {
            try
            {
                StoreCopy(key, SaveSnapshot.Create(record));
            }
            catch (Exception e)
            {
                _hasFailed = true;
                LogManager.LogWarningAlways($"{key} cannot be copied: {e.Message}");
            }
        }
        _changedSavesByKey.Clear();
    }

    private void StoreCopy(string key, object copy)
    {
        Lazy<string?> json = new(() => Serialize(copy));
        // The very first save stays beside the later ones, which are compressed.
        if (!Store.HasKey(JsonUtils.CompressedPrefix + key))
            Store.SetString(key, json);
        Store.SetString(
            JsonUtils.CompressedPrefix + key,
            new Lazy<string?>(() => json.Value is { } text ? JsonUtils.Compress(text) : null)
        );
    }

    private string? Serialize(object copy)
    {
        var json = JsonUtils.TrySerialize(copy);
        _hasFailed |= json == null;
        return json;
    }
}
