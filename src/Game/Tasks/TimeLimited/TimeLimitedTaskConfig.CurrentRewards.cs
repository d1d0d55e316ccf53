namespace RibbonRoom;

public partial class TimeLimitedTaskConfig
{
    public WeekdayRewardRules? GetRewardRulesOfToday() => DayRewardings?.FirstOrDefault(day => day.DayIndex == DateUtils.GetWeekdayIndex());

    public int GetActiveEventPoints(BoardEntity boardEntity, int featureID) =>
        GetActiveRewards(boardEntity)?.GetEventPoints(featureID) ?? 0;

    public GameItemReward? GetActiveExtraItem(BoardEntity boardEntity) => GetActiveRewards(boardEntity)?.ExtraItems?.FirstOrDefault();

    private TimeLimitedTaskRewards? GetActiveRewards(BoardEntity boardEntity)
    {
        var (bucket, _) = GetBucketForLevel(boardEntity.User.Level);
        int taskIndex = boardEntity.BoardTask.TimeLimitedTaskEntity?.TaskIndex ?? -1;
        return bucket?.TaskRewards.ElementAtOrDefault(taskIndex);
    }
}
