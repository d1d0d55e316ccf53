/*
 * Creates one customer task per request by drawing item sets from the saved shuffle bags until a
 * combination of items fits the gem price range. GenerateTask first fills the request with the
 * available item sets and the unneeded owned items, which the later steps read. The search then
 * runs in nested loops: price ranges that get wider, item counts that go down, and several draws
 * of sets for each count. A failed draw goes back into its bag, while a successful one stays out.
 * When the loops end without a task, the single item with the nearest price is used.
 */
using System.Diagnostics;

namespace RibbonRoom;

/// <summary>Creates tasks whose required items have a total price in gems within a given range.</summary>
public sealed class TaskGenerator
{
    private const int MaxPriceRangeWideningSteps = 11;
    private const int MaxAttemptsPerItemCount = 5;
    /// <summary>
    /// Shared by all price ranges and item counts of one request, because attemptCount is passed by
    /// reference through the loops.
    /// </summary>
    private const int MaxAttemptsPerTask = 50;
    /// <summary>
    /// Larger item counts from the bag are cut to this value before items are combined, so a count
    /// of 4 gives combinations of 3 items.
    /// </summary>
    private const int MaxItemsPerTask = 3;

    private readonly TaskItemSetFinder _taskItemSetFinder;
    private readonly UnneededItemFinder _unneededItemFinder;
    private readonly TaskShuffleBags _shuffleBags;
    private readonly TaskItemCombiner _combiner;
    private readonly GeneratedTaskFactory _taskFactory;
    private readonly TaskDebugRecorder _debugRecorder;

    public TaskGenerator(PlayerSave playerSave, BoardData boardData, GeneratedTaskConfig config)
    {
        var itemChains = CurrentGame.ItemChains;
        var spawners = new SpawnerFinder(playerSave, boardData, itemChains);
        // The order of these assignments matters: the combiner, the task factory and the debug
        // recorder receive objects created above them, and a field that is not yet assigned would
        // be passed as null.
        Prices = new(spawners, boardData, itemChains, config.EnergyGemIndex);
        _taskItemSetFinder = new(playerSave, boardData);
        _unneededItemFinder = new(playerSave);
        _shuffleBags = new(playerSave, config, itemChains);
        _combiner = new(config, _shuffleBags, spawners, Prices);
        _taskFactory = new(playerSave, config, Prices, new(config, playerSave.BoardTask));
        _debugRecorder = new(playerSave.BoardTask, _shuffleBags, _combiner, Prices);
    }

    /// <summary>
    /// This instance is also used by the combiner, the task factory and the debug recorder, so a
    /// change to it affects all of them.
    /// </summary>
    public ItemGemPrices Prices { get; }

    /// <summary>
    /// The finder fills this set once in its constructor, so it does not follow later changes of
    /// the player's items.
    /// </summary>
    public IReadOnlySet<int> ExcludedItemSetIds => _taskItemSetFinder.ExcludedItemSetIds;

    /// <summary>
    /// Returns the new task, or null if none is possible. Exceptions are logged and not thrown, because the caller must still grant the
    /// rewards of the completed task.
    /// </summary>
    internal CustomerTask? GenerateTask(TaskGenerationRequest request)
    {
        TaskGenerationLog.Write(
            $"GenerateTask ENTRY: targetGemRange=[{request.MinGemPrice}-{request.MaxGemPrice}], activeTasks={request.ActiveTasks.Count}, "
                + $"introSetIds={request.ItemSetIdsBeingIntroduced.Count}"
        );
        try
        {
            return GenerateTaskOrThrow(request);
        }
        catch (Exception exception)
        {
            TaskGenerationLog.WriteError($"GenerateTask exception: {exception.Message}\n{exception.StackTrace}");
            // The caller gets the same null here as when no item set is available, so only the log
            // tells the two cases apart.
            return null;
        }
    }

