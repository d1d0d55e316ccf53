/*
 * Narrows a list of item combinations in two independent ways: by gem price, and by whether the
 * items repeat a task. Both filters return a new list in the same order, leave the given list
 * unchanged and log what they drop or why nothing is left.
 */
namespace RibbonRoom;

/// <summary>Removes combinations of items that don't fit a new task.</summary>
internal static class TaskCombinationFilter
{
    public static List<TaskItemCombination> FilterByGemPriceRange(
        List<TaskItemCombination> combinations,
        float minGemPrice,
        float maxGemPrice
    )
    {
        // Both limits are inclusive, and the price is the one after owned items are deducted.
        var combinationsInRange = combinations.FindAll(combination =>
            minGemPrice <= combination.GemPriceReducedByOwnedItems && combination.GemPriceReducedByOwnedItems <= maxGemPrice
        );
        // An empty input isn't reported, because there would be no lowest or highest price, and
        // Min would throw.
        if (combinationsInRange.Count == 0 && combinations.Count > 0)
            ReportNoCombinationInRange(combinations, minGemPrice, maxGemPrice);
        return combinationsInRange;
    }

    /// <summary>
    /// Removes combinations that would repeat a task: one that is in another slot, or the one that the player has just completed.
    /// </summary>
    public static List<TaskItemCombination> ExcludeCombinationsThatRepeatTasks(
        List<TaskItemCombination> combinations,
        TaskGenerationRequest request
    )
    {
        List<TaskItemCombination> newCombinations = [];
        foreach (var combination in combinations)
        {
            string? duplicate = DescribeTaskWithSameItems(combination, request);
            if (duplicate == null)
                newCombinations.Add(combination);
            else
                LogManager.Log($"[FilterDuplicateContent] Excluding combo (matches {duplicate}): {combination}");
        }
        int duplicateCount = combinations.Count - newCombinations.Count;
        if (duplicateCount > 0)
            LogManager.Log(
                $"[FilterDuplicateContent] Filtered {duplicateCount} duplicate combinations. Remaining: {newCombinations.Count}"
            );
        return newCombinations;
    }

    private static void ReportNoCombinationInRange(List<TaskItemCombination> combinations, float minGemPrice, float maxGemPrice)
    {
        float lowest = combinations.Min(combination => combination.GemPriceReducedByOwnedItems),
            highest = combinations.Max(combination => combination.GemPriceReducedByOwnedItems);
        TaskGenerationLog.Write($"Filter FAIL: TargetRange=[{minGemPrice:F1}-{maxGemPrice:F1}], ActualRange=[{lowest:F1}-{highest:F1}]");
        if (TaskDebugRecorder.IsEnabled)
            TaskDebugRecorder.LastTaskGeneration.ReasonForNoItemCombination =
                highest < minGemPrice ? "all_below_range"
                : lowest > maxGemPrice ? "all_above_range"
                : "straddle_range";
    }

    /// <summary>
    /// Returns null if no task matches; otherwise the text goes into the log. Active tasks outside
    /// the generated slots don't block a combination.
    /// </summary>
    private static string? DescribeTaskWithSameItems(TaskItemCombination combination, TaskGenerationRequest request)
    {
        var activeTask = request.ActiveTasks.Find(task => task.UsesGeneratedTaskSlot && combination.HasSameItemsAs(task));
        if (activeTask != null)
            return $"active task {activeTask.TaskNo}";
        // This task is checked separately from the active ones and whatever slot it used.
        var completedTask = request.JustCompletedTask;
        if (completedTask != null && combination.HasSameItemsAs(completedTask))
            return $"completed task {completedTask.TaskNo}";
        return null;
    }
}
