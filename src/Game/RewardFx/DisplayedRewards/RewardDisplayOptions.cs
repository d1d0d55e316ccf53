namespace RibbonRoom;

/// <summary>The glow behind a displayed reward.</summary>
public enum ParticleLabel
{
    None,
    Version1,
    Version2,
}

/// <summary>What the rewards do after all of them have popped out.</summary>
public enum AfterArrivalLabel
{
    None,
    Version1,
}

/// <summary>How a group of rewards is displayed.</summary>
public sealed class RewardDisplayOptions
{
    /// <summary>The start position of the rewards, as an anchored position in the animation area.</summary>
    public Vector2 StartPosition;
    public RewardsPositionData? RewardsPositionData;
    public ParticleLabel Glow;

    /// <summary>The scale of the rewards. It is below 1 for layouts in which they are close together.</summary>
    public float Scale = 1;
}
