/*
 * Looks for a task by drawing item counts and item sets from bags, pricing their combinations and
 * keeping those inside a gem range that widens with each step. GenerateRequestedTask first fills
 * the request with the usable sets and the spare held items, which all later steps read. Each step
 * then tries a drawn item count and smaller ones, and each count tries several set picks. Draws
 * that fail go back to their bags, while those behind a task stay out. When the steps or picks run
 * out, GenerateFallbackTask takes the nearest single item without drawing from the bags.
 */
using System.Diagnostics;

namespace RibbonRoom;

public partial class TaskContentGenerator
{
    /// <summary>
    /// Step 0 uses the range as requested, so the widening starts with step 1.
    /// </summary>
    private const int MaxRangeWideningSteps = 11;
    private const int MaxSetPicksPerItemCount = 5;
    /// <summary>
    /// Shared by all steps and item counts of one request. A step that starts at 3 items can use 3
    /// * 5 = 15 picks, so after three such steps only 5 are left for the fourth.
    /// </summary>
    private const int MaxSetPicks = 50;
    private const int MaxItemsPerTask = 3;

    /// <summary>The requested task, and the player's items.</summary>
    private sealed record GenerationRequest(
        float GemMin,
        float GemMax,
        float RangeWideningShare,
        List<BoardTaskItem> ActiveTasks,
        BoardTaskItem? CompletedTask
    )
    {
        /// <summary>The highest level of each item set that the player can make.</summary>
        public OrderedDictionary<int, int> MaxLevelsByItemSetId { get; set; } = [];

        /// <summary>The player's items that no open task needs.</summary>
        public List<ItemInfo> UnneededHeldItems { get; set; } = [];

        /// <summary>
        /// Each step multiplies the bounds again: 100 to 200 with a share of 0.1 becomes 90 to 220
        /// at step 1 and 81 to 242 at step 2. Max keeps the lower bound at 0 when a share above 1
        /// would turn it negative.
        /// </summary>
        public (float Min, float Max) GetWidenedGemRange(int step) =>
            (Math.Max(0, GemMin * (float)Math.Pow(1 - RangeWideningShare, step)), GemMax * (float)Math.Pow(1 + RangeWideningShare, step));
    }

    private BoardTaskItem? GenerateRequestedTask(GenerationRequest request, List<int>? introTaskSetIds, string? source, string? reason)
    {
        var stopwatch = Stopwatch.StartNew();
        // The record is opened before the sets are collected, because the collecting already
        // writes the bags to the debug data.
        StartGenerationRecord(request, source, reason);
        bool hasItemSets = TryCollectItemSetsAndPlayerItems(request, introTaskSetIds);
        // With no sets there is nothing to fall back on either, so the fallback is not tried.
        if (!hasItemSets)
            return null;

        int setPickCount = 0;
        for (int step = 0; step < MaxRangeWideningSteps && setPickCount < MaxSetPicks; step++)
        {
            if (step > 0)
            {
                var (min, max) = request.GetWidenedGemRange(step);
                Log($"Tolerance iteration {step}: range expanded to [{min:F1}-{max:F1}] (tcv={request.RangeWideningShare:F2})");
            }
            // The pick counter goes by reference, so picks spent in one step count against the
            // steps after it.
            var task = GenerateTaskInWidenedRange(request, step, ref setPickCount, stopwatch);
            if (task != null)
                return task;
        }

        LogWarning($"Failed to generate task after {setPickCount} total retries.");
        return GenerateFallbackTask(request);
    }

