using Newtonsoft.Json.Linq;

namespace Workbench;

/// <summary>
/// A switch that a delivered record leaves out reads as false, though whoever wrote it may have wanted only another price. One who names it means it.
/// </summary>
internal static class SwitchChecks
{
    [ContentCheck]
    private static IEnumerable<string> Faults() =>
        from delivery in BalanceChecks.Deliveries
        let record = delivery.Json as JObject
        where record != null && !IsOff(record)
        // Where a profile says nothing, the default one holds.
        let key = delivery.Feature.Key
        let forced = delivery.Place.StartsWith($"service/{ConfigPack.DefaultProfile}/", StringComparison.Ordinal)
            ? null
            : ConfigPack.FindForced(key)
        let lost = LeftOut(record, forced ?? delivery.Feature.ReadBuiltInJson()).ToList()
        where lost.Count > 0
        let source = forced != null ? key : (delivery.Feature.LocalValue as IRemoteRecord)?.ResourceName
        let remedy = source == null ? "" : $", or begin with \"$base\": \"{source}\""
        select $"content/{delivery.Place}.json leaves out {string.Join(" and ", lost)}, which is on without this record and off with it: write true to keep it{remedy}";

    /// <summary>Nothing else matters then.</summary>
    private static bool IsOff(JObject record) =>
        (bool?)(record["MainConfig"] ?? record)["Disable"] == true
        || (bool?)record["IsActive"] == false
        || (bool?)record["IsDefault"] == true;

    private static IEnumerable<string> LeftOut(JObject record, JToken without) =>
        from member in without.OfType<JProperty>()
        let own = record.GetValue(member.Name, StringComparison.OrdinalIgnoreCase)
        from name in member.Value switch
        {
            JObject part => LeftOut(own as JObject ?? [], part).Select(name => $"{member.Name}.{name}"),
            // Whoever writes a record for what is off wants it on.
            JValue { Value: true } when own is null or { Type: JTokenType.Null } && member.Name is not ("IsDefault" or "Disable") =>
            [
                member.Name,
            ],
            _ => [],
        }
        select name;
}
