namespace RibbonRoom;

/// <summary>A row of a table that applies to a span of play days, both ends included.</summary>
public class PlayDayInterval
{
    public int NthDayIntervalStart;
    public int NthDayIntervalEnd;

    /// <summary>The first row that holds the player's play day, else the last one.</summary>
    public static int FindIndexOfToday(IReadOnlyList<PlayDayInterval> rows)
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
