using System.Diagnostics;

namespace RibbonRoom;

public partial class TaskContentGenerator
{
    private const int RangeSteps = 11;
    private const int PicksForOneCount = 5;
    private const int MaxRetries = 50;

    /// <summary>What is asked for, and what the search has found out about the player.</summary>
    private sealed record Order(
        float GemMin,
        float GemMax,
        float ControlValue,
        List<BoardTaskItem> ActiveTasks,
        BoardTaskItem? CompletedTask
    )
    {
        /// <summary>The highest level of each set that the player can make.</summary>
        public OrderedDictionary<int, int> AvailableSets { get; set; } = [];

        /// <summary>The player's items that no open task needs.</summary>
        public List<ItemInfo> HeldItems { get; set; } = [];

        public (float Min, float Max) Widened(int step) =>
            (Math.Max(0, GemMin * (float)Math.Pow(1 - ControlValue, step)), GemMax * (float)Math.Pow(1 + ControlValue, step));
    }

    private BoardTaskItem? Search(Order order, List<int>? introTaskSetIds, string? source, string? trigger)
    {
        var total = Stopwatch.StartNew();
        BeginRecord(order, source, trigger);
        if (!LookAtPlayer(order, introTaskSetIds))
            return null;

        int retries = 0;
        for (int step = 0; step < RangeSteps && retries < MaxRetries; step++)
        {
            var (min, max) = order.Widened(step);
            if (step > 0)
                Note($"Tolerance iteration {step}: range expanded to [{min:F1}-{max:F1}] (tcv={order.ControlValue:F2})");
            HashSet<string> failedKeys = [];
            int count = DetermineItemCount();
            do
            {
                Note($"Iter {step}: Trying Count {count}");
                for (int pick = 0; pick < PicksForOneCount && retries < MaxRetries; pick++)
                {
                    retries++;
                    var sets = DetermineItemSets(count, order.AvailableSets);
                    string key = $"{count}:{string.Join(",", sets.Order())}";
                    if (!failedKeys.Add(key))
                    {
                        Note("Skipping already-failed combination: " + key);
                    }
                    else if (FindValidCombinations(order, count, sets, min, max, retries) is { Count: > 0 } valid)
                    {
                        var best = valid.MinBy(combination => combination.TotalRealGemIndex)!;
                        Note($"Success! Selected combination: RealGemIndex={best.TotalRealGemIndex}");
                        var task = CreateTaskItem(best, order);
                        RecordSuccess(order, step, sets, valid, task, total.ElapsedMilliseconds);
                        return task;
                    }
                    ReturnItemSetsToBag(sets);
                }
                ReturnItemCountToBag(count);
            } while (retries < MaxRetries && TryReduceCount(ref count));
        }

        Warn($"Failed to generate task after {retries} total retries.");
        return GiveLastResort(order);
    }

    private bool LookAtPlayer(Order order, List<int>? introTaskSetIds)
    {
        TaskDebugDataCollector.StartTiming("GetAvailableItemSets");
        var sets = order.AvailableSets = _availableSetCalculator.GetAvailableItemSets(introTaskSetIds);
        TaskDebugDataCollector.StopTiming();
        if (sets.Count == 0)
        {
            Warn("No available item sets for task generation");
            return false;
        }
        Note("Available sets: " + string.Join(", ", sets));
        RecordBags(order);

        TaskDebugDataCollector.StartTiming("CalculateNominalGemIndices");
        CalculateNominalGemIndices(sets);
        TaskDebugDataCollector.StopTiming();
        if (sets.Count == 0)
        {
            Warn("No available item sets remaining after gem index calculation");
            return false;
        }

        TaskDebugDataCollector.StartTiming("GetFilteredActualItems");
        order.HeldItems = _playerItemAnalyzer.GetFilteredActualItemList(order.CompletedTask);
        TaskDebugDataCollector.StopTiming();
        Note($"Filtered actual items count: {order.HeldItems.Count}");
        return true;
    }

    private List<TaskCombination> FindValidCombinations(Order order, int count, List<int> sets, float min, float max, int retry)
    {
        string names = string.Join(",", sets);
        TaskDebugDataCollector.StartTiming("GenerateCombinations");
        var combinations =
            count == 1 ? GenerateSingleItemCombinations(order, sets) : GenerateMultiItemCombinations(order, count == 2 ? 2 : 3, max, sets);
        TaskDebugDataCollector.StopTiming();
        Note(
            combinations.Count == 0
                ? $"Generated 0 combos for sets {names} with count={count}. GemRange: {min}-{max}"
                : $"Generated {combinations.Count} combos for sets {names}. GemRange: {min}-{max}, ActualGems: "
                    + $"{combinations.Min(each => each.TotalRealGemIndex):F2}-{combinations.Max(each => each.TotalRealGemIndex):F2}"
        );

        TaskDebugDataCollector.StartTiming("FilterByTargetRange");
        var valid = FilterDuplicateContent(FilterByTargetRange(combinations, min, max), order);
        TaskDebugDataCollector.StopTiming();
        RecordRefused(combinations.Except(valid));
        if (valid.Count == 0)
            Note(
                $"Set selection {names} failed (retry {retry}/{MaxRetries}). Range: {min}-{max}, Generated: {combinations.Count}, "
                    + "Valid: 0"
            );
        return valid;
    }

    private bool TryReduceCount(ref int count)
    {
        if (count < 2)
            return false;
        count--;
        Note(
            TryPickSpecificCountFromBag(count)
                ? $"Fallback: Reducing goal count from {count + 1} to {count}"
                : $"Fallback: Count {count} not in bag, forcing reduction from {count + 1} to {count}"
        );
        return true;
    }

    private BoardTaskItem? GiveLastResort(Order order)
    {
        Note("Attempting last resort generation.");
        var task = GenerateLastResortTask(order);
        if (LevelConfig is { } levelConfig)
        {
            InitializeItemSetBag(levelConfig);
            Note($"Bag reset after retry exhaustion. New bag size: {State.ItemSetBagRemaining!.Count}");
        }
        if (task == null)
            Warn("Last resort also failed.");
        else
            Note("Last resort generation succeeded.");
        return task;
    }

    /// <summary>The single item nearest to the middle of the range, wherever that lies.</summary>
    private BoardTaskItem? GenerateLastResortTask(Order order)
    {
        float middle = (order.GemMin + order.GemMax) / 2;
        Note($"Last resort: generating single-item from {order.AvailableSets.Count} available sets, target midpoint={middle:F2}");
        var all = GenerateSingleItemCombinations(order, order.AvailableSets.Keys);
        var candidates = FilterDuplicateContent(all, order) is { Count: > 0 } fresh ? fresh : all;
        if (candidates.MinBy(combination => Math.Abs(combination.TotalRealGemIndex - middle)) is not { Items: [var item] } nearest)
        {
            Warn("Last resort: 0 combinations from all available sets — generation truly impossible");
            return null;
        }
        Note(
            $"Last resort selected: SetId={item.SetId}, Level={item.Level}, RealGem={nearest.TotalRealGemIndex:F2}, "
                + $"TargetMid={middle:F2}"
        );
        return CreateTaskItem(nearest, order);
    }
}
