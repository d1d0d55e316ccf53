namespace RibbonRoom;

/// <summary>The daily task with a clock: the remote feature "timelimited_task_config".</summary>
public partial class TimeLimitedTaskConfig : RemoteConfig<TimeLimitedTaskConfig>
{
    public bool IsActive;
    public int UnlockLevel;

    /// <summary>In milliseconds.</summary>
    [RequiredContent("she leaves as she comes")]
    public int TaskDuration;
    public int TaskNo;
    public bool IsRandom;
    public bool IsHighToLow;

    /// <summary>How many item sets a random pick prefers.</summary>
    public int SortedTaskCount;
    public WeekdayRewardRules[]? DayRewardings;
    public TimeLimitedTaskLevelRange[]? TaskBuckets;
    public ItemCoinValue[]? ItemCoinRewardings;

    protected override string ConfigName => "default_time_limited_task_config";

    /// <summary>The lowest bucket that serves the level and its place among them; above them all, the highest and -1.</summary>
    public (TimeLimitedTaskLevelRange? Bucket, int Position) GetBucketForLevel(int playerLevel)
    {
        var sorted = (TaskBuckets ?? []).OrderBy(bucket => bucket.MaxLevel).ToList();
        int position = sorted.FindIndex(bucket => bucket.MaxLevel >= playerLevel);
        return (position >= 0 ? sorted[position] : sorted.LastOrDefault(), position);
    }
}
