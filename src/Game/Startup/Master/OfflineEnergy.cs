namespace RibbonRoom;

/// <summary>The energy that became due while the player was away, and the time at which the next unit is due.</summary>
public readonly record struct OfflineEnergy(int RefilledEnergy, long NextEnergyDueAt)
{
    /// <summary>
    /// Counts one unit for a due time in the past, and one more for each full interval since then. The next due time is a whole number of
    /// intervals after the first.
    /// </summary>
    public static OfflineEnergy Calculate(long now, long dueAt, long intervalMs, int missingEnergy)
    {
        if (now < dueAt)
            return new(0, dueAt);
        var furtherIntervals = intervalMs == 0 ? 0 : (now - dueAt) / intervalMs;
        var dueUnits = 1 + furtherIntervals;
        var nextDueAt = dueAt + dueUnits * intervalMs;
        var amount = now == dueAt ? 0 : (int)Math.Min(dueUnits, Math.Max(0, missingEnergy));
        return new(amount, nextDueAt);
    }
}
