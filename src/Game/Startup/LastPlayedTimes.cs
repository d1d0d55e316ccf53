/*
 * Reads the stored times of the last play and the length of the previous session, which are kept
 * as text under the keys below. A missing game time falls back to the main board's time, and a
 * missing board time to now, which makes the absence zero.
 */
using System.Globalization;

namespace RibbonRoom;

/// <summary>At the next start, the game calculates from these times how long the player was away.</summary>
public static class LastPlayedTimes
{
    public const string LastKnownGameTimeKey = "last_known_time_game";
    public const string LastKnownBoardTimeKey = "last_known_time";
    public const string LastSessionDurationKey = "last_game_session_duration";
    private const string MainBoardLabel = "BoardController";

    public static long GetLastKnownGameTime() =>
        ReadTime(LastKnownGameTimeKey, nameof(GetLastKnownGameTime)) ?? GetLastKnownBoardTime(MainBoardLabel);

    public static long GetLastKnownBoardTime(string boardLabel) =>
        ReadTime(GetLastPlayedKeyOfBoard(boardLabel), nameof(GetLastKnownBoardTime)) ?? DateUtils.GetCurrentUnixMilliseconds();

    /// <summary>
    /// The main board's key has no prefix; a board labelled "Cafe" would get
    /// "Cafe_last_known_time".
    /// </summary>
    public static string GetLastPlayedKeyOfBoard(string boardLabel) =>
        boardLabel == MainBoardLabel ? LastKnownBoardTimeKey : $"{boardLabel}_{LastKnownBoardTimeKey}";

    public static long GetPreviousSessionDuration() => ReadDuration(LastSessionDurationKey);

    private static long? ReadTime(string key, string callerName)
    {
        var text = Store.GetString(key);
        if (string.IsNullOrWhiteSpace(text))
            return null;
        if (long.TryParse(text, CultureInfo.InvariantCulture, out var time))
            return time;
        LogManager.LogWarningAlways($"{callerName} exception: \"{text}\" is not a time");
        // Unreadable text yields now instead of null, so the callers' fallbacks apply only to
        // missing values.
        return DateUtils.GetCurrentUnixMilliseconds();
    }

    /// <summary>
    /// Missing or unreadable text counts as a duration of 0.
    /// </summary>
    private static long ReadDuration(string key) =>
        long.TryParse(Store.GetString(key), CultureInfo.InvariantCulture, out var duration) ? duration : 0;
}
