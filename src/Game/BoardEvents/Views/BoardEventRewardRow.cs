namespace VevazAzovaz.BoardEvents;

/// <summary>What one level of a board event pays, side by side.</summary>
public class BoardEventRewardRow : Component
{
    private const float CellSize = 150;

    public float ScaleFactor = 1;

    /// <param name="boardData">The board whose pictures the currencies and items have.</param>
    public void InstantiateRewards(LevelUpReward reward, BoardData boardData) =>
        reward.Read(boardData).ShowIn(Node, ScaleFactor * CellSize);
}
