/*
 * Stores the merged feature set in a cache file and loads it at a later start, while still reading
 * two older layouts from the key-value store. LoadFeatures picks the source by two flags, and all
 * sources end in ParseFeatures, which splits the known keys over background jobs running
 * ConvertFeatures. MergeAndSaveFeatures goes the other way: it parses the response, merges it with
 * the engine's features, serializes and saves the result, and parses that text once more. Both
 * directions need a RemoteConfigEngine instance, and without one they give null features.
 */
using Newtonsoft.Json.Linq;

namespace ConfigSdk;

/// <summary>Caches the fetched features on the device, so that the game can start without the service.</summary>
public static class FetchedFeatureCache
{
    // The keys of two old cache formats, which are only read.
    private const string AllFeaturesKey = "vesk_features";
    private const string FeatureNamesKey = "vesk_all_config_key_list";
    private const string SingleFeatureKeyPrefix = "vesk_";

    /// <summary>
    /// Counts the first try too, so there are at most two repeats.
    /// </summary>
    private const int MaxFileAccessAttempts = 3;
    private const int MaxParallelParseJobs = 4;

    public static async Task<Dictionary<string, RemoteConfigDefinition>?> LoadFeatures()
    {
        var usesSeparateEntries = Store.GetInt(RemoteConfigEngine.SeparateCacheEntriesFlagKey) != 0;
        var usesFile = Store.GetInt(RemoteConfigEngine.CacheFileFlagKey) != 0;
        // The file flag is tested first and wins when both flags are set. The single entry is used
        // only when neither is.
        if (usesFile)
            return await LoadFeaturesFromFile();
        return usesSeparateEntries ? await LoadFeaturesFromSeparateEntries() : await ParseFeatures(Store.GetString(AllFeaturesKey));
    }

    private static async Task<Dictionary<string, RemoteConfigDefinition>?> LoadFeaturesFromFile()
    {
        // The retry looks at Succeeded alone. A read that succeeds without any text is final and
        // is reported below as an empty cache.
        var (succeeded, text) = await RunFileActionWithRetries(
            "LoadData",
            () => ConfigSdkStore.LoadFile(ConfigSdkStore.CacheFileName),
            read => read.Succeeded
        );
        if (!string.IsNullOrEmpty(text))
            return await ParseFeatures(text);
        ConfigLogger.LogAndReportError(
            ConfigError.GetCachedFeatures,
            succeeded ? "GetCachedFeatures savedFeature is null or empty" : "GetCachedFeatures LoadDataFromLocalFileWithRetryAsync fail"
        );
        // The answer is an empty dictionary, whereas ParseFeatures returns null for blank text.
        // Callers that test for null see these cases differently.
        return [];
    }

    /// <summary>Deletes the cached features. If the cache file cannot be deleted now, the game still ignores it from now on.</summary>
    public static void DeleteCache()
    {
        // The file goes first, but the result does not depend on it: deleting the flags below is
        // what stops LoadFeatures from choosing the file.
        ConfigSdkStore.DeleteCacheFile();
        string[] marks = [RemoteConfigEngine.CacheFileFlagKey, RemoteConfigEngine.SeparateCacheEntriesFlagKey, AllFeaturesKey];
        foreach (var mark in marks)
            Store.Delete(mark);
    }

    /// <summary>Merges fetched features with the known ones and saves all of them.</summary>
    public static async Task<(bool Saved, Dictionary<string, RemoteConfigDefinition>? Features)> MergeAndSaveFeatures(string response)
    {
        // Without an engine there are neither current features to merge with nor known keys to
        // parse, so nothing is written.
        if (RemoteConfigEngine.GetInstance() is not { } engine)
            return (false, null);
        var fetched = await FetchPhaseNotifier.RunAsyncPhaseAndNotify(FetchPhase.SaveFeaturesGetResponseResult, "GetFeatureResult 1", () =>
            ParseFeatures(response)
        );
        // A response that is blank or malformed leaves an empty set to merge, and the current
        // features are saved again unchanged.
        var merged = MergeWithCurrentFeatures(fetched ?? [], engine);
        var text = FetchPhaseNotifier.RunPhaseAndNotify(FetchPhase.SaveFeaturesForceSerializeToJson, "ForceSerializeToJson", () =>
            ConfigJson.Serialize(merged)
        );
        var saved = await FetchPhaseNotifier.RunAsyncPhaseAndNotify(
            FetchPhase.SaveFeaturesSaveToLocalFile,
            "SaveDataToLocalFileWithRetryAsync",
            () =>
                RunFileActionWithRetries("SaveData", () => ConfigSdkStore.SaveFile(ConfigSdkStore.CacheFileName, text), written => written)
        );
        // The saved text is read again, so that this session uses the same features as the next one.
        var features = await FetchPhaseNotifier.RunAsyncPhaseAndNotify(
            FetchPhase.SaveFeaturesGetResponseFinalResult,
            "GetFeatureResult 2",
            () => ParseFeatures(text)
        );
        // The two parts are independent: after three failed writes Saved is false, yet the
        // features are still complete and usable for this session.
        return (saved, features);
    }

