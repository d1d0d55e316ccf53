/*
 * Keeps a short history of purchase reasons as a list in the store, with a cached copy in memory.
 * SaveReason changes the cached list and writes all of it back as JSON, while FindReason only
 * searches it. Both go through LoadPurchaseReasons, which reads the store once and then hands out
 * the same list, so its callers must hold PurchaseReasonsLock.
 */
namespace RibbonRoom;

/// <summary>Saves what led to each purchase, by transaction id and by product id. Any thread may use this class.</summary>
public static class PurchaseReasonHistory
{
    public const string StoreKey = "af_purchase_trigger_map";
    private const int MaxPurchaseReasons = 200;
    private const long MaxPurchaseReasonAgeSeconds = 14 * 24 * 3600;

    private static readonly Lock PurchaseReasonsLock = new();
    private static readonly PerGame<List<PurchaseReason>?> CachedPurchaseReasons = new(static () => null);

    private static long CurrentUnixSeconds => new DateTimeOffset(Device.UtcNow).ToUnixTimeSeconds();

    public static void SaveReason(
        string transactionID,
        string productID,
        string reason,
        int playerLevel,
        string offerType = "",
        string offerCoating = ""
    )
    {
        lock (PurchaseReasonsLock)
        {
            var entries = LoadPurchaseReasons();
            // One purchase adds an entry under each id that isn't blank, so 200 entries may cover
            // only 100 purchases. A later purchase of the same product replaces the product's
            // entry, but leaves the entries of earlier transactions.
            foreach (string key in new[] { transactionID, productID }.Where(key => !string.IsNullOrWhiteSpace(key)))
            {
                entries.RemoveAll(entry => entry.key == key);
                // New entries must go to the end, because RemoveOldPurchaseReasons takes the front
                // of the list for the oldest.
                entries.Add(new(key, reason, offerType, offerCoating, playerLevel, CurrentUnixSeconds));
            }
            RemoveOldPurchaseReasons(entries);
            KeyValueStoreWriter.SaveString(StoreKey, JsonConvert.SerializeObject(new { items = entries }));
        }
    }

    /// <summary>Returns the reason that was saved for the transaction, or else the one for the product.</summary>
    public static PurchaseReason? FindReason(string transactionID, string productID)
    {
        lock (PurchaseReasonsLock)
            return LoadPurchaseReasons().Find(entry => entry.key == transactionID)
                ?? LoadPurchaseReasons().Find(entry => entry.key == productID);
    }

    private static List<PurchaseReason> LoadPurchaseReasons()
    {
        if (CachedPurchaseReasons.Value is { } cached)
            return cached;
        // An "items" wrapper is expected here, as SaveReason writes it; a missing one gives an
        // empty list.
        var purchaseReasons = JsonUtils
            .Deserialize<Dictionary<string, List<PurchaseReason>>>(KeyValueStore.GetString(StoreKey))
            ?.GetValueOrDefault("items")
            ?? [];
        RemoveOldPurchaseReasons(purchaseReasons);
        CachedPurchaseReasons.Value = purchaseReasons;
        return purchaseReasons;
    }

    private static void RemoveOldPurchaseReasons(List<PurchaseReason> purchaseReasons)
    {
        purchaseReasons.RemoveAll(entry => entry.ts < CurrentUnixSeconds - MaxPurchaseReasonAgeSeconds);
        // With 203 entries the first 3 go; with 200 or fewer, Math.Max keeps the count from being
        // negative, which would throw.
        purchaseReasons.RemoveRange(0, Math.Max(0, purchaseReasons.Count - MaxPurchaseReasons));
    }

    /// <summary>The property names are used in the save file.</summary>
    public sealed record PurchaseReason(string key, string trigger, string offerType, string offerCoating, int level, long ts);
}
