namespace Groundwork;

/// <summary>
/// Saves values to the <see cref="KeyValueStore"/> and writes it to the disk. If a value cannot be saved, the error is logged and not
/// thrown.
/// </summary>
public static class KeyValueStoreWriter
{
    private const double MinSecondsBetweenDiskWrites = 0.5;

    private static double _lastDiskWriteTime;

    public static void SaveString(string key, string value)
    {
        KeyValueStore.SetString(key, value);
        TryWriteStoreToDisk(key, isForced: false);
    }

    public static void SaveInt(string key, int value)
    {
        KeyValueStore.SetInt(key, value);
        TryWriteStoreToDisk(key, isForced: false);
    }

    public static void SaveFloat(string key, float value)
    {
        KeyValueStore.SetFloat(key, value);
        TryWriteStoreToDisk(key, isForced: false);
    }

    public static void DeleteAllStoredValues()
    {
        KeyValueStore.DeleteAllValues();
        WriteStoreToDisk(isForced: false);
    }

    /// <summary>
    /// Writes the store to the disk. If two unforced writes are close together, a message is logged, but the store is still written.
    /// </summary>
    public static void WriteStoreToDisk(bool isForced)
    {
        var sinceLast = Device.ProgramUptimeSeconds - _lastDiskWriteTime;
        if (!isForced && sinceLast <= MinSecondsBetweenDiskWrites)
            LogManager.Log($"DataSaveWrapper Saving LocalPrefs request too much, lastPrefsSaveDif: {sinceLast:0.###}");
        KeyValueStore.Flush();
        LogManager.LogIfDeveloperLogsEnabled("DataSaveWrapper Saving LocalPrefs To Disc");
        if (!isForced)
            _lastDiskWriteTime = Device.ProgramUptimeSeconds;
    }

    /// <summary>Writes the store to the disk in the background. Returns true if this succeeded.</summary>
    public static Task<bool> WriteStoreInBackground() => BackgroundJobs.Run(() => TryWriteStoreToDisk("the store", isForced: true));

    public static bool TryWriteStoreToDisk(string nameForLog, bool isForced)
    {
        try
        {
            WriteStoreToDisk(isForced);
            return true;
        }
        catch (Exception e)
        {
            var message = e switch
            {
                IOException => "The file is open elsewhere or there was not enough storage space",
                UnauthorizedAccessException => "You do not have the required permissions",
                _ => $"Error while saving {nameForLog} exception: {e.StackTrace}",
            };
            LogManager.LogWarningAlways(message);
            return false;
        }
    }
}
