/*
 * Holds the save lock and the object-saving calls, whose empty bodies leave the store untouched.
 */
namespace Tavrel;

public static partial class JsonUtils
{
    public static void SetAsyncSaveLocked(bool locked) { }
    public static void SaveObject(string key, object obj, bool skipDiskWrite = false) { }
    public static void SaveObjectMap(Dictionary<string, object>? map, bool skipDiskWrite = false) { }
}
