/*
 * Checks the JSON of the built-in records and the configuration pack in three ways. FormatFaults
 * converts records with the Strict serializer and hands the results to RewardChecks, ItemFaults
 * looks for items outside the known sets, and ShareFaults adds up chances. The last two work on
 * the plain JSON from Files, so they need no type for a file. Built-in records and pack values
 * both pass through RecordFaults, which turns conversion errors into messages.
 */
using System.Text.RegularExpressions;
using Newtonsoft.Json.Linq;

namespace Workbench;

/// <summary>What must hold in the built-in balance and the configuration pack.</summary>
internal static partial class BalanceChecks
{
    /// <summary>
    /// Makes a JSON member without a counterpart in the C# type throw a JsonException. With the
    /// default setting the member would be ignored and the check would find nothing.
    /// </summary>
    private static readonly JsonSerializer Strict = new() { MissingMemberHandling = MissingMemberHandling.Error };

    // The pairs of members by which the records name an item, beside texts such as "11_3".
    private static readonly (string Set, string Level)[] ItemMembers =
    [
        ("SetID", "Level"),
        ("SetID", "LevelID"),
        ("SetID", "MaxLevel"),
        ("SetID", "SpawnerLevel"),
        ("SetId", "Level"),
        ("Id", "Level"),
        ("ItemSet", "ItemLevel"),
        ("ItemSetID", "ItemLevel"),
        ("SpawnerSetID", "SpawnerLevelID"),
    ];

    /// <summary>
    /// Read by reflection, so a public constant added to either type is accepted here without a
    /// further change. The fields must be static for GetValue(null) to work.
    /// </summary>
    private static IEnumerable<string?> PlayerAttributes =>
        from type in (Type[])[typeof(UserAttributes), typeof(CustomAttributes)]
        from name in type.GetFields()
        select name.GetValue(null) as string;

    /// <summary>
    /// The root of each file must be an object or an array, because a single value cannot be cast
    /// to JContainer.
    /// </summary>
    private static IEnumerable<(string File, JContainer Json)> Files =>
        Assets
            .List("defaults", "*.json")
            .Concat(Assets.List("service", "*.json"))
            .Select(file => (file, (JContainer)JToken.Parse(Assets.Text(file))));

    /// <summary>The game's reader passes over a misspelt member, and the value then silently reads as 0.</summary>
    [ContentCheck]
    private static IEnumerable<string> FormatFaults()
    {
        var records = new Dictionary<string, Type>
        {
            ["default_feature_calendar_config"] = typeof(FeatureCalendarConfig),
            ["default_meta_task_config"] = typeof(MetaTaskPlan),
            ["default_boardtask_config"] = typeof(BalanceBoardTaskConfigModel),
        };
        // The indexer overwrites, so the type of a feature's own record replaces an entry from the
        // list above that has the same name.
        foreach (var marker in Features.All.Select(feature => feature.LocalValue).OfType<IRemoteRecord>())
            records[marker.ResourceName] = marker.GetType();
        // A record whose file is absent gives a message instead of an exception, and the other
        // records are still checked.
        var faults = records.SelectMany(record =>
            Assets.TextOrNull(DefaultRecords.PathOf(record.Key)) is { } text
                ? RecordFaults(record.Key, JToken.Parse(text), record.Value)
                : [$"{record.Key} is missing"]
        );
        return faults.Concat(ConfigPack.Profiles.SelectMany(PackFaults));
    }

    /// <summary>
    /// The array around the set has one element. It lets the query build the set once and use it
    /// for every token, instead of building it again for each. ItemsNamedBy can give several items
    /// for one token: a record with SetID 10, Level 4 and MaxLevel 6 names 10_4 and 10_6.
    /// </summary>
    [ContentCheck]
    private static IEnumerable<string> ItemFaults() =>
        from known in (HashSet<string>[])
            [
                [
                    .. AllItems
                        .Concat([.. EventChecks.Items, .. MiniBoardChecks.Items, .. ChallengeChecks.Sets.SelectMany(set => set.Items)])
                        .Select(item => $"{item.SetID}_{item.Level}"),
                ],
            ]
        from file in Files
        from token in file.Json.Descendants()
        from item in ItemsNamedBy(token)
        where !known.Contains(item)
        select $"content/{file.File}: {token.Path} names the unknown item {item}";

