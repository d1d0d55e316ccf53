namespace ConfigSdk;

/// <summary>Provides a more reliable time than the device's clock.</summary>
public static class TimeCorrectionService
{
    private static readonly PerGame<TimeCorrectionHandler?> Handler = new(static () => null);
    private static readonly PerGame<bool> IsDisabled = new(static () => false);

    /// <summary>The handler, or null if the service is disabled or not initialized.</summary>
    public static TimeCorrectionHandler? ActiveHandler => IsDisabled.Value ? null : Handler.Value;

    public static void Initialize(bool savesPreviousSessions)
    {
        ConfigLogger.Log("Initializing [TimeCorrectionService]");
        Handler.Value ??= new(savesPreviousSessions);
    }

    public static bool IsInitialized() => Handler.Value is { IsInitialized: true };

    public static void SetEnabled(bool enabled)
    {
        IsDisabled.Value = !enabled;
        Handler.Value?.SetEnabled(enabled);
    }

    /// <summary>Returns the time in Unix milliseconds, or -1 if the service is not running.</summary>
    public static long GetCorrectedTimeMillis() => ActiveHandler?.GetCorrectedTimeMillis() ?? -1;

    public static long GetUptimeBasedTimeMillis() => ActiveHandler?.GetUptimeBasedTimeMillis() ?? -1;

    public static long GetDeviceTimeMillis() => ActiveHandler?.GetDeviceTimeMillis() ?? -1;

    /// <summary>Returns the corrected time if it is available, otherwise the device's time.</summary>
    public static long GetCorrectedOrDeviceTimeMillis()
    {
        var correctedTime = GetCorrectedTimeMillis();
        return correctedTime >= 1 ? correctedTime : ConfigUtils.GetDeviceTimeMs();
    }

    public static SessionTimesOnAllClocks GetCurrentSessionTimes() => ActiveHandler?.GetCurrentSessionTimes() ?? default;

    public static bool WasDeviceClockChanged() => ActiveHandler?.WasDeviceClockChanged ?? false;
}
