using static RibbonRoom.TaskDebugDataCollector;

namespace RibbonRoom;

public partial class TaskContentGenerator
{
    private const int RecordedCandidates = 20;

    private static void BeginRecord(Order order, string? source, string? trigger) =>
        Begin(
            new()
            {
                TargetGemMin = order.GemMin,
                TargetGemMax = order.GemMax,
                ControlValue = order.ControlValue,
                TaskSource = source ?? "Unknown",
                TriggerType = trigger ?? "Unknown",
                CurrentEnergyMultiplier = EnergyMultiplier,
            }
        );

    private void RecordBags(Order order)
    {
        if (!IsEnabled)
            return;
        LastGeneration.AvailableItemSets = [.. order.AvailableSets.Keys];
        (LastGeneration.ItemCountBagState, LastGeneration.ItemSetBagState) = ([.. State.ItemCountBagRemaining ?? []], SetsInBag());
        LastGeneration.ItemCountBagLevelBucket = State.ItemCountBagLevelBucket;
    }

    private static void RecordRefused(IEnumerable<TaskCombination> refused)
    {
        if (IsEnabled)
            LastGeneration.RefusedCandidates = [.. refused.Take(RecordedCandidates)];
    }

    private void RecordSuccess(
        Order order,
        int rangeStep,
        List<int> sets,
        List<TaskCombination> valid,
        BoardTaskItem task,
        long milliseconds
    )
    {
        if (!IsEnabled)
            return;
        RecordBags(order);
        var record = LastGeneration;
        (record.SelectedSets, record.TcvIterationsUsed) = (sets, rangeStep);
        record.TcvWasApplied = task.GemValue < order.GemMin || task.GemValue > order.GemMax;
        (record.FinalGemMin, record.FinalGemMax) = order.Widened(rangeStep);
        record.FinalTask = task;
        record.RealGemIndexConflictDetected = task.GemValue < record.FinalGemMin || task.GemValue > record.FinalGemMax;
        var wanted = order.ActiveTasks.SelectMany(open => open.GetTakenItems()).ToHashSet();
        record.PotentialRemainedItemConflict =
            valid.Find(combination => combination.Matches(task))?.Items.Exists(item => item.UsedActualItems.Exists(wanted.Contains))
            == true;

        var priced = (
            from setId in sets.Distinct()
            from level in Enumerable.Range(1, order.AvailableSets[setId])
            select Price(setId, level, order.HeldItems)
        )
            .Where(item => item.NominalGemIndex > 0)
            .ToList();
        record.NominalGemValues = priced.ConvertAll(item => new ItemGemInfo(item.SetId, item.Level, item.NominalGemIndex));
        record.RealGemValues = priced.ConvertAll(item => new ItemGemInfo(item.SetId, item.Level, item.RealGemIndex));
        record.ActualItemsUsed = order.HeldItems.ConvertAll(item => new ItemGemInfo(
            item.SetID,
            item.Level,
            order.AvailableSets.ContainsKey(item.SetID) ? GetNominalGemIndex(item.SetID, item.Level) : 0
        ));
        record.Candidates = [.. valid.Take(RecordedCandidates)];
        RecordTiming("TotalGeneration", milliseconds);
        RecordTaskGeneration(task.TaskNo);
    }
}
