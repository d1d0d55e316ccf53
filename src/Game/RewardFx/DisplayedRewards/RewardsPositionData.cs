namespace RibbonRoom;

/// <summary>
/// The configured positions of displayed rewards. The entry at index 0 is the layout for one reward, the next one for two rewards, and so
/// on.
/// </summary>
public sealed class RewardsPositionData
{
    public List<LayoutForRewardCount> PositionCases = [];
    public Vector2 GeneralOffset;

    public Vector2 GetPosition(int rewardCount, int rewardIndex) => GeneralOffset + FindLayoutPosition(rewardCount, rewardIndex);

    private Vector2 FindLayoutPosition(int rewardCount, int rewardIndex)
    {
        int layoutNumber = rewardCount;
        var shift = Vector2.Zero;
        // The limit prevents an endless loop if two layouts refer to each other.
        for (int followedReferences = 0; followedReferences < PositionCases.Count; followedReferences++)
        {
            bool doesLayoutExist = layoutNumber >= 1 && layoutNumber <= PositionCases.Count;
            if (!doesLayoutExist)
                return Vector2.Zero;
            var layout = PositionCases[layoutNumber - 1];
            var reward = layout.IndexPositions.Find(candidate => candidate.Index == rewardIndex);
            if (reward != null)
                return reward.Position + shift;
            bool refersToOtherLayout = layout.RecursiveCaseTierCount != 0;
            if (!refersToOtherLayout)
                return layout.DefaultPosition + shift;
            layoutNumber = layout.RecursiveCaseTierCount;
            shift.Y += layout.RecursiveCaseYOffset;
        }
        return Vector2.Zero;
    }
}

/// <summary>The positions for one number of rewards. Positions that are not listed come from another layout, with an offset.</summary>
public sealed class LayoutForRewardCount
{
    public List<RewardPosition> IndexPositions = [];
    public Vector2 DefaultPosition;
    public int RecursiveCaseTierCount;
    public float RecursiveCaseYOffset;

    /// <summary>The position of one reward in a layout. The index of the first reward is 1.</summary>
    public sealed class RewardPosition
    {
        public int Index;
        public Vector2 Position;
    }
}
