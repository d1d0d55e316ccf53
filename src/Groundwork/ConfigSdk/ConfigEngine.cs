/*
 * Creates and registers the engine, then fills Features from the local defaults and the cache.
 * Init clears the activated values and calls the constructor, which starts
 * LoadDefaultAndCachedFeatures without waiting for it. Code that must not run ahead of the cache
 * waits for IsCacheLoaded. To register a new engine, call Destroy before Init.
 */
using Newtonsoft.Json.Linq;

namespace ConfigSdk;

/// <summary>The remote-configuration engine: one registered instance holds the user's attributes and the feature set.</summary>
public sealed partial class ConfigEngine
{
    public const string SDK_VERSION = "5.0.0";
    public const string LogPrefix = "VeskAnalysis";

    /// <summary>
    /// Set by the constructor only while null. Work that resumes after an await compares it with
    /// its own engine to notice a replacement.
    /// </summary>
    private static ConfigEngine? _instance;

    /// <summary>
    /// Means that loading has ended, not that it succeeded; _hasFetchedFeatures tells whether the
    /// cache held records.
    /// </summary>
    private bool _isCacheLoaded;

    // They came from the service, in this run or through the cache, and are not the local defaults alone.
    private bool _hasFetchedFeatures;

    private ConfigEngine(
        string domain,
        string sdkKey,
        string userid,
        ConfigSdkOptions options,
        bool ignoresServerTimestamp,
        int timeoutSeconds
    )
    {
        Options = options;
        TimeoutSeconds = timeoutSeconds;
        IgnoresServerTimestamp = ignoresServerTimestamp;
        FeaturesUrl = $"{domain}/api/features/{sdkKey}";
        UpdateTimesUrl = $"{domain}/api/check/features/{sdkKey}";
        // An engine made while another is registered gets only its settings: Attributes and
        // Features stay empty, and no cache load starts.
        if (_instance is null)
        {
            _instance = this;
            Attributes = UserAttributes.GetCachedAttributes();
            // Needs Options to be set already. The defaults are laid in before the first await, so
            // they are present when the constructor goes on.
            LoadDefaultAndCachedFeatures().FireAndForget();
            UserAttributes.SetDefaultAttributes(userid, GetPlatform());
        }
        // Drops listeners added earlier, so add them after Init.
        FetchPhaseNotifier.RemoveAllListeners();
        ConfigLogger.LogAlways("VeskSDK version " + SDK_VERSION);
    }

    public ConfigSdkOptions Options { get; private set; }

    /// <summary>Seconds, for every request.</summary>
    public int TimeoutSeconds { get; }

    /// <summary>The update times alone decide what is fetched; the service's own timestamp is not used.</summary>
    public bool IgnoresServerTimestamp { get; }

    public string FeaturesUrl { get; }
    public string UpdateTimesUrl { get; }
    public JObject Attributes { get; } = [];

    /// <summary>The local defaults, overlaid by the cache and then by what was fetched.</summary>
    public OrderedDictionary<string, Feature> Features { get; } = [];

    public static ConfigEngine Init(
        string domain,
        string sdkKey,
        string userid,
        ConfigSdkOptions options,
        bool ignoresServerTimestamp,
        int timeoutSeconds
    )
    {
        // The activated values are static and outlive an engine; left in place, GetFeatureValue
        // would return those of the previous one.
        ActivatedFeatures.Clear();
        return new(domain, sdkKey, userid, options, ignoresServerTimestamp, timeoutSeconds);
    }

    public static ConfigEngine? GetInstance() => _instance;

    /// <summary>
    /// Only unregisters: fetches already under way continue and find out by themselves.
    /// </summary>
    public static void Destroy() => _instance = null;

    public static void AddFetchPhaseListener(IFetchPhaseListener listener) => FetchPhaseNotifier.AddListener(listener);

    public static string GetPlatform() => Device.Platform.ToLowerInvariant();

    /// <summary>Other settings for experiments, which begin anew. The known features stay.</summary>
    public void SetOptions(ConfigSdkOptions options)
    {
        if (_instance is null)
            return;
        // The last three members come from the current options, so whatever the caller passes for
        // them is ignored.
        Options = new()
        {
            AreExperimentsEnabled = options.AreExperimentsEnabled,
            ForcedVariationsByExperiment = options.ForcedVariationsByExperiment,
            IsQaMode = options.IsQaMode,
            ExperimentTrackingCallback = options.ExperimentTrackingCallback,
            ForcedValueTrackingCallback = options.ForcedValueTrackingCallback,
            FillMissingValues = Options.FillMissingValues,
            ValidateValue = Options.ValidateValue,
            DefaultFeatures = Options.DefaultFeatures,
        };
        _assignmentsByExperiment.Clear();
        _subscriptions.Clear();
    }

    public bool IsCacheLoaded() => _isCacheLoaded;

    private async Task LoadDefaultAndCachedFeatures()
    {
        UpdateFeatures(Options.DefaultFeatures);
        try
        {
            var cachedFeatures = await FeatureCache.LoadFeatures();
            // With no cached records _hasFetchedFeatures stays false, and FindFeaturesToFetch then
            // asks for all features.
            if (cachedFeatures is not { Count: > 0 })
                return;
            UpdateFeatures(cachedFeatures);
            LoadSavedUpdateTimes();
            _hasFetchedFeatures = true;
        }
        catch (Exception failure)
        {
            ConfigLogger.LogAndReport(ConfigError.GetCachedFeatures, "GetCachedFeatures exception ", failure);
        }
        finally
        {
            // Also reached after the early return and after a failure; otherwise those waiting for
            // the cache would never go on.
            _isCacheLoaded = true;
        }
    }

    private void UpdateFeatures(IReadOnlyDictionary<string, Feature> features)
    {
        // Replaces whole records and removes none: defaults a and b overlaid with cached b and c
        // give the default a and the cached b and c.
        foreach (var (key, feature) in features)
            Features[key] = feature;
    }
}
