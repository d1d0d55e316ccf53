namespace RibbonRoom;

/// <summary>The energy that became due while the player was away, and the time at which the next unit is due.</summary>
public readonly record struct OfflineEnergy(int Amount, long NextDueAt)
{
    /// <summary>
    /// Counts one unit for a due time in the past, and one more for each full interval since then. The next due time is a whole number of
    /// intervals after the first.
    /// </summary>
    public static OfflineEnergy Calculate(long now, long dueAt, long step, int room)
    {
        if (now < dueAt)
            return new(0, dueAt);
        var furtherSteps = step == 0 ? 0 : (now - dueAt) / step;
        var dueUnits = 1 + furtherSteps;
        var nextDueAt = dueAt + dueUnits * step;
        var amount = now == dueAt ? 0 : (int)Math.Min(dueUnits, Math.Max(0, room));
        return new(amount, nextDueAt);
    }
}
