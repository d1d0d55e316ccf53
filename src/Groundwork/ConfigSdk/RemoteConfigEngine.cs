using Newtonsoft.Json.Linq;

namespace ConfigSdk;

/// <summary>Fetches the remote configuration and evaluates its rules for the current user.</summary>
public sealed partial class RemoteConfigEngine
{
    public const string SDK_VERSION = "5.0.0";
    public const string LogPrefix = "VeskAnalysis";

    private static readonly PerGame<RemoteConfigEngine?> CurrentInstance = new(static () => null);

    private readonly ConfigDefinitionCache _cache;
    private readonly JObject _userAttributeValues = UserAttributes.GetCachedAttributes();
    private bool _isConfigCacheLoaded;

    // True if configs were fetched from the service in this session, or in an earlier one and then loaded from the cache.
    private bool _hasFetchedOrCachedConfigDefinitions;

    private RemoteConfigEngine(string serviceUrl, string sdkKey, ConfigSdkOptions options, bool ignoresServerTimestamp, int timeoutSeconds)
    {
        SdkOptions = options;
        _cache = new(options.DefaultConfigDefinitions.Keys);
        UserAttributes = new(_userAttributeValues);
        _outcomeRecorder = new(UserAttributes);
        RequestTimeoutSeconds = timeoutSeconds;
        IgnoresServerTimestamp = ignoresServerTimestamp;
        ConfigDefinitionsUrl = $"{serviceUrl}/api/features/{sdkKey}";
        ConfigUpdateTimesUrl = $"{serviceUrl}/api/check/features/{sdkKey}";
    }

    public ConfigSdkOptions SdkOptions { get; private set; }

    public int RequestTimeoutSeconds { get; }

    /// <summary>True if only the configs' update times determine what is fetched, and not the service's timestamp.</summary>
    public bool IgnoresServerTimestamp { get; }

    public string ConfigDefinitionsUrl { get; }
    public string ConfigUpdateTimesUrl { get; }
    public UserAttributes UserAttributes { get; }

    /// <summary>All configs. Fetched configs replace cached ones, and cached configs replace the default ones.</summary>
    public OrderedDictionary<string, RemoteConfigDefinition> ConfigDefinitionsByKey { get; } = [];

    public static RemoteConfigEngine InitializeEngine(
        string serviceUrl,
        string sdkKey,
        string userid,
        ConfigSdkOptions options,
        bool ignoresServerTimestamp,
        int timeoutSeconds
    )
    {
        var engine = new RemoteConfigEngine(serviceUrl, sdkKey, options, ignoresServerTimestamp, timeoutSeconds);
        CurrentInstance.Value = engine;
        engine.LoadDefaultAndCachedConfigDefinitions().FireAndForget();
        engine.UserAttributes.SetUserAndPlatformAttributes(userid, GetPlatform());
        ConfigFetchPhaseNotifier.RemoveAllListeners();
        ConfigLogger.LogAlways("VeskSDK version " + SDK_VERSION);
        return engine;
    }

    public static RemoteConfigEngine? GetInstance() => CurrentInstance.Value;

    public static void Destroy() => CurrentInstance.Value = null;

    public static void AddConfigFetchPhaseListener(IConfigFetchPhaseListener listener) => ConfigFetchPhaseNotifier.AddListener(listener);

    public static string GetPlatform() => Device.PlatformForConfigRules.ToLowerInvariant();

    public bool IsConfigCacheLoaded() => _isConfigCacheLoaded;
}
