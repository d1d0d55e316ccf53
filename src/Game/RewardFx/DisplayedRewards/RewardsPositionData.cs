namespace RibbonRoom;

/// <summary>Authored places for the rewards of a show: case k lays out k + 1 rewards.</summary>
public sealed class RewardsPositionData
{
    public List<RewardCountLayout> PositionCases = [];
    public Vector2 GeneralOffset;

    public Vector2 GetPosition(int rewardCount, int index) => GeneralOffset + FindLayoutPosition(rewardCount, index);

    private Vector2 FindLayoutPosition(int rewardCount, int index)
    {
        var shift = Vector2.Zero;
        // Cases may borrow from each other; no honest chain is longer than the list.
        for (int hops = 0; hops < PositionCases.Count; hops++)
        {
            bool hasLayout = rewardCount >= 1 && rewardCount <= PositionCases.Count;
            if (!hasLayout)
                break;
            var layout = PositionCases[rewardCount - 1];
            var reward = layout.IndexPositions.Find(candidate => candidate.Index == index);
            if (reward != null)
                return reward.Position + shift;
            if (layout.RecursiveCaseTierCount == 0)
                return layout.DefaultPosition + shift;
            rewardCount = layout.RecursiveCaseTierCount;
            shift.Y += layout.RecursiveCaseYOffset;
        }
        return Vector2.Zero;
    }
}

/// <summary>The places for one number of rewards; what it does not name it borrows from another case, shifted.</summary>
public sealed class RewardCountLayout
{
    public List<RewardPosition> IndexPositions = [];
    public Vector2 DefaultPosition;
    public int RecursiveCaseTierCount;
    public float RecursiveCaseYOffset;

    /// <summary>The place of one reward, counted from 1.</summary>
    public sealed class RewardPosition
    {
        public int Index;
        public Vector2 Position;
    }
}
