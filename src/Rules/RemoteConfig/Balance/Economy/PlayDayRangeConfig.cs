namespace RibbonRoom;

/// <summary>
/// A table row for a range of play days, including the last day. Play days are the days on which the player has played, counted from 1.
/// </summary>
public class PlayDayRangeConfig
{
    public int NthDayIntervalStart;
    public int NthDayIntervalEnd;

    /// <summary>Returns the index of the row that applies to the player today. If no row does, returns the index of the last one.</summary>
    public static int GetRowIndexOfToday(IReadOnlyList<PlayDayRangeConfig> rows)
    {
        if (rows.Count == 0)
            return 0;
        var day = Installation.GetPlayDayCount();
        for (var i = 0; i < rows.Count; i++)
            if (rows[i].NthDayIntervalStart <= day && day <= rows[i].NthDayIntervalEnd)
                return i;
        return rows.Count - 1;
    }
}
