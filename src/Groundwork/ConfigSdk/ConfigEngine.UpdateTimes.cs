namespace ConfigSdk;

// Asking the service what has changed, and deciding between all, some and nothing.
public sealed partial class ConfigEngine
{
    public const string LastUpdateTimestampKey = "vesksdk_last_updated_timestamp";
    public const string LastUpdateAppVersionKey = "vesksdk_last_updated_appversion";
    public const string UsesSeparateCacheEntriesKey = "vesk_separated_system_save";
    public const string UsesCacheFileKey = "vesk_local_save_system_save";

    private FeatureUpdateTimes? _fetchedUpdateTimes;

    /// <summary>Names the last fetch decision, for the log.</summary>
    public string LastFetchDecision { get; private set; } = "";

    public static bool IsNewAppVersion() => App.Version != Store.GetString(LastUpdateAppVersionKey);

    /// <summary>The names that are new or have changed; null when there is nothing to compare with.</summary>
    public static List<string>? GetChangedFeatureNames(FeatureUpdateTimes? saved, FeatureUpdateTimes? fetched)
    {
        if (saved?.featureList is not { } known || fetched?.featureList is not { } offered)
            return null;
        return
        [
            .. offered
                .Where(item => known.Find(k => k.name == item.name) is not { } kept || kept.GetLastUpdateTime() < item.GetLastUpdateTime())
                .Select(item => item.name),
        ];
    }

    public static string? EncodeFeatureNames(IEnumerable<string>? list) =>
        list is null ? null : ConfigUtils.Base64Encode(JsonConvert.SerializeObject(list));

    public static FeatureUpdateTimes? GetSavedFeatureUpdateTimes() =>
        ConfigStore.GetJson<FeatureUpdateTimes>(UserAttributes.FeatureUpdateTimesKey);

    /// <summary>What another environment has delivered means nothing to this one: the next engine begins with the local defaults.</summary>
    public static void DeleteFetchedFeatures()
    {
        FeatureCache.DeleteCache();
        Store.Delete(UserAttributes.FeatureUpdateTimesKey);
        Store.Delete(LastUpdateTimestampKey);
    }

    /// <summary>What the service says has changed when; null if it says nothing usable.</summary>
    public async Task<FeatureUpdateTimes?> FetchFeatureUpdateTimes()
    {
        if (_instance is not null)
            return await ConfigRestClient.FetchFeatureUpdateTimes(UpdateTimesUrl, TimeoutSeconds) is { lastTimestamp: >= 0 } answer
                ? answer
                : null;
        ConfigLogger.LogWarningAlways("GetFeatureUpdateTimes instance null");
        return null;
    }

    /// <summary>The normal fetch. The callback is called exactly once, whatever the service does.</summary>
    public void FetchChangedFeatures(
        Action<IReadOnlyDictionary<string, Feature>?> onCompleted,
        string decryptionKey,
        bool useEncryptedFeatures
    )
    {
        Decide().FireAndForget();

        async Task Decide()
        {
            var required = await FindFeaturesToFetch();
            if (required is [])
            {
                onCompleted(Features);
                FetchCompleted?.Invoke(success: true, isLocal: true);
            }
            else
            {
                FetchFeatures(onCompleted, EncodeFeatureNames(required), decryptionKey, useEncryptedFeatures);
            }
        }
    }

    /// <summary>The features to fetch; null for all of them.</summary>
    private async Task<List<string>?> FindFeaturesToFetch()
    {
        if (await FetchFeatureUpdateTimes() is not { } answer)
            return SetFetchDecision("FETCH_ALL_WARNING");
        _fetchedUpdateTimes = answer;
        if (IsNewAppVersion())
            return SetFetchDecision("FETCH_ALL_NEW_APP_VERSION");
        if (GetSavedFeatureUpdateTimes() is not { } saved)
            return SetFetchDecision("FETCH_ALL");

        await Async.WaitUntil(IsCacheLoaded);
        if (!_hasFetchedFeatures)
            return SetFetchDecision("FETCH_ALL_SINCE_LOCAL_LOAD_FAILED");
        var required = GetChangedFeatureNames(saved, answer);
        ConfigLogger.Log(
            LogPrefix
                + required switch
                {
                    null => " UpdatedFeatures are not stored before. It will fetch all",
                    [] => " UpdatedFeatures empty. It won't fetch ",
                    _ => " UpdatedFeatures => " + string.Join(' ', required),
                }
        );
        return required is []
            ? SetFetchDecision("NO_NEED_TO_FETCH_USED_PREVIOUS_FETCH_FROM_LOCAL", required)
            : SetFetchDecision("FETCH_PARTIAL " + string.Concat(required?.Select(name => " " + name) ?? []), required);
    }

    private List<string>? SetFetchDecision(string decision, List<string>? required = null)
    {
        LastFetchDecision = "PROCESS_TIMES: " + decision;
        return required;
    }
}