    private static Dictionary<string, RemoteConfigDefinition> MergeWithCurrentFeatures(
        Dictionary<string, RemoteConfigDefinition> fetched,
        RemoteConfigEngine engine
    )
    {
        // Copying keeps the engine's own dictionary as it was. Features that the response lacks
        // also survive this way, so a partial response removes nothing.
        var merged = new Dictionary<string, RemoteConfigDefinition>(engine.FeaturesByKey);
        // If a new version of a feature cannot be read, the last valid version is kept.
        foreach (var (key, feature) in fetched)
        {
            // The validity check applies only to keys for which HasFetchedFeature is true. A
            // fetched feature under any other key replaces the current one unchecked.
            var canReplace = !RemoteConfigEngine.HasFetchedFeature(key) || engine.AreFeatureRulesAndValuesValid(key, feature);
            if (canReplace)
                merged[key] = feature;
        }
        return merged;
    }

    /// <summary>Reads the known features from a JSON object. Malformed features are left out. Returns null if the text is blank.</summary>
    public static async Task<Dictionary<string, RemoteConfigDefinition>?> ParseFeatures(string? json)
    {
        if (string.IsNullOrWhiteSpace(json) || RemoteConfigEngine.GetInstance() is not { } engine)
            return null;
        JObject tree;
        try
        {
            // The root must be a JSON object, because features are looked up in it by name.
            tree = (JObject)ConfigJson.Parse(json);
        }
        catch (Exception failure) when (ConfigJson.IsMalformedJsonError(failure))
        {
            ConfigLogger.LogWarningAlways("ERROR GetFeatureResult: " + failure.Message);
            return [];
        }

        // The default features decide which keys exist for the SDK. A feature in the JSON that has
        // no default is ignored.
        var keys = engine.SdkOptions.DefaultFeatures.Keys.ToList();
        // This is a division rounded up. With 9 keys it gives 12 / 4 = 3 keys for each job and so
        // three jobs; with 5 keys it gives 8 / 4 = 2 and jobs of 2, 2 and 1. The minimum of 1
        // covers an empty key list, since Chunk throws for a size of 0.
        var keysPerJob = Math.Max(1, (keys.Count + MaxParallelParseJobs - 1) / MaxParallelParseJobs);
        var jobs = keys.Chunk(keysPerJob).Select(keysOfJob => BackgroundJobs.Run(() => ConvertFeatures(tree, keysOfJob)));
        var parts = await Task.WhenAll(jobs);
        // ToDictionary throws on a repeated key. That cannot happen here, because the keys come
        // from one dictionary and each belongs to exactly one job.
        return parts.SelectMany(part => part).ToDictionary();
    }

    /// <summary>
    /// Runs on a background thread next to other calls that share featuresJson, so it must not
    /// change the JSON. Its own dictionary is handed back and joined by ParseFeatures.
    /// </summary>
    private static Dictionary<string, RemoteConfigDefinition> ConvertFeatures(JObject featuresJson, string[] keys)
    {
        var features = new Dictionary<string, RemoteConfigDefinition>();
        foreach (var key in keys)
        {
            try
            {
                // A key without a usable value converts to null and is left out, so the result can
                // hold fewer features than there are keys.
                if (ConfigJson.Convert<RemoteConfigDefinition>(featuresJson[key]) is { } feature)
                    features[key] = feature;
            }
            catch (Exception failure)
            {
                // Every exception is caught here, whatever its type, so that the remaining keys of
                // this job are still converted.
                ConfigLogger.LogWarningAlways($"ERROR GetFeatureResult: feature key: {key} {failure.Message}");
            }
        }
        return features;
    }

    private static async Task<Dictionary<string, RemoteConfigDefinition>> LoadFeaturesFromSeparateEntries()
    {
        var features = new Dictionary<string, RemoteConfigDefinition>();
        foreach (var key in Store.GetString(FeatureNamesKey).Split(';'))
        {
            // The entry holds an object that contains the feature under its name, not the bare
            // feature. ParseFeatures therefore works unchanged, and the one wanted key is picked
            // from its result. Blank or malformed entries are skipped.
            var parsed = await ParseFeatures(Store.GetString(SingleFeatureKeyPrefix + key));
            var feature = parsed?.GetValueOrDefault(key);
            if (feature is not null)
                features[key] = feature;
        }
        return features;
    }

    /// <summary>
    /// The action must report failure through its result, which hasSucceeded judges. Exceptions are
    /// not caught and end the loop. The last failed result is returned like a good one, so the
    /// caller has to inspect it.
    /// </summary>
    private static async Task<T> RunFileActionWithRetries<T>(string actionName, Func<Task<T>> fileAction, Func<T, bool> hasSucceeded)
    {
        var attempt = 1;
        while (true)
        {
            var result = await fileAction();
            if (hasSucceeded(result))
                return result;
            ConfigLogger.LogWarningAlways($"{actionName} attempt {attempt} failed.");
            if (attempt == MaxFileAccessAttempts)
                return result;
            // Waits 1 after the first failure and 2 after the second. The third failure returns
            // above without waiting.
            await Async.DelayInRealTime(attempt);
            attempt++;
        }
    }
}
