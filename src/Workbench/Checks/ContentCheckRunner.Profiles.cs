using Newtonsoft.Json.Linq;

namespace Workbench;

// Checks the configuration profiles.
internal static partial class ContentCheckRunner
{
    /// <summary>
    /// Returns the errors of a feature's configuration in all profiles, including experiments. Each error starts with its file.
    /// </summary>
    /// <param name="keyWithoutPrefix">The key in <see cref="RemoteFeatures"/> without its prefix.</param>
    /// <param name="filter">Selects the values to check; null for all.</param>
    public static IEnumerable<string> FindErrorsInEachProfile<T>(
        string keyWithoutPrefix,
        Func<T, IEnumerable<string>> findErrors,
        Predicate<ConfigProfileValue>? filter = null
    ) =>
        from delivery in BalanceChecks.GetConfigProfileValues(
            RemoteFeatures.AllFeatures.First(feature => feature.Key == ConfigKeys.FeatureKeyPrefix + keyWithoutPrefix)
        )
        where filter?.Invoke(delivery) != false
        from fault in FindErrors(delivery.Feature, delivery.Json, findErrors)
        select $"content/{delivery.ContentPathWithoutExtension}.json: {fault}";

    private static List<string> FindErrors<T>(RemoteFeature feature, JToken json, Func<T, IEnumerable<string>> findErrors)
    {
        try
        {
            return [.. findErrors((T)feature.ReadValue(json)!)];
        }
        catch (Exception failure)
        {
            return [failure.Message];
        }
    }

    /// <summary>Finds values that conflict with other files of the same profile.</summary>
    private static IEnumerable<string> FindConflictingValuesInProfiles()
    {
        using var engine = new HeadlessEngine();
        ContentPacks.ActivateLocalPackFolders(ProjectContentPacks.PackFolders);
        foreach (var profile in LocalConfigProfile.ProfileNames)
        {
            var valuesByFeature = GroupUsedValuesByFeature(profile);
            // A profile can contain several values for a feature. Each round checks one value of every feature.
            var roundCount = valuesByFeature.Max(values => values.Count);
            for (var round = 0; round < roundCount; round++)
            {
                // The default values come first, so that a conflict appears when the value that causes it is added.
                var valuesOfRound = valuesByFeature
                    .Select(values => values[Math.Min(round, values.Count - 1)])
                    .OrderBy(value => value.Profile == profile)
                    .ToList();
                foreach (var error in FindErrorsWithCombinedValues(engine, valuesOfRound))
                    yield return $"content/{FindValueThatCausesError(engine, valuesOfRound, error).ContentPathWithoutExtension}.json: {error}";
            }
        }
    }

    private static List<List<ConfigProfileValue>> GroupUsedValuesByFeature(string profile) =>
        BalanceChecks
            .AllConfigProfileValues.Where(value => IsValueUsedInProfile(value, profile))
            .GroupBy(value => value.Feature.Key, (_, values) => values.ToList())
            .ToList();

    private static bool IsValueUsedInProfile(ConfigProfileValue value, string profile)
    {
        if (value.Profile == profile)
            return true;
        return value.Profile == LocalConfigProfile.DefaultProfileName && !DoesProfileReplaceDefaultValue(profile, value.Feature);
    }

    private static bool DoesProfileReplaceDefaultValue(string profile, RemoteFeature feature)
    {
        var file = $"service/{profile}/{feature.Key}.json";
        if (!Assets.Exists(file))
            return false;
        var rules = LocalConfigProfile.ReadFeatureConfig(file).Record.ToObject<RemoteConfigDefinition>()!.Rules;
        return rules.Count == 0 || rules.Exists(rule => rule is { Condition: null, Coverage: >= 1 });
    }

    private static ConfigProfileValue FindValueThatCausesError(HeadlessEngine engine, List<ConfigProfileValue> values, string error)
    {
        var count = Enumerable.Range(1, values.Count).First(count => FindErrorsWithCombinedValues(engine, values[..count]).Contains(error));
        return values[count - 1];
    }

    private static List<string> FindErrorsWithCombinedValues(HeadlessEngine engine, List<ConfigProfileValue> values)
    {
        var features = new Dictionary<string, RemoteConfigDefinition>(RemoteFeatures.DefaultFeatures);
        foreach (var value in values)
            features[value.Feature.Key] = new() { DefaultValue = value.Json };
        engine.LogMessages.Clear();
        RestartRemoteConfigEngine(features);
        const string MalformedMark = " is malformed: ";
        var malformedConfigs = engine.LogMessages.Where(line => line.Contains(MalformedMark)).Select(line => line.Split(MalformedMark)[1]);
        var checks = Commands.GetMethodsWithAttribute<ContentCheckAttribute>().Where(check => check.Mark.RunsForEachProfile);
        return [.. malformedConfigs, .. checks.SelectMany(check => FindErrors(check.Method))];
    }

    private static void RestartRemoteConfigEngine(Dictionary<string, RemoteConfigDefinition> features)
    {
        RemoteConfigEngine.Destroy();
        RemoteConfigEngine.InitializeEngine(
            serviceUrl: "",
            sdkKey: "",
            userid: "",
            new() { DefaultFeatures = features, FillMissingValues = RemoteFeatures.FillMissingConfigValues },
            ignoresServerTimestamp: true,
            timeoutSeconds: 1
        );
        BalanceLoader.UpdateActiveBalanceConfig().GetAwaiter().GetResult();
    }
}
