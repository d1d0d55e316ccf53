namespace ConfigSdk;

/// <summary>
/// A queue of normal or critical event batches. Each batch is saved under its id until it is sent, and an index lists the ids.
/// </summary>
public sealed class AnalyticsBatchQueue(string indexKey, bool isCritical, AnalyticsEventBatch current)
{
    public bool IsForCriticalEvents => isCritical;

    /// <summary>The batch to which new events are added.</summary>
    public AnalyticsEventBatch CurrentBatch { get; set; } = current;

    public Queue<AnalyticsEventBatch> PendingBatches { get; } = new();

    /// <summary>The batches that could not be sent. They are queued again when all others have been sent.</summary>
    public List<AnalyticsEventBatch> FailedBatches { get; } = [];

    public bool HasEvents => PendingBatches.Count > 0 || CurrentBatch.event_list.Count > 0;

    private Dictionary<string, int> SavedBatchIds => ConfigSdkKeyValueStore.GetJson<Dictionary<string, int>>(indexKey) ?? [];

    /// <summary>Adds the saved batches of earlier sessions to the queue, oldest first. Unreadable batches are deleted.</summary>
    public void LoadSavedBatches()
    {
        foreach (var id in SavedBatchIds.Keys.Order(StringComparer.Ordinal))
        {
            var batch = ConfigSdkKeyValueStore.GetJson<AnalyticsEventBatch>(id);
            if (batch is not null && batch.batch_id == id)
                PendingBatches.Enqueue(batch);
            else
                DeleteBatch(id);
        }
        if (PendingBatches.Count == 0)
            ConfigLogger.Log($"No pending {(isCritical ? "critical " : "")}batches found");
    }

    /// <summary>Saves a batch for the first time. If its id is already in use, its time is increased, which changes the id.</summary>
    public void SaveNewBatch(AnalyticsEventBatch batch)
    {
        while (KeyValueStore.HasKey(batch.batch_id))
            batch.SetTimestampAndBatchId(batch.batch_ts + 1);
        var index = SavedBatchIds;
        index[batch.batch_id] = 1;
        ConfigSdkKeyValueStore.SetJson(indexKey, index);
        ConfigSdkKeyValueStore.SetJson(batch.batch_id, batch);
    }

    public void AddEvent(CollectedAnalyticsEvent newEvent)
    {
        CurrentBatch.event_list.Add(newEvent);
        if (CurrentBatch.event_list.Count == 1)
            SaveNewBatch(CurrentBatch);
        else
            ConfigSdkKeyValueStore.SetJson(CurrentBatch.batch_id, CurrentBatch);
    }

    /// <summary>Changes the time of a batch and thus its id, so it is saved again.</summary>
    public void ChangeBatchTimeAndSession(AnalyticsEventBatch batch, long timestamp, string? sessionId)
    {
        var isStored = batch.event_list.Count > 0;
        if (isStored)
            DeleteBatch(batch.batch_id);
        ConfigLogger.Log($"old session id: {batch.session_id} | new session id: {sessionId}");
        batch.session_id = sessionId;
        batch.SetTimestampAndBatchId(timestamp);
        if (isStored)
            SaveNewBatch(batch);
    }

    public void LimitPendingBatchCount(int maxCount)
    {
        while (PendingBatches.Count > maxCount)
            DeleteBatch(PendingBatches.Dequeue().batch_id);
    }

    public void DeleteBatch(string batchId)
    {
        KeyValueStore.Delete(batchId);
        var index = SavedBatchIds;
        var wasListed = index.Remove(batchId);
        if (wasListed)
            ConfigSdkKeyValueStore.SetJson(indexKey, index);
    }
}
