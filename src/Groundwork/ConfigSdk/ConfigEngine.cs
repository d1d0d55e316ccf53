using Newtonsoft.Json.Linq;

namespace ConfigSdk;

/// <summary>The remote-configuration engine: one registered instance holds the user's attributes and the feature set.</summary>
public sealed partial class ConfigEngine
{
    public const string SDK_VERSION = "5.0.0";
    public const string CUSTOM_LOG_SUFFIX = "VeskAnalysis";

    private static ConfigEngine? _instance;

    private bool _cachedFeaturesInitialize;

    // They came from the service, in this run or through the cache, and are not the local defaults alone.
    private bool _holdsFetchedFeatures;

    private ConfigEngine(string domain, string sdkKey, string userid, Context context, bool useLocalCalculatedFetch, int timeOut)
    {
        Context = context;
        Timeout = timeOut;
        UseLocalCalculatedFetch = useLocalCalculatedFetch;
        UrlGetFeatures = $"{domain}/api/features/{sdkKey}";
        UrlGetFeatureUpdateTimes = $"{domain}/api/check/features/{sdkKey}";
        if (_instance is null)
        {
            _instance = this;
            Attributes = UserAttributes.GetCachedAttributes();
            LoadKnownFeatures().Forget();
            UserAttributes.SetDefaultAttributes(userid, GetPlatform());
        }
        ConfigStatusHandler.Initialize();
        ConfigLogger.LogToAll("VeskSDK version " + SDK_VERSION);
    }

    public Context Context { get; private set; }

    /// <summary>Seconds, for every request.</summary>
    public int Timeout { get; }

    /// <summary>The update times alone decide what is fetched; the service's own timestamp is not used.</summary>
    public bool UseLocalCalculatedFetch { get; }

    public string UrlGetFeatures { get; }
    public string UrlGetFeatureUpdateTimes { get; }
    public JObject Attributes { get; } = [];

    /// <summary>The local defaults, overlaid by the cache and then by what was fetched.</summary>
    public OrderedDictionary<string, Feature> Features { get; } = [];

    public static ConfigEngine Init(string domain, string sdkKey, string userid, Context context, bool useLocalCalculatedFetch, int timeOut)
    {
        FetchedStartupFeatures.Clear();
        return new(domain, sdkKey, userid, context, useLocalCalculatedFetch, timeOut);
    }

    public static ConfigEngine? GetInstance() => _instance;

    public static void Destroy() => _instance = null;

    public static void TryAddStatusListener(IConfigStatusListener listener) => ConfigStatusHandler.TryAddListener(listener);

    public static string GetPlatform() => Device.Platform.ToLowerInvariant();

    /// <summary>Other settings for experiments, which begin anew. The known features stay.</summary>
    public void SetContext(Context context)
    {
        if (_instance is null)
            return;
        Context = new()
        {
            Enabled = context.Enabled,
            ForcedVariations = context.ForcedVariations,
            QaMode = context.QaMode,
            ExperimentTrackingCallback = context.ExperimentTrackingCallback,
            ForcedValueTrackingCallback = context.ForcedValueTrackingCallback,
            Completion = Context.Completion,
            Read = Context.Read,
            StaticFeatures = Context.StaticFeatures,
        };
        _assigned.Clear();
        _subscriptions.Clear();
    }

    public bool IsCachedFeaturesInitialize() => _cachedFeaturesInitialize;

    private async Task LoadKnownFeatures()
    {
        UpdateFeatures(Context.StaticFeatures);
        try
        {
            if (await FeatureCache.GetCachedFeatures() is not { Count: > 0 } cached)
                return;
            UpdateFeatures(cached);
            NoteCached();
            _holdsFetchedFeatures = true;
        }
        catch (Exception failure)
        {
            ConfigLogger.Report(ConfigError.GetCachedFeatures, "GetCachedFeatures exception ", failure);
        }
        finally
        {
            _cachedFeaturesInitialize = true;
        }
    }

    private void UpdateFeatures(IReadOnlyDictionary<string, Feature> features)
    {
        foreach (var (key, feature) in features)
            Features[key] = feature;
    }
}
