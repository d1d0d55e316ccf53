namespace RibbonRoom;

/// <summary>
/// Saves what led to a purchase, by transaction id and by product id. A service that watches the payment store may read it later, even from
/// another thread.
/// </summary>
public static class PurchaseReasonStore
{
    public const string StoreKey = "af_purchase_trigger_map";
    private const int MaxEntries = 200;
    private const long MaxEntryAgeSeconds = 14 * 24 * 3600;

    private static readonly Lock CacheLock = new();
    private static List<Entry>? _entries;

    private static long NowSeconds => new DateTimeOffset(Device.UtcNow).ToUnixTimeSeconds();

    public static void SaveReason(
        string transactionID,
        string productID,
        string trigger,
        int level,
        string offerType = "",
        string offerCoating = ""
    )
    {
        lock (CacheLock)
        {
            var entries = LoadEntries();
            foreach (string key in new[] { transactionID, productID }.Where(key => !string.IsNullOrWhiteSpace(key)))
            {
                entries.RemoveAll(entry => entry.key == key);
                entries.Add(new(key, trigger, offerType, offerCoating, level, NowSeconds));
            }
            RemoveOldEntries(entries);
            DataSaveWrapper.SaveString(StoreKey, JsonConvert.SerializeObject(new { items = entries }));
        }
    }

    /// <summary>Returns the entry for the transaction, or else the one for the product.</summary>
    public static Entry? FindReason(string transactionID, string productID)
    {
        lock (CacheLock)
            return LoadEntries().Find(entry => entry.key == transactionID) ?? LoadEntries().Find(entry => entry.key == productID);
    }

    private static List<Entry> LoadEntries()
    {
        if (_entries != null)
            return _entries;
        _entries = JsonUtils.Deserialize<Dictionary<string, List<Entry>>>(Store.GetString(StoreKey))?.GetValueOrDefault("items") ?? [];
        RemoveOldEntries(_entries);
        return _entries;
    }

    private static void RemoveOldEntries(List<Entry> entries)
    {
        entries.RemoveAll(entry => entry.ts < NowSeconds - MaxEntryAgeSeconds);
        entries.RemoveRange(0, Math.Max(0, entries.Count - MaxEntries));
    }

    /// <summary>What led to one purchase. The property names are used in the save file.</summary>
    public sealed record Entry(string key, string trigger, string offerType, string offerCoating, int level, long ts);
}
