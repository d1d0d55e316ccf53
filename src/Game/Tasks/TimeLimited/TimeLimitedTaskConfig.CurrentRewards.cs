namespace RibbonRoom;

public partial class TimeLimitedTaskConfig
{
    public WeekdayRewardRules? GetRewardRulesOfToday() => DayRewardings?.FirstOrDefault(day => day.DayIndex == DateUtils.GetWeekdayIndex());

    public int GetActiveEventPoints(BoardEntity boardEntity, int featureID) =>
        GetActiveRewards(boardEntity)?.GetEventPoints(featureID) ?? 0;

    public GameItemReward? GetActiveExtraItem(BoardEntity boardEntity) => GetActiveRewards(boardEntity)?.ExtraItems?.FirstOrDefault();

    private TimeLimitedTaskRewards? GetActiveRewards(BoardEntity boardEntity) =>
        GetBucketForLevel(boardEntity.User.Level)
            .Bucket?.TaskRewards.ElementAtOrDefault(boardEntity.BoardTask.TimeLimitedTaskEntity?.TaskIndex ?? -1);
}
