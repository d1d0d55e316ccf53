/*
 * Copies a customer task's rewards at construction; rec is 0 without extra task info.
 */
namespace RibbonRoom;

public class TaskRewardsForAnalytics(CustomerTask task)
{
    public int coin = task.CoinReward;
    public int gem = task.GemReward;
    public int sp = task.GetSeasonPointsWithMultiplier();
    public int rec = task.FeatureExtraTaskInfo?.GetPointsOfFirstFeatureWithPoints() ?? 0;
}
