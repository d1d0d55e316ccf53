namespace RibbonRoom;

public static partial class RewardAnimationEvents
{
    public record struct CurrencyPiecesLaunched : IEvent;

    public record struct SkipRewardAnimations : IEvent;
}
