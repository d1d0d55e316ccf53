namespace RibbonRoom;

/// <summary>Messages from the special task's popup to the task strip and the screens.</summary>
public static partial class SpecialTaskEvents
{
    public record struct SpecialTaskAnimationToggled(bool IsPlaying) : IEvent;
}
