namespace RibbonRoom;

/// <summary>Different ways to pick an item from a table of spawned items.</summary>
public static class RandomSpawnedItemPicker
{
    /// <summary>The allowed rounding error of the sum of a table's probabilities, which should be 1.</summary>
    public const float ProbabilityTolerance = 1e-4f;

    /// <summary>Picks a random item. If the probabilities add up to less than 1, the result may be null.</summary>
    public static SpawnableItem? PickRandomItem(List<SpawnableItem> table) => FindItemAtRoll(table, Rng.NextFloat);

    /// <summary>
    /// Returns the item for a random number between 0 and 1. This is the first entry at which the sum of probabilities reaches
    /// <paramref name="roll"/>.
    /// </summary>
    public static SpawnableItem? FindItemAtRoll(List<SpawnableItem> table, float roll)
    {
        float sum = 0;
        foreach (var entry in table)
        {
            sum += entry.Probability;
            if (roll <= sum)
                return entry;
        }
        return roll <= sum + ProbabilityTolerance ? table.FindLast(entry => entry.Probability > 0) : null;
    }

    /// <summary>
    /// Returns the entry after which <paramref name="indexFromEnd"/> others follow in the table, or the last one if the table is too
    /// short.
    /// </summary>
    public static T? GetEntryFromEnd<T>(List<T> table, int indexFromEnd)
        where T : class => indexFromEnd >= 0 && indexFromEnd < table.Count ? table[^(indexFromEnd + 1)] : table.LastOrDefault();
}
