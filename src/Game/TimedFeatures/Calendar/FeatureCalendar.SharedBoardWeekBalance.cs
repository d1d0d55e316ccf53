/*
 * Rewrites the item set ids inside a config object, in place, so that they belong to one board
 * event. AdaptItemSetIdsToBoardWeek starts a walk by reflection through lists and fields; fields
 * with a listed name get the new prefix, and the others are searched further. Callers that hold
 * the same config object see the changed ids.
 */
using System.Collections;
using System.Reflection;

namespace RibbonRoom;

// All board weeks share one balance config. The last two digits of a set id stand for the purpose of the set, and the digits before them
// for the event.
public static partial class FeatureCalendar
{
    private static readonly string[] ItemSetIdFieldNames = ["SetID", "ItemSet", "ChargeSetID", "SetIDLevel", "PerishedSpawn"];

    /// <summary>
    /// The division drops the last two digits of the index: 12300 gives the prefix 123, which turns
    /// set 10107 into 12307.
    /// </summary>
    public static void AdaptItemSetIdsToBoardWeek(object? config, int boardEventIndex) =>
        ReplaceItemSetPrefixesRecursively(config, boardEventIndex / 100, new(ReferenceEqualityComparer.Instance));

    /// <summary>
    /// Only the part before the first underscore is read as an id, and the rest is kept: with
    /// prefix 123, "10107_3" becomes "12307_3". Text that doesn't begin with such an id comes back
    /// unchanged.
    /// </summary>
    public static string ReplaceItemSetPrefixInText(string value, int prefix)
    {
        var setIdText = value.Split('_')[0];
        if (!int.TryParse(setIdText, out var setID) || !IsBoardEventItemSet(setID))
            return value;
        return ReplaceItemSetPrefix(setID, prefix) + value[setIdText.Length..];
    }

    /// <summary>
    /// Five digits are three of prefix and two of purpose. Ids outside this range keep their value.
    /// </summary>
    private static bool IsBoardEventItemSet(int setID) => setID is >= 10_000 and <= 99_999;

    private static int ReplaceItemSetPrefix(int setID, int prefix) => setID % 100 + prefix * 100;

    private static void ReplaceItemSetPrefixesRecursively(object? config, int prefix, HashSet<object> visited)
    {
        if (config is null or string or Enum || config.GetType().IsPrimitive)
            return;
        // Objects are told apart by reference, not by Equals, so equal but separate records are
        // both adapted, while a cycle of references ends here.
        var isFirstVisit = visited.Add(config);
        if (!isFirstVisit)
            return;
        if (config is IList list)
        {
            foreach (var element in list)
                ReplaceItemSetPrefixesRecursively(element, prefix, visited);
            return;
        }
        foreach (var field in config.GetType().GetFields(BindingFlags.Instance | BindingFlags.Public | BindingFlags.NonPublic))
            ReplaceItemSetPrefixesInField(field, config, prefix, visited);
    }

    private static void ReplaceItemSetPrefixesInField(FieldInfo field, object config, int prefix, HashSet<object> visited)
    {
        var value = field.GetValue(config);

        // The backing field of a property is named <Property>k__BackingField.
        var memberName = field.Name.TrimStart('<').Split('>')[0];
        if (!ItemSetIdFieldNames.Contains(memberName, StringComparer.OrdinalIgnoreCase))
            ReplaceItemSetPrefixesRecursively(value, prefix, visited);
        else if (value is int setID && IsBoardEventItemSet(setID))
            field.SetValue(config, ReplaceItemSetPrefix(setID, prefix));
        else if (value is string text)
            field.SetValue(config, ReplaceItemSetPrefixInText(text, prefix));
    }
}
