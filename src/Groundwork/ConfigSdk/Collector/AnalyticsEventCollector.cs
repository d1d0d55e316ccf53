/*
 * Passes calls on to one AnalyticsEventSender, which is held in the CollectorState of the current
 * game. Until InitializeCollector creates the sender, events and user properties are buffered in
 * that state; initialization replays them into the sender and empties the buffers. Session
 * properties, the current screen and the batch limits are not buffered, so setting them has an
 * effect only once there is a sender. While collecting is disabled, new events and property
 * changes are dropped before they reach the sender.
 */
namespace ConfigSdk;

/// <summary>
/// Gives access to the SDK's event collector. Events that are logged before <see cref="InitializeCollector"/> are kept until then.
/// </summary>
public static class AnalyticsEventCollector
{
    private static readonly PerGame<CollectorState> GameState = new(static () => new());

    public static bool IsInitialized => State.Sender is not null;

    private static CollectorState State => GameState.Value;

    /// <summary>
    /// Null before initialization and while collecting is disabled, so calls through it do nothing
    /// then. Members that must also reach a disabled sender use State.Sender instead.
    /// </summary>
    private static AnalyticsEventSender? ActiveSender => State.IsDisabled ? null : State.Sender;

    public static void InitializeCollector(string userId, string app, string version, string? advertisingId, bool enabled, string secretKey)
    {
        // A repeated call is ignored even if its arguments differ. After a call with enabled set
        // to false there is still no sender, so a later call can create one.
        if (IsInitialized)
            return;
        ConfigLogger.Log("Initializing [EventCollectorService]");
        State.IsDisabled = !enabled;
        if (enabled)
        {
            // Comes before the sender is created, because the sender's constructor already asks
            // this service for the time of its first batches.
            TimeCorrectionService.Initialize(savesPreviousSessions: true);
            TimeCorrectionService.ActiveHandler?.DeviceClockChangeDetected += SetDeviceClockChanged;
            State.Sender = new(userId, app, version, advertisingId, secretKey);
            // The buffered events keep the id and time they got when they were logged. They go to
            // the non-critical queue, whatever isCritical was.
            State.Sender.LogEvents(State.EventsLoggedBeforeInitialization);
            foreach (var (key, value) in State.UserPropertiesSetBeforeInitialization)
                State.Sender.SetUserProperty(key, value);
        }
        // Also runs when collecting is disabled, so that events buffered until then are discarded.
        State.EventsLoggedBeforeInitialization.Clear();
        State.UserPropertiesSetBeforeInitialization.Clear();
        ConfigLogger.Log("Initialized [EventCollectorService]");
    }

    public static void LogEvent(string eventName, IReadOnlyList<AnalyticsEventParameter>? parameters = null, bool isCritical = false)
    {
        if (State.IsDisabled)
            return;
        // The event is created now and not at initialization, so its timestamp is the moment of
        // logging.
        if (State.Sender is null)
            State.EventsLoggedBeforeInitialization.Add(CollectedAnalyticsEvent.Create(eventName, parameters));
        else if (isCritical)
            State.Sender.LogCriticalEvent(eventName, parameters);
        else
            State.Sender.LogEvent(eventName, parameters);
    }

    public static void SetUserProperty(string key, string value)
    {
        if (!State.IsDisabled && !IsInitialized)
            State.UserPropertiesSetBeforeInitialization[key] = value;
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
    ) =>
        State.Sender?.UpdateBatchLimits(
            maxEventsPerBatch,
            maxEventsPerCriticalBatch,
            sendIntervalMillis,
            maxSavedBatchCount,
            maxSendAttempts
        );

    public static void OnApplicationPause() => ActiveSender?.OnApplicationPause();

    public static void OnApplicationQuit() => ActiveSender?.OnApplicationQuit();

    public static void SetDeviceClockChanged(bool wasChanged) => State.Sender?.SetDeviceClockChanged(wasChanged);

    /// <summary>
    /// Before initialization this only sets the flag, which InitializeCollector later overwrites
    /// with its own argument.
    /// </summary>
    public static void SetCollectingEnabled(bool enabled)
    {
        State.IsDisabled = !enabled;
        State.Sender?.SetCollectingEnabled(enabled);
    }

    private sealed class CollectorState
    {
        public readonly List<CollectedAnalyticsEvent> EventsLoggedBeforeInitialization = [];
        public readonly Dictionary<string, string> UserPropertiesSetBeforeInitialization = [];
        public AnalyticsEventSender? Sender;
        public bool IsDisabled;
    }
}
