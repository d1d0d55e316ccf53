namespace RibbonRoom;

/// <summary>The running timed task, or the last one if none is running.</summary>
public class TimeLimitedTaskEntity : IExpiring
{
    [SavedTime(SavedTimeKind.CorrectedByOwner)]
    public long TaskStartTime;

    [SavedTime(SavedTimeKind.CorrectedByOwner)]
    public long TaskEndTime;
    public bool IsRandom;
    public bool IsHighToLow;
    public TimeLimitedTaskId TimeLimitedTaskId = new();

    public AbsenceMeasuredBySystemClock? DoubtfulTime { get; set; }

    long IExpiring.EndsAtMs
    {
        get => TaskEndTime;
        set => TaskEndTime = value;
    }

    public int TaskIndex => TimeLimitedTaskId.index;

    public int MaxLevel => TimeLimitedTaskId.maxLevel;

    public void SetTimeLimitedTaskId(int levelRangeIndex, int taskIndex, int maxPlayerLevel) =>
        TimeLimitedTaskId = new()
        {
            bucket = levelRangeIndex,
            index = taskIndex,
            maxLevel = maxPlayerLevel,
        };

    /// <summary>
    /// True if the timed task of the current UTC day has already started. If the system clock was ahead when a task started, this stays
    /// true until the day of that start is over.
    /// </summary>
    public bool HasStartedToday() => DateUtils.FromUnixMilliseconds(TaskStartTime).Date >= DateUtils.GetUtcNow().Date;

    public bool IsExpired() => GetRemainingMs() <= 0;

    public long GetRemainingMs() => TaskEndTime - DateUtils.GetCurrentUnixMilliseconds();

    public void SetTimesAndWhetherPickedRandomly(long startMs, long endMs, bool wasPickedRandomly)
    {
        TaskStartTime = startMs;
        TaskEndTime = endMs;
        IsRandom = wasPickedRandomly;
        DoubtfulTime = null;
    }

    public string GetTaskIdForAnalytics() => $"{TimeLimitedTaskId.bucket}_{TaskIndex}_{MaxLevel}";

    public string GetTaskIdJsonForAnalytics() => JsonConvert.SerializeObject(TimeLimitedTaskId);

    public string GetSelectionModeForAnalytics() =>
        !IsRandom ? "Ordered"
        : IsHighToLow ? "Random_HTL"
        : "Random_LTH";

    // Reports the configured duration. It cannot be calculated from start and end, because only the end is corrected when the system clock
    // changes.
    public string GetTotalAndRemainingSecondsJsonForAnalytics(bool isTaskStartReport) =>
        JsonConvert.SerializeObject(
            new TotalAndRemainingTaskSeconds(
                CurrentGame.MainBoardData.TimeLimitedTaskData.TaskDurationMs / 1000,
                isTaskStartReport ? 0 : (int)(GetRemainingMs() / 1000)
            )
        );
}

/// <summary>The config entry that a timed task was created from.</summary>
public class TimeLimitedTaskId
{
    public int bucket;
    public int index;
    public int maxLevel;
}

/// <summary>The total and remaining seconds of a timed task, for analytics.</summary>
public record struct TotalAndRemainingTaskSeconds(int start, int end);
