using Newtonsoft.Json.Linq;

namespace Workbench;

// A designer plans in a profile of her own, and it has to be as sound as the one that ships.
internal static partial class ContentCheck
{
    /// <summary>What is wrong with a record as any profile delivers it, experiments too, each fault after its file.</summary>
    /// <param name="key">As in <see cref="RemoteFeatures"/>, without the prefix.</param>
    /// <param name="filter">Which of them to look at; null for all.</param>
    public static IEnumerable<string> FindErrorsInEachProfile<T>(
        string key,
        Func<T, IEnumerable<string>> findErrors,
        Predicate<ProfileFeatureValue>? filter = null
    ) =>
        from delivery in BalanceChecks.GetProfileValues(RemoteFeatures.All.First(feature => feature.Key == ConfigKeys.Prefix + key))
        where filter?.Invoke(delivery) != false
        from fault in FindErrors(delivery.Feature, delivery.Json, findErrors)
        select $"content/{delivery.PathInContent}.json: {fault}";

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

    /// <summary>One file of a profile may change what the others rely on. To blame is the one with which the fault begins.</summary>
    private static IEnumerable<string> FindConflictsInProfiles()
    {
        using var bench = new HeadlessEngine();
        Packs.ActivateFolders(ProjectPacks.Folders);
        foreach (var profile in ConfigProfile.ProfileNames)
        {
            var features = BalanceChecks
                .AllProfileValues.Where(each =>
                    each.Profile == profile || (each.Profile == ConfigProfile.DefaultProfile && !Replaces(each.Feature))
                )
                .GroupBy(each => each.Feature.Key, (_, values) => values.ToList())
                .ToList();
            bool Replaces(RemoteFeature feature) =>
                $"service/{profile}/{feature.Key}.json" is var file
                && Assets.Exists(file)
                && ConfigProfile.ReadFeature(file).Record.ToObject<Feature>()!.Rules is var rules
                && (rules.Count == 0 || rules.Exists(rule => rule is { Condition: null, Coverage: >= 1 }));

            // Of several values for one record each has its turn, beside those that stand in the same place elsewhere.
            for (var turn = 0; turn < features.Max(values => values.Count); turn++)
            {
                // The usual ones fit together, so the fault begins with one of its own.
                var records = features
                    .Select(values => values[Math.Min(turn, values.Count - 1)])
                    .OrderBy(each => each.Profile == profile)
                    .ToList();
                foreach (var fault in FindConflicts(bench, records))
                {
                    var count = Enumerable.Range(1, records.Count).First(count => FindConflicts(bench, records[..count]).Contains(fault));
                    yield return $"content/{records[count - 1].PathInContent}.json: {fault}";
                }
            }
        }
    }

    private static List<string> FindConflicts(HeadlessEngine engine, List<ProfileFeatureValue> values)
    {
        var inForce = new Dictionary<string, Feature>(RemoteFeatures.DefaultFeatures);
        foreach (var record in values)
            inForce[record.Feature.Key] = new() { DefaultValue = record.Json };
        engine.LogMessages.Clear();
        ConfigEngine.Destroy();
        ConfigEngine.Init(
            "",
            "",
            "",
            new() { DefaultFeatures = inForce, FillMissingValues = RemoteFeatures.FillMissingValues },
            ignoresServerTimestamp: true,
            1
        );
        BalanceHandler.UpdateActiveBalance().GetAwaiter().GetResult();
        var refused = engine.LogMessages.Where(line => line.Contains(" is malformed: ")).Select(line => line.Split(" is malformed: ")[1]);
        var checks = Commands.GetMethodsWithAttribute<ContentCheckAttribute>().Where(check => check.Mark.RunsForEachProfile);
        return [.. refused, .. checks.SelectMany(check => FindErrors(check.Method))];
    }
}
