/*
 * Asks the service for features changed since a stored timestamp and merges the answer into the
 * running engine. GetFeatures starts the request without waiting for it, and the answer then
 * passes through TryApply, ReadFeatures and Apply. Nothing is applied before the cache is ready,
 * or once another engine has become the instance. The timestamp that RequestPath sends moves
 * forward only in RememberFetch, after a successful save, which ties each request to what the
 * cache holds.
 */
using Newtonsoft.Json.Linq;

namespace VeskSDK;

// Fetching features and taking the answer in.
public sealed partial class Vesk
{
    // The service's sign for "since the beginning".
    private const string FirstTimestamp = "1881";

    /// <summary>
    /// ReadFeatures sets this once an encrypted payload has been parsed, and RememberFetch stores
    /// it after the save. While it is null, the stored timestamp stays as it is.
    /// </summary>
    private JToken? _lastUpdatedJ;

    public delegate void VeskRestClientResult(bool success, bool isLocal);

    /// <summary>Raised at most once for a fetch; "local" means that the cache was up to date.</summary>
    public event VeskRestClientResult? OnVeskRestClientResult;

    /// <summary>One request, for all features or those the suffix names. The callback is called exactly once.</summary>
    public void GetFeatures(
        Action<IReadOnlyDictionary<string, Feature>?> result,
        string? featureSuffix,
        string decryptionKey,
        bool useEncryptedFeatures
    )
    {
        if (_instance is null)
        {
            // Null tells the caller that there is no engine; the paths through Fetch hand out
            // Features instead.
            result(null);
            VeskLogger.Report(VeskSDKErrorName.GetFeatures, "GetFeatures instance null");
            return;
        }
        Fetch().Forget();

        async Task Fetch()
        {
            VeskLogger.LogAll(CUSTOM_LOG_SUFFIX + " GetFeatures started");
            var started = VeskUtils.CurrentMillisecond();
            var answer = await VeskSDKRestClient.FetchFeatures(UrlGetFeatures + RequestPath(featureSuffix), Timeout);
            VeskLogger.LogAll(
                $"{CUSTOM_LOG_SUFFIX} GetFeatures Responded. ResponseSize: {GetStringSizeInMB(answer):F2}MB in {VeskUtils.CurrentMillisecond() - started}ms"
            );
            // The request may be answered before the cache has loaded, so applying waits here. The
            // instance check has to follow both waits, since a restart can happen during either.
            await Async.Until(IsCachedFeaturesInitialize);
            VeskLogger.Log(CUSTOM_LOG_SUFFIX + " FetchFeatureProcess started");
            // The game was started anew meanwhile. The new engine asks for itself, and its cache must not be written over.
            if (_instance != this)
            {
                result(Features);
                return;
            }
            // A null key is how TryApply and ReadFeatures learn that the features come
            // unencrypted.
            var applied = await TryApply(answer, useEncryptedFeatures ? decryptionKey : null);
            VeskLogger.LogAll($"{CUSTOM_LOG_SUFFIX} FetchFeatureProcess Total: {VeskUtils.CurrentMillisecond() - started}ms");
            // This also runs when nothing was applied, and then hands out the features the engine
            // already had.
            result(Features);
            if (applied)
                VeskStatusHandler.FinalizeAllStatus();
        }
    }

    /// <summary>What a text takes in memory.</summary>
    public static double GetStringSizeInMB(string? text) => text is null ? 0 : (2.0 * text.Length + 22) / (1024 * 1024);

    private string RequestPath(string? featureSuffix)
    {
        // Going back to the first timestamp makes the service send everything again, not just the
        // changes since the last fetch.
        if (IsNewAppVersion() || UseLocalCalculatedFetch)
            VeskDataSaveWrapper.SetString(LastUpdatedTimestampPrefix, FirstTimestamp);
        // Text that is not a number leaves 0 here. A stored 1881 with the suffix "abc" gives
        // "/1881/abc", and without a suffix "/1881".
        _ = long.TryParse(Store.GetString(LastUpdatedTimestampPrefix, FirstTimestamp), out var timestamp);
        return string.IsNullOrEmpty(featureSuffix) ? $"/{timestamp}" : $"/{timestamp}/{featureSuffix}";
    }

