/*
 * Gathers what testers want to know about task generation in static state: the current record, the
 * step durations and the records by task number. StartGenerationRecord comes first, since it drops
 * the durations of the generation before. Each step is then enclosed by StartStepTiming and
 * StopStepTiming, and AssignLastRecordToTask links the record to the task that came out. With
 * logging disabled these calls leave the record and the collections as they are.
 */
using System.Diagnostics;

namespace RibbonRoom;

/// <summary>Collects data about task generation, but only for developers and testers.</summary>
public static class TaskGenerationRecorder
{
    private static readonly Dictionary<string, long> DurationMsByGenerationStep = [];
    /// <summary>
    /// Holds a single step, so timings cannot be nested: starting an inner step discards the outer
    /// start time.
    /// </summary>
    private static (string Key, long Start)? _runningStepTiming;
    private static TaskGenerationRecord? _lastTaskGeneration;

    public static bool IsEnabled => LogManager.IsLoggingEnabled();

    /// <summary>
    /// Never null, because an empty record is created when none exists. Its empty GenerationReason
    /// shows that nothing was generated yet.
    /// </summary>
    public static TaskGenerationRecord LastTaskGeneration => _lastTaskGeneration ??= new();

    /// <summary>How each open task was generated, by task number.</summary>
    public static Dictionary<int, TaskGenerationRecord> RecordsByTaskNumber { get; } = [];

    /// <summary>
    /// Returns the live dictionary as a read-only view, so its contents change with the next
    /// generation.
    /// </summary>
    public static IReadOnlyDictionary<string, long> GetDurationMsByGenerationStep() => DurationMsByGenerationStep;

    public static void StartGenerationRecord(TaskGenerationRecord record)
    {
        if (!IsEnabled)
            return;
        DurationMsByGenerationStep.Clear();
        _lastTaskGeneration = record;
    }

    public static void RecordStepDuration(string stepName, long milliseconds)
    {
        // A step name recorded twice in one generation keeps only the later duration; the values
        // are not added up.
        if (IsEnabled)
            DurationMsByGenerationStep[stepName] = milliseconds;
    }

    public static void StartStepTiming(string stepName) => _runningStepTiming = (stepName, Stopwatch.GetTimestamp());

    public static void StopStepTiming()
    {
        // Null does not match this pattern, so an unmatched stop is harmless. Durations are cut to
        // whole milliseconds, and a step of 0.8 ms is stored as 0.
        if (_runningStepTiming is var (key, start))
            RecordStepDuration(key, (long)Stopwatch.GetElapsedTime(start).TotalMilliseconds);
        _runningStepTiming = null;
    }

    public static void AssignLastRecordToTask(int taskNo)
    {
        // The task shares the record object with LastTaskGeneration, so values filled in
        // afterwards reach both.
        if (IsEnabled)
            RecordsByTaskNumber[taskNo] = LastTaskGeneration;
    }

    public static void RecordTargetGemPriceFromCustomList(int taskNo, int targetGemPrice)
    {
        if (!IsEnabled)
            return;
        // Changes whichever record is current, so call it before another generation starts, or the
        // target ends up in the wrong record.
        LastTaskGeneration.TargetGemPriceFromCustomList = targetGemPrice;
        AssignLastRecordToTask(taskNo);
    }

    public static void RemoveRecordOfTask(int taskNo) => RecordsByTaskNumber.Remove(taskNo);

    public static void ClearRecords()
    {
        _lastTaskGeneration = null;
        // Dropping the running step keeps a later stop from adding a duration to the cleared data.
        _runningStepTiming = null;
        DurationMsByGenerationStep.Clear();
        RecordsByTaskNumber.Clear();
    }

    public static string GetLastGenerationSummary()
    {
        var last = LastTaskGeneration;
        // Works without any generation too: the empty record then yields blank texts, zeros and no
        // duration lines.
        List<string> lines =
        [
            "=== LAST TASK GENERATION ===",
            $"Trigger: {last.GenerationReason}",
            $"Source: {last.ReportedTaskSource}",
            $"Items: {last.GeneratedTask?.SplitIntoSingleItemGoals().Count ?? 0}",
            $"Sets: {string.Join(", ", last.SelectedItemSetIds)}",
            $"Target Range: {last.MinTargetGemPrice:F1} - {last.MaxTargetGemPrice:F1}",
            $"Energy Multiplier: x{last.CurrentEnergyMultiplier}",
            "",
            "=== PERFORMANCE ===",
            .. DurationMsByGenerationStep.Select(timing => $"{timing.Key}: {timing.Value}ms"),
        ];
        if (last.GeneratedTask is { } task)
            lines.AddRange(
                "",
                "=== FINAL TASK ===",
                $"Task #{task.TaskNo}",
                $"Difficulty: {task.Difficulty}",
                $"Total Real Gem: {task.GemValue:F1}",
                $"Rewards: XP={task.XP}, Coin={task.CoinReward}"
            );
        lines.AddRange(
            "",
            "=== CONFLICT CHECKS ===",
            $"Real Gem Index Conflict: {last.IsPriceOutsideWidenedRange}",
            $"Remained Item Conflict: {last.UsesItemsNeededByOtherTasks}"
        );
        return string.Concat(lines.Select(line => line + "\n"));
    }
}
