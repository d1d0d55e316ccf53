/*
 * Searches for a customer task whose price fits the requested range, and falls back to the nearest
 * price if none does. GenerateTaskFromRequest first fills the request with item sets and unneeded
 * items, then runs search steps with an ever wider range. Each step draws an item count and tries
 * several draws of item sets, then repeats this with fewer items. The first draw with a valid
 * combination ends the search. One attempt counter is passed by reference through all steps and
 * limits the whole search. Draws change the saved shuffle bags, so failed draws must be returned.
 */
using System.Diagnostics;

namespace RibbonRoom;

public partial class TaskGenerator
{
    /// <summary>
    /// Steps run from 0 to 10, and step 0 uses the requested range unchanged.
    /// </summary>
    private const int MaxPriceRangeWideningSteps = 11;
    private const int MaxAttemptsPerItemCount = 5;
    /// <summary>
    /// Limits the attempts of all steps together. From a drawn count of 3, one step can spend 15
    /// attempts, 5 each for 3, 2 and 1 items, so such a search ends in its fourth step.
    /// </summary>
    private const int MaxAttemptsPerTask = 50;
    private const int MaxItemsPerTask = 3;

    /// <summary>
    /// Inside TaskGenerator, this nested record hides the record of the same name in the namespace.
    /// Both settable properties stay empty until TryAddItemSetsAndOwnedItemsToRequest fills them.
    /// </summary>
    private sealed record TaskGenerationRequest(
        float MinGemPrice,
        float MaxGemPrice,
        float PriceRangeWideningPerStep,
        List<CustomerTask> ActiveTasks,
        CustomerTask? JustCompletedTask
    )
    {
        /// <summary>The highest item level that the player can make, for each item set.</summary>
        public OrderedDictionary<int, int> MaxLevelsByItemSetId { get; set; } = [];

        /// <summary>The player's items that no open task needs.</summary>
        public List<ItemInfo> UnneededOwnedItems { get; set; } = [];

        /// <summary>
        /// A range of 100 to 200 with a widening of 0.1 becomes 81 to 242 in step 2: 100 * 0.9 *
        /// 0.9 and 200 * 1.1 * 1.1. The lower bound is kept at 0 or above, even if the widening is
        /// greater than 1.
        /// </summary>
        public (float Min, float Max) GetWidenedGemPriceRange(int wideningStep) =>
            (
                Math.Max(0, MinGemPrice * (float)Math.Pow(1 - PriceRangeWideningPerStep, wideningStep)),
                MaxGemPrice * (float)Math.Pow(1 + PriceRangeWideningPerStep, wideningStep)
            );
    }

    /// <summary>
    /// Returns null if no item set is usable, or if even the fallback finds no combination.
    /// </summary>
    private CustomerTask? GenerateTaskFromRequest(TaskGenerationRequest request, List<int>? introTaskSetIds, string? source, string? reason)
    {
        var stopwatch = Stopwatch.StartNew();
        // Starts the record before the item sets are looked up, because that lookup already writes
        // timings and bag contents to the recorder.
        StartGenerationRecord(request, source, reason);
        bool hasItemSets = TryAddItemSetsAndOwnedItemsToRequest(request, introTaskSetIds);
        if (!hasItemSets)
            return null;

        int attemptCount = 0;
        for (int step = 0; step < MaxPriceRangeWideningSteps && attemptCount < MaxAttemptsPerTask; step++)
        {
            if (step > 0)
            {
                var (min, max) = request.GetWidenedGemPriceRange(step);
                Log($"Tolerance iteration {step}: range expanded to [{min:F1}-{max:F1}] (tcv={request.PriceRangeWideningPerStep:F2})");
            }
            var task = GenerateTaskInPriceRange(request, step, ref attemptCount, stopwatch);
            if (task != null)
                return task;
        }

        LogWarning($"Failed to generate task after {attemptCount} total retries.");
        return GenerateFallbackTask(request);
    }

    /// <summary>
    /// Searches for a task in the price range, which is wider in each step. First picks how many items the task requires, and tries fewer
    /// items if no task fits.
    /// </summary>
    private CustomerTask? GenerateTaskInPriceRange(
        TaskGenerationRequest request,
        int wideningStep,
        ref int attemptCount,
        Stopwatch stopwatch
    )
    {
        // Lives for one step only, because sets that failed in this range may fit the wider range
        // of the next step.
        HashSet<string> triedKeys = [];
        int count = PickItemCountFromShuffleBag();
        while (true)
        {
            Log($"Iter {wideningStep}: Trying Count {count}");
            var task = GenerateTaskWithItemCount(request, count, wideningStep, triedKeys, ref attemptCount, stopwatch);
            if (task != null)
                return task;
            // A count that gave no task goes back to the bag before a lower one is tried, so that
            // the failure does not use it up.
            ReturnItemCountToShuffleBag(count);
            // A drawn count of 3 leads to tries with 3, 2 and 1 items. The step then ends, or
            // earlier if the attempts run out.
            bool canTryFewerItems = count >= 2 && attemptCount < MaxAttemptsPerTask;
            if (!canTryFewerItems)
                return null;
            count = ReduceItemCountByOneAndRemoveItFromShuffleBag(count);
        }
    }

