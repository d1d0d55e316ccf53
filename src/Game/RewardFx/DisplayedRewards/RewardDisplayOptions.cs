namespace RibbonRoom;

/// <summary>The glow behind a reward that has popped out.</summary>
public enum ParticleLabel
{
    None,
    Version1,
    Version2,
}

/// <summary>What the rewards do once they have all popped out.</summary>
public enum AfterArrivalLabel
{
    None,
    Version1,
}

/// <summary>How one episode is presented.</summary>
public sealed class RewardDisplayOptions
{
    /// <summary>Where the rewards start, as an anchored position in the animation area.</summary>
    public Vector2 StartPosition;
    public RewardsPositionData? RewardsPositionData;
    public ParticleLabel ParticleLabel;

    /// <summary>Below 1 for layouts whose places lie close together.</summary>
    public float Scale = 1;
}
