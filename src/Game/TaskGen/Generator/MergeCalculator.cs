namespace RibbonRoom;

/// <summary>Knows the price in gems of an item for a player who holds nothing.</summary>
public interface IItemPriceProvider
{
    float GetFullGemPrice(int setId, int level);
}

/// <summary>The arithmetic of merging: an item is worth two of the level below.</summary>
public static class MergeCalculator
{
    /// <summary>How many items of level 1 merge into one of this level.</summary>
    public static long GetLevelOneItemCount(int level) => level < 1 ? 0 : 1L << (level - 1);

    /// <summary>What one spawn brings of a set on average, counted in items of level 1.</summary>
    public static float CalculateLevelOneItemsPerTap(List<SpawnedItem>? spawnedItems, int targetSetId) =>
        spawnedItems
            ?.Where(entry =>
                entry is { itemData: not null, Probability: > 0 } && entry.ToItemInfo().GetActiveItemInfo().SetID == targetSetId
            )
            .Sum(entry => entry.Probability * GetLevelOneItemCount(entry.itemData.Level))
        ?? 0;

    public static float CalculateTapsForItem(float levelOneItemsPerTap, int targetLevel) =>
        CalculateTapsForAmount(GetLevelOneItemCount(targetLevel), levelOneItemsPerTap);

    public static float CalculateTapsForAmount(float levelOneItemCount, float levelOneItemsPerTap) =>
        levelOneItemsPerTap <= 0 ? float.MaxValue : levelOneItemCount / levelOneItemsPerTap;
}
