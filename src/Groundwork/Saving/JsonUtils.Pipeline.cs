namespace Groundwork;

// The game's end of the background save: requests go to the worker, and its batches come back to be stored.
public static partial class JsonUtils
{
    private const double FrequentSaveSeconds = 0.079;

    private static JsonUtilData _data = null!;

    public static void Initialize() => _data = new JsonUtilData();

    public static bool IsAsyncSaveLocked => _data.AsyncSaveLocked;

    /// <summary>While locked, requests are dropped and returning batches discarded.</summary>
    public static void SetAsyncSaveLocked(bool locked) => _data.AsyncSaveLocked = locked;

    public static void SaveObject(string key, object obj, bool skipDiskWrite = false) =>
        SaveObjectMap(new() { [key] = obj }, skipDiskWrite);

    public static void SaveObjectMap(Dictionary<string, object>? map, bool skipDiskWrite = false)
    {
        if (map is not { Count: > 0 } || SaveWorker.Instance is not { } worker || _data.AsyncSaveLocked)
            return;
        worker.SaveMap(map, skipDiskWrite);
        if (Device.Uptime - _data.LastMapSaveTime <= FrequentSaveSeconds)
            LogManager.Log($"Frequent Entity Save {string.Join(' ', map.Keys)} skip_disk_Write ");
        _data.LastMapSaveTime = Device.Uptime;
    }

    /// <summary>Stores a batch, all of it or none, except for keys that a later request has already written.</summary>
    public static void ProcessSaveReturn(Exception? exception, Dictionary<string, SavedText> tmp, long timeToWrite, bool skipDiskWrite)
    {
        if (exception != null || _data.AsyncSaveLocked)
            return;
        foreach (var (key, text) in tmp)
        {
            if (_data.AsyncWroteTime.GetValueOrDefault(key) > timeToWrite)
                continue;
            _data.AsyncWroteTime[key] = timeToWrite;
            if (!Store.Has(CompressedPrefix + key))
                DataSaveWrapper.SaveString(key, text.Json);
            Store.SetString(CompressedPrefix + key, text.Compressed);
            if (!skipDiskWrite)
                SaveWorker.Instance?.RequestFlush();
        }
    }

    private sealed class JsonUtilData
    {
        public readonly Dictionary<string, long> AsyncWroteTime = [];
        public bool AsyncSaveLocked;
        public double LastMapSaveTime = double.NegativeInfinity;
    }
}
