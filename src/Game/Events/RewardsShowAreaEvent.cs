namespace RibbonRoom;

/// <summary>What the full-screen rewards show announces.</summary>
public static partial class RewardsShowAreaEvent
{
    public record struct Opened : IEvent;
}
