namespace RibbonRoom;

/// <summary>One item that a task might ask for, its prices, and the held items that made it cheaper.</summary>
public readonly record struct TaskItemCandidate(
    int SetId,
    int Level,
    float FullGemPrice,
    float RemainingGemPrice,
    int SpawnerSetId,
    List<ItemInfo> UsedHeldItems
);

/// <summary>The goals that a task might have, and what they cost the player together.</summary>
public class TaskCombination(List<TaskItemCandidate> items)
{
    public List<TaskItemCandidate> Items { get; } = items;

    public float RemainingGemPrice { get; } = CalculateRemainingGemPrice(items);

    /// <summary>Whether the task asks for the same items, in whatever order.</summary>
    public bool HasSameItemsAs(BoardTaskItem task) =>
        task.GetSingleItemGoals()
            .Select(goal => (goal.ItemSet, goal.ItemLevel))
            .Order()
            .SequenceEqual(Items.Select(item => (item.SetId, item.Level)).Order());

    public override string ToString() => string.Join(", ", Items.Select(item => $"{item.SetId}_{item.Level}"));

    // The taps that bring one set of a spawner bring its other sets along, so only the dearest is paid for.
    private static float CalculateRemainingGemPrice(List<TaskItemCandidate> items) =>
        items.GroupBy(item => item.SpawnerSetId).Sum(CalculatePriceOfSpawner);

    private static float CalculatePriceOfSpawner(IGrouping<int, TaskItemCandidate> itemsOfSpawner)
    {
        bool isSpawnerKnown = itemsOfSpawner.Key != 0;
        if (!isSpawnerKnown)
            return itemsOfSpawner.Sum(item => item.RemainingGemPrice);
        return itemsOfSpawner.GroupBy(item => item.SetId).Max(itemsOfSet => itemsOfSet.Sum(item => item.RemainingGemPrice));
    }
}
