/*
 * Reads and writes the cached features, in a current layout and two older ones. GetCachedFeatures
 * picks the layout from two stored marks, and SaveFeatures merges an answer into the features in
 * memory and writes the result to the encrypted file. Both parse through GetFeatureResult, which
 * splits the known keys over a few jobs and needs a Vesk instance, since the known keys are those
 * of its context. File access goes through WithRetries, which reports failure by its result.
 */
using Newtonsoft.Json.Linq;

namespace VeskSDK;

/// <summary>Keeps the last known feature set on the device, so that a start needs no service.</summary>
public static class VeskFeature
{
    // Two layouts of older versions, which are only read.
    private const string KEY_PREFS_FEATURE = "vesk_features";
    private const string KEY_PREFS_ALL_CONFIG_KEY_LIST = "vesk_all_config_key_list";
    private const string KEY_PREFS_CONFIG_PREFIX = "vesk_";

    private const int FileAttempts = 3;
    private const int MaxParseJobs = 4;

    /// <summary>
    /// With neither mark set, all features are in one stored text; with only the separated mark,
    /// each has its own; any other pair means the file. A blank text gives null in the first case,
    /// but an empty set in the file case.
    /// </summary>
    public static async Task<Dictionary<string, Feature>?> GetCachedFeatures()
    {
        var separated = Store.GetInt(Vesk.KEY_PREFS_VESK_SEPARATED_SYSTEM_SAVE);
        var inFile = Store.GetInt(Vesk.KEY_VESK_LOCAL_SAVE_SYSTEM_SAVE);
        if ((separated, inFile) is (0, 0))
            return await GetFeatureResult(Store.GetString(KEY_PREFS_FEATURE));
        if ((separated, inFile) is (1, 0))
            return await ReadSeparatedFeatures();

        // Only a failed read is tried again. A file that was read but is empty ends the retries at
        // once and is reported below with its own message.
        var (succeeded, text) = await WithRetries(
            "LoadData",
            () => VeskDataSaveWrapper.LoadDataFromLocalFileAsync(VeskDataSaveWrapper.AllConfigEncryptFileName),
            read => read.Succeeded
        );
        if (!string.IsNullOrEmpty(text))
            return await GetFeatureResult(text);
        VeskLogger.Report(
            VeskSDKErrorName.GetCachedFeatures,
            succeeded ? "GetCachedFeatures savedFeature is null or empty" : "GetCachedFeatures LoadDataFromLocalFileWithRetryAsync fail"
        );
        return [];
    }

    /// <summary>Also a file that cannot be deleted now is no longer read.</summary>
    public static void ForgetCache()
    {
        VeskDataSaveWrapper.RemoveFeaturesFile();
        string[] marks = [Vesk.KEY_VESK_LOCAL_SAVE_SYSTEM_SAVE, Vesk.KEY_PREFS_VESK_SEPARATED_SYSTEM_SAVE, KEY_PREFS_FEATURE];
        foreach (var mark in marks)
            Store.Delete(mark);
    }

    /// <summary>Lays an answer over the features in memory and saves the whole set, so a partial fetch leaves a complete file.</summary>
    public static async Task<(bool Saved, Dictionary<string, Feature>? Features)> SaveFeatures(string response)
    {
        // Features can be present although Saved is false, because they are parsed from the text
        // in memory and not from the disk. This method does not put them into the instance; that
        // is left to the caller.
        if (Vesk.GetInstance() is not { } vesk)
            return (false, null);
        var fetched = await VeskStatusHandler.PhaseAsync(VeskStatus.SaveFeaturesGetResponseResult, "GetFeatureResult 1", () =>
            GetFeatureResult(response)
        );
        // Works on a copy, so the features in use stay unchanged. With A and B in memory and an
        // answer of B and C, the result is A, the new B and C. A blank answer adds nothing.
        var merged = new Dictionary<string, Feature>(vesk.Features);
        foreach (var (key, feature) in fetched ?? [])
            merged[key] = feature;

        var text = VeskStatusHandler.Phase(VeskStatus.SaveFeaturesForceSerializeToJson, "ForceSerializeToJson", () =>
            VeskJson.Write(merged)
        );
        var saved = await VeskStatusHandler.PhaseAsync(VeskStatus.SaveFeaturesSaveToLocalFile, "SaveDataToLocalFileWithRetryAsync", () =>
            WithRetries(
                "SaveData",
                () => VeskDataSaveWrapper.SaveDataToLocalFileAsync(VeskDataSaveWrapper.AllConfigEncryptFileName, text),
                written => written
            )
        );
        // Read back, so that this run sees exactly what the next one will find.
        return (
            saved,
            await VeskStatusHandler.PhaseAsync(VeskStatus.SaveFeaturesGetResponseFinalResult, "GetFeatureResult 2", () =>
                GetFeatureResult(text)
            )
        );
    }

