/*
 * Sets up the config engine with the demo's own features and then fetches, activates and reads
 * them. InitializeConfig builds the static features and their defaults, replaces the running
 * engine and sets the attributes. The two fetch methods go to that engine with a callback from
 * Timed, which can activate the result and logs the time taken. They do nothing while no engine
 * exists, so InitializeConfig has to come first. Service is worked out anew at each use, so
 * address and keys follow the settings of that moment.
 */
using Newtonsoft.Json.Linq;

namespace RibbonRoom;

/// <summary>The least a host must do to use the SDK, with features of the demo's own. The game never uses it.</summary>
public static class DemoClient
{
    public const string KeyBalanceFeature = "sdk_test_balance";
    public const string KeyFeature1 = "sdk_test_feature_1";
    public const string KeyFeature2 = "sdk_test_feature_2";

    // Large records, for timing the parse and the cache.
    private static readonly Dictionary<string, object> LoadTests = new()
    {
        ["sdk_large_five"] = new ComplexFeature1(),
        ["sdk_large_four"] = new ComplexFeature2(),
        ["sdk_large_three"] = new ComplexFeature3(),
        ["sdk_large_two"] = new ComplexFeature4(),
        ["sdk_large_one"] = new ComplexFeature5(),
        ["sdk_performance_1"] = new ComplexFeature1(),
        ["sdk_performance_2"] = new ComplexFeature2(),
        ["sdk_performance_3"] = new ComplexFeature3(),
        ["sdk_performance_4"] = new ComplexFeature4(),
        ["sdk_performance_5"] = new ComplexFeature5(),
    };

    /// <summary>Without an address of its own, the demo asks the game's stand-in.</summary>
    private static (string Domain, string ClientKey, string DecryptKey) Service =>
        Settings.Get("VeskDemoDomain") is { Length: > 0 } domain
            ? (domain, Settings.Get("VeskDemoClientKey"), Settings.Get("VeskDemoDecryptKey"))
            : (LocalConfigService.Address, ConfigClient.ClientKeyDev, ConfigClient.GetDecryptionKey(ConfigClient.ClientKeyDev));

    /// <summary>
    /// Can be called again: the old engine is destroyed before the new one is made. Each Note line
    /// gives the time since the call began, not since the step before it.
    /// </summary>
    public static void InitializeConfig()
    {
        var started = ConfigUtils.CurrentMillisecond();
        ConfigLogger.SetLoggingEnabled(true);
        Note("InitializeVesk started");
        var features = new Dictionary<string, Feature>
        {
            [KeyBalanceFeature] = new() { DefaultValue = JToken.FromObject(new BalanceFeature("A")) },
            [KeyFeature2] = new() { DefaultValue = JToken.FromObject(new TestFeature2("2", 0)) },
            [KeyFeature1] = new() { DefaultValue = JToken.FromObject(new TestFeature1("1", 0)) },
        };
        // The indexer replaces an entry whose key is already there, where Add would throw.
        foreach (var (key, record) in LoadTests)
            features[key] = new() { DefaultValue = JToken.FromObject(record) };
        var context = new Context
        {
            StaticFeatures = features,
            ExperimentTrackingCallback = detail => ConfigLogger.Log("VeskDemo ExperimentTrackingCallback:" + detail),
            ForcedValueTrackingCallback = detail => ConfigLogger.Log("VeskDemo ForcedValueTrackingCallback:" + detail),
        };

        // Destroy comes before Init so that the demo's context goes to a new engine. The local
        // service is started before Init because Service falls back to its address; it is started
        // even when a demo domain is set.
        ConfigEngine.Destroy();
        LocalConfigService.Start();
        var engine = ConfigEngine.Init(Service.Domain, Service.ClientKey, Device.Id, context, useLocalCalculatedFetch: true, 15);
        // Init returns the engine this handler is attached to, so a result raised while Init is
        // still running is not logged here.
        engine.OnConfigRestClientResult += (success, isLocal) =>
            ConfigLogger.Log($"ArrangeVeskResponseEvents success: {success} {isLocal}");
        Note("Vesk.Init finished");
        UserAttributes.SetInitAttributes("1.0.0", App.Version, 1692889465629, 1);
        Note("VeskAttribute.SetInitAttributes finished");
        UserAttributes.SetAttributes(
            new()
            {
                [UserAttributes.LEVEL] = 20,
                [UserAttributes.COUNTRY] = "TR",
                [UserAttributes.INSTALL_COUNTRY] = "TR",
            }
        );
        Note("DemoApp VeskAttribute.SetAttributes finished");

        void Note(string step) =>
            ConfigLogger.Log($"{ConfigEngine.CUSTOM_LOG_SUFFIX} {step} at {ConfigUtils.CurrentMillisecond() - started}ms");
    }

    /// <summary>
    /// Without an engine the whole call is skipped, Timed included: nothing is logged and no
    /// callback runs.
    /// </summary>
    public static void FetchFeatures(bool activateDirectly) =>
        ConfigEngine
            .GetInstance()
            ?.GetFeatures(Timed(activateDirectly), featureSuffix: null, Service.DecryptKey, useEncryptedFeatures: true);

    public static void FetchFeaturesOptimized(bool activateDirectly) =>
        ConfigEngine.GetInstance()?.GetFeaturesOptimized(Timed(activateDirectly), Service.DecryptKey, useEncryptedFeatures: true);

    /// <summary>
    /// An unconstrained T? is plain T for a value type, so asking for an int gives an int and not
    /// null; a reference type can give null.
    /// </summary>
    public static T? GetFeatureValue<T>(string key) =>
        ConfigEngine.GetFeatureValueInternal<T>(key, calculateFeatureValues: false, writeDisc: true);

    /// <summary>
    /// The clock starts when the callback is made, just before the request. Activation runs before
    /// the log line, so its time is counted too. The callback ignores its argument, so the line
    /// says "completed" whatever the fetch handed over.
    /// </summary>
    private static Action<object?> Timed(bool activate)
    {
        var started = ConfigUtils.CurrentMillisecond();
        return _ =>
        {
            if (activate)
                ConfigEngine.GetInstance()?.ActivateFeatures(printFeatures: true);
            ConfigLogger.Log(
                $"{ConfigEngine.CUSTOM_LOG_SUFFIX} DemoApp FetchFeatures completed in {ConfigUtils.CurrentMillisecond() - started}ms"
            );
        };
    }
}
