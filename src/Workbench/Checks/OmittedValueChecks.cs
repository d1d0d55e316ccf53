using Newtonsoft.Json.Linq;

namespace Workbench;

/// <summary>
/// A switch that a delivered record leaves out reads as false and a list as empty, though whoever wrote it may have wanted only another price. One who
/// names it means it.
/// </summary>
internal static class OmittedValueChecks
{
    /// <summary>By these an entry of a list is known wherever it stands. One that bears a new name is new.</summary>
    private static readonly string[] IdMembers = ["SetIDLevel", "OfferID", "SerializedPackageID", "ID", "Index"];

    [ContentCheck]
    private static IEnumerable<string> FindOmittedValues()
    {
        foreach (var delivery in BalanceChecks.AllProfileValues)
        {
            if (delivery.Json is not JObject record || IsDisabled(record))
                continue;
            // Without a profile's own record the default profile's holds, and without that the built-in one.
            var isDefault = delivery.PathInContent.StartsWith($"service/{ConfigProfile.DefaultProfile}/", StringComparison.Ordinal);
            var forced = isDefault ? null : ConfigProfile.FindForcedValue(delivery.Feature.Key);
            var usual = forced ?? delivery.Feature.BuiltInJson;
            // What events and parties can't do without, other checks ask for.
            var hasLists = delivery.Feature.BuiltInValue is not (RecurringEventConfigItem or DailyChallengeConfig);
            if (FindOmittedMembers(record, usual, hasLists).ToList() is { Count: > 0 } names)
                yield return $"content/{delivery.PathInContent}.json leaves out {string.Join(" and ", names)}, and so it is off or empty: "
                    + DescribeFix(delivery.Feature, forced != null);
            foreach (var name in FindOmittedSwitchesInLists(record, usual))
                yield return $"content/{delivery.PathInContent}.json leaves out {name}, and so it is off: write true or false as it is meant";
        }
    }

    private static string DescribeFix(RemoteFeature feature, bool isForced)
    {
        const string Write = "write true, false or [] as it is meant";
        if ((isForced ? feature.Key : (feature.BuiltInValue as IRemoteConfig)?.BuiltInConfigName) is not { } original)
            return Write;
        var begin = $"begin with \"$base\": \"{original}\"";
        // None of these may be empty: nobody could play, and the calendar and each season have a switch of their own.
        return
            feature.BuiltInValue
                is BalanceInitialBoardModel
                    or BalanceSpawnerConfigModel
                    or BalanceChestConfigModel
                    or BalanceProgressiveConfigModel
                    or ItemChainsConfig
                    or SpecialTaskConfig
                    or BalanceCalendarConfigModel
                    or SeasonPassConfig
            ? begin
            : $"{Write}, or {begin}";
    }

    /// <summary>Nothing else matters then.</summary>
    private static bool IsDisabled(JObject record)
    {
        return Is("Disable", true, record["MainConfig"] as JObject ?? record)
            || Is("Disabled", true, record)
            || Is("Active", false, record)
            || Is("IsActive", false, record)
            || Is("Enabled", false, record)
            || Is("DisableCardSales", true, record)
            || Is("UseReplace", false, record)
            || Is("IsDefault", true, record);

        static bool Is(string name, bool value, JObject record) =>
            (bool?)record.GetValue(name, StringComparison.OrdinalIgnoreCase) == value;
    }

    private static IEnumerable<string> FindOmittedMembers(JObject record, JToken defaults, bool hasLists) =>
        from member in defaults.OfType<JProperty>()
        let own = record.GetValue(member.Name, StringComparison.OrdinalIgnoreCase)
        from name in member.Value switch
        {
            // A part may be a prize, and holds only what it pays.
            JObject part => FindOmittedMembers(own as JObject ?? [], part, hasLists: false).Select(name => $"{member.Name}.{name}"),
            // Whoever writes a record for something that is off wants it on.
            JValue { Value: true } when own is null or { Type: JTokenType.Null } && member.Name is not ("IsDefault" or "Disable") =>
            [
                member.Name,
            ],
            JArray { Count: > 0 } when hasLists && own is null or { Type: JTokenType.Null } => [member.Name],
            _ => [],
        }
        select name;

    /// <summary>Each switch that an entry lacks and its namesake has on.</summary>
    /// <param name="isEntry">The record stands in a list, or is a part of one that does.</param>
    private static IEnumerable<string> FindOmittedSwitchesInLists(JObject record, JToken defaults, bool isEntry = false)
    {
        foreach (var member in defaults.OfType<JProperty>())
        {
            var own = record.GetValue(member.Name, StringComparison.OrdinalIgnoreCase);
            // How a badge puts it is a matter of taste.
            if (
                isEntry
                && member is { Value: JValue { Value: true }, Name: not "UseOffInsteadOfMore" }
                && own is null or { Type: JTokenType.Null }
            )
                yield return member.Name;
            if (own is JObject part && !IsDisabled(part))
                foreach (var name in FindOmittedSwitchesInLists(part, member.Value, isEntry))
                    yield return $"{member.Name}.{name}";
            // The number of a day says nothing of its gift.
            if (own is JArray entries && member.Name != nameof(BalanceCalendarConfigModel.DailyRewardDataList))
                foreach (var (name, entry, namesake) in PairWithDefaultEntries(entries, member.Value))
                foreach (var inner in FindOmittedSwitchesInLists(entry, namesake, isEntry: true))
                    yield return $"{member.Name}[{name}].{inner}";
        }
    }

    private static IEnumerable<(string Name, JObject Entry, JObject Namesake)> PairWithDefaultEntries(JArray entries, JToken defaults) =>
        from member in IdMembers.Where(name => (defaults.First as JObject)?.ContainsKey(name) == true).Take(1)
        from entry in entries.OfType<JObject>()
        where !IsDisabled(entry)
        let name = $"{entry.GetValue(member, StringComparison.OrdinalIgnoreCase)}"
        let namesake = defaults.OfType<JObject>().FirstOrDefault(known => $"{known[member]}" == name)
        where namesake != null
        select (name, entry, namesake);
}
