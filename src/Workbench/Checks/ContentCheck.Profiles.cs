using Newtonsoft.Json.Linq;

namespace Workbench;

// A designer plans in a profile of her own, and it has to be as sound as the one that ships.
internal static partial class ContentCheck
{
    /// <summary>What is wrong with a record as any profile delivers it, experiments too, each fault after its file.</summary>
    /// <param name="key">As in <see cref="RemoteFeatures"/>, without the prefix.</param>
    /// <param name="isMeant">Which of them to look at; null for all.</param>
    public static IEnumerable<string> InEachProfile<T>(
        string key,
        Func<T, IEnumerable<string>> faultsOf,
        Predicate<Delivery>? isMeant = null
    ) =>
        from delivery in BalanceChecks.DeliveriesOf(RemoteFeatures.All.First(feature => feature.Key == ConfigKeys.Prefix + key))
        where isMeant?.Invoke(delivery) != false
        from fault in FaultsOf(delivery.Feature, delivery.Json, faultsOf)
        select $"content/{delivery.Place}.json: {fault}";

    private static List<string> FaultsOf<T>(RemoteFeature feature, JToken json, Func<T, IEnumerable<string>> faultsOf)
    {
        try
        {
            return [.. faultsOf((T)feature.Read(json)!)];
        }
        catch (Exception failure)
        {
            return [failure.Message];
        }
    }

    /// <summary>One file of a profile may change what the others rely on. To blame is the one with which the fault begins.</summary>
    private static IEnumerable<string> MisfitsOfProfiles()
    {
        using var bench = new HeadlessEngine();
        Packs.Try(PackFolder.All);
        foreach (var profile in ConfigPack.Profiles)
        {
            var features = BalanceChecks
                .Deliveries.Where(each => each.Profile == profile || (each.Profile == ConfigPack.DefaultProfile && !Replaces(each.Feature)))
                .GroupBy(each => each.Feature.Key, (_, values) => values.ToList())
                .ToList();
            bool Replaces(RemoteFeature feature) =>
                $"service/{profile}/{feature.Key}.json" is var file
                && Assets.Exists(file)
                && ConfigPack.Read(file).Record.ToObject<Feature>()!.Rules is var rules
                && (rules.Count == 0 || rules.Exists(rule => rule is { Condition: null, Coverage: >= 1 }));

            // Of several values for one record each has its turn, beside those that stand in the same place elsewhere.
            for (var turn = 0; turn < features.Max(values => values.Count); turn++)
            {
                // The usual ones fit together, so the fault begins with one of its own.
                var records = features
                    .Select(values => values[Math.Min(turn, values.Count - 1)])
                    .OrderBy(each => each.Profile == profile)
                    .ToList();
                foreach (var fault in Misfits(bench, records))
                {
                    var count = Enumerable.Range(1, records.Count).First(count => Misfits(bench, records[..count]).Contains(fault));
                    yield return $"content/{records[count - 1].Place}.json: {fault}";
                }
            }
        }
    }

    private static List<string> Misfits(HeadlessEngine bench, List<Delivery> records)
    {
        var inForce = new Dictionary<string, Feature>(RemoteFeatures.StaticFeatures);
        foreach (var record in records)
            inForce[record.Feature.Key] = new() { DefaultValue = record.Json };
        bench.Messages.Clear();
        ConfigEngine.Destroy();
        ConfigEngine.Init(
            "",
            "",
            "",
            new() { StaticFeatures = inForce, Completion = RemoteFeatures.Complete },
            useLocalCalculatedFetch: true,
            1
        );
        BalanceHandler.CalculateBalanceConfigFeatures().GetAwaiter().GetResult();
        var refused = bench.Messages.Where(line => line.Contains(" is malformed: ")).Select(line => line.Split(" is malformed: ")[1]);
        var checks = Commands.Marked<ContentCheckAttribute>().Where(check => check.Mark.EachProfile);
        return [.. refused, .. checks.SelectMany(check => FaultsOf(check.Method))];
    }
}
