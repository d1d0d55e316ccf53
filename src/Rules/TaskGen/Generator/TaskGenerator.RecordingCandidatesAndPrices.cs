/*
 * Copies the inputs, rejected candidates and result of a task search into the recorder's last
 * generation record. StartGenerationRecord must run first, since the other methods fill in the
 * record that it starts. The sets and bags are recorded before the search and again after success,
 * and RecordGeneratedTask finally links the record to the task's number. When the recorder is
 * disabled, the methods called by the search after the start return without doing this work.
 */
using static RibbonRoom.TaskGenerationRecorder;

namespace RibbonRoom;

public partial class TaskGenerator
{
    private const int MaxRecordedCombinations = 20;

    /// <summary>
    /// The call needs the recorder's class name, because the plain name would refer to this method
    /// and not to the statically imported one.
    /// </summary>
    private static void StartGenerationRecord(TaskGenerationRequest request, string? source, string? reason) =>
        TaskGenerationRecorder.StartGenerationRecord(
            new()
            {
                RequestedMinGemPrice = request.MinGemPrice,
                RequestedMaxGemPrice = request.MaxGemPrice,
                PriceRangeWideningPerStep = request.PriceRangeWideningPerStep,
                TaskSourceForAnalytics = source ?? "Unknown",
                GenerationReason = reason ?? "Unknown",
                CurrentEnergyMultiplier = EnergyMultiplier,
            }
        );

    private void RecordAvailableItemSetsAndShuffleBags(TaskGenerationRequest request)
    {
        if (!IsEnabled)
            return;
        LastTaskGeneration.AvailableItemSetIds = [.. request.MaxLevelsByItemSetId.Keys];
        // Copied, because later picks and returns change the saved bag in place.
        LastTaskGeneration.ItemCountsLeftInShuffleBag = [.. SavedTasks.ItemCountBagRemaining ?? []];
        LastTaskGeneration.ItemSetIdsLeftInShuffleBag = GetItemSetIdsLeftInShuffleBag();
        LastTaskGeneration.ItemCountConfigLevel = SavedTasks.ItemCountBagLevelBucket;
    }

    /// <summary>
    /// Each attempt overwrites the list of the previous one, so the record shows the rejections of
    /// the latest attempt. The sequence is evaluated only if the recorder is enabled.
    /// </summary>
    private static void RecordRejectedCombinations(IEnumerable<TaskItemCombination> rejected)
    {
        if (IsEnabled)
            LastTaskGeneration.RejectedCombinations = [.. rejected.Take(MaxRecordedCombinations)];
    }

    private void RecordGeneratedTask(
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
        // Recorded again because the search has changed the bags since the first time. The record
        // now shows them without the entries that this task used.
        RecordAvailableItemSetsAndShuffleBags(request);
        var record = LastTaskGeneration;
        record.SelectedItemSetIds = sets;
        record.PriceRangeWideningStepCount = wideningStep;
        // Compares the task's price with the requested range, not the step number. A price of 150
        // for a range of 100 to 200 gives false even if it was found in step 2.
        record.WasPriceRangeWideningNeeded = task.GemValue < request.MinGemPrice || task.GemValue > request.MaxGemPrice;
        (record.MinGemPriceOfWidenedRange, record.MaxGemPriceOfWidenedRange) = request.GetWidenedGemPriceRange(wideningStep);
        record.GeneratedTask = task;
        record.IsPriceOutsideWidenedRange =
            task.GemValue < record.MinGemPriceOfWidenedRange || task.GemValue > record.MaxGemPriceOfWidenedRange;
        // The task does not carry its combination, so it is found again by its items. If none
        // matches, the check below gets null and returns false.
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
        // Prices all levels from 1, including those below the minimum for tasks. Each is priced
        // alone against all unneeded items. A set can be drawn twice, so repeated ids are dropped.
        // Each set must be in the request, because the lookup throws on a missing key.
        var pricedItems = (
            from setId in sets.Distinct()
            from level in Enumerable.Range(1, request.MaxLevelsByItemSetId[setId])
            select CreateItemCandidate(setId, level, request.UnneededOwnedItems)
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
        // Owned items whose set is not available for this task are listed with a price of 0.
        record.OwnedItemGemPrices = request.UnneededOwnedItems.ConvertAll(item => new ItemGemPrice(
            item.SetID,
            item.Level,
            request.MaxLevelsByItemSetId.ContainsKey(item.SetID) ? GetGemPriceIgnoringOwnedItems(item.SetID, item.Level) : 0
        ));
    }
}
