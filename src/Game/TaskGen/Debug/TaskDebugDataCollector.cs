using System.Diagnostics;

namespace VevazAzovaz.TaskGen;

/// <summary>The testers' notebook of task generation. It lives in memory only, and stays empty for players.</summary>
public static class TaskDebugDataCollector
{
    private static readonly Dictionary<string, long> Timings = [];
    private static (string Key, long Start)? _running;
    private static TaskGenerationRecord? _last;

    public static bool IsEnabled => LogManager.IsLoggingEnabled();

    public static TaskGenerationRecord LastGeneration => _last ??= new();

    /// <summary>How each open task came about, by its number.</summary>
    public static Dictionary<int, TaskGenerationRecord> TaskGenerationHistory { get; } = [];

    /// <summary>The milliseconds that the steps of the last generation took.</summary>
    public static IReadOnlyDictionary<string, long> GetTimings() => Timings;

    public static void Begin(TaskGenerationRecord record)
    {
        if (!IsEnabled)
            return;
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
        if (_running is var (key, start))
            RecordTiming(key, (long)Stopwatch.GetElapsedTime(start).TotalMilliseconds);
        _running = null;
    }

    public static void RecordTaskGeneration(int taskNo)
    {
        if (IsEnabled)
            TaskGenerationHistory[taskNo] = LastGeneration;
    }

    public static void RecordCustomTarget(int taskNo, int target)
    {
        if (!IsEnabled)
            return;
        LastGeneration.CustomGemListTarget = target;
        RecordTaskGeneration(taskNo);
    }

    public static void RemoveTaskGenerationHistory(int taskNo) => TaskGenerationHistory.Remove(taskNo);
}
