namespace Tavrel;

public static class DataSaveWrapper
{
    public static bool HasKey(string key) => false;
    public static string GetString(string key, string defaultVal = "") => defaultVal;
    public static int GetInt(string key, int defaultVal = 0) => defaultVal;
    public static float GetFloat(string key, float defaultVal = 0) => defaultVal;
    public static void SetStringAsync(string key, string val, bool writeDisc = false) { }
    public static void SetIntAsync(string key, int val, bool writeDisc = false) { }
    public static void SetFloatAsync(string key, float val, bool writeDisc = false) { }
    public static void DeleteKey(string key) { }
    public static void SavePrefs(bool forceSave) { }
}
