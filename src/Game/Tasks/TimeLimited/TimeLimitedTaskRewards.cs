namespace RibbonRoom;

/// <summary>What a timed task may pay.</summary>
public enum CurrencyType
{
    COIN,
    ENERGY,
    GEM,
}

/// <summary>Which rewards a timed task pays on one weekday (UTC, Monday 0).</summary>
public class WeekdayRewardRules
{
    public int DayIndex;
    public bool IsSeasonActive;

    [RequiredContent("a customer in a hurry pays nothing that day")]
    public WeekdayCurrencyRule[] DayCurrencyRewardings = [];
    public bool IsEventActive;
    public bool IsExtraItemActive;

    public bool GrantsCurrency(CurrencyType type) =>
        DayCurrencyRewardings?.FirstOrDefault(entry => entry.CurrencyType == type)?.IsActive ?? false;
}

/// <summary>Whether a currency is paid on a weekday.</summary>
public class WeekdayCurrencyRule
{
    public bool IsActive;
    public CurrencyType CurrencyType;
}

/// <summary>The timed tasks of a range of levels; each reward pays for the goal set at the same place.</summary>
public class TimeLimitedTaskLevelRange
{
    public int MaxLevel;
    public TimeLimitedTaskGoal[] TaskGoals = [];
    public TimeLimitedTaskRewards[] TaskRewards = [];

    /// <summary>What nobody pays for is not asked for.</summary>
    [JsonIgnore]
    public int TaskCount => Math.Min(TaskGoals.Length, TaskRewards.Length);
}

/// <summary>What one timed task asks for.</summary>
public class TimeLimitedTaskGoal
{
    public int XP;

    [RequiredContent("it asks for nothing")]
    public BoardTaskGoal[] Goals = [];
}

/// <summary>What one timed task can pay, as far as the weekday allows.</summary>
public class TimeLimitedTaskRewards
{
    public int SeasonPoint;

    [RequiredContent("it pays neither coins nor gems")]
    public TaskCurrencyReward[] CurrencyRewards = [];
    public FeatureExtraTaskInfoItem[]? EventRewards;
    public List<GameItemReward>? ExtraItems;

    public int GetEventPoints(int featureID) => EventRewards?.FirstOrDefault(entry => entry.ID == featureID)?.Point ?? 0;
}

/// <summary>An amount of one currency.</summary>
public class TaskCurrencyReward
{
    [RequiredContent("no amount")]
    public int Quantity = 1;
    public CurrencyType CurrencyType;
}

/// <summary>The coin value of an item, by which a random pick weighs the item sets.</summary>
public class ItemCoinValue
{
    public int ItemSet;
    public int ItemLevel;
    public int CoinReward;
}
