/*
 * Passes the game's calls to a single `EventCollectorHandler` and decides what happens while there
 * is none. Before `Init`, events and user properties are held in two collections, which `Init`
 * hands over and empties. Screens and session properties set before `Init` are dropped. While
 * `_isDisabled` is set, `Active` is null, and new events are ignored instead of held.
 */
namespace ConfigSdk;

/// <summary>The front door of the SDK's own event collector. What is logged before <see cref="Init"/> waits for it.</summary>
public static class EventCollectorService
{
    private static readonly List<CollectedEvent> WaitingEvents = [];
    private static readonly Dictionary<string, string> WaitingUserProperties = [];
    private static EventCollectorHandler? _instance;
    private static bool _isDisabled;

    public static bool IsInitialized => _instance is not null;

    private static EventCollectorHandler? Active => _isDisabled ? null : _instance;

    public static void Init(string userId, string app, string version, string? advertisingId, bool enabled, string secretKey)
    {
        if (IsInitialized)
            return;
        ConfigLogger.Log("Initializing [EventCollectorService]");
        // If `enabled` is false, no instance is created and `IsInitialized` stays false, so a
        // later `Init` can still start the collector.
        _isDisabled = !enabled;
        if (enabled)
        {
            // The clock has to come first, because the handler's constructor starts a run that
            // waits for it and takes the session from it.
            TimeCorrectionService.Initialize(savePrevSessions: true);
            TimeCorrectionService.Active?.OnTimeCheatDetected += SetTimeCheat;
            _instance = new(userId, app, version, advertisingId, secretKey);
            _instance.LogEvents(WaitingEvents);
            foreach (var (key, value) in WaitingUserProperties)
                _instance.SetUserProperty(key, value);
        }
        // Also emptied if collecting is disabled, so what was waiting is then dropped.
        WaitingEvents.Clear();
        WaitingUserProperties.Clear();
        ConfigLogger.Log("Initialized [EventCollectorService]");
    }

    /// <summary>The next <see cref="Init"/> begins anew, also with the clock.</summary>
    public static void Destroy()
    {
        // `_isDisabled` keeps its value. If it is false, events logged from now on wait for the
        // next `Init`.
        _instance = null;
        TimeCorrectionService.Destroy();
    }

    public static void LogEvent(string eventName, IReadOnlyList<CollectedParam>? parameters = null, bool isCritical = false)
    {
        if (_isDisabled)
            return;
        // `isCritical` isn't kept for waiting events, so `Init` adds them to the normal queue.
        if (_instance is null)
            WaitingEvents.Add(CollectedEvent.Now(eventName, parameters));
        else if (isCritical)
            _instance.LogEventCritical(eventName, parameters);
        else
            _instance.LogEvent(eventName, parameters);
    }

    public static void SetUserProperty(string key, string value)
    {
        // Only the last value of each key waits for `Init`.
        if (!_isDisabled && !IsInitialized)
            WaitingUserProperties[key] = value;
        Active?.SetUserProperty(key, value);
    }

    public static void SetSessionProperty(string key, object? value) => Active?.SetSessionProperty(key, value);

    public static void SetCurrentScreen(string screenName) => Active?.SetCurrentScreen(screenName);

    /// <summary>Limits left out stay as they are.</summary>
    public static void UpdateBatchConstants(
        int? batchSize = null,
        int? criticalBatchSize = null,
        int? sendIntervalMillis = null,
        int? batchCount = null,
        int? attemptCount = null
    ) => _instance?.UpdateBatchConstants(batchSize, criticalBatchSize, sendIntervalMillis, batchCount, attemptCount);

    public static void OnPause() => Active?.OnPause();

    public static void OnQuit() => Active?.OnQuit();

    public static void SetTimeCheat(bool timeCheat) => _instance?.SetTimeCheat(timeCheat);

    public static void SetStatus(bool enabled)
    {
        // This works before `Init` too: with false, events are dropped instead of waiting. `Init`
        // then replaces the setting with its own `enabled`.
        _isDisabled = !enabled;
        _instance?.SetStatus(enabled);
    }
}