    private CustomerTask? GenerateTaskOrThrow(TaskGenerationRequest request)
    {
        var stopwatch = Stopwatch.StartNew();
        TaskDebugRecorder.StartGenerationRecord(request);
        // Must run before the search, because the loops and the fallback read MaxLevelsByItemSetId
        // and UnneededOwnedItems from the request.
        bool hasItemSets = TryAddItemSetsAndOwnedItemsToRequest(request);
        if (!hasItemSets)
            return null;

        int attemptCount = 0;
        // Both limits apply. A step that starts with one item uses 5 attempts, and a step that
        // starts with three uses up to 15 (5 each for 3, 2 and 1 items). If each step starts with
        // three, steps 0 to 2 use 45 attempts and the limit of 50 is reached in step 3.
        for (int step = 0; step < MaxPriceRangeWideningSteps && attemptCount < MaxAttemptsPerTask; step++)
        {
            if (step > 0)
            {
                var (min, max) = request.GetWidenedGemPriceRange(step);
                TaskGenerationLog.Write(
                    $"Tolerance iteration {step}: range expanded to [{min:F1}-{max:F1}] (tcv={request.PriceRangeWideningPerStep:F2})"
                );
            }
            var task = GenerateTaskInPriceRange(request, step, ref attemptCount, stopwatch);
            if (task != null)
                return task;
        }

        TaskGenerationLog.WriteWarning($"Failed to generate task after {attemptCount} total retries.");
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
        // Created anew for each price range, because sets that failed in a narrow range can
        // succeed in a wider one.
        HashSet<string> triedKeys = [];
        // The pick takes the count out of the saved bag. It stays out only if a task is created
        // with it.
        int count = _shuffleBags.PickItemCount();
        while (true)
        {
            TaskGenerationLog.Write($"Iter {wideningStep}: Trying Count {count}");
            var task = GenerateTaskWithItemCount(request, count, wideningStep, triedKeys, ref attemptCount, stopwatch);
            if (task != null)
                return task;
            // The count did not lead to a task, so it goes back into the bag and stays available
            // for later picks.
            _shuffleBags.ReturnItemCount(count);
            // One item is the lowest count. Below that, the search goes on with the next price
            // range.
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
            // Counted before the duplicate check, so skipped draws use up attempts too. This ends
            // the loop even if the bag keeps giving the same sets.
            attemptCount++;
            var sets = _shuffleBags.PickItemSets(itemCount, request.MaxLevelsByItemSetId);
            // The ids are sorted, so the order of the draw does not matter: the sets 9,5 and 5,9
            // both give the key "2:5,9".
            string key = $"{itemCount}:{string.Join(",", sets.Order())}";
            bool isNewKey = triedItemSetKeys.Add(key);
            if (!isNewKey)
            {
                TaskGenerationLog.Write("Skipping already-failed combination: " + key);
                // Sets must be returned on each path without a task, or the bag would lose entries
                // that no task has used.
                _shuffleBags.ReturnItemSets(sets);
                continue;
            }
            var valid = FindValidCombinations(request, itemCount, sets, min, max, attemptCount);
            if (valid.Count > 0)
            {
                var task = CreateTaskFromCheapestCombination(valid, request);
                _debugRecorder.RecordGeneratedTask(request, wideningStep, sets, valid, task, stopwatch.ElapsedMilliseconds);
                // The drawn sets are not returned here, so the bag counts them as used by this
                // task.
                return task;
            }
            _shuffleBags.ReturnItemSets(sets);
        }
        return null;
    }

    private CustomerTask CreateTaskFromCheapestCombination(List<TaskItemCombination> combinations, TaskGenerationRequest request)
    {
        // All combinations passed here already lie in the price range, so the cheapest still
        // respects the minimum. The list must not be empty, because MinBy would then return null;
        // the caller checks this.
        var cheapest = combinations.MinBy(combination => combination.GemPriceReducedByOwnedItems)!;
        TaskGenerationLog.Write($"Success! Selected combination: RealGemIndex={cheapest.GemPriceReducedByOwnedItems}");
        return _taskFactory.CreateTask(cheapest, request);
    }

    private bool TryAddItemSetsAndOwnedItemsToRequest(TaskGenerationRequest request)
    {
        TaskDebugRecorder.StartStepTiming("GetAvailableItemSets");
        request.MaxLevelsByItemSetId = _taskItemSetFinder.GetMaxLevelsByItemSetId(request.ItemSetIdsBeingIntroduced);
        TaskDebugRecorder.StopStepTiming();
        if (request.MaxLevelsByItemSetId.Count == 0)
        {
            TaskGenerationLog.WriteWarning("No available item sets for task generation");
            return false;
        }
        TaskGenerationLog.Write("Available sets: " + string.Join(", ", request.MaxLevelsByItemSetId));
        _debugRecorder.RecordAvailableItemSetsAndShuffleBags(request);

        TaskDebugRecorder.StartStepTiming("CalculateNominalGemIndices");
        // This can remove entries from the dictionary in the request, so the count is checked a
        // second time below.
        Prices.RemoveItemSetsWithoutPrice(request.MaxLevelsByItemSetId);
        TaskDebugRecorder.StopStepTiming();
        if (request.MaxLevelsByItemSetId.Count == 0)
        {
            TaskGenerationLog.WriteWarning("No available item sets remaining after gem index calculation");
            return false;
        }

        TaskDebugRecorder.StartStepTiming("GetFilteredActualItems");
        // Runs last, because the owned items are of no use if no item set is left.
        request.UnneededOwnedItems = _unneededItemFinder.GetItemsNotNeededByTasks(request.JustCompletedTask);
        TaskDebugRecorder.StopStepTiming();
        TaskGenerationLog.Write($"Filtered actual items count: {request.UnneededOwnedItems.Count}");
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
        TaskDebugRecorder.StartStepTiming("GenerateCombinations");
        // A single item is tried at each allowed level of its set, without a price limit. Several
        // items are combined at random below the maximum price. The minimum price is not checked
        // in either case, so the filter below is needed for both.
        var combinations =
            itemCount == 1
                ? _combiner.GenerateSingleItemCombinations(request, itemSetIds)
                : _combiner.GenerateMultiItemCombinations(request, Math.Clamp(itemCount, 2, MaxItemsPerTask), maxGemPrice, itemSetIds);
        TaskDebugRecorder.StopStepTiming();
        string gemRange = $"{minGemPrice}-{maxGemPrice}";
        LogGeneratedCombinations(combinations, names, itemCount, gemRange);

        TaskDebugRecorder.StartStepTiming("FilterByTargetRange");
        var valid = TaskCombinationFilter.ExcludeCombinationsThatRepeatTasks(
            TaskCombinationFilter.FilterByGemPriceRange(combinations, minGemPrice, maxGemPrice),
            request
        );
        TaskDebugRecorder.StopStepTiming();
        // Except compares these objects by reference, so it yields just the combinations that the
        // filters dropped.
        TaskDebugRecorder.RecordRejectedCombinations(combinations.Except(valid));
        if (valid.Count == 0)
            TaskGenerationLog.Write(
                $"Set selection {names} failed (retry {attemptCount}/{MaxAttemptsPerTask}). Range: {gemRange}, Generated: {combinations.Count}, "
                    + "Valid: 0"
            );
        return valid;
    }

