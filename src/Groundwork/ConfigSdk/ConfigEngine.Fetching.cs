/*
 * Requests feature records from the service and merges the answer into the engine. GetFeatures
 * builds the path from the saved timestamp, awaits the text and waits for the cache, then passes
 * the text to TryApply. That parses it, lets ReadFeatures unpack it, and lets Apply save it and
 * put it in force. Failures on the way become false, so the callback still receives Features as
 * they stand.
 */
using Newtonsoft.Json.Linq;

namespace ConfigSdk;

// Fetching features and taking the answer in.
public sealed partial class ConfigEngine
{
    // The service's sign for "since the beginning".
    private const string FirstTimestamp = "1881";

    /// <summary>
    /// Set only when an encrypted payload has been unpacked. A plain answer leaves the earlier
    /// value, which is null at first.
    /// </summary>
    private JToken? _lastUpdatedJ;

    public delegate void ConfigRestClientResult(bool success, bool isLocal);

    /// <summary>Raised at most once for a fetch; "local" means that the cache was up to date.</summary>
    public event ConfigRestClientResult? OnConfigRestClientResult;

    /// <summary>One request, for all features or those the suffix names. The callback is called exactly once.</summary>
    public void GetFeatures(
        Action<IReadOnlyDictionary<string, Feature>?> result,
        string? featureSuffix,
        string decryptionKey,
        bool useEncryptedFeatures
    )
    {
        // With no engine registered, the callback gets null and no request is sent.
        if (_instance is null)
        {
            result(null);
            ConfigLogger.Report(ConfigError.GetFeatures, "GetFeatures instance null");
            return;
        }
        // Not awaited: GetFeatures returns while the request is still running, and the outcome
        // arrives through the callback.
        Fetch().Forget();

        async Task Fetch()
        {
            ConfigLogger.LogToAll(CUSTOM_LOG_SUFFIX + " GetFeatures started");
            var started = ConfigUtils.CurrentMillisecond();
            var answer = await ConfigRestClient.FetchFeatures(UrlGetFeatures + RequestPath(featureSuffix), Timeout);
            ConfigLogger.LogToAll(
                $"{CUSTOM_LOG_SUFFIX} GetFeatures Responded. ResponseSize: {GetStringSizeInMB(answer):F2}MB in {ConfigUtils.CurrentMillisecond() - started}ms"
            );
            // Cached records are laid over Features when they load. Were the answer applied first,
            // older cached records would overwrite it.
            await Async.Until(IsCachedFeaturesInitialize);
            ConfigLogger.Log(CUSTOM_LOG_SUFFIX + " FetchFeatureProcess started");
            // The game was started anew meanwhile. The new engine asks for itself, and its cache must not be written over.
            if (_instance != this)
            {
                result(Features);
                return;
            }
            // A null key makes ReadFeatures take the plain "features" member.
            var applied = await TryApply(answer, useEncryptedFeatures ? decryptionKey : null);
            ConfigLogger.LogToAll($"{CUSTOM_LOG_SUFFIX} FetchFeatureProcess Total: {ConfigUtils.CurrentMillisecond() - started}ms");
            result(Features);
            if (applied)
                ConfigStatusHandler.FinalizeAllStatus();
        }
    }

    /// <summary>What a text takes in memory.</summary>
    public static double GetStringSizeInMB(string? text) => text is null ? 0 : (2.0 * text.Length + 22) / (1024 * 1024);

    private string RequestPath(string? featureSuffix)
    {
        // Resetting the saved timestamp asks for the features since the beginning: with the suffix
        // "abc" the path becomes "/1881/abc".
        if (IsNewAppVersion() || UseLocalCalculatedFetch)
            ConfigStore.SetString(LastUpdatedTimestampPrefix, FirstTimestamp);
        // A saved text that is no number leaves 0, so the path then starts with "/0".
        _ = long.TryParse(Store.GetString(LastUpdatedTimestampPrefix, FirstTimestamp), out var timestamp);
        return string.IsNullOrEmpty(featureSuffix) ? $"/{timestamp}" : $"/{timestamp}/{featureSuffix}";
    }

