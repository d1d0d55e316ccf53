namespace RibbonRoom;

/// <summary>Energy that drops something now and then: at the exact counts of a table it may, and then the count begins anew.</summary>
public static class EnergyDrops
{
    /// <summary>Counts spent energy, unit by unit.</summary>
    /// <param name="energySinceLastDrop">The energy since the last drop.</param>
    /// <returns>How many things dropped.</returns>
    public static int RollDrops(this IReadOnlyCollection<EnergyDropChance> table, int energy, ref int energySinceLastDrop)
    {
        if (table.Count == 0)
            return 0;
        // What the first row asks for is the least, whatever the others say.
        if (energySinceLastDrop + energy < table.First().EnergyConsumeAmount)
        {
            energySinceLastDrop += energy;
            return 0;
        }
        var dropCount = 0;
        var highestAmount = table.Max(row => row.EnergyConsumeAmount);
        for (var i = 0; i < energy; i++)
        {
            energySinceLastDrop++;
            var hasDropped = RollDrop(table, energySinceLastDrop);
            if (hasDropped)
                dropCount++;
            // Past the last row none could ever drop.
            if (hasDropped || energySinceLastDrop >= highestAmount)
                energySinceLastDrop = 0;
        }
        return dropCount;
    }

    private static bool RollDrop(IReadOnlyCollection<EnergyDropChance> table, int energySinceLastDrop)
    {
        var chance = table.FirstOrDefault(row => row.EnergyConsumeAmount == energySinceLastDrop);
        return chance != null && Math.Max(float.Epsilon, Rng.NextFloat) <= chance.Probability;
    }
}