    /// <summary>
    /// The empty case has its own message, because Min and Max throw on an empty sequence of
    /// floats.
    /// </summary>
    private static void LogGeneratedCombinations(List<TaskItemCombination> combinations, string setNames, int itemCount, string gemRange) =>
        TaskGenerationLog.Write(
            combinations.Count == 0
                ? $"Generated 0 combos for sets {setNames} with count={itemCount}. GemRange: {gemRange}"
                : $"Generated {combinations.Count} combos for sets {setNames}. GemRange: {gemRange}, ActualGems: "
                    + $"{combinations.Min(each => each.GemPriceReducedByOwnedItems):F2}-{combinations.Max(each => each.GemPriceReducedByOwnedItems):F2}"
        );

    /// <summary>Returns the item count reduced by one, and removes this lower count from the bag if the bag contains it.</summary>
    private int ReduceItemCountByOneAndRemoveItFromShuffleBag(int itemCount)
    {
        int lowerCount = itemCount - 1;
        // The result only selects the log message. The lower count is used even if the bag does
        // not contain it, so the fallback does not depend on the bag.
        bool isTaken = _shuffleBags.TryRemoveItemCount(lowerCount);
        TaskGenerationLog.Write(
            isTaken
                ? $"Fallback: Reducing goal count from {itemCount} to {lowerCount}"
                : $"Fallback: Count {lowerCount} not in bag, forcing reduction from {itemCount} to {lowerCount}"
        );
        return lowerCount;
    }

    private CustomerTask? GenerateFallbackTask(TaskGenerationRequest request)
    {
        TaskGenerationLog.Write("Attempting last resort generation.");
        var task = GenerateTaskWithNearestPrice(request);
        // Discards what is left of the item set bag and starts a full one, whether or not the
        // fallback found a task. The fallback itself draws nothing from the bag.
        _shuffleBags.RefillItemSetsAfterFailedGeneration();
        if (task == null)
            TaskGenerationLog.WriteWarning("Last resort also failed.");
        else
            TaskGenerationLog.Write("Last resort generation succeeded.");
        return task;
    }

    /// <summary>Creates a task with a single item, if no other task was found. Its price may be outside the price range.</summary>
    private CustomerTask? GenerateTaskWithNearestPrice(TaskGenerationRequest request)
    {
        float middle = (request.MinGemPrice + request.MaxGemPrice) / 2;
        TaskGenerationLog.Write(
            $"Last resort: generating single-item from {request.MaxLevelsByItemSetId.Count} available sets, target midpoint={middle:F2}"
        );
        // Considers all available sets at all allowed levels instead of a random draw, so the
        // result depends only on the request and the prices.
        var combinations = _combiner.GenerateSingleItemCombinations(request, request.MaxLevelsByItemSetId.Keys);
        var newCombinations = TaskCombinationFilter.ExcludeCombinationsThatRepeatTasks(combinations, request);
        // Repeating an active task is accepted if nothing else is possible, because a repeated
        // task is better than none.
        var candidates = newCombinations.Count > 0 ? newCombinations : combinations;
        // For a range of 10 to 20 the middle is 15, so a price of 12 (distance 3) wins over 19
        // (distance 4). MinBy returns null for an empty list, which is handled next.
        var nearest = candidates.MinBy(combination => Math.Abs(combination.GemPriceReducedByOwnedItems - middle));
        if (nearest == null)
        {
            TaskGenerationLog.WriteWarning("Last resort: 0 combinations from all available sets — generation truly impossible");
            return null;
        }
        // The combinations come from GenerateSingleItemCombinations, so each has exactly one item.
        var item = nearest.Items[0];
        TaskGenerationLog.Write(
            $"Last resort selected: SetId={item.SetId}, Level={item.Level}, RealGem={nearest.GemPriceReducedByOwnedItems:F2}, "
                + $"TargetMid={middle:F2}"
        );
        return _taskFactory.CreateTask(nearest, request);
    }
}
