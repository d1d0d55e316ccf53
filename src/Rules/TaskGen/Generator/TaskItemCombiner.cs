/*
 * Turns item sets into priced combinations of items, which the caller still has to filter by
 * minimum price and by repeated tasks. Single items are listed completely, one combination for
 * each allowed level. Several items are combined by repeated random attempts that share one gem
 * budget and one pool of owned items, and an attempt that cannot fill all places is dropped. Both
 * ways use the same level limits and the same pricing in CreateItemCandidate.
 */
namespace RibbonRoom;

/// <summary>Combines items to possible tasks.</summary>
internal sealed class TaskItemCombiner(
    GeneratedTaskConfig config,
    TaskShuffleBags shuffleBags,
    SpawnerFinder spawners,
    ItemGemPrices prices
)
{
    private const int MaxAttemptsToCombineItems = 100;
    private const float MaxPlausibleGemPriceOfItem = 1_000_000;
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
        // Without a positive total the weights cannot decide, so the first set is used.
        if (totalWeight <= 0)
            return weightedSets.GetAt(0).Key;
        float weightSoFar = 0;
        foreach (var (setId, weight) in weightedSets)
        {
            weightSoFar += weight;
            // With weights 1 and 3 the total is 4. A fraction of 0.5 gives the threshold 2, which
            // the first set (1) misses and the second (1 + 3) reaches.
            if (weightSoFar >= totalWeight * randomFraction)
                return setId;
        }
        // Reached if rounding of the float sums leaves weightSoFar just below the threshold for a
        // fraction near 1.
        return weightedSets.GetAt(weightedSets.Count - 1).Key;
    }

    /// <summary>
    /// Duplicate sets are dropped, as they would only repeat combinations. Each candidate is priced
    /// with the full list of owned items, because the combinations are alternatives and do not
    /// share items.
    /// </summary>
    public List<TaskItemCombination> GenerateSingleItemCombinations(TaskGenerationRequest request, IEnumerable<int> sets) =>
        [
            .. from setId in sets.Distinct()
            from level in GetAllowedItemLevels(request, setId)
            let candidate = CreateItemCandidate(setId, level, request.UnneededOwnedItems)
            where candidate.GemPriceReducedByOwnedItems <= MaxPlausibleGemPriceOfItem
            select new TaskItemCombination([candidate]),
        ];

    public List<TaskItemCombination> GenerateMultiItemCombinations(
        TaskGenerationRequest request,
        int itemCount,
        float maxGemPrice,
        List<int>? sets
    )
    {
        List<TaskItemCombination> combinations = [];
        // With given sets, the attempts differ only in the random levels, so the result can
        // contain equal combinations. It stays empty if there are fewer sets than itemCount.
        for (int attempt = 0; attempt < MaxAttemptsToCombineItems; attempt++)
        {
            var setIds = sets?.Take(itemCount) ?? PickRandomItemSetsOneByOne(request, itemCount);
            var items = PickAffordableItems(request, setIds, itemCount, maxGemPrice);
            if (items.Count == itemCount)
                combinations.Add(new(items));
        }
        return combinations;
    }

    public TaskItemCandidate CreateItemCandidate(int itemSetId, int level, List<ItemInfo> ownedItems)
    {
        float fullPrice = prices.GetGemPriceIgnoringOwnedItems(itemSetId, level);
        float remainingPrice = prices.CalculateGemPriceReducedByOwnedItems(itemSetId, level, fullPrice, ownedItems, out var usedItems);
        return new(itemSetId, level, fullPrice, remainingPrice, spawners.GetSpawnerSetIdForItemSet(itemSetId), usedItems);
    }

    // Returns the sets one at a time, so that each random set is picked only after the level of the previous item was picked. The order in
    // which random numbers are used must not change.
    private IEnumerable<int> PickRandomItemSetsOneByOne(TaskGenerationRequest request, int count)
    {
        // The weights are read once and a pick does not lower them, so the same set can be
        // returned more than once.
        var weights = shuffleBags.GetWeightsByItemSetId(request.MaxLevelsByItemSetId.Keys);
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
        // A copy, because items are removed from it below and the request's list must stay
        // complete for the next attempt.
        List<ItemInfo> unusedHeldItems = [.. request.UnneededOwnedItems];
        foreach (int setId in setIds)
        {
            float spentGems = pickedItems.Sum(item => item.GemPriceReducedByOwnedItems);
            int itemsToPickAfterThis = itemCount - pickedItems.Count - 1;
            // Keeps at least 1 gem for each item still to come. With a maximum of 10 and three
            // items, the first may cost 10 - 0 - 2 = 8. If it costs 5, the second may cost 10 - 5
            // - 1 = 4.
            float budget = maxGemPrice - spentGems - itemsToPickAfterThis * MinGemPriceOfItem;
            List<int> levels =
            [
                .. GetAllowedItemLevels(request, setId).Where(level => prices.GetGemPriceIgnoringOwnedItems(setId, level) <= budget),
            ];
            // Stopping early returns too few items, which the caller recognizes by the count and
            // drops.
            if (levels.Count == 0)
                break;
            var candidate = CreateItemCandidate(setId, Rng.PickElement(levels), unusedHeldItems);
            bool isPricePlausible = candidate.GemPriceReducedByOwnedItems <= MaxPlausibleGemPriceOfItem;
            if (!isPricePlausible)
                break;
            pickedItems.Add(candidate);
            // An owned item can serve only one goal, so later items of this combination must not
            // be priced with it again.
            candidate.OwnedItemsUsedForTask.ForEach(item => unusedHeldItems.Remove(item));
        }
        return pickedItems;
    }

    private IEnumerable<int> GetAllowedItemLevels(TaskGenerationRequest request, int itemSetId)
    {
        int minLevel = config.GetMinItemLevelForTasks(itemSetId, request.EnergyMultiplier);
        int maxLevel = request.MaxLevelsByItemSetId.GetValueOrDefault(itemSetId);
        // Levels 3 to 7 give 7 - 3 + 1 = 5 values. If the minimum is above the maximum, the count
        // is limited to 0, because Range throws on a negative count.
        return Enumerable.Range(minLevel, Math.Max(0, maxLevel - minLevel + 1));
    }
}
