namespace ConfigSdk;

/// <summary>
/// Gives access to the SDK's event collector. Events that are logged before <see cref="InitializeCollector"/> are kept until then.
/// </summary>
public static class AnalyticsEventCollector
{
    private static readonly List<CollectedAnalyticsEvent> EventsLoggedBeforeInitialization = [];
    private static readonly Dictionary<string, string> UserPropertiesSetBeforeInitialization = [];
    private static AnalyticsEventSender? _sender;
    private static bool _isDisabled;

    public static bool IsInitialized => _sender is not null;

    private static AnalyticsEventSender? ActiveSender => _isDisabled ? null : _sender;

    public static void InitializeCollector(string userId, string app, string version, string? advertisingId, bool enabled, string secretKey)
    {
        if (IsInitialized)
            return;
        ConfigLogger.Log("Initializing [EventCollectorService]");
        _isDisabled = !enabled;
        if (enabled)
        {
            TimeCorrectionService.Initialize(savesPreviousSessions: true);
            TimeCorrectionService.ActiveHandler?.DeviceClockChangeDetected += SetDeviceClockChanged;
            _sender = new(userId, app, version, advertisingId, secretKey);
            _sender.LogEvents(EventsLoggedBeforeInitialization);
            foreach (var (key, value) in UserPropertiesSetBeforeInitialization)
                _sender.SetUserProperty(key, value);
        }
        EventsLoggedBeforeInitialization.Clear();
        UserPropertiesSetBeforeInitialization.Clear();
        ConfigLogger.Log("Initialized [EventCollectorService]");
    }

    /// <summary>Removes the event collector and the time service.</summary>
    public static void Destroy()
    {
        _sender = null;
        TimeCorrectionService.Destroy();
    }

    public static void LogEvent(string eventName, IReadOnlyList<AnalyticsEventParameter>? parameters = null, bool isCritical = false)
    {
        if (_isDisabled)
            return;
        if (_sender is null)
            EventsLoggedBeforeInitialization.Add(CollectedAnalyticsEvent.Create(eventName, parameters));
        else if (isCritical)
            _sender.LogCriticalEvent(eventName, parameters);
        else
            _sender.LogEvent(eventName, parameters);
    }

    public static void SetUserProperty(string key, string value)
    {
        if (!_isDisabled && !IsInitialized)
            UserPropertiesSetBeforeInitialization[key] = value;
        ActiveSender?.SetUserProperty(key, value);
    }

    public static void SetSessionProperty(string key, object? value) => ActiveSender?.SetSessionProperty(key, value);

    public static void SetCurrentScreen(string screenName) => ActiveSender?.SetCurrentScreen(screenName);

    /// <summary>Changes the limits for batches. Limits that are null stay unchanged.</summary>
    public static void UpdateBatchLimits(
        int? maxEventsPerBatch = null,
        int? maxEventsPerCriticalBatch = null,
        int? sendIntervalMillis = null,
        int? maxSavedBatchCount = null,
        int? maxSendAttempts = null
    ) => _sender?.UpdateBatchLimits(maxEventsPerBatch, maxEventsPerCriticalBatch, sendIntervalMillis, maxSavedBatchCount, maxSendAttempts);

    public static void OnApplicationPause() => ActiveSender?.OnApplicationPause();

    public static void OnApplicationQuit() => ActiveSender?.OnApplicationQuit();

    public static void SetDeviceClockChanged(bool wasChanged) => _sender?.SetDeviceClockChanged(wasChanged);

    public static void SetCollectingEnabled(bool enabled)
    {
        _isDisabled = !enabled;
        _sender?.SetCollectingEnabled(enabled);
    }
}