    /// <summary>Starts with a number of items from the bag, and tries fewer items until a task fits the range.</summary>
    private BoardTaskItem? GenerateTaskInWidenedRange(GenerationRequest request, int step, ref int setPickCount, Stopwatch stopwatch)
    {
        // Starts empty in every step, since sets that failed in a narrower range may fit the wider
        // one.
        HashSet<string> triedKeys = [];
        int count = PickItemCountFromBag();
        while (true)
        {
            Log($"Iter {step}: Trying Count {count}");
            var task = GenerateTaskWithItemCount(request, count, step, triedKeys, ref setPickCount, stopwatch);
            if (task != null)
                return task;
            // The failed count goes back before a smaller one is taken. A count that leads to a
            // task is not returned, so the bag moves on with each success.
            ReturnItemCountToBag(count);
            // A first count of 3 is followed by 2 and then 1; after 1 the step is over and the
            // caller widens the range.
            bool canTryFewerItems = count >= 2 && setPickCount < MaxSetPicks;
            if (!canTryFewerItems)
                return null;
            count--;
            TakeReducedItemCountFromBag(count);
        }
    }

    private BoardTaskItem? GenerateTaskWithItemCount(
        GenerationRequest request,
        int count,
        int step,
        HashSet<string> triedKeys,
        ref int setPickCount,
        Stopwatch stopwatch
    )
    {
        var (min, max) = request.GetWidenedGemRange(step);
        for (int pick = 0; pick < MaxSetPicksPerItemCount && setPickCount < MaxSetPicks; pick++)
        {
            // Repeated sets use up a pick as well, so the search ends even when the bag keeps
            // giving the same ones.
            setPickCount++;
            var sets = PickItemSetsFromBag(count, request.MaxLevelsByItemSetId);
            // Sorting makes the key independent of the draw order: sets 7 and 3 and sets 3 and 7
            // both give "2:3,7".
            string key = $"{count}:{string.Join(",", sets.Order())}";
            bool isNewKey = triedKeys.Add(key);
            if (!isNewKey)
            {
                Log("Skipping already-failed combination: " + key);
                ReturnItemSetsToBag(sets);
                continue;
            }
            var valid = FindValidCombinations(request, count, sets, min, max, setPickCount);
            if (valid.Count == 0)
            {
                ReturnItemSetsToBag(sets);
                continue;
            }
            // Of all combinations in range, the one that leaves the player the least to pay wins.
            var cheapest = valid.MinBy(combination => combination.RemainingGemPrice)!;
            Log($"Success! Selected combination: RealGemIndex={cheapest.RemainingGemPrice}");
            var task = CreateTaskItem(cheapest, request);
            RecordGeneratedTask(request, step, sets, valid, task, stopwatch.ElapsedMilliseconds);
            return task;
        }
        return null;
    }

    private bool TryCollectItemSetsAndPlayerItems(GenerationRequest request, List<int>? introTaskSetIds)
    {
        TaskDebugDataCollector.StartTiming("GetAvailableItemSets");
        var sets = _availableSetCalculator.GetMaxLevelsByItemSetId(introTaskSetIds);
        // The request and the local variable share one dictionary, so the sets that
        // RemoveSetsWithoutPrice drops below vanish from the request too.
        request.MaxLevelsByItemSetId = sets;
        TaskDebugDataCollector.StopTiming();
        if (sets.Count == 0)
        {
            LogWarning("No available item sets for task generation");
            return false;
        }
        Log("Available sets: " + string.Join(", ", sets));
        RecordBags(request);

        TaskDebugDataCollector.StartTiming("CalculateNominalGemIndices");
        RemoveSetsWithoutPrice(sets);
        TaskDebugDataCollector.StopTiming();
        // Checked a second time because the price check may have removed the last set.
        if (sets.Count == 0)
        {
            LogWarning("No available item sets remaining after gem index calculation");
            return false;
        }

        TaskDebugDataCollector.StartTiming("GetFilteredActualItems");
        request.UnneededHeldItems = _playerItemAnalyzer.GetItemsNotNeededByTasks(request.CompletedTask);
        TaskDebugDataCollector.StopTiming();
        Log($"Filtered actual items count: {request.UnneededHeldItems.Count}");
        return true;
    }

