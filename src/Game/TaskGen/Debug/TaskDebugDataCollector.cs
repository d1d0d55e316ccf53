/*
 * Keeps the record of the last task generation, the durations of its steps and a record for each
 * task number, all in static state. A generation starts with Begin, which clears the old durations
 * and sets the current record. Steps are then timed with a StartTiming and StopTiming pair, and
 * the record is filed under a task number at the end. Writes to these collections happen only
 * while logging is enabled, and GetDebugSummary turns the current state into text.
 */
using System.Diagnostics;

namespace RibbonRoom;

/// <summary>The testers' notebook of task generation. It lives in memory only, and stays empty for players.</summary>
public static class TaskDebugDataCollector
{
    private static readonly Dictionary<string, long> Timings = [];
    /// <summary>
    /// Only one step can be timed at once: a second start before the stop replaces the first, whose
    /// duration is then lost.
    /// </summary>
    private static (string Key, long Start)? _running;
    private static TaskGenerationRecord? _last;

    public static bool IsEnabled => LogManager.IsLoggingEnabled();

    /// <summary>
    /// Creates an empty record on first access, so readers need no null check before the first
    /// generation.
    /// </summary>
    public static TaskGenerationRecord LastGeneration => _last ??= new();

    /// <summary>How each open task came about, by its number.</summary>
    public static Dictionary<int, TaskGenerationRecord> TaskGenerationHistory { get; } = [];

    /// <summary>The milliseconds that the steps of the last generation took.</summary>
    public static IReadOnlyDictionary<string, long> GetTimings() => Timings;

    public static void Begin(TaskGenerationRecord record)
    {
        if (!IsEnabled)
            return;
        // Durations belong to one generation only, whereas the records by task number stay until
        // they are removed or cleared.
        Timings.Clear();
        _last = record;
    }

    public static void RecordTiming(string key, long milliseconds)
    {
        if (IsEnabled)
            Timings[key] = milliseconds;
    }

    public static void StartTiming(string key) => _running = (key, Stopwatch.GetTimestamp());

    public static void StopTiming()
    {
        // The pattern does not match null, so a stop without a start records nothing. The cast
        // drops fractions: 3.9 ms is stored as 3.
        if (_running is var (key, start))
            RecordTiming(key, (long)Stopwatch.GetElapsedTime(start).TotalMilliseconds);
        _running = null;
    }

    public static void RecordTaskGeneration(int taskNo)
    {
        // Stores the reference and not a copy, so later changes to the current record also show up
        // under this task number.
        if (IsEnabled)
            TaskGenerationHistory[taskNo] = LastGeneration;
    }

    /// <summary>
    /// Writes into the current record, so it has to run before the next Begin replaces that record.
    /// </summary>
    public static void RecordCustomTarget(int taskNo, int target)
    {
        if (!IsEnabled)
            return;
        LastGeneration.CustomGemListTarget = target;
        RecordTaskGeneration(taskNo);
    }

    public static void RemoveTaskGenerationHistory(int taskNo) => TaskGenerationHistory.Remove(taskNo);

    public static void ClearAll()
    {
        (_last, _running) = (null, null);
        Timings.Clear();
        TaskGenerationHistory.Clear();
    }

    public static string GetDebugSummary()
    {
        var last = LastGeneration;
        List<string> lines =
        [
            "=== LAST TASK GENERATION ===",
            $"Trigger: {last.TriggerType}",
            $"Source: {last.TaskSource}",
            $"Items: {last.FinalTask?.GetGoals().Count ?? 0}",
            $"Sets: {string.Join(", ", last.SelectedSets)}",
            $"Target Range: {last.TargetGemMin:F1} - {last.TargetGemMax:F1}",
            $"Energy Multiplier: x{last.CurrentEnergyMultiplier}",
            "",
            "=== PERFORMANCE ===",
            .. Timings.Select(timing => $"{timing.Key}: {timing.Value}ms"),
        ];
        // Without a final task this block is left out, and the item count above falls back to 0.
        if (last.FinalTask is { } task)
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
            $"Real Gem Index Conflict: {last.RealGemIndexConflictDetected}",
            $"Remained Item Conflict: {last.PotentialRemainedItemConflict}"
        );
        return string.Concat(lines.Select(line => line + "\n"));
    }
}
