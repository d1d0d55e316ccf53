namespace RibbonRoom;

/// <summary>
/// The ad revenue events that the server has not confirmed yet. They are saved in two lists: waiting events, and the batch that is being
/// sent. The new list is written before the old one is deleted, so a crash loses no event. The server recognizes events that are sent
/// twice.
/// </summary>
public static class PendingAdRevenueQueue
{
    private const int MaxPendingEvents = 50;
    private const string PendingEventsStoreKey = "ad_revenue_pending",
        InFlightEventsStoreKey = "ad_revenue_inflight";

    private sealed class SavedEvents
    {
        public List<AdRevenueEvent> events = [];
    }

    public static void AddEvent(AdRevenueEvent revenueEvent) =>
        WriteEvents(PendingEventsStoreKey, [.. ReadEvents(PendingEventsStoreKey), revenueEvent]);

    /// <summary>
    /// Moves the waiting events to the batch that is being sent, and returns this batch. If the game ended while an earlier batch was being
    /// sent, its events come first.
    /// </summary>
    public static List<AdRevenueEvent> TakeBatchToSend()
    {
        var orphans = ReadEvents(InFlightEventsStoreKey);
        if (orphans.Count > 0)
            LogQueueChange($"TakeForSend recovered {orphans.Count} orphan inflight event(s) from previous run.");
        var batch = GetNewestEventsWithinLimit([.. orphans, .. ReadEvents(PendingEventsStoreKey)]);
        if (batch.Count == 0)
            return batch;
        WriteEvents(InFlightEventsStoreKey, batch);
        DeleteEvents(PendingEventsStoreKey);
        return batch;
    }

    /// <summary>Removes the batch after the server has received it.</summary>
    public static void RemoveSentBatch()
    {
        DeleteEvents(InFlightEventsStoreKey);
        LogQueueChange("inflight confirmed sent.");
    }

    /// <summary>Puts the batch back into the queue, so that its events are sent with the next batch.</summary>
    public static void ReturnUnsentBatchToQueue()
    {
        WriteEvents(PendingEventsStoreKey, [.. ReadEvents(InFlightEventsStoreKey), .. ReadEvents(PendingEventsStoreKey)]);
        DeleteEvents(InFlightEventsStoreKey);
        LogQueueChange("requeued what could not be sent.");
    }

    private static void LogQueueChange(string changeDescription) =>
        LogManager.Log("Mediation - AdMob - AdRevenuePendingQueue " + changeDescription);

    private static List<AdRevenueEvent> GetNewestEventsWithinLimit(IEnumerable<AdRevenueEvent> events)
    {
        var all = events.DistinctBy(paid => paid.event_id).ToList();
        if (all.Count > MaxPendingEvents)
            LogManager.LogWarning(
                $"Mediation - AdMob - AdRevenuePendingQueue cap hit: dropped {all.Count - MaxPendingEvents} oldest event(s)"
            );
        return [.. all.TakeLast(MaxPendingEvents)];
    }

    private static List<AdRevenueEvent> ReadEvents(string storeKey) =>
        JsonUtils.Deserialize<SavedEvents>(KeyValueStore.GetString(storeKey))?.events ?? [];

    private static void WriteEvents(string storeKey, IEnumerable<AdRevenueEvent> events)
    {
        KeyValueStore.SetString(storeKey, JsonUtils.SerializeWithRetries(new SavedEvents { events = GetNewestEventsWithinLimit(events) }));
        KeyValueStoreWriter.TryWriteStoreToDisk(storeKey, isForced: true);
    }

    private static void DeleteEvents(string storeKey)
    {
        if (!KeyValueStore.HasKey(storeKey))
            return;
        KeyValueStore.Delete(storeKey);
        KeyValueStoreWriter.TryWriteStoreToDisk(storeKey, isForced: true);
    }
}
