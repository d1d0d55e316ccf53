namespace ConfigSdk;

/// <summary>A time that can be trusted more than the device's clock, for stamping collected events.</summary>
public static class TimeCorrectionService
{
    private static TimeCorrectionHandler? _instance;
    private static bool _isDisabled;

    /// <summary>The handler, while the service is initialised and enabled.</summary>
    public static TimeCorrectionHandler? ActiveHandler => _isDisabled ? null : _instance;

    public static void Initialize(bool savePrevSessions)
    {
        ConfigLogger.Log("Initializing [TimeCorrectionService]");
        _instance ??= new(savePrevSessions);
    }

    public static void Destroy() => _instance = null;

    public static bool IsInitialized() => _instance is { IsInitialized: true };

    public static void SetEnabled(bool enabled)
    {
        _isDisabled = !enabled;
        _instance?.SetEnabled(enabled);
    }

    /// <summary>Unix milliseconds; -1 while the service does not run.</summary>
    public static long GetTimeMillis() => ActiveHandler?.GetTimeMillis() ?? -1;

    public static long GetCalculatedTimeMillis() => ActiveHandler?.GetCalculatedTimeMillis() ?? -1;

    public static long GetLocalTimeMillis() => ActiveHandler?.GetLocalTimeMillis() ?? -1;

    /// <summary>The corrected time if there is one, else the device's.</summary>
    public static long GetBestTimeMillis()
    {
        var correctedTime = GetTimeMillis();
        return correctedTime >= 1 ? correctedTime : ConfigUtils.GetDeviceTimeMs();
    }

    public static SessionTimeData GetSessionTimeData() => ActiveHandler?.GetSessionTimeData() ?? default;

    public static bool HasTimeCheat() => ActiveHandler?.HasTimeCheat ?? false;
}
