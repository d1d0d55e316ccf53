namespace RibbonRoom;

public static partial class RewardPresentationEvents
{
    public record struct RewardPresentationOpened : IBusEvent;
}
