/*
 * Gathers the balance as typed configs and checks their values, rules and probabilities.
 * BuiltInConfigs reads files under defaults, GetConfigProfileValues takes the values out of the
 * rules in the profile files, and AllConfigs joins both with the unpacked tables. Each entry
 * carries its JSON, its type and a Read function, so conversion to the type waits until a check
 * asks for it. The rule checks go to the service files themselves, because they need whole rules
 * and not just their values.
 */
using Newtonsoft.Json.Linq;

namespace Workbench;

/// <summary>
/// One value that a rule can deliver. A profile file with several rules or variations gives several
/// of these, and they share the same path.
/// </summary>
internal sealed record ConfigProfileValue(string ProfileName, RemoteFeature RemoteFeature, JToken Json)
{
    public string ConfigFilePathWithoutExtension => $"service/{ProfileName}/{RemoteFeature.Key}";

    /// <summary>True if a rule applies only to some countries, so its texts may be in one language.</summary>
    public bool HasCountryCondition { get; init; }
}

/// <summary>Checks the built-in balance and the configuration profiles.</summary>
internal static partial class BalanceChecks
{
    /// <summary>
    /// GetValue(null) works only for static fields, so the public fields of both types must be
    /// static. A field that holds no string comes out as null.
    /// </summary>
    private static IEnumerable<string?> PlayerAttributeNames =>
        from type in (Type[])[typeof(UserAttributes), typeof(CustomUserAttributeNames)]
        from name in type.GetFields()
        select name.GetValue(null) as string;

    /// <summary>All names that a rule's condition may contain, except the attributes for the values of other features.</summary>
    private static IEnumerable<string?> AllowedRuleConditionKeys =>
        PlayerAttributeNames
            .Concat(AdAttributionController.SavedAttributionKeys)
            .Concat(ConfigFiles.SelectMany(file => file.Json.SelectTokens("$..VeskAttributeKey")).Select(key => $"{key}"))
            .Concat("$or $nor $and $not $eq $ne $lt $lte $gt $gte $regex $in $nin $all $elemMatch $size $exists $type".Split(' '));

    /// <summary>
    /// Profile files go through LocalConfigProfile first, while built-in files are taken as they
    /// stand. Both need an object or array at the root, or the cast to JContainer fails. The result
    /// is not stored, so each enumeration goes through the files again.
    /// </summary>
    private static IEnumerable<(string File, JContainer Json)> ConfigFiles =>
        Assets
            .ListFiles("defaults", "*.json")
            .Select(file => (file, (JContainer)Assets.ReadJsonTree(file)))
            .Concat(
                Assets.ListFiles("service", "*.json").Select(file => (file, (JContainer)LocalConfigProfile.ReadFeatureConfig(file).Record))
            );

    /// <summary>All configurations: the built-in ones, and those in profiles that replace them.</summary>
    public static IEnumerable<(string Place, JToken Json, Type Type, Func<object?> Read)> AllConfigs =>
        BuiltInConfigs
            .Concat(
                AllConfigProfileValues.Select(each =>
                    (
                        each.ConfigFilePathWithoutExtension,
                        each.Json,
                        each.RemoteFeature.BuiltInValue.GetType(),
                        (Func<object?>)(() => each.RemoteFeature.ReadValue(each.Json))
                    )
                )
            )
            .Concat(GetDecompressedConfigs<BoardTasksConfig>(RemoteFeatures.BoardTasks))
            .Concat(GetDecompressedConfigs<MakeoverTasksConfig>(RemoteFeatures.MakeoverTasks));

    /// <summary>Returns the unpacked form of large tables that are stored compressed.</summary>
    private static IEnumerable<(string Place, JToken Json, Type Type, Func<object?> Read)> GetDecompressedConfigs<T>(
        RemoteFeature<BalanceConfig.CompressedConfig> feature
    ) =>
        from each in GetConfigProfileValues(feature)
        let json = DecompressConfigOrNull(each)
        where json != null
        select (each.ConfigFilePathWithoutExtension, json, typeof(T), (Func<object?>)(() => ConfigJsonConverter.Convert<T>(json)));

    /// <summary>
    /// A value that cannot be read or unpacked becomes null, and GetDecompressedConfigs then drops
    /// it. Without the catch, one broken table would end the enumeration of AllConfigs for every
    /// check that uses it.
    /// </summary>
    private static JToken? DecompressConfigOrNull(ConfigProfileValue profileValue)
    {
        try
        {
            return BalanceValues.Decompress((BalanceConfig.CompressedConfig)profileValue.RemoteFeature.ReadValue(profileValue.Json)!);
        }
        catch (Exception)
        {
            return null;
        }
    }

    /// <summary>
    /// Compares the exact type, so a config of a derived type is not found. Read runs while the
    /// caller enumerates, so the caller meets the exception of a config that cannot be converted.
    /// </summary>
    public static IEnumerable<(string Place, T Value)> GetConfigsOfType<T>() =>
        from record in AllConfigs
        where record.Type == typeof(T)
        select ($"content/{record.Place}.json", (T)record.Read()!);

