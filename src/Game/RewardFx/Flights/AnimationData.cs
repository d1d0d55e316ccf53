namespace RibbonRoom;

/// <summary>Loops that several views share; each is authored under its label's name.</summary>
public enum AnimationLoopLabel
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

/// <summary>The authored timing of reward flights, in seconds, and the looks of rewards that pop out.</summary>
public sealed class AnimationData
{
    public float RewardSortingInterval;
    public float EpisodeRewardSortingInterval;
    public float RewardTierInterval;
    public float AnimatedCurrencyDelay;

    /// <summary>The view behind a reward that has popped out.</summary>
    [ContentReference(ContentReferenceKind.View)]
    public Dictionary<ParticleLabel, string> ParticleItems = [];
    public AnimatedEpisodeCreationData AnimatedEpisodeCreationData = new();

    public static AnimationData Load() => JsonUtils.LoadFromFile<AnimationData>("rewards/animation")!;
}
