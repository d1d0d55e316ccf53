namespace RibbonRoom;

/// <summary>The running timed task or, after its end, the last one.</summary>
public class TimeLimitedTaskEntity : IExpiring
{
    public long TaskStartTime;
    public long TaskEndTime;
    public bool IsRandom;
    public bool IsHighToLow;
    public TimeLimitedTaskId TimeLimitedTaskId = new();

    public UnverifiedTime? DoubtfulTime { get; set; }

    long IExpiring.EndsAt
    {
        get => TaskEndTime;
        set => TaskEndTime = value;
    }

    public int TaskIndex => TimeLimitedTaskId.index;

    public int MaxLevel => TimeLimitedTaskId.maxLevel;

    public void SetIds(int bucketId, int taskId, int levelMax) =>
        TimeLimitedTaskId = new()
        {
            bucket = bucketId,
            index = taskId,
            maxLevel = levelMax,
        };

    /// <summary>At most one comes on a UTC day. Who has had tomorrow's, on a clock that was ahead, waits until that day is over.</summary>
    public bool HasStartedToday() => DateUtils.ConvertMilliSecondsToDateTime(TaskStartTime).Date >= DateUtils.GetUtcNow().Date;

    public bool IsExpired() => GetRemainingMs() <= 0;

    public long GetRemainingMs() => TaskEndTime - DateUtils.GetCurrentMilliseconds();

    public void SetTimes(long start, long end, bool isRandom)
    {
        TaskStartTime = start;
        TaskEndTime = end;
        IsRandom = isRandom;
        DoubtfulTime = null;
    }

    public string GetReportId() => $"{TimeLimitedTaskId.bucket}_{TaskIndex}_{MaxLevel}";

    public string GetReportIdJson() => JsonConvert.SerializeObject(TimeLimitedTaskId);

    public string GetPickTypeForReport() =>
        !IsRandom ? "Ordered"
        : IsHighToLow ? "Random_HTL"
        : "Random_LTH";

    // The start stays on its day when the clock is set, so the two times do not tell how long the task runs.
    public string GetTimeInfoJson(bool isStart) =>
        JsonConvert.SerializeObject(
            new TimeLimitedTaskTimeInfo(
                CurrentGame.MainBoardData.TimeLimitedTaskData.TaskDurationMs / 1000,
                isStart ? 0 : (int)(GetRemainingMs() / 1000)
            )
        );
}

/// <summary>Which entry of the configuration a timed task came from.</summary>
public class TimeLimitedTaskId
{
    public int bucket;
    public int index;
    public int maxLevel;
}

/// <summary>A timed task's whole and remaining seconds, for analytics.</summary>
public record struct TimeLimitedTaskTimeInfo(int start, int end);
