namespace Groundwork;

/// <summary>
/// The way from a change to the disk. Who changes a record says so; a moment later the record is copied, and the store makes a text of the copy
/// when it writes it. Of several saves between two flushes only the last costs more than a copy.
/// </summary>
public sealed class SaveWorker : Component
{
    private const double GatherSeconds = 0.08,
        FlushIntervalSeconds = 3,
        LongestWaitSeconds = 60;

    private readonly Dictionary<string, object> _changed = [];
    private double _changedAt;
    private double _lastFlush = Device.Uptime - FlushIntervalSeconds;
    private bool _isFlushDue;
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
                _changed.Clear();
        }
    }

    /// <summary>Copied soon, but never in the middle of a frame: an item may just be in the bag and on the board, or in neither.</summary>
    /// <param name="key">Of the plain copy.</param>
    /// <param name="record">As it is when it is copied.</param>
    /// <param name="canWait">No flush is made for it alone, so a crash may cost its last minute.</param>
    public void Save(string key, object record, bool canWait = false)
    {
        if (IsLocked)
            return;
        if (_changed.Count == 0)
            _changedAt = Device.Uptime;
        _changed[key] = record;
        _isFlushDue |= !canWait;
    }

    /// <summary>
    /// Brings everything that was saved so far onto the disk before it returns. Answers whether all of it got there: a record that cannot be
    /// copied or written keeps its last text.
    /// </summary>
    public bool Finish()
    {
        _hasFailed = false;
        CopyChanged();
        _isFlushDue = !DataSaveWrapper.TrySavePrefs("the store", forceSave: true);
        return !_isFlushDue && !_hasFailed;
    }

    protected override void OnCreate()
    {
        if (Instance == null)
            Instance = this;
        else
            Remove();
    }

    protected override void OnDestroy()
    {
        if (Instance == this)
            Instance = null;
    }

    protected override void FixedUpdate()
    {
        if (_changed.Count > 0 && Device.Uptime - _changedAt >= GatherSeconds)
            CopyChanged();
        // A flush just before a copy would make that wait for the next one.
        if (_changed.Count == 0 && Device.Uptime - _lastFlush >= (_isFlushDue ? FlushIntervalSeconds : LongestWaitSeconds))
            Flush().Forget();
    }

    private async Task Flush()
    {
        (_isFlushDue, _lastFlush) = (false, Device.Uptime);
        if (!await DataSaveWrapper.SavePrefsInBackground())
            _isFlushDue = true;
    }

    private void CopyChanged()
    {
        foreach (var (key, record) in _changed)
        {
            try
            {
                HandOver(key, SaveSnapshot.Of(record));
            }
            catch (Exception e)
            {
                _hasFailed = true;
                LogManager.LogWarningToAll($"{key} cannot be copied: {e.Message}");
            }
        }
        _changed.Clear();
    }

    private void HandOver(string key, object copy)
    {
        Lazy<string?> json = new(() => Write(copy));
        // The very first save stays beside the later ones, which are compressed.
        if (!Store.Has(JsonUtils.CompressedPrefix + key))
            Store.SetString(key, json);
        Store.SetString(
            JsonUtils.CompressedPrefix + key,
            new Lazy<string?>(() => json.Value is { } text ? JsonUtils.Compress(text) : null)
        );
    }

    private string? Write(object copy)
    {
        var json = JsonUtils.GetJsonString(copy);
        _hasFailed |= json == null;
        return json;
    }
}