    /// <summary>The known features in a JSON object; null for a blank text. A malformed feature is left out with a warning.</summary>
    public static async Task<Dictionary<string, Feature>?> GetFeatureResult(string? response)
    {
        // Null is also the result when no instance exists, so callers cannot tell that from a
        // blank text.
        if (string.IsNullOrWhiteSpace(response) || Vesk.GetInstance() is not { } vesk)
            return null;
        JObject tree;
        try
        {
            tree = (JObject)VeskJson.Parse(response);
        }
        catch (Exception failure) when (VeskJson.IsMalformed(failure))
        {
            VeskLogger.LogWarningAll("ERROR GetFeatureResult: " + failure.Message);
            return [];
        }

        // The chunk size is rounded up so that there are never more than four jobs: 13 keys give
        // (13 + 3) / 4 = 4, so chunks of 4, 4, 4 and 1. Without keys the division gives 0, which
        // Chunk would refuse, hence the minimum of 1.
        var keys = vesk.Context.StaticFeatures.Keys.ToList();
        var chunks = keys.Chunk(Math.Max(1, (keys.Count + MaxParseJobs - 1) / MaxParseJobs));
        var parts = await Task.WhenAll(chunks.Select(chunk => Jobs.Run(() => ReadFeatures(tree, chunk))));
        // ToDictionary throws on a repeated key, but the chunks share none, as they come from the
        // keys of one dictionary.
        return parts.SelectMany(part => part).ToDictionary();
    }

    /// <summary>
    /// Each job fills a dictionary of its own, so no lock is needed. The try sits inside the loop
    /// so that a bad feature costs only itself; a key absent from the tree is skipped without a
    /// warning.
    /// </summary>
    private static Dictionary<string, Feature> ReadFeatures(JObject tree, string[] keys)
    {
        var features = new Dictionary<string, Feature>();
        foreach (var key in keys)
        {
            try
            {
                if (VeskJson.Convert<Feature>(tree[key]) is { } feature)
                    features[key] = feature;
            }
            catch (Exception failure)
            {
                VeskLogger.LogWarningAll($"ERROR GetFeatureResult: feature key: {key} {failure.Message}");
            }
        }
        return features;
    }

    /// <summary>
    /// The list is split at semicolons: "a;b" leads to the entries "vesk_a" and "vesk_b". Each
    /// entry is itself an object with the feature under its key, so only that key is taken from the
    /// parsed result.
    /// </summary>
    private static async Task<Dictionary<string, Feature>> ReadSeparatedFeatures()
    {
        var features = new Dictionary<string, Feature>();
        foreach (var key in Store.GetString(KEY_PREFS_ALL_CONFIG_KEY_LIST).Split(';'))
            if ((await GetFeatureResult(Store.GetString(KEY_PREFS_CONFIG_PREFIX + key)))?.GetValueOrDefault(key) is { } feature)
                features[key] = feature;
        return features;
    }

    /// <summary>
    /// Returns the first accepted result, or the third one even if it failed, so the caller must
    /// check it. The delay grows from 1 to 2 between attempts, with none after the last. An
    /// exception from the step is not caught here and ends the retries.
    /// </summary>
    private static async Task<T> WithRetries<T>(string name, Func<Task<T>> step, Func<T, bool> succeeded)
    {
        for (var attempt = 1; ; attempt++)
        {
            var result = await step();
            if (succeeded(result))
                return result;
            VeskLogger.LogWarningAll($"{name} attempt {attempt} failed.");
            if (attempt == FileAttempts)
                return result;
            await Async.RealDelay(attempt);
        }
    }
}
