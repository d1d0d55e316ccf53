/*
 * Builds the item combinations that a new task could require, and filters them by price and
 * against existing tasks. For one item, it lists each allowed level of the given sets. For several
 * items, it makes up to 100 random attempts and keeps those that reach the full item count. Both
 * ways price items through CreateItemCandidate, which takes the player's unneeded items into
 * account. The request must already hold its item sets with their highest levels and the unneeded
 * items, because levels and prices are derived from them.
 */
namespace RibbonRoom;

public partial class TaskGenerator
{
    private const int MaxAttemptsToCombineItems = 100;
    private const float MaxPlausibleGemPriceOfItem = 1_000_000;
    /// <summary>
    /// Gems that the budget holds back for each item that is still to be picked.
    /// </summary>
    private const int MinGemPriceOfItem = 1;

    /// <summary>Picks an item set at random. Sets with a higher weight are picked more often. Returns -1 if there are no sets.</summary>
    /// <param name="randomFraction">A random number from 0 to 1.</param>
    public static int PickItemSetByWeight(OrderedDictionary<int, float> weightedSets, float randomFraction)
    {
        if (weightedSets.Count == 0)
        {
            LogManager.LogWarning("[SelectWeightedSet] weightedSets is null or empty");
            return -1;
        }
        float totalWeight = weightedSets.Values.Sum();
        // Without a positive total there are no proportions to draw from, so the first set is
        // returned.
        if (totalWeight <= 0)
            return weightedSets.GetAt(0).Key;
        // Walks through the sets until the running sum reaches the drawn share of the total. With
        // weights 1 and 3 and a fraction of 0.5, the target is 2: the first set reaches 1, the
        // second reaches 4 and is picked.
        float weightSoFar = 0;
        foreach (var (setId, weight) in weightedSets)
        {
            weightSoFar += weight;
            if (weightSoFar >= totalWeight * randomFraction)
                return setId;
        }
        // Rounding can leave the running float sum just below the total when the fraction is close
        // to 1. The last set is then the right one.
        return weightedSets.GetAt(weightedSets.Count - 1).Key;
    }

    /// <summary>Returns the weight of each set: the number of its copies in the level's bag, or 1 if the bag does not contain it.</summary>
    private OrderedDictionary<int, float> GetWeightsByItemSetId(IEnumerable<int> availableSetIds)
    {
        var copiesBySetId = TaskConfigOfPlayerLevel?.ItemSetBag?.Dict;
        OrderedDictionary<int, float> weights = [];
        foreach (int setId in availableSetIds)
            weights.Add(setId, copiesBySetId?.GetValueOrDefault(setId, 1) ?? 1);
        return weights;
    }

    /// <summary>
    /// Both bounds are inclusive, and the price that counts is the one reduced by owned items. An
    /// item with a full price of 25 passes a range of 10 to 20 if owned items reduce its price to
    /// 15.
    /// </summary>
    private static List<TaskItemCombination> FilterByGemPriceRange(
        List<TaskItemCombination> combinations,
        float minGemPrice,
        float maxGemPrice
    )
    {
        var combinationsInRange = combinations.FindAll(combination =>
            minGemPrice <= combination.GemPriceReducedByOwnedItems && combination.GemPriceReducedByOwnedItems <= maxGemPrice
        );
        // Reports only if there was something to filter, because Min and Max in the report throw
        // on an empty list.
        if (combinationsInRange.Count == 0 && combinations.Count > 0)
            ReportNoCombinationInRange(combinations, minGemPrice, maxGemPrice);
        return combinationsInRange;
    }

    private static void ReportNoCombinationInRange(List<TaskItemCombination> combinations, float minGemPrice, float maxGemPrice)
    {
        float lowest = combinations.Min(combination => combination.GemPriceReducedByOwnedItems),
            highest = combinations.Max(combination => combination.GemPriceReducedByOwnedItems);
        Log($"Filter FAIL: TargetRange=[{minGemPrice:F1}-{maxGemPrice:F1}], ActualRange=[{lowest:F1}-{highest:F1}]");
        // For a range of 10 to 20, prices of 5 and 8 are recorded as all below, 25 and 40 as all
        // above, and 5 and 40 as straddling.
        if (TaskGenerationRecorder.IsEnabled)
            TaskGenerationRecorder.LastTaskGeneration.ReasonForNoItemCombination =
                highest < minGemPrice ? "all_below_range"
                : lowest > maxGemPrice ? "all_above_range"
                : "straddle_range";
    }

