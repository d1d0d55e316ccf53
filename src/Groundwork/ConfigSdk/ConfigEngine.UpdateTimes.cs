namespace ConfigSdk;

// Asking the service what has changed, and deciding between all, some and nothing.
public sealed partial class ConfigEngine
{
    public const string LastUpdatedTimestampPrefix = "vesksdk_last_updated_timestamp";
    public const string LastUpdatedTimestampAppVersion = "vesksdk_last_updated_appversion";
    public const string KEY_PREFS_SEPARATED_SYSTEM_SAVE = "vesk_separated_system_save";
    public const string KEY_LOCAL_SAVE_SYSTEM_SAVE = "vesk_local_save_system_save";

    private FeatureUpdateTime? _fetchedFeatureUpdateTime;

    /// <summary>Names the last fetch decision, for the log.</summary>
    public string FetchedFeatures { get; private set; } = "";

    public static bool IsNewAppVersion() => App.Version != Store.GetString(LastUpdatedTimestampAppVersion);

    /// <summary>The names that are new or have changed; null when there is nothing to compare with.</summary>
    public static List<string>? GetRequiredFeatures(FeatureUpdateTime? old, FeatureUpdateTime? newFetched)
    {
        if (old?.featureList is not { } known || newFetched?.featureList is not { } offered)
            return null;
        return
        [
            .. offered
                .Where(item => known.Find(k => k.name == item.name) is not { } kept || kept.GetLastUpdateTime() < item.GetLastUpdateTime())
                .Select(item => item.name),
        ];
    }

    public static string? GetBase64EncodedFeatureList(IEnumerable<string>? list) =>
        list is null ? null : ConfigUtils.Base64Encode(JsonConvert.SerializeObject(list));

    public static FeatureUpdateTime? GetSavedFeatureUpdateTime() =>
        ConfigStore.GetJson<FeatureUpdateTime>(UserAttributes.KEY_PREFS_FEATURE_UPDATE_TIMES);

    /// <summary>What another environment has delivered means nothing to this one: the next engine begins with the local defaults.</summary>
    public static void ForgetFetchedFeatures()
    {
        FeatureCache.ForgetCache();
        Store.Delete(UserAttributes.KEY_PREFS_FEATURE_UPDATE_TIMES);
        Store.Delete(LastUpdatedTimestampPrefix);
    }

    /// <summary>What the service says has changed when; null if it says nothing usable.</summary>
    public async Task<FeatureUpdateTime?> GetFeatureUpdateTimes()
    {
        if (_instance is not null)
            return await ConfigRestClient.GetFeatureUpdateTimes(UrlGetFeatureUpdateTimes, Timeout) is { lastTimestamp: >= 0 } answer
                ? answer
                : null;
        ConfigLogger.LogWarningToAll("GetFeatureUpdateTimes instance null");
        return null;
    }

    /// <summary>The normal fetch. The callback is called exactly once, whatever the service does.</summary>
    public void GetFeaturesOptimized(Action<IReadOnlyDictionary<string, Feature>?> result, string decryptionKey, bool useEncryptedFeatures)
    {
        Decide().Forget();

        async Task Decide()
        {
            var required = await FindRequiredFeatures();
            if (required is [])
            {
                result(Features);
                OnConfigRestClientResult?.Invoke(success: true, isLocal: true);
            }
            else
            {
                GetFeatures(result, GetBase64EncodedFeatureList(required), decryptionKey, useEncryptedFeatures);
            }
        }
    }

    /// <summary>The features to fetch; null for all of them.</summary>
    private async Task<List<string>?> FindRequiredFeatures()
    {
        if (await GetFeatureUpdateTimes() is not { } answer)
            return Decided("FETCH_ALL_WARNING");
        _fetchedFeatureUpdateTime = answer;
        if (IsNewAppVersion())
            return Decided("FETCH_ALL_NEW_APP_VERSION");
        if (GetSavedFeatureUpdateTime() is not { } saved)
            return Decided("FETCH_ALL");

        await Async.Until(IsCachedFeaturesInitialize);
        if (!_holdsFetchedFeatures)
            return Decided("FETCH_ALL_SINCE_LOCAL_LOAD_FAILED");
        var required = GetRequiredFeatures(saved, answer);
        ConfigLogger.Log(
            CUSTOM_LOG_SUFFIX
                + required switch
                {
                    null => " UpdatedFeatures are not stored before. It will fetch all",
                    [] => " UpdatedFeatures empty. It won't fetch ",
                    _ => " UpdatedFeatures => " + string.Join(' ', required),
                }
        );
        return required is []
            ? Decided("NO_NEED_TO_FETCH_USED_PREVIOUS_FETCH_FROM_LOCAL", required)
            : Decided("FETCH_PARTIAL " + string.Concat(required?.Select(name => " " + name) ?? []), required);
    }

    private List<string>? Decided(string decision, List<string>? required = null)
    {
        FetchedFeatures = "PROCESS_TIMES: " + decision;
        return required;
    }
}
