/*
 * Decides whether a timed task can start and what items are worth, from the live config, which is
 * read again at each access. A player who has had no timed task yet passes the check for one task
 * a day.
 */
namespace RibbonRoom;

public partial class TimeLimitedTaskData
{
    /// <summary>
    /// Without a config, an empty one is used, whose IsActive is false, so CanCreateTask returns
    /// false.
    /// </summary>
    [JsonIgnore]
    public TimeLimitedTaskConfig TimeLimitedTaskConfig => CurrentGame.Balance.TimeLimitedTaskConfig ?? new();

    [JsonIgnore]
    public int TaskNo => TimeLimitedTaskConfig.TaskNo;

    [JsonIgnore]
    public int TaskDurationMs => TimeLimitedTaskConfig.TaskDuration;

    [JsonIgnore]
    public bool PicksTasksRandomly => TimeLimitedTaskConfig.IsRandom;

    /// <summary>True if today's timed task can start now. There is one only on the configured weekdays.</summary>
    public bool CanCreateTask(BoardEntity boardEntity) =>
        !boardEntity.BoardTask.HasActiveTask(BoardTaskType.TimeLimited)
        && TimeLimitedTaskConfig.IsActive
        && boardEntity.User.Level >= TimeLimitedTaskConfig.UnlockLevel
        && boardEntity.BoardTask.TimeLimitedTaskEntity?.HasStartedToday() != true
        && GetRewardRulesOfToday() != null;

    public WeekdayRewardRules? GetRewardRulesOfToday() => TimeLimitedTaskConfig.GetRewardRulesOfToday();

    /// <summary>
    /// An item must match in both set and level; one that is not listed is worth 0.
    /// </summary>
    public int GetCoinValueOfItem(int itemSet, int itemLevel) =>
        TimeLimitedTaskConfig.ItemCoinRewardings?.FirstOrDefault(item => item.ItemSet == itemSet && item.ItemLevel == itemLevel)?.CoinReward
        ?? 0;
}
