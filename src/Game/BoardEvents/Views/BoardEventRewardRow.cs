namespace VevazAzovaz.BoardEvents;

/// <summary>What one level of a board event pays, side by side.</summary>
public class BoardEventRewardRow : Component
{
    /// <param name="boardData">The board whose pictures the currencies and items have.</param>
    public void InstantiateRewards(LevelUpReward reward, BoardData boardData) => reward.Read(boardData).ShowIn(Node);
}