    private List<TaskCombination> FindValidCombinations(
        GenerationRequest request,
        int count,
        List<int> sets,
        float min,
        float max,
        int retry
    )
    {
        string names = string.Join(",", sets);
        TaskDebugDataCollector.StartTiming("GenerateCombinations");
        // A count above 2 is built with MaxItemsPerTask items. Only the upper bound goes into the
        // multi-item generation; the lower one is applied by the filter afterwards.
        var combinations =
            count == 1
                ? GenerateSingleItemCombinations(request, sets)
                : GenerateMultiItemCombinations(request, count == 2 ? 2 : MaxItemsPerTask, max, sets);
        TaskDebugDataCollector.StopTiming();
        // Min and Max throw on an empty list of floats, so the price span is written only when
        // there are combinations.
        Log(
            combinations.Count == 0
                ? $"Generated 0 combos for sets {names} with count={count}. GemRange: {min}-{max}"
                : $"Generated {combinations.Count} combos for sets {names}. GemRange: {min}-{max}, ActualGems: "
                    + $"{combinations.Min(each => each.RemainingGemPrice):F2}-{combinations.Max(each => each.RemainingGemPrice):F2}"
        );

        TaskDebugDataCollector.StartTiming("FilterByTargetRange");
        var valid = ExcludeDuplicateTasks(FilterByGemRange(combinations, min, max), request);
        TaskDebugDataCollector.StopTiming();
        // Covers both those out of range and those dropped as duplicates.
        RecordRejectedCandidates(combinations.Except(valid));
        if (valid.Count == 0)
            Log(
                $"Set selection {names} failed (retry {retry}/{MaxSetPicks}). Range: {min}-{max}, Generated: {combinations.Count}, "
                    + "Valid: 0"
            );
        return valid;
    }

    private void TakeReducedItemCountFromBag(int count)
    {
        // The search goes on with the smaller count even if the bag does not hold it; the result
        // only decides which message is logged.
        bool isTaken = TryTakeItemCountFromBag(count);
        Log(
            isTaken
                ? $"Fallback: Reducing goal count from {count + 1} to {count}"
                : $"Fallback: Count {count} not in bag, forcing reduction from {count + 1} to {count}"
        );
    }

    private BoardTaskItem? GenerateFallbackTask(GenerationRequest request)
    {
        Log("Attempting last resort generation.");
        var task = GenerateNearestSingleItemTask(request);
        // The bag is refilled whether or not the fallback found a task, so that the next request
        // does not start with the remains of this failed search.
        if (LevelConfig is { } levelConfig)
        {
            RefillItemSetBag(levelConfig);
            Log($"Bag reset after retry exhaustion. New bag size: {TaskState.ItemSetBagRemaining!.Count}");
        }
        if (task == null)
            LogWarning("Last resort also failed.");
        else
            Log("Last resort generation succeeded.");
        return task;
    }

    /// <summary>Creates a task with the single item whose price is closest to the middle of the range, even if it is outside.</summary>
    private BoardTaskItem? GenerateNearestSingleItemTask(GenerationRequest request)
    {
        // Uses the requested range, not a widened one. For 100 to 200 the middle is 150, so a
        // price of 90 (60 away) beats one of 230 (80 away).
        float middle = (request.GemMin + request.GemMax) / 2;
        Log($"Last resort: generating single-item from {request.MaxLevelsByItemSetId.Count} available sets, target midpoint={middle:F2}");
        var combinations = GenerateSingleItemCombinations(request, request.MaxLevelsByItemSetId.Keys);
        var newCombinations = ExcludeDuplicateTasks(combinations, request);
        // If every combination is a duplicate, a repeated task is preferred to none.
        var candidates = newCombinations.Count > 0 ? newCombinations : combinations;
        var nearest = candidates.MinBy(combination => Math.Abs(combination.RemainingGemPrice - middle));
        if (nearest == null)
        {
            LogWarning("Last resort: 0 combinations from all available sets — generation truly impossible");
            return null;
        }
        var item = nearest.Items[0];
        Log(
            $"Last resort selected: SetId={item.SetId}, Level={item.Level}, RealGem={nearest.RemainingGemPrice:F2}, "
                + $"TargetMid={middle:F2}"
        );
        return CreateTaskItem(nearest, request);
    }
}
