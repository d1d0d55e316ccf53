/*
 * Builds the goal combinations that a task could have and narrows them down. Single-item
 * generation tries every allowed level of the given sets, while multi-item generation makes a
 * fixed number of random attempts within a gem budget. Both price goals through CreateCandidate,
 * which takes held items into account. FilterByGemRange and ExcludeDuplicateTasks then drop
 * combinations by their remaining price or because a task already asks for the same items.
 */
namespace RibbonRoom;

public partial class TaskContentGenerator
{
    private const int MaxCombinationAttempts = 100;
    /// <summary>
    /// Limits the remaining price of a single candidate in both generators; a price exactly at the
    /// limit passes.
    /// </summary>
    private const float MaxGemPrice = 1_000_000;

    /// <summary>Draws by weight, in the order of the sets; -1 when there are none.</summary>
    /// <param name="randomShare">From 0 to 1.</param>
    public static int PickWeightedSet(OrderedDictionary<int, float> weightedSets, float randomShare)
    {
        if (weightedSets.Count == 0)
        {
            LogManager.LogWarning("[SelectWeightedSet] weightedSets is null or empty");
            return -1;
        }
        var (total, sum) = (weightedSets.Values.Sum(), 0f);
        // Returns the first set at which the running sum reaches the share of the total. With
        // weights 1 and 3 and a share of 0.5 the mark is 2: the sums are 1 and 4, so the second
        // set wins. If the total is not positive, the first set is taken.
        foreach (var (setId, weight) in weightedSets)
            if ((sum += weight) >= total * randomShare || total <= 0)
                return setId;
        // Catches a running sum that rounding keeps just below the mark.
        return weightedSets.GetAt(weightedSets.Count - 1).Key;
    }

    /// <summary>How many copies of each set the level's bag holds; one of a set that it doesn't name.</summary>
    private OrderedDictionary<int, float> GetWeightsBySetId(IEnumerable<int> availableSetIds)
    {
        var copies = LevelConfig?.ItemSetBag?.Dict;
        // The default of 1 covers a missing table as well as a missing set. A set listed with 0
        // keeps weight 0.
        return new(availableSetIds.Select(setId => KeyValuePair.Create(setId, (float)(copies?.GetValueOrDefault(setId, 1) ?? 1))));
    }

    private static List<TaskCombination> FilterByGemRange(List<TaskCombination> combinations, float minGem, float maxGem)
    {
        // Both ends of the range are included.
        var kept = combinations.FindAll(each => minGem <= each.RemainingGemPrice && each.RemainingGemPrice <= maxGem);
        // An empty input must leave here, as Min and Max below throw on an empty list.
        if (kept.Count > 0 || combinations.Count == 0)
            return kept;
        float lowest = combinations.Min(each => each.RemainingGemPrice),
            highest = combinations.Max(each => each.RemainingGemPrice);
        Log($"Filter FAIL: TargetRange=[{minGem:F1}-{maxGem:F1}], ActualRange=[{lowest:F1}-{highest:F1}]");
        // For a range of 10 to 20, prices of 5 and 8 are all below, 25 and 30 all above, and 5 and
        // 30 straddle it.
        if (TaskDebugDataCollector.IsEnabled)
            TaskDebugDataCollector.LastGeneration.NoCandidateReason =
                highest < minGem ? "all_below_range"
                : lowest > maxGem ? "all_above_range"
                : "straddle_range";
        return kept;
    }

    /// <summary>No two slots ask for the same, and neither does a task and its successor.</summary>
    private static List<TaskCombination> ExcludeDuplicateTasks(List<TaskCombination> combinations, GenerationRequest request)
    {
        var kept = combinations.FindAll(IsFresh);
        if (kept.Count < combinations.Count)
            LogManager.Log(
                $"[FilterDuplicateContent] Filtered {combinations.Count - kept.Count} duplicate combinations. " + $"Remaining: {kept.Count}"
            );
        return kept;

        bool IsFresh(TaskCombination combination)
        {
            // Open tasks count only if they use a task slot; the completed task is compared
            // regardless.
            string? twin =
                request.ActiveTasks.Find(task => task.UsesTaskSlot && combination.HasSameItemsAs(task)) is { } open
                    ? $"active task {open.TaskNo}"
                : request.CompletedTask is { } completed && combination.HasSameItemsAs(completed) ? $"completed task {completed.TaskNo}"
                : null;
            if (twin != null)
                LogManager.Log($"[FilterDuplicateContent] Excluding combo (matches {twin}): {combination}");
            return twin == null;
        }
    }

