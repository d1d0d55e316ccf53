namespace RibbonRoom;

/// <summary>Restocks the shelves of the shop at the end of each period. Changing the system clock doesn't restock a shelf.</summary>
public static class ShelfRestocker
{
    private const int MaxSavedStockPeriods = 7;

    /// <summary>
    /// Returns the shelf's stock for the current period. If there is none, creates it with the given end time. If a saved period has the
    /// same end time, its remaining stock is used.
    /// </summary>
    /// <returns>The period, and true if it is new.</returns>
    public static (ShelfStockPeriod Stock, bool IsNew) GetOrStartCurrentStockPeriod(
        Dictionary<DateTime, ShelfStockPeriod> periods,
        long endTimeMs
    )
    {
        var periodInProgress = periods.Values.FirstOrDefault(period => period.IsInProgress());
        return periodInProgress != null ? (periodInProgress, false) : GetOrStartStockPeriod(periods, endTimeMs);
    }

    private static (ShelfStockPeriod Stock, bool IsNew) GetOrStartStockPeriod(
        Dictionary<DateTime, ShelfStockPeriod> periods,
        long endTimeMs
    )
    {
        var finish = DateTime.UnixEpoch.AddMilliseconds(endTimeMs);
        bool isNew = periods.TryAdd(finish, new() { FinishDateTime = finish });
        var period = periods[finish];
        period.StartUnix = DateUtils.GetCurrentUnixMilliseconds();
        RemoveOldStockPeriods(periods, finish);
        return (period, isNew);
    }

    /// <summary>Keeps a few recent periods, because the shelf returns to one of them when a wrong system clock is corrected.</summary>
    public static void RemoveOldStockPeriods<TTime, T>(Dictionary<TTime, T> periods, TTime current)
        where TTime : notnull
    {
        var otherPeriods = periods.Keys.Where(finish => !finish.Equals(current));
        var oldPeriods = otherPeriods.OrderDescending().Skip(MaxSavedStockPeriods).ToList();
        foreach (var finish in oldPeriods)
            periods.Remove(finish);
    }

    /// <summary>
    /// Returns the start of the first stock period after <paramref name="nowMs"/>. The periods start at the same times for all players.
    /// </summary>
    public static long GetNextStockPeriodStart(long firstPeriodStart, long periodMs, long nowMs)
    {
        if (periodMs <= 0)
            periodMs = DateUtils.MsPerDay;
        long elapsedInPeriod = ((nowMs - firstPeriodStart) % periodMs + periodMs) % periodMs;
        return nowMs + periodMs - elapsedInPeriod;
    }
}
