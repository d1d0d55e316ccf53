/*
 * Copies the inputs, bags, prices and outcome of a task generation into TaskDebugDataCollector for
 * debugging. StartGenerationRecord opens a record with the request's values, and the other methods
 * fill in LastGeneration as the generation goes on. RecordGeneratedTask completes the record and
 * saves it under the task's number. Apart from the start and the price helper, the methods here
 * check IsEnabled themselves.
 */
using static RibbonRoom.TaskDebugDataCollector;

namespace RibbonRoom;

public partial class TaskContentGenerator
{
    private const int MaxRecordedCandidates = 20;

    private static void StartGenerationRecord(GenerationRequest request, string? source, string? reason) =>
        TaskDebugDataCollector.StartGenerationRecord(
            new()
            {
                TargetGemMin = request.GemMin,
                TargetGemMax = request.GemMax,
                RangeWideningShare = request.RangeWideningShare,
                TaskSource = source ?? "Unknown",
                GenerationReason = reason ?? "Unknown",
                CurrentEnergyMultiplier = EnergyMultiplier,
            }
        );

    private void RecordBags(GenerationRequest request)
    {
        if (!IsEnabled)
            return;
        LastGeneration.AvailableItemSetIds = [.. request.MaxLevelsByItemSetId.Keys];
        // The bags are copied, so later draws don't change the record.
        LastGeneration.ItemCountBag = [.. TaskState.ItemCountBagRemaining ?? []];
        LastGeneration.ItemSetBag = GetActiveSetIdsInBag();
        LastGeneration.ConfigLevelOfItemCountBag = TaskState.ItemCountBagLevelBucket;
    }

    private static void RecordRejectedCandidates(IEnumerable<TaskCombination> rejected)
    {
        if (IsEnabled)
            LastGeneration.RejectedCandidates = [.. rejected.Take(MaxRecordedCandidates)];
    }

    private void RecordGeneratedTask(
        GenerationRequest request,
        int rangeStep,
        List<int> sets,
        List<TaskCombination> valid,
        BoardTaskItem task,
        long milliseconds
    )
    {
        if (!IsEnabled)
            return;
        // Overwrites any earlier bag values with the bags as they stand now that the task exists.
        RecordBags(request);
        var record = LastGeneration;
        record.SelectedItemSetIds = sets;
        record.RangeWideningStepCount = rangeStep;
        // Measured against the requested range, whereas the later flag uses the widened one: a
        // price of 22 is outside 10 to 20 but inside a widened 8 to 24.
        record.IsPriceOutsideTargetRange = task.GemValue < request.GemMin || task.GemValue > request.GemMax;
        (record.WidenedGemMin, record.WidenedGemMax) = request.GetWidenedGemRange(rangeStep);
        record.GeneratedTask = task;
        record.IsPriceOutsideWidenedRange = task.GemValue < record.WidenedGemMin || task.GemValue > record.WidenedGemMax;
        var itemsNeededByOtherTasks = request.ActiveTasks.SelectMany(activeTask => activeTask.GetRequiredItems()).ToHashSet();
        // The task is traced back to its combination by its items, since the combination knows
        // which held items lowered the price. Without a match the list is empty and the flag below
        // stays false.
        var usedItems = valid.Find(combination => combination.HasSameItemsAs(task))?.Items.SelectMany(item => item.UsedHeldItems) ?? [];
        record.UsesItemsNeededByOtherTasks = usedItems.Any(itemsNeededByOtherTasks.Contains);

        RecordGemPrices(request, sets);
        record.Candidates = [.. valid.Take(MaxRecordedCandidates)];
        SaveStepDuration("TotalGeneration", milliseconds);
        SaveGenerationOfTask(task.TaskNo);
    }

    /// <summary>
    /// Relies on the caller's IsEnabled check.
    /// </summary>
    private void RecordGemPrices(GenerationRequest request, List<int> sets)
    {
        var record = LastGeneration;
        var pricedItems = (
            from setId in sets.Distinct()
            from level in Enumerable.Range(1, request.MaxLevelsByItemSetId[setId])
            select CreateCandidate(setId, level, request.UnneededHeldItems)
        )
            .Where(item => item.FullGemPrice > 0)
            .ToList();
        record.FullGemPrices = pricedItems.ConvertAll(item => new ItemGemPrice(item.SetId, item.Level, item.FullGemPrice));
        record.RemainingGemPrices = pricedItems.ConvertAll(item => new ItemGemPrice(item.SetId, item.Level, item.RemainingGemPrice));
        // Held items of sets that aren't available are listed with price 0 instead of being
        // priced.
        record.HeldItems = request.UnneededHeldItems.ConvertAll(item => new ItemGemPrice(
            item.SetID,
            item.Level,
            request.MaxLevelsByItemSetId.ContainsKey(item.SetID) ? GetFullGemPrice(item.SetID, item.Level) : 0
        ));
    }
}
