namespace RibbonRoom;

/// <summary>The config of the daily timed task. In the remote config, it is the feature "timelimited_task_config".</summary>
public class TimeLimitedTaskConfig : RemoteConfig<TimeLimitedTaskConfig>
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

    public WeekdayRewardRules? GetTodaysRewardRules() =>
        DayRewardings?.FirstOrDefault(day => day.DayIndex == DateUtils.GetWeekdayIndexFromMonday());

    public int GetEventPointsOfCurrentTask(PlayerSave playerSave, int featureID) =>
        FindRewardsOfCurrentTask(playerSave)?.GetEventPoints(featureID) ?? 0;

    public ConfiguredItemReward? FindItemRewardOfCurrentTask(PlayerSave playerSave) =>
        FindRewardsOfCurrentTask(playerSave)?.ExtraItems?.FirstOrDefault();

    private TimeLimitedTaskRewards? FindRewardsOfCurrentTask(PlayerSave playerSave)
    {
        var (bucket, _) = GetTasksForPlayerLevel(playerSave.User.Level);
        int taskIndex = playerSave.BoardTask.TimeLimitedTaskEntity?.TaskIndex ?? -1;
        return bucket?.TaskRewards.ElementAtOrDefault(taskIndex);
    }
}

/// <summary>The currencies that a timed task can grant.</summary>
public enum CurrencyType
{
    COIN,
    ENERGY,
    GEM,
}

/// <summary>The kinds of rewards that timed tasks grant on one weekday. Weekdays are in UTC, and Monday is 0.</summary>
public class WeekdayRewardRules
{
    public int DayIndex;
    public bool IsSeasonActive;

    [RequiredContent("timed tasks give no reward on this day")]
    public WeekdayCurrencyRewardRule[] DayCurrencyRewardings = [];
    public bool IsEventActive;
    public bool IsExtraItemActive;

    public bool GrantsCurrency(CurrencyType type) =>
        DayCurrencyRewardings?.FirstOrDefault(entry => entry.CurrencyType == type)?.IsActive ?? false;
}

/// <summary>Whether timed tasks grant a currency on a weekday.</summary>
public class WeekdayCurrencyRewardRule
{
    public bool IsActive;
    public CurrencyType CurrencyType;
}

/// <summary>The timed tasks for a range of player levels. The goal and the reward of a task have the same index.</summary>
public class TimeLimitedTasksForPlayerLevels
{
    public int MaxLevel;
    public TimeLimitedTaskGoal[] TaskGoals = [];
    public TimeLimitedTaskRewards[] TaskRewards = [];

    /// <summary>The number of tasks that have both a goal and a reward.</summary>
    [JsonIgnore]
    public int TaskCount => Math.Min(TaskGoals.Length, TaskRewards.Length);
}

/// <summary>The items that one timed task requires.</summary>
public class TimeLimitedTaskGoal
{
    public int XP;

    [RequiredContent("the task asks for no items")]
    public TaskGoal[] Goals = [];
}

/// <summary>The rewards of one timed task, before the rules of the weekday are applied.</summary>
public class TimeLimitedTaskRewards
{
    public int SeasonPoint;

    [RequiredContent("the task gives neither coins nor gems")]
    public TaskCurrencyReward[] CurrencyRewards = [];
    public FeaturePointsGrantedByTask[]? EventRewards;
    public List<ConfiguredItemReward>? ExtraItems;

    public int GetEventPoints(int eventId) => EventRewards?.FirstOrDefault(entry => entry.ID == eventId)?.Point ?? 0;
}

public class TaskCurrencyReward
{
    [RequiredContent("the reward is empty")]
    public int Quantity = 1;
    public CurrencyType CurrencyType;
}

/// <summary>The coin value of an item. It determines which item sets are preferred when tasks are picked at random.</summary>
public class ItemValueInCoins
{
    public int ItemSet;
    public int ItemLevel;
    public int CoinReward;
}
