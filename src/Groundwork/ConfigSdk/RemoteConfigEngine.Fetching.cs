/*
 * Requests configs from the server and brings the response into memory and into the cache.
 * FetchConfigDefinitions starts the request, waits until the cache is loaded and passes the
 * response to TryApplyResponse. From there the definitions are read, merged with the current ones,
 * saved, applied and given update times. The server's timestamp is stored at the end and becomes
 * part of the next request's path, so the order of these steps decides what is fetched next time.
 */
using Newtonsoft.Json.Linq;

namespace ConfigSdk;

// Fetches configs and applies the response.
public sealed partial class RemoteConfigEngine
{
    // Not a real time: in a request, this value asks for all configs, no matter when they were last changed.
    private const string TimestampTextForFullFetch = "1881";

    /// <summary>
    /// Set when an encrypted payload is read. While it is null, SaveFetchTimes leaves the stored
    /// timestamp as it is.
    /// </summary>
    private JToken? _serverTimestamp;

    public delegate void FetchCompletedHandler(bool success, bool isLocal);

    /// <summary>Raised at most once per fetch. If "isLocal" is true, nothing was fetched because the cache was up to date.</summary>
    public event FetchCompletedHandler? FetchCompleted;

    /// <summary>
    /// Fetches all configs, or only those in <paramref name="encodedConfigKeys"/>, with one request. The callback is called exactly once.
    /// </summary>
    public void FetchConfigDefinitions(
        Action<IReadOnlyDictionary<string, RemoteConfigDefinition>?> onCompleted,
        string? encodedConfigKeys,
        string decryptionKey,
        bool isResponseEncrypted
    )
    {
        if (CurrentInstance.Value is null)
        {
            onCompleted(null);
            ConfigLogger.LogAndReportError(ConfigError.GetFeatures, "GetFeatures instance null");
            return;
        }
        // The method returns before the response arrives. The callback is called later, from the
        // asynchronous part.
        Fetch().FireAndForget();

        async Task Fetch()
        {
            ConfigLogger.LogAlways(LogPrefix + " GetFeatures started");
            var started = ConfigUtils.GetDeviceTimeMs();
            var answer = await ConfigServerRequests.FetchConfigDefinitionsJson(
                ConfigDefinitionsUrl + GetRequestPath(encodedConfigKeys),
                RequestTimeoutSeconds
            );
            ConfigLogger.LogAlways(
                $"{LogPrefix} GetFeatures Responded. ResponseSize: {ConfigUtils.GetTextSizeInMegabytes(answer):F2}MB in {ConfigUtils.GetDeviceTimeMs() - started}ms"
            );
            // The cached definitions go into the same dictionary as the fetched ones. If they were
            // loaded after the response was applied, they would overwrite newer definitions.
            await Async.WaitUntil(IsConfigCacheLoaded);
            ConfigLogger.Log(LogPrefix + " FetchFeatureProcess started");
            // If the game was restarted during the request, the cache of the new engine must not be overwritten.
            var wasEngineReplaced = CurrentInstance.Value != this;
            if (wasEngineReplaced)
            {
                // The caller still gets an answer, with the definitions that this engine already
                // has.
                onCompleted(ConfigDefinitionsByKey);
                return;
            }
            var applied = await TryApplyResponse(answer, isResponseEncrypted ? decryptionKey : null);
            ConfigLogger.LogAlways($"{LogPrefix} FetchFeatureProcess Total: {ConfigUtils.GetDeviceTimeMs() - started}ms");
            // Called even if the response was not applied. The caller then gets the definitions
            // known so far, such as cached or default ones.
            onCompleted(ConfigDefinitionsByKey);
            if (applied)
                ConfigFetchPhaseNotifier.NotifyFetchedConfigDefinitionsApplied();
        }
    }

    private string GetRequestPath(string? encodedConfigKeys)
    {
        // The replaced timestamp stays in the store until a successful fetch saves a new one, so a
        // failed full fetch is followed by another full fetch.
        if (IsNewAppVersion() || IgnoresServerTimestamp)
            ConfigSdkKeyValueStore.SetString(LastFetchTimestampStoreKey, TimestampTextForFullFetch);
        // Text that is not a number gives 0. A stored "5000" gives "/5000", or "/5000/abc" if the
        // encoded keys are "abc".
        _ = long.TryParse(KeyValueStore.GetString(LastFetchTimestampStoreKey, TimestampTextForFullFetch), out var timestamp);
        return string.IsNullOrEmpty(encodedConfigKeys) ? $"/{timestamp}" : $"/{timestamp}/{encodedConfigKeys}";
    }

    /// <summary>
    /// Returns true only if fetched definitions were applied. Exceptions end here, so that the
    /// caller can still call its callback.
    /// </summary>
    private async Task<bool> TryApplyResponse(string? responseText, string? decryptionKey)
    {
        try
        {
            if (responseText is null)
            {
                EndFetchWithoutUpdate(" Exception occurred");
                return false;
            }
            var response = (JObject)ConfigJsonConverter.Parse(responseText);
            // Only an explicit false means that there is no update. If the field is missing, the
            // comparison with null is false and the response is processed.
            var hasNoUpdate = (bool?)response["hasUpdate"] == false && !IgnoresServerTimestamp;
            if (hasNoUpdate)
            {
                EndFetchWithoutUpdate(" No update available");
                return false;
            }
            if (ReadDefinitionsAndTimestampFromResponse(response, decryptionKey) is not JObject features)
                return false;
            return await SaveAndApplyFetchedConfigDefinitions(features);
        }
        catch (Exception failure)
        {
            ConfigLogger.LogAndReportError(ConfigError.FetchFeatureProcess, "FetchFeatures exception ", failure);
            return false;
        }
    }

