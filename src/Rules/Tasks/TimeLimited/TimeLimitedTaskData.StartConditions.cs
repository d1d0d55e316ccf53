/*
 * Reads the timed task settings from the current balance, and decides from them and the save
 * whether a timed task can start.
 */
namespace RibbonRoom;

public partial class TimeLimitedTaskData
{
    /// <summary>
    /// If the balance has no config, a new one with default values is used. Its IsActive is false,
    /// so CanCreateTask returns false.
    /// </summary>
    [JsonIgnore]
    public TimeLimitedTaskConfig TimeLimitedTaskConfig => CurrentGame.Balance.TimeLimitedTaskConfig ?? new();

    [JsonIgnore]
    public int TaskNumber => TimeLimitedTaskConfig.TaskNo;

    [JsonIgnore]
    public int TaskDurationMs => TimeLimitedTaskConfig.TaskDuration;

    [JsonIgnore]
    public bool PicksTasksRandomly => TimeLimitedTaskConfig.IsRandom;

    /// <summary>True if today's timed task can start now. Only the configured weekdays have a timed task.</summary>
    public bool CanCreateTask(PlayerSave playerSave) =>
        !playerSave.BoardTask.HasActiveTaskOfType(BoardTaskType.TimeLimited)
        && TimeLimitedTaskConfig.IsActive
        && playerSave.User.Level >= TimeLimitedTaskConfig.UnlockLevel
        && playerSave.BoardTask.TimeLimitedTaskEntity?.HasStartedToday() != true
        && GetTodaysRewardRules() != null;

    public WeekdayRewardRules? GetTodaysRewardRules() => TimeLimitedTaskConfig.GetTodaysRewardRules();

    /// <summary>
    /// The first matching entry counts. An item without an entry is worth 0, so it doesn't raise
    /// the value of its set in the random pick.
    /// </summary>
    public int GetCoinValueOfItem(int itemSetId, int itemLevel) =>
        TimeLimitedTaskConfig
            .ItemCoinRewardings?.FirstOrDefault(item => item.ItemSet == itemSetId && item.ItemLevel == itemLevel)
            ?.CoinReward
        ?? 0;
}
