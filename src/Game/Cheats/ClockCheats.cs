/*
 * Lets testers shift the game clock and the server clock separately and change the game speed.
 * Each shift exists twice: in the key-value store, which survives a restart, and in DateUtils,
 * which applies it. ShiftClock writes both, LoadClockOffsets copies the stored values back at
 * startup, and DescribeClockOffset reads only the store.
 */
namespace RibbonRoom;

/// <summary>Shifts the game's clocks. The shift is kept after a restart.</summary>
public static class ClockCheats
{
    /// <summary>
    /// Saved shifts are found by these keys, so renaming one loses the shift stored under it.
    /// </summary>
    internal const string TesterClockOffsetKey = "zq_local_date_offset",
        TesterServerTimeOffsetKey = "zq_remote_date_offset";

    [Cheat("Shifts the clock of the game or the server by this number of seconds; replaces an earlier shift")]
    public static void ShiftClock(bool server, int seconds)
    {
        // The value is stored, not added: 60 followed by 30 gives a shift of 30 seconds.
        KeyValueStoreWriter.SaveInt(server ? TesterServerTimeOffsetKey : TesterClockOffsetKey, seconds);
        if (server)
            DateUtils.TesterServerTimeOffsetSeconds = seconds;
        else
            DateUtils.TesterClockOffsetSeconds = seconds;
    }

    /// <summary>
    /// Negative values become 0.
    /// </summary>
    [Cheat("Sets the speed of the game; 0 stops it")]
    public static void SetSpeed(float scale) => Time.TimeScale = Math.Max(0, scale);

    /// <summary>
    /// Restores the saved shifts of the clocks. Must run before any code reads the clock. Without tester rights, the shifts are ignored.
    /// </summary>
    internal static void LoadClockOffsets()
    {
        var clockOffset = KeyValueStore.GetInt(TesterClockOffsetKey);
        var serverTimeOffset = KeyValueStore.GetInt(TesterServerTimeOffsetKey);
        // Without a shift there is nothing to restore, so the installation save need not be
        // loaded.
        if (clockOffset == 0 && serverTimeOffset == 0)
            return;
        var isTester =
            Installation.IsTesterInDeveloperMode || StoredSaves.LoadSave<InstallationSave>(SaveKeys.Analytics) is { IsTester: true };
        if (!isTester)
            return;
        DateUtils.TesterClockOffsetSeconds = clockOffset;
        DateUtils.TesterServerTimeOffsetSeconds = serverTimeOffset;
    }

    internal static string DescribeClockOffset(string offsetKey)
    {
        var seconds = KeyValueStore.GetInt(offsetKey);
        var length = TimeFormatter.GetDurationTextWithSpaces(Math.Abs(seconds)).Trim();
        // Zero counts as "after", and a blank duration is shown as 0, which gives "after 0".
        return (seconds < 0 ? "before " : "after ") + (length == "" ? "0" : length);
    }
}
