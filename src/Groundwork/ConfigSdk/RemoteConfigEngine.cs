using Newtonsoft.Json.Linq;

namespace ConfigSdk;

/// <summary>The engine of the remote configuration.</summary>
public sealed partial class RemoteConfigEngine
{
    public const string SDK_VERSION = "5.0.0";
    public const string LogPrefix = "VeskAnalysis";

    private static RemoteConfigEngine? _instance;

    private bool _isCacheLoaded;

    // True if features were fetched from the service, in this session or an earlier one.
    private bool _hasFetchedFeatures;

    private RemoteConfigEngine(
        string serviceUrl,
        string sdkKey,
        string userid,
        ConfigSdkOptions options,
        bool ignoresServerTimestamp,
        int timeoutSeconds
    )
    {
        SdkOptions = options;
        RequestTimeoutSeconds = timeoutSeconds;
        IgnoresServerTimestamp = ignoresServerTimestamp;
        FeaturesUrl = $"{serviceUrl}/api/features/{sdkKey}";
        UpdateTimesUrl = $"{serviceUrl}/api/check/features/{sdkKey}";
        if (_instance is null)
        {
            _instance = this;
            UserAttributeValues = UserAttributes.GetCachedAttributes();
            LoadDefaultAndCachedFeatures().FireAndForget();
            UserAttributes.SetDefaultAttributes(userid, GetPlatform());
        }
        FetchPhaseNotifier.RemoveAllListeners();
        ConfigLogger.LogAlways("VeskSDK version " + SDK_VERSION);
    }

    public ConfigSdkOptions SdkOptions { get; private set; }

    public int RequestTimeoutSeconds { get; }

    /// <summary>True if only the features' update times determine what is fetched, and not the service's timestamp.</summary>
    public bool IgnoresServerTimestamp { get; }

    public string FeaturesUrl { get; }
    public string UpdateTimesUrl { get; }
    public JObject UserAttributeValues { get; } = [];

    /// <summary>All features. Fetched features replace cached ones, and cached features replace the default ones.</summary>
    public OrderedDictionary<string, RemoteConfigDefinition> FeaturesByKey { get; } = [];

    public static RemoteConfigEngine InitializeEngine(
        string serviceUrl,
        string sdkKey,
        string userid,
        ConfigSdkOptions options,
        bool ignoresServerTimestamp,
        int timeoutSeconds
    )
    {
        ActivatedFeatures.Clear();
        return new(serviceUrl, sdkKey, userid, options, ignoresServerTimestamp, timeoutSeconds);
    }

    public static RemoteConfigEngine? GetInstance() => _instance;

    public static void Destroy() => _instance = null;

    public static void AddFetchPhaseListener(IFetchPhaseListener listener) => FetchPhaseNotifier.AddListener(listener);

    public static string GetPlatform() => Device.Platform.ToLowerInvariant();

    /// <summary>Changes the settings for experiments and resets all assignments. The features are kept.</summary>
    public void SetOptions(ConfigSdkOptions options)
    {
        if (_instance is null)
            return;
        SdkOptions = new()
        {
            AreExperimentsEnabled = options.AreExperimentsEnabled,
            ForcedVariationsByExperiment = options.ForcedVariationsByExperiment,
            IsQaMode = options.IsQaMode,
            ExperimentEnteredCallback = options.ExperimentEnteredCallback,
            FeatureSourceChangedCallback = options.FeatureSourceChangedCallback,
            FillMissingValues = SdkOptions.FillMissingValues,
            ThrowIfValueIsInvalid = SdkOptions.ThrowIfValueIsInvalid,
            DefaultFeatures = SdkOptions.DefaultFeatures,
        };
        _assignmentsByExperiment.Clear();
        _assignmentCallbacks.Clear();
    }

    public bool IsCacheLoaded() => _isCacheLoaded;

    private async Task LoadDefaultAndCachedFeatures()
    {
        AddOrReplaceFeatures(SdkOptions.DefaultFeatures);
        try
        {
            var cachedFeatures = await FetchedFeatureCache.LoadFeatures();
            if (cachedFeatures is not { Count: > 0 })
                return;
            AddOrReplaceFeatures(cachedFeatures);
            LoadSavedUpdateTimes();
            _hasFetchedFeatures = true;
        }
        catch (Exception failure)
        {
            ConfigLogger.LogAndReportError(ConfigError.GetCachedFeatures, "GetCachedFeatures exception ", failure);
        }
        finally
        {
            _isCacheLoaded = true;
        }
    }

    private void AddOrReplaceFeatures(IReadOnlyDictionary<string, RemoteConfigDefinition> features)
    {
        foreach (var (key, feature) in features)
            FeaturesByKey[key] = feature;
    }
}
