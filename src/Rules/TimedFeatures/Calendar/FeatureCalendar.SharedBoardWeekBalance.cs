/*
 * Adapts the shared balance config to one board week by rewriting the item set ids in it.
 * ReplaceItemSetIdsForBoardWeek walks the object graph by reflection and changes the objects in
 * place, so other holders of the same objects see the new ids too. Only fields with a listed name
 * are rewritten, either as a number or as text that begins with one.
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
    /// The id without its last two digits is the new prefix. The visited set compares references,
    /// so that circular references end the walk and equal but separate objects are both processed.
    /// </summary>
    public static void ReplaceItemSetIdsForBoardWeek(object? config, int boardWeekId) =>
        ReplaceItemSetIdPrefixesRecursively(config, boardWeekId / 100, new(ReferenceEqualityComparer.Instance));

    public static string ReplaceItemSetIdPrefixInConfigText(string value, int prefix)
    {
        var setIdText = value.Split('_')[0];
        if (!int.TryParse(setIdText, out var setID) || !IsBoardWeekItemSet(setID))
            return value;
        // Only the leading number changes: with prefix 105, "10001_5" becomes "10501_5".
        return ReplaceItemSetIdPrefix(setID, prefix) + value[setIdText.Length..];
    }

    private static bool IsBoardWeekItemSet(int itemSetId) => itemSetId is >= 10_000 and <= 99_999;

    /// <summary>
    /// Set 10001 with prefix 105 gives 1 + 10500 = 10501.
    /// </summary>
    private static int ReplaceItemSetIdPrefix(int itemSetId, int prefix) => itemSetId % 100 + prefix * 100;

    private static void ReplaceItemSetIdPrefixesRecursively(object? config, int prefix, HashSet<object> visited)
    {
        if (config is null or string or Enum || config.GetType().IsPrimitive)
            return;
        var isFirstVisit = visited.Add(config);
        if (!isFirstVisit)
            return;
        // Lists are walked by element, so that the internal fields of the collection are not
        // touched.
        if (config is IList list)
        {
            foreach (var element in list)
                ReplaceItemSetIdPrefixesRecursively(element, prefix, visited);
            return;
        }
        foreach (var field in config.GetType().GetFields(BindingFlags.Instance | BindingFlags.Public | BindingFlags.NonPublic))
            ReplaceItemSetIdPrefixesInField(field, config, prefix, visited);
    }

    private static void ReplaceItemSetIdPrefixesInField(FieldInfo field, object config, int prefix, HashSet<object> visited)
    {
        var value = field.GetValue(config);
        // The name is checked before the value, because an unrelated number can also have five
        // digits.
        if (!ItemSetIdFieldNames.Contains(GetFieldOrPropertyName(field), StringComparer.OrdinalIgnoreCase))
            ReplaceItemSetIdPrefixesRecursively(value, prefix, visited);
        else if (value is int setID && IsBoardWeekItemSet(setID))
            field.SetValue(config, ReplaceItemSetIdPrefix(setID, prefix));
        else if (value is string text)
            field.SetValue(config, ReplaceItemSetIdPrefixInConfigText(text, prefix));
    }

    // The backing field of a property is named <Property>k__BackingField.
    private static string GetFieldOrPropertyName(FieldInfo field) => field.Name.TrimStart('<').Split('>')[0];
}
