namespace VevazAzovaz.Tasks;

public partial class TimeLimitedTaskData
{
    [JsonIgnore]
    public VeskTimeLimitedTaskConfig TimeLimitedTaskConfig => VeskModelBalanceConfig.GetBalanceConfig().BalanceTimeLimitedTask ?? new();

    [JsonIgnore]
    public int ReturnTaskNo => TimeLimitedTaskConfig.TaskNo;

    [JsonIgnore]
    public int ReturnTaskDuration => TimeLimitedTaskConfig.TaskDuration;

    [JsonIgnore]
    public bool ReturnRandomness => TimeLimitedTaskConfig.IsRandom;

    /// <summary>At most one task starts on a UTC day, and only on the weekdays that are configured.</summary>
    public bool IsTaskAvailableToCreate(BoardEntity boardEntity)
    {
        var lastStart = DateUtils.ConvertMilliSecondsToDateTime(boardEntity.BoardTask.TimeLimitedTaskEntity?.TaskStartTime ?? 0);
        return !boardEntity.BoardTask.HasActiveTask(BoardTaskType.TimeLimited)
            && TimeLimitedTaskConfig.IsActive
            && boardEntity.User.Level >= TimeLimitedTaskConfig.UnlockLevel
            && !DateUtils.IsSameDay(lastStart, DateUtils.ReturnCurrentDate())
            && ReturnCurrentDayRewarding() != null;
    }

    public DayRewarding? ReturnCurrentDayRewarding() => TimeLimitedTaskConfig.ReturnCurrentDayRewarding();

    public int ReturnItemCoinReward(int itemSet, int itemLevel) =>
        TimeLimitedTaskConfig.ItemCoinRewardings?.FirstOrDefault(item => item.ItemSet == itemSet && item.ItemLevel == itemLevel)?.CoinReward
        ?? 0;
}
