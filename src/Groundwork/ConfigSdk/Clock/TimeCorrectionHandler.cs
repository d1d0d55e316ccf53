namespace ConfigSdk;

/// <summary>Calculates the time from the device's uptime, its clock and the server's time. Detects changes of the device's clock.</summary>
public partial class TimeCorrectionHandler
{
    private const string LastSessionKey = "lastSessionData";
    private const int MaxDriftSeconds = 30;
    private const int SaveIntervalSeconds = 120;
    private const int RetryDelaySeconds = 5;

    private readonly SessionTimeData _lastSession;
    private SessionTimeData _currentSession = new() { sessionId = Rng.CreateId().ToString() };
    private double _lastSaveTime;
    private double _remoteTimestamp;
    private bool _isEnabled = true;

    public TimeCorrectionHandler(bool savePrevSessions)
    {
        var last = ConfigStore.GetJson<SessionTimeData?>(LastSessionKey);
        _lastSession = last ?? default;
        _savesPreviousSessions = savePrevSessions;
        ConfigLogger.Log("TimeCorrectionHandler initialized");
        if (savePrevSessions)
            LoadPreviousSessions(last);
        ConfigLogger.Log("initialize _currentSessionData");
        FetchTimeWithRetries().FireAndForget();
    }

    public event Action<bool>? TimeCheatDetected;

    /// <summary>True after the first attempt to reach the server, whether or not it succeeded.</summary>
    public bool IsInitialized { get; private set; }

    public bool HasTimeCheat { get; private set; }

    private static double DeviceUnixSeconds => ConfigUtils.GetDeviceTimeMs() / 1000;

    public long GetTimeMillis() =>
        _currentSession.isSessionOnline ? (long)(_remoteTimestamp * 1000)
        : IsInitialized ? (long)(_currentSession.calculatedTime * 1000)
        : ConfigUtils.GetDeviceTimeMs();

    public long GetRemoteTimeMillis() => (long)(_remoteTimestamp * 1000);

    public long GetCalculatedTimeMillis() => (long)(_currentSession.calculatedTime * 1000);

    public long GetLocalTimeMillis() => (long)(_currentSession.localTime * 1000);

    public SessionTimeData GetSessionTimeData() => _currentSession;

    public void SetEnabled(bool enabled) => _isEnabled = enabled;

    public void SaveSessionTimeData()
    {
        ConfigStore.SetJson(LastSessionKey, _currentSession);
        _lastSaveTime = _currentSession.calculatedTime;
    }

    public void OnUpdate(double seconds)
    {
        if (!IsInitialized)
            return;
        AdvanceClocks(seconds);
        if (_currentSession.calculatedTime - _lastSaveTime > SaveIntervalSeconds)
            SaveSessionTimeData();
    }

    /// <summary>
    /// Adds the duration of a pause, which is measured by the uptime. If the device's clock shows another time, it has been changed.
    /// </summary>
    public void AddPauseDuration()
    {
        if (!IsInitialized)
            return;
        AdvanceClocks(Device.SystemUptime - _currentSession.uptime);
        SaveSessionTimeData();
        if (Math.Abs(_currentSession.localTime - DeviceUnixSeconds) <= MaxDriftSeconds)
            return;
        HasTimeCheat = true;
        TimeCheatDetected?.Invoke(true);
    }

    public void RecalculateTime()
    {
        if (_currentSession.sessionStartUptime <= 0)
            _currentSession.sessionStartUptime = Device.SystemUptime;
        if (_currentSession.sessionStartLocalTime <= 0)
            _currentSession.sessionStartLocalTime = DeviceUnixSeconds;
        _currentSession.uptime = _currentSession.sessionStartUptime;
        if (_currentSession.isSessionOnline)
        {
            _currentSession.localTime = _remoteTimestamp;
            _currentSession.calculatedTime = _remoteTimestamp;
        }
        else
        {
            var startTime = _lastSession.CalculateNextStartTime(
                _currentSession.sessionStartUptime,
                _currentSession.sessionStartLocalTime,
                MaxDriftSeconds
            );
            _currentSession.localTime = startTime.Local;
            _currentSession.calculatedTime = startTime.Calculated;
            _currentSession.trustCalculation = startTime.Trusted;
            HasTimeCheat |= startTime.Cheat;
        }
        IsInitialized = true;
        SaveSessionTimeData();
    }

    // The following methods let testers change individual clocks.
    public void AddUptime(int seconds) => _currentSession.uptime += seconds;

    public void AddStartUptime(int seconds) => _currentSession.sessionStartUptime += seconds;

    public void AddLocalTime(int seconds)
    {
        _currentSession.localTime += seconds;
        ConfigLogger.Log($"startLocalTime: {_currentSession.sessionStartLocalTime}, localTime: {_currentSession.localTime}");
    }

    public void AddRemoteTime(int seconds)
    {
        _remoteTimestamp += seconds;
        ConfigLogger.Log($"remoteTime: {_remoteTimestamp}");
    }

    public void AddStartLocalTime(int seconds)
    {
        _currentSession.sessionStartLocalTime += seconds;
        AddLocalTime(seconds);
    }

    private void AdvanceClocks(double seconds)
    {
        _currentSession.uptime += seconds;
        _currentSession.localTime += seconds;
        _currentSession.calculatedTime += seconds;
        if (_currentSession.isSessionOnline)
            _remoteTimestamp += seconds;
    }

    private async Task FetchTimeWithRetries()
    {
        await FetchRemoteTime();
        RecalculateTime();
        while (!_currentSession.isSessionOnline && _isEnabled)
        {
            await Async.Delay(RetryDelaySeconds);
            await FetchRemoteTime();
            var isCorrected = TryCorrectToRemoteTime();
            if (isCorrected)
                _currentSession.localTime = _remoteTimestamp;
        }
    }

    private async Task FetchRemoteTime()
    {
        var response = await EventServerRequests.SendGetRequest("/time");
        var serverTime = EventServerRequests.ReadResponse<TimeGetResponse>(response);
        if (serverTime is null)
            return;
        _currentSession.isSessionOnline = true;
        _remoteTimestamp = serverTime.ts / 1000.0;
    }

    /// <summary>Replaces the calculated time by the server's time. This happens only once in a session.</summary>
    private bool TryCorrectToRemoteTime()
    {
        if (!_currentSession.isSessionOnline || Math.Abs(_currentSession.sessionTimeCorrection) > 0.01)
            return false;
        _currentSession.sessionTimeCorrection = _remoteTimestamp - _currentSession.calculatedTime;
        _currentSession.calculatedTime = _remoteTimestamp;
        return true;
    }
}
