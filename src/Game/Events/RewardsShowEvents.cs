namespace RibbonRoom;

/// <summary>Events of the full-screen rewards show.</summary>
public static partial class RewardsShowEvents
{
    public record struct RewardsShowOpened : IEvent;
}
