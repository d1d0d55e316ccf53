namespace ConfigSdk;

/// <summary>Collects events in batches, which are saved until they are sent.</summary>
public partial class AnalyticsEventSender
{
    private const string UserPropertiesStoreKey = "UserProperties";

    private readonly Dictionary<string, object?> _sessionProperties;
    private readonly Dictionary<string, string> _userProperties;
    private readonly AnalyticsBatchQueue _normalEventQueue;
    private readonly AnalyticsBatchQueue _criticalEventQueue;
    private readonly string _signatureKey;
    private string? _currentScreen;
    private string? _previousScreen;
    private bool _wasServerReachedInSession;
    private bool _isCollectingEnabled = true;
    private bool _wasDeviceClockChanged;

    public AnalyticsEventSender(string userId, string app, string version, string? advertisingId, string secretKey)
    {
        _signatureKey = secretKey;
        _sessionProperties = new()
        {
            ["user_id"] = userId,
            ["app"] = app,
            ["version"] = version,
            ["advertising_id"] = advertisingId,
            ["sessionId"] = "",
        };
        _userProperties = ConfigSdkStore.GetJson<Dictionary<string, string>>(UserPropertiesStoreKey) ?? [];
        _normalEventQueue = new("PendingBatches", isCritical: false, AnalyticsEventBatch.Create(_sessionProperties));
        _criticalEventQueue = new("PendingCriticalBatches", isCritical: true, AnalyticsEventBatch.Create(_sessionProperties));
        _criticalEventQueue.LoadSavedBatches();
        _normalEventQueue.LoadSavedBatches();
        _normalEventQueue.LimitPendingBatchCount(MaxSavedBatchCount);
        StartSendingIfIdle(CorrectEventTimesAndSendBatches);
        SendBatchesPeriodically().FireAndForget();
    }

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
        MaxEventsPerBatch = Math.Max(10, maxEventsPerBatch ?? MaxEventsPerBatch);
        MaxEventsPerCriticalBatch = Math.Max(10, maxEventsPerCriticalBatch ?? MaxEventsPerCriticalBatch);
        SendIntervalMs = Math.Max(30_000, sendIntervalMillis ?? SendIntervalMs);
        MaxSavedBatchCount = Math.Max(5, maxSavedBatchCount ?? MaxSavedBatchCount);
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
            _normalEventQueue.AddEvent(logged);
            if (_normalEventQueue.CurrentBatch.event_list.Count < MaxEventsPerBatch)
                continue;
            EnqueueCurrentBatch(_normalEventQueue);
            CheckConnectionAndSendEvents(onlyCritical: false);
        }
    }

    /// <summary>Adds a critical event. If the device is online, the event is sent immediately in its own batch.</summary>
    public void LogCriticalEvent(string eventName, IReadOnlyList<AnalyticsEventParameter>? parameters)
    {
        _criticalEventQueue.AddEvent(CreateEvent(eventName, parameters));
        if (_isSending || Device.IsOnline || _criticalEventQueue.CurrentBatch.event_list.Count >= MaxEventsPerCriticalBatch)
            EnqueueCurrentBatch(_criticalEventQueue);
        if (Device.IsOnline)
            CheckConnectionAndSendEvents(onlyCritical: true);
    }

    public void SetUserProperty(string key, string value)
    {
        // The game sets the properties before each report, so they are only saved if they have changed.
        if (_userProperties.GetValueOrDefault(key) == value)
            return;
        _userProperties[key] = value;
        ConfigSdkStore.SetJson(UserPropertiesStoreKey, _userProperties);
    }

    public void SetSessionProperty(string key, object? value) => _sessionProperties[key] = value;

    public void SetCurrentScreen(string screenName) => (_previousScreen, _currentScreen) = (_currentScreen, screenName);

    public void SetCollectingEnabled(bool enabled) => _isCollectingEnabled = enabled;

    public void SetDeviceClockChanged(bool wasChanged) => _wasDeviceClockChanged = wasChanged;

    private CollectedAnalyticsEvent CreateEvent(string eventName, IReadOnlyList<AnalyticsEventParameter>? parameters)
    {
        if (_wasDeviceClockChanged)
            parameters = [.. parameters ?? [], new("time_cheat", Value: true)];
        var logged = CollectedAnalyticsEvent.Create(eventName, parameters);
        logged.up = Store.GetString(UserPropertiesStoreKey);
        logged.screen = logged.screen_class = _currentScreen;
        logged.previous_screen = logged.previous_screen_class = _previousScreen;
        logged.is_online = _wasServerReachedInSession;
        return logged;
    }

    private void EnqueueCurrentBatch(AnalyticsBatchQueue queue)
    {
        if (queue.CurrentBatch.event_list.Count == 0)
            return;
        queue.PendingBatches.Enqueue(queue.CurrentBatch);
        queue.CurrentBatch = AnalyticsEventBatch.Create(_sessionProperties);
        if (!queue.IsForCriticalEvents)
            queue.LimitPendingBatchCount(MaxSavedBatchCount);
    }
}
