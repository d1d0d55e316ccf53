using Newtonsoft.Json.Linq;

namespace ConfigSdk;

// Fetches features and applies the response.
public sealed partial class RemoteConfigEngine
{
    // Not a real time: the service expects this value in a request for all changes.
    private const string TimestampToFetchAllFeatures = "1881";

    private JToken? _serverTimestamp;

    public delegate void FetchCompletedHandler(bool success, bool isLocal);

    /// <summary>Raised at most once per fetch. If "isLocal" is true, nothing was fetched because the cache was up to date.</summary>
    public event FetchCompletedHandler? FetchCompleted;

    /// <summary>
    /// Fetches all features, or only those in <paramref name="encodedFeatureNames"/>, with one request. The callback is called exactly once.
    /// </summary>
    public void FetchFeatures(
        Action<IReadOnlyDictionary<string, RemoteConfigDefinition>?> onCompleted,
        string? encodedFeatureNames,
        string decryptionKey,
        bool useEncryptedFeatures
    )
    {
        if (_instance is null)
        {
            onCompleted(null);
            ConfigLogger.LogAndReportError(ConfigError.GetFeatures, "GetFeatures instance null");
            return;
        }
        Fetch().FireAndForget();

        async Task Fetch()
        {
            ConfigLogger.LogAlways(LogPrefix + " GetFeatures started");
            var started = ConfigUtils.GetDeviceTimeMs();
            var answer = await ConfigServerRequests.FetchFeaturesJson(
                FeaturesUrl + GetRequestPath(encodedFeatureNames),
                RequestTimeoutSeconds
            );
            ConfigLogger.LogAlways(
                $"{LogPrefix} GetFeatures Responded. ResponseSize: {GetTextSizeInMegabytes(answer):F2}MB in {ConfigUtils.GetDeviceTimeMs() - started}ms"
            );
            await Async.WaitUntil(IsCacheLoaded);
            ConfigLogger.Log(LogPrefix + " FetchFeatureProcess started");
            // The game was restarted during the request. The cache of the new engine must not be overwritten.
            if (_instance != this)
            {
                onCompleted(FeaturesByKey);
                return;
            }
            var applied = await TryApplyResponse(answer, useEncryptedFeatures ? decryptionKey : null);
            ConfigLogger.LogAlways($"{LogPrefix} FetchFeatureProcess Total: {ConfigUtils.GetDeviceTimeMs() - started}ms");
            onCompleted(FeaturesByKey);
            if (applied)
                FetchPhaseNotifier.NotifyFetchedFeaturesApplied();
        }
    }

    public static double GetTextSizeInMegabytes(string? text) => text is null ? 0 : (2.0 * text.Length + 22) / (1024 * 1024);

    private string GetRequestPath(string? encodedFeatureNames)
    {
        if (IsNewAppVersion() || IgnoresServerTimestamp)
            ConfigSdkStore.SetString(LastUpdateTimestampKey, TimestampToFetchAllFeatures);
        _ = long.TryParse(Store.GetString(LastUpdateTimestampKey, TimestampToFetchAllFeatures), out var timestamp);
        return string.IsNullOrEmpty(encodedFeatureNames) ? $"/{timestamp}" : $"/{timestamp}/{encodedFeatureNames}";
    }

    private async Task<bool> TryApplyResponse(string? responseText, string? decryptionKey)
    {
        try
        {
            if (responseText is null)
            {
                EndFetchWithoutUpdate(" Exception occurred");
                return false;
            }
            var response = (JObject)ConfigJson.Parse(responseText);
            var hasNoUpdate = (bool?)response["hasUpdate"] == false && !IgnoresServerTimestamp;
            if (hasNoUpdate)
            {
                EndFetchWithoutUpdate(" No update available");
                return false;
            }
            if (DecodeFeaturesAndSetServerTimestamp(response, decryptionKey) is not JObject features)
                return false;
            return await SaveAndApplyFetchedFeatures(features);
        }
        catch (Exception failure)
        {
            ConfigLogger.LogAndReportError(ConfigError.FetchFeatureProcess, "FetchFeatures exception ", failure);
            return false;
        }
    }

