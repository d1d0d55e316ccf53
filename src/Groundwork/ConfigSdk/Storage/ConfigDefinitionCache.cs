/*
 * Keeps config definitions as one encrypted JSON file and also reads two older layouts in the
 * key-value store. Loading picks the layout from two stored flags, and each layout ends in the
 * same parser, which converts only known keys and does so in parallel jobs. Saving parses a
 * response, lets the caller merge it with the current definitions, writes the whole merged set and
 * returns what parsing that text gives. File access is retried, and its failure comes back as a
 * result and not as an exception.
 */
using Newtonsoft.Json.Linq;

namespace ConfigSdk;

/// <summary>Caches the fetched remote configs on the device, so that the game can start without the service.</summary>
/// <param name="knownConfigKeys">Configs with other keys are ignored.</param>
public sealed class ConfigDefinitionCache(IEnumerable<string> knownConfigKeys)
{
    public const string CacheFileFlagStoreKey = "vesk_local_save_system_save";
    private const string SeparateCacheEntriesFlagStoreKey = "vesk_separated_system_save";

    // The keys of two old cache formats, which are only read.
    private const string OldConfigDefinitionsStoreKey = "vesk_features";
    private const string OldConfigKeyListStoreKey = "vesk_all_config_key_list";
    private const string OldConfigDefinitionsStoreKeyPrefix = "vesk_";

    private const int MaxFileAccessAttempts = 3;
    private const int MaxParallelParseJobs = 4;

    /// <summary>
    /// The file flag wins if both flags are set, and with neither the single old entry is parsed.
    /// Null means that this old entry is blank; the other two layouts give an empty dictionary when
    /// they hold nothing.
    /// </summary>
    public async Task<Dictionary<string, RemoteConfigDefinition>?> LoadConfigDefinitions()
    {
        var usesSeparateEntries = KeyValueStore.GetInt(SeparateCacheEntriesFlagStoreKey) != 0;
        var usesFile = KeyValueStore.GetInt(CacheFileFlagStoreKey) != 0;
        if (usesFile)
            return await LoadConfigDefinitionsFromFile();
        return usesSeparateEntries
            ? await LoadConfigDefinitionsFromSeparateEntries()
            : await ParseConfigDefinitions(KeyValueStore.GetString(OldConfigDefinitionsStoreKey));
    }

    private async Task<Dictionary<string, RemoteConfigDefinition>?> LoadConfigDefinitionsFromFile()
    {
        // Only a failed access is retried. A missing, empty or damaged file counts as read, with
        // null text, because reading it again would give the same result.
        var (wasFileRead, text) = await RunFileActionWithRetries(
            "LoadData",
            () => ConfigSdkKeyValueStore.LoadEncryptedFile(ConfigSdkKeyValueStore.ConfigCacheFileName),
            read => read.WasFileRead
        );
        if (!string.IsNullOrEmpty(text))
            return await ParseConfigDefinitions(text);
        ConfigLogger.LogAndReportError(
            ConfigError.GetCachedFeatures,
            wasFileRead ? "GetCachedFeatures savedFeature is null or empty" : "GetCachedFeatures LoadDataFromLocalFileWithRetryAsync fail"
        );
        return [];
    }

    /// <summary>Deletes the cached configs. If the cache file cannot be deleted now, the game still ignores it from now on.</summary>
    public static void DeleteCache()
    {
        ConfigSdkKeyValueStore.DeleteConfigCacheFile();
        // Without these flags, loading opens neither the file nor the separate entries, so those
        // entries and their key list can stay in the store.
        string[] marks = [CacheFileFlagStoreKey, SeparateCacheEntriesFlagStoreKey, OldConfigDefinitionsStoreKey];
        foreach (var mark in marks)
            KeyValueStore.Delete(mark);
    }

