using static RibbonRoom.TaskDebugRecorder;

namespace RibbonRoom;

/// <summary>Records the candidates and prices from which a task was generated.</summary>
internal sealed class TaskDebugRecordWriter(
    SavedTasksEntity savedTasks,
    TaskShuffleBags shuffleBags,
    TaskItemCombiner combiner,
    ItemGemPrices prices
)
{
    private const int MaxRecordedCombinations = 20;

    public static void StartGenerationRecord(TaskGenerationRequest request) =>
        TaskDebugRecorder.StartGenerationRecord(
            new()
            {
                RequestedMinGemPrice = request.MinGemPrice,
                RequestedMaxGemPrice = request.MaxGemPrice,
                PriceRangeWideningPerStep = request.PriceRangeWideningPerStep,
                TaskSourceForAnalytics = GeneratedTaskFactory.TaskSource,
                GenerationReason = request.Reason,
                CurrentEnergyMultiplier = request.EnergyMultiplier,
            }
        );

    public void RecordAvailableItemSetsAndShuffleBags(TaskGenerationRequest request)
    {
        if (!IsEnabled)
            return;
        LastTaskGeneration.AvailableItemSetIds = [.. request.MaxLevelsByItemSetId.Keys];
        LastTaskGeneration.ItemCountsLeftInShuffleBag = [.. savedTasks.ItemCountBagRemaining ?? []];
        LastTaskGeneration.ItemSetIdsLeftInShuffleBag = shuffleBags.GetRemainingItemSetIds();
        LastTaskGeneration.ItemCountConfigLevel = savedTasks.ItemCountBagLevelBucket;
    }

    public static void RecordRejectedCombinations(IEnumerable<TaskItemCombination> rejected)
    {
        if (IsEnabled)
            LastTaskGeneration.RejectedCombinations = [.. rejected.Take(MaxRecordedCombinations)];
    }

    public void RecordGeneratedTask(
        TaskGenerationRequest request,
        int wideningStep,
        List<int> sets,
        List<TaskItemCombination> validCombinations,
        CustomerTask task,
        long milliseconds
    )
    {
        if (!IsEnabled)
            return;
        RecordAvailableItemSetsAndShuffleBags(request);
        var record = LastTaskGeneration;
        record.SelectedItemSetIds = sets;
        record.PriceRangeWideningStepCount = wideningStep;
        record.WasPriceRangeWideningNeeded = task.GemValue < request.MinGemPrice || task.GemValue > request.MaxGemPrice;
        (record.MinGemPriceOfWidenedRange, record.MaxGemPriceOfWidenedRange) = request.GetWidenedGemPriceRange(wideningStep);
        record.GeneratedTask = task;
        record.IsPriceOutsideWidenedRange =
            task.GemValue < record.MinGemPriceOfWidenedRange || task.GemValue > record.MaxGemPriceOfWidenedRange;
        var combinationOfTask = validCombinations.Find(combination => combination.HasSameItemsAs(task));
        record.UsesItemsNeededByOtherTasks = UsesItemsNeededByTasks(combinationOfTask, request.ActiveTasks);

        RecordGemPrices(request, sets);
        record.CandidateCombinations = [.. validCombinations.Take(MaxRecordedCombinations)];
        RecordStepDuration("TotalGeneration", milliseconds);
        AssignLastRecordToTask(task.TaskNo);
    }

    private static bool UsesItemsNeededByTasks(TaskItemCombination? combination, List<CustomerTask> tasks)
    {
        var neededItems = tasks.SelectMany(task => task.GetRequiredItems()).ToHashSet();
        var usedItems = combination?.Items.SelectMany(item => item.OwnedItemsUsedForTask) ?? [];
        return usedItems.Any(neededItems.Contains);
    }

    private void RecordGemPrices(TaskGenerationRequest request, List<int> sets)
    {
        var record = LastTaskGeneration;
        var pricedItems = (
            from setId in sets.Distinct()
            from level in Enumerable.Range(1, request.MaxLevelsByItemSetId[setId])
            select combiner.CreateItemCandidate(setId, level, request.UnneededOwnedItems)
        )
            .Where(item => item.GemPriceIgnoringOwnedItems > 0)
            .ToList();
        record.GemPricesIgnoringOwnedItems = pricedItems.ConvertAll(item => new ItemGemPrice(
            item.SetId,
            item.Level,
            item.GemPriceIgnoringOwnedItems
        ));
        record.GemPricesReducedByOwnedItems = pricedItems.ConvertAll(item => new ItemGemPrice(
            item.SetId,
            item.Level,
            item.GemPriceReducedByOwnedItems
        ));
        record.OwnedItemGemPrices = request.UnneededOwnedItems.ConvertAll(item => new ItemGemPrice(
            item.SetID,
            item.Level,
            request.MaxLevelsByItemSetId.ContainsKey(item.SetID) ? prices.GetGemPriceIgnoringOwnedItems(item.SetID, item.Level) : 0
        ));
    }
}
