namespace RibbonRoom;

public readonly record struct OfflineEnergyRefill(int RefilledEnergy, long NextEnergyDueAtMs)
{
    /// <summary>One unit is refilled at the due time, and one more after each full interval.</summary>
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