    private CustomerTask? GenerateTaskWithItemCount(
        TaskGenerationRequest request,
        int itemCount,
        int wideningStep,
        HashSet<string> triedItemSetKeys,
        ref int attemptCount,
        Stopwatch stopwatch
    )
    {
        var (min, max) = request.GetWidenedGemPriceRange(wideningStep);
        for (int pick = 0; pick < MaxAttemptsPerItemCount && attemptCount < MaxAttemptsPerTask; pick++)
        {
            // Counted before the check for repeated sets, so that repeated draws also use up
            // attempts and the search stays bounded.
            attemptCount++;
            var sets = PickItemSetsFromShuffleBag(itemCount, request.MaxLevelsByItemSetId);
            // The ids are sorted, so drawing sets 5 and 2 or sets 2 and 5 gives the same key,
            // "2:2,5".
            string key = $"{itemCount}:{string.Join(",", sets.Order())}";
            bool isNewKey = triedItemSetKeys.Add(key);
            if (!isNewKey)
            {
                Log("Skipping already-failed combination: " + key);
                ReturnItemSetsToShuffleBag(sets);
                continue;
            }
            var valid = FindValidCombinations(request, itemCount, sets, min, max, attemptCount);
            if (valid.Count > 0)
            {
                // The drawn sets are not returned on this path. They stay out of the bag because
                // the task uses them.
                var task = CreateTaskFromCheapestCombination(valid, request);
                RecordGeneratedTask(request, wideningStep, sets, valid, task, stopwatch.ElapsedMilliseconds);
                return task;
            }
            ReturnItemSetsToShuffleBag(sets);
        }
        return null;
    }

    /// <summary>
    /// Needs at least one combination, because MinBy returns null for an empty list. Among equal
    /// prices, the first combination wins.
    /// </summary>
    private CustomerTask CreateTaskFromCheapestCombination(List<TaskItemCombination> combinations, TaskGenerationRequest request)
    {
        var cheapest = combinations.MinBy(combination => combination.GemPriceReducedByOwnedItems)!;
        Log($"Success! Selected combination: RealGemIndex={cheapest.GemPriceReducedByOwnedItems}");
        return CreateTaskFromCombination(cheapest, request);
    }

    /// <summary>
    /// Fills the request in a fixed order: sets with their highest levels, removal of sets without
    /// a price, then unneeded items. Returns false as soon as no set is left, so the search can
    /// rely on at least one set.
    /// </summary>
    private bool TryAddItemSetsAndOwnedItemsToRequest(TaskGenerationRequest request, List<int>? introTaskSetIds)
    {
        TaskGenerationRecorder.StartStepTiming("GetAvailableItemSets");
        request.MaxLevelsByItemSetId = _taskItemSetFinder.GetMaxLevelsByItemSetId(introTaskSetIds);
        TaskGenerationRecorder.StopStepTiming();
        if (request.MaxLevelsByItemSetId.Count == 0)
        {
            LogWarning("No available item sets for task generation");
            return false;
        }
        Log("Available sets: " + string.Join(", ", request.MaxLevelsByItemSetId));
        // Runs before sets without a price are removed, so at this point the record lists them
        // too.
        RecordAvailableItemSetsAndShuffleBags(request);

        TaskGenerationRecorder.StartStepTiming("CalculateNominalGemIndices");
        RemoveItemSetsWithoutPrice(request.MaxLevelsByItemSetId);
        TaskGenerationRecorder.StopStepTiming();
        if (request.MaxLevelsByItemSetId.Count == 0)
        {
            LogWarning("No available item sets remaining after gem index calculation");
            return false;
        }

        TaskGenerationRecorder.StartStepTiming("GetFilteredActualItems");
        request.UnneededOwnedItems = _unneededItemFinder.GetItemsNotNeededByTasks(request.JustCompletedTask);
        TaskGenerationRecorder.StopStepTiming();
        Log($"Filtered actual items count: {request.UnneededOwnedItems.Count}");
        return true;
    }

