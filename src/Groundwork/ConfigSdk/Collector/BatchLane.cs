namespace ConfigSdk;

/// <summary>The normal or the critical batches on their way out. Each is stored under its id and listed in an index until sent.</summary>
public sealed class BatchLane(string indexKey, bool isCritical, EventBatch current)
{
    public bool IsCritical => isCritical;

    /// <summary>Takes the new events.</summary>
    public EventBatch Current { get; set; } = current;

    public Queue<EventBatch> Pending { get; } = new();

    /// <summary>Failed in the running round, and queued again after it.</summary>
    public List<EventBatch> Attempted { get; } = [];

    public bool HasEvents => Pending.Count > 0 || Current.event_list.Count > 0;

    private Dictionary<string, int> Index => ConfigStore.GetJson<Dictionary<string, int>>(indexKey) ?? [];

    /// <summary>Queues the batches of earlier runs, oldest first; one that cannot be read is dropped.</summary>
    public void Load()
    {
        foreach (var id in Index.Keys.Order(StringComparer.Ordinal))
        {
            if (ConfigStore.GetJson<EventBatch>(id) is { } batch && batch.batch_id == id)
                Pending.Enqueue(batch);
            else
                Delete(id);
        }
        if (Pending.Count == 0)
            ConfigLogger.Log($"No pending {(isCritical ? "critical " : "")}batches found");
    }

    /// <summary>Stores a batch for the first time. Ids are milliseconds, so one that is taken moves on to the next.</summary>
    public void SaveNew(EventBatch batch)
    {
        while (Store.Has(batch.batch_id))
            batch.SetBatchId(batch.batch_ts + 1);
        var index = Index;
        index[batch.batch_id] = 1;
        ConfigStore.SetJson(indexKey, index);
        ConfigStore.SetJson(batch.batch_id, batch);
    }

    public void Add(CollectedEvent logged)
    {
        Current.event_list.Add(logged);
        if (Current.event_list.Count == 1)
            SaveNew(Current);
        else
            ConfigStore.SetJson(Current.batch_id, Current);
    }

    /// <summary>Gives a batch another time, and with it another id and place in the store.</summary>
    public void Restamp(EventBatch batch, long timestamp, string? sessionId)
    {
        var isStored = batch.event_list.Count > 0;
        if (isStored)
            Delete(batch.batch_id);
        ConfigLogger.Log($"old session id: {batch.session_id} | new session id: {sessionId}");
        batch.session_id = sessionId;
        batch.SetBatchId(timestamp);
        if (isStored)
            SaveNew(batch);
    }

    public void DropOldestAbove(int count)
    {
        while (Pending.Count > count)
            Delete(Pending.Dequeue().batch_id);
    }

    public void Delete(string batchId)
    {
        Store.Delete(batchId);
        var index = Index;
        if (index.Remove(batchId))
            ConfigStore.SetJson(indexKey, index);
    }
}
