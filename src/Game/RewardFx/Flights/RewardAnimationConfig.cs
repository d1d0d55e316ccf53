namespace RibbonRoom;

/// <summary>Animation loops that several views share. The name of each member is also the loop's name in the config.</summary>
public enum SharedAnimationPresetName
{
    RewardMoveUpLoop,
    SunGlowLoop,
    AdditionToInventoryParticleScaleUp,
    PreMergeScaleUp,
    ParticleScaleDown,
    ScaleLoop,
    ScrollableAreaTaskGoScale,
    RewardShowAreaRibbon,
}

/// <summary>The configured timing of reward flights in seconds, and the sizes and effects of displayed rewards.</summary>
public sealed class RewardAnimationConfig
{
    public float RewardSortingInterval;
    public float EpisodeRewardSortingInterval;
    public float RewardTierInterval;
    public float AnimatedCurrencyDelay;

    /// <summary>The glow views behind displayed rewards.</summary>
    [ContentReference(ContentReferenceKind.View)]
    public Dictionary<ParticleLabel, string> ParticleItems = [];
    public AnimatedEpisodeCreationData AnimatedEpisodeCreationData = new();

    public static RewardAnimationConfig Load() => JsonUtils.DeserializeContentFile<RewardAnimationConfig>("rewards/animation") ?? new();
}
