namespace RibbonRoom;

/// <summary>
/// Decides at random how many event items the player gets for spent energy. A table contains the amounts of energy at which an item can
/// drop. After each drop, the energy is counted from 0 again.
/// </summary>
public static class RandomEventItemDrops
{
    /// <summary>
    /// Returns the number of items that drop. Goes through the spent energy one unit at a time, and decides at random whether an item drops
    /// at each amount that is in the table.
    /// </summary>
    public static int RollDropCount(this IReadOnlyCollection<EventItemDropChance> dropChances, int spentEnergy, ref int energySinceLastDrop)
    {
        if (dropChances.Count == 0)
            return 0;
        // Nothing can drop before the amount in the first row, even if a later row has a lower amount.
        var minEnergySetByFirstRow = dropChances.First().EnergyConsumeAmount;
        if (energySinceLastDrop + spentEnergy < minEnergySetByFirstRow)
        {
            energySinceLastDrop += spentEnergy;
            return 0;
        }
        var dropCount = 0;
        var highestEnergyInTable = dropChances.Max(row => row.EnergyConsumeAmount);
        for (var i = 0; i < spentEnergy; i++)
        {
            energySinceLastDrop++;
            var hasDropped = TryRollDrop(dropChances, energySinceLastDrop);
            if (hasDropped)
                dropCount++;
            // Nothing can drop after the highest amount in the table, so the energy is counted from 0 again.
            if (hasDropped || energySinceLastDrop >= highestEnergyInTable)
                energySinceLastDrop = 0;
        }
        return dropCount;
    }

    private static bool TryRollDrop(IReadOnlyCollection<EventItemDropChance> dropChances, int energySinceLastDrop)
    {
        var chance = dropChances.FirstOrDefault(row => row.EnergyConsumeAmount == energySinceLastDrop);
        return chance != null && Math.Max(float.Epsilon, Rng.NextFloat) <= chance.Probability;
    }
}