    private void EndFetchWithoutUpdate(string reason)
    {
        ConfigLogger.Log(LogPrefix + reason);
        FetchCompleted?.Invoke(success: false, isLocal: false);
    }

    private JToken? DecodeFeaturesAndSetServerTimestamp(JObject response, string? decryptionKey)
    {
        if (decryptionKey is null)
            return FetchPhaseNotifier.RunPhaseAndNotify(FetchPhase.NonEncryptedParseFeatures, "Response Parse", () => response["features"]);
        if ((string?)response["encryptedFeatures"] is not { } payload)
            return response["features"];
        var features = DecryptFeatures(payload, decryptionKey);
        _serverTimestamp = FetchPhaseNotifier.RunPhaseAndNotify(FetchPhase.EncryptedResponseLast, "lastUpdatedTimestamp", () =>
            response["lastUpdatedTimestamp"]
        );
        return features;
    }

    private static JToken DecryptFeatures(string payload, string decryptionKey)
    {
        var parts = payload.Split('.', 2).Select(Convert.FromBase64String).ToArray();
        var initializationVector = parts[0];
        var encryptedFeatures = parts.ElementAtOrDefault(1);
        var key = Convert.FromBase64String(decryptionKey);
        var compressedBase64 = FetchPhaseNotifier.RunPhaseAndNotify(FetchPhase.EncryptedDecryptData, "Decrypt", () =>
            Decrypt(encryptedFeatures, key, initializationVector)
        );
        var json = FetchPhaseNotifier.RunPhaseAndNotify(FetchPhase.EncryptedDecompressedText, "DecompressGzip", () =>
            DecompressGzip(Convert.FromBase64String(compressedBase64))
        );
        return FetchPhaseNotifier.RunPhaseAndNotify(FetchPhase.EncryptedParseFeatures, "Parse decompressedText", () =>
            ConfigJson.Parse(json)
        );
    }

    private async Task<bool> SaveAndApplyFetchedFeatures(JObject features)
    {
        ConfigSdkStore.SetString(LastUpdateAppVersionKey, App.Version);
        var text = FetchPhaseNotifier.RunPhaseAndNotify(FetchPhase.FormatFeaturesRaw, "Features ToString", () =>
            features.ToString(Formatting.None)
        );
        var (saved, merged) = await FetchPhaseNotifier.RunAsyncPhaseAndNotify(FetchPhase.SaveFeaturesTotal, "SaveFeatures", () =>
            FetchedFeatureCache.MergeAndSaveFeatures(text)
        );
        if (merged is null)
            return false;

        ConfigLogger.Log("Vesk Response Features:\n" + string.Concat(merged.Keys.Select(key => "\n" + key)));
        AddOrReplaceFeatures(merged);
        _hasFetchedFeatures = true;
        SetUpdateTimesFromResponse(features);
        if (saved && _instance == this)
            SaveFetchTimes();
        FetchCompleted?.Invoke(success: true, isLocal: false);
        return true;
    }

    // Saves when the features were fetched. Skipped if the features could not be saved, so that the next start fetches them again.
    private void SaveFetchTimes()
    {
        if (_serverTimestamp is not null)
            Store.SetString(LastUpdateTimestampKey, _serverTimestamp.ToString().Trim());
        SaveFeatureUpdateTimes();
        ConfigSdkStore.SetString(CacheFileFlagKey, "1");
    }

    private void SaveFeatureUpdateTimes()
    {
        var updateTimes = _updateTimesByFeature.Select(feature => new SingleFeatureUpdateTime
        {
            name = feature.Key,
            lastUpdated = feature.Value,
        });
        ConfigSdkStore.SetJson(
            UserAttributes.FeatureUpdateTimesKey,
            new FeatureUpdateTimes
            {
                featureList = [.. updateTimes],
                lastTimestamp = _fetchedUpdateTimes?.lastTimestamp ?? 0,
                appVersion = _fetchedUpdateTimes?.appVersion,
            }
        );
    }
}