    private static IEnumerable<(string Place, JToken Json, Type Type, Func<object?> Read)> BuiltInConfigs
    {
        get
        {
            // These types are set by hand. TryAdd below keeps the entry that is already there, so
            // they win over the type of a feature with the same config name.
            var types = new Dictionary<string, Type>
            {
                ["default_feature_calendar_config"] = typeof(FeatureCalendarConfig),
                ["default_meta_task_config"] = typeof(MakeoverTaskPlan),
                ["default_boardtask_config"] = typeof(BoardTasksConfig),
                ["default_install_app_tracker"] = typeof(InstalledAppsReporter.ReportedAppCodes),
            };
            // A config that names its own file comes first, because the default name of another config can be the same.
            foreach (var feature in AllRemoteFeatures.List.OrderByDescending(feature => feature.BuiltInValue is IRemoteConfig))
                if (feature.BuiltInValue is IRemoteConfig || Assets.Exists(BuiltInConfigFiles.GetPath(feature.BuiltInConfigName)))
                    types.TryAdd(feature.BuiltInConfigName, feature.BuiltInValue.GetType());
            foreach (var (name, type) in types)
            {
                // A syntax error in the file shows up here, during enumeration. A value that does
                // not fit the type shows up only when a check calls Read.
                var json = JToken.Parse(Assets.ReadText(BuiltInConfigFiles.GetPath(name)));
                yield return ($"defaults/{name}", json, type, () => json.ToObject(type));
            }
        }
    }

    /// <summary>The forced value of each feature in each profile, and all values of experiments.</summary>
    public static IEnumerable<ConfigProfileValue> AllConfigProfileValues => AllRemoteFeatures.List.SelectMany(GetConfigProfileValues);

    /// <summary>
    /// Gives one result for each usable value: a rule with three Variations and no Force gives
    /// three, a rule with only Force gives one. Null values, and values for which the game keeps
    /// its built-in config, are left out.
    /// </summary>
    public static IEnumerable<ConfigProfileValue> GetConfigProfileValues(RemoteFeature feature) =>
        from profile in LocalConfigProfile.ProfileNames
        let file = $"service/{profile}/{feature.Key}.json"
        // A profile without a file for the feature uses the default profile, which is checked separately.
        where Assets.Exists(file)
        from rule in LocalConfigProfile.ReadFeatureConfig(file).Record.ToObject<RemoteConfigDefinition>()!.Rules
        from json in (rule.Variations ?? []).Append(rule.Force)
        where json != null && DoesValueReplaceBuiltInConfig(json)
        select new ConfigProfileValue(profile, feature, json)
        {
            // Descendants finds the attribute at any depth, for example inside an $or. A rule
            // without a Condition gives null here, which the comparison turns into false.
            HasCountryCondition =
                rule.Condition?.Descendants().OfType<JProperty>().Any(part => part.Name == UserAttributes.COUNTRY) == true,
        };

    /// <summary>False if the value is empty, so that the game uses its built-in configuration instead.</summary>
    public static bool DoesValueReplaceBuiltInConfig(JToken profileValue) => new RemoteConfigValue(profileValue, "").HasValue;

    /// <summary>Finds built-in configs that no part of the game reads, because their names are wrong.</summary>
    [ContentCheck]
    private static IEnumerable<string> FindUnreadBuiltInConfigs()
    {
        // Place has no extension, so it is added to match the paths that ListFiles returns.
        var readFiles = BuiltInConfigs.Select(config => $"{config.Place}.json").ToHashSet();
        // A file that ends in _newspawner.json counts as read if its base file does:
        // default_x_newspawner.json is looked up as default_x.json.
        return from file in Assets.ListFiles("defaults", "*.json")
            where !readFiles.Contains(file.Replace("_newspawner.json", ".json"))
            select $"content/{file}: the game does not read this file: call it default_KEY.json, with the key of its RemoteFeature";
    }

    /// <summary>
    /// The catch is inside the lambda, so a malformed config gives one message and the remaining
    /// configs are still checked. Exceptions of other kinds pass through.
    /// </summary>
    [ContentCheck]
    private static IEnumerable<string> FindConfigErrors() =>
        AllConfigs.SelectMany(record =>
        {
            try
            {
                // Read must be called inside the try, as it does the conversion that can fail. The
                // path starts empty, so an error can begin with a separator: TrimStart turns
                // ".Rewards: wrong" into "Rewards: wrong".
                return ConfigValueChecks
                    .FindErrors(record.Read(), path: "")
                    .Select(error => $"content/{record.Place}.json: {error.TrimStart('.', ':', ' ')}");
            }
            catch (Exception failure) when (ConfigJsonConverter.IsMalformedJsonError(failure))
            {
                return [$"content/{record.Place}.json: {failure.Message}"];
            }
        });

