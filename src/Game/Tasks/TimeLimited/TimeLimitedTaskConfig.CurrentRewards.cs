namespace RibbonRoom;

public partial class TimeLimitedTaskConfig
{
    public WeekdayRewardRules? GetTodaysRewardRules() => DayRewardings?.FirstOrDefault(day => day.DayIndex == DateUtils.GetWeekdayIndex());

    public int GetCurrentTaskEventPoints(PlayerSave playerSave, int featureID) =>
        FindCurrentTaskRewards(playerSave)?.GetEventPoints(featureID) ?? 0;

    public GameItemReward? FindCurrentTaskItemReward(PlayerSave playerSave) =>
        FindCurrentTaskRewards(playerSave)?.ExtraItems?.FirstOrDefault();

    private TimeLimitedTaskRewards? FindCurrentTaskRewards(PlayerSave playerSave)
    {
        var (bucket, _) = GetTasksForPlayerLevel(playerSave.User.Level);
        int taskIndex = playerSave.BoardTask.TimeLimitedTaskEntity?.TaskIndex ?? -1;
        return bucket?.TaskRewards.ElementAtOrDefault(taskIndex);
    }
}
