namespace RibbonRoom;

/// <summary>Authored places for the rewards of a show: case k lays out k + 1 rewards.</summary>
public sealed class RewardsPositionData
{
    public List<PositionCase> PositionCases = [];
    public Vector2 GeneralOffset;

    public Vector2 GetPosition(int tierCount, int index) => GeneralOffset + GetPositionInner(tierCount, index);

    private Vector2 GetPositionInner(int tierCount, int index)
    {
        var shift = Vector2.Zero;

        // Cases may borrow from each other; no honest chain is longer than the list.
        for (int hops = 0; hops < PositionCases.Count && tierCount >= 1 && tierCount <= PositionCases.Count; hops++)
        {
            var layout = PositionCases[tierCount - 1];
            if (layout.IndexPositions.Find(place => place.Index == index) is { } found)
                return found.Position + shift;
            if (layout.RecursiveCaseTierCount == 0)
                return layout.DefaultPosition + shift;
            tierCount = layout.RecursiveCaseTierCount;
            shift.Y += layout.RecursiveCaseYOffset;
        }

        return Vector2.Zero;
    }
}

/// <summary>The places for one number of rewards; what it does not name it borrows from another case, shifted.</summary>
public sealed class PositionCase
{
    public List<IndexPositionMap> IndexPositions = [];
    public Vector2 DefaultPosition;
    public int RecursiveCaseTierCount;
    public float RecursiveCaseYOffset;

    /// <summary>The place of one reward, counted from 1.</summary>
    public sealed class IndexPositionMap
    {
        public int Index;
        public Vector2 Position;
    }
}
