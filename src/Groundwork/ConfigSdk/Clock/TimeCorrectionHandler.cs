/*
 * Keeps the uptime, device time and calculated time of the running session and advances them
 * together. The constructor reads the session saved last and starts to request the server's time
 * without waiting for it. After the first attempt, RecalculateSessionTimes sets the times from the
 * server or, if it did not answer, from the last session. From then on, OnUpdate adds the elapsed
 * time and AddPauseDurationToSessionTimes adds pauses. Both save the session, so that the next one
 * can continue from it.
 */
namespace ConfigSdk;

/// <summary>Calculates the time from the device's uptime, its clock and the server's time.</summary>
public partial class TimeCorrectionHandler
{
    private const string LatestSessionStoreKey = "lastSessionData";
    private const int MaxClockDriftSeconds = 30;
    private const int SecondsBetweenSessionSaves = 120;
    private const int SecondsBetweenServerTimeRequests = 5;

    private readonly SessionTimesOnAllClocks _previousSession;
    private SessionTimesOnAllClocks _currentSession = new() { sessionId = Rng.CreateGuid().ToString() };
    private double _lastSaveUnixSeconds;
    private double _serverUnixSeconds;
    private bool _isEnabled = true;

    public TimeCorrectionHandler(bool savesPreviousSessions)
    {
        // Must be read before the first recalculation, which saves the current session under the
        // same key.
        var last = ConfigSdkKeyValueStore.GetJson<SessionTimesOnAllClocks?>(LatestSessionStoreKey);
        // Without a saved session, all times are 0. The device's clock is then normally far ahead
        // of the uptime, so the new session starts with the device's time and no clock change is
        // reported.
        _previousSession = last ?? default;
        _savesPreviousSessions = savesPreviousSessions;
        ConfigLogger.Log("TimeCorrectionHandler initialized");
        if (savesPreviousSessions)
            LoadPreviousSessions(last);
        ConfigLogger.Log("initialize _currentSessionData");
        FetchServerTimeWithRetries().FireAndForget();
    }

    /// <summary>
    /// Raised only after a pause. A change found at the start of the session just sets
    /// WasDeviceClockChanged.
    /// </summary>
    public event Action<bool>? DeviceClockChangeDetected;

    /// <summary>True after the first attempt to reach the server, whether or not it succeeded.</summary>
    public bool IsInitialized { get; private set; }

    public bool WasDeviceClockChanged { get; private set; }

    private static double DeviceUnixSeconds => ConfigUtils.GetDeviceTimeMs() / 1000;

    /// <summary>
    /// Until the first attempt has ended, the calculated time is not set yet, so the device's time
    /// is used.
    /// </summary>
    public long GetCorrectedTimeMillis() =>
        _currentSession.isSessionOnline ? (long)(_serverUnixSeconds * 1000)
        : IsInitialized ? (long)(_currentSession.calculatedTime * 1000)
        : ConfigUtils.GetDeviceTimeMs();

    public long GetServerTimeMillis() => (long)(_serverUnixSeconds * 1000);

    public long GetUptimeBasedTimeMillis() => (long)(_currentSession.calculatedTime * 1000);

    public long GetDeviceTimeMillis() => (long)(_currentSession.localTime * 1000);

    /// <summary>
    /// The times are a struct, so the caller gets a copy and cannot change the handler's clocks
    /// with it.
    /// </summary>
    public SessionTimesOnAllClocks GetCurrentSessionTimes() => _currentSession;

    public void SetEnabled(bool enabled) => _isEnabled = enabled;

    public void SaveCurrentSessionTimes()
    {
        ConfigSdkKeyValueStore.SetJson(LatestSessionStoreKey, _currentSession);
        _lastSaveUnixSeconds = _currentSession.calculatedTime;
    }