    /// <summary>
    /// True only if the features were merged. Bad JSON, bad Base64 and failed decryption are
    /// reported here and end as false, without raising the event.
    /// </summary>
    private async Task<bool> TryApply(string? answerText, string? decryptionKey)
    {
        try
        {
            var answer = answerText is null ? null : (JObject)ConfigJson.Parse(answerText);
            // Only an explicit false counts as "no update"; if hasUpdate is absent, the comparison
            // fails and the features are read. UseLocalCalculatedFetch overrides even an explicit
            // false.
            if (answer is null || ((bool?)answer["hasUpdate"] == false && !UseLocalCalculatedFetch))
            {
                ConfigLogger.Log(CUSTOM_LOG_SUFFIX + (answer is null ? " Exception occurred" : " No update available"));
                OnConfigRestClientResult?.Invoke(success: false, isLocal: false);
                return false;
            }
            return ReadFeatures(answer, decryptionKey) is JObject features && await Apply(features);
        }
        catch (Exception failure)
        {
            ConfigLogger.Report(ConfigError.FetchFeatureProcess, "FetchFeatures exception ", failure);
            return false;
        }
    }

    private JToken? ReadFeatures(JObject answer, string? decryptionKey)
    {
        if (decryptionKey is null)
            return ConfigStatusHandler.Phase(ConfigStatus.NonEncryptedParseFeatures, "Response Parse", () => answer["features"]);
        // An answer without an encrypted payload is read as plain, even though a key was given.
        if ((string?)answer["encryptedFeatures"] is not { } payload)
            return answer["features"];

        // Splits at the first dot only. The part before it becomes Decrypt's last argument, the
        // part after it the first; without a dot that first argument is null.
        var parts = payload.Split('.', 2).Select(Convert.FromBase64String).ToArray();
        var key = Convert.FromBase64String(decryptionKey);
        var packed = ConfigStatusHandler.Phase(ConfigStatus.EncryptedDecryptData, "Decrypt", () =>
            Decrypt(parts.ElementAtOrDefault(1), key, parts[0])
        );
        // The decrypted text is itself Base64, holding the compressed bytes.
        var json = ConfigStatusHandler.Phase(ConfigStatus.EncryptedDecompressedText, "DecompressGzip", () =>
            DecompressGzip(Convert.FromBase64String(packed))
        );
        var features = ConfigStatusHandler.Phase(ConfigStatus.EncryptedParseFeatures, "Parse decompressedText", () =>
            ConfigJson.Parse(json)
        );
        // Read only after the payload has been parsed, so a failed unpacking keeps the previous
        // timestamp.
        _lastUpdatedJ = ConfigStatusHandler.Phase(ConfigStatus.EncryptedResponseLast, "lastUpdatedTimestamp", () =>
            answer["lastUpdatedTimestamp"]
        );
        return features;
    }

    /// <summary>
    /// A null merged result stops here. If only saving failed, the merged features still take
    /// effect for this run, but RememberFetch is skipped.
    /// </summary>
    private async Task<bool> Apply(JObject features)
    {
        ConfigStore.SetString(LastUpdatedTimestampAppVersion, App.Version);
        var text = ConfigStatusHandler.Phase(ConfigStatus.FormatFeaturesRaw, "Features ToString", () => features.ToString(Formatting.None));
        var (saved, merged) = await ConfigStatusHandler.PhaseAsync(ConfigStatus.SaveFeaturesTotal, "SaveFeatures", () =>
            FeatureCache.SaveFeatures(text)
        );
        if (merged is null)
            return false;

        ConfigLogger.Log("Vesk Response Features:\n" + string.Concat(merged.Keys.Select(key => "\n" + key)));
        UpdateFeatures(merged);
        _holdsFetchedFeatures = true;
        // Takes the answer's features, not the merged ones, so that only records just delivered
        // get a new time. It must precede RememberFetch, which writes those times out.
        NoteAnswer(features);
        // The engine may have been replaced while saving was awaited; an old one must not write
        // its times over the new one's.
        if (saved && _instance == this)
            RememberFetch();
        OnConfigRestClientResult?.Invoke(success: true, isLocal: false);
        return true;
    }

    // After a failed save these stay as they were, so the next start asks for the same features again.
    private void RememberFetch()
    {
        if (_lastUpdatedJ is not null)
            Store.SetString(LastUpdatedTimestampPrefix, _lastUpdatedJ.ToString().Trim());
        // Names still at 0 are written too, so the next run knows that they have yet to come.
        var held = _heldAsOf.Select(feature => new FeatureUpdateTimeItem { name = feature.Key, lastUpdated = feature.Value });
        ConfigStore.SetJson(
            UserAttributes.KEY_PREFS_FEATURE_UPDATE_TIMES,
            new FeatureUpdateTime
            {
                featureList = [.. held],
                lastTimestamp = _fetchedFeatureUpdateTime?.lastTimestamp ?? 0,
                appVersion = _fetchedFeatureUpdateTime?.appVersion,
            }
        );
        ConfigStore.SetString(KEY_LOCAL_SAVE_SYSTEM_SAVE, "1");
    }
}
