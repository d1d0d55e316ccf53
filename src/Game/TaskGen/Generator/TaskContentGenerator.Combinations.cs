namespace RibbonRoom;

public partial class TaskContentGenerator
{
    private const int MultiItemAttempts = 100;
    private const float HighestUsablePrice = 1_000_000;

    /// <summary>Draws by weight, in the order of the sets; -1 when there are none.</summary>
    /// <param name="draw">From 0 to 1.</param>
    public static int SelectWeightedSet(OrderedDictionary<int, float> weightedSets, float draw)
    {
        if (weightedSets.Count == 0)
        {
            LogManager.LogWarning("[SelectWeightedSet] weightedSets is null or empty");
            return -1;
        }
        var (total, sum) = (weightedSets.Values.Sum(), 0f);
        foreach (var (setId, weight) in weightedSets)
            if ((sum += weight) >= total * draw || total <= 0)
                return setId;
        return weightedSets.GetAt(weightedSets.Count - 1).Key;
    }

    /// <summary>How many copies of each set the level's bag holds; one of a set that it doesn't name.</summary>
    private OrderedDictionary<int, float> GetBagSetCounts(IEnumerable<int> availableSetIds)
    {
        var copies = LevelConfig?.ItemSetBag?.Dict;
        return new(availableSetIds.Select(setId => KeyValuePair.Create(setId, (float)(copies?.GetValueOrDefault(setId, 1) ?? 1))));
    }

    private static List<TaskCombination> FilterByTargetRange(List<TaskCombination> combinations, float minGem, float maxGem)
    {
        var kept = combinations.FindAll(each => minGem <= each.TotalRealGemIndex && each.TotalRealGemIndex <= maxGem);
        if (kept.Count > 0 || combinations.Count == 0)
            return kept;
        float lowest = combinations.Min(each => each.TotalRealGemIndex),
            highest = combinations.Max(each => each.TotalRealGemIndex);
        Note($"Filter FAIL: TargetRange=[{minGem:F1}-{maxGem:F1}], ActualRange=[{lowest:F1}-{highest:F1}]");
        if (TaskDebugDataCollector.IsEnabled)
            TaskDebugDataCollector.LastGeneration.RangeMissReason =
                highest < minGem ? "all_below_range"
                : lowest > maxGem ? "all_above_range"
                : "straddle_range";
        return kept;
    }

    /// <summary>No two slots ask for the same, and neither does a task and its successor.</summary>
    private static List<TaskCombination> FilterDuplicateContent(List<TaskCombination> combinations, Order order)
    {
        var kept = combinations.FindAll(IsFresh);
        if (kept.Count < combinations.Count)
            LogManager.Log(
                $"[FilterDuplicateContent] Filtered {combinations.Count - kept.Count} duplicate combinations. " + $"Remaining: {kept.Count}"
            );
        return kept;

        bool IsFresh(TaskCombination combination)
        {
            string? twin =
                order.ActiveTasks.Find(task => task.HoldsSlot && combination.Matches(task)) is { } open ? $"active task {open.TaskNo}"
                : order.CompletedTask is { } completed && combination.Matches(completed) ? $"completed task {completed.TaskNo}"
                : null;
            if (twin != null)
                LogManager.Log($"[FilterDuplicateContent] Excluding combo (matches {twin}): {combination}");
            return twin == null;
        }
    }

    private List<TaskCombination> GenerateSingleItemCombinations(Order order, IEnumerable<int> sets) =>
        [
            .. from setId in sets.Distinct()
            from level in AskableLevels(order, setId)
            let candidate = Price(setId, level, order.HeldItems)
            where candidate.RealGemIndex <= HighestUsablePrice
            select new TaskCombination([candidate]),
        ];

    private List<TaskCombination> GenerateMultiItemCombinations(Order order, int count, float targetGemMax, List<int>? sets)
    {
        var weights = sets == null ? GetBagSetCounts(order.AvailableSets.Keys) : [];
        List<TaskCombination> combinations = [];
        for (int attempt = 0; attempt < MultiItemAttempts; attempt++)
        {
            List<TaskItemCandidate> goals = [];
            List<ItemInfo> pool = [.. order.HeldItems];
            foreach (int setId in sets?.Take(count) ?? Enumerable.Range(0, count).Select(_ => SelectWeightedSet(weights, Rng.Value)))
            {
                // One gem of the budget is kept for each goal that is still to come.
                float budget = targetGemMax - goals.Sum(goal => goal.RealGemIndex) - (count - goals.Count - 1);
                List<int> levels = [.. AskableLevels(order, setId).Where(level => GetNominalGemIndex(setId, level) <= budget)];
                if (levels.Count == 0 || Price(setId, Rng.Pick(levels), pool) is not { RealGemIndex: <= HighestUsablePrice } candidate)
                    break;
                goals.Add(candidate);
                candidate.UsedActualItems.ForEach(item => pool.Remove(item));
            }
            if (goals.Count == count)
                combinations.Add(new(goals));
        }
        return combinations;
    }

    private IEnumerable<int> AskableLevels(Order order, int setId)
    {
        int lowest = _config.GetMinItemLevel(setId, EnergyMultiplier);
        return Enumerable.Range(lowest, Math.Max(0, order.AvailableSets.GetValueOrDefault(setId) - lowest + 1));
    }

    private TaskItemCandidate Price(int setId, int level, List<ItemInfo> heldItems)
    {
        float nominal = GetNominalGemIndex(setId, level);
        float real = CalculateRealGemIndex(setId, level, nominal, heldItems, out var used);
        return new(setId, level, nominal, real, GetSpawnerSetId(setId), used);
    }
}
