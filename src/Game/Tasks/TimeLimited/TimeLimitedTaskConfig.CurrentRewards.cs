/*
 * Finds today's reward rules by weekday, and the current task's rewards by player level and task
 * index.
 */
namespace RibbonRoom;

public partial class TimeLimitedTaskConfig
{
    public WeekdayRewardRules? GetTodaysRewardRules() =>
        DayRewardings?.FirstOrDefault(day => day.DayIndex == DateUtils.GetWeekdayIndexFromMonday());

    public int GetEventPointsOfCurrentTask(PlayerSave playerSave, int featureID) =>
        FindRewardsOfCurrentTask(playerSave)?.GetEventPoints(featureID) ?? 0;

    public GameItemReward? FindItemRewardOfCurrentTask(PlayerSave playerSave) =>
        FindRewardsOfCurrentTask(playerSave)?.ExtraItems?.FirstOrDefault();

    private TimeLimitedTaskRewards? FindRewardsOfCurrentTask(PlayerSave playerSave)
    {
        // The position is not needed: with maximum levels 10 and 20, level 25 still gets the last
        // bucket.
        var (bucket, _) = GetTasksForPlayerLevel(playerSave.User.Level);
        // -1 matches no entry, so the result is null.
        int taskIndex = playerSave.BoardTask.TimeLimitedTaskEntity?.TaskIndex ?? -1;
        return bucket?.TaskRewards.ElementAtOrDefault(taskIndex);
    }
}
