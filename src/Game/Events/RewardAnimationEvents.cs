namespace RibbonRoom;

/// <summary>Events about flying rewards.</summary>
public static partial class RewardAnimationEvents
{
    public record struct CurrencyPiecesLaunched : IEvent;

    public record struct SkipRewardAnimations : IEvent;
}
