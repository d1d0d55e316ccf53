namespace RibbonRoom;

/// <summary>The game's access to the remote configuration.</summary>
public static partial class ConfigClient
{
    /// <summary>True if the fetched configs are in use, and the player's progress has been adapted to them.</summary>
    public static bool IsRemoteConfigActivated { get; set; }

    /// <summary>True if the player's save has been adapted to the current balance group, in case the group has changed.</summary>
    public static bool IsSaveAdaptedToBalanceTestGroup { get; set; }

    public static void ResetConfigState()
    {
        IsSaveAdaptedToBalanceTestGroup = false;
        IsRemoteConfigActivated = false;
        Installation.AnalyticsSaveData = null;
    }

    /// <summary>
    /// Creates a new config engine, which replaces an earlier one. Its cache and the built-in balance are loaded in the background.
    /// </summary>
    public static void InitializeConfig()
    {
        LocalConfigService.Start();
        var options = CreateSdkOptions();
        var timeoutSeconds = Math.Max(1, GetRequestTimeoutMs() / 1000);
        var userId = Installation.AnalyticsSaveData?.IdentifierEntity.DeviceID ?? Device.Id;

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
        UpdateTesterStatusAndLogging();
    }

    private static ConfigSdkOptions CreateSdkOptions() =>
        new()
        {
            ExperimentEnteredCallback = OnExperimentEntered,
            ConfigValueSourceChangedCallback = OnFeatureValueSourceChanged,
            FillMissingValues = RemoteFeatures.FillMissingConfigValues,
            ThrowIfValueIsInvalid = RemoteFeatures.ValidateRemoteValue,
            DefaultConfigDefinitions = BalanceLoader.StartLoadingAndGetDefaultConfigDefinitions(),
        };

    private static int GetRequestTimeoutMs()
    {
        var hasTimeoutSetting = int.TryParse(AppSettings.Get("VeskTimeout"), out var timeoutSettingMs) && timeoutSettingMs >= 1;
        return hasTimeoutSetting ? timeoutSettingMs : GameRoot.GetStartupTimeoutMs();
    }

    /// <summary>Fetches the features that have changed since the last start. The callback is called exactly once.</summary>
    public static void FetchChangedConfigDefinitions(Action<IReadOnlyDictionary<string, RemoteConfigDefinition>?> onCompleted)
    {
        if (RemoteConfigEngine.GetInstance() is { } engine)
            engine.FetchChangedConfigDefinitions(AddDurationLogToCallback(onCompleted), GetDecryptionKey(), isResponseEncrypted: true);
        else
            onCompleted(null);
    }

    /// <summary>
    /// Returns the config for a key of <see cref="RemoteFeatures"/>. The object is shared. Returns null if there is no engine yet.
    /// </summary>
    public static T? GetFeatureValue<T>(string featureKey, bool evaluateAgain = false) =>
        RemoteConfigEngine.GetConfigValue<T>(featureKey, evaluateAgain, saveToDisk: true);

    private static Action<IReadOnlyDictionary<string, RemoteConfigDefinition>?> AddDurationLogToCallback(
        Action<IReadOnlyDictionary<string, RemoteConfigDefinition>?> onCompleted
    )
    {
        var started = ConfigUtils.GetDeviceTimeMs();
        return features =>
        {
            LogManager.LogAlways($"GetFeatures fetched. Vesk response time: {ConfigUtils.GetDeviceTimeMs() - started}");
            onCompleted(features);
        };
    }

    private static void OnFetchCompleted(bool success, bool wasCacheUpToDate)
    {
        if (success)
            EventBus<AnalyticsEvents.ConfigFetched>.Raise(new(wasCacheUpToDate));
    }
}
