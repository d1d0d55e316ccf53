namespace ConfigSdk;

/// <summary>
/// The queue of either the normal or the critical batches. Until a batch is sent, it is saved under its id, and the id is saved in an
/// index.
/// </summary>
public sealed class EventBatchQueue(string indexKey, bool isCritical, EventBatch current)
{
    public bool IsCritical => isCritical;

    /// <summary>The batch to which new events are added.</summary>
    public EventBatch CurrentBatch { get; set; } = current;

    public Queue<EventBatch> PendingBatches { get; } = new();

    /// <summary>The batches that could not be sent. They are queued again when all others have been sent.</summary>
    public List<EventBatch> FailedBatches { get; } = [];

    public bool HasEvents => PendingBatches.Count > 0 || CurrentBatch.event_list.Count > 0;

    private Dictionary<string, int> StoredBatchIndex => ConfigStore.GetJson<Dictionary<string, int>>(indexKey) ?? [];

    /// <summary>Adds the saved batches of earlier sessions to the queue, oldest first. Unreadable batches are deleted.</summary>
    public void LoadStoredBatches()
    {
        foreach (var id in StoredBatchIndex.Keys.Order(StringComparer.Ordinal))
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

    /// <summary>
    /// Saves a batch for the first time. Its id contains its time in milliseconds. If the id is already in use, the time is increased.
    /// </summary>
    public void SaveNewBatch(EventBatch batch)
    {
        while (Store.HasKey(batch.batch_id))
            batch.SetBatchId(batch.batch_ts + 1);
        var index = StoredBatchIndex;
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

    /// <summary>Changes the time of a batch. This also changes its id, so it is saved again.</summary>
    public void ChangeBatchTimestamp(EventBatch batch, long timestamp, string? sessionId)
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
        var index = StoredBatchIndex;
        var wasListed = index.Remove(batchId);
        if (wasListed)
            ConfigStore.SetJson(indexKey, index);
    }
}
