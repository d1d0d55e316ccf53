namespace RibbonRoom;

/// <summary>Switches an episode with more rewards than the show has places to a plain, smaller grid.</summary>
public sealed class TooMuchRewardParameters
{
    public float Scale = 0.75f;
    public int RewardsAreaShowLimit = 8;

    public bool IsTooMuchReward(IReadOnlyList<RewardEntry> rewards) => rewards.Count > RewardsAreaShowLimit;
}
