/*
 * Tells listeners how a config fetch progresses and logs how long its phases take.
 * RunPhaseAndNotify and its async counterpart wrap a piece of work: they announce the start, take
 * the time, run the work, log the duration, announce the end and hand back the result.
 * Notifications go to the listeners in the order in which they were added. The listeners stay
 * registered until RemoveAllListeners is called.
 */
namespace ConfigSdk;

/// <summary>Notifies listeners when a phase of a fetch starts or ends.</summary>
public static class ConfigFetchPhaseNotifier
{
    private static readonly PerGame<List<IConfigFetchPhaseListener>> Listeners = new(static () => []);

    public static void RemoveAllListeners() => Listeners.Value.Clear();

    /// <summary>
    /// There is no check for duplicates: a listener that is added twice is called twice.
    /// </summary>
    public static void AddListener(IConfigFetchPhaseListener listener) => Listeners.Value.Add(listener);

    public static void NotifyPhaseChanged(ConfigFetchPhase phase, ConfigFetchPhaseState state) =>
        NotifyListeners(listener => listener.OnFetchPhaseChanged(phase, state));

    public static void NotifyFetchedConfigDefinitionsApplied() => NotifyListeners(listener => listener.OnFetchedConfigDefinitionsApplied());

    /// <summary>
    /// Runs a phase, notifies the listeners of its start and end, and logs its duration. If the phase throws, there is no notification of
    /// its end.
    /// </summary>
    public static T RunPhaseAndNotify<T>(ConfigFetchPhase phase, string name, Func<T> work)
    {
        var started = NotifyPhaseStartAndGetTimeMs(phase);
        // The work runs while the arguments are evaluated, before the called method reads the
        // clock. If it throws, that method is never entered.
        return LogPhaseDurationAndNotifyEnd(phase, name, started, work());
    }

    public static async Task<T> RunAsyncPhaseAndNotify<T>(ConfigFetchPhase phase, string name, Func<Task<T>> work)
    {
        var started = NotifyPhaseStartAndGetTimeMs(phase);
        // Awaiting here makes the duration cover the whole task, and a failed task skips the end
        // notification.
        return LogPhaseDurationAndNotifyEnd(phase, name, started, await work());
    }

    private static long NotifyPhaseStartAndGetTimeMs(ConfigFetchPhase phase)
    {
        // Listeners are called before the clock is read, so their own time does not count towards
        // the phase.
        NotifyPhaseChanged(phase, ConfigFetchPhaseState.Start);
        return ConfigUtils.GetDeviceTimeMs();
    }

    private static T LogPhaseDurationAndNotifyEnd<T>(ConfigFetchPhase phase, string name, long startTimeMs, T result)
    {
        // Only text results have a size. A text of 524,288 characters is logged as 1.00MB.
        var size = result is string text ? $" (size: {ConfigUtils.GetTextSizeInMegabytes(text):F2}MB)" : "";
        ConfigLogger.Log($"{RemoteConfigEngine.LogPrefix} {name}: {ConfigUtils.GetDeviceTimeMs() - startTimeMs}ms{size}");
        NotifyPhaseChanged(phase, ConfigFetchPhaseState.Finish);
        return result;
    }

    private static void NotifyListeners(Action<IConfigFetchPhaseListener> notify)
    {
        // Iterates over a copy, so a listener may add or clear listeners during its call without
        // breaking the loop.
        foreach (var listener in Listeners.Value.ToArray())
            Log.RunAndLogErrors(() => notify(listener));
    }
}

public interface IConfigFetchPhaseListener
{
    void OnFetchPhaseChanged(ConfigFetchPhase phase, ConfigFetchPhaseState state);

    void OnFetchedConfigDefinitionsApplied();
}

public enum ConfigFetchPhaseState
{
    None,
    Start,
    Finish,
}

public enum ConfigFetchPhase
{
    EncryptedDecryptData = 1,
    EncryptedDecompressedText,
    EncryptedParseFeatures,
    EncryptedResponseLast,
    NonEncryptedParseFeatures,
    FormatFeaturesRaw,
    SaveFeaturesTotal,
    SaveFeaturesGetResponseResult,
    /// <summary>
    /// Numbering jumps from 8 to 11 here and continues with 12 and 13.
    /// </summary>
    SaveFeaturesForceSerializeToJson = 11,
    SaveFeaturesSaveToLocalFile,
    SaveFeaturesGetResponseFinalResult,
}