    /// <param name="mergeWithCurrentDefinitions">
    /// Receives the fetched definitions. Returns the definitions to save: the current ones, updated with the fetched ones.
    /// </param>
    public async Task<(bool Saved, Dictionary<string, RemoteConfigDefinition>? Features)> MergeAndSaveFetchedDefinitions(
        string response,
        Func<Dictionary<string, RemoteConfigDefinition>, Dictionary<string, RemoteConfigDefinition>> mergeWithCurrentDefinitions
    )
    {
        var fetched = await ConfigFetchPhaseNotifier.RunAsyncPhaseAndNotify(
            ConfigFetchPhase.SaveFeaturesGetResponseResult,
            "GetFeatureResult 1",
            () => ParseConfigDefinitions(response)
        );
        // A blank response becomes an empty set, so the merge still runs. The result must hold all
        // definitions and not just the fetched ones, because it replaces the whole file.
        var merged = mergeWithCurrentDefinitions(fetched ?? []);
        var textToSave = ConfigFetchPhaseNotifier.RunPhaseAndNotify(
            ConfigFetchPhase.SaveFeaturesForceSerializeToJson,
            "ForceSerializeToJson",
            () => ConfigJsonConverter.Serialize(merged)
        );
        // A failed write doesn't end the method: the caller gets Saved = false together with
        // usable definitions. The file flag isn't set here, and loading ignores the file without
        // it.
        var saved = await ConfigFetchPhaseNotifier.RunAsyncPhaseAndNotify(
            ConfigFetchPhase.SaveFeaturesSaveToLocalFile,
            "SaveDataToLocalFileWithRetryAsync",
            () =>
                RunFileActionWithRetries(
                    "SaveData",
                    () => ConfigSdkKeyValueStore.SaveEncryptedFile(ConfigSdkKeyValueStore.ConfigCacheFileName, textToSave),
                    written => written
                )
        );
        // The saved text is read again, so that this session uses the same configs as the next one.
        var featuresAsLoadedNextTime = await ConfigFetchPhaseNotifier.RunAsyncPhaseAndNotify(
            ConfigFetchPhase.SaveFeaturesGetResponseFinalResult,
            "GetFeatureResult 2",
            () => ParseConfigDefinitions(textToSave)
        );
        return (saved, featuresAsLoadedNextTime);
    }

    /// <summary>Reads the known configs from a JSON object. Malformed configs are left out. Returns null if the text is blank.</summary>
    private async Task<Dictionary<string, RemoteConfigDefinition>?> ParseConfigDefinitions(string? json)
    {
        if (string.IsNullOrWhiteSpace(json))
            return null;
        JObject tree;
        try
        {
            tree = (JObject)ConfigJsonConverter.Parse(json);
        }
        catch (Exception failure) when (ConfigJsonConverter.IsMalformedJsonError(failure))
        {
            ConfigLogger.LogWarningAlways("ERROR GetFeatureResult: " + failure.Message);
            // Malformed text gives an empty dictionary, whereas blank text gives null.
            return [];
        }

        var keys = knownConfigKeys.ToList();
        // Rounds up, so that there are at most four jobs: 10 keys give 13 / 4 = 3 per job, in
        // chunks of 3, 3, 3 and 1. With no keys the division gives 0, which Chunk rejects, hence
        // the minimum of 1.
        var keysPerJob = Math.Max(1, (keys.Count + MaxParallelParseJobs - 1) / MaxParallelParseJobs);
        // The jobs share the tree but only read it, and each fills its own dictionary, so no lock
        // is needed.
        var jobs = keys.Chunk(keysPerJob).Select(keysOfJob => BackgroundJobs.Run(() => ConvertJsonToConfigDefinitions(tree, keysOfJob)));
        var parts = await Task.WhenAll(jobs);
        // Throws if a key occurs in two parts, so the known keys must be distinct; the engine
        // passes the keys of a dictionary.
        return parts.SelectMany(part => part).ToDictionary();
    }

    private static Dictionary<string, RemoteConfigDefinition> ConvertJsonToConfigDefinitions(JObject definitionsJson, string[] keys)
    {
        var features = new Dictionary<string, RemoteConfigDefinition>();
        foreach (var key in keys)
        {
            // The try is inside the loop so that one malformed config costs only itself and not
            // the rest of its job.
            try
            {
                if (ConfigJsonConverter.Convert<RemoteConfigDefinition>(definitionsJson[key]) is { } feature)
                    features[key] = feature;
            }
            catch (Exception failure)
            {
                ConfigLogger.LogWarningAlways($"ERROR GetFeatureResult: feature key: {key} {failure.Message}");
            }
        }
        return features;
    }

    private async Task<Dictionary<string, RemoteConfigDefinition>> LoadConfigDefinitionsFromSeparateEntries()
    {
        var features = new Dictionary<string, RemoteConfigDefinition>();
        foreach (var key in KeyValueStore.GetString(OldConfigKeyListStoreKey).Split(';'))
        {
            // Each entry is itself a JSON object that holds the config under its own key: for
            // "a;b" in the key list, vesk_a is parsed and only its "a" is taken.
            var parsed = await ParseConfigDefinitions(KeyValueStore.GetString(OldConfigDefinitionsStoreKeyPrefix + key));
            var feature = parsed?.GetValueOrDefault(key);
            if (feature is not null)
                features[key] = feature;
        }
        return features;
    }

    /// <summary>
    /// Repeats an action until its result counts as success, and returns the last failed result
    /// after the third attempt. Exceptions aren't caught here, so the action must report failure
    /// through its result.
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
            // The delay grows with the attempt number: 1 after the first failure, 2 after the
            // second, and none after the last.
            await Async.DelayInRealTime(attempt);
            attempt++;
        }
    }
}
