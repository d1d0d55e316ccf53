namespace ConfigSdk;

// Asks the service which features have changed, and decides whether to fetch all features, some or none.
public sealed partial class RemoteConfigEngine
{
    public const string LastUpdateTimestampKey = "vesksdk_last_updated_timestamp";
    public const string LastUpdateAppVersionKey = "vesksdk_last_updated_appversion";
    public const string SeparateCacheEntriesFlagKey = "vesk_separated_system_save";
    public const string CacheFileFlagKey = "vesk_local_save_system_save";

    private FeatureUpdateTimes? _fetchedUpdateTimes;

    /// <summary>The last decision about what to fetch, for the log.</summary>
    public string LastFetchReason { get; private set; } = "";

    public static bool IsNewAppVersion() => App.Version != Store.GetString(LastUpdateAppVersionKey);

    /// <summary>Returns the names of all features that are new or have changed, or null if there are no update times to compare.</summary>
    public static List<string>? GetChangedFeatureNames(FeatureUpdateTimes? saved, FeatureUpdateTimes? fetched)
    {
        if (saved?.featureList is not { } savedFeatures || fetched?.featureList is not { } fetchedFeatures)
            return null;
        return [.. fetchedFeatures.Where(HasChanged).Select(feature => feature.name)];

        bool HasChanged(SingleFeatureUpdateTime feature)
        {
            var savedFeature = savedFeatures.Find(other => other.name == feature.name);
            return savedFeature is null || savedFeature.GetLastUpdateTime() < feature.GetLastUpdateTime();
        }
    }

    public static string? EncodeFeatureNamesAsBase64(IEnumerable<string>? list) =>
        list is null ? null : ConfigUtils.Base64Encode(JsonConvert.SerializeObject(list));

    public static FeatureUpdateTimes? GetSavedFeatureUpdateTimes() =>
        ConfigSdkStore.GetJson<FeatureUpdateTimes>(UserAttributes.FeatureUpdateTimesKey);

    /// <summary>Deletes the features of another environment, so that the next engine starts with the default values.</summary>
    public static void DeleteFetchedFeatures()
    {
        FetchedFeatureCache.DeleteCache();
        Store.Delete(UserAttributes.FeatureUpdateTimesKey);
        Store.Delete(LastUpdateTimestampKey);
    }

    /// <summary>Returns when each feature has changed on the service, or null if there is no valid response.</summary>
    public async Task<FeatureUpdateTimes?> FetchFeatureUpdateTimes()
    {
        if (_instance is null)
        {
            ConfigLogger.LogWarningAlways("GetFeatureUpdateTimes instance null");
            return null;
        }
        var response = await ConfigServerRequests.FetchFeatureUpdateTimes(UpdateTimesUrl, RequestTimeoutSeconds);
        return response is { lastTimestamp: >= 0 } ? response : null;
    }

    /// <summary>Fetches the features that have changed. The callback is called exactly once, even if the service fails.</summary>
    public void FetchChangedFeatures(
        Action<IReadOnlyDictionary<string, RemoteConfigDefinition>?> onCompleted,
        string decryptionKey,
        bool useEncryptedFeatures
    )
    {
        FetchIfNeeded().FireAndForget();

        async Task FetchIfNeeded()
        {
            var featuresToFetch = await FindFeaturesToFetch();
            var isEverythingUpToDate = featuresToFetch is [];
            if (isEverythingUpToDate)
            {
                onCompleted(FeaturesByKey);
                FetchCompleted?.Invoke(success: true, isLocal: true);
            }
            else
            {
                FetchFeatures(onCompleted, EncodeFeatureNamesAsBase64(featuresToFetch), decryptionKey, useEncryptedFeatures);
            }
        }
    }

    /// <summary>Returns the names of the features to fetch, or null for all features.</summary>
    private async Task<List<string>?> FindFeaturesToFetch()
    {
        var updateTimes = await FetchFeatureUpdateTimes();
        if (updateTimes is null)
            return SaveReasonAndReturnFeatures("FETCH_ALL_WARNING", featuresToFetch: null);
        _fetchedUpdateTimes = updateTimes;
        if (IsNewAppVersion())
            return SaveReasonAndReturnFeatures("FETCH_ALL_NEW_APP_VERSION", featuresToFetch: null);
        var savedUpdateTimes = GetSavedFeatureUpdateTimes();
        if (savedUpdateTimes is null)
            return SaveReasonAndReturnFeatures("FETCH_ALL", featuresToFetch: null);

        await Async.WaitUntil(IsCacheLoaded);
        if (!_hasFetchedFeatures)
            return SaveReasonAndReturnFeatures("FETCH_ALL_SINCE_LOCAL_LOAD_FAILED", featuresToFetch: null);
        var changedFeatures = GetChangedFeatureNames(savedUpdateTimes, updateTimes);
        LogChangedFeatures(changedFeatures);
        if (changedFeatures is [])
            return SaveReasonAndReturnFeatures("NO_NEED_TO_FETCH_USED_PREVIOUS_FETCH_FROM_LOCAL", changedFeatures);
        var changedNames = string.Concat(changedFeatures?.Select(name => " " + name) ?? []);
        return SaveReasonAndReturnFeatures("FETCH_PARTIAL " + changedNames, changedFeatures);
    }

    private static void LogChangedFeatures(List<string>? changedFeatures)
    {
        var logText = changedFeatures switch
        {
            null => " UpdatedFeatures are not stored before. It will fetch all",
            [] => " UpdatedFeatures empty. It won't fetch ",
            _ => " UpdatedFeatures => " + string.Join(' ', changedFeatures),
        };
        ConfigLogger.Log(LogPrefix + logText);
    }

    private List<string>? SaveReasonAndReturnFeatures(string fetchReason, List<string>? featuresToFetch)
    {
        LastFetchReason = "PROCESS_TIMES: " + fetchReason;
        return featuresToFetch;
    }
}
