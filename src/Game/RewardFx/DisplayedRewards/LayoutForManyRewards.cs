namespace RibbonRoom;

/// <summary>Settings for the plain grid of smaller rewards that is used if there are too many for the normal layout.</summary>
public sealed class LayoutForManyRewards
{
    public float Scale = 0.75f;
    public int MaxRewardsInNormalLayout = 8;

    public bool IsNeededFor(IReadOnlyList<RewardEntry> rewards) => rewards.Count > MaxRewardsInNormalLayout;
}
