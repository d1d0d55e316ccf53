namespace RibbonRoom;

public partial class TimeLimitedTaskData
{
    [JsonIgnore]
    public TimeLimitedTaskConfig TimeLimitedTaskConfig => CurrentGame.Balance.BalanceTimeLimitedTask ?? new();

    [JsonIgnore]
    public int ReturnTaskNo => TimeLimitedTaskConfig.TaskNo;

    [JsonIgnore]
    public int ReturnTaskDuration => TimeLimitedTaskConfig.TaskDuration;

    [JsonIgnore]
    public bool ReturnRandomness => TimeLimitedTaskConfig.IsRandom;

    /// <summary>Only on the weekdays that are configured.</summary>
    public bool IsTaskAvailableToCreate(BoardEntity boardEntity) =>
        !boardEntity.BoardTask.HasActiveTask(BoardTaskType.TimeLimited)
        && TimeLimitedTaskConfig.IsActive
        && boardEntity.User.Level >= TimeLimitedTaskConfig.UnlockLevel
        && boardEntity.BoardTask.TimeLimitedTaskEntity?.HasComeToday() != true
        && ReturnCurrentDayRewarding() != null;

    public DayRewarding? ReturnCurrentDayRewarding() => TimeLimitedTaskConfig.ReturnCurrentDayRewarding();

    public int ReturnItemCoinReward(int itemSet, int itemLevel) =>
        TimeLimitedTaskConfig.ItemCoinRewardings?.FirstOrDefault(item => item.ItemSet == itemSet && item.ItemLevel == itemLevel)?.CoinReward
        ?? 0;
}
