namespace RibbonRoom;

public static partial class SpecialTaskEvents
{
    public record struct SpecialTaskAnimationToggled(bool IsPlaying) : IEvent;
}
