namespace ConfigSdk;

// Asks the service which configs have changed, and decides whether to fetch all configs, some or none.
public sealed partial class RemoteConfigEngine
{
    public const string LastFetchTimestampStoreKey = "vesksdk_last_updated_timestamp";
    public const string AppVersionAtLastFetchStoreKey = "vesksdk_last_updated_appversion";

    private ConfigUpdateTimes? _fetchedConfigUpdateTimes;

    /// <summary>The last decision about what to fetch, for the log.</summary>
    public string LastFetchReason { get; private set; } = "";

    public static bool IsNewAppVersion() => App.Version != KeyValueStore.GetString(AppVersionAtLastFetchStoreKey);

    public static string? EncodeConfigKeysAsBase64(IEnumerable<string>? configKeys) =>
        configKeys is null ? null : ConfigUtils.Base64Encode(JsonConvert.SerializeObject(configKeys));

    public static ConfigUpdateTimes? GetSavedConfigUpdateTimes() =>
        ConfigSdkKeyValueStore.GetJson<ConfigUpdateTimes>(UserAttributes.ConfigUpdateTimesStoreKey);

    /// <summary>
    /// Deletes the fetched configs after a change of the environment, so that the next engine starts with the default values.
    /// </summary>
    public static void DeleteFetchedConfigDefinitions()
    {
        ConfigDefinitionCache.DeleteCache();
        KeyValueStore.Delete(UserAttributes.ConfigUpdateTimesStoreKey);
        KeyValueStore.Delete(LastFetchTimestampStoreKey);
    }

    /// <summary>Returns when each config has changed on the service, or null if there is no valid response.</summary>
    public async Task<ConfigUpdateTimes?> FetchConfigUpdateTimes()
    {
        if (CurrentInstance.Value is null)
        {
            ConfigLogger.LogWarningAlways("GetFeatureUpdateTimes instance null");
            return null;
        }
        var response = await ConfigServerRequests.FetchConfigUpdateTimes(ConfigUpdateTimesUrl, RequestTimeoutSeconds);
        return response is { lastTimestamp: >= 0 } ? response : null;
    }

    /// <summary>Fetches the configs that have changed. The callback is called exactly once, even if the service fails.</summary>
    public void FetchChangedConfigDefinitions(
        Action<IReadOnlyDictionary<string, RemoteConfigDefinition>?> onCompleted,
        string decryptionKey,
        bool isResponseEncrypted
    )
    {
        FetchIfNeeded().FireAndForget();

        async Task FetchIfNeeded()
        {
            var featuresToFetch = await FindConfigKeysToFetch();
            var isEverythingUpToDate = featuresToFetch is [];
            if (isEverythingUpToDate)
            {
                onCompleted(ConfigDefinitionsByKey);
                FetchCompleted?.Invoke(success: true, isLocal: true);
            }
            else
            {
                FetchConfigDefinitions(onCompleted, EncodeConfigKeysAsBase64(featuresToFetch), decryptionKey, isResponseEncrypted);
            }
        }
    }

    /// <summary>Returns the names of the configs to fetch, or null for all configs.</summary>
    private async Task<List<string>?> FindConfigKeysToFetch()
    {
        var updateTimes = await FetchConfigUpdateTimes();
        if (updateTimes is null)
            return SetFetchReasonAndReturnKeysToFetch("FETCH_ALL_WARNING", keysToFetch: null);
        _fetchedConfigUpdateTimes = updateTimes;
        if (IsNewAppVersion())
            return SetFetchReasonAndReturnKeysToFetch("FETCH_ALL_NEW_APP_VERSION", keysToFetch: null);
        var savedUpdateTimes = GetSavedConfigUpdateTimes();
        if (savedUpdateTimes is null)
            return SetFetchReasonAndReturnKeysToFetch("FETCH_ALL", keysToFetch: null);

        await Async.WaitUntil(IsConfigCacheLoaded);
        if (!_hasFetchedOrCachedConfigDefinitions)
            return SetFetchReasonAndReturnKeysToFetch("FETCH_ALL_SINCE_LOCAL_LOAD_FAILED", keysToFetch: null);
        var changedFeatures = ConfigUpdateTimes.GetChangedConfigKeys(savedUpdateTimes, updateTimes);
        LogChangedConfigKeys(changedFeatures);
        if (changedFeatures is [])
            return SetFetchReasonAndReturnKeysToFetch("NO_NEED_TO_FETCH_USED_PREVIOUS_FETCH_FROM_LOCAL", changedFeatures);
        var changedNames = string.Concat(changedFeatures?.Select(name => " " + name) ?? []);
        return SetFetchReasonAndReturnKeysToFetch("FETCH_PARTIAL " + changedNames, changedFeatures);
    }

    private static void LogChangedConfigKeys(List<string>? changedKeys)
    {
        var logText = changedKeys switch
        {
            null => " UpdatedFeatures are not stored before. It will fetch all",
            [] => " UpdatedFeatures empty. It won't fetch ",
            _ => " UpdatedFeatures => " + string.Join(' ', changedKeys),
        };
        ConfigLogger.Log(LogPrefix + logText);
    }

    private List<string>? SetFetchReasonAndReturnKeysToFetch(string fetchReason, List<string>? keysToFetch)
    {
        LastFetchReason = "PROCESS_TIMES: " + fetchReason;
        return keysToFetch;
    }
}
