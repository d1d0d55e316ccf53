using Newtonsoft.Json.Linq;

namespace Workbench;

// Checks the configuration of each profile, and whether its values fit together.
internal static partial class ContentCheckRunner
{
    /// <summary>
    /// Returns the errors of a feature's configuration in all profiles, including experiments. Each error starts with its file.
    /// </summary>
    /// <param name="configKeyWithoutPrefix">The key in <see cref="RemoteFeatures"/> without its prefix.</param>
    /// <param name="filter">Selects the values to check; null for all.</param>
    public static IEnumerable<string> FindErrorsInEachConfigProfile<T>(
        string configKeyWithoutPrefix,
        Func<T, IEnumerable<string>> findErrors,
        Predicate<ConfigProfileValue>? filter = null
    ) =>
        from delivery in BalanceChecks.GetConfigProfileValues(
            AllRemoteFeatures.List.First(feature => feature.Key == ConfigKeys.FeatureKeyPrefix + configKeyWithoutPrefix)
        )
        where filter?.Invoke(delivery) != false
        from fault in FindErrorsIncludingExceptions(delivery.RemoteFeature, delivery.Json, findErrors)
        select $"content/{delivery.ConfigFilePathWithoutExtension}.json: {fault}";

    private static List<string> FindErrorsIncludingExceptions<T>(
        RemoteFeature feature,
        JToken json,
        Func<T, IEnumerable<string>> findErrors
    )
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
    private static IEnumerable<string> FindConflictingValuesInConfigProfiles()
    {
        using var game = new HeadlessGame();
        ContentPacks.ActivateLocalPackFolders(ContentPackWriter.PackFolders);
        foreach (var profile in LocalConfigProfile.ProfileNames)
        foreach (var values in CombineValuesOfAllFeatures(GroupUsedValuesByConfigKey(profile)))
        {
            // The first value with which the conflict appears is reported, so the default values come before those of the profile.
            var defaultValuesFirst = values.OrderBy(value => value.ProfileName == profile).ToList();
            foreach (var error in FindErrorsWithConfigProfileValues(game, defaultValuesFirst))
                yield return $"content/{FindFirstValueThatCausesError(game, defaultValuesFirst, error).ConfigFilePathWithoutExtension}.json: {error}";
        }
    }

    /// <summary>
    /// Returns combinations with one value of each feature. If a profile has several values for a feature, each of them is in at least one
    /// combination.
    /// </summary>
    private static IEnumerable<List<ConfigProfileValue>> CombineValuesOfAllFeatures(List<List<ConfigProfileValue>> valuesByFeature)
    {
        var combinationCount = valuesByFeature.Max(values => values.Count);
        for (var i = 0; i < combinationCount; i++)
            yield return valuesByFeature.ConvertAll(values => values.ElementAtOrDefault(i) ?? values[^1]);
    }

    private static List<List<ConfigProfileValue>> GroupUsedValuesByConfigKey(string profile) =>
        BalanceChecks
            .AllConfigProfileValues.Where(value => IsValueUsedInProfile(value, profile))
            .GroupBy(value => value.RemoteFeature.Key, (_, values) => values.ToList())
            .ToList();

    private static bool IsValueUsedInProfile(ConfigProfileValue value, string profile)
    {
        if (value.ProfileName == profile)
            return true;
        return value.ProfileName == LocalConfigProfile.DefaultProfileName
            && !DoesProfileOverrideDefaultProfile(profile, value.RemoteFeature);
    }

    private static bool DoesProfileOverrideDefaultProfile(string profile, RemoteFeature feature)
    {
        var file = $"service/{profile}/{feature.Key}.json";
        if (!Assets.Exists(file))
            return false;
        var rules = LocalConfigProfile.ReadFeatureConfig(file).Record.ToObject<RemoteConfigDefinition>()!.Rules;
        return rules.Count == 0 || rules.Exists(rule => rule is { Condition: null, Coverage: >= 1 });
    }

    private static ConfigProfileValue FindFirstValueThatCausesError(HeadlessGame game, List<ConfigProfileValue> values, string error)
    {
        var count = Enumerable
            .Range(1, values.Count)
            .First(count => FindErrorsWithConfigProfileValues(game, values[..count]).Contains(error));
        return values[count - 1];
    }

    private static List<string> FindErrorsWithConfigProfileValues(HeadlessGame game, List<ConfigProfileValue> values)
    {
        var features = new Dictionary<string, RemoteConfigDefinition>(AllRemoteFeatures.DefaultConfigDefinitions);
        foreach (var value in values)
            features[value.RemoteFeature.Key] = new() { DefaultValue = value.Json };
        game.LogMessages.Clear();
        RestartRemoteConfigEngine(features);
        const string MalformedMark = " is malformed: ";
        var malformedConfigs = game.LogMessages.Where(line => line.Contains(MalformedMark)).Select(line => line.Split(MalformedMark)[1]);
        var checks = DevCommandLine.GetMethodsWithAttribute<ContentCheckAttribute>().Where(check => check.Mark.RunsForEachConfigProfile);
        return [.. malformedConfigs, .. checks.SelectMany(check => FindErrorsIncludingExceptions(check.Method))];
    }

    private static void RestartRemoteConfigEngine(Dictionary<string, RemoteConfigDefinition> configDefinitions)
    {
        RemoteConfigEngine.InitializeEngine(
            serviceUrl: "",
            sdkKey: "",
            userid: "",
            new() { DefaultConfigDefinitions = configDefinitions, FillMissingValues = RemoteValueReader.FillMissingConfigValues },
            ignoresServerTimestamp: true,
            timeoutSeconds: 1
        );
        RemoteConfigActivation.UpdateActiveBalanceConfig().GetAwaiter().GetResult();
    }
}
