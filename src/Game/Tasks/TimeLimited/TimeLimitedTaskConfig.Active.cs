/*
 * Finds today's reward entry, and the event points and extra item of the current timed task.
 */
namespace RibbonRoom;

public partial class TimeLimitedTaskConfig
{
    public DayRewarding? ReturnCurrentDayRewarding() =>
        DayRewardings?.FirstOrDefault(day => day.DayIndex == DateUtils.GetCurrentDayIndex());

    public int ReturnActiveEventPoint(BoardEntity boardEntity, int featureID) => ActiveRewards(boardEntity)?.GetEventPoint(featureID) ?? 0;

    public GameItemReward? ReturnActiveExtraRewardItem(BoardEntity boardEntity) => ActiveRewards(boardEntity)?.ExtraItems?.FirstOrDefault();

    /// <summary>
    /// Without a timed task the index is -1, which yields null, so the callers return 0 points or
    /// no item.
    /// </summary>
    private TaskRewardContainer? ActiveRewards(BoardEntity boardEntity) =>
        ReturnBucket(boardEntity.User.Level)
            .Bucket?.TaskRewards.ElementAtOrDefault(boardEntity.BoardTask.TimeLimitedTaskEntity?.TaskIndex ?? -1);
}
