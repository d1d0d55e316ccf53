/*
 * Creates the remote config engine and fetches changed definitions through it. InitializeConfig
 * builds the options, starts the engine, and then sets the session attributes and tester status.
 * The options connect the engine to the reporting callbacks of this class and to
 * RemoteValueReader. Later fetches go through FetchChangedConfigDefinitions, which adds a log of
 * the response time to the caller's callback.
 */
namespace RibbonRoom;

/// <summary>The game's access to the remote configuration.</summary>
public static partial class ConfigClient
{
    /// <summary>
    /// Creates a new config engine, which replaces an earlier one. Its cache and the built-in balance are loaded in the background.
    /// </summary>
    public static void InitializeConfig()
    {
        LocalConfigService.Start();
        // The task is discarded, so startup doesn't wait for the built-in balance.
        _ = BalanceLoader.BuiltInBalanceLoadTask;
        var options = CreateSdkOptions();
        // Whole seconds are used: 2500 ms become 2, and 500 ms would become 0, which the lower
        // bound raises to 1.
        var timeoutSeconds = Math.Max(1, GetRequestTimeoutMs() / 1000);
        var userId = Installation.DeviceId;

        DeleteConfigDefinitionsOfPreviousEnvironment();
        var engine = RemoteConfigEngine.InitializeEngine(
            ActiveServiceUrl,
            ActiveClientKey,
            userId,
            options,
            ignoresServerTimestamp: true,
            timeoutSeconds
        );
        engine.FetchCompleted += OnFetchCompleted;
        SetSessionUserAttributes();
        // Runs after the engine is created, because UpdateTesterStatus asks the engine whether its
        // cache is loaded.
        UpdateTesterStatusAndLogging();
    }

    private static ConfigSdkOptions CreateSdkOptions() =>
        new()
        {
            ExperimentEnteredCallback = OnExperimentEntered,
            ConfigValueSourceChangedCallback = OnFeatureValueSourceChanged,
            FillMissingValues = RemoteValueReader.FillMissingConfigValues,
            ThrowIfValueIsInvalid = RemoteValueReader.ValidateRemoteValue,
            DefaultConfigDefinitions = AllRemoteFeatures.DefaultConfigDefinitions,
        };

    private static int GetRequestTimeoutMs()
    {
        // A missing, unreadable or non-positive setting falls back to the timeout of the startup
        // requests.
        var hasTimeoutSetting = int.TryParse(AppSettings.Get("VeskTimeout"), out var timeoutSettingMs) && timeoutSettingMs >= 1;
        return hasTimeoutSetting ? timeoutSettingMs : StartupRequests.GetTimeoutMs();
    }

    /// <summary>Fetches the features that have changed since the last start. The callback is called exactly once.</summary>
    public static void FetchChangedConfigDefinitions(Action<IReadOnlyDictionary<string, RemoteConfigDefinition>?> onCompleted)
    {
        // Without an engine the callback gets null at once, so callers waiting for it aren't left
        // hanging.
        if (RemoteConfigEngine.GetInstance() is { } engine)
            engine.FetchChangedConfigDefinitions(AddDurationLogToCallback(onCompleted), GetDecryptionKey(), isResponseEncrypted: true);
        else
            onCompleted(null);
    }

    private static Action<IReadOnlyDictionary<string, RemoteConfigDefinition>?> AddDurationLogToCallback(
        Action<IReadOnlyDictionary<string, RemoteConfigDefinition>?> onCompleted
    )
    {
        // The time is taken when the callback is wrapped, just before the request, so the log
        // shows the whole wait.
        var started = ConfigUtils.GetDeviceTimeMs();
        return features =>
        {
            LogManager.LogAlways($"GetFeatures fetched. Vesk response time: {ConfigUtils.GetDeviceTimeMs() - started}");
            onCompleted(features);
        };
    }

    private static void OnFetchCompleted(bool success, bool wasCacheUpToDate)
    {
        // A failed fetch raises no event.
        if (success)
            EventBus<AnalyticsEvents.ConfigFetched>.Raise(new(wasCacheUpToDate));
    }
}
