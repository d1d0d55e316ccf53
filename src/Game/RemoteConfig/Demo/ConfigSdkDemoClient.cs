/*
 * Runs the config engine with its own demo configs and offers short calls to fetch, activate and
 * read them. InitializeConfig must come first: it builds the default definitions, replaces the
 * engine and sets the user attributes. Both kinds of fetch end in the same sort of callback, which
 * can activate the result and logs the time taken. The engine is not held here but obtained from
 * RemoteConfigEngine at each call, so it is shared with other code that asks for the instance.
 */
using Newtonsoft.Json.Linq;

namespace RibbonRoom;

/// <summary>A minimal example of how to use the config SDK, with its own features. The game doesn't use it.</summary>
public static class ConfigSdkDemoClient
{
    public const string DemoBalanceConfigKey = "sdk_test_balance";
    public const string DemoVariantConfigKey = "sdk_test_feature_1";
    public const string DemoNumberConfigKey = "sdk_test_feature_2";

    // Large configs for measuring how long parsing and caching take.
    private static readonly IReadOnlyDictionary<string, object> LargeDemoConfigsByKey = new Dictionary<string, object>
    {
        ["sdk_large_five"] = new DemoCharacterConfig(),
        ["sdk_large_four"] = new DemoProfileConfig(),
        ["sdk_large_three"] = new DemoCampaignConfig(),
        ["sdk_large_two"] = new DemoBuildConfig(),
        ["sdk_large_one"] = new DemoPaymentConfig(),
        ["sdk_performance_1"] = new DemoCharacterConfig(),
        ["sdk_performance_2"] = new DemoProfileConfig(),
        ["sdk_performance_3"] = new DemoCampaignConfig(),
        ["sdk_performance_4"] = new DemoBuildConfig(),
        ["sdk_performance_5"] = new DemoPaymentConfig(),
    };

    /// <summary>The URL and keys of the demo's service. If no URL is set, the demo uses the game's local config service.</summary>
    private static (string Domain, string ClientKey, string DecryptKey) ServiceSettings =>
        AppSettings.Get("VeskDemoDomain") is { Length: > 0 } domain
            ? (domain, AppSettings.Get("VeskDemoClientKey"), AppSettings.Get("VeskDemoDecryptKey"))
            : (LocalConfigService.ServiceUrl, ConfigClient.DevClientKey, ConfigClient.GetDecryptionKey(ConfigClient.DevClientKey));

    public static void InitializeConfig()
    {
        // Taken before the default configs are serialized, so the times logged below include that
        // work.
        var started = ConfigUtils.GetDeviceTimeMs();
        // Switched on before the first note, so that the log covers the whole start.
        ConfigLogger.SetLoggingEnabled(true);
        Note("InitializeVesk started");
        var features = new Dictionary<string, RemoteConfigDefinition>
        {
            [DemoBalanceConfigKey] = new() { DefaultValue = JToken.FromObject(new DemoBalanceConfig("A")) },
            [DemoNumberConfigKey] = new() { DefaultValue = JToken.FromObject(new DemoNumberConfig("2", 0)) },
            [DemoVariantConfigKey] = new() { DefaultValue = JToken.FromObject(new DemoVariantConfig("1", 0)) },
        };
        // Adds the 10 large configs to the 3 small ones, which makes 13 definitions. Their keys
        // differ, so none replaces another.
        foreach (var (key, record) in LargeDemoConfigsByKey)
            features[key] = new() { DefaultValue = JToken.FromObject(record) };
        var context = new ConfigSdkOptions
        {
            DefaultConfigDefinitions = features,
            ExperimentEnteredCallback = detail => ConfigLogger.Log("VeskDemo ExperimentTrackingCallback:" + detail),
            ConfigValueSourceChangedCallback = detail => ConfigLogger.Log("VeskDemo ForcedValueTrackingCallback:" + detail),
        };

        // The existing engine must go before a new one is created, because the instance is shared.
        RemoteConfigEngine.Destroy();
        // Started before ServiceSettings is read below, because the engine uses the local
        // service's URL when no demo domain is set.
        LocalConfigService.Start();
        var engine = RemoteConfigEngine.InitializeEngine(
            ServiceSettings.Domain,
            ServiceSettings.ClientKey,
            Device.Id,
            context,
            ignoresServerTimestamp: true,
            15
        );
        // The handler belongs to this engine instance, so it has to be added again for each new
        // engine.
        engine.FetchCompleted += (success, isLocal) => ConfigLogger.Log($"ArrangeVeskResponseEvents success: {success} {isLocal}");
        Note("Vesk.Init finished");
        UserAttributes.Current.SetSessionAttributes("1.0.0", App.Version, 1692889465629, 1);
        Note("VeskAttribute.SetInitAttributes finished");
        // Fixed values, so that rules on level or country see the same player after each start.
        // The test page can overwrite the level later.
        UserAttributes.Current.SetAttributes(
            new()
            {
                [UserAttributes.LEVEL] = 20,
                [UserAttributes.COUNTRY] = "TR",
                [UserAttributes.INSTALL_COUNTRY] = "TR",
            }
        );
        Note("DemoApp VeskAttribute.SetAttributes finished");

        // Logs the time since the start, not the length of the step: notes at 250ms and 300ms mean
        // that the second step took 50ms.
        void Note(string step) => ConfigLogger.Log($"{RemoteConfigEngine.LogPrefix} {step} at {ConfigUtils.GetDeviceTimeMs() - started}ms");
    }

    /// <summary>
    /// Without an engine nothing is fetched and the callback is not even created, so no completion
    /// line appears in the log. The service settings are read again for each fetch.
    /// </summary>
    public static void FetchFeatures(bool activateAfterFetch) =>
        RemoteConfigEngine
            .GetInstance()
            ?.FetchConfigDefinitions(
                CreateFetchCallback(activateAfterFetch),
                encodedConfigKeys: null,
                ServiceSettings.DecryptKey,
                isResponseEncrypted: true
            );

    public static void FetchChangedFeatures(bool activateAfterFetch) =>
        RemoteConfigEngine
            .GetInstance()
            ?.FetchChangedConfigDefinitions(CreateFetchCallback(activateAfterFetch), ServiceSettings.DecryptKey, isResponseEncrypted: true);

    /// <summary>
    /// Returns null if there is no engine; the class constraint lets null stand for a missing
    /// value.
    /// </summary>
    public static T? GetFeatureValue<T>(string key)
        where T : class => RemoteConfigEngine.GetInstance()?.GetConfigValue<T>(key, evaluateAgain: false, saveToDisk: true);

    /// <summary>
    /// The callback takes any object, so that it fits both fetch methods whatever reference type
    /// they deliver.
    /// </summary>
    private static Action<object?> CreateFetchCallback(bool activateAfterFetch)
    {
        // The clock starts when the callback is created, just before the fetch, so the logged time
        // covers the fetch and, if requested, the activation.
        var started = ConfigUtils.GetDeviceTimeMs();
        return _ =>
        {
            // The delivered result is ignored, so activation doesn't depend on it. The engine is
            // looked up again, because it may have been replaced or destroyed during the fetch.
            if (activateAfterFetch)
                RemoteConfigEngine.GetInstance()?.ActivateConfigDefinitions(logsConfigValues: true);
            ConfigLogger.Log(
                $"{RemoteConfigEngine.LogPrefix} DemoApp FetchFeatures completed in {ConfigUtils.GetDeviceTimeMs() - started}ms"
            );
        };
    }
}
