namespace RibbonRoom;

public static partial class SpecialTaskEvents
{
    public record struct SpecialTaskAnimationStartedOrEnded(bool IsPlaying) : IBusEvent;
}
