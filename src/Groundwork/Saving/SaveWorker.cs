using System.Collections.Concurrent;

namespace Groundwork;

/// <summary>A serialised record in its two stored forms. Of several that follow each other closely only the last is packed.</summary>
public readonly record struct SavedText(string Json, Lazy<string> Compressed);

/// <summary>Serialises snapshots of records on another thread, and flushes the store at most once every three seconds.</summary>
public sealed class SaveWorker : Component
{
    private const double FlushIntervalSeconds = 3;

    /// <summary>What was asked for is written, or has failed.</summary>
    public record struct ReturnSave(Exception? Exception, Dictionary<string, SavedText> Tmp, long TimeToWrite, bool SkipDiskWrite) : IEvent;

    // Requests are numbered rather than timed: the player may set the clock back.
    private sealed record Request(long Number, Dictionary<string, object> Records, bool SkipDiskWrite);

    private readonly ConcurrentQueue<Request> _waiting = new();
    private readonly ConcurrentQueue<ReturnSave> _finished = new();
    private readonly Lock _working = new();
    private long _requests;
    private double _lastFlush = double.NegativeInfinity;
    private bool _isFlushDue;

    public static SaveWorker? Instance { get; private set; }

    public void SaveMap(Dictionary<string, object> map, bool skipDiskWrite)
    {
        var snapshots = map.ToDictionary(entry => entry.Key, entry => RecordCopy.Of(entry.Value));
        _waiting.Enqueue(new Request(++_requests, snapshots, skipDiskWrite));
        Jobs.Run(WorkOff).Forget();
    }

    public void RequestFlush() => _isFlushDue = true;

    /// <summary>Brings everything requested so far onto the disk before it returns; answers whether all of it got there.</summary>
    public bool Finish()
    {
        WorkOff();
        var isWhole = Drain();
        _isFlushDue = !DataSaveWrapper.TrySavePrefs("the store", forceSave: true);
        return isWhole && !_isFlushDue;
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
        Drain();
        if (_isFlushDue && Device.Uptime - _lastFlush >= FlushIntervalSeconds)
            Flush().Forget();
    }

    private async Task Flush()
    {
        (_isFlushDue, _lastFlush) = (false, Device.Uptime);
        if (!await DataSaveWrapper.SavePrefsInBackground())
            _isFlushDue = true;
    }

    private bool Drain()
    {
        var isWhole = true;
        while (_finished.TryDequeue(out var batch))
        {
            isWhole &= batch.Exception == null;
            EventBus<ReturnSave>.Raise(batch);
        }
        return isWhole;
    }

    private void WorkOff()
    {
        lock (_working)
        {
            while (_waiting.TryDequeue(out var request))
                if (!_waiting.Any(later => Replaces(later, request)))
                    _finished.Enqueue(Serialise(request));
        }
    }

    // On a slow machine snapshots of a large record would otherwise pile up faster than they are written.
    private static bool Replaces(Request later, Request earlier) =>
        (earlier.SkipDiskWrite || !later.SkipDiskWrite) && earlier.Records.Keys.All(later.Records.ContainsKey);

    private static ReturnSave Serialise(Request request)
    {
        var texts = new Dictionary<string, SavedText>();
        try
        {
            foreach (var (key, record) in request.Records)
            {
                var json = JsonUtils.ForceSerializeToJson(record);
                texts[key] = new SavedText(json, new(() => JsonUtils.Compress(json)));
            }
            return new(Exception: null, texts, request.Number, request.SkipDiskWrite);
        }
        catch (Exception failure)
        {
            return new(failure, texts, request.Number, request.SkipDiskWrite);
        }
    }
}