    private List<TaskItemCombination> FindValidCombinations(
        TaskGenerationRequest request,
        int itemCount,
        List<int> itemSetIds,
        float minGemPrice,
        float maxGemPrice,
        int attemptCount
    )
    {
        string names = string.Join(",", itemSetIds);
        TaskGenerationRecorder.StartStepTiming("GenerateCombinations");
        // One item gets an exhaustive list of levels, more items get random samples. The count is
        // limited to 3 items, so a count of 4 from the bag still gives combinations of 3, made
        // from the first three sets.
        var combinations =
            itemCount == 1
                ? GenerateSingleItemCombinations(request, itemSetIds)
                : GenerateMultiItemCombinations(request, Math.Clamp(itemCount, 2, MaxItemsPerTask), maxGemPrice, itemSetIds);
        TaskGenerationRecorder.StopStepTiming();
        string gemRange = $"{minGemPrice}-{maxGemPrice}";
        LogGeneratedCombinations(combinations, names, itemCount, gemRange);

        TaskGenerationRecorder.StartStepTiming("FilterByTargetRange");
        // The price filter runs first, so only combinations in the range are compared with
        // existing tasks and logged as duplicates.
        var valid = ExcludeCombinationsThatRepeatTasks(FilterByGemPriceRange(combinations, minGemPrice, maxGemPrice), request);
        TaskGenerationRecorder.StopStepTiming();
        RecordRejectedCombinations(combinations.Except(valid));
        if (valid.Count == 0)
            Log(
                $"Set selection {names} failed (retry {attemptCount}/{MaxAttemptsPerTask}). Range: {gemRange}, Generated: {combinations.Count}, "
                    + "Valid: 0"
            );
        return valid;
    }

    /// <summary>
    /// The empty case has its own message, because Min and Max throw if there are no combinations.
    /// </summary>
    private static void LogGeneratedCombinations(List<TaskItemCombination> combinations, string setNames, int itemCount, string gemRange) =>
        Log(
            combinations.Count == 0
                ? $"Generated 0 combos for sets {setNames} with count={itemCount}. GemRange: {gemRange}"
                : $"Generated {combinations.Count} combos for sets {setNames}. GemRange: {gemRange}, ActualGems: "
                    + $"{combinations.Min(each => each.GemPriceReducedByOwnedItems):F2}-{combinations.Max(each => each.GemPriceReducedByOwnedItems):F2}"
        );

    /// <summary>Returns the item count reduced by one, and removes this lower count from the bag if the bag contains it.</summary>
    private int ReduceItemCountByOneAndRemoveItFromShuffleBag(int itemCount)
    {
        int lowerCount = itemCount - 1;
        bool isTaken = TryRemoveItemCountFromShuffleBag(lowerCount);
        Log(
            isTaken
                ? $"Fallback: Reducing goal count from {itemCount} to {lowerCount}"
                : $"Fallback: Count {lowerCount} not in bag, forcing reduction from {itemCount} to {lowerCount}"
        );
        return lowerCount;
    }

    private CustomerTask? GenerateFallbackTask(TaskGenerationRequest request)
    {
        Log("Attempting last resort generation.");
        var task = GenerateTaskWithNearestPrice(request);
        // The bag is refilled whether or not the fallback found a task, so that the next search
        // starts with a full choice of sets. The refill always assigns a list, so the count in the
        // log can be read without a null check.
        if (TaskConfigOfPlayerLevel is { } levelConfig)
        {
            RefillShuffleBagOfItemSets(levelConfig);
            Log($"Bag reset after retry exhaustion. New bag size: {SavedTasks.ItemSetBagRemaining!.Count}");
        }
        if (task == null)
            LogWarning("Last resort also failed.");
        else
            Log("Last resort generation succeeded.");
        return task;
    }

    /// <summary>Creates a task with a single item, if no other task was found. Its price may be outside the price range.</summary>
    private CustomerTask? GenerateTaskWithNearestPrice(TaskGenerationRequest request)
    {
        // The target is the middle of the requested range, not of a widened one. For 100 to 200 it
        // is 150, so a price of 120 (30 away) beats 190 (40 away).
        float middle = (request.MinGemPrice + request.MaxGemPrice) / 2;
        Log($"Last resort: generating single-item from {request.MaxLevelsByItemSetId.Count} available sets, target midpoint={middle:F2}");
        var combinations = GenerateSingleItemCombinations(request, request.MaxLevelsByItemSetId.Keys);
        var newCombinations = ExcludeCombinationsThatRepeatTasks(combinations, request);
        // If all combinations repeat existing tasks, a repeated task is accepted rather than none.
        var candidates = newCombinations.Count > 0 ? newCombinations : combinations;
        var nearest = candidates.MinBy(combination => Math.Abs(combination.GemPriceReducedByOwnedItems - middle));
        if (nearest == null)
        {
            LogWarning("Last resort: 0 combinations from all available sets — generation truly impossible");
            return null;
        }
        // Each combination here was built from a single item, so the first item is the whole task.
        var item = nearest.Items[0];
        Log(
            $"Last resort selected: SetId={item.SetId}, Level={item.Level}, RealGem={nearest.GemPriceReducedByOwnedItems:F2}, "
                + $"TargetMid={middle:F2}"
        );
        return CreateTaskFromCombination(nearest, request);
    }
}
