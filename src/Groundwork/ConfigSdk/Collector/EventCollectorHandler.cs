namespace ConfigSdk;

/// <summary>Gathers events into batches that survive a restart.</summary>
public partial class EventCollectorHandler
{
    private const string UserPropertiesKey = "UserProperties";

    private readonly Dictionary<string, object?> _sessionProperties;
    private readonly Dictionary<string, string> _userProperties;
    private readonly BatchLane _normal;
    private readonly BatchLane _critical;
    private readonly string _secretKey;
    private string? _currentScreen;
    private string? _previousScreen;
    private bool _isSessionOnline;
    private bool _isEnabled = true;
    private bool _timeCheat;

    public EventCollectorHandler(string userId, string app, string version, string? advertisingId, string secretKey)
    {
        _secretKey = secretKey;
        _sessionProperties = new()
        {
            ["user_id"] = userId,
            ["app"] = app,
            ["version"] = version,
            ["advertising_id"] = advertisingId,
            ["sessionId"] = "",
        };
        _userProperties = ConfigStore.GetJson<Dictionary<string, string>>(UserPropertiesKey) ?? [];
        _normal = new("PendingBatches", isCritical: false, EventBatch.Begin(_sessionProperties));
        _critical = new("PendingCriticalBatches", isCritical: true, EventBatch.Begin(_sessionProperties));
        _critical.Load();
        _normal.Load();
        _normal.DropOldestAbove(MaxBatchCount);
        Run(FixAndSendPendingBatches);
        RunTimer().Forget();
    }

    public int MaxBatchSize { get; private set; } = 50;
    public int MaxCriticalBatchSize { get; private set; } = 50;
    public int MaxSendInterval { get; private set; } = 120_000;
    public int MaxBatchCount { get; private set; } = 20;
    public int MaxAttemptNumber { get; private set; } = 5;

    public void UpdateBatchConstants(int? batchSize, int? criticalBatchSize, int? sendIntervalMillis, int? batchCount, int? attemptCount)
    {
        MaxBatchSize = Math.Max(10, batchSize ?? MaxBatchSize);
        MaxCriticalBatchSize = Math.Max(10, criticalBatchSize ?? MaxCriticalBatchSize);
        MaxSendInterval = Math.Max(30_000, sendIntervalMillis ?? MaxSendInterval);
        MaxBatchCount = Math.Max(5, batchCount ?? MaxBatchCount);
        MaxAttemptNumber = attemptCount ?? MaxAttemptNumber;
        ConfigLogger.Log(
            $"Batch constants: {MaxBatchSize}, {MaxCriticalBatchSize}, {MaxSendInterval}, {MaxBatchCount}, {MaxAttemptNumber}"
        );
    }

    public void LogEvent(string eventName, IReadOnlyList<CollectedParam>? parameters) => LogEvents([Stamped(eventName, parameters)]);

    public void LogEvents(IEnumerable<CollectedEvent> events)
    {
        foreach (var logged in events)
        {
            _normal.Add(logged);
            if (_normal.Current.event_list.Count < MaxBatchSize)
                continue;
            CloseCurrent(_normal);
            CheckConnectionAndSendEvents(onlyCrit: false);
        }
    }

    /// <summary>Sent at once in a batch of its own; only offline do critical events gather.</summary>
    public void LogEventCritical(string eventName, IReadOnlyList<CollectedParam>? parameters)
    {
        _critical.Add(Stamped(eventName, parameters));
        if (_sendingBatches || Device.IsOnline || _critical.Current.event_list.Count >= MaxCriticalBatchSize)
            CloseCurrent(_critical);
        if (Device.IsOnline)
            CheckConnectionAndSendEvents(onlyCrit: true);
    }

    public void SetUserProperty(string key, string value)
    {
        // They are set before each report.
        if (_userProperties.GetValueOrDefault(key) == value)
            return;
        _userProperties[key] = value;
        ConfigStore.SetJson(UserPropertiesKey, _userProperties);
    }

    public void SetSessionProperty(string key, object? value) => _sessionProperties[key] = value;

    public void SetCurrentScreen(string screenName) => (_previousScreen, _currentScreen) = (_currentScreen, screenName);

    public void SetStatus(bool enabled) => _isEnabled = enabled;

    public void SetTimeCheat(bool timeCheat) => _timeCheat = timeCheat;

    private CollectedEvent Stamped(string eventName, IReadOnlyList<CollectedParam>? parameters)
    {
        var logged = CollectedEvent.Now(eventName, _timeCheat ? [.. parameters ?? [], new("time_cheat", Value: true)] : parameters);
        logged.up = Store.GetString(UserPropertiesKey);
        logged.screen = logged.screen_class = _currentScreen;
        logged.previous_screen = logged.previous_screen_class = _previousScreen;
        logged.is_online = _isSessionOnline;
        return logged;
    }

    private void CloseCurrent(BatchLane lane)
    {
        if (lane.Current.event_list.Count == 0)
            return;
        lane.Pending.Enqueue(lane.Current);
        lane.Current = EventBatch.Begin(_sessionProperties);
        if (!lane.IsCritical)
            lane.DropOldestAbove(MaxBatchCount);
    }
}
