/*
 * Loads the last known feature set from one of three places, chosen by two integer flags in the
 * store: a single store entry, one store entry for each feature, or an encrypted file.
 * GetFeatureResult is the parser that every source and every fetched answer passes through, and it
 * needs a ConfigEngine instance to know which keys to look for. SaveFeatures parses an answer,
 * merges it over the features in memory, writes the file and parses its own text again. It does
 * not touch the flags that steer GetCachedFeatures. File access goes through WithRetries.
 */
using Newtonsoft.Json.Linq;

namespace ConfigSdk;

/// <summary>Keeps the last known feature set on the device, so that a start needs no service.</summary>
public static class FeatureCache
{
    // Two layouts of older versions, which are only read.
    private const string KEY_PREFS_FEATURE = "vesk_features";
    private const string KEY_PREFS_ALL_CONFIG_KEY_LIST = "vesk_all_config_key_list";
    private const string KEY_PREFS_CONFIG_PREFIX = "vesk_";

    private const int FileAttempts = 3;
    private const int MaxParseJobs = 4;

    public static async Task<Dictionary<string, Feature>?> GetCachedFeatures()
    {
        var separated = Store.GetInt(ConfigEngine.KEY_PREFS_SEPARATED_SYSTEM_SAVE);
        var inFile = Store.GetInt(ConfigEngine.KEY_LOCAL_SAVE_SYSTEM_SAVE);
        // With both flags zero the whole set is in one entry. The result is null, not empty, when
        // that entry is blank or there is no engine.
        if ((separated, inFile) is (0, 0))
            return await GetFeatureResult(Store.GetString(KEY_PREFS_FEATURE));
        if ((separated, inFile) is (1, 0))
            return await ReadSeparatedFeatures();

        // Every other pair of flags, such as (0, 1) or (1, 1), means the file. A missing or
        // damaged file counts as a success without text, so only real read errors are tried again.
        var (succeeded, text) = await WithRetries(
            "LoadData",
            () => ConfigStore.LoadDataFromLocalFileAsync(ConfigStore.AllConfigEncryptFileName),
            read => read.Succeeded
        );
        if (!string.IsNullOrEmpty(text))
            return await GetFeatureResult(text);
        ConfigLogger.Report(
            ConfigError.GetCachedFeatures,
            succeeded ? "GetCachedFeatures savedFeature is null or empty" : "GetCachedFeatures LoadDataFromLocalFileWithRetryAsync fail"
        );
        // Having no usable file gives an empty set, so callers can tell it from the null of a
        // blank store entry.
        return [];
    }

    /// <summary>Also a file that cannot be deleted now is no longer read.</summary>
    public static void ForgetCache()
    {
        ConfigStore.RemoveFeaturesFile();
        // Both flags go, because they are what sends GetCachedFeatures to the file or to the
        // separate entries. The separate entries themselves stay in the store.
        string[] marks = [ConfigEngine.KEY_LOCAL_SAVE_SYSTEM_SAVE, ConfigEngine.KEY_PREFS_SEPARATED_SYSTEM_SAVE, KEY_PREFS_FEATURE];
        foreach (var mark in marks)
            Store.Delete(mark);
    }

    /// <summary>Lays an answer over the features in memory and saves the whole set, so a partial fetch leaves a complete file.</summary>
    public static async Task<(bool Saved, Dictionary<string, Feature>? Features)> SaveFeatures(string response)
    {
        if (ConfigEngine.GetInstance() is not { } engine)
            return (false, null);
        var fetched = await ConfigStatusHandler.PhaseAsync(ConfigStatus.SaveFeaturesGetResponseResult, "GetFeatureResult 1", () =>
            GetFeatureResult(response)
        );
        // The merge works on a copy, so engine.Features is unchanged here. An answer that gave
        // null adds nothing, and the known features are then saved again as they are.
        var merged = new Dictionary<string, Feature>(engine.Features);
        // The last one that can be read stays in force.
        foreach (var (key, feature) in fetched ?? [])
            if (!ConfigEngine.IsDelivered(key) || engine.IsReadable(key, feature))
                merged[key] = feature;

        var text = ConfigStatusHandler.Phase(ConfigStatus.SaveFeaturesForceSerializeToJson, "ForceSerializeToJson", () =>
            ConfigJson.Write(merged)
        );
        // A failed save does not stop the method. The caller gets Saved as false together with the
        // merged features.
        var saved = await ConfigStatusHandler.PhaseAsync(
            ConfigStatus.SaveFeaturesSaveToLocalFile,
            "SaveDataToLocalFileWithRetryAsync",
            () =>
                WithRetries(
                    "SaveData",
                    () => ConfigStore.SaveDataToLocalFileAsync(ConfigStore.AllConfigEncryptFileName, text),
                    written => written
                )
        );
        // Read back, so that this run sees exactly what the next one will find.
        return (
            saved,
            await ConfigStatusHandler.PhaseAsync(ConfigStatus.SaveFeaturesGetResponseFinalResult, "GetFeatureResult 2", () =>
                GetFeatureResult(text)
            )
        );
    }

