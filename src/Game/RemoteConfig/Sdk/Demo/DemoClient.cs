/*
 * Sets up the SDK with the demo's own features and offers calls to fetch, activate and read them.
 * InitializeVesk must run first, because the fetch methods reach the SDK through its current
 * instance and do nothing without one. Both pass a callback from Timed, which activates the result
 * if asked and then logs the elapsed time. Domain and keys come from the settings, and the decrypt
 * key is read again at each fetch.
 */
using Newtonsoft.Json.Linq;

namespace VeskSDK.Demo;

/// <summary>The least a host must do to use the SDK, with features of the demo's own. The game never uses it.</summary>
public static class DemoClient
{
    public const string KeyBalanceFeature = "sdk_test_balance";
    public const string KeyFeature1 = "sdk_test_feature_1";
    public const string KeyFeature2 = "sdk_test_feature_2";

    // Large records, for timing the parse and the cache. Any JSON object will do for them.
    private static readonly string[] LoadTestKeys =
    [
        "sdk_large_five",
        "sdk_large_four",
        "sdk_large_three",
        "sdk_large_two",
        "sdk_large_one",
        "sdk_performance_1",
        "sdk_performance_2",
        "sdk_performance_3",
        "sdk_performance_4",
        "sdk_performance_5",
    ];

    public static void InitializeVesk()
    {
        // FromObject turns each record into a JSON tree, so BalanceFeature("A") becomes
        // {"Group":"A"}. Renaming a record's parameter therefore changes the JSON of its default.
        var features = new Dictionary<string, Feature>
        {
            [KeyBalanceFeature] = new() { DefaultValue = JToken.FromObject(new BalanceFeature("A")) },
            [KeyFeature2] = new() { DefaultValue = JToken.FromObject(new TestFeature2("2", 0)) },
            [KeyFeature1] = new() { DefaultValue = JToken.FromObject(new TestFeature1("1", 0)) },
        };
        // The empty objects still matter: VeskFeature reads only keys found in StaticFeatures, so
        // a key missing here would be dropped from every answer.
        foreach (var key in LoadTestKeys)
            features[key] = new() { DefaultValue = new JObject() };
        var context = new Context
        {
            StaticFeatures = features,
            ExperimentTrackingCallback = detail => VeskLogger.Log("VeskDemo ExperimentTrackingCallback:" + detail),
            ForcedValueTrackingCallback = detail => VeskLogger.Log("VeskDemo ForcedValueTrackingCallback:" + detail),
        };

        // Logging is switched on before Destroy and Init so that their messages can be seen too.
        // Destroy clears the way for a new instance when the demo is set up twice.
        VeskLogger.SetLoggingEnabled(true);
        Vesk.Destroy();
        var vesk = Vesk.Init(Settings.Get("VeskDemoDomain"), Settings.Get("VeskDemoClientKey"), Device.Id, context, true, 15);
        vesk.OnVeskRestClientResult += (success, isLocal) => VeskLogger.Log($"ArrangeVeskResponseEvents success: {success} {isLocal}");
        VeskAttribute.SetInitAttributes("1.0.0", App.Version, 1692889465629, 1);
        VeskAttribute.SetAttributes(
            new()
            {
                [VeskAttribute.LEVEL] = 20,
                [VeskAttribute.COUNTRY] = "TR",
                [VeskAttribute.INSTALL_COUNTRY] = "TR",
            }
        );
    }

    public static void FetchFeatures(bool activateDirectly) =>
        Vesk.GetInstance()?.GetFeatures(Timed(activateDirectly), null, Settings.Get("VeskDemoDecryptKey"), true);

    public static void FetchFeaturesOptimized(bool activateDirectly) =>
        Vesk.GetInstance()?.GetFeaturesOptimized(Timed(activateDirectly), Settings.Get("VeskDemoDecryptKey"), true);

    public static T? GetFeatureValue<T>(string key) => Vesk.GetFeatureValueInternal<T>(key, false, true);

    /// <summary>
    /// The start time is taken when the callback is made, before the request goes out, and the
    /// activation is counted in the logged time.
    /// </summary>
    private static Action<object?> Timed(bool activate)
    {
        var started = VeskUtils.CurrentMillisecond();
        return _ =>
        {
            if (activate)
                Vesk.GetInstance()?.ActivateFeatures(true);
            VeskLogger.Log($"{Vesk.CUSTOM_LOG_SUFFIX} DemoApp FetchFeatures completed in {VeskUtils.CurrentMillisecond() - started}ms");
        };
    }
}

/// <summary>The demo's test group.</summary>
public sealed record BalanceFeature(string Group);

/// <summary>A demo feature with variants.</summary>
public sealed record TestFeature1(string ID, int Variant);

/// <summary>A demo feature with a value.</summary>
public sealed record TestFeature2(string ID, int Value);
