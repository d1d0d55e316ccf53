/*
 * Gathers logged events in a normal and a critical queue and passes the batches on for sending.
 * `CreateEvent` adds the screen, user properties and online state, `AddEvent` saves the batch with
 * each new event, and `EnqueueCurrentBatch` puts a fresh batch in place of one that is ready. The
 * constructor loads the batches of earlier sessions and only then starts the first run and the
 * periodic loop. Those share the queues, the session properties and `_isSending` with the logging
 * methods.
 */
namespace ConfigSdk;

/// <summary>Collects events in batches, which are saved until they are sent.</summary>
public partial class EventCollectorHandler
{
    private const string UserPropertiesKey = "UserProperties";

    private readonly Dictionary<string, object?> _sessionProperties;
    private readonly Dictionary<string, string> _userProperties;
    private readonly EventBatchQueue _normalQueue;
    private readonly EventBatchQueue _criticalQueue;
    private readonly string _secretKey;
    private string? _currentScreen;
    private string? _previousScreen;
    private bool _isSessionOnline;
    private bool _isEnabled = true;
    private bool _hasTimeCheat;

    public EventCollectorHandler(string userId, string app, string version, string? advertisingId, string secretKey)
    {
        _secretKey = secretKey;
        // `sessionId` must exist from the start, because `RequeueFailedBatches` reads it by key,
        // and a missing key would throw. `CorrectTimesAndSendBatches` fills in the real one.
        _sessionProperties = new()
        {
            ["user_id"] = userId,
            ["app"] = app,
            ["version"] = version,
            ["advertising_id"] = advertisingId,
            ["sessionId"] = "",
        };
        _userProperties = ConfigStore.GetJson<Dictionary<string, string>>(UserPropertiesKey) ?? [];
        _normalQueue = new("PendingBatches", isCritical: false, EventBatch.Create(_sessionProperties));
        _criticalQueue = new("PendingCriticalBatches", isCritical: true, EventBatch.Create(_sessionProperties));
        _criticalQueue.LoadStoredBatches();
        _normalQueue.LoadStoredBatches();
        // The limit is still the initial 20 here, because `UpdateBatchLimits` can't be called
        // before the constructor ends.
        _normalQueue.DeleteOldestBatches(MaxBatchCount);
        // Must come after the loading, because this call and the next run up to their first await
        // within the constructor and use the fields set above.
        StartSendingIfIdle(CorrectTimesAndSendBatches);
        SendPeriodically().FireAndForget();
    }

    public int MaxEventsPerBatch { get; private set; } = 50;
    public int MaxEventsPerCriticalBatch { get; private set; } = 50;
    public int SendIntervalMs { get; private set; } = 120_000;
    public int MaxBatchCount { get; private set; } = 20;
    public int MaxSendAttempts { get; private set; } = 5;

    /// <summary>
    /// Null keeps a limit, and values that are too low are raised: a `batchSize` of 3 gives 10, and
    /// an interval of 5,000 gives 30,000. `attemptCount` has no minimum. With 0, a batch is deleted
    /// after its first failure.
    /// </summary>
    public void UpdateBatchLimits(int? batchSize, int? criticalBatchSize, int? sendIntervalMillis, int? batchCount, int? attemptCount)
    {
        MaxEventsPerBatch = Math.Max(10, batchSize ?? MaxEventsPerBatch);
        MaxEventsPerCriticalBatch = Math.Max(10, criticalBatchSize ?? MaxEventsPerCriticalBatch);
        SendIntervalMs = Math.Max(30_000, sendIntervalMillis ?? SendIntervalMs);
        MaxBatchCount = Math.Max(5, batchCount ?? MaxBatchCount);
        MaxSendAttempts = attemptCount ?? MaxSendAttempts;
        ConfigLogger.Log(
            $"Batch constants: {MaxEventsPerBatch}, {MaxEventsPerCriticalBatch}, {SendIntervalMs}, {MaxBatchCount}, {MaxSendAttempts}"
        );
    }

    public void LogEvent(string eventName, IReadOnlyList<CollectedParam>? parameters) => LogEvents([CreateEvent(eventName, parameters)]);

    public void LogEvents(IEnumerable<CollectedEvent> events)
    {
        foreach (var logged in events)
        {
            _normalQueue.AddEvent(logged);
            if (_normalQueue.CurrentBatch.event_list.Count < MaxEventsPerBatch)
                continue;
            // With a limit of 50, the 50th event closes the batch. If a run is in progress, the
            // call after this starts nothing, and the batch waits in the queue for that run or a
            // later one.
            EnqueueCurrentBatch(_normalQueue);
            CheckConnectionAndSendEvents(onlyCritical: false);
        }
    }

    /// <summary>Adds a critical event. If the device is online, it is sent immediately in its own batch.</summary>
    public void LogCriticalEvent(string eventName, IReadOnlyList<CollectedParam>? parameters)
    {
        _criticalQueue.AddEvent(CreateEvent(eventName, parameters));
        // A run in progress looks for critical batches after each send, but only in the queue, so
        // the event has to be moved there. When offline and idle, critical events gather until
        // their batch is full.
        if (_isSending || Device.IsOnline || _criticalQueue.CurrentBatch.event_list.Count >= MaxEventsPerCriticalBatch)
            EnqueueCurrentBatch(_criticalQueue);
        if (Device.IsOnline)
            CheckConnectionAndSendEvents(onlyCritical: true);
    }

    public void SetUserProperty(string key, string value)
    {
        // Properties are set before each report, so only changes are saved.
        if (_userProperties.GetValueOrDefault(key) == value)
            return;
        _userProperties[key] = value;
        ConfigStore.SetJson(UserPropertiesKey, _userProperties);
    }

    public void SetSessionProperty(string key, object? value) => _sessionProperties[key] = value;

    /// <summary>
    /// The right side is read before either field changes, so after screens A and B the previous
    /// one is A.
    /// </summary>
    public void SetCurrentScreen(string screenName) => (_previousScreen, _currentScreen) = (_currentScreen, screenName);

    public void SetEnabled(bool enabled) => _isEnabled = enabled;

    public void SetHasTimeCheat(bool timeCheat) => _hasTimeCheat = timeCheat;

    private CollectedEvent CreateEvent(string eventName, IReadOnlyList<CollectedParam>? parameters)
    {
        // Builds a new list, so the caller's parameters stay unchanged.
        if (_hasTimeCheat)
            parameters = [.. parameters ?? [], new("time_cheat", Value: true)];
        var logged = CollectedEvent.Create(eventName, parameters);
        // Takes the saved text, so the event keeps the properties of this moment, even if they
        // change before it is sent.
        logged.up = Store.GetString(UserPropertiesKey);
        logged.screen = logged.screen_class = _currentScreen;
        logged.previous_screen = logged.previous_screen_class = _previousScreen;
        logged.is_online = _isSessionOnline;
        return logged;
    }

    private void EnqueueCurrentBatch(EventBatchQueue queue)
    {
        // A batch is first saved with its first event, so an empty one has nothing to send or
        // delete.
        if (queue.CurrentBatch.event_list.Count == 0)
            return;
        queue.PendingBatches.Enqueue(queue.CurrentBatch);
        // Without a new batch, later events would be added to the one that is already waiting.
        queue.CurrentBatch = EventBatch.Create(_sessionProperties);
        // With a limit of 20, the 21st normal batch pushes out the oldest, which is deleted from
        // storage too. Critical batches are not limited.
        if (!queue.IsCritical)
            queue.DeleteOldestBatches(MaxBatchCount);
    }
}
