namespace RibbonRoom;

public readonly record struct OfflineEnergyRefill(int RefilledEnergy, long NextEnergyDueAt)
{
    /// <summary>
    /// One unit is refilled at the due time, and one more after each full interval. The new due time is the end of the current interval.
    /// </summary>
    public static OfflineEnergyRefill Calculate(long now, long dueAt, long intervalMs, int missingEnergy)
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
