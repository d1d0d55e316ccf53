namespace RibbonRoom;

/// <summary>Switches an episode with more rewards than the show has places to a plain, smaller grid.</summary>
public sealed class CrowdedDisplayOptions
{
    public float Scale = 0.75f;
    public int MaxUncrowdedRewards = 8;

    public bool IsCrowded(IReadOnlyList<RewardEntry> rewards) => rewards.Count > MaxUncrowdedRewards;
}
