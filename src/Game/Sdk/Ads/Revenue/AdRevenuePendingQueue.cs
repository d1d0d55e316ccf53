namespace RibbonRoom;

/// <summary>
/// What ads have earned and nobody has been told yet, on the disk. Each step writes the new list before it clears the old one: a crash
/// in between sends something twice, which its number makes harmless, and loses nothing.
/// </summary>
public static class AdRevenuePendingQueue
{
    private const int MaxEvents = 50;
    private const string Pending = "ad_revenue_pending",
        InFlight = "ad_revenue_inflight";

    private sealed class Container
    {
        public List<AdPaidEvent> events = [];
    }

    public static void Add(AdPaidEvent paid) => Write(Pending, [.. Read(Pending), paid]);

    /// <summary>The batch to send: first what an earlier run was cut off with.</summary>
    public static List<AdPaidEvent> TakeForSend()
    {
        var orphans = Read(InFlight);
        if (orphans.Count > 0)
            Note($"TakeForSend recovered {orphans.Count} orphan inflight event(s) from previous run.");
        var batch = Newest([.. orphans, .. Read(Pending)]);
        if (batch.Count == 0)
            return batch;
        Write(InFlight, batch);
        Delete(Pending);
        return batch;
    }

    /// <summary>The server has it.</summary>
    public static void ConfirmSent()
    {
        Delete(InFlight);
        Note("inflight confirmed sent.");
    }

    /// <summary>It goes with the next batch.</summary>
    public static void Requeue()
    {
        Write(Pending, [.. Read(InFlight), .. Read(Pending)]);
        Delete(InFlight);
        Note("requeued what could not be sent.");
    }

    private static void Note(string what) => LogManager.Log("Mediation - AdMob - AdRevenuePendingQueue " + what);

    private static List<AdPaidEvent> Newest(IEnumerable<AdPaidEvent> events)
    {
        var all = events.DistinctBy(paid => paid.event_id).ToList();
        if (all.Count > MaxEvents)
            LogManager.LogWarning($"Mediation - AdMob - AdRevenuePendingQueue cap hit: dropped {all.Count - MaxEvents} oldest event(s)");
        return [.. all.TakeLast(MaxEvents)];
    }

    private static List<AdPaidEvent> Read(string key) => JsonUtils.Deserialize<Container>(Store.GetString(key))?.events ?? [];

    private static void Write(string key, IEnumerable<AdPaidEvent> events)
    {
        Store.SetString(key, JsonUtils.ForceSerializeToJson(new Container { events = Newest(events) }));
        DataSaveWrapper.TrySavePrefs(key, forceSave: true);
    }

    private static void Delete(string key)
    {
        if (!Store.Has(key))
            return;
        Store.Delete(key);
        DataSaveWrapper.TrySavePrefs(key, forceSave: true);
    }
}
