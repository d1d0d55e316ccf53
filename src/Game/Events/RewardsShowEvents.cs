namespace RibbonRoom;

/// <summary>What the full-screen rewards show announces.</summary>
public static partial class RewardsShowEvents
{
    public record struct RewardsShowOpened : IEvent;
}