    /// <summary>
    /// A row with neither Probability nor Percentage counts as 0, but an array in which no row has
    /// one is skipped. Shares of 0.6 and 0.3 are reported as 0.9.
    /// </summary>
    [ContentCheck]
    private static IEnumerable<string> ShareFaults() =>
        from file in Files
        from table in file.Json.Descendants().OfType<JArray>()
        // Chances that belong to a count are rolled one by one.
        let shares = table
            .OfType<JObject>()
            .Where(row => row["EnergyConsumeAmount"] is null)
            .Select(row => (double?)(row["Probability"] ?? row["Percentage"]))
            .ToList()
        where shares.Any(share => share is not null) && Math.Abs((shares.Sum() ?? 0) - 1) > 1e-6
        select $"content/{file.File}: the shares of {table.Path} add up to {shares.Sum():0.###}";

    private static IEnumerable<string> PackFaults(string profile)
    {
        var defaults = Features.All.ToDictionary(feature => feature.Key, feature => feature.LocalValue);
        foreach (var (key, (record, _)) in new ConfigPack(profile).Features)
        {
            // What a profile leaves to the default one is named there, and the demo of the configuration SDK has features of its own.
            if (!Assets.Exists($"service/{profile}/{key}.json") || key.StartsWith("sdk_", StringComparison.Ordinal))
                continue;
            var name = $"service/{profile}/{key}";
            // Strict applies to the rules as well as to their values, so a misspelt member of a
            // rule throws here and is not passed over.
            var rules = record.ToObject<Feature>(Strict)!.Rules;
            // The type of the local value is what the rule's values are converted to below, so
            // nothing more can be checked for an unknown key.
            if (!defaults.TryGetValue(key, out var local))
                yield return $"{name}: the game has no such feature";
            else if (rules.Count == 0)
                yield return $"{name}: only rules reach the game, and it has none";
            else
                foreach (var rule in rules)
                {
                    // Force is read only if there are no Variations, and a rule without Variations
                    // must have it. Each value has to fit the type of the feature's local value.
                    foreach (var value in rule.Variations?.ToArray() ?? [rule.Force!])
                    foreach (var fault in RecordFaults(name, value, local.GetType()))
                        yield return fault;
                    // Players are divided by the HashAttribute only for Variations or partial
                    // Coverage, so a rule that forces its value on everybody needs none.
                    if ((rule.Variations != null || rule.Coverage < 1) && !PlayerAttributes.Contains(rule.HashAttribute))
                        yield return $"{name}: a rule reaches nobody, as the game never sets its HashAttribute '{rule.HashAttribute}'";
                }
        }
    }

    /// <summary>
    /// The conversion is itself the check of names and types. It stops at the first error, so a
    /// record with two misspelt members shows the second only after the first is corrected.
    /// </summary>
    private static IEnumerable<string> RecordFaults(string name, JToken json, Type type)
    {
        try
        {
            return RewardChecks.Faults(json.ToObject(type, Strict), name);
        }
        catch (JsonException failure)
        {
            return [$"{name}: {failure.Message}"];
        }
    }

    /// <summary>A misspelt one has another form, and only its member tells that it means an item.</summary>
    private static IEnumerable<string> ItemsNamedBy(JToken token) =>
        token switch
        {
            JValue { Value: string text } when Regex.IsMatch(text, @"^\d+_\d+$") || token.Path.EndsWith("SetIDLevel") => [text],
            JObject record => ItemMembers
                .Where(pair => record.ContainsKey(pair.Set) && record.ContainsKey(pair.Level))
                .Select(pair => $"{record[pair.Set]}_{record[pair.Level]}"),
            _ => [],
        };
}