    /// <summary>
    /// These combinations are alternatives, so each is priced against all the unneeded held items.
    /// Distinct matters because a bag can yield the same set twice.
    /// </summary>
    private List<TaskCombination> GenerateSingleItemCombinations(GenerationRequest request, IEnumerable<int> sets) =>
        [
            .. from setId in sets.Distinct()
            from level in GetAllowedItemLevels(request, setId)
            let candidate = CreateCandidate(setId, level, request.UnneededHeldItems)
            where candidate.RemainingGemPrice <= MaxGemPrice
            select new TaskCombination([candidate]),
        ];

    private List<TaskCombination> GenerateMultiItemCombinations(GenerationRequest request, int count, float targetGemMax, List<int>? sets)
    {
        var weights = sets == null ? GetWeightsBySetId(request.MaxLevelsByItemSetId.Keys) : [];
        List<TaskCombination> combinations = [];
        for (int attempt = 0; attempt < MaxCombinationAttempts; attempt++)
        {
            List<TaskItemCandidate> goals = [];
            List<ItemInfo> pool = [.. request.UnneededHeldItems];
            // Given sets are used in their order; otherwise each goal draws its own set, and a set
            // may come up twice.
            foreach (int setId in sets?.Take(count) ?? Enumerable.Range(0, count).Select(_ => PickWeightedSet(weights, Rng.NextFloat)))
            {
                // One gem of the budget is kept for each goal that is still to come.
                float budget = targetGemMax - goals.Sum(goal => goal.RemainingGemPrice) - (count - goals.Count - 1);
                // For a maximum of 50 and three goals, once the first costs 20 the second may cost
                // 50 - 20 - 1 = 29. Levels are checked by full price, but spent budget is counted
                // by remaining price, so held items leave more for later goals.
                List<int> levels = [.. GetAllowedItemLevels(request, setId).Where(level => GetFullGemPrice(setId, level) <= budget)];
                if (
                    levels.Count == 0
                    || CreateCandidate(setId, Rng.PickItem(levels), pool) is not { RemainingGemPrice: <= MaxGemPrice } candidate
                )
                    break;
                goals.Add(candidate);
                // A held item lowers the price of one goal only. The pool is copied anew for each
                // attempt, so a failed one uses nothing up.
                candidate.UsedHeldItems.ForEach(item => pool.Remove(item));
            }
            // An attempt that broke off, or was given too few sets, is dropped rather than kept as
            // a smaller task.
            if (goals.Count == count)
                combinations.Add(new(goals));
        }
        return combinations;
    }

    /// <summary>
    /// A minimum of 3 and a maximum of 7 give levels 3 to 7. If the maximum is below the minimum
    /// the result is empty, which also ends an attempt for a set that isn't available.
    /// </summary>
    private IEnumerable<int> GetAllowedItemLevels(GenerationRequest request, int setId)
    {
        int lowest = _config.GetMinItemLevel(setId, EnergyMultiplier);
        return Enumerable.Range(lowest, Math.Max(0, request.MaxLevelsByItemSetId.GetValueOrDefault(setId) - lowest + 1));
    }

    private TaskItemCandidate CreateCandidate(int setId, int level, List<ItemInfo> heldItems)
    {
        float nominal = GetFullGemPrice(setId, level);
        float real = CalculateRemainingGemPrice(setId, level, nominal, heldItems, out var used);
        return new(setId, level, nominal, real, GetSpawnerSetId(setId), used);
    }
}