    [ContentCheck]
    private static IEnumerable<string> FindRemoteConfigRuleErrors()
    {
        foreach (var file in Assets.ListFiles("service", "*.json"))
        {
            var key = Path.GetFileNameWithoutExtension(file);
            // Ignores the files of the configuration SDK's demo, which has its own features.
            if (key.StartsWith("sdk_", StringComparison.Ordinal))
                continue;
            // Takes the rules as they are written in this file, without LocalConfigProfile, which
            // ConfigFiles uses for the same folder.
            var rules = Assets.ReadJson<RemoteConfigDefinition>(file).Rules;
            // An unknown name hides the message about missing rules, because adding a rule would
            // not help such a file.
            if (!AllRemoteFeatures.List.Any(feature => feature.Key == key))
                yield return $"content/{file}: the game has no feature with this name, so it ignores the file";
            else if (rules.Count == 0)
                yield return $"content/{file}: the file has no effect: add a rule with a \"Force\" value to \"Rules\"";
            // These checks run for files of unknown features too. With an empty list of rules they
            // find nothing.
            foreach (var error in FindConditionErrors(rules).Concat(FindExperimentErrors(rules)).Concat(FindUnusedRules(rules)))
                yield return $"content/{file}: {error}";
        }
    }

    private static IEnumerable<string> FindConditionErrors(List<RemoteConfigRule> rules)
    {
        // Operators and attributes are both property names in a condition, at any depth, so the
        // allowed names must include both kinds.
        var conditionMembers = rules.SelectMany(rule => rule.Condition?.Descendants().OfType<JProperty>() ?? []);
        // The comparison is case-sensitive, so $AND is reported although $and is allowed. A wrong
        // name is reported once for each place that uses it.
        foreach (var name in conditionMembers.Select(member => member.Name))
            if (!name.StartsWith(UserAttributes.FEATURE_VALUE_PREFIX, StringComparison.Ordinal) && !AllowedRuleConditionKeys.Contains(name))
                yield return $"a Condition uses '{name}', which is neither an operator nor a player attribute that the game sets";
    }

    /// <summary>
    /// Gives at most one message of each kind, however many rules are wrong. Missing Weights pass,
    /// because null matches neither range. Weights of 50 and 50 fail with a sum of 100, and an
    /// empty list fails with 0.
    /// </summary>
    private static IEnumerable<string> FindExperimentErrors(List<RemoteConfigRule> rules)
    {
        // The game allows the same tolerance, so a third can be written as 0.33.
        if (rules.Any(rule => rule.Coverage > 1 || rule.Weights?.Sum() is < 0.99 or > 1.01))
            yield return "Coverage must be at most 1, and Weights must add up to 1: write 10% as 0.1";
        // Rules without Variations are passed over here. Three Variations with two Weights are
        // reported, and so is a single Variation, whatever its Weights.
        if (
            rules.Exists(rule => rule.Variations is { } variations && (variations.Count < 2 || HasWrongWeightCount(rule, variations.Count)))
        )
            yield return "an experiment needs at least two Variations, and Weights, if given, one number for each";

        static bool HasWrongWeightCount(RemoteConfigRule rule, int variationCount) =>
            rule.Weights != null && rule.Weights.Count != variationCount;
    }

    private static IEnumerable<string> FindUnusedRules(List<RemoteConfigRule> rules)
    {
        // Such a rule leaves no player for later ones: it has no condition, covers everybody and
        // has a value to give. FindIndex returns -1 if there is none.
        var firstRuleForEverybody = rules.FindIndex(rule => rule is { Condition: null, Coverage: >= 1, Force: not null });
        // In last place the rule is a normal fallback. Of three rules, index 0 is reported as rule
        // 1, while index 2 is not reported.
        if (firstRuleForEverybody >= 0 && firstRuleForEverybody < rules.Count - 1)
            yield return $"rule {firstRuleForEverybody + 1} applies to all players, so the rules after it are never used";
        // HashAttribute matters only where a rule has to divide the players, either among
        // Variations or by a Coverage below 1. Other rules may name any attribute.
        foreach (var rule in rules.Where(rule => rule.Variations != null || rule.Coverage < 1))
            if (!PlayerAttributeNames.Contains(rule.HashAttribute))
                yield return $"a rule never applies, because the game never sets its HashAttribute '{rule.HashAttribute}'";
    }

    /// <summary>
    /// An array counts as a table of probabilities if at least one remaining row has a Probability
    /// or Percentage. The tolerance of 1e-6 allows for the rounding of doubles. For example, 0.5,
    /// 0.3 and 0.1 add up to 0.9 and are reported.
    /// </summary>
    [ContentCheck]
    private static IEnumerable<string> FindWrongProbabilitySums() =>
        from file in ConfigFiles
        from table in file.Json.Descendants().OfType<JArray>()
        // Probabilities with an EnergyConsumeAmount are rolled separately, so they need not add up to 1.
        let shares = table
            .OfType<JObject>()
            .Where(row => row["EnergyConsumeAmount"] is null)
            .Select(row => (double?)(row["Probability"] ?? row["Percentage"]))
            .ToList()
        where shares.Any(share => share is not null) && Math.Abs((shares.Sum() ?? 0) - 1) > 1e-6
        select $"content/{file.File}: the probabilities of {table.Path} add up to {shares.Sum():0.###}, not 1";
}
