/*
 * Announces an opened reward presentation; ScreenEvents.RewardPresentationClosed is the
 * counterpart.
 */
namespace RibbonRoom.RewardPresentationEvents;

public record struct RewardPresentationOpened : IBusEvent;
