using Newtonsoft.Json.Linq;

namespace RibbonRoom;

/// <summary>
/// The configs that the local config service delivers. Each profile has a folder in <c>content/service</c>, with files named after the keys
/// of the configs.
/// </summary>
public sealed class LocalConfigProfile
{
    public const string DefaultProfileName = "default";

    // "$base" contains the name of a built-in config or of a feature in the default profile, whose members are copied. The members next to
    // "$base" then replace copied ones. A member can also have a path as its name, to replace only a part of a copied member, such as
    // "Prices.First" or "Days[2]". "Days[+]" adds one or more entries to a list.
    private const string BaseConfigMemberName = "$base",
        KeySuffixForAddedListEntries = "[+]";

    /// <param name="profile">
    /// The name of a folder in <c>content/service</c>. The rules in its files are applied before those of the default profile. A file
    /// without rules disables the feature.
    /// </param>
    public LocalConfigProfile(string profile)
    {
        foreach (var path in Assets.ListFiles("service", "*.json").OrderBy(path => GetProfileName(path) != DefaultProfileName))
        {
            var fileProfile = GetProfileName(path);
            if (fileProfile != DefaultProfileName && fileProfile != profile)
                continue;
            try
            {
                AddFeatureConfig(path);
            }
            catch (JsonException failure)
            {
                // The other features keep their configs, and this one uses its built-in config.
                LogManager.LogError($"{path}: {failure.Message}");
            }
        }
    }

    private void AddFeatureConfig(string path)
    {
        var key = Path.GetFileNameWithoutExtension(path);
        var (config, changedAt) = ReadFeatureConfig(path);
        var hasRules = config["Rules"] is JArray { Count: > 0 };
        if (hasRules && ConfigDefinitionsByKey.TryGetValue(key, out var defaultFeature))
        {
            config = config.DeepClone();
            var rules = (JArray)config["Rules"]!;
            rules.Merge(defaultFeature.Record["Rules"]);
            changedAt = Math.Max(changedAt, defaultFeature.ChangedAt);
        }
        ConfigDefinitionsByKey[key] = (config, changedAt);
    }

    /// <summary>
    /// All features in the format of the config service, each with the time of its last change in Unix milliseconds. The objects are
    /// shared, so never change them.
    /// </summary>
    public Dictionary<string, (JToken Record, long ChangedAt)> ConfigDefinitionsByKey { get; } = [];

    /// <summary>The names of all profiles, starting with the default one.</summary>
    public static IEnumerable<string> ProfileNames =>
        Assets.ListFiles("service", "*.json").Select(GetProfileName).Distinct().OrderBy(profile => profile != DefaultProfileName);

    /// <summary>
    /// Returns the value that the default profile sets for a feature, or null if there is none. The object is shared, so never change it.
    /// </summary>
    /// <exception cref="JsonException">See <see cref="ReadFeatureConfig"/>.</exception>
    public static JObject? FindFeatureOverride(string featureKey) => FindFeatureOverride(featureKey, []).Record;

    /// <exception cref="JsonException">The file is malformed, or its "$base" does not exist.</exception>
    public static (JToken Record, long ChangedAt) ReadFeatureConfig(string path) =>
        ApplyBaseConfigs(Assets.ReadJsonTree(path), GetFileChangeTimeMs(path), []);

    /// <param name="visitedKeys">The features that are being read at the moment, to detect features that are based on each other.</param>
    private static (JObject? Record, long ChangedAt) FindFeatureOverride(string featureKey, string[] visitedKeys)
    {
        var path = GetFeatureFilePath(featureKey);
        if (!Assets.Exists(path))
            return default;
        if (Assets.ReadJsonTree(path).SelectToken("Rules[0]") is not JObject rule)
            return default;
        if (visitedKeys.Contains(featureKey))
            throw new JsonException($"the \"$base\" of {featureKey} leads back to {featureKey} itself");
        var (filledRule, changedAt) = ApplyBaseConfigs(rule, GetFileChangeTimeMs(path), [.. visitedKeys, featureKey]);
        return (filledRule["Force"] as JObject, changedAt);
    }

