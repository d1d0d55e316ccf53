/*
 * Puts logged events into the current batch of the critical or non-critical queue, and moves that
 * batch to the pending ones when it is full or due to be sent. EnqueueCurrentBatch closes a batch
 * and opens its successor in one step; the sending code calls it too, before it empties the
 * pending queues. The limits start with defaults and can be changed while events are collected.
 */
namespace ConfigSdk;

// Adds events to batches, and limits the size and the number of the batches.
public partial class AnalyticsEventSender
{
    public int MaxEventsPerBatch { get; private set; } = 50;
    public int MaxEventsPerCriticalBatch { get; private set; } = 50;
    public int SendIntervalMs { get; private set; } = 120_000;
    public int MaxSavedBatchCount { get; private set; } = 20;
    public int MaxSendAttempts { get; private set; } = 5;

    public void UpdateBatchLimits(
        int? maxEventsPerBatch,
        int? maxEventsPerCriticalBatch,
        int? sendIntervalMillis,
        int? maxSavedBatchCount,
        int? maxSendAttempts
    )
    {
        // Raises values that are too low to a minimum: 3 events become 10, and 5,000 ms become
        // 30,000.
        MaxEventsPerBatch = Math.Max(10, maxEventsPerBatch ?? MaxEventsPerBatch);
        MaxEventsPerCriticalBatch = Math.Max(10, maxEventsPerCriticalBatch ?? MaxEventsPerCriticalBatch);
        SendIntervalMs = Math.Max(30_000, sendIntervalMillis ?? SendIntervalMs);
        MaxSavedBatchCount = Math.Max(5, maxSavedBatchCount ?? MaxSavedBatchCount);
        // Has no minimum. With 0, a batch is deleted after its first failure.
        MaxSendAttempts = maxSendAttempts ?? MaxSendAttempts;
        ConfigLogger.Log(
            $"Batch constants: {MaxEventsPerBatch}, {MaxEventsPerCriticalBatch}, {SendIntervalMs}, {MaxSavedBatchCount}, {MaxSendAttempts}"
        );
    }

    public void LogEvent(string eventName, IReadOnlyList<AnalyticsEventParameter>? parameters) =>
        LogEvents([CreateEvent(eventName, parameters)]);

    public void LogEvents(IEnumerable<CollectedAnalyticsEvent> events)
    {
        foreach (var logged in events)
        {
            _nonCriticalEventQueue.AddEvent(logged);
            // Checked after every event, so replaying 120 events with a limit of 50 closes two
            // batches and leaves 20 events in the current one.
            if (_nonCriticalEventQueue.CurrentBatch.event_list.Count < MaxEventsPerBatch)
                continue;
            EnqueueCurrentBatch(_nonCriticalEventQueue);
            CheckConnectionAndSendEvents(onlyCritical: false);
        }
    }

    /// <summary>Adds a critical event. If the device is online, the event is sent immediately in its own batch.</summary>
    public void LogCriticalEvent(string eventName, IReadOnlyList<AnalyticsEventParameter>? parameters)
    {
        _criticalEventQueue.AddEvent(CreateEvent(eventName, parameters));
        // While a round is running, a new one can't start, so the batch is queued for the running
        // loop to pick up. Offline, events gather until the limit is reached.
        if (_isSending || Device.IsOnline || _criticalEventQueue.CurrentBatch.event_list.Count >= MaxEventsPerCriticalBatch)
            EnqueueCurrentBatch(_criticalEventQueue);
        if (Device.IsOnline)
            CheckConnectionAndSendEvents(onlyCritical: true);
    }

    private void EnqueueCurrentBatch(AnalyticsBatchQueue queue)
    {
        if (queue.CurrentBatch.event_list.Count == 0)
            return;
        queue.PendingBatches.Enqueue(queue.CurrentBatch);
        // Copies the session properties as they are now; later changes reach only the batch after
        // this one.
        queue.CurrentBatch = AnalyticsEventBatch.Create(_sessionProperties);
        if (!queue.IsForCriticalEvents)
            queue.LimitPendingBatchCount(MaxSavedBatchCount);
    }
}
