namespace RibbonRoom;

/// <summary>A task's rewards in the short form that analytics receives.</summary>
public class BoardTaskRewarding(BoardTaskItem task)
{
    public int coin = task.CoinReward;
    public int gem = task.GemReward;
    public int sp = task.GetSeasonPoint();
    public int rec = task.FeatureExtraTaskInfo?.GetTaskInfoItemPoint() ?? 0;
}
