namespace RibbonRoom;

public static partial class RewardAnimationEvents
{
    public record struct CurrencyPiecesLaunched : IBusEvent;

    public record struct SkipRewardAnimations : IBusEvent;
}
