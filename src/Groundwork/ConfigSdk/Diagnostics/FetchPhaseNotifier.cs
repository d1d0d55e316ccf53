/*
 * Announces the phases of a fetch to registered listeners and logs the duration of each phase that
 * completes. The two Run methods share StartPhase and EndPhase, and differ only in whether the
 * work is awaited. NotifyPhaseChanged can also be called directly for phases that are not wrapped
 * in a single function. One static list holds the listeners, so it keeps them until
 * RemoveAllListeners is called.
 */
namespace ConfigSdk;

/// <summary>Notifies listeners when a phase of a fetch starts or ends.</summary>
public static class FetchPhaseNotifier
{
    private static readonly List<IFetchPhaseListener> Listeners = [];

    public static void RemoveAllListeners() => Listeners.Clear();

    public static void AddListener(IFetchPhaseListener listener) => Listeners.Add(listener);

    public static void NotifyPhaseChanged(FetchPhase phase, FetchPhaseState state) =>
        NotifyListeners(listener => listener.OnFetchPhaseChanged(phase, state));

    public static void NotifyFetchedFeaturesApplied() => NotifyListeners(listener => listener.OnFetchedFeaturesApplied());

    /// <summary>
    /// Runs a phase, notifies the listeners of its start and end, and logs its duration. If the phase throws, there is no notification of
    /// its end.
    /// </summary>
    public static T RunPhaseAndNotify<T>(FetchPhase phase, string name, Func<T> work)
    {
        var started = StartPhase(phase);
        // The start time must be taken in a separate statement before this one, since the work
        // runs as an argument of EndPhase.
        return EndPhase(phase, name, started, work());
    }

    public static async Task<T> RunAsyncPhaseAndNotify<T>(FetchPhase phase, string name, Func<Task<T>> work)
    {
        var started = StartPhase(phase);
        // An exception from the awaited task leaves here before EndPhase, so listeners see a start
        // without a finish.
        return EndPhase(phase, name, started, await work());
    }

    private static long StartPhase(FetchPhase phase)
    {
        NotifyPhaseChanged(phase, FetchPhaseState.Start);
        return ConfigUtils.GetDeviceTimeMs();
    }

    private static T EndPhase<T>(FetchPhase phase, string name, long startTimeMs, T result)
    {
        var size = result is string text ? $" (size: {RemoteConfigEngine.GetTextSizeInMegabytes(text):F2}MB)" : "";
        // Logged before the finish notification, so the time that listeners spend on it is not
        // included.
        ConfigLogger.Log($"{RemoteConfigEngine.LogPrefix} {name}: {ConfigUtils.GetDeviceTimeMs() - startTimeMs}ms{size}");
        NotifyPhaseChanged(phase, FetchPhaseState.Finish);
        return result;
    }

    private static void NotifyListeners(Action<IFetchPhaseListener> notify)
    {
        // The copy keeps the loop valid if a listener changes the list. A listener added during a
        // notification gets its first call with the next one.
        foreach (var listener in Listeners.ToArray())
            Log.RunAndLogErrors(() => notify(listener));
    }
}

public interface IFetchPhaseListener
{
    void OnFetchPhaseChanged(FetchPhase phase, FetchPhaseState state);

    void OnFetchedFeaturesApplied();
}

public enum FetchPhaseState
{
    None,
    Start,
    Finish,
}

public enum FetchPhase
{
    /// <summary>
    /// Starts at 1, so the enum's default value of 0 matches no phase.
    /// </summary>
    EncryptedDecryptData = 1,
    EncryptedDecompressedText,
    EncryptedParseFeatures,
    EncryptedResponseLast,
    NonEncryptedParseFeatures,
    FormatFeaturesRaw,
    SaveFeaturesTotal,
    SaveFeaturesGetResponseResult,
    /// <summary>
    /// Set explicitly: counting on from the previous member would give 9. Inserting a member below
    /// shifts the values after it.
    /// </summary>
    SaveFeaturesForceSerializeToJson = 11,
    SaveFeaturesSaveToLocalFile,
    SaveFeaturesGetResponseFinalResult,
}
