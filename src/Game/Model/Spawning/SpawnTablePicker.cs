namespace RibbonRoom;

/// <summary>The ways of choosing an item from a table.</summary>
public static class SpawnTablePicker
{
    /// <summary>In single precision, the sum of all probabilities may differ from 1 by this much.</summary>
    public const float ProbabilityTolerance = 1e-4f;

    /// <summary>Picks a random item. If the probabilities add up to less than 1, the result may be null.</summary>
    public static SpawnableItem? PickRandomItem(List<SpawnableItem> table) => FindItemAtRoll(table, Rng.NextFloat);

    /// <summary>Returns the first entry at which the sum of probabilities reaches <paramref name="roll"/>.</summary>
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
    /// Returns the entry that is followed by <paramref name="remainingCount"/> others, or the last one if there is no such entry.
    /// </summary>
    public static T? GetEntryByRemainingCount<T>(List<T> table, int remainingCount)
        where T : class => remainingCount >= 0 && remainingCount < table.Count ? table[^(remainingCount + 1)] : table.LastOrDefault();
}