    private static (JToken Record, long ChangedAt) ApplyBaseConfigs(JToken config, long changedAt, string[] visitedKeys)
    {
        if (!FindObjectsWithBaseConfig(config).Any())
            return (config, changedAt);
        var filledConfig = config.DeepClone();
        var latestChange = changedAt;
        foreach (var value in FindObjectsWithBaseConfig(filledConfig).ToList())
        {
            var baseName = (string)value[BaseConfigMemberName]!;
            var (baseConfig, baseChangedAt) = FindBaseConfig(baseName, visitedKeys);
            if (baseConfig is null)
                throw new JsonException($"\"$base\" is {baseName}, but there is no such config");
            value.Remove(BaseConfigMemberName);
            AddMissingMembers(value, baseConfig);
            ApplyChangesAtJsonPaths(value, baseName);
            latestChange = Math.Max(latestChange, baseChangedAt);
        }
        return (filledConfig, latestChange);
    }

    private static (JObject? Record, long ChangedAt) FindBaseConfig(string baseName, string[] visitedKeys)
    {
        var builtInPath = BuiltInConfigFiles.GetPath(baseName);
        if (Assets.Exists(builtInPath))
            return (Assets.ReadJsonTree(builtInPath) as JObject, GetFileChangeTimeMs(builtInPath));
        return FindFeatureOverride(baseName, visitedKeys);
    }

    private static void AddMissingMembers(JObject config, JObject baseConfig)
    {
        foreach (var member in baseConfig.Properties())
        {
            if (config.GetValue(member.Name, StringComparison.OrdinalIgnoreCase) == null)
                config.Add(member.Name, member.Value);
        }
    }

    /// <summary>Applies the members whose names are paths, such as "Prices.First" or "Days[+]".</summary>
    private static void ApplyChangesAtJsonPaths(JObject config, string baseName)
    {
        var changes = config.Properties().Where(member => member.Name.IndexOfAny(['.', '[']) >= 0).ToList();
        foreach (var change in changes)
        {
            change.Remove();
            if (change.Name.EndsWith(KeySuffixForAddedListEntries, StringComparison.Ordinal))
                AddEntriesToConfigList(FindMemberAtPath(config, change.Name[..^KeySuffixForAddedListEntries.Length]), change, baseName);
            else
                ReplaceMemberAtPath(config, change, baseName);
        }
    }

    private static void ReplaceMemberAtPath(JObject config, JProperty change, string baseName)
    {
        var path = change.Name;
        var oldValue = FindMemberAtPath(config, path);
        if (oldValue != null)
        {
            oldValue.Replace(change.Value);
            return;
        }

        // Members that are 0 or false can be missing in the base config, so a missing member is added. A missing list entry is an error.
        var dot = path.LastIndexOf('.');
        var canBeAdded = dot >= 1 && !path.EndsWith(']');
        if (!canBeAdded || FindMemberAtPath(config, path[..dot]) is not JObject owner)
            throw new JsonException($"{path} cannot be replaced, because {baseName} does not contain it");
        var memberName = path[(dot + 1)..];
        var knownName = owner.Property(memberName, StringComparison.OrdinalIgnoreCase)?.Name;
        owner[knownName ?? memberName] = change.Value;
    }

    private static void AddEntriesToConfigList(JToken? list, JProperty entries, string name)
    {
        if (list is not JArray array)
            throw new JsonException($"{entries.Name} cannot be added, because {name} does not contain this list");
        foreach (var entry in entries.Value as JArray ?? [entries.Value])
            array.Add(entry);
    }

    private static JToken? FindMemberAtPath(JObject config, string path)
    {
        try
        {
            return config.SelectToken(path);
        }
        catch (JsonException failure)
        {
            throw new JsonException($"{path} must lead to exactly one member: {failure.Message}");
        }
    }

    private static string GetFeatureFilePath(string featureKey) => $"service/{DefaultProfileName}/{featureKey}.json";

    private static string GetProfileName(string path) => path.Split('/')[1];

    private static IEnumerable<JObject> FindObjectsWithBaseConfig(JToken config) =>
        ((JObject)config).Descendants().OfType<JObject>().Where(value => value.ContainsKey(BaseConfigMemberName));

    private static long GetFileChangeTimeMs(string path) =>
        new DateTimeOffset(File.GetLastWriteTimeUtc(Assets.GetPath(path))).ToUnixTimeMilliseconds();
}
