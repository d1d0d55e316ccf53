namespace Tavrel;

/// <summary>The key-value store as the game uses it: a failure to write is logged and never reaches the one who sets a value.</summary>
public static class DataSaveWrapper
{
    private const double PrefsSafetySaveInterval = 0.5;

    private static double _prefsLastSaveTime = double.NegativeInfinity;

    public static bool HasKey(string key) => Store.Has(key);

    public static string GetString(string key, string defaultVal = "") => Store.GetString(key, defaultVal);

    public static int GetInt(string key, int defaultVal = 0) => Store.GetInt(key, defaultVal);

    public static float GetFloat(string key, float defaultVal = 0) => Store.GetFloat(key, defaultVal);

    public static void SetStringAsync(string key, string val, bool writeDisc = false)
    {
        Store.SetString(key, val);
        if (writeDisc)
            TrySavePrefs(key, forceSave: false);
    }

    public static void SetIntAsync(string key, int val, bool writeDisc = false)
    {
        Store.SetInt(key, val);
        if (writeDisc)
            TrySavePrefs(key, forceSave: false);
    }

    public static void SetFloatAsync(string key, float val, bool writeDisc = false)
    {
        Store.SetFloat(key, val);
        if (writeDisc)
            TrySavePrefs(key, forceSave: false);
    }

    public static void DeleteKey(string key) => Store.Delete(key);

    public static void DeleteAll()
    {
        Store.DeleteAll();
        SavePrefs(false);
    }

    /// <summary>Writes the store to disk. Unforced flushes that come close together are reported, and still made.</summary>
    public static void SavePrefs(bool forceSave)
    {
        var sinceLast = Device.Uptime - _prefsLastSaveTime;
        if (!forceSave && sinceLast <= PrefsSafetySaveInterval)
            LogManager.LogWarning($"DataSaveWrapper Saving LocalPrefs request too much, lastPrefsSaveDif: {sinceLast:0.###}");
        Store.Flush();
        LogManager.DeveloperLog("DataSaveWrapper Saving LocalPrefs To Disc");
        if (!forceSave)
            _prefsLastSaveTime = Device.Uptime;
    }

    /// <summary>A forced flush that keeps the disk's delays out of the frame; answers whether it worked.</summary>
    public static Task<bool> SavePrefsInBackground() => Jobs.Run(() => TrySavePrefs("the store", forceSave: true));

    public static bool TrySavePrefs(string reason, bool forceSave)
    {
        try
        {
            SavePrefs(forceSave);
            return true;
        }
        catch (Exception e)
        {
            LogManager.LogWarningAll(
                e switch
                {
                    IOException => "The file is open elsewhere or there was not enough storage space",
                    UnauthorizedAccessException => "You do not have the required permissions",
                    _ => $"Error while saving {reason} exception: {e.StackTrace}",
                }
            );
            return false;
        }
    }
}
