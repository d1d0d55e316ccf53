namespace ConfigSdk;

/// <summary>Tells listeners, such as a loading bar, when each phase of a fetch starts and ends.</summary>
public static class ConfigStatusHandler
{
    private static readonly List<IConfigStatusListener> Listeners = [];

    public static void Initialize() => Listeners.Clear();

    public static void TryAddListener(IConfigStatusListener listener) => Listeners.Add(listener);

    public static void OnStatusChanged(ConfigStatus status, StatusState state) =>
        Tell(listener => listener.SetListenerStatus(status, state));

    public static void FinalizeAllStatus() => Tell(listener => listener.AllStatusFinalized());

    /// <summary>Runs one phase between its two notices, and logs under its name how long it took; a phase that fails leaves its start unmatched.</summary>
    public static T Phase<T>(ConfigStatus status, string name, Func<T> work)
    {
        var started = Begin(status);
        return End(status, name, started, work());
    }

    public static async Task<T> PhaseAsync<T>(ConfigStatus status, string name, Func<Task<T>> work)
    {
        var started = Begin(status);
        return End(status, name, started, await work());
    }

    private static long Begin(ConfigStatus status)
    {
        OnStatusChanged(status, StatusState.Start);
        return ConfigUtils.CurrentMillisecond();
    }

    private static T End<T>(ConfigStatus status, string name, long started, T result)
    {
        var size = result is string text ? $" (size: {ConfigEngine.GetStringSizeInMB(text):F2}MB)" : "";
        ConfigLogger.Log($"{ConfigEngine.CUSTOM_LOG_SUFFIX} {name}: {ConfigUtils.CurrentMillisecond() - started}ms{size}");
        OnStatusChanged(status, StatusState.Finish);
        return result;
    }

    private static void Tell(Action<IConfigStatusListener> notice)
    {
        foreach (var listener in Listeners.ToArray())
            Log.Guard(() => notice(listener));
    }
}

/// <summary>Follows the phases of a fetch.</summary>
public interface IConfigStatusListener
{
    void SetListenerStatus(ConfigStatus status, StatusState state);

    /// <summary>A fetch has applied new features.</summary>
    void AllStatusFinalized();
}

/// <summary>The two ends of a phase.</summary>
public enum StatusState
{
    None,
    Start,
    Finish,
}

/// <summary>The phases of a fetch.</summary>
public enum ConfigStatus
{
    EncryptedDecryptData = 1,
    EncryptedDecompressedText,
    EncryptedParseFeatures,
    EncryptedResponseLast,
    NonEncryptedParseFeatures,
    FormatFeaturesRaw,
    SaveFeaturesTotal,
    SaveFeaturesGetResponseResult,
    SaveFeaturesForceSerializeToJson = 11,
    SaveFeaturesSaveToLocalFile,
    SaveFeaturesGetResponseFinalResult,
}