    /// <summary>
    /// Removes combinations that would repeat a task: one that is in another slot, or the one that the player has just completed.
    /// </summary>
    private static List<TaskItemCombination> ExcludeCombinationsThatRepeatTasks(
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

    /// <summary>
    /// Returns null if no task has the same items. Otherwise the text names the first match for the
    /// log. Active tasks count only if they use a generated task slot.
    /// </summary>
    private static string? DescribeTaskWithSameItems(TaskItemCombination combination, TaskGenerationRequest request)
    {
        var activeTask = request.ActiveTasks.Find(task => task.UsesGeneratedTaskSlot && combination.HasSameItemsAs(task));
        if (activeTask != null)
            return $"active task {activeTask.TaskNo}";
        var completedTask = request.JustCompletedTask;
        if (completedTask != null && combination.HasSameItemsAs(completedTask))
            return $"completed task {completedTask.TaskNo}";
        return null;
    }

    /// <summary>
    /// Each combination is an alternative to the others, so each candidate is priced against the
    /// full list of unneeded items.
    /// </summary>
    private List<TaskItemCombination> GenerateSingleItemCombinations(TaskGenerationRequest request, IEnumerable<int> sets) =>
        [
            .. from setId in sets.Distinct()
            from level in GetAllowedItemLevels(request, setId)
            let candidate = CreateItemCandidate(setId, level, request.UnneededOwnedItems)
            where candidate.GemPriceReducedByOwnedItems <= MaxPlausibleGemPriceOfItem
            select new TaskItemCombination([candidate]),
        ];

    /// <summary>
    /// Applies only the upper price bound; the caller filters by the lower one. The result can
    /// contain equal combinations, because attempts are independent. It is empty if fewer sets than
    /// items are passed, since no attempt can then reach the item count.
    /// </summary>
    private List<TaskItemCombination> GenerateMultiItemCombinations(
        TaskGenerationRequest request,
        int itemCount,
        float maxGemPrice,
        List<int>? sets
    )
    {
        List<TaskItemCombination> combinations = [];
        for (int attempt = 0; attempt < MaxAttemptsToCombineItems; attempt++)
        {
            var setIds = sets?.Take(itemCount) ?? PickRandomItemSetsOneByOne(request, itemCount);
            var items = PickAffordableItems(request, setIds, itemCount, maxGemPrice);
            if (items.Count == itemCount)
                combinations.Add(new(items));
        }
        return combinations;
    }

    // Returns the sets one at a time, so that each random set is picked only after the level of the previous item was picked. The order in
    // which random numbers are used must not change.
    private IEnumerable<int> PickRandomItemSetsOneByOne(TaskGenerationRequest request, int count)
    {
        // The weights stay the same between picks, so one set can be picked more than once.
        var weights = GetWeightsByItemSetId(request.MaxLevelsByItemSetId.Keys);
        for (int i = 0; i < count; i++)
            yield return PickItemSetByWeight(weights, Rng.NextFloat);
    }

    private List<TaskItemCandidate> PickAffordableItems(
        TaskGenerationRequest request,
        IEnumerable<int> setIds,
        int itemCount,
        float maxGemPrice
    )
    {
        List<TaskItemCandidate> pickedItems = [];
        // A copy, so that each attempt starts with all unneeded items and the request's list stays
        // unchanged.
        List<ItemInfo> unusedHeldItems = [.. request.UnneededOwnedItems];
        foreach (int setId in setIds)
        {
            float spentGems = pickedItems.Sum(item => item.GemPriceReducedByOwnedItems);
            int itemsToPickAfterThis = itemCount - pickedItems.Count - 1;
            // Holds back the minimum price for each later item. With a maximum of 20, three items
            // and 8 gems spent on the first, the second may cost 20 - 8 - 1 = 11. Levels are
            // compared by full price, while spent gems count the reduced price.
            float budget = maxGemPrice - spentGems - itemsToPickAfterThis * MinGemPriceOfItem;
            List<int> levels =
            [
                .. GetAllowedItemLevels(request, setId).Where(level => GetGemPriceIgnoringOwnedItems(setId, level) <= budget),
            ];
            // Stopping here leaves the list shorter than the item count, and the caller then drops
            // the whole attempt.
            if (levels.Count == 0)
                break;
            var candidate = CreateItemCandidate(setId, Rng.PickElement(levels), unusedHeldItems);
            bool isPricePlausible = candidate.GemPriceReducedByOwnedItems <= MaxPlausibleGemPriceOfItem;
            if (!isPricePlausible)
                break;
            pickedItems.Add(candidate);
            // An owned item can lower the price of only one item in the combination, so it is
            // taken out before the next item is priced.
            candidate.OwnedItemsUsedForTask.ForEach(item => unusedHeldItems.Remove(item));
        }
        return pickedItems;
    }

    private IEnumerable<int> GetAllowedItemLevels(TaskGenerationRequest request, int itemSetId)
    {
        int minLevel = _config.GetMinItemLevelForTasks(itemSetId, EnergyMultiplier);
        int maxLevel = request.MaxLevelsByItemSetId.GetValueOrDefault(itemSetId);
        // Levels 3 to 5 give Range(3, 3), which is 3, 4 and 5. A set that is missing from the
        // request has a maximum of 0. If the maximum is below the minimum, the count is raised to
        // 0, because Range throws on a negative count.
        return Enumerable.Range(minLevel, Math.Max(0, maxLevel - minLevel + 1));
    }

    /// <summary>
    /// Keeps the full price, the reduced price and the owned items behind the reduction together.
    /// It does not remove these items from the list; a caller that prices several items for one
    /// task must do that.
    /// </summary>
    private TaskItemCandidate CreateItemCandidate(int itemSetId, int level, List<ItemInfo> ownedItems)
    {
        float fullPrice = GetGemPriceIgnoringOwnedItems(itemSetId, level);
        float remainingPrice = CalculateGemPriceReducedByOwnedItems(itemSetId, level, fullPrice, ownedItems, out var usedItems);
        return new(itemSetId, level, fullPrice, remainingPrice, GetSpawnerSetIdForItemSet(itemSetId), usedItems);
    }
}
