/*
 * Splits item keys at the underscore and joins them again.
 */
namespace RibbonRoom;

/// <summary>Reads and writes the item key ("12_3") of saved data, configuration and analytics.</summary>
public static class StringUtils
{
    /// <summary>
    /// Exactly two parts are required: "12" and "1_2_3" give null, but "12_x" gives (12, 0).
    /// </summary>
    public static (int SetID, int Level)? ParseSetIDAndLevel(string? src) =>
        src?.Split('_') is [var set, var level] ? (NumberOrZero(set), NumberOrZero(level)) : null;

    /// <summary>
    /// A key without two parts gives the default ItemInfo.
    /// </summary>
    public static ItemInfo ParseSetIDAndLevelItemInfo(string? src) =>
        ParseSetIDAndLevel(src) is var (setID, level) ? new ItemInfo(setID, level) : default;

    public static string ParseItemInfoSetIDAndLevel(int setID, int level) => $"{setID}_{level}";

    private static int NumberOrZero(string text) => int.TryParse(text, out int number) ? number : 0;
}
