namespace RibbonRoom;

/// <summary>Converts between items and their text keys, such as "12_3" for set 12 and level 3.</summary>
public static class ItemKeyConverter
{
    public static (int SetID, int Level)? ParseSetIDAndLevel(string? itemKey) =>
        itemKey?.Split('_') is [var set, var level] ? (ParseNumberOrZero(set), ParseNumberOrZero(level)) : null;

    public static ItemInfo ParseItemInfo(string? itemKey) =>
        ParseSetIDAndLevel(itemKey) is var (setID, level) ? new ItemInfo(setID, level) : default;

    public static string CreateItemKey(int itemSetId, int level) => $"{itemSetId}_{level}";

    private static int ParseNumberOrZero(string text) => int.TryParse(text, out int number) ? number : 0;
}
