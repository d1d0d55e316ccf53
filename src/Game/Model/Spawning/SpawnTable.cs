namespace RibbonRoom;

/// <summary>The ways of choosing from a table of outputs.</summary>
public static class SpawnTable
{
    /// <summary>Shares that make a whole may miss 1 by this much in single precision.</summary>
    public const float Rounding = 1e-4f;

    /// <summary>By chance. A table whose shares make less than a whole may give nothing.</summary>
    public static SpawnedItem? Draw(List<SpawnedItem> table) => At(table, Rng.Value);

    /// <summary>The first entry at which the shares add up to <paramref name="roll"/>.</summary>
    public static SpawnedItem? At(List<SpawnedItem> table, float roll)
    {
        float sum = 0;
        foreach (var entry in table)
        {
            sum += entry.Probability;
            if (roll <= sum)
                return entry;
        }
        return roll <= sum + Rounding ? table.FindLast(entry => entry.Probability > 0) : null;
    }

    /// <summary>The entry that has <paramref name="left"/> more behind it; the last one if there is no such entry.</summary>
    public static T? InOrder<T>(List<T> table, int left)
        where T : class => left >= 0 && left < table.Count ? table[^(left + 1)] : table.LastOrDefault();
}
