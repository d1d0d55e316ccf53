using System.Diagnostics;

namespace RibbonRoom;

/// <summary>Collects data about task generation, but only for developers and testers.</summary>
internal sealed class TaskDebugRecorder(
    SavedTasksEntity savedTasks,
    TaskShuffleBags shuffleBags,
    TaskItemCombiner combiner,
    ItemGemPrices prices
)
{
    private const int MaxRecordedCombinations = 20;

    private static readonly PerGame<RecorderState> GameState = new(static () => new());

    public static bool IsEnabled => LogManager.IsLoggingEnabled();

    public static TaskDebugRecord LastTaskGeneration => State.LastTaskGeneration;

    /// <summary>How each open task was generated, by task number.</summary>
    public static Dictionary<int, TaskDebugRecord> RecordsByTaskNumber => State.RecordsByTaskNumber;

    private static RecorderState State => GameState.Value;

    public static IReadOnlyDictionary<string, long> GetDurationMsByGenerationStep() => State.DurationMsByGenerationStep;

    public static void StartGenerationRecord(TaskGenerationRequest request)
    {
        if (!IsEnabled)
            return;
        State.DurationMsByGenerationStep.Clear();
        State.LastTaskGeneration = new()
        {
            RequestedMinGemPrice = request.MinGemPrice,
            RequestedMaxGemPrice = request.MaxGemPrice,
            PriceRangeWideningPerStep = request.PriceRangeWideningPerStep,
            TaskSourceForAnalytics = GeneratedTaskFactory.TaskSource,
            GenerationReason = request.Reason,
            CurrentEnergyMultiplier = request.EnergyMultiplier,
        };
    }

    private static void RecordStepDuration(string stepName, long milliseconds)
    {
        if (IsEnabled)
            State.DurationMsByGenerationStep[stepName] = milliseconds;
    }

    public static void StartStepTiming(string stepName) => State.RunningStepTiming = (stepName, Stopwatch.GetTimestamp());

    public static void StopStepTiming()
    {
        if (State.RunningStepTiming is var (key, start))
            RecordStepDuration(key, (long)Stopwatch.GetElapsedTime(start).TotalMilliseconds);
        State.RunningStepTiming = null;
    }

    private static void AssignLastRecordToTask(int taskNo)
    {
        if (IsEnabled)
            RecordsByTaskNumber[taskNo] = LastTaskGeneration;
    }

    public static void RecordConfiguredGemPriceOfTask(int taskNo, int configuredGemPrice)
    {
        if (!IsEnabled)
            return;
        LastTaskGeneration.ConfiguredGemPriceOfTask = configuredGemPrice;
        AssignLastRecordToTask(taskNo);
    }

    public static void RemoveRecordOfTask(int taskNo) => RecordsByTaskNumber.Remove(taskNo);

    public static void ClearRecords() => GameState.Value = new();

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

    private sealed class RecorderState
    {
        public readonly Dictionary<string, long> DurationMsByGenerationStep = [];
        public readonly Dictionary<int, TaskDebugRecord> RecordsByTaskNumber = [];
        public TaskDebugRecord LastTaskGeneration = new();
        public (string Key, long Start)? RunningStepTiming;
    }
}