    public void OnUpdate(double elapsedSeconds)
    {
        if (!IsInitialized)
            return;
        AdvanceAllClocks(elapsedSeconds);
        if (_currentSession.calculatedTime - _lastSaveUnixSeconds > SecondsBetweenSessionSaves)
            SaveCurrentSessionTimes();
    }

    /// <summary>
    /// Adds the duration of a pause to the times of the session. If the uptime and the device's clock have advanced differently, the clock
    /// was changed.
    /// </summary>
    public void AddPauseDurationToSessionTimes()
    {
        if (!IsInitialized)
            return;
        // With a recorded uptime of 500 and a present one of 800, all times advance by 300
        // seconds. If the device's clock then differs from localTime by more than 30 seconds, it
        // has not kept in step.
        AdvanceAllClocks(Device.SystemUptimeSeconds - _currentSession.uptime);
        SaveCurrentSessionTimes();
        if (Math.Abs(_currentSession.localTime - DeviceUnixSeconds) <= MaxClockDriftSeconds)
            return;
        WasDeviceClockChanged = true;
        DeviceClockChangeDetected?.Invoke(true);
    }

    public void RecalculateSessionTimes()
    {
        // A value of 0 means not yet set, so a repeated call keeps the first start times.
        if (_currentSession.sessionStartUptime <= 0)
            _currentSession.sessionStartUptime = Device.SystemUptimeSeconds;
        if (_currentSession.sessionStartLocalTime <= 0)
            _currentSession.sessionStartLocalTime = DeviceUnixSeconds;
        _currentSession.uptime = _currentSession.sessionStartUptime;
        if (_currentSession.isSessionOnline)
        {
            _currentSession.localTime = _serverUnixSeconds;
            _currentSession.calculatedTime = _serverUnixSeconds;
        }
        else
            CalculateSessionTimesFromPreviousSession();
        // Set only after the times are calculated, because OnUpdate and
        // AddPauseDurationToSessionTimes advance them as soon as it is true.
        IsInitialized = true;
        SaveCurrentSessionTimes();
    }

    private void CalculateSessionTimesFromPreviousSession()
    {
        var startTime = _previousSession.CalculateStartOfNextSession(
            _currentSession.sessionStartUptime,
            _currentSession.sessionStartLocalTime,
            MaxClockDriftSeconds
        );
        _currentSession.localTime = startTime.Local;
        _currentSession.calculatedTime = startTime.Calculated;
        _currentSession.trustCalculation = startTime.Trusted;
        // A change that was detected earlier stays recorded, even if this calculation finds none.
        WasDeviceClockChanged |= startTime.Cheat;
    }

    // The following methods let testers change individual clocks.
    public void AdvanceUptimeForTester(int seconds) => _currentSession.uptime += seconds;

    public void AdvanceSessionStartUptimeForTester(int seconds) => _currentSession.sessionStartUptime += seconds;

    public void AdvanceDeviceTimeForTester(int seconds)
    {
        _currentSession.localTime += seconds;
        ConfigLogger.Log($"startLocalTime: {_currentSession.sessionStartLocalTime}, localTime: {_currentSession.localTime}");
    }

    public void AdvanceServerTimeForTester(int seconds)
    {
        _serverUnixSeconds += seconds;
        ConfigLogger.Log($"remoteTime: {_serverUnixSeconds}");
    }

    public void AdvanceSessionStartAndDeviceTimeForTester(int seconds)
    {
        _currentSession.sessionStartLocalTime += seconds;
        AdvanceDeviceTimeForTester(seconds);
    }

    /// <summary>
    /// Equal steps keep the differences between the clocks. The server's time is left out until it
    /// is known, as there is nothing to advance before.
    /// </summary>
    private void AdvanceAllClocks(double seconds)
    {
        _currentSession.uptime += seconds;
        _currentSession.localTime += seconds;
        _currentSession.calculatedTime += seconds;
        if (_currentSession.isSessionOnline)
            _serverUnixSeconds += seconds;
    }
}
