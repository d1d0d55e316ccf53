using Newtonsoft.Json.Linq;

namespace Workbench;

/// <summary>
/// Finds values that a delivered configuration leaves out. A missing switch is read as false and a missing list as empty, although the
/// designer may have wanted to change only a price.
/// </summary>
internal static class OmittedConfigValueChecks
{
    /// <summary>The members that identify a list entry. An entry with a new ID has no default values.</summary>
    private static readonly string[] IdMemberNames = ["SetIDLevel", "OfferID", "SerializedPackageID", "ID", "Index"];

    [ContentCheck]
    private static IEnumerable<string> FindOmittedValues()
    {
        foreach (var value in BalanceChecks.AllConfigProfileValues)
        {
            if (value.Json is not JObject record || IsConfigUnused(record))
                continue;
            // A profile replaces the default profile, and the default profile replaces the built-in configuration.
            var isInDefaultProfile = value.ProfileName == LocalConfigProfile.DefaultProfileName;
            var replacedProfileValue = isInDefaultProfile ? null : LocalConfigProfile.FindFeatureOverride(value.RemoteFeature.Key);
            var replacedValue = replacedProfileValue ?? value.RemoteFeature.BuiltInJson;
            var doOtherChecksFindMissingLists = value.RemoteFeature.BuiltInValue is RecurringEventMainConfig or DailyChallengeConfig;
            var omittedMembers = FindOmittedMembers(record, replacedValue, mayOmitLists: doOtherChecksFindMissingLists).ToList();
            if (omittedMembers.Count > 0)
                yield return $"content/{value.ConfigFilePathWithoutExtension}.json leaves out {string.Join(" and ", omittedMembers)}, which turns it off or empties it: "
                    + DescribeHowToFix(value.RemoteFeature, existsInDefaultProfile: replacedProfileValue != null);
            foreach (var name in FindOmittedBooleansInLists(record, replacedValue))
                yield return $"content/{value.ConfigFilePathWithoutExtension}.json leaves out {name}, which turns it off: write true or false explicitly";
        }
    }

    private static string DescribeHowToFix(RemoteFeature feature, bool existsInDefaultProfile)
    {
        const string WriteValue = "write true, false or [] explicitly";
        var baseName = existsInDefaultProfile ? feature.Key : (feature.BuiltInValue as IRemoteConfig)?.BuiltInConfigName;
        if (baseName == null)
            return WriteValue;
        var useBase = $"start with \"$base\": \"{baseName}\"";
        // For these configurations, the message does not suggest an empty list: the game needs their values, or they can be disabled with a
        // switch instead.
        var needsAllValues =
            feature.BuiltInValue
            is InitialBoardConfig
                or SpawnersConfig
                or ChestsConfig
                or MachineConfig
                or ItemChainsConfig
                or AllSpecialTasksConfig
                or CheckInCalendarConfig
                or SeasonPassConfig;
        return needsAllValues ? useBase : $"{WriteValue}, or {useBase}";
    }

    /// <summary>
    /// Returns true if the game ignores the other members, because this configuration is disabled or the built-in one is used.
    /// </summary>
    private static bool IsConfigUnused(JObject config)
    {
        return Is("Disable", true, config["MainConfig"] as JObject ?? config)
            || Is("Disabled", true, config)
            || Is("Active", false, config)
            || Is("IsActive", false, config)
            || Is("Enabled", false, config)
            || Is("DisableCardSales", true, config)
            || Is("UseReplace", false, config)
            || Is("IsDefault", true, config);

        static bool Is(string name, bool value, JObject record) =>
            (bool?)record.GetValue(name, StringComparison.OrdinalIgnoreCase) == value;
    }

    private static IEnumerable<string> FindOmittedMembers(JObject config, JToken defaults, bool mayOmitLists)
    {
        foreach (var member in defaults.OfType<JProperty>())
        {
            var ownValue = config.GetValue(member.Name, StringComparison.OrdinalIgnoreCase);
            var isOmitted = ownValue is null or { Type: JTokenType.Null };
            switch (member.Value)
            {
                case JObject part:
                    // Lists may be omitted here, because the part may be a reward, which contains only what it grants.
                    foreach (var name in FindOmittedMembers(ownValue as JObject ?? [], part, mayOmitLists: true))
                        yield return $"{member.Name}.{name}";
                    break;
                // A configuration without Disable is probably meant to enable the feature.
                case JValue { Value: true } when isOmitted && member.Name is not ("IsDefault" or "Disable"):
                    yield return member.Name;
                    break;
                case JArray { Count: > 0 } when isOmitted && !mayOmitLists:
                    yield return member.Name;
                    break;
            }
        }
    }

    /// <summary>Returns each switch that a list entry omits although it is true in the default entry with the same ID.</summary>
    private static IEnumerable<string> FindOmittedBooleansInLists(JObject config, JToken defaults, bool isListEntry = false)
    {
        foreach (var member in defaults.OfType<JProperty>())
        {
            var ownValue = config.GetValue(member.Name, StringComparison.OrdinalIgnoreCase);
            var isOmitted = ownValue is null or { Type: JTokenType.Null };
            var isTrueByDefault = member.Value is JValue { Value: true };
            var changesOnlyBadgeText = member.Name == "UseOffInsteadOfMore";
            if (isListEntry && isOmitted && isTrueByDefault && !changesOnlyBadgeText)
                yield return member.Name;
            if (ownValue is JObject part && !IsConfigUnused(part))
                foreach (var name in FindOmittedBooleansInLists(part, member.Value, isListEntry))
                    yield return $"{member.Name}.{name}";
            // The rewards of a calendar day are independent of the default rewards for the same day.
            var areEntriesIndependentOfDefaults = member.Name == nameof(CheckInCalendarConfig.DailyRewardDataList);
            if (ownValue is JArray entries && !areEntriesIndependentOfDefaults)
                foreach (var (entryName, entry, defaultEntry) in PairEntriesWithDefaultEntries(entries, member.Value))
                foreach (var name in FindOmittedBooleansInLists(entry, defaultEntry, isListEntry: true))
                    yield return $"{member.Name}[{entryName}].{name}";
        }
    }

    private static IEnumerable<(string Name, JObject Entry, JObject DefaultEntry)> PairEntriesWithDefaultEntries(
        JArray entries,
        JToken defaults
    )
    {
        var idMember = IdMemberNames.FirstOrDefault(name => (defaults.First as JObject)?.ContainsKey(name) == true);
        if (idMember == null)
            yield break;
        foreach (var entry in entries.OfType<JObject>().Where(entry => !IsConfigUnused(entry)))
        {
            var name = $"{entry.GetValue(idMember, StringComparison.OrdinalIgnoreCase)}";
            var defaultEntry = defaults.OfType<JObject>().FirstOrDefault(other => $"{other[idMember]}" == name);
            if (defaultEntry != null)
                yield return (name, entry, defaultEntry);
        }
    }
}
