namespace RibbonRoom;

/// <summary>Signals between the things that fly when a reward is shown.</summary>
public static partial class AnimationEvents
{
    public record struct CurrencyPiecesLaunched : IEvent;

    public record struct CompleteRewardAnimation : IEvent;
}
