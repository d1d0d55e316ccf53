namespace ConfigSdk;

/// <summary>Combines the device's uptime, its clock and the server's time, and notices when the clock has been set.</summary>
public partial class TimeCorrectionHandler
{
    private const string LastSessionKey = "lastSessionData";
    private const int MaxAcceptableDrift = 30;
    private const int SaveInterval = 120;
    private const int RefetchSeconds = 5;

    private readonly SessionTimeData _last;
    private SessionTimeData _current = new() { sessionId = Rng.NewId().ToString() };
    private double _lastSaveTs;
    private double _remoteTimestamp;
    private bool _isEnabled = true;

    public TimeCorrectionHandler(bool savePrevSessions)
    {
        var last = ConfigStore.GetJson<SessionTimeData?>(LastSessionKey);
        _last = last ?? default;
        _prevSessionsEnabled = savePrevSessions;
        ConfigLogger.Log("TimeCorrectionHandler initialized");
        if (savePrevSessions)
            LoadPreviousSessions(last);
        ConfigLogger.Log("initialize _currentSessionData");
        TryCalculateRealTime().Forget();
    }

    public event Action<bool>? OnTimeCheatDetected;

    /// <summary>The first attempt to reach the server is over.</summary>
    public bool IsInitialized { get; private set; }

    public bool TimeCheat { get; private set; }

    private static double DeviceSeconds => ConfigUtils.CurrentMillisecond() / 1000;

    public long GetTimeMillis() =>
        _current.isSessionOnline ? (long)(_remoteTimestamp * 1000)
        : IsInitialized ? (long)(_current.calculatedTime * 1000)
        : ConfigUtils.CurrentMillisecond();

    public long GetRemoteTimeMillis() => (long)(_remoteTimestamp * 1000);

    public long GetCalculatedTimeMillis() => (long)(_current.calculatedTime * 1000);

    public long GetLocalTimeMillis() => (long)(_current.localTime * 1000);

    public SessionTimeData GetSessionTimeData() => _current;

    public void SetStatus(bool enabled) => _isEnabled = enabled;

    public void SaveSessionTimeData()
    {
        ConfigStore.SetJson(LastSessionKey, _current);
        _lastSaveTs = _current.calculatedTime;
    }

    public void OnUpdate(double seconds)
    {
        if (!IsInitialized)
            return;
        Advance(seconds);
        if (_current.calculatedTime - _lastSaveTs > SaveInterval)
            SaveSessionTimeData();
    }

    /// <summary>After a pause: the uptime tells how long it was, and the device's clock must agree.</summary>
    public void SyncTime()
    {
        if (!IsInitialized)
            return;
        Advance(Device.SystemUptime - _current.uptime);
        SaveSessionTimeData();
        if (Math.Abs(_current.localTime - DeviceSeconds) <= MaxAcceptableDrift)
            return;
        TimeCheat = true;
        OnTimeCheatDetected?.Invoke(true);
    }

    public void Recalculate()
    {
        if (_current.sessionStartUptime <= 0)
            _current.sessionStartUptime = Device.SystemUptime;
        if (_current.sessionStartLocalTime <= 0)
            _current.sessionStartLocalTime = DeviceSeconds;
        _current.uptime = _current.sessionStartUptime;
        if (_current.isSessionOnline)
        {
            _current.localTime = _current.calculatedTime = _remoteTimestamp;
        }
        else
        {
            (_current.localTime, _current.calculatedTime, _current.trustCalculation, var cheat) = _last.CarryOn(
                _current.sessionStartUptime,
                _current.sessionStartLocalTime,
                MaxAcceptableDrift
            );
            TimeCheat |= cheat;
        }
        IsInitialized = true;
        SaveSessionTimeData();
    }

    // Testers move single clocks with these.
    public void AddUptime(int seconds) => _current.uptime += seconds;

    public void AddStartUptime(int seconds) => _current.sessionStartUptime += seconds;

    public void AddLocalTime(int seconds)
    {
        _current.localTime += seconds;
        ConfigLogger.Log($"startLocalTime: {_current.sessionStartLocalTime}, localTime: {_current.localTime}");
    }

    public void AddRemoteTime(int seconds)
    {
        _remoteTimestamp += seconds;
        ConfigLogger.Log($"remoteTime: {_remoteTimestamp}");
    }

    public void AddStartLocalTime(int seconds)
    {
        _current.sessionStartLocalTime += seconds;
        AddLocalTime(seconds);
    }

    private void Advance(double seconds)
    {
        _current.uptime += seconds;
        _current.localTime += seconds;
        _current.calculatedTime += seconds;
        if (_current.isSessionOnline)
            _remoteTimestamp += seconds;
    }

    private async Task TryCalculateRealTime()
    {
        await FetchRemoteTime();
        Recalculate();
        while (!_current.isSessionOnline && _isEnabled)
        {
            await Async.Delay(RefetchSeconds);
            await FetchRemoteTime();
            if (ApplyCorrection())
                _current.localTime = _remoteTimestamp;
        }
    }

    private async Task FetchRemoteTime()
    {
        if (EventServer.Read<TimeGetResponse>(await EventServer.Get("/time")) is not { } answer)
            return;
        _current.isSessionOnline = true;
        _remoteTimestamp = answer.ts / 1000.0;
    }

    /// <summary>Jumps to the server's time, once in a session.</summary>
    private bool ApplyCorrection()
    {
        if (!_current.isSessionOnline || Math.Abs(_current.sessionTimeCorrection) > 0.01)
            return false;
        _current.sessionTimeCorrection = _remoteTimestamp - _current.calculatedTime;
        _current.calculatedTime = _remoteTimestamp;
        return true;
    }
}
