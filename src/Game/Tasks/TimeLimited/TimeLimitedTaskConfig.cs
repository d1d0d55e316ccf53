namespace RibbonRoom;

/// <summary>The config of the daily timed task. In the remote config, it is the feature "timelimited_task_config".</summary>
public partial class TimeLimitedTaskConfig : RemoteConfig<TimeLimitedTaskConfig>
{
    public bool IsActive;
    public int UnlockLevel;

    /// <summary>The time in milliseconds that the player has for the task.</summary>
    [RequiredContent("timed tasks end as soon as they appear")]
    public int TaskDuration;
    public int TaskNo;
    public bool IsRandom;
    public bool IsHighToLow;

    /// <summary>The number of item sets that are preferred when tasks are picked at random.</summary>
    public int SortedTaskCount;
    public WeekdayRewardRules[]? DayRewardings;
    public TimeLimitedTasksForPlayerLevels[]? TaskBuckets;
    public ItemValueInCoins[]? ItemCoinRewardings;

    protected override string ConfigName => "default_time_limited_task_config";

    /// <summary>
    /// Returns the tasks for this player level, and their position in the list sorted by maximum level. If the player's level is above all
    /// maximum levels, returns the last tasks of that list, with position -1.
    /// </summary>
    public (TimeLimitedTasksForPlayerLevels? Bucket, int Position) GetTasksForPlayerLevel(int playerLevel)
    {
        var sorted = (TaskBuckets ?? []).OrderBy(bucket => bucket.MaxLevel).ToList();
        int position = sorted.FindIndex(bucket => bucket.MaxLevel >= playerLevel);
        return (position >= 0 ? sorted[position] : sorted.LastOrDefault(), position);
    }
}
