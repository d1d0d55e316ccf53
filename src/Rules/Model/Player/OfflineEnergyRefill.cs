namespace RibbonRoom;

public readonly record struct OfflineEnergyRefill(int RefilledEnergy, long NextEnergyDueAtMs)
{
    /// <summary>
    /// Calculates how much energy is refilled: one unit at the due time, and one more after each full interval. The new due time is the end
    /// of the current interval.
    /// </summary>
    public static OfflineEnergyRefill Calculate(long now, long nextEnergyDueAt, long intervalMs, int missingEnergy)
    {
        if (now < nextEnergyDueAt)
            return new(0, nextEnergyDueAt);
        var furtherIntervals = intervalMs == 0 ? 0 : (now - nextEnergyDueAt) / intervalMs;
        var dueUnits = 1 + furtherIntervals;
        var nextDueAt = nextEnergyDueAt + dueUnits * intervalMs;
        var amount = now == nextEnergyDueAt ? 0 : (int)Math.Min(dueUnits, Math.Max(0, missingEnergy));
        return new(amount, nextDueAt);
    }
}
