/*
 * Keeps the state that batching, time correction and sending share: the two queues, the session
 * properties for new batches, and the user properties and screens for new events. The constructor
 * loads the saved batches and then starts a first round and the periodic loop, so a new instance
 * is active at once. CreateEvent adds the state of the moment to each event it builds.
 */
namespace ConfigSdk;

/// <summary>Collects events in batches, which are saved until they are sent.</summary>
public partial class AnalyticsEventSender
{
    private const string UserPropertiesStoreKey = "UserProperties";

    private readonly Dictionary<string, object?> _sessionProperties;
    private readonly Dictionary<string, string> _userProperties;
    private readonly AnalyticsBatchQueue _nonCriticalEventQueue;
    private readonly AnalyticsBatchQueue _criticalEventQueue;
    private readonly string _signatureKey;
    private string? _currentScreen;
    private string? _previousScreen;
    /// <summary>
    /// Tells whether the server was reached in this session, not whether the device is online now.
    /// SetSessionOfNewEvents updates it.
    /// </summary>
    private bool _wasServerReachedInSession;
    private bool _isCollectingEnabled = true;
    private bool _wasDeviceClockChanged;

    public AnalyticsEventSender(string userId, string app, string version, string? advertisingId, string secretKey)
    {
        _signatureKey = secretKey;
        // Must be filled before the queues are created, because AnalyticsEventBatch.Create
        // requires these keys. The session id stays empty until the time service is ready.
        _sessionProperties = new()
        {
            ["user_id"] = userId,
            ["app"] = app,
            ["version"] = version,
            ["advertising_id"] = advertisingId,
            ["sessionId"] = "",
        };
        _userProperties = ConfigSdkKeyValueStore.GetJson<Dictionary<string, string>>(UserPropertiesStoreKey) ?? [];
        _nonCriticalEventQueue = new("PendingBatches", isCritical: false, AnalyticsEventBatch.Create(_sessionProperties));
        _criticalEventQueue = new("PendingCriticalBatches", isCritical: true, AnalyticsEventBatch.Create(_sessionProperties));
        // The saved batches must be queued before the first round starts, so that it can correct
        // their times and send them. Only the non-critical queue is cut to the limit.
        _criticalEventQueue.LoadSavedBatches();
        _nonCriticalEventQueue.LoadSavedBatches();
        _nonCriticalEventQueue.LimitPendingBatchCount(MaxSavedBatchCount);
        StartSendingIfIdle(CorrectEventTimesAndSendBatches);
        SendBatchesPeriodically().FireAndForget();
    }

    public void SetUserProperty(string key, string value)
    {
        // The game sets the properties before each report, so they are only saved if they have changed.
        if (_userProperties.GetValueOrDefault(key) == value)
            return;
        _userProperties[key] = value;
        ConfigSdkKeyValueStore.SetJson(UserPropertiesStoreKey, _userProperties);
    }

    public void SetSessionProperty(string key, object? value) => _sessionProperties[key] = value;

    /// <summary>
    /// Both old values are read before either is written: after "Menu" and then "Shop", the
    /// previous screen is "Menu".
    /// </summary>
    public void SetCurrentScreen(string screenName) => (_previousScreen, _currentScreen) = (_currentScreen, screenName);

    public void SetCollectingEnabled(bool enabled) => _isCollectingEnabled = enabled;

    public void SetDeviceClockChanged(bool wasChanged) => _wasDeviceClockChanged = wasChanged;

    private CollectedAnalyticsEvent CreateEvent(string eventName, IReadOnlyList<AnalyticsEventParameter>? parameters)
    {
        // Builds a new list, so the caller's list stays unchanged, and null becomes a list with
        // just this parameter.
        if (_wasDeviceClockChanged)
            parameters = [.. parameters ?? [], new("time_cheat", Value: true)];
        var logged = CollectedAnalyticsEvent.Create(eventName, parameters);
        logged.up = KeyValueStore.GetString(UserPropertiesStoreKey);
        logged.screen = logged.screen_class = _currentScreen;
        logged.previous_screen = logged.previous_screen_class = _previousScreen;
        logged.is_online = _wasServerReachedInSession;
        return logged;
    }
}
