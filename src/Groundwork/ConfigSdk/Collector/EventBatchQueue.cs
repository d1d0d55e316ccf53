namespace ConfigSdk;

/// <summary>The normal or the critical batches on their way out. Each is stored under its id and listed in an index until sent.</summary>
public sealed class EventBatchQueue(string indexKey, bool isCritical, EventBatch current)
{
    public bool IsCritical => isCritical;

    /// <summary>Takes the new events.</summary>
    public EventBatch CurrentBatch { get; set; } = current;

    public Queue<EventBatch> PendingBatches { get; } = new();

    /// <summary>Failed in the running round, and queued again after it.</summary>
    public List<EventBatch> FailedBatches { get; } = [];

    public bool HasEvents => PendingBatches.Count > 0 || CurrentBatch.event_list.Count > 0;

    private Dictionary<string, int> StoredBatchIds => ConfigStore.GetJson<Dictionary<string, int>>(indexKey) ?? [];

    /// <summary>Queues the batches of earlier runs, oldest first; one that cannot be read is dropped.</summary>
    public void LoadStoredBatches()
    {
        foreach (var id in StoredBatchIds.Keys.Order(StringComparer.Ordinal))
        {
            var batch = ConfigStore.GetJson<EventBatch>(id);
            if (batch is not null && batch.batch_id == id)
                PendingBatches.Enqueue(batch);
            else
                DeleteBatch(id);
        }
        if (PendingBatches.Count == 0)
            ConfigLogger.Log($"No pending {(isCritical ? "critical " : "")}batches found");
    }

    /// <summary>Stores a batch for the first time. Ids are milliseconds, so one that is taken moves on to the next.</summary>
    public void SaveNewBatch(EventBatch batch)
    {
        while (Store.HasKey(batch.batch_id))
            batch.SetBatchId(batch.batch_ts + 1);
        var index = StoredBatchIds;
        index[batch.batch_id] = 1;
        ConfigStore.SetJson(indexKey, index);
        ConfigStore.SetJson(batch.batch_id, batch);
    }

    public void AddEvent(CollectedEvent logged)
    {
        CurrentBatch.event_list.Add(logged);
        if (CurrentBatch.event_list.Count == 1)
            SaveNewBatch(CurrentBatch);
        else
            ConfigStore.SetJson(CurrentBatch.batch_id, CurrentBatch);
    }

    /// <summary>Gives a batch another time, and with it another id and place in the store.</summary>
    public void ChangeTimestamp(EventBatch batch, long timestamp, string? sessionId)
    {
        var isStored = batch.event_list.Count > 0;
        if (isStored)
            DeleteBatch(batch.batch_id);
        ConfigLogger.Log($"old session id: {batch.session_id} | new session id: {sessionId}");
        batch.session_id = sessionId;
        batch.SetBatchId(timestamp);
        if (isStored)
            SaveNewBatch(batch);
    }

    public void DeleteOldestBatches(int maxCount)
    {
        while (PendingBatches.Count > maxCount)
            DeleteBatch(PendingBatches.Dequeue().batch_id);
    }

    public void DeleteBatch(string batchId)
    {
        Store.Delete(batchId);
        var index = StoredBatchIds;
        var wasListed = index.Remove(batchId);
        if (wasListed)
            ConfigStore.SetJson(indexKey, index);
    }
}
