namespace RibbonRoom;

public readonly record struct TaskItemCandidate(
    int SetId,
    int Level,
    float GemPriceIgnoringOwnedItems,
    float GemPriceReducedByOwnedItems,
    int SpawnerSetId,
    List<ItemInfo> OwnedItemsUsedForTask
);

/// <summary>A possible combination of goals for a task, and its total price.</summary>
public class TaskItemCombination(List<TaskItemCandidate> items)
{
    public List<TaskItemCandidate> Items { get; } = items;

    public float GemPriceReducedByOwnedItems { get; } = CalculateGemPriceReducedByOwnedItems(items);

    /// <summary>True if the task requires the same items in any order.</summary>
    public bool HasSameItemsAs(CustomerTask task) =>
        task.SplitIntoSingleItemGoals()
            .Select(goal => (goal.ItemSet, goal.ItemLevel))
            .Order()
            .SequenceEqual(Items.Select(item => (item.SetId, item.Level)).Order());

    public override string ToString() => string.Join(", ", Items.Select(item => $"{item.SetId}_{item.Level}"));

    // If several items come from the same spawner, only the most expensive item set counts, because the taps for its items also produce the
    // items of the other sets.
    private static float CalculateGemPriceReducedByOwnedItems(List<TaskItemCandidate> items) =>
        items.GroupBy(item => item.SpawnerSetId).Sum(CalculatePriceOfItemsFromSpawner);

    private static float CalculatePriceOfItemsFromSpawner(IGrouping<int, TaskItemCandidate> itemsOfSpawner)
    {
        bool isSpawnerKnown = itemsOfSpawner.Key != 0;
        if (!isSpawnerKnown)
            return itemsOfSpawner.Sum(item => item.GemPriceReducedByOwnedItems);
        return itemsOfSpawner.GroupBy(item => item.SetId).Max(itemsOfSet => itemsOfSet.Sum(item => item.GemPriceReducedByOwnedItems));
    }
}
