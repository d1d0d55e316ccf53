/*
 * One event covers both ends of the animation; IsPlaying tells which.
 */
namespace RibbonRoom.SpecialTaskEvents;

public record struct SpecialTaskAnimationStartedOrEnded(bool IsPlaying) : IBusEvent;