    /// <summary>The known features in a JSON object; null for a blank text. A malformed feature is left out with a warning.</summary>
    public static async Task<Dictionary<string, Feature>?> GetFeatureResult(string? response)
    {
        if (string.IsNullOrWhiteSpace(response) || ConfigEngine.GetInstance() is not { } engine)
            return null;
        JObject tree;
        try
        {
            tree = (JObject)ConfigJson.Parse(response);
        }
        catch (Exception failure) when (ConfigJson.IsMalformed(failure))
        {
            ConfigLogger.LogWarningToAll("ERROR GetFeatureResult: " + failure.Message);
            return [];
        }

        // Only keys among the static features are looked up, so anything else in the answer is
        // dropped without a warning.
        var keys = engine.Context.StaticFeatures.Keys.ToList();
        // Rounds the chunk size up so that at most MaxParseJobs chunks arise: 10 keys give 13 / 4
        // = 3, hence chunks of 3, 3, 3 and 1. Without keys the division gives 0, which Chunk
        // rejects, so the size is at least 1.
        var chunks = keys.Chunk(Math.Max(1, (keys.Count + MaxParseJobs - 1) / MaxParseJobs));
        // The jobs share the tree but only read it, and each one fills a dictionary of its own, so
        // no lock is needed.
        var parts = await Task.WhenAll(chunks.Select(chunk => BackgroundJobs.Run(() => ReadFeatures(tree, chunk))));
        return parts.SelectMany(part => part).ToDictionary();
    }

    private static Dictionary<string, Feature> ReadFeatures(JObject tree, string[] keys)
    {
        var features = new Dictionary<string, Feature>();
        foreach (var key in keys)
        {
            // The try stands inside the loop so that one bad feature costs only itself. An
            // exception that left the job would fail Task.WhenAll and lose the whole set.
            try
            {
                if (ConfigJson.Convert<Feature>(tree[key]) is { } feature)
                    features[key] = feature;
            }
            catch (Exception failure)
            {
                ConfigLogger.LogWarningToAll($"ERROR GetFeatureResult: feature key: {key} {failure.Message}");
            }
        }
        return features;
    }

    private static async Task<Dictionary<string, Feature>> ReadSeparatedFeatures()
    {
        var features = new Dictionary<string, Feature>();
        // Each separate entry is itself a JSON object with the feature under its own key, which is
        // why the parsed result is searched for that key again.
        foreach (var key in Store.GetString(KEY_PREFS_ALL_CONFIG_KEY_LIST).Split(';'))
            if ((await GetFeatureResult(Store.GetString(KEY_PREFS_CONFIG_PREFIX + key)))?.GetValueOrDefault(key) is { } feature)
                features[key] = feature;
        return features;
    }

    /// <summary>
    /// Failure is judged from the returned value alone; an exception from the step ends the retries
    /// and reaches the caller. After the last attempt the failed result is returned, so callers
    /// must check it.
    /// </summary>
    private static async Task<T> WithRetries<T>(string name, Func<Task<T>> step, Func<T, bool> succeeded)
    {
        for (var attempt = 1; ; attempt++)
        {
            var result = await step();
            if (succeeded(result))
                return result;
            ConfigLogger.LogWarningToAll($"{name} attempt {attempt} failed.");
            if (attempt == FileAttempts)
                return result;
            // The delay grows with the attempt: 1 after the first failure, 2 after the second, and
            // none after the third.
            await Async.RealDelay(attempt);
        }
    }
}
