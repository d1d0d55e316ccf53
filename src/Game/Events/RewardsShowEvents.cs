/*
 * Announces, without any data, that the rewards show has opened.
 */
namespace RibbonRoom;

public static partial class RewardsShowEvents
{
    public record struct RewardsShowOpened : IEvent;
}
