using System.Collections;
using System.Reflection;

namespace RibbonRoom;

// One balance serves every board week: the last two digits of a set id say what the set is for, the others whose it is.
public static partial class FeatureCalendarResolver
{
    private static readonly string[] SetIDFieldNames = ["SetID", "ItemSet", "ChargeSetID", "SetIDLevel", "PerishedSpawn"];

    public static void RemapBoardEventSetIDs(object? config, int targetIndex) =>
        RemapSetIDsRecursive(config, targetIndex / 100, new(ReferenceEqualityComparer.Instance));

    public static string RemapSetIDString(string value, int prefix)
    {
        var head = value.Split('_')[0];
        return int.TryParse(head, out var setID) && IsEventSetId(setID) ? RemapSetID(setID, prefix) + value[head.Length..] : value;
    }

    private static bool IsEventSetId(int setID) => setID is >= 10_000 and <= 99_999;

    private static int RemapSetID(int setID, int prefix) => setID % 100 + prefix * 100;

    private static void RemapSetIDsRecursive(object? record, int prefix, HashSet<object> visited)
    {
        if (record is null or string or Enum || record.GetType().IsPrimitive || !visited.Add(record))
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
            // The field behind a property bears the property's name in angle brackets.
            var name = field.Name.TrimStart('<').Split('>')[0];
            if (!SetIDFieldNames.Contains(name, StringComparer.OrdinalIgnoreCase))
                RemapSetIDsRecursive(value, prefix, visited);
            else if (value is int setID && IsEventSetId(setID))
                field.SetValue(record, RemapSetID(setID, prefix));
            else if (value is string text)
                field.SetValue(record, RemapSetIDString(text, prefix));
        }
    }
}
