using Newtonsoft.Json.Linq;

namespace Workbench;

/// <summary>
/// A switch that a delivered record leaves out reads as false and a list as empty, though whoever wrote it may have wanted only another price. One who
/// names it means it.
/// </summary>
internal static class SwitchChecks
{
    [ContentCheck]
    private static IEnumerable<string> Faults() =>
        from delivery in BalanceChecks.Deliveries
        let record = delivery.Json as JObject
        where record != null && !IsOff(record)
        // Without a profile's own record the default profile's holds, and without that the built-in one.
        let isDefault = delivery.Place.StartsWith($"service/{ConfigPack.DefaultProfile}/", StringComparison.Ordinal)
        let forced = isDefault ? null : ConfigPack.FindForced(delivery.Feature.Key)
        let original = forced != null ? delivery.Feature.Key : (delivery.Feature.LocalValue as IRemoteRecord)?.ResourceName
        // What events and parties can't do without, other checks ask for.
        let hasLists = delivery.Feature.LocalValue is not (RecurringEventConfigItem or DailyChallengeConfig)
        let names = LeftOut(record, forced ?? delivery.Feature.BuiltInJson, hasLists).ToList()
        where names.Count > 0
        // None of these may be empty: nobody could play, and the calendar has a switch of its own.
        let isOptional = delivery.Feature.LocalValue
            is not (
                BalanceInitialBoardModel
                or BalanceSpawnerConfigModel
                or BalanceChestConfigModel
                or BalanceProgressiveConfigModel
                or ItemChainsConfig
                or SpecialTaskConfig
                or BalanceCalendarConfigModel
            )
        let remedies = new[]
        {
            isOptional ? "write true, false or [] as it is meant" : null,
            original != null ? $"begin with \"$base\": \"{original}\"" : null,
        }
        select $"content/{delivery.Place}.json leaves out {string.Join(" and ", names)}, and so it is off or empty: "
            + string.Join(", or ", remedies.OfType<string>());

    /// <summary>Nothing else matters then.</summary>
    private static bool IsOff(JObject record)
    {
        return Is("Disable", true, record["MainConfig"] as JObject ?? record)
            || Is("IsActive", false, record)
            || Is("Enabled", false, record)
            || Is("IsDefault", true, record);

        static bool Is(string name, bool value, JObject record) =>
            (bool?)record.GetValue(name, StringComparison.OrdinalIgnoreCase) == value;
    }

    private static IEnumerable<string> LeftOut(JObject record, JToken without, bool hasLists) =>
        from member in without.OfType<JProperty>()
        let own = record.GetValue(member.Name, StringComparison.OrdinalIgnoreCase)
        from name in member.Value switch
        {
            // A part may be a prize, and holds only what it pays.
            JObject part => LeftOut(own as JObject ?? [], part, hasLists: false).Select(name => $"{member.Name}.{name}"),
            // Whoever writes a record for something that is off wants it on.
            JValue { Value: true } when own is null or { Type: JTokenType.Null } && member.Name is not ("IsDefault" or "Disable") =>
            [
                member.Name,
            ],
            JArray { Count: > 0 } when hasLists && own is null or { Type: JTokenType.Null } => [member.Name],
            _ => [],
        }
        select name;
}