    private async Task<bool> TryApply(string? answerText, string? decryptionKey)
    {
        try
        {
            var answer = answerText is null ? null : (JObject)VeskJson.Parse(answerText);
            // Only an explicit false counts as "no update"; an answer without hasUpdate is
            // processed. With UseLocalCalculatedFetch even an explicit false is ignored.
            if (answer is null || ((bool?)answer["hasUpdate"] == false && !UseLocalCalculatedFetch))
            {
                VeskLogger.Log(CUSTOM_LOG_SUFFIX + (answer is null ? " Exception occurred" : " No update available"));
                OnVeskRestClientResult?.Invoke(false, false);
                return false;
            }
            return ReadFeatures(answer, decryptionKey) is JObject features && await Apply(features);
        }
        catch (Exception failure)
        {
            // Catching everything here lets Fetch still call its callback after a malformed answer
            // or a failed decryption.
            VeskLogger.Report(VeskSDKErrorName.FetchFeatureProcess, "FetchFeatures exception ", failure);
            return false;
        }
    }

    private JToken? ReadFeatures(JObject answer, string? decryptionKey)
    {
        if (decryptionKey is null)
            return VeskStatusHandler.Phase(VeskStatus.NonEncryptedParseFeatures, "Response Parse", () => answer["features"]);
        // An answer without an encrypted payload falls back to its plain features, even though a
        // key was given.
        if ((string?)answer["encryptedFeatures"] is not { } payload)
            return answer["features"];

        // The payload is two Base64 texts joined by a dot. The part after the dot is passed to
        // Decrypt first and the part before it last; without a dot, the first argument is null.
        var parts = payload.Split('.', 2).Select(Convert.FromBase64String).ToArray();
        var key = Convert.FromBase64String(decryptionKey);
        var packed = VeskStatusHandler.Phase(VeskStatus.EncryptedDecryptData, "Decrypt", () =>
            Decrypt(parts.ElementAtOrDefault(1), key, parts[0])
        );
        // Decrypt returns Base64 text again, so it is decoded once more before unzipping.
        var json = VeskStatusHandler.Phase(VeskStatus.EncryptedDecompressedText, "DecompressGzip", () =>
            DecompressGzip(Convert.FromBase64String(packed))
        );
        var features = VeskStatusHandler.Phase(VeskStatus.EncryptedParseFeatures, "Parse decompressedText", () => VeskJson.Parse(json));
        _lastUpdatedJ = VeskStatusHandler.Phase(VeskStatus.EncryptedResponseLast, "lastUpdatedTimestamp", () =>
            answer["lastUpdatedTimestamp"]
        );
        return features;
    }

    private async Task<bool> Apply(JObject features)
    {
        VeskDataSaveWrapper.SetString(LastUpdatedTimestampAppVersion, App.Version);
        var text = VeskStatusHandler.Phase(VeskStatus.FormatFeaturesRaw, "Features ToString", () => features.ToString(Formatting.None));
        var (saved, merged) = await VeskStatusHandler.PhaseAsync(VeskStatus.SaveFeaturesTotal, "SaveFeatures", () =>
            VeskFeature.SaveFeatures(text)
        );
        // Without a merged set there is nothing to use. A merged set with a failed save is still
        // used for this run, but is not remembered.
        if (merged is null)
            return false;

        VeskLogger.Log("Vesk Response Features:\n" + string.Concat(merged.Keys.Select(key => "\n" + key)));
        UpdateFeatures(merged);
        HoldsFetchedFeatures = true;
        // Only the names in this answer are added, not those of the whole merged set.
        _delivered.UnionWith(features.Properties().Select(feature => feature.Name));
        // The engine may have been replaced while saving, and then the stored timestamp is no
        // longer this one's to change.
        if (saved && _instance == this)
            RememberFetch();
        // Raised after the update, so that listeners already find the new features.
        OnVeskRestClientResult?.Invoke(true, false);
        return true;
    }

    // After a failed save these stay as they were, so the next start asks for the same features again.
    private void RememberFetch()
    {
        if (_lastUpdatedJ is not null)
            Store.SetString(LastUpdatedTimestampPrefix, _lastUpdatedJ.ToString().Trim());
        if (_fetchedFeatureUpdateTime is not null)
            VeskDataSaveWrapper.SetJson(VeskAttribute.KEY_PREFS_FEATURE_UPDATE_TIMES, _fetchedFeatureUpdateTime);
        VeskDataSaveWrapper.SetString(KEY_VESK_LOCAL_SAVE_SYSTEM_SAVE, "1");
    }
}
