namespace RibbonRoom;

/// <summary>The ways of choosing from a table of outputs.</summary>
public static class SpawnTable
{
    /// <summary>Shares that make a whole may miss 1 by this much in single precision.</summary>
    public const float ProbabilityTolerance = 1e-4f;

    /// <summary>By chance. A table whose shares make less than a whole may give nothing.</summary>
    public static SpawnedItem? PickRandom(List<SpawnedItem> table) => FindItemAtRoll(table, Rng.NextFloat);

    /// <summary>The first entry at which the shares add up to <paramref name="roll"/>.</summary>
    public static SpawnedItem? FindItemAtRoll(List<SpawnedItem> table, float roll)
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

    /// <summary>The entry that has <paramref name="remainingCount"/> more behind it; the last one if there is no such entry.</summary>
    public static T? GetEntryByRemainingCount<T>(List<T> table, int remainingCount)
        where T : class => remainingCount >= 0 && remainingCount < table.Count ? table[^(remainingCount + 1)] : table.LastOrDefault();
}
