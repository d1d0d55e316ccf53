namespace RibbonRoom;

/// <summary>A task's rewards in the short form that analytics receives.</summary>
public class TaskRewardReport(BoardTaskItem task)
{
    public int coin = task.CoinReward;
    public int gem = task.GemReward;
    public int sp = task.GetMultipliedSeasonPoints();
    public int rec = task.FeatureExtraTaskInfo?.GetPointsOfFirstFeature() ?? 0;
}
