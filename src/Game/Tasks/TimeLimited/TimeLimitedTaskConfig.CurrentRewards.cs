namespace RibbonRoom;

public partial class TimeLimitedTaskConfig
{
    public WeekdayRewardRules? GetRewardRulesOfToday() => DayRewardings?.FirstOrDefault(day => day.DayIndex == DateUtils.GetWeekdayIndex());

    public int GetEventPointsOfCurrentTask(BoardEntity boardEntity, int featureID) =>
        FindRewardsOfCurrentTask(boardEntity)?.GetEventPoints(featureID) ?? 0;

    public GameItemReward? FindExtraItemOfCurrentTask(BoardEntity boardEntity) =>
        FindRewardsOfCurrentTask(boardEntity)?.ExtraItems?.FirstOrDefault();

    private TimeLimitedTaskRewards? FindRewardsOfCurrentTask(BoardEntity boardEntity)
    {
        var (bucket, _) = GetTasksForPlayerLevel(boardEntity.User.Level);
        int taskIndex = boardEntity.BoardTask.TimeLimitedTaskEntity?.TaskIndex ?? -1;
        return bucket?.TaskRewards.ElementAtOrDefault(taskIndex);
    }
}
