namespace RibbonRoom;

/// <summary>Signals between the things that fly when a reward is shown.</summary>
public static partial class AnimationEvent
{
    public record struct MoveDispersedCurrency : IEvent;

    public record struct ForceCompleteEpisodeAnimation : IEvent;
}