    /// <summary>
    /// Subscribers get success: false here even if the server merely had nothing new.
    /// </summary>
    private void EndFetchWithoutUpdate(string reason)
    {
        ConfigLogger.Log(LogPrefix + reason);
        FetchCompleted?.Invoke(success: false, isLocal: false);
    }

    private JToken? ReadDefinitionsAndTimestampFromResponse(JObject response, string? decryptionKey)
    {
        if (decryptionKey is null)
            return ConfigFetchPhaseNotifier.RunPhaseAndNotify(ConfigFetchPhase.NonEncryptedParseFeatures, "Response Parse", () =>
                response["features"]
            );
        // A response without an encrypted payload is read as plain JSON, even if the caller
        // expected encryption.
        if ((string?)response["encryptedFeatures"] is not { } payload)
            return response["features"];
        // Decryption comes first, so that the timestamp stays unchanged if it throws.
        var features = ConfigResponseDecryptor.DecryptConfigDefinitions(payload, decryptionKey);
        _serverTimestamp = ConfigFetchPhaseNotifier.RunPhaseAndNotify(ConfigFetchPhase.EncryptedResponseLast, "lastUpdatedTimestamp", () =>
            response["lastUpdatedTimestamp"]
        );
        return features;
    }

    private async Task<bool> SaveAndApplyFetchedConfigDefinitions(JObject features)
    {
        ConfigSdkKeyValueStore.SetString(AppVersionAtLastFetchStoreKey, App.Version);
        var text = ConfigFetchPhaseNotifier.RunPhaseAndNotify(ConfigFetchPhase.FormatFeaturesRaw, "Features ToString", () =>
            features.ToString(Formatting.None)
        );
        // The merge runs as part of saving, so the cache receives the merged set and not just the
        // response. If saving fails but there is a merged set, it is still used in this session.
        var (saved, merged) = await ConfigFetchPhaseNotifier.RunAsyncPhaseAndNotify(
            ConfigFetchPhase.SaveFeaturesTotal,
            "SaveFeatures",
            () => _cache.MergeAndSaveFetchedDefinitions(text, MergeWithCurrentDefinitions)
        );
        if (merged is null)
            return false;

        ConfigLogger.Log("Vesk Response Features:\n" + string.Concat(merged.Keys.Select(key => "\n" + key)));
        AddOrReplaceConfigDefinitions(merged);
        _hasFetchedOrCachedConfigDefinitions = true;
        // Must follow the merge, which uses the old update times to see whether a config had been
        // fetched before.
        SetConfigUpdateTimesFromResponse(features);
        // The engine may have been replaced while the definitions were being saved. Its fetch
        // times must then not be stored for the new engine.
        if (saved && CurrentInstance.Value == this)
            SaveFetchTimes();
        FetchCompleted?.Invoke(success: true, isLocal: false);
        return true;
    }

    /// <summary>Fetched definitions replace known ones with the same key.</summary>
    private Dictionary<string, RemoteConfigDefinition> MergeWithCurrentDefinitions(Dictionary<string, RemoteConfigDefinition> fetched)
    {
        // Works on a copy, so that evaluations during the save still see the old definitions.
        var merged = new Dictionary<string, RemoteConfigDefinition>(ConfigDefinitionsByKey);
        // If a new version of a config cannot be read, the last valid version is kept.
        foreach (var (key, feature) in fetched)
        {
            var hasEarlierVersion = HasFetchedConfigDefinition(key);
            // If the config was never fetched, there is no earlier server version to keep, so the
            // new definition is taken without validation.
            var mustKeepEarlierVersion = hasEarlierVersion && !AreConfigRulesAndValuesValid(key, feature);
            if (!mustKeepEarlierVersion)
                merged[key] = feature;
        }
        return merged;
    }

    // Saves when the configs were fetched. Skipped if the configs could not be saved, so that the next start fetches them again.
    private void SaveFetchTimes()
    {
        if (_serverTimestamp is not null)
            KeyValueStore.SetString(LastFetchTimestampStoreKey, _serverTimestamp.ToString().Trim());
        SaveConfigUpdateTimes();
        ConfigSdkKeyValueStore.SetString(ConfigDefinitionCache.CacheFileFlagStoreKey, "1");
    }

    private void SaveConfigUpdateTimes()
    {
        // Configs that are not fetched yet are saved too, with the time 0, so that they still
        // count as unfetched after a restart.
        var updateTimes = _updateTimesByConfigKey.Select(feature => new ConfigKeyWithUpdateTime
        {
            name = feature.Key,
            lastUpdated = feature.Value,
        });
        ConfigSdkKeyValueStore.SetJson(
            UserAttributes.ConfigUpdateTimesStoreKey,
            new ConfigUpdateTimes
            {
                featureList = [.. updateTimes],
                lastTimestamp = _fetchedConfigUpdateTimes?.lastTimestamp ?? 0,
                appVersion = _fetchedConfigUpdateTimes?.appVersion,
            }
        );
    }
}
