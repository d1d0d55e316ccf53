namespace RibbonRoom;

/// <summary>What the story popup tells the strip and the screens.</summary>
public static partial class SpecialTaskEvents
{
    public record struct SpecialTaskAnimationToggled(bool IsActive) : IEvent;
}
