using System.Collections;
using System.Reflection;

namespace RibbonRoom;

// Adapts the set ids in the balance config to an event, so that all board weeks can share one config. The last two digits of a set id name
// the purpose of the set, and the digits before them name the event.
public static partial class FeatureCalendarResolver
{
    private static readonly string[] ItemSetIdFieldNames = ["SetID", "ItemSet", "ChargeSetID", "SetIDLevel", "PerishedSpawn"];

    public static void RemapBoardEventSetIDs(object? config, int targetIndex) =>
        RemapSetIDsRecursive(config, targetIndex / 100, new(ReferenceEqualityComparer.Instance));

    public static string RemapSetIDString(string value, int prefix)
    {
        var setIdText = value.Split('_')[0];
        if (!int.TryParse(setIdText, out var setID) || !IsEventSetId(setID))
            return value;
        return RemapSetID(setID, prefix) + value[setIdText.Length..];
    }

    private static bool IsEventSetId(int setID) => setID is >= 10_000 and <= 99_999;

    private static int RemapSetID(int setID, int prefix) => setID % 100 + prefix * 100;

    private static void RemapSetIDsRecursive(object? record, int prefix, HashSet<object> visited)
    {
        if (record is null or string or Enum || record.GetType().IsPrimitive)
            return;
        var isFirstVisit = visited.Add(record);
        if (!isFirstVisit)
            return;
        if (record is IList list)
        {
            foreach (var element in list)
                RemapSetIDsRecursive(element, prefix, visited);
            return;
        }
        foreach (var field in record.GetType().GetFields(BindingFlags.Instance | BindingFlags.Public | BindingFlags.NonPublic))
        {
            var value = field.GetValue(record);

            // The backing field of a property is named <Property>k__BackingField.
            var memberName = field.Name.TrimStart('<').Split('>')[0];
            if (!ItemSetIdFieldNames.Contains(memberName, StringComparer.OrdinalIgnoreCase))
                RemapSetIDsRecursive(value, prefix, visited);
            else if (value is int setID && IsEventSetId(setID))
                field.SetValue(record, RemapSetID(setID, prefix));
            else if (value is string text)
                field.SetValue(record, RemapSetIDString(text, prefix));
        }
    }
}
