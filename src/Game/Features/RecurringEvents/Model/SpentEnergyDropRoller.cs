namespace RibbonRoom;

/// <summary>
/// Random drops for spent energy. A table defines at which amounts of energy something can drop. After each drop, the energy is counted
/// from 0 again.
/// </summary>
public static class SpentEnergyDropRoller
{
    /// <summary>
    /// Goes through the spent energy one unit at a time, and decides at random whether something drops at each amount that is in the table.
    /// </summary>
    /// <param name="energySinceLastDrop">The energy spent since the last drop.</param>
    public static int RollDropCount(
        this IReadOnlyCollection<SpentEnergyDropChance> dropChances,
        int spentEnergy,
        ref int energySinceLastDrop
    )
    {
        if (dropChances.Count == 0)
            return 0;
        // Nothing can drop before the amount in the first row, even if a later row has a lower amount.
        var isTooEarlyForDrop = energySinceLastDrop + spentEnergy < dropChances.First().EnergyConsumeAmount;
        if (isTooEarlyForDrop)
        {
            energySinceLastDrop += spentEnergy;
            return 0;
        }
        var dropCount = 0;
        var energyOfLastRoll = dropChances.Max(row => row.EnergyConsumeAmount);
        for (var i = 0; i < spentEnergy; i++)
        {
            energySinceLastDrop++;
            var hasDropped = TryRollDrop(dropChances, energySinceLastDrop);
            if (hasDropped)
                dropCount++;
            // After the last row nothing more could drop, so the count starts again.
            if (hasDropped || energySinceLastDrop >= energyOfLastRoll)
                energySinceLastDrop = 0;
        }
        return dropCount;
    }

    private static bool TryRollDrop(IReadOnlyCollection<SpentEnergyDropChance> dropChances, int energySinceLastDrop)
    {
        var chance = dropChances.FirstOrDefault(row => row.EnergyConsumeAmount == energySinceLastDrop);
        return chance != null && Math.Max(float.Epsilon, Rng.NextFloat) <= chance.Probability;
    }
}
