namespace RibbonRoom;

/// <summary>Calculates how many taps on a spawner an item costs.</summary>
public static class MergeCostCalculator
{
    /// <summary>
    /// Returns how many items of a set one tap on the spawner produces on average. An item of a higher level counts as the number of level
    /// 1 items that merge into it.
    /// </summary>
    public static float CalculateLevelOneItemsPerTap(List<SpawnableItem>? spawnedItems, int targetSetId) =>
        spawnedItems
            ?.Where(entry =>
                entry is { Item: not null, Probability: > 0 } && entry.ToItemInfo().GetItemInCurrentChainVersion().SetID == targetSetId
            )
            .Sum(entry => entry.Probability * MergeRules.CountLevelOneItems(entry.Item.Level))
        ?? 0;

    public static float CalculateTapsForItem(float levelOneItemsPerTap, int targetLevel) =>
        CalculateTapsForLevelOneItems(MergeRules.CountLevelOneItems(targetLevel), levelOneItemsPerTap);

    public static float CalculateTapsForLevelOneItems(float levelOneItemCount, float levelOneItemsPerTap) =>
        levelOneItemsPerTap <= 0 ? float.MaxValue : levelOneItemCount / levelOneItemsPerTap;
}
