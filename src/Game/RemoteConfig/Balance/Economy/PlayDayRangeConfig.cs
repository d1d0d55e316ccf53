namespace RibbonRoom;

/// <summary>A table row for a range of play days. The first and the last day are included.</summary>
public class PlayDayRangeConfig
{
    public int NthDayIntervalStart;
    public int NthDayIntervalEnd;

    /// <summary>Returns the index of the first row for the player's current play day, or the last index if there is no such row.</summary>
    public static int GetRowIndexOfToday(IReadOnlyList<PlayDayRangeConfig> rows)
    {
        if (rows.Count == 0)
            return 0;
        var day = ConfigClient.GetPlayDayCount();
        for (var i = 0; i < rows.Count; i++)
            if (rows[i].NthDayIntervalStart <= day && day <= rows[i].NthDayIntervalEnd)
                return i;
        return rows.Count - 1;
    }
}
