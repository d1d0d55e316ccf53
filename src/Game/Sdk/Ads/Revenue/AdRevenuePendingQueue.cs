namespace RibbonRoom;

/// <summary>
/// What ads have earned and nobody has been told yet, on the disk. Each step writes the new list before it clears the old one: a crash
/// in between sends something twice, which its number makes harmless, and loses nothing.
/// </summary>
public static class AdRevenuePendingQueue
{
    private const int MaxEvents = 50;
    private const string PendingKey = "ad_revenue_pending",
        InFlightKey = "ad_revenue_inflight";

    private sealed class SavedEvents
    {
        public List<AdPaidEvent> events = [];
    }

    public static void AddEvent(AdPaidEvent paid) => WriteEvents(PendingKey, [.. ReadEvents(PendingKey), paid]);

    /// <summary>The batch to send: first what an earlier run was cut off with.</summary>
    public static List<AdPaidEvent> StartSendingBatch()
    {
        var orphans = ReadEvents(InFlightKey);
        if (orphans.Count > 0)
            LogStep($"TakeForSend recovered {orphans.Count} orphan inflight event(s) from previous run.");
        var batch = KeepNewestEvents([.. orphans, .. ReadEvents(PendingKey)]);
        if (batch.Count == 0)
            return batch;
        WriteEvents(InFlightKey, batch);
        DeleteEvents(PendingKey);
        return batch;
    }

    /// <summary>The server has it.</summary>
    public static void RemoveSentBatch()
    {
        DeleteEvents(InFlightKey);
        LogStep("inflight confirmed sent.");
    }

    /// <summary>It goes with the next batch.</summary>
    public static void ReturnBatchToQueue()
    {
        WriteEvents(PendingKey, [.. ReadEvents(InFlightKey), .. ReadEvents(PendingKey)]);
        DeleteEvents(InFlightKey);
        LogStep("requeued what could not be sent.");
    }

    private static void LogStep(string step) => LogManager.Log("Mediation - AdMob - AdRevenuePendingQueue " + step);

    private static List<AdPaidEvent> KeepNewestEvents(IEnumerable<AdPaidEvent> events)
    {
        var all = events.DistinctBy(paid => paid.event_id).ToList();
        if (all.Count > MaxEvents)
            LogManager.LogWarning($"Mediation - AdMob - AdRevenuePendingQueue cap hit: dropped {all.Count - MaxEvents} oldest event(s)");
        return [.. all.TakeLast(MaxEvents)];
    }

    private static List<AdPaidEvent> ReadEvents(string key) => JsonUtils.Deserialize<SavedEvents>(Store.GetString(key))?.events ?? [];

    private static void WriteEvents(string key, IEnumerable<AdPaidEvent> events)
    {
        Store.SetString(key, JsonUtils.SerializeWithRetries(new SavedEvents { events = KeepNewestEvents(events) }));
        DataSaveWrapper.TryFlushStore(key, forceSave: true);
    }

    private static void DeleteEvents(string key)
    {
        if (!Store.HasKey(key))
            return;
        Store.Delete(key);
        DataSaveWrapper.TryFlushStore(key, forceSave: true);
    }
}
