/*
 * Reads times that KeyValueStore holds as text and replaces missing or unreadable ones with usable
 * numbers. The game's time falls back to the main board's time, and a board's time falls back to
 * the present, so without stored times the player counts as not having been away. InstallationSave
 * takes the previous session's duration from here for its averages.
 */
using System.Globalization;

namespace RibbonRoom;

/// <summary>
/// The times at which the player last played. At the next start, the game calculates from them how long the player was away.
/// </summary>
public static class LastSessionTimes
{
    public const string LastKnownGameTimeKey = "last_known_time_game";
    public const string LastKnownMainBoardTimeKey = "last_known_time";
    public const string LastSessionDurationKey = "last_game_session_duration";
    private const string MainBoardLabel = "BoardController";

    public static long GetLastKnownGameTime() =>
        ReadTime(LastKnownGameTimeKey, nameof(GetLastKnownGameTime)) ?? GetLastKnownBoardTime(MainBoardLabel);

    public static long GetLastKnownBoardTime(string boardLabel) =>
        ReadTime(GetLastKnownBoardTimeKey(boardLabel), nameof(GetLastKnownBoardTime)) ?? DateUtils.GetCurrentUnixMilliseconds();

    /// <summary>
    /// The main board uses the key without a prefix, while a label such as "Event" gives
    /// "Event_last_known_time".
    /// </summary>
    public static string GetLastKnownBoardTimeKey(string boardLabel) =>
        boardLabel == MainBoardLabel ? LastKnownMainBoardTimeKey : $"{boardLabel}_{LastKnownMainBoardTimeKey}";

    public static long GetPreviousSessionDurationMs() => ReadDurationMs(LastSessionDurationKey);

    /// <summary>
    /// Null means that nothing is stored and lets the caller choose its fallback. Unreadable text
    /// gives the present time instead, so GetLastKnownGameTime does not go on to the board's time
    /// in that case.
    /// </summary>
    private static long? ReadTime(string key, string callerName)
    {
        var text = KeyValueStore.GetString(key);
        if (string.IsNullOrWhiteSpace(text))
            return null;
        if (long.TryParse(text, CultureInfo.InvariantCulture, out var time))
            return time;
        LogManager.LogWarningAlways($"{callerName} exception: \"{text}\" is not a time");
        return DateUtils.GetCurrentUnixMilliseconds();
    }

    /// <summary>
    /// Missing or unreadable text counts as a duration of 0.
    /// </summary>
    private static long ReadDurationMs(string key) =>
        long.TryParse(KeyValueStore.GetString(key), CultureInfo.InvariantCulture, out var duration) ? duration : 0;
}
