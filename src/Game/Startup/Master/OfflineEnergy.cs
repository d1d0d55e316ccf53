namespace RibbonRoom;

/// <summary>The energy that fell due while the player was away, and when the next unit is due.</summary>
public readonly record struct OfflineEnergy(int Amount, long NextDueAt)
{
    /// <summary>A due time in the past is one unit and each whole step after it one more. Due times stay on their grid.</summary>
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
